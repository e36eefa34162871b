/*
 * The animator sets off everything in its lists at once. The fader remembers on waking which
 * materials the part's renderers wear and makes a see-through copy of each. Every frame it eases
 * the opacity towards 0 or 1, depending on whether the camera is blocked, and setOpacity turns
 * that number into a state: original materials at 1, copies in between, renderers off at 0.
 * Effects that can fade get the same number.
 */
#include "game/table/render/parts/TableSubComponents.h"

#include <algorithm>

#include "engine/async/Clock.h"
#include "engine/data/Culture.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Shader.h"
#include "engine/math/Numbers.h"
#include "engine/motion/Animator.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/render/parts/TableComponent.h"
#include "game/table/render/parts/TableEffects.h"
#include "game/table/render/shaders/ShaderPropertyConstants.h"

void BaseTableSubComponent::describe(TypeDescription<BaseTableSubComponent>& type) {
    type.base<Component>().field("tableComponent", &BaseTableSubComponent::tableComponent);
}

void TableSubComponentAnimator::describe(TypeDescription<TableSubComponentAnimator>& type) {
    type.name("TableSubComponentAnimator")
        .base<BaseTableSubComponent>()
        .field("sfx", &TableSubComponentAnimator::sfx)
        .field("animatedParticles", &TableSubComponentAnimator::animatedParticles)
        .field("animatedLights", &TableSubComponentAnimator::animatedLights)
        .field("legacyAnimations", &TableSubComponentAnimator::legacyAnimations)
        .field("effectControllers", &TableSubComponentAnimator::effectControllers)
        .field("animator", &TableSubComponentAnimator::animator);
}

void TableSubComponentAnimator::runAnimation(const TableAnimationSelection& selection) {
    if (animator) animator->setTrigger("refresh");
    for (const Ref<BaseTableParticleSystem>& particles : animatedParticles) particles->triggerParticles();
    for (const Ref<TableAnimatedPlanarLight>& light : animatedLights) light->runAnimation();
    for (const Ref<ClipPlayer>& player : legacyAnimations) player->play();
    // The list holds plain components, so those that are no effect controllers are passed over.
    // The selection's id reaches the others as the pocket index.
    for (const Ref<Component>& controller : effectControllers)
        if (auto* const effect = dynamic_cast<ITableEffectController*>(controller.get()))
            effect->startAnimation(selection.id);
}

void TableSubComponentAnimator::preloadParticles() {
    for (const Ref<BaseTableParticleSystem>& particles : animatedParticles) particles->preloadParticlesIfEnabled();
}

// Searches depth first: a child's whole subtree comes before its next sibling. A null root gives
// null.
Transform* TableSubComponentAnimator::findTransform(Transform* root, std::string_view name) {
    if (!root || toLower(root->object().name) == toLower(std::string(name))) return root;
    for (int i = 0; i < root->object().childCount(); ++i)
        if (Transform* const found = findTransform(&root->object().child(i)->transform(), name)) return found;
    return nullptr;
}

void TableSubComponentFader::describe(TypeDescription<TableSubComponentFader>& type) {
    type.name("TableSubComponentFader")
        .base<BaseTableSubComponent>()
        .field("animatedShaders", &TableSubComponentFader::animatedShaders);
}

void TableSubComponentFader::onWake() {
    if (!tableComponent) return;
    // This must happen while the renderers still wear their own materials, as these lists are what
    // a finished fade puts back.
    for (const Ref<Renderer>& renderer : tableComponent->fadeableRenderers)
        if (renderer) staticMaterials[renderer->id()] = renderer->sharedMaterials;
    for (const Ref<Component>& controller : tableComponent->fadeableEffectsControllers)
        if (auto* const fadeable = dynamic_cast<IFadeable*>(controller.get()))
            fadeableControllers.emplace_back(fadeable);
    createRuntimeMaterials();
}

void TableSubComponentFader::createRuntimeMaterials() {
    animatedMaterials.clear();
    // An empty slot stays as a null entry, so that each copy keeps the position of its original in
    // the renderer's list.
    for (const auto& [renderer, materials] : staticMaterials)
        for (const std::shared_ptr<Material>& material : materials)
            animatedMaterials[renderer].push_back(material ? animatedMaterial(*material) : nullptr);
}

std::shared_ptr<Material> TableSubComponentFader::animatedMaterial(const Material& source) const {
    static const PropertyId baseOpacity = propertyId("_BaseOpacity"), fromFresnel = propertyId("_OpacityFromFresnel"),
                            depthWrite = propertyId("_ZWrite");
    auto copy = source.copy();
    copy->name = "(ANIMATED) " + source.name;
    const std::shared_ptr<Shader> shader = animatedShaders.empty() ? nullptr : findShader(animatedShaders.front());
    // Only materials with the shader "Lit" change shader. Others, or all if the replacement isn't
    // found, are plain copies, whose opacity can then be set without touching the shared original.
    if (!shader || !source.shader || source.shader->name != "Lit") return copy;
    copy->shader = shader;
    copy->renderQueue = 3250;
    copy->setFloat(baseOpacity, 2);
    copy->setFloat(fromFresnel, 0);
    // A see-through surface that wrote depth would hide things behind it that are drawn later.
    copy->setInt(depthWrite, 0);
    return copy;
}

void TableSubComponentFader::onFrame() {
    constexpr float FADE_RATE = 5;
    const float target = cameraIsBlocked ? 0.0f : 1.0f;
    if (opacity == target) return;
    // Covers a share of the remaining way: frames of 0.02 seconds take 1 to 0.9, then 0.81. That
    // alone would never quite arrive, so the last 0.01 is jumped, which gives the exact 0 or 1
    // that setOpacity and the test above rely on.
    const float next = lerp(opacity, target, clamp01(gameClock().deltaTime() * FADE_RATE));
    setOpacity(std::abs(target - next) < 0.01f ? target : next);
}

// A value set from outside lasts only until the next frame, which eases it on towards the camera's
// target. The materials are swapped before the opacity is written, and the visibility is updated
// first because the next test reads renderersAreHidden.
void TableSubComponentFader::setOpacity(float value) {
    opacity = clamp01(value);
    if (opacity < 1)
        setAnimatedMaterialsActive();
    else
        setAnimatedMaterialsInactive();
    setRendererVisibility(opacity > 0);
    if (opacity < 1 && !renderersAreHidden)
        for (const auto& [renderer, materials] : animatedMaterials)
            for (const std::shared_ptr<Material>& material : materials)
                if (material) material->setFloat(ShaderPropertyConstants::kAnimatedFadeOpacity, opacity);
    for (const Ref<IFadeable>& controller : fadeableControllers)
        if (controller) controller->setFadeValue(opacity);
}

void TableSubComponentFader::show(const std::map<ObjectId, Materials>& materials) {
    if (!tableComponent) return;
    // Renderers without an entry in the map keep the materials they have.
    for (const Ref<Renderer>& renderer : tableComponent->fadeableRenderers)
        if (const auto found = renderer ? materials.find(renderer->id()) : materials.end(); found != materials.end())
            renderer->sharedMaterials = found->second;
}

void TableSubComponentFader::setAnimatedMaterialsActive() {
    if (std::exchange(animatedMaterialsActive, true)) return;
    // The copies may have been destroyed since waking; they are rebuilt from staticMaterials,
    // which is kept.
    if (animatedMaterials.empty()) createRuntimeMaterials();
    show(animatedMaterials);
}

void TableSubComponentFader::setAnimatedMaterialsInactive() {
    if (std::exchange(animatedMaterialsActive, false)) show(staticMaterials);
}

void TableSubComponentFader::setRendererVisibility(bool visible) {
    // The flag holds the opposite of visible, so this returns when nothing changes and the
    // renderers are switched only at the turn.
    if (std::exchange(renderersAreHidden, !visible) == !visible || !tableComponent) return;
    for (const Ref<Renderer>& renderer : tableComponent->fadeableRenderers)
        if (renderer) renderer->setEnabled(visible);
}

void TableSubComponentFader::destroyAnimatedMaterials() { animatedMaterials.clear(); }
