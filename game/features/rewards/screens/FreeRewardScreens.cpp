/*
 * Runs the free case's panel and the two screens that show it. The panel listens for case updates
 * and periodic pings, works out each time whether the case can be claimed, and raises an event
 * only when the answer changes. The modal turns that event into an attempt to open the case and
 * closes once it succeeds. Listeners have to be added before the panel's setup, which may raise
 * the first event at once.
 */
#include "game/features/rewards/screens/FreeRewardScreens.h"

#include "engine/types/TypeDescription.h"
#include "game/core/events/PeriodicPing.h"
#include "game/features/rewards/screens/CaseCountdown.h"
#include "game/features/rewards/widgets/CaseOpening.h"
#include "game/features/rewards/widgets/FreeRewardWatchToEarnController.h"
#include "game/features/rewards/widgets/WatchVideoButtonController.h"
#include "game/flow/menutable/CustomTablesSceneManager.h"
#include "game/online/links/DeepLinkingServiceApi.h"

void FreeRewardCaseController::describe(TypeDescription<FreeRewardCaseController>& type) {
    using C = FreeRewardCaseController;
    type.name("FreeRewardCaseController")
        .base<Component>()
        .field("countdown", &C::countdown, required)
        .field("watchAndEarnController", &C::watchAndEarnController, required)
        .field("onReady", &C::onReady)
        .field("onNotReady", &C::onNotReady)
        .operation("onButtonPressed", &C::onButtonPressed);
}

void FreeRewardCaseController::setup() {
    EventHub::instance()->subscribe<MysteryBoxUpdatedEvent>(*this, [this](const auto&) { updateUI(); });
    EventHub::instance()->subscribe<PeriodicPingEvent>(*this, [this](const auto&) { updateUI(); });
    updateUI();
}

void FreeRewardCaseController::updateUI() {
    // Without a time the countdown keeps what it had.
    if (const auto time = CaseOpening::freeCaseTime()) countdown->countTo(*time);
    // A case that is ready still counts as not ready while the countdown is racing, so onReady
    // waits for that to end.
    const bool isReady = CaseOpening::isFreeCaseReady() && !countdown->isRacing();
    // isClaimable starts empty, which equals neither true nor false, so the first update gets past
    // this line and raises one of the events.
    if (std::exchange(isClaimable, isReady) == isReady) return;
    watchAndEarnController->Init(WatchToEarnLocation::SPEED_UP_FREE_CASE, !isReady);
    (isReady ? onReady : onNotReady).raise();
}

void FreeRewardCaseController::onButtonPressed() {
    // A false result raises nothing and leaves isClaimable as it is, so onReady doesn't fire again
    // for the same case.
    CaseOpening::openFreeCase().toPromise().done(*this, [this](bool isOpen) {
        if (isOpen) onOpened.raise();
    });
}

void FreeRewardScreenController::describe(TypeDescription<FreeRewardScreenController>& type) {
    using C = FreeRewardScreenController;
    type.name("FreeRewardScreenController")
        .base<UIScreen>()
        .field("freeRewardCaseController", &C::freeRewardCaseController, required)
        .field("freeRewardWatchToEarnController", &C::freeRewardWatchToEarnController, required);
}

void FreeRewardScreenController::afterLoad() {
    UIScreen::afterLoad();
    if (auto* const table = CustomTablesSceneManager::instance()) table->onlyBackground();
    freeRewardCaseController->setup();
    freeRewardWatchToEarnController->setup();
}

void FreeRewardScreenController::didShow() {
    UIScreen::didShow();
    DeepLinkingServiceApi::clearDeepLinkDescription();
}

void FreeCaseScreenController::describe(TypeDescription<FreeCaseScreenController>& type) {
    type.name("FreeCaseScreenController")
        .base<UIScreen>()
        .field("freeCase", &FreeCaseScreenController::freeCase, required);
}

// The panel says once that the case is ready; after a refusal its button is there for another try.
void FreeCaseScreenController::afterLoad() {
    UIScreen::afterLoad();
    // Must come before setup: if the case is ready already, setup raises onReady at once, and a
    // listener added later would miss it, as the event isn't repeated while the state stays the
    // same.
    freeCase->onReady.add(whileLoaded(), [this] { freeCase->onButtonPressed(); });
    freeCase->onOpened.add(whileLoaded(), [this] { dismiss(); });
    freeCase->setup();
}
