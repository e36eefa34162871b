// What the table and its balls mirror: two probes that get their prebaked pictures from the table's folder. Where there
// is none, the room is pictured once, when the table stands in it.
#pragma once
#include "engine/graphics/Material.h"
#include "engine/graphics/RenderTarget.h"
#include "engine/scene/Component.h"
#include "game/table/render/loading/CustomizationLoadingUtil.h"

class TableLoader;

struct TableReflectionProbeHandle {
    static void describe(TypeDescription<TableReflectionProbeHandle>& type);
    Ref<Transform> root;
    Ref<ReflectionProbe> probe;
    int resolution = 128;
    bool applyConvolutionInOneFrame = false;  // else one mip a frame

    void setReflectionProbe(const ReflectionProbe* source);
    void clearReflectionProbe();
    bool isEmpty() const;

    // Pictures what is around the probe, which shows it at once. Blurred copies for satin surfaces follow; false after
    // the last one.
    void startBake();
    bool bakeNextMip();
    TargetDescription getRenderTextureDescriptor() const;
    void dispose();

private:
    std::shared_ptr<RenderTarget> sharp, runtimeCubemapTexture;
    std::shared_ptr<Material> runtimeCubeBlur;
    int nextMip = 0;
};

class TableReflectionHandler : public Component {
public:
    static void describe(TypeDescription<TableReflectionHandler>& type);

    Transform* tableRefProbe() const { return tableProbe.root.get(); }
    Transform* ballRefProbe() const { return ballProbe.root.get(); }
    // The probe of the scene itself wins over the prebaked one.
    ReflectionProbe* tableReflectionProbe() const;
    bool overrideTableReflection() const { return tableReflectionProbe(); }
    Task<> loadReflectionProbes(std::string table, CancellationToken overtaken = {});

    void bakeDynamicReflectionProbes();
    void bakeMissingReflectionProbes();

protected:
    void onDestroy() override;

private:
    Routine bakeAll();
    TableReflectionProbeHandle tableProbe, ballProbe;
};
