/*
 * Asks a player who is short of a currency whether to get more, and answers through a promise from
 * the load data. Each modal's afterLoad calls offer, which keeps the promise and the price. The
 * button only marks the choice and dismisses; afterUnload then settles the promise, so the one who
 * waits goes on after the modal has closed. The coin and cash modal is filled once, while the
 * ticket modal refreshes on each ping and timer event.
 */
#include "game/features/store/screens/OutOfCurrencyModals.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/graphics/Sprite.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/NumberExtensions.h"
#include "game/core/text/StringExtensions.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/online/Current.h"
#include "game/online/UserServiceApi.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/TimedRewardData.h"
#include "game/online/models/User.h"
#include "game/ui/widgets/CurrencyTexts.h"
#include "game/ui/widgets/UIUtil.h"

void ShortfallModal::describe(TypeDescription<ShortfallModal>& type) {
    type.name("ShortfallModal").base<UIScreen>().operation("getCurrencyAction", &ShortfallModal::getCurrencyAction);
}

// Has to be called from a derived afterLoad: without it there is no promise here, and closing the
// modal answers no one.
void ShortfallModal::offer(const CurrencyPrice& price) {
    currencyToPurchasePromise = loadData<OOCLoadData>().currencyToPurchasePromise;
    offeredPrice = price;
}

void ShortfallModal::getCurrencyAction() {
    // A press counts only on a fully loaded modal, so one that comes during loading is dropped.
    if (loadState() != LoadState::DONE_LOADING) return;
    actionSelected = true;
    dismiss();
}

void ShortfallModal::afterUnload() {
    UIScreen::afterUnload();
    // Takes the promise out of the member, so that a second call finds it empty and can't answer
    // twice.
    const auto answer = std::exchange(currencyToPurchasePromise, {});
    if (!answer) return;
    if (actionSelected)
        answer->resolve(offeredPrice);
    else
        answer->reject(std::make_exception_ptr(NonFatalException("user cancelled OOC modal")));
}

void OOCModalController::describe(TypeDescription<OOCModalController>& type) {
    using C = OOCModalController;
    type.name("OOCModalController")
        .base<ShortfallModal>()
        .field("title", &C::title, required)
        .field("quantity", &C::quantity, required)
        .field("balance", &C::balance, required)
        .field("buttonText", &C::buttonText, required)
        .field("image", &C::image, required)
        .field("gems", &C::gems, required)
        .field("coins", &C::coins, required);
}

void OOCModalController::afterLoad() {
    UIScreen::afterLoad();
    // Only the first missing currency is asked about. The list must not be empty, as at(0) throws
    // on an empty one.
    const CurrencyPrice needed = loadData<OOCLoadData>().currenciesInNeed.at(0);
    offer(needed);
    const LocManager::Replacements currency{
        {"currency", insideSentence(UIUtil::getLocalizedCurrencyName(needed.currency).value_or(""))}};
    title->setText(localized("ooc.title", currency));
    buttonText->setText(localized("ooc.button", currency));
    const std::string icon = getSpriteTagByCurrencyType(needed.currency) + ' ';
    quantity->setText(icon + toBigRoundedF(needed.price, "N0"));
    balance->setText(icon + toBigRounded(service<UserServiceApi>().getCurrency(needed.currency)));
    // Any other currency keeps the template's picture.
    if (needed.currency == CurrencyType::Premium) image->setSprite(gems);
    if (needed.currency == CurrencyType::Virtual) image->setSprite(coins);
}

void OOTModalController::describe(TypeDescription<OOTModalController>& type) {
    using C = OOTModalController;
    type.name("OOTModalController")
        .base<ShortfallModal>()
        .field("ticketQty", &C::ticketQty, required)
        .field("ticketTimer", &C::ticketTimer, required)
        .field("onStateTimerAndButton", &C::onStateTimerAndButton)
        .field("onStateTicketsFull", &C::onStateTicketsFull);
}

void OOTModalController::afterLoad() {
    UIScreen::afterLoad();
    const CurrencyPrice* const tickets =
        firstWhere(loadData<OOCLoadData>().currenciesInNeed, &CurrencyPrice::currency, CurrencyType::Tickets);
    // If tickets aren't among the missing currencies, a price of 0 tickets stands in, so the
    // promise can still be resolved.
    offer(tickets ? *tickets : CurrencyPrice{0, CurrencyType::Tickets});
    subscribe<TimedRewardStatusEvent>([this](const auto&) { refresh(); });
    // The ping keeps the countdown moving; the direct call below fills the texts without waiting
    // for the first one.
    subscribe<PeriodicPingEvent>([this](const auto&) { refresh(); });
    refresh();
}

void OOTModalController::refresh() {
    const GlobalProgress& progress = *currentUser()->globalProgress;
    ticketQty->setText(formatText("{0}/{1}", progress.tickets, progress.ticketMax));
    const auto* const timer = currentUser()->rewardTimers->timers.find(TimedRewardType::FREE_TICKET);
    // Empty if there is no free ticket timer, or if it has no next claim time.
    const std::optional<Instant> next = timer ? timer->nextClaimTime : std::nullopt;
    // Full needs both: no claim time and enough tickets. 5 of 5 with a claim time still shows the
    // countdown, and 3 of 5 without one shows zero time.
    if (!next && progress.tickets >= progress.ticketMax) {
        ticketTimer->setText(localized("common.tickets-full"));
        return onStateTicketsFull.raise();
    }
    ticketTimer->setText(TimeUtilFormatter::timeRemainingFormatMMS(next ? *next - TimeUtil::now() : Duration::zero()));
    // Raised on each refresh and not only on a change, so listeners must bear repeats.
    onStateTimerAndButton.raise();
}
