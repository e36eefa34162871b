/*
 * Passes a table's planar elements to a PlanarLightRenderer and hands the resulting pictures to
 * the table's renderers. The calls build on each other: setPlanarElements decides whether the
 * renderer is needed at all, compileStaticLighting makes and fills the buffers, and
 * assignPlanarTextures can then attach them. The shared gate is the renderer's renderState; unless
 * it is Required, baking, registering lights and assigning textures do nothing.
 */
#include "game/table/render/lighting/PlanarLightController.h"

#include "engine/graphics/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/types/TypeDescription.h"
#include "game/core/scene/SceneObjectExtensions.h"

using State = PlanarLightRenderer::PlanarRenderState;

void PlanarLightController::describe(TypeDescription<PlanarLightController>& type) {
    type.name("PlanarLightController")
        .base<Component>()
        .field("allowDynamicUpdate", &PlanarLightController::allowDynamicUpdate)
        .field("planarRenderer", &PlanarLightController::planarRenderer)
        .field("planarViews", &PlanarLightController::planarViews);
}

PlanarLightController* PlanarLightController::findPlanarLightController() {
    Object* const table = findObjectWithTag("TableLoader");
    return table ? table->getComponent<PlanarLightController>() : nullptr;
}

void PlanarLightController::onWake() {
    if (!planarRenderer) planarRenderer = &getOrAddComponent<PlanarLightRenderer>(object());
}

bool PlanarLightController::isRequired() const {
    return planarRenderer && planarRenderer->renderState == State::Required;
}

// Only stores the elements and sets the state; the pictures change with the next
// compileStaticLighting. An empty set schedules the unloading instead, and a bake later in the
// same frame still calls that off.
void PlanarLightController::setPlanarElements(PlanarElements elements) {
    if (!planarRenderer) return;
    if (elements.getNumberOfPlanarElements() < 1) {
        planarRenderer->renderState = State::NotRequired;
        planarRenderer->unloadRenderTexturesAtEndOfFrame();
    } else {
        planarRenderer->renderState = State::Required;
        planarRenderer->setPlanarElements(std::move(elements));
    }
}

// The bake has to come first, because render adds moving lights only once a static picture exists.
void PlanarLightController::compileStaticLighting() {
    if (!isRequired()) return;
    planarRenderer->compileStaticLighting();
    planarRenderer->render();
}

// The buffers are reset before the renderer, since resetting them afterwards would run its setup
// again and switch the planar shaders back on.
void PlanarLightController::reset() {
    if (!planarRenderer) return;
    resetLighting(PlanarLightRenderer::PlanarResetFeature::All);
    planarRenderer->reset();
}

void PlanarLightController::resetLighting(PlanarLightRenderer::PlanarResetFeature feature) {
    if (planarRenderer) planarRenderer->resetLightingBuffers(feature);
}

void PlanarLightController::registerDynamicLight(const Ref<IPlanarLight>& light) {
    if (light && isRequired()) planarRenderer->registerDynamicLight(light);
}

PropertySet PlanarLightController::planarValues(TablePartType compType, PlanarDynamicDir dir) {
    static const PropertyId selectX = propertyId("_Planar_SelectX"), selectY = propertyId("_Planar_SelectY"),
                            alterY = propertyId("_Planar_AlterY"), receive = propertyId("_Planar_Receive_Vals"),
                            boxDesc = propertyId("_Planar_Box_Desc");
    const TableComponentInfo& part =
        TableCustomizationConstants::tableComponentInfo.at(static_cast<std::size_t>(compType));
    const PlanarDirectionInfo& box = PlanarConstants::directionInfo(dir);
    const float length = box.boxLength, scale = 1 / length;
    const bool isTop = dir == PlanarDynamicDir::Top;

    PropertySet values;
    values.setVector(selectX, isTop                            ? Vec4{1, 0, 0, 0.5f}
                              : dir == PlanarDynamicDir::Front ? Vec4{-1, 0, 1, 1}
                                                               : Vec4{0, 1, 1, 0});
    values.setVector(selectY, isTop ? Vec4{0, 1, 0, 0} : Vec4{1, 0, 0, 0});
    // Away from the top, length / 2 - yOffset is the distance from the picture's lower edge up to
    // height zero. With length 1.3 and yOffset -0.125 it is 0.775, so height 0.525 lands on (0.525
    // + 0.775) / 1.3 = 1, the same mapping as in getUVPos.
    values.setVector(alterY, isTop ? Vec4{scale, 0.5f, 1, 0} : Vec4{1, length / 2 - box.yOffset, scale, 0});
    values.setVector(receive, {part.receiveLightIntensity, part.receiveShadowIntensity, 0, 0});
    values.setVector(boxDesc, {length, length / 2, scale, isTop ? 1.0f : 0.0f});
    return values;
}

// Call after a bake: getBuffer returns null until setup has made the buffers. Later bakes reuse
// the same targets.
void PlanarLightController::assignPlanarTextures(TablePartType compType, const std::vector<Ref<Renderer>>& renderers,
                                                 PlanarDynamicDir dir) {
    static const PropertyId texture = propertyId("_PlanarDynamicRT");
    if (!isRequired()) return;
    PropertySet block = planarValues(compType, dir);
    block.setTexture(texture, planarRenderer->getBuffer(dir));
    for (const Ref<Renderer>& renderer : renderers)
        if (renderer) renderer->setBlock(block);
}

void PlanarLightController::showPlanarViews(bool show) {
    if (planarViews) planarViews->setActive(show);
    if (show && planarRenderer) planarRenderer->setShaderRenderTextures();
}
