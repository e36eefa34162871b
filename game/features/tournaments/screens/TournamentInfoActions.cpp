// What the buttons of a tournament's details do.
#include "game/core/startup/ServiceLocator.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/inventory/api/InventoryServiceApi.h"
#include "game/features/tournaments/api/TemplatePaths.h"
#include "game/features/tournaments/screens/TournamentEntryModals.h"
#include "game/features/tournaments/screens/TournamentInfoScreenController.h"
#include "game/features/tournaments/widgets/EventRanking.h"
#include "game/features/tournaments/widgets/RewardsProcessors.h"
#include "game/online/Current.h"
#include "game/online/models/Inventory.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/toolkit/TavButton.h"

using enum TournamentInfoScreenState;
using TournamentUIUtil::tournamentService;

// ---- entering ----

std::optional<CurrencyPrice> TournamentInfoScreenController::buyBackCurrencyPrice() const {
    // A buy-back is priced only while the screen shows MISSED_CUT, the player has an entry, and
    // that entry may still buy into the viewed stage at this moment. The time is checked again
    // here because `state` dates from the last updateUI.
    const Entry own = entry();
    if (state != MISSED_CUT || !own || !own->canBuyBackIntoStage(selectedStageIndex, config(), TimeUtil::now()))
        return std::nullopt;
    // A stage without a `rebuyPrice` also gives an empty result, so callers need just one test to
    // know whether to offer a buy-back.
    return selectedDivision->stages.at(selectedStageIndex)->rebuyPrice;
}

// The first button serves both for entering and for buying back. Whichever price applies, the flag
// passed along must match it, since the enter modal receives both.
void TournamentInfoScreenController::onFirstCurrency() {
    const auto buyBack = buyBackCurrencyPrice();
    onEnterTournament(buyBack ? *buyBack : tournamentInfo->getEntryCost(*selectedDivision).value_or(CurrencyPrice()),
                      buyBack.has_value());
}

// The price is dereferenced unchecked: showEntryButtons offers this button only for a division
// that has a `sponsorshipCost`.
void TournamentInfoScreenController::onSecondCurrency() {
    onEnterTournament(*selectedDivision->sponsorshipCost, false);
}

// The checks run in order and the first that fails ends the attempt with its own message, so the
// enter modal opens only when none of them objects. Nothing is paid or entered in this method
// itself; the modal is handed the price, division and stage.
void TournamentInfoScreenController::onEnterTournament(const CurrencyPrice& price, bool isBuyBack) {
    const DivisionType division = selectedDivision->divisionType;
    // Division types are compared by their enum order, a greater value being a higher division.
    if (tournamentService().getMaxEligibleDivision() < division)
        return UIManager::instance()
            ->showNotification(TemplatePaths::TournamentAlertModal, TournamentAlertModalController::LoadData(division))
            .done();
    if (!checkMaxDivisionOverEligible())
        return tellPlayer("tournaments.division-over-alert-body", "tournaments.info-division-unavailable").done();
    if (!checkEquipmentEligible())
        return openModal(TemplatePaths::TournamentEquipmentRequirementsModal,
                         TournamentEquipmentRequiredController::LoadData{config().requiredCueId, config().cueLevel,
                                                                         config().requiredTableId});
    // Time may have run out since the buttons were drawn. This case ends without a message.
    if (!config().isPlayable(TournamentConfigItem::ACTIVE_STAGE, TimeUtil::now())) return;
    // Eligibility matters only for a first entry; a player who already has one goes on to the next
    // check.
    if (!entry() && !tournamentInfo->userEligible && !tournamentInfo->displayEvenThoughNotEligible())
        return tellPlayer("tournaments.hub.not-qualified-body", "tournaments.not-qualified").done();
    // `entry()` can be dereferenced because stateOf gives COMPLETED_ROUND only when there is an
    // entry.
    if (state == COMPLETED_ROUND && entry()->getStageReplays(selectedStageIndex) >= selectedDivision->maxReplays)
        return tellPlayer("tournaments.exceeded-replay-alert-body", "tournaments.exceeded-replay-alert-title").done();
    openModal(TemplatePaths::TournamentEnterModal,
              TournamentEnterModalController::LoadData{tournamentInfo, price, division, isBuyBack, selectedStageIndex});
}

// Whether the division isn't too far below his own.
bool TournamentInfoScreenController::checkMaxDivisionOverEligible() const {
    // The limit applies to a first entry at the first stage. An unset `maxDivisionsOver` means
    // that there is no limit.
    if (entry() || selectedStageIndex > 0 || !selectedDivision->maxDivisionsOver) return true;
    // With a highest eligible division of value 5 and a selected one of 2, `above` is 3: a limit
    // of 3 lets him in, a limit of 2 doesn't.
    const int above = static_cast<int>(tournamentService().getMaxEligibleDivision()) -
                      static_cast<int>(selectedDivision->divisionType);
    return above <= *selectedDivision->maxDivisionsOver;
}

// The cue must be owned, unlocked and of at least the required level; the table must be owned and
// equippable. A requirement that the config doesn't make is skipped.
bool TournamentInfoScreenController::checkEquipmentEligible() const {
    const InventoryServiceApi& items = service<InventoryServiceApi>();
    if (config().isCueRequired()) {
        const auto cue = items.getUserInventoryCue(*currentUser(), config().requiredCueId);
        if (!cue || cue->isLocked() || cue->level < config().cueLevel) return false;
    }
    if (!config().isTableRequired()) return true;
    const auto table = items.getUserInventoryTable(*currentUser(), config().requiredTableId);
    return table && table->canBeEquipped();
}

// ---- going on ----

void TournamentInfoScreenController::onContinue() {
    // One button stands for three actions, so the choice here has to agree with the states in
    // which showButtons offers it.
    if (state == COLLECT_REWARDS)
        onCollectRewards().forget();
    else if (state == NOT_IN_PROGRESS)
        onEnterTournament({}, false);  // a later stage, which he has earned
    else
        onResumeTournament().forget();
}

Task<> TournamentInfoScreenController::onResumeTournament() try {
    // A copy, because `tournamentInfo` may be replaced by a schedule update or reset by cleanup
    // while the call is awaited.
    const TournamentInfo tournament = *tournamentInfo;
    // Held until the coroutine ends, and so released before the handler below shows its
    // notification.
    const InputLock lock(*this, "TOURNAMENT_INFO_SCREEN_LOCK");
    co_await tournamentService().resumeEvent(tournament.id, selectedDivision->divisionType, getActiveStageIndex());
    if (isAlive()) TournamentUIUtil::loadTournamentGameMode(tournament);
} catch (const Exception&) {
    if (isAlive()) TournamentUIUtil::notifyOfFailure("tournaments.expiration-warning");
}

Task<> TournamentInfoScreenController::onCollectRewards() {
    // Stops a second press from starting another claim. The forced updateUI below turns the button
    // on again if it is still to be offered.
    continueButton->setInteractable(false);
    if (rewardsToClaim)
        co_await TournamentRewardsProcessor::processTournamentReward(rewardsToClaim, tournamentInfo->config);
    // During the wait the screen may have been destroyed or cleanup may have dropped the
    // tournament, and updateUI needs both.
    if (isAlive() && tournamentInfo) updateUI(true);
}

void TournamentInfoScreenController::onRestartTournament() {
    openModal(TemplatePaths::TournamentRestartModal, tournamentInfo);
}

// ---- reading on ----

void TournamentInfoScreenController::onStandings() {
    openModal(TemplatePaths::TournamentStandingsModal, tournamentInfo->config);
}
void TournamentInfoScreenController::onLeaders() { openModal(TemplatePaths::TournamentLeadersModal); }
void TournamentInfoScreenController::onRulesAndRewards() {
    openModal(TemplatePaths::TournamentRulesRewardsView, tournamentInfo);
}
