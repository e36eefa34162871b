/*
 * Takes the player from a price to a running round. Entering and restarting follow one path:
 * secure the payment, lock input, ask the tournament service to play the event, show the "entered"
 * look for a moment, then load the game mode. Each step after a wait first checks that the modal
 * is still alive, and one task member per modal keeps a second press from starting the path twice.
 * The plain replay modal stops earlier: it has the price deducted and hands it to its opener
 * through a promise once it is hidden. The equipment modal only shows the table and cue that are
 * required.
 */
#include "game/features/tournaments/screens/TournamentEntryModals.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/data/Culture.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/text/NumberExtensions.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/inventory/api/InventoryServiceApi.h"
#include "game/features/tournaments/widgets/EventRanking.h"
#include "game/flow/FlowManager.h"
#include "game/online/Current.h"
#include "game/online/models/CueProgressionItem.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/TableItem.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/widgets/ItemLoaders.h"
#include "game/ui/widgets/WebImage.h"

using Enter = TournamentEnterModalController;
using Equipment = TournamentEquipmentRequiredController;
using Restart = TournamentRestartModalController;
using namespace TournamentUIUtil;

namespace {

// The limit is inclusive, and a stage already past its end gives a negative rest, which is also
// within it. With 45 or 60 minutes left the warning shows, with 61 it doesn't.
constexpr double timeWarningMinutes = 60;
// How long the "entered" look stays before the game mode is loaded, for a first entry and for a
// restart.
constexpr float enteredSeconds = 2.4f, restartedSeconds = 1.6f;

bool isTicket(const CurrencyPrice& price) { return price.currency == CurrencyType::TicketsTournament; }

// Without an entry nothing has been replayed, hence 0. The count belongs to one stage, so replays
// of an earlier stage don't use up those of a later one.
int replaysUsedIn(const TournamentInfo& tournament, int stage) {
    const auto entry = tournamentService().getUserTournamentEntry(tournament.id);
    return entry ? entry->getStageReplays(stage) : 0;
}

// A price that isn't set is shown as a default CurrencyPrice, so a caller can pass an optional
// cost straight from the division.
std::string withCost(const char* key, const std::optional<CurrencyPrice>& price) {
    return localized(key, {{"quantity", getTournamentCurrencyPriceLabel(price.value_or(CurrencyPrice()))}});
}

}  // namespace

// ---- entering ----

void TournamentEnterModalController::describe(TypeDescription<TournamentEnterModalController>& type) {
    type.name("TournamentEnterModalController")
        .base<UIScreen>()
        .field("looks", &Enter::looks, required)
        .field("header", &Enter::header, required)
        .field("priceLabel", &Enter::priceLabel, required)
        .operation("playTournamentEvent", &Enter::playTournamentEvent);
}

void TournamentEnterModalController::afterLoad() {
    UIScreen::afterLoad();
    const LoadData& entry = loadData<LoadData>();
    const Instant now = TimeUtil::gameTimeNow();
    const Duration left = entry.tournamentInfo->config->getStageEndTime(entry.stageIndex, now) - now;
    looks->show("timeWarning", left.totalMinutes() <= timeWarningMinutes);
    looks->show("buyBack", entry.isBuyBack);
    header->setData(entry.tournamentInfo->config).done();
    header->setSubTitle(divisionName(entry.division));
    priceLabel->setText(getTournamentCurrencyPriceLabel(entry.currencyPrice));
}

// The task is kept in a member so that a second press while the first still runs does nothing;
// otherwise he could be asked to pay twice for one entry.
void TournamentEnterModalController::playTournamentEvent() {
    if (!entering.isRunning()) (entering = payAndPlay(loadData<LoadData>())).forget();
}

// Takes its data by value: the coroutine's own copy, with its shared pointer to the tournament,
// stays valid across the waits even if the modal goes away.
Task<> TournamentEnterModalController::payAndPlay(LoadData entry) {
    const auto config = entry.tournamentInfo->config;  // a new schedule may replace it while he pays
    // Equipment is offered along with the payment only if he has quick select on for tournaments
    // and the tournament doesn't lock the cue ball.
    const bool choosesEquipment =
        currentUser()->isCueballQuickSelectEnabled("tournament") && !config->isCueBallLocked();
    if (!co_await securePayment(entry.currencyPrice, choosesEquipment) || !isAlive()) co_return;
    // Paying can take a while, so the clock is read again here. If the stage ran out meanwhile he
    // is told so, and no event is started.
    if (config->hasStageEnded(entry.stageIndex, TimeUtil::now())) {
        tellPlayer("tournaments.ended-header", "common.we-sorry").done();
        co_return dismiss();
    }
    // Covers both the rejoining and the start of the event. By the time the handler runs, the
    // input lock inside play() has gone out of scope, so the modal can be dismissed with input
    // free again. The "waiting" look needs no removal because the modal closes.
    try {
        co_await play(entry);
    } catch (const Exception&) {
        if (!isAlive()) co_return;
        notifyOfFailure("tournaments.alert-expired");
        dismiss();
    }
}

Task<> TournamentEnterModalController::play(LoadData entry) {
    const TournamentInfo& tournament = *entry.tournamentInfo;
    const InputLock lock = lockInput("TOURNAMENT_ENTER_SCEEN_LOCK", LockVisual::none);
    looks->add("waiting");
    // A buy-back must rejoin before it can play. If rejoining throws, playEvent isn't reached and
    // payAndPlay reports the failure.
    if (entry.isBuyBack) co_await tournamentService().rejoinTournament(tournament.id);
    // The replay count goes out unchanged here, while a restart sends one more: with 1 replay
    // used, this modal sends 1 and the restart modal sends 2.
    co_await tournamentService().playEvent(tournament.id, entry.division, replaysUsedIn(tournament, entry.stageIndex),
                                           isTicket(entry.currencyPrice), entry.stageIndex, entry.isBuyBack);
    if (!isAlive()) co_return;
    looks->add("entered");
    // Measured in unscaled time, so a changed game speed doesn't stretch it, and tied to the life
    // of the modal.
    co_await seconds(enteredSeconds, TimeKind::unscaled, lifeToken());
    loadTournamentGameMode(tournament);
}

// ---- starting anew ----

void TournamentRestartModalController::describe(TypeDescription<TournamentRestartModalController>& type) {
    type.name("TournamentRestartModalController")
        .base<UIScreen>()
        .field("looks", &Restart::looks, required)
        .field("title", &Restart::title, required)
        .field("body", &Restart::body, required)
        .field("replayQuantityRemainingText", &Restart::replayQuantityRemainingText, required)
        .field("restartButtonText", &Restart::restartButtonText, required)
        .field("restartTokenButtonText", &Restart::restartTokenButtonText, required)
        .operation("onRestartButtonCurrency", &Restart::onRestartButtonCurrency)
        .operation("onRestartButtonSponsorship", &Restart::onRestartButtonSponsorship);
}

void TournamentRestartModalController::afterLoad() {
    UIScreen::afterLoad();
    // Must come first, since stageIndex() reads this member. A missing entry or division then
    // stops the load with an exception, so the button handlers below can use divisionConfig
    // without a check.
    tournamentInfo = loadData<std::shared_ptr<TournamentInfo>>();
    const auto entry = tournamentService().getActiveUserTournamentEntry(tournamentInfo->id);
    if (!entry) throw Exception("TournamentRestartScreenController: No tournamentEntry");
    divisionConfig = divisionOf(*tournamentInfo->config, entry->division);
    if (!divisionConfig) throw Exception("TournamentRestartScreenController: No divisionConfig");
    replaysUsed = entry->getStageReplays(stageIndex());

    // A match still open makes this a restart, a finished one a replay; title, body and both
    // button texts follow the same choice.
    const bool isOpen = entry->activeMatch.has_value();
    const auto& tickets = divisionConfig->sponsorshipCost;
    title->setText(localized(isOpen ? "tournaments.restart-title-incomplete" : "tournaments.restart-title-completed"));
    body->setText(localized(isOpen ? "tournaments.restart-body-incomplete" : "tournaments.restart-body-completed"));
    // Counts what is left after the replay on offer has been used: with 3 allowed and 1 used, it
    // says 1.
    replayQuantityRemainingText->setText(localized(
        "tournaments.replays-you-have", {{"quantity", std::to_string(divisionConfig->maxReplays - replaysUsed - 1)}}));
    const char* const action = isOpen ? "tournaments.restart-with-cost" : "tournaments.replay-with-cost";
    restartButtonText->setText(withCost(action, divisionConfig->replayCost));
    restartTokenButtonText->setText(withCost(action, tickets));
    const bool isFree = tournamentService().isRoundFreeForUser(divisionConfig->replayCost.value_or(CurrencyPrice()));
    // Tickets are offered only when the round isn't free for him and the division has a ticket
    // cost above zero.
    looks->show("tickets", !isFree && tickets && tickets->price > 0);
}

int TournamentRestartModalController::stageIndex() const {
    return tournamentInfo->config->getActiveStageIndex(TimeUtil::now());
}

void TournamentRestartModalController::onRestartButtonCurrency() {
    if (!entering.isRunning())
        (entering = processAndEnterTournament(divisionConfig->replayCost.value_or(CurrencyPrice()))).forget();
}

// Dereferences the cost without a check, so this may only be reached when the division has one.
// The "tickets" look set in afterLoad() tests for that.
void TournamentRestartModalController::onRestartButtonSponsorship() {
    if (!entering.isRunning()) (entering = processAndEnterTournament(*divisionConfig->sponsorshipCost)).forget();
}

// The open round is followed until the new one has begun, so that he can play on after a refusal.
Task<> TournamentRestartModalController::processAndEnterTournament(CurrencyPrice price) try {
    // Taken before the payment, so the event is asked for in the stage that was active when he
    // pressed, even if the next one begins while he pays.
    const int stage = stageIndex();
    if (!co_await securePayment(price, false) || !isAlive()) co_return;
    const InputLock lock = lockInput("RESTART_TOURNAMENT_LOCK", LockVisual::none);
    looks->add("waiting");
    co_await tournamentService().playEvent(tournamentInfo->id, divisionConfig->divisionType, replaysUsed + 1,
                                           isTicket(price), stage, false);
    if (!isAlive()) co_return;
    looks->add("entered");
    co_await seconds(restartedSeconds, TimeKind::unscaled, lifeToken());
    loadTournamentGameMode(*tournamentInfo);
} catch (const Exception&) {
    // Unlike the entering modal, this one stays open after a failure. With "waiting" removed and
    // the task ended, the buttons work again and he can try once more.
    if (!isAlive()) co_return;
    looks->remove("waiting");
    notifyOfFailure("tournaments.restart-failed");
}

// ---- the price of a replay alone ----

void RestartModalController::describe(TypeDescription<RestartModalController>& type) {
    using C = RestartModalController;
    type.name("RestartModalController")
        .base<UIScreen>()
        .field("replaysRemainingField", &C::replaysRemainingField, required)
        .field("currencyBalanceField", &C::currencyBalanceField, required)
        .field("restartButtonLabel", &C::restartButtonLabel, required)
        .operation("onRestart", &C::onRestart)
        .operation("onRestartSponsorship", &C::onRestartSponsorship);
}

void RestartModalController::afterLoad() {
    UIScreen::afterLoad();
    const LoadData& data = loadData<LoadData>();
    const int stage = data.tournamentInfo->config->getActiveStageIndex(TimeUtil::now());
    // Counts the replay on offer as still left, unlike the restart modal above: with 3 allowed and
    // 1 used, it says 2.
    const int left = data.division->maxReplays - replaysUsedIn(*data.tournamentInfo, stage);
    result = data.resultPromise;
    replaysRemainingField->setText(localized("tournaments.replays-remaining", {{"quantity", std::to_string(left)}}));
    restartButtonLabel->setText(withCost("tournaments.restart-with-cost", data.division->replayCost));
    currencyBalanceField->object().setActive(data.showCurrencyBalance);
    currencyBalanceField->setText(
        localized("tournaments.coin-balance", {{"amount", toBigRounded(currentUser()->globalProgress->virtualCoins)}}));
}

// Only a successful deduction closes the modal. The price is noted before dismiss() because
// didHide() reads it to tell success from leaving. A failed deduction is swallowed here and the
// modal stays open for another choice.
void RestartModalController::restart(const std::optional<CurrencyPrice>& fee) {
    const auto accept = [this, price = fee.value_or(CurrencyPrice())] {
        restartSelected = price;
        dismiss();
    };
    FlowManager::instance()
        ->attemptDeductCurrency({fee.value_or(CurrencyPrice())})
        .done(whileLoaded(), accept, [](std::exception_ptr) {});
}

// The single place where the opener gets its answer, whichever way the modal was closed, and not
// before it is out of sight.
void RestartModalController::didHide() {
    UIScreen::didHide();
    if (restartSelected)
        result.resolve(*restartSelected);
    else
        result.reject(std::make_exception_ptr(Exception("Cancelled")));
}

// ---- what he lacks ----

void TournamentEquipmentRequiredController::describe(TypeDescription<TournamentEquipmentRequiredController>& type) {
    type.name("TournamentEquipmentRequiredController")
        .base<UIScreen>()
        .field("tableObject", &Equipment::tableObject, required)
        .field("tableImage", &Equipment::tableImage, required)
        .field("tableName", &Equipment::tableName, required)
        .field("cueObject", &Equipment::cueObject, required)
        .field("cueImage", &Equipment::cueImage, required)
        .field("cueName", &Equipment::cueName, required);
}

void TournamentEquipmentRequiredController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    const LoadData& needed = loadData<LoadData>();
    // The two parts are settled separately, so a picture that fails to load keeps only its own
    // part from being shown and doesn't fail the screen. The ids are copied into the tasks, which
    // outlast this call.
    addLoadDependency(
        allSettled<void>({setTable(needed.requiredTableId), setCue(needed.requiredCueId, needed.requiredCueLevel)}));
    UIScreen::beginLoad(std::move(loadPromise), std::move(data), std::move(restoreState));
}

// An id that the inventory doesn't know ends the task before the part is switched on, so a
// requirement for a cue alone shows no table.
Task<> TournamentEquipmentRequiredController::setTable(std::string tableId) {
    const auto table = service<InventoryServiceApi>().getTableItem(tableId);
    if (!table) co_return;
    const auto picture = co_await PoolUIUtil::loadTableSprite(tableId);
    if (!isAlive()) co_return;
    tableObject->setActive(true);
    tableImage->setSprite(picture);
    tableName->setText(toUpper(table->getName()));
}

Task<> TournamentEquipmentRequiredController::setCue(std::string cueId, int level) {
    const auto cue = service<InventoryServiceApi>().getCueProgressionItem(cueId, level);
    if (!cue) co_return;
    const auto picture = co_await PoolUIUtil::loadCueSprite(cueId);
    if (!isAlive()) co_return;
    cueObject->setActive(true);
    cueImage->setSprite(picture);
    // A level below 1 means that no particular level is asked for. Level 0, the default, shows the
    // bare name; level 3 shows name and level through the localized pattern. Both are put in
    // capitals.
    cueName->setText(toUpper(level < 1 ? cue->getName()
                                       : localized("tournaments.cue-with-level",
                                                   {{"name", cue->getName()}, {"level", std::to_string(level)}})));
}
