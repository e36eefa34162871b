// What the table and its balls mirror: two probes that get their prebaked pictures from the table's folder.
#pragma once
#include "engine/scene/Component.h"
#include "game/table/render/loading/CustomizationLoadingUtil.h"

struct TableReflectionProbeHandle {
    static void describe(TypeDescription<TableReflectionProbeHandle>& type);
    Ref<Transform> root;
    Ref<ReflectionProbe> probe;
    void setReflectionProbe(const ReflectionProbe* source);
    void clearReflectionProbe();
};

class TableReflectionHandler : public Component {
public:
    static void describe(TypeDescription<TableReflectionHandler>& type);

    Transform* tableRefProbe() const { return tableProbe.root.get(); }
    Transform* ballRefProbe() const { return ballProbe.root.get(); }
    // The probe of the scene itself wins over the prebaked one.
    ReflectionProbe* tableReflectionProbe() const;
    bool overrideTableReflection() const { return tableReflectionProbe(); }
    Task<> loadReflectionProbes(std::string table);

private:
    TableReflectionProbeHandle tableProbe, ballProbe;
};
