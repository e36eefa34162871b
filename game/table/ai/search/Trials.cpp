// One trial shot, and what the rules of its game would say to it.
#include <algorithm>

#include "game/table/ai/search/PhysicsSimUtils.h"
#include "game/table/ai/search/TableGeometry.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/eightball/AightRuzuDuzuPlayer.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"
#include "game/table/shot/NewCueStickController.h"

namespace PhysicsSimUtils {

namespace {

constexpr int cueBallId = RuzuDuzuGameLogic::cueBallId, blackBallId = RuzuDuzuGameLogic::blackBallId;

// A null player is allowed here: the cast gives null again, and the rules below then treat the
// game as not being eight-ball.
const AightRuzuDuzuPlayer* ofEightBall(const RuzuDuzuPlayer* player) {
    return dynamic_cast<const AightRuzuDuzuPlayer*>(player);
}
const SyncH2HPoolPlayer* inTurns(const RuzuDuzuPlayer* player) {
    return dynamic_cast<const SyncH2HPoolPlayer*>(player);
}

template<class Report>
bool hasReport(const ShotSimResults& trial) {
    return std::ranges::any_of(trial.shotResults,
                               [](const auto& report) { return dynamic_cast<const Report*>(report.get()); });
}

// Goes through the new pots in the order of the layout, not in the order they fell, and takes the
// first ball that counts for the player. A pot also changes the shot passed in, since
// alterShotTypeIfRequired works on the shared object; without a valid pot the shot stays as it was
// and the result is null.
PocketedShotPtr firstPot(const TrialPtr& trial, const RuzuDuzuPlayer* player, const ShotPtr& shot) {
    for (const BallMechanicalData& ball : newlyPocketedBalls(*trial)) {
        if (!isValidBallPocketed(player, ball.id)) continue;
        shot->alterShotTypeIfRequired(ball.pocketId);
        return std::make_shared<PocketedShotInfo>(
            PocketedShotInfo{shot, ball.id, ball.pocketId, trial, isInPocket(trial->ballsStateAfterShot, cueBallId)});
    }
    return nullptr;
}

}  // namespace

// The parameters come by value because the coroutine can be suspended in simulate after its caller
// has moved on. An empty options.balls stands for the balls of the context. A token in the options
// replaces the context's token inside the simulation only; the context itself is still asked
// before and after it.
Task<TrialPtr> runTrial(ShotPtr shot, ShotContextPtr shotContext, TrialOptions options) {
    shotContext->throwIfCancelled();
    const FImpulse impulse = shotContext->player->cueStickController->getImpulse(*shot);
    const auto trial = co_await shotContext->physicsManager().simulate(
        options.balls.empty() ? shotContext->poolBalls : options.balls, impulse, shot->cueBallPosition,
        shotContext->player, options.ignoreMines, options.token.value_or(shotContext->cancellationToken()));
    // Throwing here keeps callers from judging a simulation that was broken off.
    if (trial.cancelled) throw CancelledException();
    shotContext->throwIfCancelled();
    co_return trial.results;
}

Task<TrialVerdict> doesShotPocketValidBalls(ShotPtr shot, ShotContextPtr shotContext,
                                            std::optional<CancellationToken> token) {
    const TrialPtr trial = co_await runTrial(shot, shotContext, {.token = token});
    co_return getSunkPocketInfo(trial, *shotContext, shot);
}

// Outside games in turns a scratch is passed on whatever canScratch says, and mines are looked for
// as well. In turns the black ball comes first: sunk at the wrong time, it leaves a verdict
// without a pot. Otherwise a pot and a foul can stand side by side, as when a valid ball and the
// cue ball both fall and canScratch is false, so callers have to look at both.
TrialVerdict getSunkPocketInfo(const TrialPtr& trial, const ShotContext& shotContext, const ShotPtr& shot) {
    const RuzuDuzuPlayer* const player = shotContext.player.get();
    const bool scratched = isInPocket(trial->ballsStateAfterShot, cueBallId);
    if (!inTurns(player)) return {firstPot(trial, player, shot), scratched, didCueballLandOnMine(player, *trial)};
    if (isNonAllowedFoul(player, trial->ballsStateAfterShot, scratched)) return {nullptr, true};
    return {firstPot(trial, player, shot),
            (scratched && !shotContext.canScratch) || isAFoulShotInSyncH2HGame(*trial, *player)};
}

// ---- where the balls end ----

const BallMechanicalData* findBall(const BallStates& states, int ballId) {
    // The pointer leads into states and is good only while that list lives unchanged. Of several
    // balls with one id, the first is found.
    const auto found = std::ranges::find(states, ballId, &BallMechanicalData::id);
    return found == states.end() ? nullptr : &*found;
}

bool isInPocket(const BallStates& states, int ballId) {
    const BallMechanicalData* const ball = findBall(states, ballId);
    return ball && ball->isInPocket();
}

Vec3 finalPosition(const ShotSimResults& trial, int ballId) {
    const BallMechanicalData* const ball = findBall(trial.ballsStateAfterShot, ballId);
    if (!ball) throw Exception("Ball " + std::to_string(ballId) + " took no part in the trial");
    return ball->position.to<Vec3>();
}

BallStates newlyPocketedBalls(const ShotSimResults& trial) {
    BallStates balls;
    // By place: several balls of a layout may have one id.
    for (std::size_t i = 0; i < trial.ballsStateAfterShot.size(); ++i) {
        const BallMechanicalData& ball = trial.ballsStateAfterShot[i];
        // The cue ball is left out, so a scratch never appears among the pots. Both layouts must
        // list the balls in the same order.
        if (ball.id != cueBallId && ball.isInPocket() && !trial.ballsStateBeforeShot.at(i).isInPocket())
            balls.push_back(ball);
    }
    return balls;
}

// ---- the rules ----

bool isFoul(const RuzuDuzuPlayer* player, const BallStates& after) {
    // Stricter than isNonAllowedFoul: in eight-ball a sunk black ball counts here even when the
    // player's isBlack is set.
    return isInPocket(after, cueBallId) || (ofEightBall(player) && isInPocket(after, blackBallId));
}

bool isNonAllowedFoul(const RuzuDuzuPlayer* player, const BallStates& after, bool scratched) {
    const AightRuzuDuzuPlayer* const shooter = ofEightBall(player);
    // The black ball may fall only if isBlack is set and the cue ball stays up. Black down,
    // isBlack true and no scratch gives false; add a scratch and it gives true.
    return shooter && isInPocket(after, blackBallId) && (scratched || !shooter->isBlack);
}

bool isNonGameEndingFoul(const ShotSimResults& trial) {
    // Looks at nothing but the black ball, so it is also true after a shot without any foul.
    return !ofEightBall(trial.shotPlayer.get()) || !isInPocket(trial.ballsStateAfterShot, blackBallId);
}

bool isAFoulShotInSyncH2HGame(const ShotSimResults& trial, const RuzuDuzuPlayer& player) {
    const std::optional<int> first = firstBallHit(trial);
    // Only for a player of a game in turns, since the result of the cast is used directly. Hitting
    // nothing, or the wrong ball first, settles the matter before rails are counted.
    if (!first || !inTurns(&player)->isHittingCorrectBall(*first)) return true;
    // After a correct first hit, one rail or one valid pot is enough: 0 rails with 1 valid pot is
    // no foul, 0 rails with no valid pot is one.
    return getNumRailsHit(trial, nullptr).count == 0 && !didPocketCorrectBall(trial, &player);
}

bool isValidBallPocketed(const RuzuDuzuPlayer* player, int ballId) {
    const AightRuzuDuzuPlayer* const shooter = ofEightBall(player);
    // Until a type is assigned, and outside eight-ball, each ball but the cue ball counts, the
    // black one included. For games in turns, getSunkPocketInfo turns away a black ball sunk too
    // early before it gets here.
    return shooter && shooter->hasTypeAssigned() ? shooter->hasSameBallType(ballId) : ballId != cueBallId;
}

bool didPocketCorrectBall(const ShotSimResults& trial, const RuzuDuzuPlayer* player) {
    return std::ranges::any_of(newlyPocketedBalls(trial),
                               [&](const BallMechanicalData& ball) { return isValidBallPocketed(player, ball.id); });
}

bool anyOtherTargetBallInPocket(int targetBallId, const RuzuDuzuPlayer* player, const ShotSimResults& trial) {
    return inTurns(player) && std::ranges::any_of(newlyPocketedBalls(trial), [&](const BallMechanicalData& ball) {
               return ball.id != targetBallId && isValidBallPocketed(player, ball.id);
           });
}

bool anyBallPocketed(const ShotSimResults& trial) {
    bool wasObjectBall = false;
    for (const auto& report : trial.shotResults)
        if (const auto* const pot = dynamic_cast<const SimBallPocketed*>(report.get()))
            wasObjectBall = !pot->pocketBall.simBall->isCueBall();
    return wasObjectBall;
}

bool didCueballLandOnMine(const RuzuDuzuPlayer* player, const ShotSimResults& trial) {
    const auto* const shooter = dynamic_cast<const SimultaneousH2HPoolPlayer*>(player);
    // The mine is inferred: while the player has traps, a force from outside is taken as proof.
    // Which ball was pushed is not asked.
    return shooter && !shooter->traps.empty() && hasReport<SimExternalForceApplied>(trial);
}

StopResult didCueballStopInDesiredPos(const ShotSimResults& trial, Vec3 desiredPos) {
    if (hasReport<SimCollision>(trial) || hasReport<SimBallPocketed>(trial)) return StopResult::overshot;
    const Vec3 start = findBall(trial.ballsStateBeforeShot, cueBallId)->position.to<Vec3>();
    const Vec3 stop = finalPosition(trial, cueBallId);
    // Compares distances from the start, not directions. On a straight roll to a goal 1.00 away, a
    // stop at 1.01 has overshot although it lies within 0.02 of the goal, 0.99 is there, and 0.95
    // is too short.
    if (squaredLength(stop - start) > squaredLength(desiredPos - start)) return StopResult::overshot;
    return length(flatten(stop - desiredPos)) < 0.02f ? StopResult::there : StopResult::tooShort;
}

}  // namespace PhysicsSimUtils

// ---- a shot that pots ----

bool PocketedShotInfo::isAWildShot() const {
    const ShotInfo& shot = *shotInfo;
    // Without a target ball there is no plan to depart from, so the shot is not wild. With one, a
    // shot that names no pocket is wild even if the right ball fell.
    return shot.targetBall && (ballId != shot.targetBall->id || !shot.pocket || pocketId != shot.pocket->id);
}

void PocketedShotInfo::updateShotPocket() {
    // Writes to the shared shot, so whoever else holds it sees the new pocket too.
    shotInfo->updatePocket(shotInfo->player->cueStickController->poolEngineManager->getPocket(pocketId));
}

int PocketedShotInfo::getNumTargetBallsPocketed() const {
    const auto isTarget = [&](const BallMechanicalData& ball) {
        // The trial's ball is matched by id to the ball its listener holds, because isTargetBall
        // needs that one. Entries without a listener are passed over.
        return std::ranges::any_of(shotSimResults->bodyToListener, [&](const auto& entry) {
            const Ref<BallListener>& listener = entry.second;
            return listener && listener->poolBall->id == ball.id && PoolBall::isTargetBall(listener->poolBall.get());
        });
    };
    return static_cast<int>(std::ranges::count_if(PhysicsSimUtils::newlyPocketedBalls(*shotSimResults), isTarget));
}

Vec3 PocketedShotInfo::getCueballInitialAccel() const {
    // Impulse over mass is the change of speed, in spite of the name: 0.34 on a mass of 0.17 would
    // give 2.
    return shotSimResults->fImpulse.impulse.to<Vec3>() / PhysicsManager::cueBallMass();
}
