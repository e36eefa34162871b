// The part of H2HAIManager that plays the chosen shot for the eye: it looks at another shot first, swings the cue past
// the line and back, and draws it slowly.
#include <algorithm>

#include "engine/base/Random.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Transform.h"
#include "game/core/maths/EasingUtil.h"
#include "game/table/ai/players/H2HAIManager.h"
#include "game/table/ai/search/PoolAICalculator.h"
#include "game/table/ai/search/TableGeometry.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/table/shot/CueStickAnimator.h"
#include "game/table/shot/NewCueStickController.h"

using namespace TableGeometry;

namespace {

constexpr float TAP_TO_AIM_PROBABILITY = 0.7f;                      // else the cue is swiped round
constexpr float MIN_PULL_BACK_TIME = 0.4f, MAX_PULL_BACK_TIME = 3;  // seconds
constexpr int MAX_PREVIEW_SHOTS = 1, MAX_PREVIEW_SHOTS_WHEN_ALLOWING_TIMER_EXPIRATION = 3;
constexpr float FIRST_SHOT_MISS_PCT = 0.1f;
constexpr float fullPower = 0.98f;  // such a shot follows the pull without a pause

// Kicks and banks of another type than the chosen shot are left out. When the shot is called, a
// preview must go to the same pocket, and one without a pocket is refused.
bool canExploreShot(const ShotPtr& shot, const ShotContext& shotContext) {
    const ShotPtr& selected = shotContext.selectedShot;
    if (shot == selected || (shot->isKickOrBankShot() && shot->shotType != selected->shotType)) return false;
    return !shotContext.isCallingShot || (shot->pocket && shot->pocket == selected->pocket);
}

// The thinnest cuts, which a person looks at and gives up, and then the chosen shot.
std::vector<ShotPtr> getShotsToTry(const AICalcContext& context) {
    const ShotContext& shotContext = *context.shotContext;
    // Up to three previews while the time is to run out, none when the cue ball can be moved,
    // otherwise 0 or 1, as range leaves out its upper bound.
    const int count = shotContext.allowTimerToExpire ? MAX_PREVIEW_SHOTS_WHEN_ALLOWING_TIMER_EXPIRATION
                      : context.canMoveCueBall       ? 0
                                                     : sharedRandom().range(0, MAX_PREVIEW_SHOTS + 1);
    std::vector<ShotPtr> shots = shotContext.possibleShots;
    std::erase_if(shots, [&](const ShotPtr& shot) { return !canExploreShot(shot, shotContext); });
    std::ranges::stable_sort(shots, {}, &ShotInfo::hitAngleCosine);
    shots.resize(std::min(shots.size(), static_cast<std::size_t>(count)));
    // Goes last and is added once, since canExploreShot rejects it above; actOutShot waits for
    // this very shot to swing the cue and open the spin modal.
    shots.push_back(shotContext.selectedShot);
    return shots;
}

// For unit directions a right angle gives 2 and a reversal 3, before the pace is applied; a cue
// that already points there gets 0.05.
float getTransitionTime(Vec3 from, Vec3 to) {
    const float cosine = dot(from, to);
    return cosine > 0.99999f ? 0.05f : std::clamp(2 - cosine, 0.f, 3.f);
}

// In radians, to the edge of the ball that lies in the sense of the turn.
float getMaxRotation(Vec3 from, Vec3 cueBall, Vec3 ball, Vec3 axis) {
    const auto [first, second] = directionsPast(cueBall, ball, ballDiameter);
    const Vec3 toFirst = cross(from, first);
    // The turn from the current aim to the first edge has to go the same way round as axis. If the
    // aim already lies on that edge, the cross product is zero and the second edge is taken.
    const bool isFirstAhead = !equal(toFirst, Vec3()) && dot(toFirst, axis) > 0;
    return signedAngle(from, isFirstAhead ? first : second, axis) * degreesToRadians;
}

// A little too far, but not past the ball that is aimed at.
Vec3 getOverShootDirection(Vec3 from, const ShotInfo& shot, const BallListener* ball) {
    const Vec3 to = shot.shotDirection2D(), axis = cross(from, to);
    const float mostRadians = ball ? getMaxRotation(from, shot.cueBallPosition, ball->poolBall->position(), axis) : pi;
    // For unit directions the length of axis is the sine of the turn, so tiny turns overshoot by
    // nearly 25 percent and a right angle by 5. A turn of 30 degrees gets 1.25 - 0.1 = 1.15 and
    // goes to 34.5 degrees.
    const Vec3 beyond = slerpUnclamped(from, to, 1.25f - 0.2f * std::min(length(axis), 1.f));
    return flatten(rotateTowards(from, beyond, mostRadians, 1));
}

// Aims swings + 1 times: with 2 swings, twice beyond the line and then exactly along it. The exact
// pass must be the last, as it leaves the cue on the line of the shot.
Task<> exploreShot(ShotContextPtr shotContext, ShotPtr shot, int swings, float slowness) {
    const NewCueStickController& cue = *shotContext->player->cueStickController;
    bool swipes = sharedRandom().range(0.f, 1.f) >= TAP_TO_AIM_PROBABILITY;
    const Ref<BallListener> ball = PoolAICalculator::getBallBeingAimedAt(*shot);
    float pace = slowness;
    for (int swingsLeft = swings; swingsLeft >= 0; --swingsLeft) {
        const Vec3 from = cue.cuePivot->forward();
        const Vec3 to = swingsLeft ? getOverShootDirection(from, *shot, ball.get()) : shot->shotDirection2D();
        // Timed by the angle to the true line, not to the overshoot.
        const float time = getTransitionTime(from, shot->shotDirection2D()) * pace;
        co_await cue.cueStickAnimator->aimTowards(to, swipes, time, swingsLeft > 0);
        shotContext->throwIfCancelled();
        // The first turn may be a tap; later ones swipe, with a time factor of 0.6 to 0.9 of the
        // first.
        swipes = true;
        pace = slowness * sharedRandom().range(0.6f, 0.9f);
    }
}

}  // namespace

int H2HAIManager::numWiggles() { return sharedRandom().range(0, 3); }
float H2HAIManager::delayAfterPullingSlider() { return sharedRandom().range(0.1f, 0.2f); }
bool H2HAIManager::shouldMissFirstShot(const ShotContext& shotContext, float missPct) {
    return shotContext.randomFloat01 < FIRST_SHOT_MISS_PCT || approximately(missPct, 1);
}

Wait H2HAIManager::pauseFor(const ShotContext& shotContext, float duration, TimeKind kind) {
    return seconds(duration, kind, shotContext.cancellationToken());
}

Task<> H2HAIManager::overTime(ShotContextPtr shotContext, float duration, std::function<void(float)> step) {
    for (float elapsed = 0; elapsed < duration;) {
        co_await nextFrame(shotContext->cancellationToken());
        elapsed += gameClock().deltaTime();
        // A long last frame is cut to 1, so step ends on exactly 1. With a duration of zero it
        // isn't called at all.
        step(clamp01(elapsed / duration));
    }
}

Task<> H2HAIManager::prepareToTakeShot(Context context) {
    const Task<> acting = actOutShot(context);
    if (!context->shotContext->allowTimerToExpire) return acting;
    // The caller gets a finished task, so calculateComputersShot can return the selected shot
    // while the acting still runs.
    acting.forget();
    return {};
}

Task<> H2HAIManager::actOutShot(Context context) {
    const ShotContextPtr shotContext = context->shotContext;
    const ShotPtr selected = shotContext->selectedShot;
    co_await addAnyInitialDelay(shotContext);

    co_await pauseFor(*shotContext, shotContext->radomDelayWhenExploringShots());
    for (const ShotPtr& shot : getShotsToTry(*context)) {
        // Previews get a single exact aim; the chosen shot gets 0 to 2 swings before it.
        co_await exploreShot(shotContext, shot, shot == selected ? numWiggles() : 0, slowness(*shotContext));
        if (shot == selected) co_await openSpinModal(shotContext);
        co_await pauseFor(*shotContext, shotContext->radomDelayWhenExploringShots());
    }
    co_await beforePullingShotSlider(shotContext);

    // From 0.4 to 3 seconds, or 1.2 to 9 for a hesitating player.
    const float pullTime = sharedRandom().range(MIN_PULL_BACK_TIME, MAX_PULL_BACK_TIME) * slowness(*shotContext);
    const int ease = sharedRandom().range(0, EasingUtil::Num_Ease_Options);
    // The lambda may capture locals by reference because this coroutine waits for overTime to end.
    co_await overTime(shotContext, pullTime, [&](float progress) {
        const float pull = selected->shotImpulse * EasingUtil::getClampedEaseValue(progress, ease, true);
        shotContext->player->cueStickController->pullUISlider(pull);
    });
    if (selected->shotImpulse < fullPower) co_await pauseFor(*shotContext, delayAfterPullingSlider());
}
