// Shader values for one renderer, or for one of its materials.
#pragma once
#include "engine/graphics/Renderer.h"
#include "game/table/render/shaders/BasePropertyBlockController.h"

class BlockPropertyController : public BasePropertyBlockController {
public:
    static void describe(TypeDescription<BlockPropertyController>& type);

    Renderer* getRenderer() const { return meshRenderer.get(); }
    void setRenderer(Renderer* renderer) { meshRenderer = renderer; }
    // A negative index stands for the controller's own slot. A renderer with one material only gets it there.
    void setSharedMaterial(std::shared_ptr<Material> material, int overrideIdx = -1);

protected:
    void onWake() override;
    void applyPropertyBlock() override;

private:
    Ref<Renderer> meshRenderer;  // that of its own object unless set
    bool useSpecificMaterialIdx = false;
    int materialIdx = 0;
};

// The same values for several renderers.
class BlockPropertyArrayController : public BasePropertyBlockController {
public:
    static void describe(TypeDescription<BlockPropertyArrayController>& type);

    const std::vector<Ref<Renderer>>& getRenderers() const { return meshRenderers; }
    void setRenderers(std::vector<Ref<Renderer>> renderers) { meshRenderers = std::move(renderers); }

protected:
    void applyPropertyBlock() override;

private:
    std::vector<Ref<Renderer>> meshRenderers;
};
