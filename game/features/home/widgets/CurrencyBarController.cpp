/*
 * Keeps the balance counters, the ticket countdown, the trophy count and the player's picture up
 * to date. Progress, timer and trophy events only signal a change; the update methods then read
 * the current user afresh. Balances go through updateCurrenciesUI into each counter's countTo
 * unless updates are held, while awards enter through animateCurrencyUI and playGain, which ignore
 * the hold. A counter remembers the amount it is heading for, so a balance that arrives after its
 * award isn't counted twice. Whoever holds the updates has to call enableUIUpdates afterwards.
 */
#include "game/features/home/widgets/CurrencyBarController.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/cueschool/widgets/FeatureLocks.h"
#include "game/features/friends/api/SocialUserServiceApi.h"
#include "game/features/h2h/api/H2HEvents.h"
#include "game/features/luckyshot/api/LuckyShotServiceApi.h"
#include "game/features/luckyshot/api/LuckyShotUserData.h"
#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/features/store/api/StoreServiceApi.h"
#include "game/flow/FlowManager.h"
#include "game/online/Current.h"
#include "game/online/accounts/UserEvents.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/TimedRewardData.h"
#include "game/online/models/User.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/widgets/CurrencyCustomizer.h"
#include "game/ui/widgets/CurrencySpawnerController.h"
#include "game/ui/widgets/ProfilePicController.h"
#include "game/ui/widgets/UIUtil.h"

void CurrencyBarCounter::describe(TypeDescription<CurrencyBarCounter>& type) {
    type.name("CurrencyBarCounter")
        .base<Component>()
        .field("quantityText", &CurrencyBarCounter::quantityText, required)
        .field("spawner", &CurrencyBarCounter::spawner, required);
}

// Remembers the target at once, not when the tween ends: going from 100 to 250, `shown` is 250
// while the text still climbs, and a repeated 250 returns early without restarting it.
void CurrencyBarCounter::countTo(std::int64_t amount) {
    if (shown == amount) return;
    counting.kill();
    if (shown)
        counting = UIUtil::tweenBetweenValuesWithRounding(*shown, amount, 1, *quantityText);
    else
        quantityText->setText(UIUtil::amountText(amount));
    shown = amount;
}

void CurrencyBarCounter::localizeText() {
    // While a tween or the spawner runs, the text holds a number in between, which must not jump
    // to the final one.
    if (shown && !counting.isActive() && !spawner->inProgress()) quantityText->setText(UIUtil::amountText(*shown));
}

// Adds an award to the shown amount. With 100 shown and 50 won, the text returns to 100, the
// spawner starts from there, and `shown` becomes 150, so a later countTo(150) does nothing. Before
// any balance is known it starts from 0 and leaves `shown` empty, so the first countTo still
// writes the real balance.
Promise<> CurrencyBarCounter::playGain(RectTransform* origin, std::int64_t value) {
    counting.kill();
    if (spawner->inProgress()) spawner->cancelAnimation();
    quantityText->setText(UIUtil::amountText(shown.value_or(0)));
    if (value > 0) spawner->initCurrencyTextUpdater(value, shown.value_or(0), *quantityText);
    // Has to follow the call above, which needs the amount before the gain.
    if (shown) *shown += value;
    return spawner->SetCurrencyValue(origin, value);
}

void CurrencyBarController::describe(TypeDescription<CurrencyBarController>& type) {
    using C = CurrencyBarController;
    type.name("CurrencyBarController")
        .base<Component>()
        .field("premium", &C::premium, required)
        .field("coins", &C::coins, required)
        .field("tickets", &C::tickets, required)
        .field("ticketsTimerText", &C::ticketsTimerText, required)
        .field("userPicAndTrophy", &C::userPicAndTrophy, required)
        .field("customizerWidgetController", &C::customizerWidgetController, required)
        .field("animateIn", &C::animateIn)
        .field("animateOut", &C::animateOut)
        .operation("onAddCoins", &C::onAddCoins)
        .operation("onAddPremium", &C::onAddPremium)
        .operation("onAddTickets", &C::onAddTickets);
}

std::string CurrencyBarController::currencyTextFormatter(std::int64_t value) { return UIUtil::amountText(value); }

void CurrencyBarController::onFirstFrame() {
    EventHub& hub = *EventHub::instance();
    hub.subscribe<GlobalProgressUpdatedEvent>(*this, [this](const auto&) { updateCurrenciesUI(false); });
    hub.subscribe<TimedRewardStatusEvent>(*this, [this](const auto&) { updateTimerUIElements(); });
    hub.subscribe<PeriodicPingEvent>(*this, [this](const auto&) { updateTimerUIElements(); });
    hub.subscribe<TourEntriesUpdatedEvent>(*this, [this](const auto&) { updateTrophies(); });
    hub.subscribe<CurrentUserSocialInfoUpdatedEvent>(*this, [this](const auto& event) {
        if (event.socialUserInfo) userPicAndTrophy->setUserDetails(*event.socialUserInfo);
    });
    userPicAndTrophy->userProfilePic->setUserAndImage(currentUser()->id).done();
    hub.subscribe<StoreUserItemsUpdatedEvent>(*this, [this](const auto&) { updateCashDoor(); });
    followLuckyShots();
    // Draws once from the data already there instead of waiting for the first event.
    updateCurrenciesUI(false);
    updateTimerUIElements();
    updateTrophies();
}

void CurrencyBarController::followLuckyShots() {
    EventBusRef::instance()->eventBus().subscribe<LuckyShotUserDataUpdatedEvent>(*this, [this](const auto& event) {
        const LuckyShotUserData& shots = *event.updatedLuckyShotUserData;
        const int total = shots.freeShotsRemaining + shots.paidShotsRemaining;
        // The exchange stores the new total and yields the old one, so only a changed sum redraws:
        // from 1 free and 2 paid to none free and 2 paid, 3 becomes 2.
        if (std::exchange(totalLuckyShots, total) != total) updateCurrenciesUI(false);
    });
}

void CurrencyBarController::enableUIUpdates() {
    disableCurrencyUIUpdates = false;
    // Updates that came during the hold were dropped, not queued, so the balances have to be read
    // again.
    forceUpdate();
}

void CurrencyBarController::updateCurrenciesUI(bool force) {
    if (disableCurrencyUIUpdates && !force) return;
    const GlobalProgress& balances = *currentUser()->globalProgress;
    premium->countTo(balances.premium);
    coins->countTo(balances.virtualCoins);
    tickets->countTo(balances.tickets);
    customizerWidgetController->updateCurrenciesUI();
}

void CurrencyBarController::localizeText() {
    for (const auto& counter : {premium, coins, tickets}) counter->localizeText();
    updateTrophies();
}

// Runs at each ping too, which keeps the countdown moving.
void CurrencyBarController::updateTimerUIElements() {
    const GlobalProgress& balances = *currentUser()->globalProgress;
    const auto* const timer = currentUser()->rewardTimers->timers.find(TimedRewardType::FREE_TICKET);
    const bool isFull = balances.tickets >= balances.ticketMax;  // then the next one doesn't come
    // The text is empty with a full stock, such as 5 of 5 tickets, without a free ticket timer, or
    // when that timer has no next time. The timer is tested before its field because it may be
    // null.
    if (isFull || !timer || !timer->nextClaimTime) return ticketsTimerText->setText("");
    const std::string left = TimeUtilFormatter::timeRemainingFormatMMS(*timer->nextClaimTime - TimeUtil::gameTimeNow());
    ticketsTimerText->setText(localized("home.next-ticket", {{"time", left}}));
}

void CurrencyBarController::updateTrophies() {
    userPicAndTrophy->setTrophyCount(currentUser()->h2hUserData->getAllTourTrophies());
}

void CurrencyBarController::updateCashDoor() {
    const bool leadsToCash = service<StoreServiceApi>().sellsCash();
    premium->getComponent<Looks>()->show("fixed", !leadsToCash);
    // Set together with the look, so that the counter doesn't invite a press that leads nowhere.
    premium->getComponent<TavButton>()->setInteractable(leadsToCash);
}

Promise<> CurrencyBarController::animateCurrencyUI(RectTransform* origin, std::int64_t value,
                                                   CurrencyType currencyType) {
    switch (currencyType) {
        case CurrencyType::Premium:
            return premium->playGain(origin, value);
        case CurrencyType::Virtual:
            return coins->playGain(origin, value);
        case CurrencyType::Tickets:
            return tickets->playGain(origin, value);
        default:
            // Only three currencies have a counter here; the customizer takes the others.
            return customizerWidgetController->animateCurrencyUI(origin, value, currencyType);
    }
}

// The store sells none before there is a use for them.
void CurrencyBarController::onAddTickets() {
    if (isFeatureUnlocked(CueSchoolUnlock::Solo))
        openStoreAt(StoreSection::TICKETS);
    else
        explainLock(CueSchoolUnlock::Solo).done();
}

void CurrencyBarController::openStoreAt(StoreSection section) {
    // The cast below gives null when no popup is open or the current one is no store.
    UIView* const popup = layerOf(LayerType::Popups).getCurrentView();
    // Leaving without a purchase rejects, and is no failure.
    FlowManager::instance()
        ->openStore({.startingSection = section}, dynamic_cast<IStoreScreen*>(popup))
        .fail(*this, [](std::exception_ptr) {});
}
