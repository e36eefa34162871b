// Keeps the player's store in step with the server, decides which offers show, and runs purchases.
#pragma once
#include "game/features/store/api/StoreServiceApi.h"
#include "game/online/FeatureService.h"

// Serves store items to the screens and starts purchases, handing each back as a Purchase that the
// caller awaits for its rewards or its failure. Its state is one list of items and one map of
// purchases under way. Both are private, so screens go through the StoreServiceApi methods: a
// checkout, for one, calls purchaseItem with the item's first cost.
class StoreService : public FeatureService, public StoreServiceApi {
public:
    StoreService();

    const StoreItems& getStoreItems() const override;
    // Callers take null to mean that the store doesn't know the id: chains of offers are filtered
    // by it, and a featured offer skips such an item.
    std::shared_ptr<StoreItemDefn> getItemDefn(const std::string& storeItemId) const override;
    StoreItems getItemsByStoreType(const std::string& storeItemType) const override;
    Purchase purchaseItem(std::shared_ptr<StoreItemDefn> storeItemDefn, CurrencyType currency, float price) override;
    Purchase purchaseEndlessOfferItem(std::shared_ptr<StoreItemDefn> storeItemDefn,
                                      const std::string& endlessOfferId) override;
    bool isBeingPurchased(const std::string& storeItemId) const override;
    Purchase fulfillRealMoneyItem(const std::string& storeItemId, const std::string& receipt,
                                  const std::string& storeName, bool noErrorOnAlreadyValidated,
                                  const LocalPrice& paid) override;
    std::string getStoreName() const override;

private:
    void processStoreItems();
    void replaceStoreItems(StoreItems items);
    void handleSidebandData(User& user, const SidebandData& sideband);

    Promise<> prePurchaseItem(StoreItemDefn& item);
    Purchase payWithCurrency(const StoreItemDefn& item, CurrencyType currency, float price);
    Purchase payWithMoney(std::shared_ptr<StoreItemDefn> item, float price);
    Purchase fulfillPlatformPurchase(std::shared_ptr<StoreItemDefn> item, float price, const std::string& receipt);

    StoreItems storeItems;
    OrderedMap<std::string, Purchase> pendingPurchaseOperations;  // by store item id
};
