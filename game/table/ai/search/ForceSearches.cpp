// Searches for the force at which a shot does what is wanted of it.
#include "game/table/ai/search/PhysicsSimUtils.h"
#include "game/table/ai/search/TableGeometry.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/rules/online/SyncH2HPoolPlayer.h"

namespace PhysicsSimUtils {

namespace {

constexpr int cueBallId = 0;
constexpr int farRailId = 2, nearRailId = 5;  // in a tie-break

// A share of the way down to the softest shot.
float softer(float force, float share) { return force + (MIN_SHOT_IMPULSE - force) * share; }

// The forces that are still in question.
struct Forces {
    float lowest = MIN_SHOT_IMPULSE, highest = ShotInfo::MAX_FORCE;
    float middle() const { return (lowest + highest) * 0.5f; }
    // Relies on the last trial having been run at middle(), or the wrong half is dropped. From 0.2
    // to 1 the trial is at 0.6. If that was too strong, 0.2 to 0.6 remains and the next trial is
    // at 0.4.
    void halve(bool wasTooStrong) { (wasTooStrong ? highest : lowest) = middle(); }
};

// The wrong ball first, or a ball in a pocket that mustn't drop.
bool isFoulOfNearMiss(const RuzuDuzuPlayer& player, const ShotSimResults& trial) {
    // For a player in turns, hitting no ball at all is a foul as well. For others just the state
    // of the balls after the shot counts.
    if (const auto* const inTurns = dynamic_cast<const SyncH2HPoolPlayer*>(&player))
        if (const auto first = firstBallHit(trial); !first || !inTurns->isHittingCorrectBall(*first)) return true;
    return isFoul(&player, trial.ballsStateAfterShot);
}

struct RicochetShotFinderResult {
    ShotPtr ricochetShot, nonFouledShot;  // the second is the softest that stays out without a foul
};

Task<RicochetShotFinderResult> findRicochet(ShotContextPtr shotContext, PocketedShotPtr pocketedShot, PocketRef pocket,
                                            bool atAlternateJaw) {
    const RuzuDuzuPlayer& player = *shotContext->player;
    // A clone, because aim and force are changed here while the pocketed shot must stay as it was
    // for the second jaw.
    const ShotPtr shot = pocketedShot->shotInfo->clone();
    shot->setAimPoint(getAimPointToRicochetTargetBall(*shot, *pocket, atAlternateJaw));
    RicochetShotFinderResult result;
    for (int i = 0; i < MAX_ITER; ++i) {
        // Falls from 1 in equal steps and stays above 0.1: halfway through the loop it is 0.55.
        shot->setShotImpulse(1 - 0.9f * static_cast<float>(i) / MAX_ITER, true);
        const TrialPtr trial = co_await runTrial(shot, shotContext);
        // A trial that pots or fouls is passed over, not taken as the end, since a softer one may
        // still rattle between the jaws.
        if (isInPocket(trial->ballsStateAfterShot, pocketedShot->ballId) || isFoulOfNearMiss(player, *trial) ||
            anyOtherTargetBallInPocket(shot->targetBall->id, &player, *trial))
            continue;
        if (didRicochetBetweenPocketRails(*pocket, *trial)) co_return RicochetShotFinderResult{shot, nullptr};
        // Cloned because the loop goes on changing shot. Later, softer ones replace it.
        result.nonFouledShot = shot->clone();
    }
    co_return result;
}

// Takes for granted that the shot sinks a ball at the force it comes with, as that force isn't
// tried. The result is the force to use: the shot itself is left at the last one tried, so the
// caller must set it.
Task<float> alterShotToSinkBallLessForce(ShotContextPtr shotContext, ShotPtr shot, bool canScratch) {
    const float startingForce = shot->shotImpulse;
    float lastSinking = startingForce;
    for (int i = 0; i < MAX_ITER_IN_FAST_PLAY; ++i) {
        // Goes halfway to the minimum each time. If that were 0.1, a force of 0.9 would lead to
        // 0.5 and then 0.3.
        shot->setShotImpulse(softer(lastSinking, 0.5f), true);
        const TrialPtr trial = co_await runTrial(shot, shotContext);
        // At the first force that fails, the one before it is the softest known to work. With
        // canScratch, a lost cue ball isn't a failure, and it even counts as a pocketed ball.
        if (!anyBallPocketed(*trial) || (!canScratch && isInPocket(trial->ballsStateAfterShot, cueBallId)))
            co_return lastSinking;
        lastSinking = shot->shotImpulse;
    }
    co_return startingForce;
}

Task<float> findShotToHitRailWithMinForce(ShotContextPtr shotContext, ShotPtr shot, int railId) {
    Forces forces;
    for (int i = 0; i < MAX_ITER_IN_FAST_PLAY; ++i) {
        shot->setShotImpulse(forces.middle(), false);
        // Empty if the rail wasn't reached, which calls for more force. A value is the squared
        // speed there: a small one ends the search, a larger one calls for less.
        const std::optional<float> sqrVelocity = hitRailWithMinForce(*co_await runTrial(shot, shotContext), railId);
        if (sqrVelocity && *sqrVelocity < MIN_SQR_VELOCITY) break;
        forces.halve(sqrVelocity.has_value());
    }
    // The last force tried, even if the rounds ran out before the contact was soft enough.
    co_return shot->shotImpulse;
}

// The cue ball comes back from the far rail: the stronger, the further.
Task<ShotPtr> findShotToStopBallAtDesiredPosition(ShotContextPtr shotContext, ShotPtr shot, TargetRange targetRange,
                                                  Forces forces) {
    for (int i = 0; i < MAX_ITER_IN_FAST_PLAY; ++i) {
        shot->setShotImpulse(forces.middle(), false);
        const Vec3 stop = finalPosition(*co_await runTrial(shot, shotContext), cueBallId);
        // Success is measured as flat distance from the actual target, while the ideal target
        // decides which half to keep.
        if (targetRange.inRangeSqr(squaredLength(flatten(stop - targetRange.actualTargetPosition)))) break;
        // The ball is on its way back, so stopping short of the ideal point, seen along the shot,
        // means that it came too far. Shooting towards +z with the ideal at z = 1, a stop at z =
        // 0.4 gives -0.6: too strong.
        forces.halve(dot(shot->shotDirection(), stop - targetRange.idealTargetPosition) < 0);
    }
    co_return shot;
}

}  // namespace

// ---- pots that are legal, or gentle ----

Task<ShotPtr> alterShotToNotFoul(ShotContextPtr shotContext, ShotPtr shot) {
    // Kept so that failure leaves the caller's shot at the force it came with, as the trials
    // change it in place.
    const float startingForce = shot->shotImpulse;
    float force = ShotInfo::MAX_FORCE;
    for (int i = 0; i < MAX_ITER; ++i, force = softer(force, 0.5f)) {
        shot->setShotImpulse(force, true);
        // The foul alone decides. Whether a ball drops isn't asked here.
        if (!(co_await doesShotPocketValidBalls(shot, shotContext)).isFoul) co_return shot;
    }
    shot->setShotImpulse(startingForce, true);
    co_return nullptr;
}

Task<TrialVerdict> checkIfShotCanPocketAtDifferentPower(ShotPtr shot, ShotContextPtr shotContext) {
    const float startingForce = shot->shotImpulse;
    float force = ShotInfo::MAX_FORCE;
    // Quarter steps are finer than the halving in alterShotToNotFoul, so a narrow range of forces
    // that pots the ball is less easily jumped over.
    for (int i = 0; i < MAX_ITER; ++i, force = softer(force, 0.25f)) {
        shot->setShotImpulse(force, false);
        const TrialPtr trial = co_await runTrial(shot, shotContext);
        // The same trial serves for the verdict, so pocket and force belong together. The shot
        // keeps this force.
        if (isInPocket(trial->ballsStateAfterShot, shot->targetBall->id))
            co_return getSunkPocketInfo(trial, *shotContext, shot);
    }
    shot->setShotImpulse(startingForce, false);
    co_return TrialVerdict{};
}

Task<ShotPtr> alterShotToSinkWithoutScratching(ShotContextPtr shotContext, PocketedShotPtr pocketedShot,
                                               bool canLandCueballOnMine) {
    const ShotPtr shot = pocketedShot->shotInfo;
    const float startingForce = shot->shotImpulse;
    float force = ShotInfo::MAX_FORCE;
    for (int i = 0; i < MAX_ITER; ++i) {
        // Softened before the first trial, so the full force itself isn't tried.
        shot->setShotImpulse(force = softer(force, 0.25f), false);
        const TrialPtr trial = co_await runTrial(shot, shotContext);
        // Once the ball no longer drops, going softer is given up. A scratch or a landing on a
        // mine, however, may be cured by less force, so those two go on.
        if (!isInPocket(trial->ballsStateAfterShot, pocketedShot->ballId)) break;
        if (isInPocket(trial->ballsStateAfterShot, cueBallId)) continue;
        if (!canLandCueballOnMine && didCueballLandOnMine(shotContext->player.get(), *trial)) continue;
        // The stored results must match the new force, or later readers would see the old trial
        // with its scratch.
        pocketedShot->shotSimResults = trial;
        pocketedShot->scratched = false;
        co_return shot;
    }
    shot->setShotImpulse(startingForce, false);
    co_return nullptr;
}

// The shot is changed in place and returned, so the caller's pointer sees the softer force too.
Task<ShotPtr> alterShotToSinkBallWithMinForce(ShotContextPtr shotContext, ShotPtr shot, bool canScratch) {
    const float force = co_await alterShotToSinkBallLessForce(shotContext, shot, canScratch);
    shot->setShotImpulse(force, true);
    co_return shot;
}

Task<ShotPtr> alterKickOrBankShotToHitWithMinForce(ShotContextPtr shotContext, ShotPtr shot) {
    // A kick is done with one rail contact, but a bank must show two by the target ball.
    const int contactsNeeded = shot->isKickShot() ? 1 : 2;
    // The force the shot comes with is the upper limit, so the result is softer than that.
    Forces forces{.highest = shot->shotImpulse};
    for (int i = 0; i < MAX_ITER_IN_FAST_PLAY; ++i) {
        shot->setShotImpulse(forces.middle(), true);
        const TrialPtr trial = co_await runTrial(shot, shotContext);
        const RailContacts contacts = getNumRailsHit(*trial, shot->isKickShot() ? nullptr : shot->targetBall.get());
        // The contacts must be there and be slow. Enough of them but too fast means less force,
        // too few means more.
        if (contacts.count >= contactsNeeded && contacts.sqrVelocity < MIN_SQR_VELOCITY) break;
        forces.halve(contacts.count >= contactsNeeded);
    }
    co_return shot;
}

// ---- misses that look like attempts ----

Task<ShotPtr> getShotToNearlySinkTheBall(ShotContextPtr shotContext, PocketedShotPtr pocketedShot) {
    const ShotPtr shot = pocketedShot->shotInfo;
    // A force that sinks the ball is the natural upper limit: the near miss is sought below it.
    Forces forces{.highest = shot->shotImpulse};
    for (int i = 0; i < MAX_ITER; ++i) {
        shot->setShotImpulse(forces.middle(), true);
        const TrialPtr trial = co_await runTrial(shot, shotContext);
        const bool drops = isInPocket(trial->ballsStateAfterShot, pocketedShot->ballId);
        // Staying out isn't enough, as a ball that stops halfway doesn't look like an attempt. It
        // must come to rest near a pocket.
        if (!drops &&
            isCloseToPocket(finalPosition(*trial, pocketedShot->ballId), shotContext->physicsManager().pocketListeners))
            break;
        // A drop was too strong. A ball that stayed out far from the pockets was too weak.
        forces.halve(drops);
    }
    co_return shot;
}

Task<ShotPtr> getRicochetedShotBetweenPockets(ShotContextPtr shotContext, PocketedShotPtr pocketedShot) {
    const ShotInfo& shot = *pocketedShot->shotInfo;
    PocketRef pocket = shot.getOriginalPocketBeingAimedAt();
    // A shot without a stored pocket gets the one that its direction points at, because the jaws
    // to aim for depend on it.
    if (!pocket)
        pocket = getPocketBeingAimedAt(shotContext->physicsManager().pocketListeners, shot.cueBallPosition,
                                       shot.shotDirection2D());
    const RicochetShotFinderResult first = co_await findRicochet(shotContext, pocketedShot, pocket, false);
    if (first.ricochetShot) co_return first.ricochetShot;
    // The other jaw is tried just when the first gave no ricochet, which saves a whole run of
    // trials.
    const RicochetShotFinderResult second = co_await findRicochet(shotContext, pocketedShot, pocket, true);
    if (second.ricochetShot) co_return second.ricochetShot;
    // A plain miss without a foul is second best, and the first jaw's comes before the second's.
    // Null if neither run found one.
    co_return first.nonFouledShot ? first.nonFouledShot : second.nonFouledShot;
}

// ---- where the cue ball stops ----

Task<ShotPtr> findPowerToMoveCueBallToDesiredPos(ShotContextPtr shotContext, ShotPtr shot) {
    // The cue ball rolls alone, so the force found doesn't allow for collisions with other balls.
    const TrialOptions alone{.balls = {shotContext->poolBalls.front()}};
    Forces forces;
    for (int i = 0; i < MAX_ITER_IN_FAST_PLAY; ++i) {
        shot->setShotImpulse(forces.middle(), true);
        const StopResult stop =
            didCueballStopInDesiredPos(*co_await runTrial(shot, shotContext, alone), shot->aimPoint());
        if (stop == StopResult::there) break;
        forces.halve(stop == StopResult::overshot);
    }
    // After a break this repeats the force that worked. If the rounds ran out, it sets the middle
    // of the last range, which hasn't been tried.
    shot->setShotImpulse(forces.middle(), true);
    co_return shot;
}

Task<ShotPtr> findForceToHitBallInTieBreaker(ShotContextPtr shotContext, ShotPtr shot, TargetRange targetRange) {
    // Reaching the far rail takes the least force that makes sense, and coming back to the near
    // rail is already too much. The stop is sought between the two. The searches must run one
    // after another, since they change the same shot.
    const float lowest = co_await findShotToHitRailWithMinForce(shotContext, shot, farRailId);
    const float highest = co_await findShotToHitRailWithMinForce(shotContext, shot, nearRailId);
    co_return co_await findShotToStopBallAtDesiredPosition(shotContext, shot, targetRange, {lowest, highest});
}

}  // namespace PhysicsSimUtils
