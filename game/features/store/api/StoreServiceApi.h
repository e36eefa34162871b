// The items that the server offers the player, and the one road by which anything is bought. A purchase shows nothing
// itself: its failure goes to `showPurchaseError`.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/async/Promise.h"
#include "game/core/events/EventHubChannel.h"
#include "game/features/store/api/PurchaseServiceApi.h"
#include "game/features/store/api/StoreCommands.h"
#include "game/features/store/api/WebStorePurchaseGrant.h"

struct User;

using StoreItems = std::vector<std::shared_ptr<StoreItemDefn>>;

struct StoreUserItemsUpdatedEvent : EventHubEvent {
    StoreItems storeItems;  // empty until the server has pushed them
};

struct StoreUserDataUpdatedEvent : EventHubEvent {
    std::shared_ptr<User> user;
};

// Only while there is something to claim.
struct WebStoreUserGrantsUpdatedEvent : EventHubEvent {
    std::vector<std::shared_ptr<WebStorePurchaseGrant>> grants;
};

class StoreServiceApi {
public:
    using Purchase = Promise<PurchaseItemResult>;
    virtual ~StoreServiceApi() = default;

    virtual const StoreItems& getStoreItems() const = 0;
    virtual std::shared_ptr<StoreItemDefn> getItemDefn(const std::string& storeItemId) const = 0;  // or null
    virtual StoreItems getItemsByStoreType(const std::string& storeItemType) const = 0;
    bool sellsCash() const { return !getItemsByStoreType("premiumPack").empty(); }  // else it is only won

    // `price` is what the player was shown. A second call for an item that is being bought shares the first one's end.
    virtual Purchase purchaseItem(std::shared_ptr<StoreItemDefn> storeItemDefn, CurrencyType currency, float price) = 0;
    // Refused unless it is the offer's next item.
    virtual Purchase purchaseEndlessOfferItem(std::shared_ptr<StoreItemDefn> storeItemDefn,
                                              const std::string& endlessOfferId) = 0;
    virtual bool isBeingPurchased(const std::string& storeItemId) const = 0;

    // Hands the server a receipt that was paid elsewhere or earlier.
    virtual Purchase fulfillRealMoneyItem(const std::string& storeItemId, const std::string& receipt,
                                          const std::string& storeName, bool noErrorOnAlreadyValidated,
                                          const LocalPrice& paid) = 0;
    virtual std::string getStoreName() const = 0;
};
