/*
 * Takes a purchase from the question whether the player can pay to the rewards he gets. A screen
 * first awaits canAfford or canPayFor, then checkOut, which starts the purchase, waits for it and
 * reports it. Failures end as a popup and a false or empty result, so callers needn't catch them;
 * a cancel while currency is being deducted is the exception and travels on.
 */
#include "game/features/store/widgets/Checkout.h"

#include "game/core/startup/ServiceLocator.h"
#include "game/features/analytics/api/CurrencyAnalytics.h"
#include "game/features/store/api/StoreExceptions.h"
#include "game/features/store/widgets/PurchaseErrors.h"

StoreServiceApi& storeService() { return service<StoreServiceApi>(); }

Task<bool> canAfford(CurrencyPrice price, FlowManager::PaymentOptions options) {
    try {
        co_await FlowManager::instance()->attemptDeductCurrency({price}, std::move(options));
        co_return true;
    } catch (const CancelledException&) {
        throw;  // the game reloads
    } catch (const Exception&) {
        co_return false;
    }
}

Task<bool> canPayFor(std::shared_ptr<StoreItemDefn> item, FlowManager::PaymentOptions options) {
    if (item->isRealMoneyItem()) {
        auto& purchases = service<PurchaseServiceApi>();
        // Tested first: while an earlier purchase of the same product is still on its way, he is
        // told that it is pending and can't start a second one.
        if (purchases.isOnItsWay(item->firstPartyId)) {
            using enum PurchaseException::ErrorCode;
            showPurchaseError(std::make_exception_ptr(PurchaseException(PURCHASE_DELAYED)));
            co_return false;
        }
        if (purchases.canAllowRealMoneyPurchase()) co_return true;
        purchases.queryInventory().done();  // for when he tries again
        showPurchaseError();
        co_return false;
    }
    // Only the first cost counts here, as in purchase(), so the check and the charge agree. at()
    // throws for an item without costs.
    co_return co_await canAfford(item->costs.at(0), std::move(options));
}

StoreServiceApi::Purchase purchase(std::shared_ptr<StoreItemDefn> item) {
    // A copy, taken before the item is moved into the call; a reference into its costs could
    // outlive the item.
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

// A receipt that was used before stands in the way of every further purchase of the item.
static Task<> reportIfBlocked(std::shared_ptr<StoreItemDefn> item, StoreServiceApi::Purchase failed) try {
    // Awaits the same purchase a second time. It has already failed, so this throws its failure
    // again, and the type can be read here; rewardsOf has turned it into a popup and an empty
    // result.
    co_await failed;
} catch (const Exception& failure) {
    const auto* const refusal = dynamic_cast<const StoreException*>(&failure);
    auto* const analytics = ServiceLocator::safeGetService<AnalyticsServiceApi>();
    if (analytics && refusal && refusal->errorCode == StoreException::ErrorCode::ALREADY_VALIDATED)
        analytics->sendPurchaseFlowError("Blocking Cant Complete Purchase Error. firstPartyId=" + item->firstPartyId +
                                             " storeItemId=" + item->storeItemId,
                                         "Exception " + failure.message());
}

Task<std::optional<std::vector<RewardedItem>>> checkOut(std::shared_ptr<StoreItemDefn> item, std::string source,
                                                        std::string location) {
    const auto attempt = purchase(item);
    const auto rewards = co_await rewardsOf(attempt);
    if (!rewards) co_await reportIfBlocked(item, attempt);
    if (rewards)
        GameAnalyticsUtils::sendAnalyticsPurchaseInfo({item->costs.at(0)}, *rewards, source,
                                                      GameAnalyticsUtils::getLocationName(location));
    co_return rewards;
}

Task<bool> securePayment(CurrencyPrice price, std::shared_ptr<StoreItemDefn> token) {
    if (price.currency != CurrencyType::RealMoney) co_return co_await canAfford(price);
    // Without a token there is nothing to buy, so the general popup shows. With one, canPayFor
    // shows its own popup before it returns false.
    if (!token) showPurchaseError();
    if (!token || !co_await canPayFor(token)) co_return false;
    // Success is having a list at all: a purchase that brings no rewards still pays the price.
    co_return (co_await rewardsOf(purchase(token))).has_value();
}
