/*
 * Puts a purchase before the player in three modals. The confirmation shows one item and leaves
 * the buying to an action from its load data. The cue modal buys by itself, stays open for more
 * cards and redraws on inventory and store events. The featured modal fills a container with the
 * offers that may be shown and buys from their cards. The last two share an order of calls:
 * canPayFor, then checkOut, and only with rewards in hand the showing of them.
 */
#include "game/features/store/screens/PurchaseModals.h"

#include "engine/canvas/Rects.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/core/text/StringExtensions.h"
#include "game/features/analytics/api/CurrencyAnalytics.h"
#include "game/features/home/widgets/CurrencyBarController.h"
#include "game/features/inventory/api/Equipment.h"
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/features/inventory/api/InventoryLoadData.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/inventory/widgets/CueItemController.h"
#include "game/features/rewards/api/CaseLoadData.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/features/rewards/widgets/MultiRewardClaimer.h"
#include "game/features/store/api/OfferLoadData.h"
#include "game/features/store/screens/StoreItemController.h"
#include "game/features/store/screens/StoreSections.h"
#include "game/features/store/widgets/Checkout.h"
#include "game/features/store/widgets/FeaturedOffers.h"
#include "game/features/store/widgets/StoreUIUtil.h"
#include "game/online/models/BagTypeUtil.h"
#include "game/online/models/Inventory.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/widgets/WebImage.h"

// ---- the confirmation ----

// Empty for an item that has no words.
static std::string wordsFor(StoreItemDefn& item) {
    // A bag is named by its type alone, with no count or item text.
    if (item.storeItemType == "cuePack")
        return localized("common.mystery-bag",
                         {{"bagType", BagTypeUtil::getBagTypeDisplayName(StoreUIUtil::bagTypeOf(item))}});
    // A number is shown only for a pack of currency that has quantity data. Other items use the
    // text under their own id, if there is one.
    const bool isCounted = StoreUIUtil::currencyOfPack(item) && StoreUIUtil::hasQuantityMetadata(item);
    const std::string what = isCounted ? localizedNumber(StoreUIUtil::calculateDisplayQuantity(item))
                                       : StoreUIUtil::textIfAny("store." + item.storeItemId);
    // Stops before the type's name is added, so an item without words doesn't come out as a bare
    // type name.
    if (what.empty()) return what;
    // The type's text follows the count or item text. A premiumPack reads the key
    // store.premiumPack-v2, while other types use their name unchanged.
    const std::string name =
        localized("store." + item.storeItemType + (item.storeItemType == "premiumPack" ? "-v2" : ""));
    return what + ' ' + insideSentence(name);
}

void ConfirmPurchaseModalController::describe(TypeDescription<ConfirmPurchaseModalController>& type) {
    using C = ConfirmPurchaseModalController;
    type.name("ConfirmPurchaseModalController")
        .base<UIScreen>()
        .field("hud", &C::hud, required)
        .field("bodyField", &C::bodyField, required)
        .field("priceLabel", &C::priceLabel, required)
        .field("itemImage", &C::itemImage, required)
        .field("caseInfoButton", &C::caseInfoButton, required)
        .operation("onBuy", &C::onBuy)
        .operation("onCaseInfo", &C::onCaseInfo);
}

void ConfirmPurchaseModalController::afterLoad() {
    UIScreen::afterLoad();
    const std::string words = wordsFor(item());
    // Hides the whole body for an item without words, as the sentence below would have a gap in
    // it.
    bodyField->object().setActive(!words.empty());
    bodyField->setText(localized("store.confirmation.purchase", {{"item", words}}));
    caseInfoButton->setActive(item().storeItemType == "cuePack");
    itemImage->setResourceImageDefaultOnFail(StoreUIUtil::imagePathOf(item())).done();
    priceLabel->setText(StoreUIUtil::getStoreItemButtonText(item(), true));
    // The event needs some name, so the item's id stands in where there are no words.
    GameAnalyticsUtils::sendAnalyticsPurchaseConfirmAsk(words.empty() ? item().storeItemId : words,
                                                        item().storeItemType, item().costs);
}

void ConfirmPurchaseModalController::onBuy() {
    if (loadState() != LoadState::DONE_LOADING) return;
    // Comes before the purchase, so that the bar doesn't show the new balance ahead of the
    // animation in playAnimationAndDismiss.
    hud->disableUIUpdates();
    // The modal isn't dismissed here; it stays up while the action runs.
    loadData<LoadData>().doPurchaseAction();
}

void ConfirmPurchaseModalController::onCaseInfo() {
    openModal(TemplatePaths::MysteryBagInfoModal,
              MysteryBagInfoLoadData{StoreUIUtil::bagTypeOf(item()), StoreUIUtil::tourOf(item()), true});
}

// Only for a pack of currency, since the result of currencyOfPack is used without a test.
Task<> ConfirmPurchaseModalController::playAnimationAndDismiss() {
    const InputLock lock = lockInput("CONFIRM_PURCHASE_ANIM_LOCK", LockVisual::none);
    // Waits for the animation to end, whether it succeeds or fails, so a failed one doesn't keep
    // the modal open.
    co_await allSettled(std::vector{hud->animateCurrencyUI(
        &rectOf(*itemImage), StoreUIUtil::calculateDisplayQuantity(item()), *StoreUIUtil::currencyOfPack(item()))});
    // The modal may have been closed during the animation.
    if (isAlive()) dismiss();
}

// ---- a day's cue ----

void BuyCueModalController::describe(TypeDescription<BuyCueModalController>& type) {
    using C = BuyCueModalController;
    type.name("BuyCueModalController")
        .base<UIScreen>()
        .field("cueItem", &C::cueItem, required)
        .field("cardCount", &C::cardCount, required)
        .field("buyLabel", &C::buyLabel, required)
        .field("cardLimit", &C::cardLimit, required)
        .field("buyButton", &C::buyButton, required)
        .field("onPurchased", &C::onPurchased)
        .operation("onBuy", &C::onBuy)
        .operation("onCompare", &C::onCompare);
}

void BuyCueModalController::afterLoad() {
    UIScreen::afterLoad();
    // The load data must carry a daily cue item: a cast of another type gives null, and the next
    // line reads the offer.
    offer = std::dynamic_pointer_cast<DailyCueStoreItemDefn>(loadData<LoadData>().storeItemDefn);
    const auto cue = inventoryService().getCueProgressionItem(offer->cueId, 0);
    cueItem->setProgressionItem(cue, false);
    GameAnalyticsUtils::sendAnalyticsPurchaseConfirmAsk(cue->getName(), offer->storeItemType, offer->costs);
    refreshUI();
    // New cards change the cue's picture as well as the offer, so both are redrawn; a store update
    // below touches only the offer.
    subscribe<InventoryCuesUpdatedEvent>([this](const auto&) { refreshUI(); });
    subscribe<StoreUserItemsUpdatedEvent>([this](const auto&) { showOffer(); });
}

void BuyCueModalController::refreshUI() {
    cueItem->refreshUI(true);
    showOffer();
}

// Looks the offer up again by its cue on each call, as the store's list may have been replaced. If
// the cue is gone, the old offer stays for the texts, but none are left to buy.
void BuyCueModalController::showOffer() {
    bool isInStore = false;
    for (const auto& item : storeService().getItemsByStoreType("dailyCue")) {
        const auto daily = std::dynamic_pointer_cast<DailyCueStoreItemDefn>(item);
        if (!daily || daily->cueId != offer->cueId) continue;
        offer = daily;
        isInStore = true;
    }
    const int left = isInStore ? StoreUIUtil::purchasesLeft(*offer) : 0;
    const auto owned = ownedCue(offer->cueId);
    cardCount->setText(StoreUIUtil::cardCountText(*offer));
    // The button is also shut during a purchase, which is why buy calls this after each change of
    // busy.
    buyButton->setInteractable(left > 0 && !busy);
    // Two cases end here, told apart by the upper text: the cue is still sold but its limit is
    // reached, or it has left the store.
    if (left <= 0) {
        cardLimit->setText(localized(isInStore ? "store.maxCues" : "store.transaction-cancelled-not-avail-body"));
        buyLabel->setText(localized("store.label.limitReached"));
        return;
    }
    // A cue that the player lacks or has still locked is offered as an unlock; otherwise the text
    // gives the number left to buy.
    cardLimit->setText(!owned || owned->isLocked()
                           ? localized("inventory.card-unlock")
                           : localized("inventory.card-limit", {{"limit", std::to_string(left)}}));
    buyLabel->setText(localized("store.buy-card", {{"price", StoreUIUtil::getStoreItemButtonText(*offer, true)}}));
}

// A player who is short leaves this modal for the store, and is shown his cards when he has got them after all.
Task<> BuyCueModalController::buy() {
    // Lets one purchase run at a time; further presses end here.
    if (std::exchange(busy, true)) co_return;
    // Holds on to the item that was pressed, because a store event during the waits can make
    // showOffer replace the member.
    const auto item = offer;
    // Taken before the first wait and kept as a local, so it can be asked afterwards even if the
    // modal is gone.
    const CancellationToken visit = whileLoaded().lifeToken();
    showOffer();
    // Asked before canPayFor, so that the modal is already closing when the player is sent for
    // more currency. The purchase itself goes on.
    if (!FlowManager::getCurrencyInNeed(item->costs).empty()) dismiss();
    std::optional<std::vector<RewardedItem>> rewards;
    if (co_await canPayFor(item)) rewards = co_await checkOut(item);
    // Nothing of the modal may be touched past a cancelled visit. The rewards are then shown by a
    // claimer, as onPurchased has no one left to show it.
    if (visit.isCancelled()) {
        if (rewards) co_await MultiRewardClaimer(*rewards).run();
        co_return;
    }
    // Must come before showOffer, which would otherwise leave the button shut.
    busy = false;
    showOffer();
    if (rewards) onPurchased.raise();
}

void BuyCueModalController::onCompare() {
    // The info modal may call back after this one has closed, so the callback holds a Ref and
    // tests it.
    const auto onEquipConfirmed = [modal = Ref(this)] {
        if (modal) modal->refreshUI();
    };
    openModal(TemplatePaths::CueInfoModal, CueInfoLoadData{cueItem->progressionItem(), onEquipConfirmed});
}

// ---- featured offers ----

void FeaturedOfferModalController::describe(TypeDescription<FeaturedOfferModalController>& type) {
    type.name("FeaturedOfferModalController")
        .base<UIScreen>()
        .field("specialOfferContainer", &FeaturedOfferModalController::specialOfferContainer, required)
        .field("onNoOffersEvent", &FeaturedOfferModalController::onNoOffersEvent);
}

void FeaturedOfferModalController::afterLoad() {
    UIScreen::afterLoad();
    const auto& data = loadData<FeaturedOfferLoadData>();
    StoreItems items;
    for (const std::string& id : data.storeItemIds) {
        // Keeps the order of the ids and drops the offers that aren't to be shown now.
        if (auto item = storeService().getItemDefn(id); shouldShowStoreItemDefn(item.get())) items.push_back(item);
    }
    specialOfferContainer->showItems(items);
    // Has to follow showItems, which sets up the cards for these items.
    for (const Ref<StoreItemController>& card : specialOfferContainer->getItemControllers())
        card->addButtonHandlers({}, [this](std::shared_ptr<StoreItemDefn> item) { doPurchase(item).forget(); });
    // Also raised when there were ids but none of their items passed the test above.
    if (items.empty()) onNoOffersEvent.raise();
    postEnterMenu("FEATURED_OFFERS", data.featuredOfferId);
}

Task<> FeaturedOfferModalController::doPurchase(std::shared_ptr<StoreItemDefn> item) {
    // A copy, because it is read after several waits, when the modal and its load data may be
    // gone.
    const FeaturedOfferLoadData data = loadData<FeaturedOfferLoadData>();
    // Posted before the player's means are checked, so it counts taps and not purchases.
    StoreUIUtil::postFeaturedOfferEvent(data.featuredOfferId, item->rewardIds, specialOfferContainer->currentPage(),
                                        "tap-purchase");
    // Asked after the wait for canPayFor, during which another tap may have started the same
    // purchase.
    if (!co_await canPayFor(item) || storeService().isBeingPurchased(item->storeItemId)) co_return;
    InputLock lock(PURCHASE_LOCK);
    const auto rewards = co_await checkOut(item, "featured-offer", "featured-offer");
    // Released before the rewards are shown, so that the player can tap through them.
    lock.release();
    if (!rewards) co_return;
    co_await MultiRewardClaimer(*item, *rewards, data.featuredOfferId).run();
    const bool hasBall = cueBallQuantity(data.cueBallToEquip) > 0;  // he may have bought something else
    // Equips only from a modal that is still open, and only a ball that is owned and not yet
    // selected. It waits until the rewards were shown, when a ball just bought can be counted.
    if (isAlive() && hasBall && data.cueBallToEquip != equippedBag().selectedCueBallId)
        co_await equipCueBall(data.cueBallToEquip, "featured-offer");
}
