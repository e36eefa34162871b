/*
 * Runs a screen that sells a chain of items strictly in order. afterLoad fills the cards from the
 * player's entry and starts followChain, a loop that goes on until the chain is bought out or
 * gone. A press on a card runs buy, which pays and plays the rewards while isBuying is set; store
 * updates meanwhile only set hasNews. followChain waits for news with no purchase running, and
 * only then takes the new entry, slides the row and refills the cards.
 */
#include "game/features/store/screens/EndlessOffersScreenController.h"

#include "engine/base/Log.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/motion/Tween.h"
#include "engine/scene/RectTransform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/preferences/PlayerPreferences.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/home/widgets/CurrencyBarController.h"
#include "game/features/news/api/MessagingServiceApi.h"
#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/features/rewards/api/RewardUtil.h"
#include "game/features/rewards/widgets/AwardAnimations.h"
#include "game/features/rewards/widgets/GlobalRewardImage.h"
#include "game/features/store/api/OfferLoadData.h"
#include "game/features/store/widgets/Checkout.h"
#include "game/features/store/widgets/EndlessOffersWidget.h"
#include "game/features/store/widgets/StoreUIUtil.h"
#include "game/online/models/RecordHelpers.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/widgets/WebImage.h"

namespace {

constexpr float collectedSeconds = 1.75f, slideSeconds = 0.45f, appearSeconds = 0.22f, farewellSeconds = 2.3f;

// Picks one reward to stand for a reward id. Gives null both for an id without a reward item and
// for an item with nothing to display.
std::shared_ptr<IReward> firstRewardOf(const std::string& rewardId) {
    const auto item = service<RewardServiceApi>().rewardItemFromRewardId(rewardId);
    const DisplayRewards rewards = item ? RewardUtil::GetRewards(*item) : DisplayRewards();
    return rewards.empty() ? nullptr : rewards.front();
}

}  // namespace

// ---- a card ----

void EndlessOfferItemController::describe(TypeDescription<EndlessOfferItemController>& type) {
    using C = EndlessOfferItemController;
    type.name("EndlessOfferItemController")
        .base<Component>()
        .field("globalRewardImages", &C::globalRewardImages, required)
        .field("purchaseButton", &C::purchaseButton, required)
        .field("purchaseButtonLabel", &C::purchaseButtonLabel, required)
        .field("stepLabel", &C::stepLabel, required)
        .field("looks", &C::looks, required)
        .field("collect", &C::collect);
}

void EndlessOfferItemController::onWake() {
    // The card only passes the press on; the screen decides whether a purchase may start.
    purchaseButton->onClick.add(*this, [this] { onPurchasePress.raise(); });
}

// Runs again on the same card each time the row is refilled, so it has to overwrite all that the
// last item left. A null item hides the card and returns early, since the steps below read the
// item. itemIndex counts from 0: index 4 is shown as step 5.
void EndlessOfferItemController::init(std::shared_ptr<StoreItemDefn> item, int itemIndex, State now) {
    shown = std::move(item);
    object().setActive(shown != nullptr);
    if (!shown) return;
    stepLabel->setText(std::to_string(itemIndex + 1));
    purchaseButtonLabel->setText(StoreUIUtil::getStoreItemButtonText(*shown, true));
    showRewards();
    setState(now);
}

void EndlessOfferItemController::showRewards() {
    const std::vector<std::string>& ids = shown->rewardIds;
    if (ids.size() > globalRewardImages.size())
        logAssertion("Not enough UI elements to show the rewards. Skipping the display of few items.");
    // Goes over the images and not the ids, so that pictures of a former item are cleared. With 3
    // images and 2 ids, the third image gets null; with 4 ids, the last is left out.
    for (std::size_t i = 0; i < globalRewardImages.size(); ++i)
        globalRewardImages[i]->setData(i < ids.size() ? firstRewardOf(ids[i]) : nullptr);
}

void EndlessOfferItemController::setState(State now) {
    // Must stay in the order of the State enum, whose value is the index: unlocked is 1 and picks
    // the second name.
    constexpr const char* lookOfState[] = {"locked", "unlocked", "collected"};
    state = now;
    looks->setLook(lookOfState[static_cast<int>(state)]);
    // Comes after the state is set, because lockPurchases reads it. It also keeps the button shut
    // if this item's purchase is already under way.
    lockPurchases(storeService().isBeingPurchased(shown->storeItemId));
}

void EndlessOfferItemController::lockPurchases(bool isLocked) {
    // Lifting the lock is not enough to open the button: a locked or collected card stays shut
    // whatever is passed.
    purchaseButton->setInteractable(state == State::unlocked && !isLocked);
}

void EndlessOfferItemController::playCollected() {
    setState(State::collected);
    collect.raise();
}

// ---- the chain ----

void EndlessOffersScreenController::describe(TypeDescription<EndlessOffersScreenController>& type) {
    using C = EndlessOffersScreenController;
    type.name("EndlessOffersScreenController")
        .base<UIScreen>()
        .field("endlessOfferItemControllers", &C::endlessOfferItemControllers, required)
        .field("connectors", &C::connectors)
        .field("row", &C::row, required)
        .field("timer", &C::timer, required)
        .field("subtitle", &C::subtitle, required)
        .field("progressLabel", &C::progressLabel, required)
        .field("progressBar", &C::progressBar, required)
        .field("backgroundImage", &C::backgroundImage, required)
        .field("logoImage", &C::logoImage, required)
        .field("hud", &C::hud, required)
        .field("allOffersCollected", &C::allOffersCollected);
}

void EndlessOffersScreenController::afterLoad() {
    UIScreen::afterLoad();
    const auto& data = loadData<EndlessOffersLoadData>();
    // The load data may hold an older entry than the player's current one, so the current one is
    // preferred and the given one is the fallback.
    endlessOfferEntry = currentEntryOf(data.endlessOfferEntry).value_or(data.endlessOfferEntry);
    PlayerPreferences::get().updateViewedEndlessOffer(endlessOfferEntry.endlessOfferId);
    if (!data.motdIds.empty()) service<MessagingServiceApi>().updateMessagingState(data.motdIds).done();
    showBanner();
    fillCards();
    showTimeLeft(*timer, endlessOfferEntry);
    // Each handler keeps its own card, and is bound to the time the screen is loaded.
    for (const auto& card : endlessOfferItemControllers)
        card->onPurchasePress.add(whileLoaded(), [this, card] { buy(card).forget(); });
    subscribe<PeriodicPingEvent>([this](const auto&) { updateTimer(); });
    // Only leaves a mark, as the update can arrive in the middle of a purchase, when the cards
    // have to hold still.
    subscribe<StoreUserDataUpdatedEvent>([this](const auto&) { hasNews = true; });
    followChain().forget();
}

void EndlessOffersScreenController::beginUnload(ViewPromise unloadPromise) {
    const auto* const data = optionalLoadData<EndlessOffersLoadData>();
    // Tells the widget that opened the screen how far the chain has come. The load data, the
    // source or the interface may each be absent, and then no one is told.
    if (auto* const source = data ? dynamic_cast<IEndlessOfferWidget*>(data->screenSource.get()) : nullptr)
        source->onExitingEndlessOfferScreen(endlessOfferEntry);
    UIScreen::beginUnload(unloadPromise);
}

// A picture that the chain lacks, or that doesn't come, stays the template's.
void EndlessOffersScreenController::showBanner() {
    backgroundImage->setImageUrl(endlessOfferEntry.backgroundImageUrl()).fail(*this, [](std::exception_ptr) {});
    logoImage->setImageUrl(endlessOfferEntry.logoImageUrl()).fail(*this, [](std::exception_ptr) {});
    subtitle->setText(StoreUIUtil::textIfAny("endlessOffers.subtitle-" + idBaseOf(endlessOfferEntry.endlessOfferId)));
}

void EndlessOffersScreenController::updateTimer() {
    // With no time left the screen closes, but not under a running purchase; a later ping asks
    // again and closes it then.
    if (!showTimeLeft(*timer, endlessOfferEntry) && !isBuying) dismiss();
}

// The next item stands first, until the chain's end is in sight.
int EndlessOffersScreenController::firstShownIndex() const {
    // Signed sizes matter here, as the difference can be negative. With 10 items and 4 cards, last
    // is 6: after 2 purchases the row starts at index 2, after 8 it stays at 6. With 3 items and 4
    // cards, last is -1 and the row starts at 0.
    const auto last = std::ssize(endlessOfferEntry.storeItemIds) - std::ssize(endlessOfferItemControllers);
    return static_cast<int>(std::max<std::ptrdiff_t>(0, std::min(std::ssize(endlessOfferEntry.itemsPurchased), last)));
}

void EndlessOffersScreenController::fillCards() {
    using enum EndlessOfferItemController::State;
    const std::vector<std::string>& ids = endlessOfferEntry.storeItemIds;
    // Items are bought in order, so the number bought is also the index of the next one to buy.
    const int length = static_cast<int>(ids.size()), bought = static_cast<int>(endlessOfferEntry.itemsPurchased.size());
    for (int index = firstShownIndex(); const auto& card : endlessOfferItemControllers) {
        // Cards past the chain's end get null and hide. With 5 items, 3 cards and 4 bought, the
        // row starts at index 2: items 2 and 3 are collected and item 4 is unlocked.
        card->init(index < length ? storeService().getItemDefn(ids[index]) : nullptr, index,
                   index < bought    ? collected
                   : index == bought ? unlocked
                                     : locked);
        ++index;
    }
    // A connector joins two cards, so there is one fewer than items. The count goes up before the
    // test: for 3 items, 1 and 2 pass and 3 does not, which leaves two connectors.
    for (int i = 0; const Ref<Object>& connector : connectors) connector->setActive(++i < length);
    // The max keeps an empty chain from dividing zero by zero.
    progressBar->setValue(static_cast<float>(bought) / static_cast<float>(std::max(length, 1)));
    progressLabel->setText(std::to_string(bought) + " / " + std::to_string(length));
}

// The row never changes while a purchase and its show go on.
Task<> EndlessOffersScreenController::followChain() {
    const CancellationToken visit = whileLoaded().lifeToken();
    while (endlessOfferEntry.hasItemToPurchase()) {
        co_await until([this] { return hasNews && !isBuying; }, visit);
        // Cleared before the entry is read, so that an update arriving during the slide sets it
        // again and gets a round of its own.
        hasNews = false;
        const auto entry = currentEntryOf(endlessOfferEntry);
        // The player no longer has this chain, so there is nothing to show and no farewell.
        if (!entry) co_return dismiss();
        // Has to be taken before the entry is replaced, as firstShownIndex counts from the entry.
        const int shownFirst = firstShownIndex();
        endlessOfferEntry = *entry;
        // Near the chain's end the window stands still and only the cards' states change. With 10
        // items and 4 cards, the third purchase moves the start from 2 to 3, but the eighth leaves
        // it at 6.
        if (firstShownIndex() > shownFirst) co_await slideOn();
        // Must follow the slide directly: the row is back at its starting place by then, still
        // with the old items.
        fillCards();
    }
    co_await until([this] { return doneShowing(); }, visit);
    // Raised before the wait, so that what it starts has the farewell time to be seen before the
    // screen closes.
    allOffersCollected.raise();
    co_await seconds(farewellSeconds, TimeKind::scaled, visit);
    dismiss();
}

// The row moves on by a card and springs back, for each card to be filled with its neighbour's item.
Task<> EndlessOffersScreenController::slideOn() {
    const auto& cards = endlessOfferItemControllers;
    CanvasGroup &first = *cards.front()->getComponent<CanvasGroup>(),
                &last = *cards.back()->getComponent<CanvasGroup>();
    // The distance between neighbouring cards, so the row needs at least two. Cards at x 0 and 300
    // give 300, and a full slide brings the second card to where the first stood.
    const float pitch = cards.at(1)->transform().localPosition().x - cards[0]->transform().localPosition().x;
    // Capturing by reference works because this coroutine waits for the tween, which keeps its
    // locals alive.
    const auto slide = [&, pitch](float share) {
        row->shift = {-pitch * share, 0};
        first.alpha = 1 - share;
    };
    co_await tween(whileLoaded(), [] { return 0.f; }, slide, 1.f, slideSeconds, {.ease = Ease::OutCubic}).finished();
    // Undoes the slide in one step: the shift goes back to 0 and the first card is opaque again.
    slide(0);
    // The last card is about to take an item that was not in view, so it fades in instead of
    // popping up.
    last.alpha = 0;
    // Not waited for, so it outlives this coroutine's locals; its lambda refers only to the card's
    // CanvasGroup.
    tween(last, &CanvasGroup::alpha, [&last](float alpha) { last.alpha = alpha; }, 1, appearSeconds);
}

Task<> EndlessOffersScreenController::buy(Ref<EndlessOfferItemController> card) {
    // Tests and sets the flag in one step. A press on any card during a purchase ends here.
    if (std::exchange(isBuying, true)) co_return;
    card->lockPurchases(true);
    // The card is tested again after the wait, because it may have been destroyed meanwhile.
    if (co_await canPayFor(card->storeItemDefn()) && card) co_await payAndReveal(card);
    // Lets followChain go on. It comes after the whole reveal, so the row can't move before that.
    isBuying = false;
    // Reopens the button after a purchase that didn't happen; a card that was collected stays shut
    // by its state.
    if (card) card->lockPurchases(false);
}

Task<> EndlessOffersScreenController::payAndReveal(Ref<EndlessOfferItemController> card) {
    {
        // The inner block ends this pause when the awards have been played, before the collected
        // look is shown.
        const CurrencyBarPause pause(hud.get());
        InputLock lock = lockInput(PURCHASE_LOCK);
        const auto rewards = co_await rewardsOf(
            storeService().purchaseEndlessOfferItem(card->storeItemDefn(), endlessOfferEntry.endlessOfferId));
        // Input is held only for the purchase itself and is free again during the animations.
        lock.release();
        // Without rewards the card keeps its unlocked look, so the player can try again.
        if (!rewards || !card) co_return;
        // Rewards take two ways: those from bags go in the options, the others are summed up and
        // fly from the card's images.
        const PoolUIUtil::AwardOptions options{.rewardedBagItems = RewardUtil::getBagRewardItems(*rewards),
                                               .location = "EndlessOffer",
                                               .currencyBarController = hud.get(),
                                               .cancellation = card->lifeToken()};
        co_await PoolUIUtil::playAwardAnimations(card->rewardImages(), RewardUtil::getAggregatedNonBagReward(*rewards),
                                                 options);
    }
    if (!card) co_return;
    // Marks the card from here, since followChain can't refill it while isBuying is set.
    card->playCollected();
    // Holds isBuying a little longer, so that the collected look is seen before the row slides.
    co_await seconds(collectedSeconds, TimeKind::unscaled, card->lifeToken());
}
