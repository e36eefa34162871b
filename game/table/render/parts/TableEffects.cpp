/*
 * Runs the effects inside a part's template: particle bursts, a light that follows a curve,
 * animator triggers, a mirroring cloth, the check for a blocked camera, objects that ride on a
 * node of the model, and timed shows. Most build on BaseTableEffect: setupComponent finds the part
 * above them and what they work on when the template is loaded, and the wake and frame methods
 * rely on that. An override therefore calls the base version first. Bursts, light runs and shows
 * are started by a call and ended by the frame methods. A TableAnimationSet has no frames of its
 * own and moves on only when its owner calls update.
 */
#include "game/table/render/parts/TableEffects.h"

#include "engine/async/Clock.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/math/Numbers.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/cameras/CameraSequence2D.h"
#include "game/table/cameras/FadeCameraSequence.h"
#include "game/table/cameras/FlybyCameraSequence.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/render/lighting/PlanarElements.h"
#include "game/table/render/parts/TableComponent.h"
#include "game/table/render/parts/TableSubComponents.h"
#include "game/table/render/reflections/MirrorScript.h"
#include "game/table/render/shaders/BlockPropertyController.h"
#include "game/table/render/shaders/ShaderPropertyConstants.h"
#include "game/table/render/utils/ArtHelpers.h"

void BaseTableEffect::describe(TypeDescription<BaseTableEffect>& type) {
    type.base<Component>().field("parentComponent", &BaseTableEffect::parentComponent);
}

// The search begins above the object, so its own tag doesn't count. It ends at the first tagged
// ancestor, even if that one has no TableComponent, and the result is then null.
TableComponent* BaseTableEffect::getParentComponent(const Object& object) {
    for (const Object* above = object.parent(); above; above = above->parent())
        if (above->tag == "TableComponent") return above->getComponent<TableComponent>();
    return nullptr;
}

// Null without a part, which callers have to check. Without a mayaRoot the searches of
// AnimatedFelt and FollowFBXParent start at the part's own object.
Object* BaseTableEffect::modelRoot() const {
    if (!parentComponent) return nullptr;
    return parentComponent->mayaRoot ? parentComponent->mayaRoot.get() : &parentComponent->object();
}

// ---- particles ----

void BaseTableParticleSystem::describe(TypeDescription<BaseTableParticleSystem>& type) {
    type.base<BaseTableEffect>()
        .field("allowPreload", &BaseTableParticleSystem::allowPreload)
        .field("particles", &BaseTableParticleSystem::particles);
}

void BaseTableParticleSystem::setInPreload(bool preloads) {
    isInPreload = preloads;
    for (const Ref<ParticleSystem>& system : particles) {
        // The block is read, changed and written back, so that its other properties survive.
        PropertySet block = system->block();
        block.setFloat(ShaderPropertyConstants::kAnimatedFadeOpacity, preloads ? 0 : 1);
        system->setBlock(block);
    }
}

void BaseTableParticleSystem::preloadParticlesIfEnabled() {
    if (!allowPreload) return;
    // The opacity must be 0 before the particle is emitted, or it could be seen.
    setInPreload(true);
    for (const Ref<ParticleSystem>& system : particles) system->emit(1);
}

// Ends a preload once the particles of all systems have died, which brings the opacity back to 1.
// With an empty list that is so at the next frame.
void BaseTableParticleSystem::onFrame() {
    const auto isEmpty = [](const Ref<ParticleSystem>& system) { return system->particleCount() == 0; };
    if (isInPreload && std::ranges::all_of(particles, isEmpty)) setInPreload(false);
}

void BaseTableParticleSystem::triggerParticles() {
    for (const Ref<ParticleSystem>& system : particles) {
        // A burst may come while the preload still runs. Its hidden particle is removed first,
        // because it would become visible when the opacity returns to 1 below.
        if (isInPreload) system->clear();
        system->play(playsChildren());
    }
    if (isInPreload) setInPreload(false);
}

void TableAnimatedParticleSystem::describe(TypeDescription<TableAnimatedParticleSystem>& type) {
    type.name("TableAnimatedParticleSystem")
        .base<BaseTableParticleSystem>()
        .field("forceSingleSystem", &TableAnimatedParticleSystem::forceSingleSystem);
}

void TableAnimatedParticleSystem::setupComponent() {
    BaseTableEffect::setupComponent();
    // Without a system on this object the list stays as the template gave it.
    if (auto* const system = getComponent<ParticleSystem>()) particles = {system};
}

void TableAnimatedParticleSystemGroup::describe(TypeDescription<TableAnimatedParticleSystemGroup>& type) {
    type.name("TableAnimatedParticleSystemGroup").base<BaseTableParticleSystem>();
}

void TableAnimatedParticleSystemGroup::setupComponent() {
    BaseTableEffect::setupComponent();
    // The list already holds the systems further down, and playsChildren stays false here, so that
    // a nested system isn't started again through its parent.
    const std::vector<ParticleSystem*> systems = object().getComponentsInChildren<ParticleSystem>(true);
    particles.assign(systems.begin(), systems.end());
}

// ---- a light, a trigger, a mirror ----

void TableAnimatedPlanarLight::describe(TypeDescription<TableAnimatedPlanarLight>& type) {
    using C = TableAnimatedPlanarLight;
    type.name("TableAnimatedPlanarLight")
        .base<BaseTableEffect>()
        .field("lightIntensity", &C::lightIntensity)
        .field("animDelay", &C::animDelay)
        .field("animDuration", &C::animDuration)
        .field("lightSource", &C::lightSource);
}

void TableAnimatedPlanarLight::setupComponent() {
    BaseTableEffect::setupComponent();
    if (!lightSource) lightSource = getComponent<PlanarDynamicLight>();
}

// A call during a run starts it over, delay included.
void TableAnimatedPlanarLight::runAnimation() {
    animOn = true;
    animTime = 0;
    animDelayLeft = animDelay;
}

// Returns the light's factor for this frame, 0 when idle or delayed. With a delay of 0.1 and
// frames of 0.04 seconds, the delay goes to 0.06, 0.02 and -0.02 while three frames return 0, and
// the fourth is the first to move along the curve. The overshoot of 0.02 isn't carried over.
float TableAnimatedPlanarLight::advance(float seconds) {
    if (!animOn) return 0;
    if (animDelayLeft > 0) {
        animDelayLeft -= seconds;
        return 0;
    }
    // animTime is the share of the run that is done, from 0 to 1: with a duration of 2, a frame of
    // 0.5 seconds adds 0.25. The lower bound keeps a duration of 0 from dividing by zero.
    animTime = std::min(1.f, animTime + seconds / std::max(animDuration, 0.001f));
    // Cleared before the curve is read, so its value at 1 still lasts one frame before the light
    // goes dark.
    animOn = animTime < 1;
    return lightIntensity.evaluate(animTime);
}

void TableAnimatedPlanarLight::onFrame() {
    // Set on idle frames too, and the 0 from advance is what keeps the light dark between runs.
    if (lightSource) lightSource->setIntensityMult(advance(gameClock().deltaTime()));
}

void TableAnimationComponent::describe(TypeDescription<TableAnimationComponent>& type) {
    type.name("TableAnimationComponent")
        .base<BaseTableEffect>()
        .field("trigger", &TableAnimationComponent::trigger)
        .field("animator", &TableAnimationComponent::animator)
        .operation("execute", &TableAnimationComponent::execute);
}

void TableAnimationComponent::setupComponent() {
    BaseTableEffect::setupComponent();
    if (!animator) animator = getComponent<Animator>();
}

void TableAnimationComponent::setTrigger(Parameter parameter) {
    if (animator) animator->setTrigger(parameter);
}

void AnimatedFelt::describe(TypeDescription<AnimatedFelt>& type) {
    type.name("AnimatedFelt")
        .base<BaseTableEffect>()
        .field("hasMirror", &AnimatedFelt::hasMirror)
        .field("mirrorData", &AnimatedFelt::mirrorData)
        .field("mirrorOffset", &AnimatedFelt::mirrorOffset);
}

// The new components go on the object of the first mesh found from the model's root, not on this
// one. Without hasMirror, a part or a mesh, nothing is added.
void AnimatedFelt::onWake() {
    auto* const felt = hasMirror && modelRoot() ? modelRoot()->getComponentInChildren<MeshRenderer>(true) : nullptr;
    if (!felt) return;
    felt->object().addComponent<BlockPropertyController>().setRenderer(felt);
    auto& mirror = felt->object().addComponent<MirrorScript>();
    mirror.mirrorData = mirrorData;
    mirror.reflectionOffset = mirrorOffset;
}

// ---- out of the camera's way ----

void CameraInvisibilityTrigger::describe(TypeDescription<CameraInvisibilityTrigger>& type) {
    type.name("CameraInvisibilityTrigger").base<BaseTableEffect>().field("radius", &CameraInvisibilityTrigger::radius);
}

void CameraInvisibilityTrigger::setupComponent() {
    BaseTableEffect::setupComponent();
    // The scale is a width: 0.4 gives a radius of 0.2. Only x counts, as the check treats the
    // place as a circle.
    radius = transform().worldScale().x / 2;
}

// A mesh on it only shows authors where it is.
void CameraInvisibilityTrigger::onWake() { destroy(getComponent<MeshRenderer>()); }

void CameraInvisibilityTrigger::onFrame() {
    constexpr int framesBetweenLooks = 5;
    const PoolCameraManager* const cameras = PoolCameraManager::instance();
    // Looks on every fifth frame only, so a change can be noticed a few frames late. Without a
    // manager or a part, the last answer stays.
    if (gameClock().frameCount() % framesBetweenLooks != 0 || !cameras || !parentComponent) return;
    const PoolCameraSequence* const view = cameras->CurrentCameraSequence();
    // A cast of a null view gives null, so having no current sequence counts as an ordinary
    // camera.
    const bool isActionCamera =
        dynamic_cast<const FlybyCameraSequence*>(view) || dynamic_cast<const FadeCameraSequence*>(view);
    // The 2D view never counts as blocked, so switching to it also takes back an earlier report.
    const bool isBlocked = !dynamic_cast<const CameraSequence2D*>(view) && cameras->gameCamera() &&
                           isCameraBlocked(*cameras->gameCamera(), transform().position(), radius, isActionCamera);
    // exchange stores the new answer and returns the old one. Starting from false, the answers
    // true, true, false lead to calls on the first and third only.
    if (std::exchange(cameraIsBlocked, isBlocked) != isBlocked) parentComponent->setCameraBlocked(isBlocked);
}

// The height of the view at a distance is twice the tangent of half the angle times that distance,
// and the aspect turns it into the width. 90 degrees, an aspect of 2 and a distance of 1 give 4.
// The field of view is in degrees.
float CameraInvisibilityTrigger::getFrustumWidth(const Camera& camera, float distance) {
    return camera.aspect() * 2 * std::tan(camera.fieldOfView / 2 * pi / 180) * distance;
}

// The camera stands outside the table, looks at it, and has that place on its own side, nearer to the middle.
static bool looksPast(Vec3 eye, Vec3 forward, Vec3 place, float radius) {
    // Half sizes measured from the origin, with y holding the limit for z. An eye at x 1.0 and z
    // 0.5 is over the table; at z 0.9 it is outside.
    constexpr Vec2 tableLimit{1.25f, 0.75f};
    if (std::abs(eye.x) <= tableLimit.x && std::abs(eye.z) <= tableLimit.y) return false;
    const bool isOnItsSide = (eye.z >= 0) == (place.z >= 0) && dot(eye, place) > 0;
    // The first test is that the view turns towards the origin, the second that the eye is farther
    // from it than the place.
    const bool looksAcross = dot(eye, forward) < 0 && dot(eye, eye) > dot(place, place);
    // Besides, the eye must be close to the line x = 0, within 0.25 for a radius of 0.2, or the
    // place must be more than 0.5 away from that line.
    return isOnItsSide && looksAcross && (std::abs(eye.x) < radius * 1.25f || std::abs(place.x) > 0.5f);
}

// Works on the floor plane, so heights don't matter for the distance. A place right at the eye
// blocks any camera, and for an action camera that is the only test. Otherwise the place must pass
// looksPast and its circle must reach into the middle half of the view.
bool CameraInvisibilityTrigger::isCameraBlocked(const Camera& camera, Vec3 place, float radius, bool isActionCamera) {
    constexpr float innerLimit = 0.25f;  // of the view's width, to each side
    const auto flat = [](Vec3 v) { return Vec3{v.x, 0, v.z}; };
    const Transform& eye = camera.transform();
    const Vec3 way = flat(place - eye.position());
    // With a radius of 0.2 this holds below 0.22. For a radius above 0 it also keeps the division
    // by the length of way from meeting zero.
    if (length(way) < radius * 1.1f) return true;
    if (isActionCamera || !looksPast(flat(eye.position()), eye.forward(), flat(place), radius)) return false;
    // The way turned by a quarter and cut to the radius: way (0, 0, 2) and radius 0.2 give (0.2,
    // 0, 0).
    const Vec3 side = Vec3{way.z, 0, -way.x} * (radius / length(way));
    // The width is taken at the depth along the view, not at the straight distance; a width of 4
    // gives a limit of 1.
    const float limit = innerLimit * getFrustumWidth(camera, dot(eye.forward(), way));
    const auto toTheRight = [&](Vec3 point) { return dot(eye.right(), point - eye.position()); };
    // Both edges are tested, so a circle partly inside counts. With a limit of 1 and a radius of
    // 0.2, a place 1.1 to the right has its near edge at 0.9 and blocks; at 1.3 that edge is at
    // 1.1 and it doesn't.
    return toTheRight(place + side) > -limit && toTheRight(place - side) < limit;
}

// ---- following a node ----

void FollowFBXParent::describe(TypeDescription<FollowFBXParent>& type) {
    type.name("FollowFBXParent")
        .base<BaseTableEffect>()
        .field("targetName", &FollowFBXParent::targetName)
        .field("destroyIfTargetDestroyed", &FollowFBXParent::destroyIfTargetDestroyed)
        .field("batch", &FollowFBXParent::batch);
}

// If no node is found, nothing is attached and onLate leaves the object where it is.
void FollowFBXParent::attachToTarget() {
    Transform* const root = modelRoot() ? &modelRoot()->transform() : nullptr;
    if (Transform* const node = TableSubComponentAnimator::findTransform(root, targetName)) attachToTarget(*node);
}

// Keeps the present offset in the node's own axes, so that a later turn of the node swings the
// object round it. Both must stand as intended when this is called, since their pose at that
// moment is what onLate restores.
void FollowFBXParent::attachToTarget(Transform& node) {
    target = &node;
    wasAttached = true;
    relativePos = node.toLocalDirection(transform().position() - node.position());
    relativeRot = inverse(node.rotation()) * transform().rotation();
}

void FollowFBXParent::onLate() {
    if (!target) {
        // wasAttached tells a node that has gone from one that was never found; only the first may
        // take this object with it.
        if (wasAttached && destroyIfTargetDestroyed) destroy(&object());
        return;
    }
    transform().setPosition(target->position() + target->rotation() * relativePos);
    transform().setRotation(target->rotation() * relativeRot);
    if (batch) batch->updateProperties();
}

// ---- a show ----

void TableAnimationSet::describe(TypeDescription<TableAnimationSet>& type) {
    type.field("animationTime", &TableAnimationSet::animationTime)
        .field("hideWhenNotAnimating", &TableAnimationSet::hideWhenNotAnimating)
        .field("legacyAnimators", &TableAnimationSet::legacyAnimators)
        .field("effectControllers", &TableAnimationSet::effectControllers);
}

void TableAnimationSet::setHidden(bool isHidden) {
    for (const Ref<Object>& object : hideWhenNotAnimating) object->setActive(!isHidden);
}

void TableAnimationSet::startAnimation() {
    constexpr int noPocket = -1;
    inAnimation = true;
    animationTimeLeft = animationTime;
    // Shown before the effects and clips are started, as these may sit on the hidden objects.
    setHidden(false);
    for (const Ref<Component>& controller : effectControllers)
        if (auto* const effect = dynamic_cast<ITableEffectController*>(controller.get()))
            effect->startAnimation(noPocket);
    for (const Ref<ClipPlayer>& player : legacyAnimators) {
        player->stop();
        player->play();
    }
}

// May also be called before the time is up; update then leaves the set alone until the next start.
void TableAnimationSet::endAnimation() {
    inAnimation = false;
    for (const Ref<Component>& controller : effectControllers)
        if (auto* const effect = dynamic_cast<ITableEffectController*>(controller.get())) effect->stopAnimation();
    for (const Ref<ClipPlayer>& player : legacyAnimators) player->stop();
    setHidden(true);
}

void TableAnimationSet::update(float seconds) {
    // The time runs only during a show, as the subtraction is skipped otherwise. With an
    // animationTime of 3 and frames of 0.5 seconds, the sixth update ends it.
    if (inAnimation && (animationTimeLeft -= seconds) <= 0) endAnimation();
}

void TableGroupAnimation::describe(TypeDescription<TableGroupAnimation>& type) {
    type.name("TableGroupAnimation").base<Component>().field("animSet", &TableGroupAnimation::animSet);
}

void TableGroupAnimation::onFrame() { animSet.update(gameClock().deltaTime()); }

void TableGroupAnimation::setRefProbe(Transform* probe) {
    for (Renderer* const renderer : object().getComponentsInChildren<Renderer>(true)) renderer->probeAnchor = probe;
}
