/*
 * Runs the cue's motions as coroutines that advance once a frame and share one slot, running. Each
 * public animation goes through runAlone, which empties the slot, fills it anew and waits for the
 * end that settle or stopAnyAnimation reports. The motions place the pivot for aiming, entering
 * and leaving, and the slider for the stroke and what follows it. init has to come first, since
 * the motions use the controllers it sets.
 */
#include "game/table/shot/CueStickAnimator.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Random.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/maths/EasingUtil.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/SimConfig.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/ShotController.h"
#include "game/table/shot/ShotPreview.h"

namespace {

constexpr float stillTime = 0.5f;       // the longest pause after a strike
constexpr float wayOffTheTable = 1.5f;  // how far a cue retreats behind the frame
constexpr float calmAcceleration = 30, quickAcceleration = 45, hurriedAcceleration = 78.75f;  // degrees a second each
constexpr float creepingAcceleration = 1;  // while a ball is in the line

// The next frame; false when the animation was stopped meanwhile.
Task<bool> nextStep(CancellationToken token) { co_return !co_await orCancelled(nextFrame(token)); }
Task<bool> pauseFor(float duration, CancellationToken token) {
    co_return !co_await orCancelled(seconds(duration, TimeKind::scaled, token));
}

}  // namespace

void CueStickAnimator::describe(TypeDescription<CueStickAnimator>& type) {
    type.name("CueStickAnimator")
        .base<Component>()
        .field("cueSlider", &CueStickAnimator::cueSlider)
        .field("cueShotPoint", &CueStickAnimator::cueShotPoint)
        .field("cuePivot", &CueStickAnimator::cuePivot);
}

void CueStickAnimator::init(NewCueStickController& controller) {
    cueStickController = &controller;
    shotController = controller.poolEngineManager->shotController;
}

void CueStickAnimator::stopAnyAnimation(bool cancelWaiter) {
    if (!running) return;
    // The slot is emptied before the waiter is told, so that a waiter who starts the next
    // animation finds it free.
    Running stopped = *std::exchange(running, {});
    stopped.cancellation.cancel();
    if (cancelWaiter)
        stopped.end.tryCancel();
    else
        stopped.end.trySet();
}

Task<> CueStickAnimator::runAlone(std::function<Motion(CancellationToken)> motion) {
    stopAnyAnimation(true);
    if (!shotController) throw CancelledException();
    // A cue outlives its table until the end of the frame.
    const Running own{.cancellation = CancellationSource::linked({lifeToken(), shotController->lifeToken()}),
                      .end = CompletionSource<>(*this)};
    // The slot is filled before the motion is created, because a motion of no length may end at
    // once and settle then clears it.
    running = own;
    settle(motion(own.cancellation.token()), own).forget();
    co_await own.end.task();
}

// Whoever stops a motion tells its waiter himself.
Task<> CueStickAnimator::settle(Motion motion, Running own) {
    std::exception_ptr failure;
    try {
        co_await motion;
    } catch (...) {
        failure = std::current_exception();
    }
    // After a stop, running may already hold the next animation, so it must not be reset here.
    if (own.cancellation.isCancelled()) co_return;
    // Cleared before the waiter is told, so that it no longer sees an animation in progress.
    running.reset();
    if (failure)
        own.end.tryFail(failure);
    else
        own.end.trySet();
}

Task<> CueStickAnimator::playPreShotAnimation(Vec3 aimDirection, float animationTime) {
    return runAlone([=, this](CancellationToken token) { return slideIn(aimDirection, animationTime, token); });
}
Task<> CueStickAnimator::playPostShotAnimation(float time, float forceUsed) {
    return runAlone([=, this](CancellationToken token) { return leave(time, forceUsed, token); });
}
Task<> CueStickAnimator::hitCueBallWithCueStick(std::shared_ptr<SimConfig> simConfig) {
    return runAlone([=, this](CancellationToken token) { return stroke(simConfig, token); });
}
// accelarateMore matters only to a swipe; the even turn keeps to animationTime.
Task<> CueStickAnimator::aimTowards(Vec3 direction, bool emulateSwipeMotion, float animationTime, bool accelarateMore) {
    return runAlone([=, this](CancellationToken token) {
        return emulateSwipeMotion ? swipe(direction, animationTime, accelarateMore, token)
                                  : turn(direction, animationTime, token);
    });
}

Vec3 CueStickAnimator::getBoundaryPoint(Vec3 origin, Vec3 forward) const {
    const Ray ray(origin, forward);
    const RayHit hit = shotController->physicsManager->tableOuterBounds().rayCast(ray);
    // When the ray misses the bounds, the origin itself is returned.
    return hit ? ray.at(hit.distance) : origin;
}

// Starts the cue at the edge of the table and brings it to where the pivot stood when called. The
// pivot is turned first, because the edge is looked for along its forward direction.
CueStickAnimator::Motion CueStickAnimator::slideIn(Vec3 aimDirection, float animationTime, CancellationToken token) {
    const Vec3 end = cuePivot->position();
    cuePivot->lookAt(end + aimDirection);
    const Vec3 start = getBoundaryPoint(end, cuePivot->forward());
    cuePivot->setPosition(start);
    for (float elapsed = 0; elapsed < animationTime;) {
        if (!co_await nextStep(token)) co_return false;
        elapsed += gameClock().deltaTime();
        cuePivot->setPosition(lerp(start, end, elapsed / animationTime));
    }
    // The frames seldom add up to exactly animationTime, so the end is set outright. With a time
    // of zero this is the only step.
    cuePivot->setPosition(end);
    co_return true;
}

CueStickAnimator::Motion CueStickAnimator::turn(Vec3 direction, float animationTime, CancellationToken token) {
    const Quat start = cuePivot->rotation(), end = lookRotation(direction);
    // The curve is drawn once for the whole turn; a new one in each frame would make the cue jump.
    const int ease = sharedRandom().range(0, EasingUtil::Num_Ease_Options);
    for (float elapsed = 0; elapsed < animationTime;) {
        if (!co_await nextStep(token)) co_return false;
        elapsed += gameClock().deltaTime();
        cuePivot->setRotation(lerp(start, end, EasingUtil::getClampedEaseValue(elapsed / animationTime, ease, true)));
        cueStickController->refreshShot();
    }
    cuePivot->setRotation(end);
    co_return true;
}

// Turns with growing speed until the direction is reached. animationTime is no fixed length here:
// it is the moment from which the cue hurries.
CueStickAnimator::Motion CueStickAnimator::swipe(Vec3 direction, float animationTime, bool accelarateMore,
                                                 CancellationToken token) {
    const auto pauseTime = [] { return sharedRandom().range(0.15f, 0.3f); };
    const auto degreesUntilPause = [] { return sharedRandom().range(35.f, 60.f); };
    const Quat end = lookRotation(direction);
    const float degrees = angle(cuePivot->rotation(), end);
    float turned = 0, speed = 0, elapsed = 0, nextPause = degreesUntilPause();
    float slowest = calmAcceleration, fastest = quickAcceleration;
    bool isPausing = false;
    while (!equal(cuePivot->rotation(), end)) {
        if (!co_await nextStep(token)) co_return false;
        if (isPausing) {
            const float pause = pauseTime();
            if (!co_await pauseFor(pause, token)) co_return false;
            elapsed += pause;
            // The next pause is counted from the last threshold: after one at 40 degrees, a draw
            // of 50 puts the next at 90. The speed is kept over the pause.
            nextPause += degreesUntilPause();
        }
        elapsed += gameClock().deltaTime();
        // Pauses count as elapsed time too, so a swipe with many of them starts to hurry earlier
        // in its turn.
        const bool speedUp = accelarateMore || elapsed > animationTime;
        if (speedUp) {
            slowest = quickAcceleration;
            fastest = hurriedAcceleration;
        }
        const float progress = degrees == 0 ? 0 : clamp01(1 - angle(cuePivot->rotation(), end) / degrees);
        // The acceleration grows with the share of the way done: halfway it is 37.5 between 30 and
        // 45, and 61.875 once the cue hurries.
        const float step = getDegreesToRotateThisFrame(smoothStep(slowest, fastest, progress), speedUp, speed);
        cuePivot->setRotation(rotateTowards(cuePivot->rotation(), end, step));
        cueStickController->refreshShot();
        // Compared before this frame's step is added, so the pause begins only after the step that
        // follows the crossing.
        isPausing = turned > nextPause;
        turned += step;
    }
    cuePivot->setRotation(end);
    co_return true;
}

// Adds to the speed, which the caller keeps between frames, and returns the way for this one. At
// 0.02 seconds a frame and an acceleration of 30, the speed grows by 0.6, so the first step is
// 0.012 degrees and the second 0.024. A ball in the line does not take away speed already gained;
// it nearly stops its growth, unless the cue is hurrying.
float CueStickAnimator::getDegreesToRotateThisFrame(float acceleration, bool speedUp, float& speed) const {
    const bool isOnBall = cueStickController->shotPreviewer->targetBallListener();
    speed += (isOnBall && !speedUp ? creepingAcceleration : acceleration) * gameClock().deltaTime();
    return speed * gameClock().deltaTime();
}

CueStickAnimator::Motion CueStickAnimator::stroke(std::shared_ptr<SimConfig> simConfig, CancellationToken token) {
    const Vec3 start = cueSlider->position(), end = cueShotPoint->position();
    for (float progress = 0; !equal(cueSlider->position(), end);) {
        if (!co_await nextStep(token)) co_return false;
        // While the simulation is paused, frames pass without progress. The wait comes first, so
        // the stroke can still be stopped then.
        if (simConfig->pausePlayingSim()) continue;
        progress += gameClock().deltaTime() / strokeTime;
        cueSlider->setPosition(lerp(start, end, progress));
    }
    cueSlider->setPosition(end);
    co_return true;
}

CueStickAnimator::Motion CueStickAnimator::leave(float animationTime, float forceUsed, CancellationToken token) {
    // The three parts share animationTime. With 2 seconds and a force of 0.5, the follow-through
    // takes 0.05, the pause 0.5 and the way back the other 1.45. In a short animation the pause is
    // three quarters of the time, which leaves some for the way back.
    const float followTime = animationTime / 20 * forceUsed, pause = std::min(animationTime * 0.75f, stillTime);
    if (!co_await followThrough(followTime, forceUsed, token)) co_return false;
    if (!co_await pauseFor(pause, token)) co_return false;
    co_return co_await swingBack(animationTime - followTime - pause, token);
}

CueStickAnimator::Motion CueStickAnimator::followThrough(float animationTime, float forceUsed,
                                                         CancellationToken token) {
    const Vec3 start = cueSlider->position(), forward = cueSlider->forward();
    // A raised cue follows less far: at 60 degrees to the pivot's direction the factor is 0.5, so
    // a force of 1 moves it by 0.5.
    const Vec3 end = start + forward * (forceUsed * std::abs(dot(forward, cuePivot->forward())));
    for (float elapsed = 0; elapsed < animationTime;) {
        if (!co_await nextStep(token)) co_return false;
        elapsed += gameClock().deltaTime();
        const Vec3 place = lerp(start, end, elapsed / animationTime);
        // Places below the cloth's level or outside its bounds are skipped. The cue then rests at
        // the last allowed one while the time runs on.
        if (place.y > 0 && shotController->physicsManager->clothBounds().contains(place)) cueSlider->setPosition(place);
    }
    co_return true;
}

CueStickAnimator::Motion CueStickAnimator::swingBack(float animationTime, CancellationToken token) {
    const Vec3 start = cuePivot->position(), edge = getBoundaryPoint(start, cuePivot->forward());
    // The cue goes on past the edge in the same line: with the edge 1 away, it ends 2.5 from its
    // start.
    const Vec3 end = edge + normalize(edge - start) * wayOffTheTable;
    // The slider is levelled to the pivot's direction during the retreat, so a raised cue comes
    // down as it leaves.
    const Quat raised = cueSlider->rotation(), level = lookRotation(cuePivot->forward());
    for (float elapsed = 0; elapsed < animationTime;) {
        if (!co_await nextStep(token)) co_return false;
        elapsed += gameClock().deltaTime();
        cuePivot->setPosition(lerp(start, end, elapsed / animationTime));
        cueSlider->setRotation(lerp(raised, level, elapsed / animationTime));
    }
    co_return true;
}
