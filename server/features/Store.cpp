// Purchases. The price is the shelf's, and an order for money is fulfilled once, also when its offer has ended
// meanwhile.
#include "server/features/Store.h"

#include "engine/data/Utf.h"
#include "engine/types/EnumName.h"
#include "game/features/store/api/StoreCommands.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/Store.h"
#include "server/core/Routes.h"
#include "server/features/Features.h"
#include "server/features/Rewards.h"
#include "server/features/StoreShelf.h"

namespace server {

namespace {

using Texts = OrderedMap<std::string, std::string>;
using Fulfilment = FulfillRealMoneyPurchasedItemParams;

constexpr std::size_t longestId = 64;

// One for each of its reward ids, in their order.
std::vector<RewardedItem> handOver(Transaction& tx, User& user, const StoreItemDefn& item) {
    notePurchase(tx, user, item);
    std::vector<RewardedItem> won;
    for (const std::string& id : item.rewardIds)
        won.push_back(pay(tx, user, need(tx.catalogue().global().rewards, id)));
    if (item.rewardInstance) won.push_back(payCueCards(tx, user, item.rewardInstance->cueCardPacks));
    tx.raise(ItemPurchased{user, item.storeItemId});
    return won;
}

// ---- for a currency of the game ----

// An item that has just left his store isn't noted; the purchase that follows is refused.
Empty notePurchaseContext(Transaction& tx, const PrePurchaseItemParams& asked) {
    User& user = tx.user();
    const Shelf shelf = shelfOf(tx, user);
    if (!firstWhere(shelf, &StoreItemDefn::storeItemId, asked.storeItemId)) return {};
    user.store->purchaseContext.set(asked.storeItemId, asked.purchaseContext);
    return {};
}

// Empty when nothing speaks against it.
std::string objectionTo(Transaction& tx, const PurchaseItemParams& asked, const StoreItemDefn* item) {
    const User& user = tx.user();
    if (!item || item->isRealMoneyItem() || !mayBuy(tx, user, *item)) return "INVALID_ITEM";
    const CurrencyPrice cost = item->costs.front();
    if (asked.price != cost.price || !equalWithoutCase(asked.currency, enumName(cost.currency))) return "PRICE_CHANGED";
    return canAfford(user, cost.currency, static_cast<std::int64_t>(cost.price)) ? "" : "NOT_ENOUGH_CURRENCY";
}

PurchaseItemResult purchaseItem(Transaction& tx, const PurchaseItemParams& asked) {
    User& user = tx.user();
    const Shelf shelf = shelfOf(tx, user);
    const auto item = firstWhere(shelf, &StoreItemDefn::id, asked.itemId);
    PurchaseItemResult result;
    result.newPrice = item ? item->firstPrice() : 0;
    result.errorCode = objectionTo(tx, asked, item.get());
    if (result.errorCode.empty()) {
        charge(user, item->costs.front().currency, static_cast<std::int64_t>(item->firstPrice()));
        result.rewardedItems = handOver(tx, user, *item);
    }
    result.storeItems = shelfOf(tx, user);
    return result;
}

// ---- for money ----

std::string memberOf(const std::string& json, const std::string& name) {
    const Texts members = tryFromJson<Texts>(json).value_or(Texts());
    return need(members.find(name), "INVALID_RECEIPT");
}

// The device's store takes no money and signs nothing: its receipt only has to be for this product.
std::string orderIn(const Fulfilment& asked, const StoreItemDefn& item) {
    const std::string orderId = memberOf(asked.receipt, "orderId"), order = memberOf(asked.receipt, "receipt");
    require(asked.storeName == "unknown" && memberOf(asked.receipt, "sku") == item.firstPartyId &&
                memberOf(order, "store") == "local" && memberOf(order, "orderId") == orderId &&
                equalWithoutCase(memberOf(order, "productId"), "corvanepool." + item.firstPartyId) &&
                !orderId.empty() && orderId.size() <= longestId,
            "INVALID_RECEIPT");
    return orderId;
}

// The receipt of the web store names a grant that its page has left for him. False when that is gone.
bool takeWebStoreGrant(Store& store, const Fulfilment& asked) {
    const auto isMeant = [&](const std::shared_ptr<WebStorePurchaseGrant>& grant) {
        return grant->purchaseItem.transactionId == asked.receipt &&
               grant->purchaseItem.storeItemId == asked.storeItemId;
    };
    const bool isTaken = std::erase_if(store.webStorePurchaseGrants, isMeant) > 0;
    require(isTaken || store.receiptIds.contains(asked.receipt), "INVALID_RECEIPT");
    return isTaken;
}

FulfillRealMoneyPurchasedItemResult fulfil(Transaction& tx, const Fulfilment& asked) {
    require(tx.settings().sellsForMoney, "PURCHASES_DISABLED");
    User& user = tx.user();
    Store& store = *user.store;
    const auto item = productOf(tx, user, asked.storeItemId);
    require(item != nullptr, "INVALID_ITEM");

    const bool isFromWeb = asked.storeName == "webstore";
    const std::string orderId = isFromWeb ? asked.receipt : orderIn(asked, *item);
    if (!(isFromWeb ? takeWebStoreGrant(store, asked) : redeemOrder(tx, orderId))) {
        require(asked.catchAndReturnNullOnAlreadyValidated, "ALREADY_VALIDATED");
        return {};
    }
    store.receiptIds.insert(orderId);
    store.realMoneyPurchases.push_back({item->storeItemId, tx.now()});
    store.totalSpentInUSD += item->firstPrice();
    return {handOver(tx, user, *item), std::nullopt};
}

}  // namespace

void keepPaidEntry(const ItemPurchased& event, std::string_view prefix, std::vector<float>& paidEntries) {
    if (event.storeItemId.starts_with(prefix))
        paidEntries.push_back(fromJson<float>(event.storeItemId.substr(prefix.size())));
}

void addStore(Routes& routes) {
    routes.command<PrePurchaseItemCommand>(notePurchaseContext, {.longestParams = 1024});
    routes.command<PurchaseItemCommand>(purchaseItem);
    routes.command<FulfillRealMoneyPurchasedItemCommand>(fulfil, {.longestParams = 4096});
}

}  // namespace server
