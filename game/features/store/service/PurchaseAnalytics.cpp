#include "game/features/store/service/PurchaseAnalytics.h"

#include "engine/base/Log.h"
#include "engine/data/NumberText.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/NumberExtensions.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/analytics/api/GameAnalyticsUtils.h"
#include "game/features/store/api/StoreServiceApi.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/Store.h"
#include "game/online/models/User.h"

namespace PurchaseAnalytics {
namespace {

constexpr const char *fulfillStep = "store-fulfill", *productType = "Consumable";

AnalyticsServiceApi* analytics() { return ServiceLocator::safeGetService<AnalyticsServiceApi>(); }

std::string signedByProvider(const std::string& message) { return PurchaseServiceApi::providerName + (": " + message); }

float usdPriceOf(const std::string& storeItemId) {
    const auto item = service<StoreServiceApi>().getItemDefn(storeItemId);
    const CurrencyPrice* const cost =
        item ? firstWhere(item->costs, &CurrencyPrice::currency, CurrencyType::RealMoney) : nullptr;
    return cost ? cost->price : 0;
}

const char* priceBandOf(float usdPrice) {
    for (const auto& [band, usualLimit] : {std::pair{"purchase-iap-usd-a", 4}, {"purchase-iap-usd-b", 9}})
        if (usdPrice < static_cast<float>(GameAnalyticsUtils::getEventThreshold(band, usualLimit))) return band;
    return "purchase-iap-usd-c";
}

}  // namespace

void logStep(const std::string& step, std::optional<int> stage, const std::string& message) {
    if (analytics()) analytics()->sendPurchaseFlowInfo(step, signedByProvider(message), stage);
}

void logStepError(const std::string& step, std::optional<int> stage, const std::string& message) {
    logError("Purchase: Step=(" + step + (stage ? ") Stage=(" + std::to_string(*stage) : "") + ") Message=(" + message +
             ')');
    if (analytics()) analytics()->sendPurchaseFlowError(step, signedByProvider(message), stage);
}

void sendPurchaseSucceeded(const std::string& storeItemId, const PurchaseDetails& purchase,
                           const StoreProduct& product) {
    if (!analytics() || !currentUser()) return;
    auto& reported = editableClientSettings().analytics.purchaseServiceTransactionsSucceeded;
    if (reported.contains(purchase.OrderId)) return;
    reported.set(purchase.OrderId, TimeUtil::now());
    saveClientSettings();

    const float usdPrice = usdPriceOf(storeItemId);
    const std::string price = toText(product.price);
    const AnalyticsParameters parameters{{"WHAT", purchase.Sku},
                                         {"TYPE", productType},
                                         {"PRICE", price},
                                         {"CURRENCY", product.currencyCode},
                                         {"USD_PRICE", toCulturalInvariantDouble(usdPrice)},
                                         {"TRANSACTION_ID", purchase.OrderId},
                                         {"STORE_BUNDLE_ID", product.id},
                                         {"desc", product.description},
                                         {"sku", purchase.Sku},
                                         {"title", product.title()},
                                         {"itemType", productType},
                                         {"localPriceLabel", product.priceText()},
                                         {"localPriceValue", price}};
    if (currentUser()->store->realMoneyPurchases.empty()) postAnalytics("first-purchase", parameters);
    analytics()->postSpendEventWithDefaultUser(static_cast<float>(product.price), parameters);
    postAnalytics("purchase-iap-item", parameters);
    postAnalytics(priceBandOf(usdPrice), parameters);
}

void sendPurchaseConfirm(int errorCode, const std::string& errorMessage, const std::string& action,
                         const std::string& storeItemId, const StoreProduct& product) {
    if (storeItemId.empty()) return;
    postAnalytics("purchase-confirm", {{"ACTION", action},
                                       {"ITEM_ID", storeItemId},
                                       {"ITEM_TYPE", productType},
                                       {"PRICE", toText(product.price)},
                                       {"MESSAGE", errorMessage},
                                       {"ERROR_CODE", errorCode}});
}

void sendPurchaseConfirmFail(int errorCode, const std::string& errorMessage, const std::string& action,
                             const std::string& storeItemId) {
    postAnalytics("purchase-confirm-fail",
                  {{"ACTION", action}, {"MESSAGE", errorMessage}, {"ERROR_CODE", errorCode}, {"ITEM_ID", storeItemId}});
}

void sendFulfilled(const StoreItemDefn& item, float price, const LocalPrice& paid) {
    if (!analytics()) return;
    analytics()->sendPurchaseFlowEvent(fulfillStep, {{"ITEM_ID", item.id},
                                                     {"FIRST_PARTY_ID", item.firstPartyId},
                                                     {"PRICE", toCulturalInvariantString(price)},
                                                     {"CURRENCY", "RealMoney"},
                                                     {"LOCAL_CURRENCY", paid.currencyCode},
                                                     {"LOCAL_PRICE", paid.localPrice},
                                                     {"LOCAL_PRICEVALUE", paid.localPriceValue}});
    GameAnalyticsUtils::sendUniqueTimeBasedAnalyticsEventIfNecessary("purchase-flow-d1");
}

void sendFulfillmentFailed(const std::exception_ptr& failure) {
    if (analytics()) analytics()->sendPurchaseFlowError(fulfillStep, "Exception " + describeFailure(failure));
}

}  // namespace PurchaseAnalytics
