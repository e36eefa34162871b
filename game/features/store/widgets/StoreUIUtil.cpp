/*
 * Works out the texts, pictures and amounts that store screens show for an item. Most of it reads
 * the item's type and the first entry of its metadata. Prices in real money come from the purchase
 * service, and what is left of a daily cue from the player's inventory and his purchases so far.
 */
#include "game/features/store/widgets/StoreUIUtil.h"

#include "engine/data/NumberText.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/features/rewards/api/WantedItems.h"
#include "game/features/store/api/PurchaseServiceApi.h"
#include "game/online/Current.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/Store.h"
#include "game/online/models/User.h"
#include "game/ui/widgets/PoolUIUtil.h"

namespace StoreUIUtil {

std::string getCurrencyPriceButtonText(const CurrencyPrice& currencyPrice, bool isDisabled) {
    return formatText(R"({0} <sprite name="{1}{2}">)", currencyPrice.price,
                      getSpriteByCurrencyType(currencyPrice.currency), isDisabled ? "_disabled" : "");
}

std::string getCurrencyText(const CurrencyPrice& cost, const StoreItemDefn* storeItem) {
    const auto* const purchases = ServiceLocator::safeGetService<PurchaseServiceApi>();
    // Without an item or a purchase service there is no platform label to ask for, so the plain
    // text is used. The leading :: matters: without it this call would find the function itself,
    // whose second argument has a default, and never end.
    if (cost.currency != CurrencyType::RealMoney || !storeItem || !purchases) return ::getCurrencyText(cost);
    // Takes the place of the price while a purchase of this product is still under way.
    if (purchases->isOnItsWay(storeItem->firstPartyId)) return localized("store.on-its-way");
    return ::getCurrencyText(cost,
                             purchases->getCulturalItemPriceLabel(storeItem->firstPartyId, storeItem->firstPrice()));
}

std::string getStoreItemButtonText(const StoreItemDefn& storeItem, bool discountedPrice) {
    if (storeItem.storeItemType == "cueBallPack") return localized("common.buy");
    std::string text;
    // Several costs are joined with nothing between them, and an item without costs gives an empty
    // text.
    for (const CurrencyPrice& cost : discountedPrice ? storeItem.costs : storeItem.preSaleCosts)
        text += getCurrencyText(cost, &storeItem);
    return text;
}

// Adds up all entries of one type, so two of 100 and 50 give 150. Unlike calculateDisplayQuantity,
// it leaves sales out.
int getNonSaleItemQuantity(const StoreItemDefn& storeItem, StoreItemDefn::MetaData::ItemInfo::ItemType itemType) {
    int sum = 0;
    for (const auto& item : storeItem.metadata.items)
        if (item.itemType == itemType) sum += item.quantity;
    return sum;
}

bool hasQuantityMetadata(const StoreItemDefn& storeItem) {
    return !storeItem.metadata.items.empty() && storeItem.metadata.items.front().quantity > 0;
}

int calculateDisplayQuantity(StoreItemDefn& storeItem) {
    const int quantity = storeItem.metadata.items.empty() ? 0 : storeItem.metadata.items.front().quantity;
    // Changes the item, which is why it isn't const here, and must run before hasAdditionalReward
    // and saleItem are read.
    storeItem.applySaleData(TimeUtil::now());
    // A quantity of 1000 with 25 percent more gives 1250. The cast drops fractions: 15 with 10
    // percent more is 16.5 and shows as 16.
    return storeItem.hasAdditionalReward ? static_cast<int>((storeItem.saleItem->percentMore / 100.0 + 1) * quantity)
                                         : quantity;
}

std::optional<CurrencyType> currencyOfPack(const StoreItemDefn& storeItem) {
    if (storeItem.storeItemType == "virtualPack") return CurrencyType::Virtual;
    if (storeItem.storeItemType == "premiumPack") return CurrencyType::Premium;
    if (storeItem.storeItemType == "ticketPack") return CurrencyType::Tickets;
    return std::nullopt;
}

BagType bagTypeOf(const StoreItemDefn& storeItem) {
    // at() throws when the item has no metadata entries, here and in tourOf, so call both only for
    // items that have one. A missing bag type counts as bronze.
    return storeItem.metadata.items.at(0).bagType.value_or(BagType::bronze);
}

int tourOf(const StoreItemDefn& storeItem) {
    // Depends on the player as well as the item, through the highest tour he has unlocked.
    return storeItem.metadata.items.at(0).getTour(service<H2HServiceApi>().getHighestUserTourUnlock());
}

std::string imagePathOf(const StoreItemDefn& storeItem) {
    if (storeItem.storeItemType == "cuePack") return PoolUIUtil::getImagePathForCase(bagTypeOf(storeItem));
    return "Images/store/" + storeItem.storeItemId;
}

std::string textIfAny(const std::string& key) {
    return LocManager::instance()->hasTranslation(key) ? localized(key) : "";
}

std::string cardCountText(const DailyCueStoreItemDefn& cue) {
    // A missing or zero quantity counts as one card.
    const int count = hasQuantityMetadata(cue) ? cue.metadata.items.front().quantity : 1;
    return localized(count == 1 ? "store.cards-one" : "store.cards", {{"count", std::to_string(count)}});
}

int purchasesLeft(const DailyCueStoreItemDefn& cue) {
    // Comes before the limit: when he wants no more cards of this cue, none is left to buy even if
    // the limit would allow it.
    if (wantedCards(*currentGameData(), *currentUser()->inventory, cue.cueId) == 0) return 0;
    // Purchases are counted by card type, not by cue. With a limit of 5 and 2 bought, 3 are left;
    // no entry means none bought.
    const int* const bought = currentUser()->store->dailyCuesPurchased.find(cue.cardType);
    return cue.purchaseLimit - (bought ? *bought : 0);
}

void postFeaturedOfferEvent(const std::string& featuredOfferId, const std::vector<std::string>& items, int displayOrder,
                            const char* action) {
    std::string list;
    // Every id is followed by a bar, the last one too: a and b give a|b|.
    for (const std::string& item : items) list += item + '|';
    // An empty list is sent as n/a only for the open action; other actions send it empty.
    postAnalytics(
        AnalyticsName::FEATURED_OFFERS,
        {{AnalyticsKey::FEATURED_OFFER_ID, featuredOfferId},
         {AnalyticsKey::ITEMS, list.empty() && std::string_view(action) == AnalyticsWord::OPEN ? "n/a" : list},
         {AnalyticsKey::DISPLAY_ORDER, displayOrder},
         {AnalyticsKey::ACTION, action}});
}

}  // namespace StoreUIUtil
