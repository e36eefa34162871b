/*
 * Runs one part of a table: its renderers, shadow, fading, animation and sound. When the template
 * is loaded, lists left empty by the data are filled from the objects below it, and the helpers
 * learn which component they serve. An animation starts at once through the animator, while its
 * sound waits in a single slot that onFrame counts down. Most other methods pass calls on to the
 * optional animator, fader and shadow, and do nothing without them.
 */
#include "game/table/render/parts/TableComponent.h"

#include "engine/async/Clock.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/sound/SoundManager.h"
#include "game/table/render/loading/TableLoader.h"
#include "game/table/render/shaders/ShaderPropertyConstants.h"

// Skips empty references, so a list may keep entries whose renderer is gone.
void anchorReflections(const ITableComponent::Renderers& renderers, Transform* probe) {
    for (const Ref<Renderer>& renderer : renderers)
        if (renderer) renderer->probeAnchor = probe;
}

// The order matters: renderers is filled first because the fadeable and planar lists fall back on
// it.
void TableComponent::onTemplateLoaded() {
    if (renderers.empty())
        for (Renderer* const renderer : object().getComponentsInChildren<MeshRenderer>(true))
            renderers.push_back(renderer);
    if (fadeableRenderers.empty()) fadeableRenderers = renderers;
    planarElements.addMissing(object());
    if (shaderVariants.empty())
        shaderVariants = ShaderVariantUtils::getSerializedShaderVariantArrayUsedByObject(object());
    // Only when all three directions are empty does everything count as top; a part with just a
    // front list keeps an empty top.
    if (planarTop.empty() && planarFront.empty() && planarSide.empty()) planarTop = renderers;
    // Keeps the first renderer alone, which is also what setTemporaryBackfaceCulling needs to find
    // the slate.
    if (id.type == TablePartType::felt && planarTop.size() > 1) planarTop.resize(1);  // without what lies on the cloth
    for (BaseTableSubComponent* const helper :
         {static_cast<BaseTableSubComponent*>(fader.get()), static_cast<BaseTableSubComponent*>(animator.get())})
        if (helper) helper->tableComponent = this;
}

void TableComponent::setShadowEnabled(bool enabled) {
    if (shadowRenderer) shadowRenderer->setEnabled(enabled);
}
void TableComponent::setCameraBlocked(bool isBlocked) {
    if (fader) fader->setCameraBlocked(isBlocked);
}
void TableComponent::addShaderVariantsToCollection(ShaderVariantCollection& collection) const {
    addSafeVariants(shaderVariants, collection);
}
void TableComponent::setRefProbe(Transform* probe) { anchorReflections(renderers, probe); }
void TableComponent::setTableLoader(TableLoader* loader) { tableLoader = loader; }
AudioClipContainer TableComponent::getSFX() const { return animator ? animator->getSFX() : AudioClipContainer(); }

void TableComponent::applySlateGraphicsOverrides() const {
    static const PropertyId color = propertyId("_GlobalVFXOverrideColor0"),
                            isSet = propertyId("_GlobalVFXOverrideColorSet0");
    // These properties are global, so the last part to call this sets the colour for all. The flag
    // becomes 1 for the default colour too.
    globalProperties().setColor(color, vfxSettings.overrideVFXColor0 ? vfxSettings.slateOverrideVFXColor0
                                                                     : TableComponentVFXSettings::DefaultVFXColor0);
    globalProperties().setFloat(isSet, 1);
}

// Leaving out the shadows empties the component's own lists before the copy is made, so a later
// call with includeShadows doesn't bring them back.
std::vector<PlanarElements> TableComponent::getPlanarElements(bool includeShadows) {
    if (!includeShadows) {
        planarElements.staticShadows_Front.clear();
        planarElements.staticShadows_Side.clear();
    }
    return {planarElements};
}

ITableComponent::Renderers TableComponent::getRenderers(PlanarDynamicDir dir) const {
    return dir == PlanarDynamicDir::Side ? planarSide : dir == PlanarDynamicDir::Front ? planarFront : planarTop;
}

bool TableComponent::doesAnimationSelectionMatch(const TableAnimationSelection& selection) const {
    if (selection.type == TableAnimationSelectionType::All) return true;
    const bool isAtPocket = id.type == TablePartType::cornerPocket || id.type == TablePartType::sidePocket;
    // Parts that are no pocket react to every pocket. For pocket 3, a pocket part with idx 3
    // matches, one with idx 2 doesn't, and the frame does.
    return !isAtPocket || selection.id == id.idx;
}
bool TableComponent::shouldAnimationRun(const TableAnimationSelection& selection) const {
    return hasAnimation() && doesAnimationSelectionMatch(selection);
}

void TableComponent::runAnimation(const TableAnimationSelection& selection, bool allowSFX) {
    if (!animator) return;
    animator->runAnimation(selection);
    if (!allowSFX || !animator->sfx.isValid()) return;
    // There is one slot: a new run before the delay is over replaces the waiting sound and
    // restarts its time.
    sfxQueued = animator->sfx;
    secondsUntilSFX = sfxQueued->delay;
}

void TableComponent::preloadParticles() {
    if (animator) animator->preloadParticles();
}

void TableComponent::onFrame() {
    if (!sfxQueued) return;
    secondsUntilSFX -= gameClock().deltaTime();
    // Even a delay of 0 waits for the next frame on which time passes; a delay of 0.5 plays on the
    // first frame after more than 0.5 has gone by.
    if (secondsUntilSFX >= 0) return;
    if (SoundManager* const sounds = SoundManager::instance())
        sounds->playSfx(sfxQueued->clip, 0, sfxQueued->volume * (tableLoader ? tableLoader->masterVolume.volume : 1));
    // Cleared even when there is no sound manager, so the sound is dropped and not played late.
    // Before that, a volume of 0.5 under a master volume of 0.8 gives 0.4.
    sfxQueued.reset();
}

// Works only for a part with exactly one top renderer that has exactly one material. False starts
// the two-sided drawing and true ends it, so calls come in pairs with false first.
void TableComponent::setTemporaryBackfaceCulling(bool enable) {
    Renderer* const slate = planarTop.size() == 1 ? planarTop[0].get() : nullptr;
    if (!slate || slate->sharedMaterials.size() != 1) return;
    if (enable && culledMaterialRef) {
        // Puts the saved material back and empties the slot in one step, so that a second true
        // does nothing and a new false can save again.
        slate->setSharedMaterial(std::exchange(culledMaterialRef, nullptr));
    } else if (!enable && !culledMaterialRef && slate->sharedMaterial()) {
        // Saved before material() is asked for and changed. The check for an empty slot keeps a
        // repeated false from overwriting the saved material with the changed one.
        culledMaterialRef = slate->sharedMaterial();
        slate->material().setInt(ShaderPropertyConstants::kCull, 0);
    }
}

void TableComponentVFXSettings::describe(TypeDescription<TableComponentVFXSettings>& type) {
    type.field("overrideVFXColor0", &TableComponentVFXSettings::overrideVFXColor0)
        .field("slateOverrideVFXColor0", &TableComponentVFXSettings::slateOverrideVFXColor0);
}

void TableComponent::describe(TypeDescription<TableComponent>& type) {
    type.name("TableComponent")
        .base<Component>()
        .field("tableSizeSettings", &TableComponent::tableSizeSettings)
        .field("requireCutdownSlate", &TableComponent::requireCutdownSlate)
        .field("groupAnimationTemplate", &TableComponent::groupAnimationTemplate)
        .field("vfxSettings", &TableComponent::vfxSettings)
        .field("id", &TableComponent::id)
        .field("childComponents", &TableComponent::childComponents)
        .field("mayaRoot", &TableComponent::mayaRoot)
        .field("planarElements", &TableComponent::planarElements)
        .field("shaderVariants", &TableComponent::shaderVariants)
        .field("renderers", &TableComponent::renderers)
        .field("shadowRenderer", &TableComponent::shadowRenderer)
        .field("fadeableRenderers", &TableComponent::fadeableRenderers)
        .field("fadeableEffectsControllers", &TableComponent::fadeableEffectsControllers)
        .field("planarTop", &TableComponent::planarTop)
        .field("planarFront", &TableComponent::planarFront)
        .field("planarSide", &TableComponent::planarSide)
        .field("fader", &TableComponent::fader)
        .field("animator", &TableComponent::animator);
}
