// Searches for shots off one cushion: kicks, where the cue ball comes off it, and banks, where the target ball does.
#include <algorithm>

#include "game/table/ai/search/PhysicsSimUtils.h"
#include "game/table/ai/search/TableGeometry.h"
#include "game/table/physics/Geometry.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"

using namespace TableGeometry;

namespace PhysicsSimUtils {

namespace {

// A trial's results give the cue ball the id 0, and isTargetBallBeingBlocked needs it to find
// where that ball stopped and to leave it out of the possible blockers.
constexpr int cueBallId = 0;

// Who looks for what.
struct CushionSearch {
    // The kind decides how the aim is built, how trials are read and whether a cushion suits, so
    // one search can serve kicks and banks. Coroutines here take the search by value: their own
    // copy must outlive the caller's expression while they wait at a co_await.
    ShotType kind;
    AICalcContextPtr context;
    Ball ball;
    CancellationToken token;

    bool isKick() const { return kind == ShotType::Kick; }
    ShotContext& shotContext() const { return *context->shotContext; }

    // The ball can't come off a cushion that lies behind its destination, nor be driven against one behind the cue.
    bool canUseCushion(Vec3 railNormal, Vec3 way) const {
        // Normals point from the cushion into the table, and way runs from the destination back to
        // the ball. With a cushion at z = 0 and normal +z, a ball at z = 2 can come off it to a
        // pocket at z = 5 (2 - 5 = -3), but not to one at z = 0 (+2). A bank also needs the line
        // from cue ball to target ball to run towards the cushion.
        return dot(way, railNormal) <= 0 &&
               (isKick() || dot(railNormal, towards(context->initialCueBallPosition, ball->position())) < 0);
    }
    CushionAim aimAt(Vec3 destination, Vec3 railNormal) const {
        return {kind, *context, *ball, destination, railNormal};
    }
    // The aim is const but its shot is held by pointer, so the pocket is set on the very shot that
    // is simulated and returned later.
    CushionAim aimAt(const PocketRef& pocket, Vec3 railNormal) const {
        const CushionAim aim = aimAt(pocket->target(), railNormal);
        aim.shot->pocket = pocket;
        return aim;
    }

    // With two balls on the table, whatever stands in the way goes unnoticed. A shot found like
    // this must still pass judge before it is handed out.
    Task<TrialPtr> withTwoBalls(const ShotPtr& shot) const {
        return runTrial(shot, context->shotContext, {{context->poolBalls().front(), ball}, true, token});
    }
    // The empty list of balls means no restriction, for searches where the other balls decide the
    // result.
    Task<TrialPtr> withAllBalls(const ShotPtr& shot) const {
        return runTrial(shot, context->shotContext, {{}, true, token});
    }
    Task<TrialVerdict> judge(const ShotPtr& shot) const {
        return doesShotPocketValidBalls(shot, context->shotContext, token);
    }
};

// ---- pots ----

struct PotReading : CushionPotResult {
    bool isWanted;  // a pot or a miss, as the player means it
};
// Brings both kinds of result to one form: the common part that narrow works with, and whether the
// player may use the shot. An empty reading means that the trial tells nothing about how to
// correct the aim, so the callers give up that cushion.
std::optional<PotReading> readPot(const CushionSearch& search, const ShotSimResults& trial, int pocketId) {
    if (search.isKick()) {
        if (const auto kick = processKickShotSimulationResults(trial, pocketId))
            return PotReading{*kick, kick->canUseShot(search.shotContext(), *search.ball)};
    } else if (const auto bank = processBankShotSimulationResults(trial, pocketId)) {
        return PotReading{*bank, bank->canUseShot(search.shotContext())};
    }
    return {};
}

// Fouls are sorted out first, so that the shots noted as safe misses are free of them. A null
// result sends offAnyCushion on to the next cushion.
Task<ShotPtr> confirmAmongAllBalls(CushionSearch search, ShotPtr shot) {
    const TrialVerdict verdict = co_await search.judge(shot);
    if (verdict.isFoul) co_return nullptr;
    ShotContext& shotContext = search.shotContext();
    if (!verdict.pocketedShot) {
        shotContext.confirmedSafelyMissedShots.push_back(shot);
        // A harmless miss is good enough to end the search, unless the context wants the possible
        // shots explored further. It has been noted by then either way.
        co_return shotContext.exploreAllPossibleKickBankAndShots() ? nullptr : shot;
    }
    // The wild shot is stored before canUse is asked, so it stays known even if this search
    // rejects it.
    if (verdict.pocketedShot->isAWildShot()) shotContext.setWildShot(verdict.pocketedShot);
    co_return search.context->canUse(verdict.pocketedShot) ? shot : nullptr;
}

// Tries an aim with two balls, corrects it by the reading and repeats, until the pot is as wanted,
// the aim becomes invalid or the tries run out.
Task<ShotPtr> findPotOff(CushionSearch search, PocketRef pocket, Vec3 railNormal) {
    if (!search.canUseCushion(railNormal, towards(pocket->pocketCenter(), search.ball->position()))) co_return nullptr;
    CushionAim aim = search.aimAt(pocket, railNormal);
    for (int i = 0; i < MAX_ITER_FOR_KICK_AND_BANK_SIMS && aim.isValid(); ++i) {
        const TrialPtr trial = co_await search.withTwoBalls(aim.shot);
        const auto reading = readPot(search, *trial, pocket->id);
        if (!reading) break;
        // What the full table says is final for this cushion: a rejected shot isn't narrowed
        // further.
        if (reading->isWanted) co_return co_await confirmAmongAllBalls(search, aim.shot);
        aim.narrow(*reading);
    }
    co_return nullptr;
}

// ---- last resorts ----

Task<ShotPtr> findNonFoulShotOff(CushionSearch search, PocketRef pocket, Vec3 railNormal) {
    // Cushions aren't filtered by canUseCushion here, since touching the ball without a foul is
    // enough and the pocket needn't be reached.
    CushionAim aim = search.aimAt(pocket, railNormal);
    for (int i = 0; i < MAX_ITER_FOR_KICK_AND_BANK_SIMS && aim.isValid(); ++i) {
        const TrialPtr trial = co_await search.withTwoBalls(aim.shot);
        const auto reading = readPot(search, *trial, pocket->id);
        if (!reading) break;
        // The judging trial is run just for aims that touched the target ball. After a foul the
        // narrowing goes on, unlike in findPotOff.
        if (reading->touchedTargetBall && !(co_await search.judge(aim.shot)).isFoul) co_return aim.shot;
        aim.narrow(*reading);
    }
    co_return nullptr;
}

Task<ShotPtr> findFoulKickShotOff(CushionSearch search, PocketRef pocket, Vec3 railNormal) {
    const CushionAim aim = search.aimAt(pocket, railNormal);
    // Taken before the loop, because setAimPoint overwrites the aim. The angles are thus measured
    // from the mirror direction and don't add up: after 5, the next try is at -5, not at 0.
    const Vec3 from = aim.shot->cueBallPosition, mirrorWay = aim.shot->aimPoint() - from;
    for (const float degrees : {0.f, 5.f, -5.f, 10.f, -10.f, 15.f, -15.f, 20.f, -20.f, 25.f}) {
        aim.shot->setAimPoint(from + turned(mirrorWay, degrees), true);
        if (!aim.isValid()) break;
        // The other balls must be present from the start, as they can be struck before the rail
        // and can change the kind of foul.
        const TrialPtr trial = co_await search.withAllBalls(aim.shot);
        if (didCueballHitRailFirst(*trial) && isNonGameEndingFoul(*trial)) co_return aim.shot;
    }
    co_return nullptr;
}

using SearchOffCushion = Task<ShotPtr> (*)(CushionSearch, PocketRef, Vec3 railNormal);
// Takes the first shot found in the order of railFaces, not the best of them. Cushions are tried
// one after another, so later ones cost nothing once a shot is found.
Task<ShotPtr> offAnyCushion(SearchOffCushion findOff, CushionSearch search, PocketRef pocket) {
    for (const Vec3 railNormal : PhysicsManager::railFaces)
        if (const ShotPtr shot = co_await findOff(search, pocket, railNormal)) co_return shot;
    co_return nullptr;
}

// ---- safeties ----

// The ball is to lie at the cushion beside the obstructing one or, where that is far from all cushions, hidden by it.
struct Safety {
    Ball obstructingBall;
    // When empty, the destination is worked out anew for each cushion, and success means that the
    // ball ends up hidden instead of close to this point.
    std::optional<Vec3> closestPointNearRail;
};

std::optional<Vec3> isCloseToARail(Vec3 position, const Bounds& cloth) {
    for (const Vec3 railNormal : PhysicsManager::railFaces) {
        // Going 10 against the normal is meant to leave the cloth, so that closestPoint brings the
        // point back to the edge. One radius inwards is then where a ball's centre lies when it
        // touches the cushion.
        const Vec3 atRail = cloth.closestPoint(position - railNormal * 10) + railNormal * ballRadius;
        // Apart from height, this is the gap between ball and cushion: a gap of three radii is 1.5
        // diameters and counts as close. In a corner the first matching rail in railFaces wins.
        if (distance(atRail, position) < 2 * ballDiameter) return atRail;
    }
    return {};
}

// Beside the obstructing ball, along the cushion: for a kick away from the cue ball, for a bank across from the ball.
Vec3 getAdjustedDestinationPoint(const CushionSearch& search, Vec3 obstacle, Vec3 railNormal) {
    const Vec3 along = cross(railNormal, Vec3::up()), cueBall = search.context->initialCueBallPosition;
    const Vec3 toObstacle = obstacle - cueBall, toBall = search.ball->position() - cueBall;
    // For a bank, the cross products tell on which side of the line from cue ball to obstacle a
    // direction points. Opposite signs mean that along leads away from the target ball's side.
    const bool isAlong =
        search.isKick() ? dot(along, toObstacle) >= 0 : dot(cross(toObstacle, along), cross(toObstacle, toBall)) < 0;
    return Geometry::ClampPositionInCube(obstacle + (isAlong ? along : -along) * MIN_PROXIMITY_DIST, MIN_PROXIMITY_DIST,
                                         *search.context->moveSpace);
}

// Whether the cue ball gets past the obstructing ball.
bool canHit(const ShotInfo& shot, Vec3 obstacle) {
    // Projecting onto the plane across the shot leaves the obstacle's sideways distance from the
    // cue line. An obstacle behind the cue ball has a negative dot product and doesn't matter,
    // however near the line it is.
    const Vec3 toObstacle = obstacle - shot.cueBallPosition;
    return squaredLength(projectOnPlane(toObstacle, shot.cueHitDirection())) > MIN_PROXIMITY_DIST_SQR ||
           dot(shot.cueHitDirection(), toObstacle) < 0;
}

Task<ShotPtr> findAimToReach(CushionSearch search, Safety safety, Vec3 destination, Vec3 railNormal) {
    const auto read = search.isKick() ? processKickShotToJustReachTargetSimulationResults
                                      : processBankShotToJustReachTargetSimulationResults;
    CushionAim aim = search.aimAt(destination, railNormal);
    for (int i = 0; i < MAX_ITER_FOR_KICK_AND_BANK_SIMS && aim.isValid(); ++i) {
        if (!search.isKick() && safety.closestPointNearRail && !canHit(*aim.shot, safety.obstructingBall->position()))
            break;
        const TrialPtr trial = co_await search.withAllBalls(aim.shot);
        const auto reading = read(*trial, destination, search.ball->id);
        if (!reading) break;
        // Passing the destination is enough, as the force is still to be reduced by
        // adjustPowerToJustReachDestination.
        if (reading->passedThroughOrNearDestinationPoint) co_return aim.shot;
        aim.narrow(*reading);
    }
    co_return nullptr;
}

Task<bool> adjustPowerToJustReachDestination(CushionSearch search, Safety safety, ShotPtr shot) {
    // Each force drops a quarter of its distance to 0.04: 0.76 - 0.72 / 4 = 0.58. The strongest
    // that works is taken, and the shot keeps it, since the caller learns no more than success or
    // failure.
    for (const float force : {0.76f, 0.58f, 0.445f, 0.34375f, 0.2678125f}) {
        shot->setShotImpulse(force, true);
        const TrialPtr trial = co_await search.withAllBalls(shot);
        const auto& atRail = safety.closestPointNearRail;
        if (atRail ? squaredLength(finalPosition(*trial, search.ball->id) - *atRail) < MIN_PROXIMITY_DIST_SQR
                   : isTargetBallBeingBlocked(*trial, search.ball->id))
            co_return true;
    }
    co_return false;
}

Task<ShotPtr> findShotToReach(CushionSearch search, Safety safety) {
    for (const Vec3 railNormal : PhysicsManager::railFaces) {
        const Vec3 destination = safety.closestPointNearRail.value_or(
            getAdjustedDestinationPoint(search, safety.obstructingBall->position(), railNormal));
        const Vec3 toDestination = towards(search.ball->position(), destination);
        if (!search.canUseCushion(railNormal, search.isKick() ? -toDestination : toDestination)) continue;
        const ShotPtr shot = co_await findAimToReach(search, safety, destination, railNormal);
        // The aim must be found before the force, because the force trials change the impulse
        // alone and keep the direction.
        if (!shot || !co_await adjustPowerToJustReachDestination(search, safety, shot)) continue;
        const TrialVerdict verdict = co_await search.judge(shot);
        // A safety may neither pocket a ball nor foul. Otherwise the next cushion gets its turn.
        if (!verdict.pocketedShot && !verdict.isFoul) co_return shot;
    }
    co_return nullptr;
}

}  // namespace

Task<ShotPtr> findKickShot(AICalcContextPtr context, Ball ball, PocketRef pocket, CancellationToken token) {
    return offAnyCushion(findPotOff, {ShotType::Kick, context, ball, token}, pocket);
}
Task<ShotPtr> findBankShot(AICalcContextPtr context, Ball ball, PocketRef pocket, CancellationToken token) {
    return offAnyCushion(findPotOff, {ShotType::Bank, context, ball, token}, pocket);
}
// The pocket gives the first aim and the measure for narrowing. The ball needn't drop into it.
Task<ShotPtr> findAnyNonFoulKickShot(AICalcContextPtr context, Ball ball, PocketRef pocket, CancellationToken token) {
    return offAnyCushion(findNonFoulShotOff, {ShotType::Kick, context, ball, token}, pocket);
}
Task<ShotPtr> findAnyNonFoulBankShot(AICalcContextPtr context, Ball ball, PocketRef pocket, CancellationToken token) {
    return offAnyCushion(findNonFoulShotOff, {ShotType::Bank, context, ball, token}, pocket);
}
// Here the pocket serves just to find the mirror direction around which the fan of angles is laid.
Task<ShotPtr> findAnyFoulKickShot(AICalcContextPtr context, Ball ball, PocketRef pocket, CancellationToken token) {
    return offAnyCushion(findFoulKickShotOff, {ShotType::Kick, context, ball, token}, pocket);
}

Task<ShotPtr> missShotByNotGivingAClearShotOfTargetBallToOpponent(AICalcContextPtr context, Ball targetBall,
                                                                  CancellationToken token) {
    // The ball nearest to the target is the one to hide behind. Without a neighbour there is no
    // such safety, and the result is null.
    PoolBall* const neighbour = getClosestBall(context->poolBalls(), *targetBall);
    if (!neighbour) co_return nullptr;
    const Safety safety{neighbour,
                        isCloseToARail(neighbour->position(), context->shotContext->physicsManager().clothBounds())};
    // Banks are tried off the cushions before the first kick is, so a bank wins where both would
    // work.
    for (const ShotType kind : {ShotType::Bank, ShotType::Kick})
        if (const ShotPtr shot = co_await findShotToReach({kind, context, targetBall, token}, safety)) co_return shot;
    co_return nullptr;
}

bool isTargetBallBeingBlocked(const ShotSimResults& trial, int ballId) {
    const Vec3 cueBall = finalPosition(trial, cueBallId), way = finalPosition(trial, ballId) - cueBall;
    return std::ranges::any_of(trial.ballsStateAfterShot, [&](const BallMechanicalData& ball) {
        if (ball.id == cueBallId || ball.id == ballId) return false;
        const Vec3 toBall = ball.position.to<Vec3>() - cueBall, along = project(toBall, way);
        // A ball blocks if it is near the line, ahead of the cue ball and nearer than the target.
        // With the target 10 away, a ball at 4 along the line blocks (16 < 100), one at 12 doesn't
        // (144 > 100).
        return squaredLength(toBall - along) < MIN_PROXIMITY_DIST_SQR && dot(way, along) > 0 &&
               squaredLength(along) < squaredLength(way);
    });
}

}  // namespace PhysicsSimUtils
