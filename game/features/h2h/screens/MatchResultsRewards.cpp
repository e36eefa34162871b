/*
 * Plays out what a finished match changed: coins and trophies that fly while numbers count, the
 * case that fell into a slot, and the pins on their bar. Setting the data or loading only puts the
 * starting state on the screen; the methods registered as operations start the movement
 * afterwards, and do nothing where nothing was gained or lost. The spawner and the pins read the
 * same shared results, whose grant has to be in place by then. The cases get the grant itself and
 * claim it, which is why the pins can work back from the user's present count.
 */
#include "game/features/h2h/screens/MatchResultsRewards.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/h2h/screens/MatchupColumnController.h"
#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/online/Current.h"
#include "game/online/UserServiceApi.h"
#include "game/online/models/BagTypeUtil.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/online/models/MysteryBoxUserData.h"
#include "game/online/models/RewardGrant.h"
#include "game/online/models/User.h"
#include "game/ui/toolkit/tweens/SpawnedObjects.h"
#include "game/ui/widgets/PoolUIUtil.h"
#include "game/ui/widgets/UIUtil.h"
#include "game/ui/widgets/WebImage.h"

namespace {

using Spawner = MatchRewardsTrophyAndCoinSpawner;
using Cases = MacthResultsMysteryBoxesController;
using Pins = EightPinsMatchResultsRewardController;
using Placement = h2HRewardsDefn::PlacementType;

// Limits only what flies. The text and the column's count still take the whole change, so a gain
// of 30 shows "+30" with 12 trophies in the air.
constexpr int mostFlyingTrophies = 12;

}  // namespace

// ---- trophies and coins ----

void MatchRewardsTrophyAndCoinSpawner::describe(TypeDescription<MatchRewardsTrophyAndCoinSpawner>& type) {
    type.name("MatchRewardsTrophyAndCoinSpawner")
        .base<Component>()
        .field("userColumn", &Spawner::userColumn, required)
        .field("opponentColumn", &Spawner::opponentColumn, required)
        .field("playerCoinSpawner", &Spawner::playerCoinSpawner, required)
        .field("opponentCoinSpawner", &Spawner::opponentCoinSpawner, required)
        .field("playerTrophySpawner", &Spawner::playerTrophySpawner, required)
        .field("opponentTrophySpawner", &Spawner::opponentTrophySpawner, required)
        .field("playerDefeatTrophySpawner", &Spawner::playerDefeatTrophySpawner, required)
        .field("opponentDefeatTrophySpawner", &Spawner::opponentDefeatTrophySpawner, required)
        .field("wonCoinAmount", &Spawner::wonCoinAmount, required)
        .field("playerTrophyChange", &Spawner::playerTrophyChange, required)
        .field("opponentTrophyChange", &Spawner::opponentTrophyChange, required)
        .field("initialCoinClones", &Spawner::initialCoinClones)
        .field("additionalCoinsPerTourLevel", &Spawner::additionalCoinsPerTourLevel)
        .operation("startTweeningCoins", &Spawner::startTweeningCoins)
        .operation("startTweeningTrophies", &Spawner::startTweeningTrophies);
}

void MatchRewardsTrophyAndCoinSpawner::setData(std::shared_ptr<MatchResultsLoadData> data) {
    results = std::move(data);
    // Tour numbers count from 1 here. With the defaults of 5 and 3, tour 1 sends 5 coins and tour
    // 4 sends 5 + 3 * 3 = 14. Both spawners get the same number, since either may run.
    playerCoinSpawner->Clones = opponentCoinSpawner->Clones =
        initialCoinClones + additionalCoinsPerTourLevel * (results->h2hConfig->tour - 1);
    // After a loss startTweeningCoins returns before it reaches this text, so the purse is written
    // at once. Otherwise the text begins at 0 and is counted up from there.
    const bool hasLost = results->userRewardGrant->h2HRewardsDefn.placementType == Placement::LOST;
    wonCoinAmount->setText(hasLost ? UIUtil::amountText(results->coinPurse) : "0");
}

int MatchRewardsTrophyAndCoinSpawner::calculateTrophiesEarned(const MatchResultsLoadData& results, bool user) {
    const Placement placement = results.userRewardGrant->h2HRewardsDefn.placementType;
    if (placement == Placement::TIED) return 0;
    const int held = user ? results.startingTrophiesThisTourForUser : results.startingTrophiesThisTourOpponent;
    // The placement is the user's own, so a side has lost when the two tests differ: the user
    // without a win, or the opponent when the user has won. A side that holds 4 trophies with 10
    // to lose gets -4.
    if (user != (placement == Placement::WON)) return -std::min(held, results.trophiesLost);
    // With a maximum of 100, 95 held and 10 to earn, the gain is 5. A side already above the
    // maximum gets 0, not a loss. trophiesEarned mustn't be negative, because clamp needs its
    // bounds in order.
    return std::clamp(results.maxTrophies - held, 0, results.trophiesEarned);
}

void MatchRewardsTrophyAndCoinSpawner::startTweeningCoins() {
    if (results->coinPurse == 0) return;
    const h2HRewardsDefn& reward = results->userRewardGrant->h2HRewardsDefn;
    const Placement placement = reward.placementType;
    // A win runs only the player's spawner, a loss only the opponent's, and a tie both.
    if (placement != Placement::WON) opponentCoinSpawner->OnSpawnClones();
    if (placement == Placement::LOST) return;
    playerCoinSpawner->OnSpawnClones();
    // A tie counts up to the purse named in the grant, a win to the whole purse of the match. The
    // count lasts as long as the coins' animation.
    const std::int64_t share = placement == Placement::TIED ? reward.purse : results->coinPurse;
    UIUtil::tweenBetweenValues(0, share, playerCoinSpawner->DurationOfAnim(), *wonCoinAmount, "+{0}");
}

void MatchRewardsTrophyAndCoinSpawner::startTweeningTrophies() {
    const int own = calculateTrophiesEarned(*results, true), opponents = calculateTrophiesEarned(*results, false);
    // A change of 0 picks the defeat spawner too, but moveTrophies returns before it uses it.
    moveTrophies(*userColumn, own > 0 ? *playerTrophySpawner : *playerDefeatTrophySpawner, *playerTrophyChange, own);
    moveTrophies(*opponentColumn, opponents > 0 ? *opponentTrophySpawner : *opponentDefeatTrophySpawner,
                 *opponentTrophyChange, opponents);
}

void MatchRewardsTrophyAndCoinSpawner::moveTrophies(MatchupColumnController& column, UISpawnedObjectOrigin& spawner,
                                                    Text& change, int delta) {
    if (delta == 0) return;
    // The sign is written by hand, hence the absolute value for the number.
    change.setText((delta > 0 ? "<color=good>+" : "<color=bad>−") + localizedNumber(std::abs(delta)));
    // Clones has to be set before the call that spawns them. The column then counts by the full
    // delta, for as long as the spawner's animation takes.
    spawner.Clones = std::min(std::abs(delta), mostFlyingTrophies);
    spawner.OnSpawnClones();
    column.setTrophyChange(delta, spawner.DurationOfAnim());
}

// ---- cases ----

void MacthResultsMysteryBoxesController::describe(TypeDescription<MacthResultsMysteryBoxesController>& type) {
    type.name("MacthResultsMysteryBoxesController")
        .base<Component>()
        .field("mysteryBagsLabel", &Cases::mysteryBagsLabel, required)
        .field("slots", &Cases::slots)
        .field("onNewCase", &Cases::onNewCase)
        .operation("revealNewCase", &Cases::revealNewCase);
}

Task<> MacthResultsMysteryBoxesController::setData(std::shared_ptr<H2HMatchRewardGrant> grant) {
    // This has to be a copy: the claim can change the user's entries, and the new case is found by
    // comparing them with this list.
    const std::vector<MysteryBoxEntry> before = currentUser()->mysteryBoxUserData->entries;
    try {
        auto& rewards = service<RewardServiceApi>();
        co_await rewards.claimGlobalRewardGrants({grant->grantId}, GrantReason::h2hMatch);
    } catch (const Exception& failure) {
        // A failed claim is only logged. The slots are then filled with what the user already has,
        // and the caller goes on.
        logWarning("The reward of a match wasn't claimed: " + failure.message());
    }
    co_await nextFrame(lifeToken());  // the services have heard of it by then

    const h2HRewardsDefn& reward = grant->h2HRewardsDefn;
    const bool hasWon = reward.placementType == Placement::WON;
    for (const MysteryBoxEntry& entry : currentUser()->mysteryBoxUserData->entries) {
        // The indexes come from the user's data and the slots from the template, so an entry
        // without a slot to show it is passed over. With 4 slots, both -1 and 4 are skipped.
        if (entry.slotIndex < 0 || entry.slotIndex >= std::ssize(slots)) continue;
        const Ref<Looks>& slot = slots[entry.slotIndex];
        slot->getComponentInChildren<WebImage>(true)
            ->setResourceImageDefaultOnFail(PoolUIUtil::getImagePathForCase(entry.bagType))
            .done();
        // New means that no entry had this slot index before the claim; the kind of case isn't
        // compared.
        const bool isNew = std::ranges::find(before, entry.slotIndex, &MysteryBoxEntry::slotIndex) == before.end();
        // The first new case after a win keeps its look until revealNewCase, so that it can appear
        // with the animation. The others are shown as held at once.
        if (hasWon && isNew && !newSlot) {
            newSlot = slot;
        } else {
            slot->setLook("held");
        }
    }
    // The name of the case is taken from the grant, not from the entry in the slot. A win without
    // a new case changes the label only if the grant says that the slots were full.
    if (newSlot)
        mysteryBagsLabel->setText(localized("gameplay.message.case-white",
                                            {{"value", BagTypeUtil::getBagTypeDisplayName(reward.mysteryBagType)}}));
    else if (hasWon && reward.mysteryBagAwardType == h2HRewardsDefn::MysteryBagAwardType::NONE_MAXED_OUT)
        mysteryBagsLabel->setText(localized("results.cases-full"));
}

void MacthResultsMysteryBoxesController::revealNewCase() {
    // There is no new slot after a loss or a tie, or when the claim brought no case, so this can
    // be called after any result.
    if (!newSlot) return;
    newSlot->setLook("ready held new");
    onNewCase.raise();
}

// ---- pins ----

void EightPinsMatchResultsRewardController::describe(TypeDescription<EightPinsMatchResultsRewardController>& type) {
    type.name("EightPinsMatchResultsRewardController")
        .base<UIView>()
        .field("progressBar", &Pins::progressBar, required)
        .field("countField", &Pins::countField, required)
        .field("gainField", &Pins::gainField, required)
        .field("onStateNotReady", &Pins::onStateNotReady)
        .field("onStateReady", &Pins::onStateReady)
        .field("onIncrease", &Pins::onIncrease)
        .operation("setPinsToCurrentlyEarned", &Pins::setPinsToCurrentlyEarned);
}

void EightPinsMatchResultsRewardController::afterLoad() {
    UIView::afterLoad();
    const h2HRewardsDefn& reward = loadData<std::shared_ptr<MatchResultsLoadData>>()->userRewardGrant->h2HRewardsDefn;
    const bool hasGained =
        reward.pinAwardType == h2HRewardsDefn::PinAwardType::AWARDED && isFeatureUnlocked(CueSchoolUnlock::EightPins);
    // The present count is taken to include this match's pins, so the gain is subtracted to find
    // the start: 12 now with 3 gained begins at 9. The minimum keeps the start from going below 0,
    // as when 5 are awarded but only 2 are counted.
    pinsGained = hasGained ? std::min(reward.pins, currentUser()->numberOfPinsEarned) : 0;
    setPins(currentUser()->numberOfPinsEarned - pinsGained, 0);
}

void EightPinsMatchResultsRewardController::setPinsToCurrentlyEarned() {
    // Without a gain the bar already stands at its final value from afterLoad.
    if (pinsGained == 0) return;
    gainField->setText("+" + localizedNumber(pinsGained));
    setPins(currentUser()->numberOfPinsEarned, 0.5f);
    onIncrease.raise();
}

// Raises one of the two state events on each call, so a match that fills the bar raises both in
// turn. With 10 needed, 8 before and 3 gained, loading raises onStateNotReady at "8/10", and the
// reveal raises onStateReady at "11/10". While the feature is locked, the state is not ready, the
// text says so and the bar goes to 0, whatever the count.
void EightPinsMatchResultsRewardController::setPins(int pins, float seconds) {
    const int needed = service<UserServiceApi>().getPinsRequired();
    const bool isUnlocked = isFeatureUnlocked(CueSchoolUnlock::EightPins);
    (isUnlocked && pins >= needed ? onStateReady : onStateNotReady).raise();
    countField->setText(isUnlocked ? std::to_string(pins) + "/" + std::to_string(needed) : localized("common.locked"));
    // The scale is set before the value moves along it.
    progressBar->setMaxValue(static_cast<float>(needed));
    tween(*progressBar, &Slider::value, &Slider::setValue, isUnlocked ? static_cast<float>(pins) : 0.f, seconds);
}
