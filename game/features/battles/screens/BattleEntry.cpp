// What the button of a battle's card does: it explains, joins, or leads back into a battle that he has entered.
#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/analytics/api/CurrencyAnalytics.h"
#include "game/features/analytics/api/GameAnalyticsUtils.h"
#include "game/features/battles/api/BattleAnalytics.h"
#include "game/features/battles/api/TemplatePaths.h"
#include "game/features/battles/screens/BattleHomeScreenController.h"
#include "game/features/battles/screens/RoyaleSelectScreenController.h"
#include "game/features/inventory/api/EquipmentSelect.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/store/widgets/Checkout.h"
#include "game/features/tournaments/api/TemplatePaths.h"
#include "game/features/tournaments/widgets/EventRanking.h"
#include "game/flow/FlowManager.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/widgets/WebImage.h"

using namespace BattleUIUtil;

namespace {

// How long runJoinFlow keeps the modal open after a successful join, so that the toaster can be
// read.
constexpr float toasterSeconds = 2;
constexpr int battlesWorthTelling = 15;

// One subject gives both text keys: "closed" becomes battle.alert-closed-body and
// battle.alert-closed-title. A new subject needs both.
void alert(const std::string& subject, const LocManager::Replacements& words = {}) {
    tellPlayer(localized("battle.alert-" + subject + "-body", words), "battle.alert-" + subject + "-title").done();
}

// The one source of the entry fee: canPay checks this amount and join reports it to analytics, so
// the two can't differ.
FlowManager::Fees feesOf(const BattleDivision& event) {
    return {{static_cast<float>(event.division->cost), CurrencyType::Virtual}};
}

ViewPromise loadPopup(const char* path, Box data) {
    return UIManager::instance()->loadViewIntoLayer(path, LayerType::Popups, std::move(data));
}

}  // namespace

// Maps a standing to what the button does. The order of the tests is the rule: his own entry comes
// first, then eligibility, then the battle's state.
BattleHomeScreenController::EntryAction BattleHomeScreenController::entryActionFor(const BattleStanding& standing) {
    using enum EntryAction;
    const BattleState state = standing.state;
    if (standing.isEnteredHere) {
        // An eliminated player can't play on, so while the battle runs he is led to the standings
        // instead.
        if (standing.isRunning()) return standing.isEliminated ? standings : play;
        if (state == BattleState::FILLING || state == BattleState::CREATING_GROUPS) return staging;
        // What is left for an entered player is a battle that is neither running, filling,
        // creating groups nor completed, for instance a PENDING one.
        return state == BattleState::COMPLETED ? closed : early;
    }
    // Tested before the state, so an ineligible player gets the division alert even for a battle
    // that is pending, running or completed.
    if (!standing.isEligible) return divisionNotMet;
    if (state == BattleState::PENDING) return notStarted;
    if (standing.isRunning() || state == BattleState::CREATING_GROUPS) return started;
    if (state == BattleState::COMPLETED) return closed;
    // Reached only when the battle is not pending, started or completed. While it is FILLING, an
    // entry elsewhere turns what would be a join into an alert.
    if (standing.isEnteredElsewhere) return alreadyEntered;
    return state == BattleState::FILLING ? EntryAction::join : none;
}

// Works out the standing at the moment of the tap, so the action fits the present state even if
// the card was drawn earlier. Only the standings, play and join branches occupy `entering`; the
// others just open something and return.
void BattleHomeScreenController::enter(const BattleDivision& event) {
    // A second tap during a running flow is dropped; otherwise he could send two joins.
    if (entering.isRunning()) return;
    switch (entryActionFor(BattleStanding::in(event))) {
        case EntryAction::standings:
            return (entering = leaveFor(openEndFlow(event.id(), true))).forget();
        case EntryAction::play:
            return (entering = leaveFor(playBattle(event.id()).toPromise())).forget();
        case EntryAction::join:
            return (entering = runJoinFlow(event)).forget();
        case EntryAction::staging:
            return royaleSelectController->gotoStagingScreen(event);
        case EntryAction::divisionNotMet:
            return UIManager::instance()
                ->showNotification(TemplatePaths::TournamentAlertModal,
                                   TournamentAlertModalController::LoadData(event.type()))
                .done();
        case EntryAction::notStarted:
            return alert("not-started",
                         {{"time", std::to_string(event.battle->joinDuration.toDuration().wholeMinutes())}});
        case EntryAction::closed:
            return alert("closed");
        case EntryAction::early:
            return alert("early");
        case EntryAction::alreadyEntered:
            return alert("alredy-entered");
        case EntryAction::started:
            return alert("started");
        case EntryAction::none:
            return;
    }
}

// The lock is a local of the try block, so it is released before the handler runs, and the problem
// dialog can be answered. A handler may not co_await, hence done().
Task<> BattleHomeScreenController::leaveFor(Promise<> way) try {
    const InputLock lock(*this, "EVENT_ENTER_INPUT_LOCK");
    co_await way;
} catch (const Exception& problem) {
    showProblem(problem).done();
}

// ---- joining ----

Task<> BattleHomeScreenController::runJoinFlow(BattleDivision event) {
    // The event is taken by value because the coroutine outlives the caller's reference. The fee
    // is checked first, so a player who can't pay doesn't get to choose a ball.
    if (!co_await canPay(event)) co_return;
    if (currentUser()->isCueballQuickSelectEnabled("battle") && !co_await chooseCueBall(event)) co_return;
    // Taken only after the store and the ball sheet, since both need his input.
    const InputLock lock(*this, "BATTLE_HOME_ENTER_BATTLE_LOCK", LockVisual::none);
    // Opened before the request goes out, so the modal covers the wait for the server.
    const Ref<UIView> modal = co_await loadPopup(TemplatePaths::BattleEnterModal, event);
    const bool isIn = co_await join(event);
    // The cast gives null for a missing view or one of another type; then the toaster and its
    // pause are skipped, but a successful join still leads to staging.
    if (auto* const toaster = dynamic_cast<BattleEnterModalController*>(modal.get()); toaster && isIn) {
        toaster->showToaster();
        co_await seconds(toasterSeconds, TimeKind::unscaled, lifeToken());
    }
    // Runs after success and failure alike, so a refused join doesn't leave the modal standing.
    dismissIfOpen(modal);
    if (isIn && isAlive()) royaleSelectController->gotoStagingScreen(event);
}

// He may visit the store first.
Task<bool> BattleHomeScreenController::canPay(BattleDivision event) {
    // Alive is asked after the wait, as the screen may have gone meanwhile. The temporary fee list
    // lasts until the whole expression is done, so the reference from front() stays valid across
    // the co_await.
    co_return co_await canAfford(feesOf(event).front()) && isAlive();
}

// A ball that he buys there may cost him the fee; then the sheet's button is given back. The battle waits for nobody.
Task<bool> BattleHomeScreenController::chooseCueBall(BattleDivision event) {
    const auto hasBegun = [start = event.battle->startTime] { return TimeUtil::now() > start; };
    // On the heap, because the sheet's callback may be called after this coroutine and its locals
    // are gone.
    const auto isChosen = std::make_shared<bool>(false);
    const Ref<UIView> sheet = co_await loadPopup(TemplatePaths::EquipmentSelectModal,
                                                 EquipmentSelectLoadData{[isChosen] { *isChosen = true; }});
    for (;;) {
        // Three things end the wait: a choice, the sheet being closed, or the start time passing.
        co_await until([&] { return *isChosen || !sheet || hasBegun(); }, lifeToken());
        // Reads the choice and resets it, so another round needs a new tap. A choice made just as
        // the battle starts still counts here; the server decides in join.
        if (!std::exchange(*isChosen, false)) {
            // Untitled, so that the tap which was meant for the sheet can't close it unread.
            if (sheet) tellPlayer("battle.alert-started-body").done();
            dismissIfOpen(sheet);
            co_return false;
        }
        // Say the fee is 300 and he has 500: a ball for 250 leaves him 250. Unless he tops up,
        // canPay is false, the button is enabled again and the loop waits for his next tap.
        if (co_await canPay(event)) break;
        if (auto* const modal = dynamic_cast<IEquipmentSelectModal*>(sheet.get()))
            modal->setEnterButtonInteractable(true);
    }
    dismissIfOpen(sheet);
    co_return true;
}

// Turns a failure into a message and false, so runJoinFlow can close its modal either way.
Task<bool> BattleHomeScreenController::join(BattleDivision event) try {
    co_await battleService().joinEvent(event.id(), event.type(), CurrencyType::Virtual);
    // Sent only after the server has accepted the join, so a refused entry reports no fee.
    GameAnalyticsUtils::sendAnalyticsCurrencyFlow(feesOf(event), AnalyticsWord::ENTRY_FEES, AnalyticsMode::BATTLE);
    // An exact match, so counts below or beyond the threshold send nothing.
    if (currentUser()->battleUserData->getTotalAttempted() ==
        GameAnalyticsUtils::getEventThreshold(AnalyticsName::ENTERED_BATTLE_X, battlesWorthTelling))
        GameAnalyticsUtils::sendAnalyticsBattleEvent(AnalyticsName::ENTERED_BATTLE_X, "entered-15-battles");
    co_return true;
} catch (const Exception& problem) {
    // Null for problems that are no BattleException; those get the general text. Only a battle
    // that has already started gets its own.
    const auto* const refusal = dynamic_cast<const BattleException*>(&problem);
    const bool isLate = refusal && refusal->errorCode == BattleException::ErrorCode::BATTLE_ALREADY_STARTED;
    if (isAlive()) notify("common.alert", isLate ? "battle.alert-started-body" : "common.something-went-wrong");
    co_return false;
}

// ---- the modal ----

void BattleEnterModalController::describe(TypeDescription<BattleEnterModalController>& type) {
    using C = BattleEnterModalController;
    type.name("BattleEnterModalController")
        .base<UIScreen>()
        .field("looks", &C::looks, required)
        .field("headerField", &C::headerField, required)
        .field("body", &C::body, required)
        .field("divisionLogo", &C::divisionLogo, required);
}

// The load data is the BattleDivision that runJoinFlow passed to loadPopup; another type there
// must be changed here too.
void BattleEnterModalController::afterLoad() {
    UIScreen::afterLoad();
    const BattleDivision& event = loadData<BattleDivision>();
    headerField->setText(event.battle->getName());
    body->setText(divisionName(event.type()));
    showDivisionLogo(*divisionLogo, event.type());
}

void BattleEnterModalController::showToaster() { looks->add("toaster"); }
