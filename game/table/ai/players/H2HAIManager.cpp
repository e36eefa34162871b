/*
 * Chooses a shot for a computer in a game for two and stores it in the shot context. Candidate
 * pots are simulated one after another until one can be used; failing that, the search goes on to
 * kicks and banks and then to whatever is safe. Misses and lucky pots met on the way are collected
 * in the context for the later stages, so the stages have to run in this order. Subclasses change
 * single steps by overriding the virtual methods.
 */
#include "game/table/ai/players/H2HAIManager.h"

#include <algorithm>

#include "engine/types/TypeDescription.h"
#include "game/table/ai/search/PhysicsSimUtils.h"
#include "game/table/ai/search/PoolAICalculator.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/rules/RuzuDuzuPlayer.h"

namespace {

ShotPtr firstOf(const std::vector<ShotPtr>& shots, bool (ShotInfo::*isOfKind)() const) {
    const auto found = std::ranges::find_if(shots, isOfKind);
    return found == shots.end() ? nullptr : *found;
}

// Tries other forces where the first one pots nothing, or loses the cue ball to a pocket or a mine.
Task<TrialVerdict> makeItPot(ShotContextPtr shotContext, ShotPtr shot, TrialVerdict verdict) {
    // The retry replaces the whole verdict, so its foul and mine flags are then those of the
    // retry.
    if (!verdict.pocketedShot && shot->isStraightOrComboOrCaromShot())
        verdict = co_await PhysicsSimUtils::checkIfShotCanPocketAtDifferentPower(shot, shotContext);
    const PocketedShotPtr pot = verdict.pocketedShot;
    if (!pot || !shot->isStraightOrComboOrCaromShot()) co_return verdict;
    if (pot->scratched && !shotContext->canScratch)
        co_await PhysicsSimUtils::alterShotToSinkWithoutScratching(shotContext, pot, true);
    // The pot is asked again after the step above, so a cue ball that is still lost to a pocket
    // isn't also steered off the mine.
    if (!pot->scratched && verdict.cueballLandedOnMine && !shotContext->canLandOnMine)
        co_await PhysicsSimUtils::alterShotToSinkWithoutScratching(shotContext, pot, false);
    co_return verdict;
}

}  // namespace

void H2HAIManager::describe(TypeDescription<H2HAIManager>& type) {
    type.name("H2HAIManager").base<RuzuDuzuAIManager>();
}

H2HAIManager::Context H2HAIManager::getAICalcContext(ShotContextPtr shotContext) {
    const Context context = RuzuDuzuAIManager::getAICalcContext(shotContext);
    // Goes through the virtual method, so the rules of a subclass apply in the calculator too. The
    // callback holds this manager by bare pointer, so the manager must outlive its use.
    context->canUsePocketedShot = [this, shotContext](const auto& pot) {
        return canUsePocketedShot(*shotContext, pot);
    };
    return context;
}

AICalcContext::Pockets H2HAIManager::onlyPockets(AICalcContext::Pockets pockets, const std::vector<int>& ids) {
    std::erase_if(pockets, [&](const Ref<PocketListener>& pocket) { return !std::ranges::count(ids, pocket->id); });
    return pockets;
}

// ---- the stages ----

Task<> H2HAIManager::findShot(Context context) {
    onStartThinking.raise();
    ShotPtr shot = aiCalculator().findBestShot(*context);
    // Without confirmation the calculator's first choice is played as it is; otherwise it serves
    // as the last resort in getSomeSafeShot.
    if (!dontConfirmCalculatedShots(*context->shotContext)) shot = co_await findConfirmedShot(context, shot);
    setSelectedShot(*context->shotContext, shot);
}

Task<ShotPtr> H2HAIManager::findConfirmedShot(Context context, ShotPtr defaultShot) {
    const Shots candidates = getStraightOrComboOrCaromShotsToVerify(*context->shotContext);
    if (const PocketedShotPtr pot = co_await getConfirmedSinkShot(context->shotContext, candidates))
        co_return co_await alterStraightOrWildShotIfNeeded(pot, context);
    const ShotPtr offCushion = co_await aiCalculator().getKickOrBankShot(context);
    if (const ShotPtr shot = co_await processCalculatedKickOrBankShot(context, offCushion)) co_return shot;
    co_return co_await getSomeSafeShot(context, defaultShot);
}

void H2HAIManager::setSelectedShot(ShotContext& shotContext, const ShotPtr& shot) {
    // Comes first, so that a cancelled search leaves the player and the query untouched.
    shotContext.throwIfCancelled();
    shotContext.player->suggestedShot = shotContext.selectedShot = shot;
    // Can turn the permission off but not on; the query and the listeners get the value after this
    // step.
    shotContext.allowTimerToExpire = shotContext.allowTimerToExpire && canLetTimerExpire(shotContext);
    shotContext.calcQuery->setResult(shotContext.allowTimerToExpire);
    onShotSelected.raise(shotContext);
}

// ---- pots ----

H2HAIManager::Shots H2HAIManager::easiestShots(const Shots& shots, ShotType kind) {
    Shots easiest;
    std::ranges::copy_if(shots, std::back_inserter(easiest),
                         [&](const ShotPtr& shot) { return shot->shotType == kind; });
    // Lowest first: straight shots by their weight, the others by the negated cosine, so 0.9 comes
    // before 0.4. Ties keep their order.
    std::ranges::stable_sort(easiest, {}, [](const ShotPtr& shot) {
        return shot->isStraightShot() ? ShotInfo::getWeightOfStraightShot(*shot) : -shot->hitAngleCosine;
    });
    const std::size_t most = kind == ShotType::Straight ? MAX_STRAIGHT_SHOTS
                             : kind == ShotType::Combo  ? MAX_COMBO_SHOTS
                                                        : MAX_CAROM_SHOTS;
    // Cuts but doesn't pad: 12 straight shots become 8, while 2 combos stay 2.
    easiest.resize(std::min(easiest.size(), most));
    return easiest;
}

H2HAIManager::Shots H2HAIManager::getStraightOrComboOrCaromShotsToVerify(const ShotContext& shotContext) const {
    Shots shots;
    for (const ShotType kind : {ShotType::Straight, ShotType::Combo, ShotType::Carom})
        std::ranges::copy(easiestShots(shotContext.possibleShots, kind), std::back_inserter(shots));
    return getPriorityShots(shotContext, std::move(shots));
}

// The first that pots as it is meant to. Safe misses and lucky pots on the way are kept in the context.
Task<PocketedShotPtr> H2HAIManager::getConfirmedSinkShot(ShotContextPtr shotContext, Shots candidates) {
    for (const ShotPtr& shot : candidates) {
        const TrialVerdict first = co_await PhysicsSimUtils::doesShotPocketValidBalls(shot, shotContext);
        // Judged by the first trial, before other forces are tried. A clone is stored, so that
        // later changes to the shot don't reach the kept miss.
        if (!first.pocketedShot && !first.isFoul && (shotContext->canLandOnMine || !first.cueballLandedOnMine))
            shotContext->confirmedSafelyMissedShots.push_back(shot->clone());
        const TrialVerdict verdict = co_await makeItPot(shotContext, shot, first);
        const PocketedShotPtr pot = verdict.pocketedShot;
        // The first usable pot ends the search, which is why the order from getPriorityShots
        // matters.
        if (canUsePocketedShot(*shotContext, pot)) {
            pot->updateShotPocket();
            co_return pot;
        }
        if (pot && !verdict.isFoul && pot->isAWildShot()) shotContext->setWildShot(pot);
    }
    co_return nullptr;
}

// A null pot is refused first, so callers may pass a verdict's pot unchecked. Wild pots are turned
// down here and can come back by way of getSomeSafeShot.
bool H2HAIManager::canUsePocketedShot(const ShotContext& shotContext, const PocketedShotPtr& pot) const {
    return pot && (!pot->scratched || shotContext.canScratch) && !pot->isAWildShot();
}

// ---- to play it, or to miss it ----

Task<ShotPtr> H2HAIManager::alterStraightOrWildShotIfNeeded(PocketedShotPtr pot, Context context) {
    const ShotContextPtr shotContext = context->shotContext;
    const bool isDirect = pot->shotInfo->isStraightOrComboOrCaromShot();
    // The settings give a percentage, and 30 goes on as 0.3. A pot by kick or bank gets 100, which
    // is passed as a chance of 1.
    const int missPct = isDirect ? shotContext->aiRules.getStraightMissPct(numBallsSunk(*context->player())) : 100;
    if (!shouldPlayerMissShot(static_cast<float>(missPct) * 0.01f, *shotContext, *pot))
        co_return co_await alterPowerOfPocketedShot(shotContext, pot->shotInfo, pot->scratched);
    // In order of preference: a strategic miss, the first confirmed miss of the same kind, and
    // last the pot itself altered into a miss.
    if (const ShotPtr safety = co_await testStrategicMissShot(context)) co_return safety;
    const auto isRelevantShot = isDirect ? &ShotInfo::isStraightOrComboOrCaromShot : &ShotInfo::isKickOrBankShot;
    if (const ShotPtr miss = firstOf(shotContext->confirmedSafelyMissedShots, isRelevantShot)) co_return miss;
    co_return co_await aiCalculator().alterShotToMissPocket(context, pot, isInTutorial());
}

bool H2HAIManager::shouldPlayerMissShot(float missPct, const ShotContext& shotContext,
                                        const PocketedShotInfo& pot) const {
    if (pot.shotInfo->isComboShot()) return shotContext.missComboShot(*pot.shotInfo);
    // A chance of 0 doesn't miss even if the random number is 0. With 0.3, a number of 0.25 misses
    // and 0.31 plays the pot.
    return missPct > 0 && missPct >= shotContext.randomFloat01;
}

Task<ShotPtr> H2HAIManager::testStrategicMissShot(Context) { co_return nullptr; }
Task<ShotPtr> H2HAIManager::alterPowerOfPocketedShot(ShotContextPtr, ShotPtr shot, bool) { co_return shot; }

// ---- without a pot ----

Task<ShotPtr> H2HAIManager::processCalculatedKickOrBankShot(Context context, ShotPtr shot) {
    co_return shot ? shot : firstOf(context->shotContext->confirmedSafelyMissedShots, &ShotInfo::isKickOrBankShot);
}

Task<ShotPtr> H2HAIManager::getSomeSafeShot(Context context, ShotPtr defaultShot) {
    const ShotContextPtr shotContext = context->shotContext;
    // Even a lucky pot goes through the decision to play or to miss it.
    if (const PocketedShotPtr luck = shotContext->wildShot) {
        luck->updateShotPocket();
        co_return co_await alterStraightOrWildShotIfNeeded(luck, context);
    }
    if (!shotContext->confirmedSafelyMissedShots.empty()) co_return shotContext->confirmedSafelyMissedShots.front();
    if (const ShotPtr shot = co_await aiCalculator().getAnyNonFoulOrFoulShotAsync(context, defaultShot)) co_return shot;
    // Changes the caller's shot in place, so defaultShot must not be null when the search gets
    // this far.
    defaultShot->changeShotToJustReachTarget({}, 2);
    co_return defaultShot;
}

Task<ShotPtr> H2HAIManager::alterSafelyMissedKickOrBankShot(ShotContextPtr, Shots safelyMissedShots) {
    // Needs at least one shot, since at(0) throws on an empty list.
    co_return safelyMissedShots.at(0);
}
