// Buys in the device's store, and keeps each order until the server has fulfilled it. Its steps are numbered;
// step 3, the fulfilment, is the store service's.
#pragma once
#include <set>

#include "engine/device/AppStore.h"
#include "game/features/store/api/PurchaseServiceApi.h"
#include "game/features/store/api/StoreExceptions.h"
#include "game/features/store/service/GamePurchaseServiceSetupData.h"
#include "game/online/FeatureService.h"

// A purchase moves through two members: currentPurchasePromise while the store is asked, then
// currentPurchaseToConsume until the server's part has ended. A new purchase is refused while
// either is set.
class PurchaseService : public FeatureService, public PurchaseServiceApi {
public:
    explicit PurchaseService(const std::string& environment);
    void destroy() override;

    std::string getStoreName() const override;
    std::string getItemCurrency(const std::string& firstPartyId) const override;
    std::string getCulturalItemPriceLabel(const std::string& firstPartyId, float defaultUSDPrice) const override;
    std::string getItemLocalPriceValue(const std::string& firstPartyId, float defaultUSDPrice) const override;
    bool canAllowRealMoneyPurchase() const override;
    // A resolved promise doesn't prove that products were found; canAllowRealMoneyPurchase does.
    Promise<> queryInventory() override;
    // Resolves with the receipt as JSON. The caller must then end the purchase with
    // consumeLastPurchase or clearLastPurchase, or later requests fail with OUTSTANDING_REQUEST.
    Promise<std::string> realMoneyPurchase(const std::string& storeItem) override;
    bool inPurchaseFlow() const override;
    void consumeLastPurchase() override;
    void clearLastPurchase() override;
    int getUnclaimedPurchaseCount() const override;
    bool isOnItsWay(const std::string& firstPartyId) const override;
    std::optional<UnclaimedPurchase> popUnclaimedPurchase() override;
    // Not a mere query: it confirms the order itself when the server has already fulfilled it.
    UnclaimedPurchaseInfo preProcessUnclaimedPurchase(const UnclaimedPurchase& unclaimed) override;
    void claimPurchase(const UnclaimedPurchase& unclaimed) override;
    void logUnclaimedFlow(bool alreadyConsumed, const std::string& message) override;

private:
    Promise<> buildInventory();
    void takeInventory(const std::vector<StoreProduct>& products);
    const StoreProduct* getInventoryProduct(const std::string& firstPartyId) const;
    std::string firstPartyIdOf(const std::string& productId) const;  // empty for one that isn't for sale

    Promise<std::string> refuse(PurchaseException::ErrorCode code, const std::string& message) const;
    void simulateCancel(const std::string& ids, const std::string& productId);
    void processPurchase(const StoreOrder& order);
    void takeUnexpectedPurchase(const PurchaseDetails& purchase, const StoreProduct& product);
    void onPurchaseFailed(const FailedPurchase& failure);
    void rejectCurrentPurchase(std::exception_ptr failure);
    void consumePurchase(const PurchaseDetails& purchase);
    bool isUnclaimed(const PurchaseDetails& purchase) const;

    GamePurchaseServiceSetupData setupData;
    OrderedMap<std::string, StoreProduct> inventory;  // by first-party id; empty until the store has answered
    // Starts resolved, so the first query doesn't look as if one were already running.
    Promise<> inventoryQuery = Promise<>::resolved();
    std::string currentStoreItem;  // being bought, or last bought
    std::optional<Promise<std::string>> currentPurchasePromise;
    // Paid and handed to the caller, but not yet confirmed.
    std::optional<PurchaseDetails> currentPurchaseToConsume;
    // Entries aren't removed; isUnclaimed filters out those that are settled.
    std::vector<PurchaseDetails> potentialUnclaimedPurchases;  // all that were reported in this run
    // Order ids confirmed in this run, and order ids popUnclaimedPurchase has handed out. Neither
    // set is saved, so both start empty with a new service.
    std::set<std::string> consumedTransactionIds, processedUnclaimedPurchases;
};
