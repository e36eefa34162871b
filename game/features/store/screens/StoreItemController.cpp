/*
 * Draws one store card and passes its presses on to whoever set the handlers. setItemDefn brings
 * the item's sale data up to date, writes the price, and then fills whichever content the template
 * has, found by testing which reference is set. Marks for what is new or equipped are drawn apart
 * from that, because inventory and badge events change them without a new item. The card buys
 * nothing itself: onBuyPress hands the item to the buy action, and startCurrencyAnimation is
 * called later by the one who ran the purchase.
 */
#include "game/features/store/screens/StoreItemController.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Rects.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/home/widgets/CurrencyBarController.h"
#include "game/features/inventory/api/Equipment.h"
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/features/inventory/widgets/CueBallItemController.h"
#include "game/features/inventory/widgets/CueItemController.h"
#include "game/features/rewards/widgets/AwardAnimations.h"
#include "game/features/store/screens/SpecialOfferStoreItemController.h"
#include "game/features/store/widgets/StoreBadgeController.h"
#include "game/features/store/widgets/StoreUIUtil.h"
#include "game/online/models/BagTypeUtil.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/RecordHelpers.h"
#include "game/ui/kit/WidgetParts.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/widgets/PoolUIUtil.h"
#include "game/ui/widgets/WebImage.h"

namespace {

// What a sale has replaced, before the new value.
std::string struckOut(const std::string& text) { return localized("store.struck-out", {{"value", text}}) + ' '; }

// A discount goes before an additional reward when an item has both. The flags are tested first
// because saleItem is read only under them; without either the text is empty, which callers take
// to mean no sale.
std::string saleText(const StoreItemDefn& item) {
    if (item.hasDiscountedCost)
        return localized("store.store-discount2", {{"amount", std::to_string(item.saleItem->percentOff)}});
    if (!item.hasAdditionalReward) return "";
    return localized("store.store-additional", {{"amount", std::to_string(item.saleItem->percentMore)}});
}

std::string quantityText(StoreItemDefn& item) {
    // An item without a quantity is named by its id: "abc.1" looks up "store.abc.1".
    if (!StoreUIUtil::hasQuantityMetadata(item)) return StoreUIUtil::textIfAny("store." + item.storeItemId);
    const std::string usual = localizedNumber(item.metadata.items.front().quantity);
    if (!item.hasAdditionalReward) return usual;
    // A pack of 100 that now gives 150 shows 100 struck out, followed by 150.
    return struckOut(usual) + localizedNumber(StoreUIUtil::calculateDisplayQuantity(item));
}

}  // namespace

// ---- a case ----

void StoreChestController::describe(TypeDescription<StoreChestController>& type) {
    using C = StoreChestController;
    type.name("StoreChestController")
        .base<Component>()
        .field("nameText", &C::nameText, required)
        .field("bottomLabel", &C::bottomLabel, required)
        .field("chestImage", &C::chestImage, required)
        .field("background", &C::background, required)
        .field("colorsByType", &C::colorsByType, required);
}

void StoreChestController::setItemDefn(const StoreItemDefn& item) {
    const BagType bagType = StoreUIUtil::bagTypeOf(item);
    nameText->setText(BagTypeUtil::getBagTypeDisplayName(bagType));
    // A type without a colour takes that of bronze, so colorsByType must have an entry for bronze.
    background->setRarity(colorsByType.at(colorsByType.contains(bagType) ? bagType : BagType::bronze));
    chestImage->setResourceImageDefaultOnFail(PoolUIUtil::getImagePathForCase(bagType)).done();
    bottomLabel->setText(localized("common.tour", {{"val", std::to_string(StoreUIUtil::tourOf(item))}}));
}

// ---- a pack ----

void StoreCurrencyController::describe(TypeDescription<StoreCurrencyController>& type) {
    using C = StoreCurrencyController;
    type.name("StoreCurrencyController")
        .base<Component>()
        .field("nameText", &C::nameText, required)
        .field("stickerLabel", &C::stickerLabel, required)
        .field("itemImage", &C::itemImage, required)
        .field("looks", &C::looks, required);
}

void StoreCurrencyController::setItemDefn(StoreItemDefn& item) {
    nameText->setText(quantityText(item));
    itemImage->setResourceImageDefaultOnFail(StoreUIUtil::imagePathOf(item)).done();
    showSticker(item);
}

// A sale's tag takes its place.
void StoreCurrencyController::showSticker(const StoreItemDefn& item) {
    // Indexed by the value of getColorOfSticker, so the order here must match that enum, and a new
    // colour there needs an entry here.
    constexpr const char* lookOfColor[] = {"yellow", "blue", "orange"};
    const bool isShown = !isBlank(item.metadata.stickerLabel) && saleText(item).empty();
    // Set in both cases, since a reused card may still have the look of an earlier pack.
    looks->setLook(isShown ? lookOfColor[static_cast<int>(item.metadata.getColorOfSticker())] : "");
    if (isShown) stickerLabel->setText(localized("store." + item.metadata.stickerLabel));
}

// The place from which startCurrencyAnimation lets the currency fly.
RectTransform* StoreCurrencyController::getRectTransform() const { return &rectOf(*itemImage); }

// ---- the card ----

void StoreItemController::describe(TypeDescription<StoreItemController>& type) {
    using C = StoreItemController;
    // The five contents are not required, since a template has one of them. Code that uses one
    // tests it first or, like startCurrencyAnimation, must be called only on a card that has it.
    type.name("StoreItemController")
        .base<Component>()
        .field("cueItem", &C::cueItem)
        .field("cueBallItem", &C::cueBallItem)
        .field("chestItem", &C::chestItem)
        .field("currencyItem", &C::currencyItem)
        .field("specialOfferItem", &C::specialOfferItem)
        .field("buyButton", &C::buyButton, required)
        .field("priceLabel", &C::priceLabel, required)
        .field("cardCountLabel", &C::cardCountLabel)
        .field("saleLabel", &C::saleLabel)
        .operation("onInfoPress", &C::onInfoPress)
        .operation("onBuyPress", &C::onBuyPress);
}

void StoreItemController::onWake() {
    buyButton->onClick.add(*this, [this] { onBuyPress(); });
    // One handler serves three events. They can come before the first item, so the method tests
    // shown.
    const auto refresh = [this](const auto&) { showWhatIsNewOrInUse(); };
    BadgeController::onMarkSeen().add(*this, refresh);
    EventBus& bus = EventBusRef::instance()->eventBus();
    bus.subscribe<InventoryEquippedCueChanged>(*this, refresh);
    bus.subscribe<InventoryEquippedCueBallChanged>(*this, refresh);
}

void StoreItemController::setItemDefn(std::shared_ptr<StoreItemDefn> item) {
    shown = std::move(item);
    // Must come before the lines below: price, sale tag and quantity all read what this sets on
    // the item.
    shown->applySaleData(TimeUtil::now());
    // Must come before showDailyCue, which writes over the price and disables the button once the
    // day's limit is reached.
    showPrice();
    if (cueItem) showDailyCue();
    if (cueBallItem) showCueBall();
    if (chestItem) chestItem->setItemDefn(*shown);
    if (currencyItem) currencyItem->setItemDefn(*shown);
    // This content gets the shared pointer because it keeps the offer for its timer; the case and
    // the pack only read the item during the call.
    if (specialOfferItem) specialOfferItem->setItemDefn(shown);
    showWhatIsNewOrInUse();
}

void StoreItemController::showPrice() {
    const std::string price = StoreUIUtil::getStoreItemButtonText(*shown, true);
    const std::string usualPrice = StoreUIUtil::getStoreItemButtonText(*shown, false);
    // Two equal texts mean that the price is not reduced. If they differ, the old cost goes in
    // front: 500 struck out, then 400. preSaleCosts is read only in that case.
    priceLabel->setText(
        price == usualPrice ? price : struckOut(localizedNumber(std::llround(shown->preSaleCosts[0].price))) + price);
    // A reused card may have been disabled by showDailyCue for an earlier cue.
    buyButton->setInteractable(true);
    if (!saleLabel) return;
    const std::string sale = saleText(*shown);
    saleLabel->setText(sale);
    // The tag is the label's parent; hiding the label alone would leave an empty tag.
    saleLabel->object().parent()->setActive(!sale.empty());
}

void StoreItemController::showDailyCue() {
    // A cast to a reference throws on another type, so a template with a cueItem must be given
    // daily cues only.
    const auto& cue = dynamic_cast<const DailyCueStoreItemDefn&>(*shown);
    // The badge here tells whether the store item has been seen, which showWhatIsNewOrInUse sets
    // by forceSetNewBadge.
    cueItem->disableNewCueBadgeLogic = true;
    cueItem->setProgressionItem(inventoryService().getCueProgressionItem(cue.cueId, 0), false);
    cueItem->refreshUI(true);
    cardCountLabel->setText(StoreUIUtil::cardCountText(cue));
    if (StoreUIUtil::purchasesLeft(cue) > 0) return;
    buyButton->setInteractable(false);
    priceLabel->setText(localized("store.label.limitReached"));
}

void StoreItemController::showCueBall() {
    // Throws for a pack without items. showWhatIsNewOrInUse reads the same entry unchecked and
    // relies on this having run first.
    const std::string& id = shown->metadata.items.at(0).cueBallId;
    cueBallItem->setProgressionItem(inventoryService().getCueBallProgressionItem(id), cueBallQuantity(id));
}

void StoreItemController::showWhatIsNewOrInUse() {
    if (!shown) return;
    if (cueBallItem) cueBallItem->setSelected(equippedBag().selectedCueBallId == shown->metadata.items[0].cueBallId);
    if (!cueItem) return;
    cueItem->setSelected(equippedBag().selectedCueId == dynamic_cast<const DailyCueStoreItemDefn&>(*shown).cueId);
    cueItem->forceSetNewBadge(StoreBadgeController::isUnseen(shown->id));
}

void StoreItemController::addButtonHandlers(Action onInfo, Action onBuy) {
    infoAction = std::move(onInfo);
    buyAction = std::move(onBuy);
}

// Without a handler a press does nothing.
void StoreItemController::onInfoPress() {
    if (infoAction) infoAction(shown);
}

void StoreItemController::onBuyPress() {
    if (buyAction) buyAction(shown);
}

Promise<> StoreItemController::startCurrencyAnimation(const std::vector<RewardedItem>& rewardedItems,
                                                      CurrencyBarController& currencyBar) {
    // Only premium currency is counted: rewards of 100 and 20 fly as 120, and other rewards add
    // nothing.
    int cash = 0;
    for (const RewardedItem& item : rewardedItems) cash += item.premium;
    // Needs a card with currencyItem; the store screen calls this for items of type premiumPack.
    return PoolUIUtil::playCurrencyAwardAnimation(
        CurrencyType::Premium, cash, currencyItem->getRectTransform(), 0,
        [bar = Ref(&currencyBar)](RectTransform* origin, int quantity, CurrencyType currency) {
            // The bar may be gone before the flight starts. A resolved promise then lets the
            // animation end instead of waiting.
            return bar ? bar->animateCurrencyUI(origin, quantity, currency) : Promise<>::resolved();
        });
}
