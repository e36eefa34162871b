/*
 * Keeps a player on the waiting screen of an entered battle until it starts, is called off or is
 * left. initStagingScreen fills the screen and subscribes to pings, schedule updates and player
 * counts, all owned by stay. Pings and schedule updates both end in refreshState, which reads the
 * entry and the battle's state and then leaves, opens the end flow, or redraws and perhaps starts
 * the battle. isBeginning and isQuitting hold refreshState back while one of those ways out is
 * running, and stop ends the stay by dropping its owner.
 */
#include "game/features/battles/screens/BattleStagingScreenController.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/startup/ApplicationExt.h"
#include "game/core/text/NumberExtensions.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/battles/api/BattleAnalytics.h"
#include "game/features/battles/screens/LiveChatView.h"
#include "game/features/battles/screens/RoyaleSelectScreenController.h"
#include "game/features/tournaments/widgets/EventRanking.h"
#include "game/online/radio/RadioManager.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/toolkit/AnimationAudioPlayer.h"
#include "game/ui/widgets/WebImage.h"

using Staging = BattleStagingScreenController;
using namespace BattleUIUtil;

namespace {
constexpr float secondsBeforeLive = 1;
}

void BattleStagingScreenController::describe(TypeDescription<BattleStagingScreenController>& type) {
    type.name("BattleStagingScreenController")
        .base<Component>()
        .field("looks", &Staging::looks, required)
        .field("firstChallenge", &Staging::firstChallenge, required)
        .field("headerDivisionLogo", &Staging::headerDivisionLogo, required)
        .field("divisionField", &Staging::divisionField, required)
        .field("numUsersField", &Staging::numUsersField, required)
        .field("timerField", &Staging::timerField, required)
        .field("timerAudioPlayer", &Staging::timerAudioPlayer, required)
        .field("timerAudioSeconds", &Staging::timerAudioSeconds)
        .field("liveChatView", &Staging::liveChatView, required)
        .operation("onQuitBattle", &Staging::onQuitBattle);
}

void BattleStagingScreenController::initStagingScreen(RoyaleSelectScreenController& lobby, BattleDivision entered) {
    class Stay : public Owner {};
    // Ends an earlier stay first, so that a second call doesn't leave two sets of subscriptions
    // running.
    stop();
    stay = makeOwner<Stay>();
    royaleSelectController = &lobby;
    event = std::move(entered);
    isBeginning = false;
    RadioManager::instance()->startRadio();
    ApplicationExt::neverSleep();

    // at(0) throws if the division has no stages.
    firstChallenge->show(*event.division->stages.at(0));
    divisionField->setText(divisionName(event.type()));
    showDivisionLogo(*headerDivisionLogo, event.type());
    numUsersField->setText("–");
    liveChatView->init(*event.battle);

    EventHub& hub = *EventHub::instance();
    hub.subscribe<PeriodicPingEvent>(*stay, [this](const auto&) { tick(); });
    hub.subscribe<BattleScheduleUpdatedEvent>(
        *stay, [this](const auto& update) { handleScheduleUpdate(update.scheduledBattles); });
    EventBusRef::instance()->eventBus().subscribe<BattlePlayerCountUpdatedEvent>(
        *stay, [this](const BattlePlayerCountUpdatedEvent& count) {
            // Counts come for other battles too. Until one for this battle arrives, the dash set
            // above stays.
            if (count.battleId == event.id()) numUsersField->setText(toBigRounded(count.playerCount));
        });
    refreshState();
}

void BattleStagingScreenController::stop() {
    // The exchange makes a repeated call, or one before any stay, do nothing, so the sleep timeout
    // is reset and the chat left once per stay.
    if (!std::exchange(stay, nullptr)) return;
    ApplicationExt::resetSleepTimeout();
    liveChatView->leave();
}

void BattleStagingScreenController::handleScheduleUpdate(const BattleDivision::Battles& schedule) {
    // Without a match the old event is kept, since refreshState still needs its id and
    // configuration.
    const auto newer = BattleDivision::in(schedule, event.id(), event.type());
    if (newer) {
        // exchange hands back the old event, whose chat flag is read before the temporary dies. If
        // chat was on and is now off, this gives disableChat(true); the other way round,
        // disableChat(false).
        const bool hadChat = std::exchange(event, *newer).battle->chatEnabled;
        if (event.battle->chatEnabled != hadChat) liveChatView->disableChat(hadChat);
    }
    refreshState();
    // Comes after refreshState, which may just have set isBeginning; going home then would cut
    // across the start or the end flow.
    if (!newer && stay && !isBeginning) royaleSelectController->goToHome();
}

void BattleStagingScreenController::tick() {
    // Refreshes first, so that the clip follows the present state of the urgent look. It plays
    // once per ping while that look shows.
    refreshState();
    if (looks->shows("urgent")) timerAudioPlayer->playClip();
}

// An entry that is gone has been paid back: the server has called the battle off. One that is completed is that of a
// player whose device has slept through his battle.
void BattleStagingScreenController::refreshState() {
    // A successful withdrawal removes the entry while quit still waits; without isQuitting a ping
    // in between would report the battle as called off.
    if (isBeginning || isQuitting) return;
    if (!battleService().getUserBattleEntry(event.id())) return leaveWith("common.alert", "battle.alert-cancelled");
    if (!battleService().getActiveUserBattleEntry(event.id())) return showHowItEnded().forget();
    const BattleConfig& battle = *event.battle;
    looks->show("creatingGroups", battle.isCohorting());
    looks->show("start", battle.isActive());
    // With the default of 30, a joinable battle that starts in 25 seconds is urgent, and one that
    // starts in 31 is not.
    looks->show("urgent",
                battle.isOpenJoinable() && (battle.startTime - TimeUtil::now()).totalSeconds() <= timerAudioSeconds);
    timerField->setText(timeUntil(battle.startTime));
    if (battle.isActive()) beginBattle().forget();
}

Task<> BattleStagingScreenController::beginBattle() {
    // Set before the first wait, so that pings during it don't begin the battle again.
    isBeginning = true;
    // Tied to the stay's token and kept outside the try, so an exception from this wait raises no
    // start-failed message.
    co_await seconds(secondsBeforeLive, TimeKind::unscaled, stay->lifeToken());
    try {
        co_await playBattle(event.id());
        GameAnalyticsUtils::sendAnalyticsBattleEvent(AnalyticsName::BATTLE_SELECT_ENTER);
    } catch (const Exception&) {
        if (isAlive() && stay) leaveWith("common.alert", "battle.message.start-failed");
    }
}

Task<> BattleStagingScreenController::showHowItEnded() {
    // Keeps later pings from opening the end flow again while it loads.
    isBeginning = true;
    try {
        co_await openEndFlow(event.id(), false);
    } catch (const Exception&) {
        if (isAlive() && stay) royaleSelectController->goToHome();
    }
}

void BattleStagingScreenController::leaveWith(const std::string& titleKey, const std::string& messageKey) {
    royaleSelectController->goToHome();
    notify(titleKey, messageKey);
}

Task<> BattleStagingScreenController::onBack() {
    const bool leaves = co_await askPlayer("battle.alert-leave-warning", "battle.alert-leave-title");
    // The stay may have ended while the question was open, so it is checked again before moving.
    if (leaves && isAlive() && stay) royaleSelectController->goToHome();
}

Task<> BattleStagingScreenController::quit() {
    const PlayerQuestion question{"battle.alert-quit-battle", "battle.alert-quit-warning", "battle.withdraw",
                                  "battle.stay"};
    if (!co_await askPlayer(question) || !isAlive() || !stay) co_return;
    const InputLock lock(*this, "BATTLE_QUIT_LOCK");
    isQuitting = true;
    const Promise<bool> cancelled = battleService().cancelEvent(event.id());
    // Waits for success or failure without throwing, so isQuitting is cleared either way and the
    // outcome can be read from the promise below.
    co_await allSettled(std::vector{cancelled});
    isQuitting = false;
    // A rejected request must return here, because value() is read next. A fulfilled false means
    // that the withdrawal was refused, and the player stays on the screen.
    if (!isAlive() || !stay || cancelled.state() == PromiseState::rejected) co_return;
    if (cancelled.value())
        leaveWith("battle.message.quit-title", "battle.message.quit-successful");
    else
        notify("common.alert", "battle.message.quit-failed");
}
