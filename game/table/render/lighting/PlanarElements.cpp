/*
 * Answers what a table's lighting asks of its splats, shadows and flames, and moves the flames.
 * The getters for place, angles and scale read the transform at the time of the call, so a moved
 * element reports its new place. A PlanarDynamicLight has no frame hook of its own and flickers
 * only when its updateIntensity is called, while a PoolDynamicLight registers itself with the
 * PlanarLightController and may copy an engine light every frame. PlanarElements gathers the
 * elements below an object into lists, by kind and, for shadows, by direction.
 */
#include "game/table/render/lighting/PlanarElements.h"

#include <cmath>

#include "engine/async/Clock.h"
#include "engine/base/Random.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Texture.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/render/lighting/PlanarLightController.h"

namespace {

// fmod keeps the sign of its input, so a negative rest gets one more turn: -30 gives 330, and 750
// gives 30.
Vec3 positiveAngles(const Transform& transform) {
    const auto positive = [](float angle) {
        const float rest = std::fmod(angle, 360.0f);
        return rest < 0 ? rest + 360 : rest;
    };
    const Vec3 angles = transform.eulerAngles();
    return {positive(angles.x), positive(angles.y), positive(angles.z)};
}

Vec4 place(const Transform& transform) {
    const Vec3 position = transform.position();
    return {position.x, position.y, position.z, 0};
}

}  // namespace

Vec3 BasePlanarShadow::runtimeProp_EulerAngles() const { return positiveAngles(transform()); }
Vec3 BasePlanarShadow::runtimeProp_LocalScale() const { return transform().localScale(); }
Vec4 BasePlanarShadow::shaderProp_Position() const { return place(transform()); }

// Joins side and number: Front with idx 2 gives "FrontShadow2". A dir outside the three values
// leaves the side away instead of reading past the array.
std::string BasePlanarShadow::getShadowTextureName() const {
    constexpr const char* sides[] = {"Top", "Front", "Side"};
    const auto side = static_cast<std::size_t>(dir);
    return (side < std::size(sides) ? sides[side] : std::string()) + "Shadow" + std::to_string(idx);
}

// Drops the authors' helpers: the picture's renderer and the clip plane's whole object. The
// component stays, since its getters need only its fields and transform.
void BasePlanarShadow::onWake() {
    if (auto* const picture = getComponent<MeshRenderer>()) destroy(picture);
    if (farClipPlane) destroy(&farClipPlane->object());
}

Vec3 PlanarStaticTexturedLight::runtimeProp_EulerAngles() const { return positiveAngles(transform()); }
Vec3 PlanarStaticTexturedLight::runtimeProp_LocalScale() const { return transform().localScale(); }
Vec3 PlanarStaticTexturedLight::runtimeProp_Position() const { return transform().position(); }
Vec4 PlanarStaticTexturedLight::shaderProp_Position() const { return place(transform()); }
void PlanarStaticTexturedLight::onWake() {
    if (visualization) destroy(visualization.get());
}

Vec3 PlanarDynamicLight::runtimeProp_Position() const { return transform().position(); }

// Each kind of flame is the same flicker with other numbers: new targets per second, then the pull
// to the middle. None leaves brightness and reach as they are.
void PlanarDynamicLight::updateIntensity(float deltaTime) {
    switch (animationType) {
        case FireLightAnimation::TikiTorch:
            return updateAnimation_FastFire(3.1f, 0.4f, deltaTime);
        case FireLightAnimation::FireBasin:
            return updateAnimation_FastFire(5.1f, 0.8f, deltaTime);
        case FireLightAnimation::DragonBreath:
            return updateAnimation_DragonBreath(11.1f, 1.8f, deltaTime);
        case FireLightAnimation::None:
            return;
    }
}

// Chases a random target between 0 and 1 that jumps now and then and otherwise drifts back to 0.5.
// The steps grow with deltaTime and are capped at 1, so a long frame lands on the target and does
// not overshoot.
void PlanarDynamicLight::updateAnimation_FastFire(float changeFreq, float rateFadeToMiddle, float deltaTime) {
    static Random chance;  // looks only: the game's own draws stay in step on both machines
    // The chance of a jump is frequency times frame time: 3.1 at 1/60 s is about 0.05 per frame,
    // so about 3 jumps a second at that frame rate.
    const float target = chance.range(0.0f, 1.0f) < changeFreq * deltaTime ? chance.range(0.0f, 1.0f) : targMult;
    const float step = clamp01(5 * deltaTime);
    // At 1/60 s the step is 5/60, a twelfth of what is left to go; from 0.2 s on it is 1.
    intensity += step * (lerp(minIntensity, maxIntensity, clamp01(target)) - intensity);
    range += step * (lerp(minRange, maxRange, clamp01(target)) - range);
    // The target fades after use: at a rate of 0.4 and 0.1 s, a target of 1 becomes 1 + 0.04 *
    // (0.5 - 1) = 0.98.
    targMult = target + clamp01(rateFadeToMiddle * deltaTime) * (0.5f - target);
    colorLerp += clamp01(2 * deltaTime) * (target - colorLerp);
}

// Adds a breath to the flicker: a sine on unscaled time, with a period of about 0.63 s, gives a
// factor from 0.79 to 1.21. It can carry the brightness past maxIntensity.
void PlanarDynamicLight::updateAnimation_DragonBreath(float changeFreq, float rateFadeToMiddle, float deltaTime) {
    updateAnimation_FastFire(changeFreq, rateFadeToMiddle, deltaTime);
    intensity *= 1 + 0.21f * static_cast<float>(std::sin(10 * gameClock().unscaledTime()));
}

Vec3 PoolDynamicLight::runtimeProp_Position() const { return transform().position(); }

// Without a controller the light joins nothing, and no later frame tries again.
void PoolDynamicLight::onFirstFrame() {
    if (auto* const controller = PlanarLightController::findPlanarLightController())
        controller->registerDynamicLight(this);
}

void PoolDynamicLight::onFrame() {
    if (!useEngineLight) return;
    // Looks once, even when there is no light to find. The engine light is switched off so that it
    // does not shine a second time beside its copy.
    if (!std::exchange(hasLookedForLight, true)) {
        engineLight = getComponent<Light>();
        if (engineLight) engineLight->setEnabled(false);
    }
    if (!engineLight) return;
    range = engineLight->range;
    color = engineLight->color;
    intensity = engineLight->intensity;
}

Vec3 PlanarShadowCutout::position() const { return transform().position(); }
void PlanarShadowCutout::setPosition(Vec3 position) { transform().setPosition(position); }
void PlanarShadowCutout::onWake() { destroy(&object()); }

int PlanarElements::getNumberOfPlanarElements() const {
    return static_cast<int>(staticLights.size() + dynamicLights.size() + staticShadows_Top.size() +
                            staticShadows_Front.size() + staticShadows_Side.size());
}

// One entry in any list is enough to stop the search: a template that lists a single light gets no
// shadows added. For the same reason a second call after a successful one adds no duplicates.
void PlanarElements::addMissing(const Object& root) {
    if (getNumberOfPlanarElements() > 0) return;
    for (auto* const light : root.getComponentsInChildren<PlanarStaticTexturedLight>(true))
        staticLights.push_back(light);
    for (auto* const light : root.getComponentsInChildren<PlanarDynamicLight>(true)) dynamicLights.push_back(light);
    // A direction that is neither Side nor Front falls to Top.
    for (auto* const shadow : root.getComponentsInChildren<BasePlanarShadow>(true))
        (shadow->dir == PlanarDynamicDir::Side    ? staticShadows_Side
         : shadow->dir == PlanarDynamicDir::Front ? staticShadows_Front
                                                  : staticShadows_Top)
            .push_back(shadow);
}

void describe(EnumDescription<PlanarDynamicDir>& type) {
    type.value("Top", PlanarDynamicDir::Top)
        .value("Front", PlanarDynamicDir::Front)
        .value("Side", PlanarDynamicDir::Side);
}
void describe(EnumDescription<PlanarTextureResolution>& type) {
    type.value("r_64", PlanarTextureResolution::r_64)
        .value("r_128", PlanarTextureResolution::r_128)
        .value("r_256", PlanarTextureResolution::r_256)
        .value("r_512", PlanarTextureResolution::r_512)
        .value("r_1024", PlanarTextureResolution::r_1024);
}
void describe(EnumDescription<PlanarDynamicLight::FireLightAnimation>& type) {
    using Animation = PlanarDynamicLight::FireLightAnimation;
    type.value("TikiTorch", Animation::TikiTorch)
        .value("FireBasin", Animation::FireBasin)
        .value("DragonBreath", Animation::DragonBreath)
        .value("None", Animation::None);
}

// Gives no name of its own; PlanarShadowDecal names this type as its base and adds no fields.
void BasePlanarShadow::describe(TypeDescription<BasePlanarShadow>& type) {
    type.base<Component>()
        .field("idx", &BasePlanarShadow::idx)
        .field("intensity", &BasePlanarShadow::intensity)
        .field("shadowSize", &BasePlanarShadow::shadowSize)
        .field("shadowSoftness", &BasePlanarShadow::shadowSoftness)
        .field("textureResolution", &BasePlanarShadow::textureResolution)
        .field("mirrorX", &BasePlanarShadow::mirrorX)
        .field("mirrorZ", &BasePlanarShadow::mirrorZ)
        .field("dir", &BasePlanarShadow::dir)
        .field("sharedTextureOverride", &BasePlanarShadow::sharedTextureOverride)
        .field("texture", &BasePlanarShadow::texture)
        .field("farClipPlane", &BasePlanarShadow::farClipPlane);
}
void PlanarShadowDecal::describe(TypeDescription<PlanarShadowDecal>& type) {
    type.name("PlanarShadowDecal").base<BasePlanarShadow>();
}
void PlanarStaticTexturedLight::describe(TypeDescription<PlanarStaticTexturedLight>& type) {
    type.name("PlanarStaticTexturedLight")
        .base<Component>()
        .field("color", &PlanarStaticTexturedLight::color)
        .field("intensity", &PlanarStaticTexturedLight::intensity)
        .field("mirrorX", &PlanarStaticTexturedLight::mirrorX)
        .field("mirrorZ", &PlanarStaticTexturedLight::mirrorZ)
        .field("texture", &PlanarStaticTexturedLight::texture)
        .field("visualization", &PlanarStaticTexturedLight::visualization);
}
// targMult, colorLerp, intensity and range are left out: they are the state of the running
// flicker, not settings.
void PlanarDynamicLight::describe(TypeDescription<PlanarDynamicLight>& type) {
    type.name("PlanarDynamicLight")
        .base<Component>()
        .field("minColor", &PlanarDynamicLight::minColor)
        .field("maxColor", &PlanarDynamicLight::maxColor)
        .field("minIntensity", &PlanarDynamicLight::minIntensity)
        .field("maxIntensity", &PlanarDynamicLight::maxIntensity)
        .field("minRange", &PlanarDynamicLight::minRange)
        .field("maxRange", &PlanarDynamicLight::maxRange)
        .field("animationType", &PlanarDynamicLight::animationType)
        .field("minFPS", &PlanarDynamicLight::minFPS);
}
void PoolDynamicLight::describe(TypeDescription<PoolDynamicLight>& type) {
    type.name("PoolDynamicLight")
        .base<Component>()
        .field("useEngineLight", &PoolDynamicLight::useEngineLight)
        .field("range", &PoolDynamicLight::range)
        .field("color", &PoolDynamicLight::color)
        .field("intensity", &PoolDynamicLight::intensity);
}
void PlanarShadowCutout::describe(TypeDescription<PlanarShadowCutout>& type) {
    type.name("PlanarShadowCutout")
        .base<Component>()
        .field("intensity", &PlanarShadowCutout::intensity)
        .field("texture", &PlanarShadowCutout::texture);
}
void PlanarElements::describe(TypeDescription<PlanarElements>& type) {
    type.name("PlanarElements")
        .field("staticLights", &PlanarElements::staticLights)
        .field("dynamicLights", &PlanarElements::dynamicLights)
        .field("staticShadows_Top", &PlanarElements::staticShadows_Top)
        .field("staticShadows_Front", &PlanarElements::staticShadows_Front)
        .field("staticShadows_Side", &PlanarElements::staticShadows_Side);
}
