// What the purchase layer needs to know of the game: which items are sold for money, and what an order was for.
#pragma once
#include <optional>
#include <string>

#include "engine/base/OrderedMap.h"
#include "game/features/store/api/PurchaseServiceApi.h"

class GamePurchaseServiceSetupData {
public:
    using Products = OrderedMap<std::string, std::string>;  // first-party ids by store item id

    // Under which the platform's store sells it.
    static std::string storeProductId(const std::string& firstPartyId);

    // Null until the catalogue and the store's items are there; from then on it stays as it is.
    const Products* realMoneyStoreItems();
    // Also of an offer that came later. Empty for what isn't sold for money.
    std::string getFirstPartyId(const std::string& storeItemId);
    // Both prefer what the user's record says that he set out to buy.
    std::optional<PurchaseContextInfo> getPurchaseContextInfo(const std::string& firstPartyId) const;
    std::string getStoreItemIdFromPurchaseId(const std::string& firstPartyId);
    bool isOrderProcessed(const std::string& orderId) const;  // the server has fulfilled it

private:
    std::optional<Products> products;
};
