// Purchases for real money in the platform's store. A screen buys through `StoreServiceApi`, and asks here for prices.
#pragma once
#include <optional>
#include <string>

#include "engine/async/Promise.h"

// One purchase as the platform's store reported it.
struct PurchaseDetails {
    std::string ItemType, OrderId, Sku, Json, Receipt;
};

// Paid, and not yet confirmed to the platform's store.
struct UnclaimedPurchase {
    std::string firstPartyId;
    PurchaseDetails purchaseDetails;
};

// What the user's record says that a product was bought for.
struct PurchaseContextInfo {
    std::string storeItemId;
    float defaultUSDPrice = 0;
    bool hasStoreItem = false;  // false once the item has left the store
};

// What the player pays in his own currency, for the server's books.
struct LocalPrice {
    std::optional<std::string> currencyCode, localPrice, localPriceValue;
};

struct UnclaimedPurchaseInfo : LocalPrice {
    std::string unclaimedId;  // the store item to fulfil, else the product
    bool alreadyClaimed = false;
    std::optional<PurchaseContextInfo> purchaseContextInfo;
};

class PurchaseServiceApi {
public:
    virtual ~PurchaseServiceApi() = default;

    static constexpr const char* providerName = "PlatformPurchaseServiceProvider";  // in logs

    virtual std::string getStoreName() const = 0;

    // ---- prices ----

    virtual std::string getItemCurrency(const std::string& firstPartyId) const = 0;
    virtual std::string getCulturalItemPriceLabel(const std::string& firstPartyId, float defaultUSDPrice) const = 0;
    virtual std::string getItemLocalPriceValue(const std::string& firstPartyId, float defaultUSDPrice) const = 0;
    LocalPrice getLocalPrice(const std::string& firstPartyId, float defaultUSDPrice) const {
        return {getItemCurrency(firstPartyId), getCulturalItemPriceLabel(firstPartyId, defaultUSDPrice),
                getItemLocalPriceValue(firstPartyId, defaultUSDPrice)};
    }

    // ---- one purchase at a time ----

    virtual bool canAllowRealMoneyPurchase() const = 0;
    // Asks the platform's store again if it couldn't be reached; resolves when it has answered.
    virtual Promise<> queryInventory() = 0;
    // Resolves with the receipt, or rejects with a `PurchaseException`.
    virtual Promise<std::string> realMoneyPurchase(const std::string& storeItem) = 0;
    virtual bool inPurchaseFlow() const = 0;
    virtual void consumeLastPurchase() = 0;  // once the server has fulfilled it
    virtual void clearLastPurchase() = 0;    // it hasn't: the purchase comes back as an unclaimed one

    // ---- purchases that were paid and never fulfilled ----

    virtual int getUnclaimedPurchaseCount() const = 0;
    // He has paid for it, and hasn't got it yet.
    virtual bool isOnItsWay(const std::string& firstPartyId) const = 0;
    virtual std::optional<UnclaimedPurchase> popUnclaimedPurchase() = 0;  // each once
    // Says how to fulfil it; one that the server has fulfilled already is claimed here.
    virtual UnclaimedPurchaseInfo preProcessUnclaimedPurchase(const UnclaimedPurchase& unclaimed) = 0;
    virtual void claimPurchase(const UnclaimedPurchase& unclaimed) = 0;
    virtual void logUnclaimedFlow(bool alreadyConsumed, const std::string& message) = 0;

    // For developers: each spoils the next purchase, and is then reset.
    bool debugFailToCallServer = false, debugFailToConsume = false, debugPurchaseCancelled = false;
};
