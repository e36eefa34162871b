#include "game/features/store/widgets/Checkout.h"

#include "game/core/startup/ServiceLocator.h"
#include "game/features/store/widgets/PurchaseErrors.h"

StoreServiceApi& storeService() { return *ServiceLocator::instance()->getService<StoreServiceApi>(); }

Task<bool> canPayFor(std::shared_ptr<StoreItemDefn> item, FlowManager::PaymentOptions options) {
    if (item->isRealMoneyItem()) {
        const bool isOpen = ServiceLocator::instance()->getService<PurchaseServiceApi>()->canAllowRealMoneyPurchase();
        if (!isOpen) showPurchaseError();
        co_return isOpen;
    }
    try {
        co_await FlowManager::instance()->attemptDeductCurrency({item->costs.at(0)}, std::move(options));
        co_return true;
    } catch (const CancelledException&) {
        throw;  // the game reloads
    } catch (const Exception&) {
        co_return false;
    }
}

StoreServiceApi::Purchase purchase(std::shared_ptr<StoreItemDefn> item) {
    const CurrencyPrice cost = item->costs.at(0);
    return storeService().purchaseItem(std::move(item), cost.currency, cost.price);
}

Task<std::optional<std::vector<RewardedItem>>> rewardsOf(StoreServiceApi::Purchase purchase) {
    try {
        co_return (co_await purchase).rewardedItems;
    } catch (const Exception&) {
        showPurchaseError(std::current_exception());
        co_return std::nullopt;
    }
}
