/*
 * Reports the course of a real-money purchase to analytics: its steps, its confirmation, its
 * success and its fulfilment. Steps and their errors carry the provider's name in front of the
 * message. A success is reported once for each order id, which is remembered in the client
 * settings. The functions that use the analytics service directly send nothing while it isn't
 * registered, though a step error still reaches the log.
 */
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

using GameAnalyticsUtils::Name, GameAnalyticsUtils::Key;

constexpr const char *fulfillStep = Name::STORE_FULFILL, *productType = "Consumable";

// May be null, so callers check it before use.
AnalyticsServiceApi* analytics() { return ServiceLocator::safeGetService<AnalyticsServiceApi>(); }

// The parentheses build a std::string first, so the sum also works if providerName is a plain C
// string.
std::string signedByProvider(const std::string& message) { return PurchaseServiceApi::providerName + (": " + message); }

// The price comes from the item's definition, not from the platform's product. It is 0 for an
// unknown item or one without a real-money cost, which priceBandOf then treats like any low price.
float usdPriceOf(const std::string& storeItemId) {
    const auto item = service<StoreServiceApi>().getItemDefn(storeItemId);
    const CurrencyPrice* const cost =
        item ? firstWhere(item->costs, &CurrencyPrice::currency, CurrencyType::RealMoney) : nullptr;
    return cost ? cost->price : 0;
}

// The limits are tried from low to high, and each is exclusive. With thresholds of 4 and 9, a
// price of 2.99 falls in A, 4 and 4.99 in B, and 9 or more in C. The numbers here are only handed
// over as the usual limits; getEventThreshold returns the ones that count.
const char* priceBandOf(float usdPrice) {
    for (const auto& [band, usualLimit] : {std::pair{Name::PURCHASE_IAP_USD_A, 4}, {Name::PURCHASE_IAP_USD_B, 9}})
        if (usdPrice < static_cast<float>(GameAnalyticsUtils::getEventThreshold(band, usualLimit))) return band;
    return Name::PURCHASE_IAP_USD_C;
}

}  // namespace

void logStep(const std::string& step, std::optional<int> stage, const std::string& message) {
    if (analytics()) analytics()->sendPurchaseFlowInfo(step, signedByProvider(message), stage);
}

void logStepError(const std::string& step, std::optional<int> stage, const std::string& message) {
    // The optional piece closes the bracket of the step and opens its own. Step x, stage 2 and
    // message m give "Step=(x) Stage=(2) Message=(m)"; without a stage it is "Step=(x)
    // Message=(m)".
    logError("Purchase: Step=(" + step + (stage ? ") Stage=(" + std::to_string(*stage) : "") + ") Message=(" + message +
             ')');
    if (analytics()) analytics()->sendPurchaseFlowError(step, signedByProvider(message), stage);
}

void sendPurchaseSucceeded(const std::string& storeItemId, const PurchaseDetails& purchase,
                           const StoreProduct& product) {
    // Leaving before the order is noted matters: a later call for the same order can still report
    // it once the service and the user are there.
    if (!analytics() || !currentUser()) return;
    auto& reported = editableClientSettings().analytics.purchaseServiceTransactionsSucceeded;
    if (reported.contains(purchase.OrderId)) return;
    // Noted and saved before anything is sent, so that an order that comes through here again
    // isn't counted twice.
    reported.set(purchase.OrderId, TimeUtil::now());
    saveClientSettings();

    const float usdPrice = usdPriceOf(storeItemId);
    const std::string price = toText(product.price);
    // Several values go out under two keys, such as the SKU, the product type and the price, so a
    // change to one has to be made to its twin. PRICE is in the product's own currency, USD_PRICE
    // comes from the item's definition.
    const AnalyticsParameters parameters{{Key::WHAT, purchase.Sku},
                                         {Key::TYPE, productType},
                                         {Key::PRICE, price},
                                         {Key::CURRENCY, product.currencyCode},
                                         {Key::USD_PRICE, toCulturalInvariantDouble(usdPrice)},
                                         {Key::TRANSACTION_ID, purchase.OrderId},
                                         {Key::STORE_BUNDLE_ID, product.id},
                                         {"desc", product.description},
                                         {"sku", purchase.Sku},
                                         {"title", product.title()},
                                         {"itemType", productType},
                                         {"localPriceLabel", product.priceText()},
                                         {"localPriceValue", price}};
    // The first purchase is recognised by an empty list in the user's record. This has to run
    // before the purchase is listed there, or the event is not sent.
    if (currentUser()->store->realMoneyPurchases.empty()) postAnalytics(Name::FIRST_PURCHASE, parameters);
    // The spend event gets the local price, while the band below is chosen by the price in
    // dollars.
    analytics()->postSpendEventWithDefaultUser(static_cast<float>(product.price), parameters);
    postAnalytics(Name::PURCHASE_IAP_ITEM, parameters);
    postAnalytics(priceBandOf(usdPrice), parameters);
}

void sendPurchaseConfirm(int errorCode, const std::string& errorMessage, const std::string& action,
                         const std::string& storeItemId, const StoreProduct& product) {
    // Without an item there is nothing to confirm. sendPurchaseConfirmFail has no such check, so a
    // failure is reported even if its item is unknown.
    if (storeItemId.empty()) return;
    postAnalytics(Name::PURCHASE_CONFIRM, {{Key::ACTION, action},
                                           {Key::ITEM_ID, storeItemId},
                                           {Key::ITEM_TYPE, productType},
                                           {Key::PRICE, toText(product.price)},
                                           {Key::MESSAGE, errorMessage},
                                           {Key::ERROR_CODE, errorCode}});
}

void sendPurchaseConfirmFail(int errorCode, const std::string& errorMessage, const std::string& action,
                             const std::string& storeItemId) {
    postAnalytics(Name::PURCHASE_CONFIRM_FAIL, {{Key::ACTION, action},
                                                {Key::MESSAGE, errorMessage},
                                                {Key::ERROR_CODE, errorCode},
                                                {Key::ITEM_ID, storeItemId}});
}

// Two prices are sent side by side: the one passed in by the caller, marked as RealMoney, and what
// was paid in the local currency.
void sendFulfilled(const StoreItemDefn& item, float price, const LocalPrice& paid) {
    if (!analytics()) return;
    analytics()->sendPurchaseFlowEvent(fulfillStep, {{Key::ITEM_ID, item.id},
                                                     {Key::FIRST_PARTY_ID, item.firstPartyId},
                                                     {Key::PRICE, toCulturalInvariantString(price)},
                                                     {Key::CURRENCY, "RealMoney"},
                                                     {Key::LOCAL_CURRENCY, paid.currencyCode},
                                                     {Key::LOCAL_PRICE, paid.localPrice},
                                                     {Key::LOCAL_PRICEVALUE, paid.localPriceValue}});
    GameAnalyticsUtils::sendUniqueTimeBasedAnalyticsEventIfNecessary(Name::PURCHASE_FLOW_D1);
}

void sendFulfillmentFailed(const std::exception_ptr& failure) {
    // Sent under the same step name as the success, but without a stage. Unlike logStepError, this
    // writes nothing to the log.
    if (analytics()) analytics()->sendPurchaseFlowError(fulfillStep, "Exception " + describeFailure(failure));
}

}  // namespace PurchaseAnalytics
