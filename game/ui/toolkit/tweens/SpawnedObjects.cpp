/*
 * Launches clones of a template element towards a destination, and creates single instances that
 * may end after a time. `OnSpawnClones` schedules the launches; each goes through `launch` and
 * `fly`, and the end of its flight calls `arrive`. `unlaunched` counts the clones still to come
 * and `flying` holds those on their way; the request is complete when both are empty.
 * `TemplateInstantiator` stands apart and keeps one instance, which the next one replaces.
 */
#include "game/ui/toolkit/tweens/SpawnedObjects.h"

#include "engine/base/Log.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Rects.h"
#include "engine/motion/TransformTweens.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/ui/toolkit/DelayedActionDispatcher.h"
#include "game/ui/toolkit/ToolkitUtil.h"

// A random value on either side of zero: 50 gives -50 to 50. `std::abs` keeps the bounds in order
// for a negative spread.
static float upTo(float spread) { return looksRandom().range(-std::abs(spread), std::abs(spread)); }

void UISpawnedObjectDestination::describe(TypeDescription<UISpawnedObjectDestination>& type) {
    type.name("UISpawnedObjectDestination")
        .base<Component>()
        .field("hitEvents", &UISpawnedObjectDestination::hitEvents)
        .operation("TargetHit", &UISpawnedObjectDestination::TargetHit);
}

void UISpawnedObjectOrigin::describe(TypeDescription<UISpawnedObjectOrigin>& type) {
    type.name("UISpawnedObjectOrigin")
        .base<Component>()
        .field("Clones", &UISpawnedObjectOrigin::Clones)
        .field("cloneTemplate", &UISpawnedObjectOrigin::cloneTemplate)
        .field("cloneDestination", &UISpawnedObjectOrigin::cloneDestination)
        .field("spawnInterval", &UISpawnedObjectOrigin::spawnInterval)
        .field("spawnCompleteDelay", &UISpawnedObjectOrigin::spawnCompleteDelay)
        .field("motionDuration", &UISpawnedObjectOrigin::motionDuration)
        .field("tweenSize", &UISpawnedObjectOrigin::tweenSize)
        .field("tweenAlpha", &UISpawnedObjectOrigin::tweenAlpha)
        .field("wiggle", &UISpawnedObjectOrigin::wiggle)
        .field("wiggleStrength", &UISpawnedObjectOrigin::wiggleStrength)
        .field("wigglesPerSecond", &UISpawnedObjectOrigin::wigglesPerSecond)
        .field("startPositionSpread", &UISpawnedObjectOrigin::startPositionSpread)
        .field("endPositionSpread", &UISpawnedObjectOrigin::endPositionSpread)
        .field("randomizeStartRotation", &UISpawnedObjectOrigin::randomizeStartRotation)
        .field("motionCurve", &UISpawnedObjectOrigin::motionCurve)
        .field("alphaCurve", &UISpawnedObjectOrigin::alphaCurve)
        .field("spawnEvents", &UISpawnedObjectOrigin::spawnEvents)
        .field("deathEvents", &UISpawnedObjectOrigin::deathEvents)
        .field("spawnStartEvents", &UISpawnedObjectOrigin::spawnStartEvents)
        .field("spawnCompleteEvents", &UISpawnedObjectOrigin::spawnCompleteEvents)
        .operation("OnSpawnClones", takingNothing(&UISpawnedObjectOrigin::OnSpawnClones))
        .operation("setDestination", &UISpawnedObjectOrigin::setDestination);
}

// The whole batch is counted before the first launch. Otherwise, with an interval of 0.1 and a
// flight of 0.05, the first of three clones would land while `flying` is empty and complete the
// request too early. Adding to the count lets a second request overlap the first; completion then
// waits for both.
void UISpawnedObjectOrigin::OnSpawnClones(PostSpawnAction postSpawnAction) {
    if (Clones <= 0) return completeLater();
    unlaunched += Clones;
    for (int i = 0, count = Clones; i < count; ++i) {
        // Captured by copy, since the delayed launches run after this method has returned. The
        // action gets a clone that is already placed and flying, after `spawnEvents` and, for the
        // first one, before `spawnStartEvents`.
        const auto spawn = [=, this] {
            --unlaunched;
            RectTransform& clone = launch();
            if (postSpawnAction) postSpawnAction(clone.object());
            if (i == 0) spawnStartEvents.raise();
        };
        DelayedActionDispatcher::start(*this, spawn, spawnInterval * static_cast<float>(i));
    }
}

// `cloneTemplate` and `cloneDestination` must be set by now, as both are dereferenced without a
// check. The clone needs its place before `fly`, which takes its position as the start of the
// flight.
RectTransform& UISpawnedObjectOrigin::launch() {
    RectTransform& clone = *instantiate(*cloneTemplate, cloneTemplate->object().parent());
    flying.emplace_back(&clone);
    clone.object().setActive(true);
    clone.setPosition(transform().position());
    Quat rotation = clone.rotation();
    // Hundredths of the quaternion's z, not degrees: a setting of 10 shifts z by at most 0.1.
    rotation.z += upTo(0.01f * randomizeStartRotation);
    clone.setRotation(rotation);
    fly(clone);
    spawnEvents.raise();
    return clone;
}

void UISpawnedObjectOrigin::fly(RectTransform& clone) {
    const RectTransform& goal = rectOf(*cloneDestination);
    if (auto* const group = clone.getComponent<CanvasGroup>(); group && tweenAlpha)
        tween(*group, &CanvasGroup::alpha, 0, motionDuration, {.ease = alphaCurve});
    if (tweenSize) tweenSizeDelta(clone, goal.rect().size(), motionDuration, {.ease = motionCurve});

    // The shake has a value of its own, which is added to the flight.
    const auto stray = std::make_shared<Vec3>();
    // The flight sets the position anew at each step, so a shake that wrote to the clone itself
    // would be overwritten. It writes to `stray` instead, which both sets of lambdas keep alive
    // after this method returns.
    if (wiggle) {
        shakeRotation(clone, {0, 0, wiggleStrength}, motionDuration, {wigglesPerSecond, 100, false});
        shake(
            clone, [stray] { return *stray; }, [stray](const Vec3& way) { *stray = way; },
            {startPositionSpread, startPositionSpread, 0}, motionDuration, {wigglesPerSecond, 100, true});
    }
    // The flight runs in the space of the clone's parent, so the goal's world position is
    // converted to it. This is done once: a destination that moves later is not followed.
    const Transform& space = clone.object().parent()->transform();
    const Vec3 end = space.toLocalPoint(goal.position()) + Vec3{upTo(endPositionSpread), upTo(endPositionSpread), 0};
    tweenFrom(clone, clone.localPosition(), end, motionDuration,
              [&clone, stray](const Vec3& place) { clone.setLocalPosition(place + *stray); },
              {.ease = motionCurve, .onComplete = [this, &clone] { arrive(clone); }, .alsoOwnedBy = this});
}

// Listeners are called while the clone still exists. The destination is checked again, as it may
// have gone during the flight.
void UISpawnedObjectOrigin::arrive(RectTransform& clone) {
    if (cloneDestination) cloneDestination->TargetHit();
    deathEvents.raise();
    const bool wasFlying = std::erase(flying, Ref(&clone)) > 0;  // not if a listener has disabled the origin
    destroy(&clone.object());
    if (wasFlying && flying.empty() && unlaunched == 0) completeLater();
}

// Also reached by a request for no clones, which raises `spawnCompleteEvents` after the delay
// without any start event.
void UISpawnedObjectOrigin::completeLater() {
    invokeAfter(spawnCompleteDelay, [this] { spawnCompleteEvents.raise(); });
}

// A count left over from cancelled launches would keep the next request from ever completing, so
// it is set to zero. The list is emptied before the clones are destroyed, and `arrive` can tell
// from this that its clone's request has ended.
void UISpawnedObjectOrigin::onDisabled() {
    DelayedActionDispatcher::cancel(*this);
    unlaunched = 0;
    for (const auto& clone : std::exchange(flying, {}))
        if (clone) destroy(&clone->object());
}

// Two names differ from their members: `template` is a keyword in C++, and `onDestroy` is already
// the component's own method. Templates use the names in quotes.
void TemplateInstantiator::describe(TypeDescription<TemplateInstantiator>& type) {
    type.name("TemplateInstantiator")
        .base<Component>()
        .field("template", &TemplateInstantiator::source)
        .field("target", &TemplateInstantiator::target)
        .field("destroyAfterSeconds", &TemplateInstantiator::destroyAfterSeconds)
        .field("onInstantiate", &TemplateInstantiator::onInstantiate)
        .field("onDestroy", &TemplateInstantiator::onInstanceDestroyed)
        .operation("InstantiateTemplate", &TemplateInstantiator::InstantiateTemplate)
        .operation("DestroyInstantiatedTemplate", &TemplateInstantiator::DestroyInstantiatedTemplate);
}

void TemplateInstantiator::onWake() {
    if (!source) logError("There is no prefab referenced on PrefabInstantiator on " + object().name);
}

// Also raises `onInstanceDestroyed` first, even if there was no instance yet. With a lifetime of
// 1, a second call after 0.6 seconds drops the old timer, and the new instance stays until 1.6.
void TemplateInstantiator::InstantiateTemplate() {
    DestroyInstantiatedTemplate();
    if (source) instantiatedTemplate = instantiate(source, target ? &target->object() : &object());
    onInstantiate.raise();
    if (destroyAfterSeconds > 0)
        DelayedActionDispatcher::start(*this, [this] { DestroyInstantiatedTemplate(); }, destroyAfterSeconds);
}

void TemplateInstantiator::DestroyInstantiatedTemplate() {
    DelayedActionDispatcher::cancel(*this);  // or an earlier instance's time would end the next one
    destroy(instantiatedTemplate.get());
    onInstanceDestroyed.raise();
}
