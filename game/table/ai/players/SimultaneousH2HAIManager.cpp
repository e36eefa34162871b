/*
 * Adapts the two-player search to a game in which the player object holds the balls, the pocket
 * rules, the score and the break and tie-break states. A tie-break gets its own context type,
 * which calculateComputersShot recognises and answers with a search for the right force instead of
 * the usual stages. Elsewhere the overrides restrict the pockets and make the computer miss a
 * finishing pot that would leave its score below the minimum. Both ways end in setSelectedShot and
 * then prepareToTakeShot.
 */
#include "game/table/ai/players/SimultaneousH2HAIManager.h"

#include <algorithm>

#include "engine/types/TypeDescription.h"
#include "game/table/ai/search/PhysicsSimUtils.h"
#include "game/table/ai/search/TableGeometry.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/rules/fastbreak/SimultaneousH2HGameManager.h"
#include "game/table/rules/fastbreak/SimultaneousH2HGameState.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"

namespace {

// Throws std::bad_cast if the player belongs to another game.
const SimultaneousH2HPoolPlayer& inFastBreak(const RuzuDuzuPlayer& player) {
    return dynamic_cast<const SimultaneousH2HPoolPlayer&>(player);
}
const SimultaneousH2HPoolPlayer& shooter(const ShotContext& shotContext) { return inFastBreak(*shotContext.player); }

// None when every pocket counts.
const std::vector<int>* validPocketIds(const ShotContext& shotContext) {
    const auto& rules = shooter(shotContext).gameRules;
    // Points into the player's rules, so it must not be kept longer than they are.
    return rules && rules->usePocketRule && rules->validPocketIds ? &*rules->validPocketIds : nullptr;
}

// If this shot were the last.
bool wouldScoreTooWell(const ShotContext& shotContext) {
    // With a minimum of 10, a total of 8 gives 9 < 10 and is too good, while 9 gives 10 and is
    // not.
    return shooter(shotContext).totalScore() + 1 < shotContext.minimumScore;
}

}  // namespace

void SimultaneousH2HAIManager::describe(TypeDescription<SimultaneousH2HAIManager>& type) {
    type.name("SimultaneousH2HAIManager").base<H2HAIManager>();
}

// ---- the rules of the game ----

bool SimultaneousH2HAIManager::cannotTarget(const PoolBall& ball, bool includeAnyValidNonFoulBall, bool) const {
    // Target balls may be hit in both modes, nothing balls just when the flag is set.
    return !PoolBall::isTargetBall(&ball) && !(includeAnyValidNonFoulBall && PoolBall::isNothingBall(&ball));
}

std::vector<Ref<PoolBall>> SimultaneousH2HAIManager::poolBalls(const RuzuDuzuPlayer& player) const {
    return inFastBreak(player).allBalls();
}
int SimultaneousH2HAIManager::numBallsSunk(const RuzuDuzuPlayer& player) const {
    return inFastBreak(player).sunkTargetBalls();
}

bool SimultaneousH2HAIManager::isInTutorial() const {
    return dynamic_cast<SimultaneousH2HGameManager&>(*poolEngineManager->ruzuDuzuGameManager).gameState().isInTutorial;
}

bool SimultaneousH2HAIManager::dontConfirmCalculatedShots(const ShotContext& shotContext) const {
    // In these phases the calculator's choice is played untested. canLetTimerExpire rests on the
    // same answer, so the time isn't left to run out there either.
    return shooter(shotContext).inBreak() || shooter(shotContext).inTieBreak;
}
bool SimultaneousH2HAIManager::canLetTimerExpire(const ShotContext& shotContext) const {
    return !dontConfirmCalculatedShots(shotContext);
}

bool SimultaneousH2HAIManager::canUsePocketedShot(const ShotContext& shotContext, const PocketedShotPtr& pot) const {
    const std::vector<int>* const valid = validPocketIds(shotContext);
    // The base check comes first because it rejects a null pot before pocketId is read.
    return H2HAIManager::canUsePocketedShot(shotContext, pot) && (!valid || std::ranges::count(*valid, pot->pocketId));
}

// ---- the calculation ----

ShotPtr SimultaneousH2HAIManager::getDefaultAimShot(const AICalcContext& context, bool) const {
    const SimultaneousH2HPoolPlayer& player = shooter(*context.shotContext);
    return player.inTieBreak ? calculator->tieBreakAim(context)
                             : H2HAIManager::getDefaultAimShot(context, !player.inBreak());
}

Vec3 SimultaneousH2HAIManager::getDefaultShotPointInTieBreaker(const RuzuDuzuPlayer& player) {
    return player.cueball()->position() - TieBreakShotContext::tieBreakShotDirection * TableGeometry::ballRadius;
}

ShotContextPtr SimultaneousH2HAIManager::getShotContext(const Query& calcQuery) {
    const SimultaneousH2HPoolPlayer& player = inFastBreak(*calcQuery->player);
    // Returned without the base's context; calculateComputersShot later knows the tie-break by
    // this type, not by the flag.
    if (player.inTieBreak)
        return std::make_shared<TieBreakShotContext>(poolEngineManager->physicsManager->clothSpace(), calcQuery,
                                                     botConfigOf(player), player.allBalls());
    const ShotContextPtr shotContext = H2HAIManager::getShotContext(calcQuery);
    // Set when one target ball is left and sinking it now would end with too low a total.
    shotContext->missKickOrBankShotsIgnoringConfig =
        wouldScoreTooWell(*shotContext) && player.numRemainingTargetBalls() == 1;
    return shotContext;
}

SimultaneousH2HAIManager::Context SimultaneousH2HAIManager::getAICalcContext(ShotContextPtr shotContext) {
    const Context context = H2HAIManager::getAICalcContext(shotContext);
    // Narrows the targets and leaves allPockets whole.
    if (const std::vector<int>* const valid = validPocketIds(*shotContext))
        context->targets = onlyPockets(context->allPockets, *valid);
    return context;
}

Task<ShotPtr> SimultaneousH2HAIManager::calculateComputersShot(Context context) {
    const ShotContextPtr shotContext = context->shotContext;
    if (const auto* const tieBreak = dynamic_cast<const TieBreakShotContext*>(shotContext.get())) {
        onStartThinking.raise();
        shotContext->bestShot = co_await PhysicsSimUtils::findForceToHitBallInTieBreaker(
            shotContext, calculator->tieBreakAim(*context), tieBreak->targetPositionRange);
        // The same ending as in findShot, so cancellation, the timer and the listeners are dealt
        // with here too.
        setSelectedShot(*shotContext, shotContext->bestShot);
    } else {
        co_await findShot(context);
    }
    co_await prepareToTakeShot(context);
    co_return shotContext->selectedShot;
}

bool SimultaneousH2HAIManager::shouldPlayerMissShot(float missPct, const ShotContext& shotContext,
                                                    const PocketedShotInfo& pot) const {
    // With 2 target balls left, a pot of 2 would finish. If that scores too well the miss is
    // certain, whatever the chance or the kind of shot.
    const bool wouldFinish = pot.getNumTargetBallsPocketed() >= shooter(shotContext).numRemainingTargetBalls();
    return (wouldFinish && wouldScoreTooWell(shotContext)) ||
           H2HAIManager::shouldPlayerMissShot(missPct, shotContext, pot);
}

Task<ShotPtr> SimultaneousH2HAIManager::alterPowerOfPocketedShot(ShotContextPtr shotContext, ShotPtr shot,
                                                                 bool canScratch) {
    const bool hasObstacles = std::ranges::any_of(shotContext->poolBalls, [](const Ref<PoolBall>& ball) {
        return PoolBall::isObstacleBall(ball.get()) && !ball->inPocket();
    });
    // The force is lowered for straight shots while an obstacle is still on the table; other pots
    // go unchanged.
    if (!shot->isStraightShot() || !hasObstacles) co_return shot;
    co_return co_await PhysicsSimUtils::alterShotToSinkBallWithMinForce(shotContext, shot, canScratch);
}

Task<ShotPtr> SimultaneousH2HAIManager::getSomeSafeShot(Context context, ShotPtr defaultShot) {
    const bool setsUp = validPocketIds(*context->shotContext) && context->shotContext->aiRules.takeSensibleShot();
    // The conditional makes one of the two tasks, so the other search doesn't start.
    const ShotPtr shot = co_await (setsUp ? calculator->hitToSinkBallInNextShot(context)
                                          : H2HAIManager::getSomeSafeShot(context, defaultShot));
    // A kick or an empty result gives way to a straight shot at a target ball.
    const bool isSensible = shot && (shot->isStraightOrComboOrCaromShot() || shot->isBankShot());
    co_return isSensible ? shot : calculator->findSomeStraightShotToATargetBall(*context);
}

Task<ShotPtr> SimultaneousH2HAIManager::alterSafelyMissedKickOrBankShot(ShotContextPtr shotContext,
                                                                        Shots safelyMissedShots) {
    const auto bank = std::ranges::find_if(safelyMissedShots, &ShotInfo::isBankShot);
    const bool hasBank = bank != safelyMissedShots.end();
    // A bank is preferred and, if no sensible shot is asked for, played as it was found. Otherwise
    // the force is reduced, on the bank or else on the first miss; an empty list makes at(0)
    // throw.
    if (hasBank && !shotContext->aiRules.takeSensibleShot()) co_return *bank;
    co_return co_await PhysicsSimUtils::alterKickOrBankShotToHitWithMinForce(shotContext,
                                                                             hasBank ? *bank : safelyMissedShots.at(0));
}
