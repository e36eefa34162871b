// One exchangeable part of a table, as its template describes it. It finds its renderers itself when the template is
// loaded.
#pragma once
#include "engine/math/Color.h"
#include "engine/scene/Component.h"
#include "game/table/render/parts/ITableComponent.h"
#include "game/table/render/parts/TableSubComponents.h"
#include "game/table/render/shaders/ShaderVariants.h"

// Holds what one part of a table consists of: its id, its renderers sorted into several lists, an
// optional fader and animator, and the settings of its size. Through ITableComponent it offers
// these to the code that handles parts, and a TableComponentGroup answers the same interface by
// asking several parts. The inline list getters hand out copies, so a caller can't add or remove
// entries of the part through them.
class Material;

struct TableComponentVFXSettings {
    static constexpr Color DefaultVFXColor0{0.45f, 0.45f, 0.45f, 0.76f};
    static void describe(TypeDescription<TableComponentVFXSettings>& type);
    bool overrideVFXColor0 = false;
    // Starts from the default colour, so it holds a usable value even where only the flag is
    // turned on.
    Color slateOverrideVFXColor0 = DefaultVFXColor0;
};

class TableComponent : public Component, public ITableComponent {
public:
    static void describe(TypeDescription<TableComponent>& type);

    std::shared_ptr<TableSizeSettings> tableSizeSettings;
    bool requireCutdownSlate = false;
    std::shared_ptr<Template> groupAnimationTemplate;
    TableComponentVFXSettings vfxSettings;
    // Assigning another id to it takes over folder, type, stage and idx, but leaves its own asset
    // name and isNonCustomizable alone.
    TableComponentID id;
    std::vector<TableComponentID> childComponents;
    // May be empty; BaseTableEffect::modelRoot then falls back to the part's own object.
    Ref<Object> mayaRoot;  // where effects look for their targets
    PlanarElements planarElements;
    std::vector<SerializedShaderVariant> shaderVariants;
    Renderers renderers;
    Ref<Renderer> shadowRenderer;
    Renderers fadeableRenderers;
    std::vector<Ref<Component>> fadeableEffectsControllers;
    Renderers planarTop, planarFront, planarSide;
    Ref<TableSubComponentFader> fader;
    Ref<TableSubComponentAnimator> animator;

    TablePartType componentType() const { return id.type; }
    void setShadowEnabled(bool enabled);
    // CameraInvisibilityTrigger reports changes only, so a state set here has to last until the
    // opposite call.
    void setCameraBlocked(bool isBlocked);

    std::shared_ptr<TableSizeSettings> getTableSizeSettings() const override { return tableSizeSettings; }
    void addShaderVariantsToCollection(ShaderVariantCollection& collection) const override;
    void setRefProbe(Transform* probe) override;
    void applySlateGraphicsOverrides() const override;
    std::vector<PlanarElements> getPlanarElements(bool includeShadows) override;
    Renderers getRenderers() const override { return renderers; }
    Renderers getRenderers(PlanarDynamicDir dir) const override;
    Renderers getFadeableRenderers() const override { return fadeableRenderers; }
    // Copying the vector copies each id, and a copied id starts with the asset name "Table" and
    // isNonCustomizable true instead of taking these two over.
    std::vector<TableComponentID> getChildComponents() const override { return childComponents; }
    // A group without a shared show asks this of each child; a group with one asks
    // doesAnimationSelectionMatch instead, and a single match lets all children play.
    bool shouldAnimationRun(const TableAnimationSelection& selection) const override;
    bool doesAnimationSelectionMatch(const TableAnimationSelection& selection) const override;
    void runAnimation(const TableAnimationSelection& selection, bool allowSFX) override;
    void preloadParticles() override;
    void setTableLoader(TableLoader* loader) override;
    // Changes what isSameRole and isEqual compare, so the part takes another role from here on.
    void setIndex(int idx) override { id.idx = idx; }
    AudioClipContainer getSFX() const override;
    void setTemporaryBackfaceCulling(bool enable) override;
    std::shared_ptr<Template> GroupAnimationTemplate() const override { return groupAnimationTemplate; }
    bool requiresCutdownSlate() const override { return requireCutdownSlate; }
    bool hasAnimation() const override { return bool(animator); }

protected:
    void onTemplateLoaded() override;
    void onFrame() override;

private:
    Ref<TableLoader> tableLoader;
    std::optional<AudioClipContainer> sfxQueued;
    float secondsUntilSFX = 0;
    std::shared_ptr<Material> culledMaterialRef;  // while the cloth is drawn from both sides
};

// Shared by the parts.
void anchorReflections(const ITableComponent::Renderers& renderers, Transform* probe);
