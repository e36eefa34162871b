// A table that comes in one piece.
#pragma once
#include "engine/scene/Component.h"
#include "game/table/render/parts/ITableComponent.h"
#include "game/table/render/shaders/ShaderVariants.h"

// One component stands for the whole table, so it overrides only what such a piece needs;
// animations and sounds keep the empty defaults of ITableComponent.
class EntireTable : public Component, public ITableComponent {
public:
    static void describe(TypeDescription<EntireTable>& type);

    std::shared_ptr<TableSizeSettings> tableSizeSettings;
    TableComponentID id;
    std::vector<SerializedShaderVariant> shaderVariants;
    Renderers renderers;
    Ref<Renderer> shadowRenderer;
    Renderers fadeableRenderers;
    PlanarElements planarElements;

    void setShadowEnabled(bool enabled);

    std::shared_ptr<TableSizeSettings> getTableSizeSettings() const override { return tableSizeSettings; }
    void addShaderVariantsToCollection(ShaderVariantCollection& collection) const override;
    void setRefProbe(Transform* probe) override;
    // A list of one copy: changes to it don't reach the component. Shadows stay in it whatever the
    // caller asks.
    std::vector<PlanarElements> getPlanarElements(bool /*includeShadows*/) override { return {planarElements}; }
    Renderers getRenderers() const override { return renderers; }
    // The whole table counts as seen from the top. Other directions get an empty list, so going
    // through all directions doesn't yield a renderer twice.
    Renderers getRenderers(PlanarDynamicDir dir) const override {
        return dir == PlanarDynamicDir::Top ? renderers : Renderers();
    }
    Renderers getFadeableRenderers() const override { return fadeableRenderers; }
    void setIndex(int idx) override { id.idx = idx; }

protected:
    void onTemplateLoaded() override;
};
