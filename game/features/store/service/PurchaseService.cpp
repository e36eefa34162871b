/*
 * Takes a real-money purchase from the request to a confirmed order, and tracks orders that were
 * paid but not fulfilled. The inventory has to be loaded first, since orders are matched to items
 * through it. realMoneyPurchase then leaves a promise, which the store's event resolves with a
 * receipt or rejects. After the server's fulfilment the caller ends the purchase with
 * consumeLastPurchase, which confirms the order, or with clearLastPurchase, which leaves it
 * unclaimed. Orders that arrive with no promise waiting go through popUnclaimedPurchase,
 * preProcessUnclaimedPurchase and claimPurchase instead.
 */
#include "game/features/store/service/PurchaseService.h"

#include "engine/base/Log.h"
#include "engine/data/NumberText.h"
#include "engine/device/Device.h"
#include "engine/types/Json.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/tasks/AutoPromiseTimer.h"
#include "game/features/store/service/EngineServicesInitializerManager.h"
#include "game/features/store/service/PurchaseAnalytics.h"

namespace {

using Code = PurchaseException::ErrorCode;
using PurchaseAnalytics::logStep;
using PurchaseAnalytics::logStepError;

// Stage for log entries that belong to none of the numbered purchase steps.
constexpr std::optional<int> noStage;
constexpr const char* productType = "Consumable";

// Sku holds the first-party id and not the store's product id, so consumePurchase has to translate
// it back. The Json built here, with the receipt inside, is what the promise of realMoneyPurchase
// resolves with.
PurchaseDetails toPurchaseDetails(const StoreOrder& order, const std::string& firstPartyId) {
    const OrderedMap<std::string, std::string> json{
        {"itemType", productType}, {"orderId", order.orderId}, {"sku", firstPartyId}, {"receipt", order.receipt()}};
    return {productType, order.orderId, firstPartyId, toJson(json), order.receipt()};
}

std::exception_ptr failureOf(Code code, std::exception_ptr inner = {}) {
    return std::make_exception_ptr(PurchaseException(code, std::move(inner)));
}

}  // namespace

// Listens to the store before the services start, so no event of the start-up is missed. An order
// that arrives before the inventory is only warned about by processPurchase; takeInventory picks
// it up later from the pending orders.
PurchaseService::PurchaseService(const std::string& environment) {
    AppStore& appStore = device().appStore;
    appStore.onPurchased.add(*this, [this](const StoreOrder& order) { processPurchase(order); });
    appStore.onPurchaseFailed.add(*this, [this](const FailedPurchase& failure) { onPurchaseFailed(failure); });
    EngineServicesInitializerManager::instance()
        ->initEngineServices(environment)
        .then(*this,
              [this](bool hasWorked) {
                  // A failed start is logged and the chain goes on to the inventory query all the
                  // same.
                  if (!hasWorked)
                      logStep("InitializationFailure", noStage,
                              "Purchases will not work: the online services failed to start");
                  // queryInventory does nothing without the list of real-money items, so it has to
                  // wait until both the user and that list are there.
                  return AutoPromiseTimer::instance()->WaitUntil(
                      *this, [this](const TimeData&) { return currentUser() && setupData.realMoneyStoreItems(); });
              })
        .done(*this, [this] { queryInventory().done(); });
}

// The order itself is safe with the device, and comes again.
void PurchaseService::destroy() {
    // A caller still waiting for a receipt gets a CancelledException instead of a promise that
    // stays open.
    rejectCurrentPurchase(std::make_exception_ptr(CancelledException()));
    FeatureService::destroy();
}

std::string PurchaseService::getStoreName() const { return "unknown"; }  // a desktop has neither of the phones' stores

// ---- what is for sale ----

Promise<> PurchaseService::queryInventory() {
    // Due as long as the inventory is empty, so a query that failed or found nothing can be
    // repeated by calling again. Once products are there, callers get the last query back.
    const bool isDue = !canAllowRealMoneyPurchase() && setupData.realMoneyStoreItems();
    // Callers that come while a query is running share it, so the store is not initialized twice
    // at once.
    if (isDue && !inventoryQuery.isPending()) inventoryQuery = buildInventory();
    return inventoryQuery;
}

// Needs the list of real-money items, which queryInventory checks before it calls. A failure of
// the store is logged here and not rethrown, so callers should ask canAllowRealMoneyPurchase
// whether there is anything to buy.
Promise<> PurchaseService::buildInventory() {
    // A set, because store items may share a product: three items on two products ask the store
    // for two ids.
    OrderedSet<std::string> productIds;
    for (const auto& [storeItemId, firstPartyId] : *setupData.realMoneyStoreItems())
        productIds.insert(setupData.storeProductId(firstPartyId));
    // With no ids the store isn't asked at all. The inventory stays empty, so the next
    // queryInventory tries again.
    if (productIds.empty()) {
        logStepError("GlobalGameData", noStage,
                     "Will not be able to make real money purchases. No global game data, store will not initialize.");
        return Promise<>::resolved();
    }
    CrashManager::leaveBreadcrumb(
        formatText("{0}: has {1} real money store item ids from server", providerName, productIds.size()));
    // The number of ids is captured by value, as productIds is gone by the time the store answers.
    return device()
        .appStore.initialize({productIds.begin(), productIds.end()})
        .then(
            *this,
            [this, asked = productIds.size()](const std::vector<StoreProduct>& products) {
                logStep("Initialization", noStage, "OnInitializedEvent. succeeded");
                logStep("QuerySucceeded", noStage,
                        formatText("Looking for {0} items and found {1} purchasable items", asked, products.size()));
                takeInventory(products);
            },
            [](std::exception_ptr failure) {
                logStepError("InitializationFailure", noStage,
                             "OnInitializeFailed. User will not be able to make real money purchases! error=" +
                                 describeFailure(failure) + " reason=NONE GIVEN");
            });
}

void PurchaseService::takeInventory(const std::vector<StoreProduct>& products) {
    // The store answers by product id, but the rest of the class looks up by first-party id, so
    // each product is filed under the latter. An item the store didn't return gets no entry, and
    // realMoneyPurchase refuses it.
    for (const auto& [storeItemId, firstPartyId] : *setupData.realMoneyStoreItems())
        for (const StoreProduct& product : products)
            if (product.id == setupData.storeProductId(firstPartyId)) inventory.set(firstPartyId, product);
    // Has to follow the filling of the inventory, or processPurchase would know none of the
    // products. The loop runs over a copy because processPurchase may confirm an order, which can
    // change the device's list.
    for (const StoreOrder& order : std::vector(device().appStore.pendingOrders())) processPurchase(order);
}

// The pointer leads into inventory; it is null for an id the store didn't return.
const StoreProduct* PurchaseService::getInventoryProduct(const std::string& firstPartyId) const {
    return inventory.find(firstPartyId);
}

// Searches the inventory backwards, from product id to key. If two first-party ids had the same
// product id, the earlier entry would win.
std::string PurchaseService::firstPartyIdOf(const std::string& productId) const {
    for (const auto& [firstPartyId, product] : inventory)
        if (product.id == productId) return firstPartyId;
    return {};
}

std::string PurchaseService::getItemCurrency(const std::string& firstPartyId) const {
    const StoreProduct* const product = getInventoryProduct(firstPartyId);
    // Dollars match the default prices, which callers give in USD for items the store doesn't
    // know.
    return product ? product->currencyCode : "USD";
}

std::string PurchaseService::getCulturalItemPriceLabel(const std::string& firstPartyId, float defaultUSDPrice) const {
    const StoreProduct* const product = getInventoryProduct(firstPartyId);
    // Without a store product, a blank one with the default price goes through the same priceText,
    // so both cases share one formatter.
    StoreProduct inDollars;
    inDollars.price = defaultUSDPrice;
    return (product ? *product : inDollars).priceText();
}

std::string PurchaseService::getItemLocalPriceValue(const std::string& firstPartyId, float defaultUSDPrice) const {
    const StoreProduct* const product = getInventoryProduct(firstPartyId);
    return product ? formatNumber(product->price, "N2", Culture::invariant())
                   : formatNumber(defaultUSDPrice, "N2", Culture::device());
}

// ---- steps 1 and 2: paying ----

bool PurchaseService::canAllowRealMoneyPurchase() const { return !inventory.empty(); }

// True from the request until the store's answer. It turns false when the receipt is handed over,
// though currentPurchaseToConsume may still block the next purchase.
bool PurchaseService::inPurchaseFlow() const { return currentPurchasePromise.has_value(); }

// One purchase at a time. The checks run before any state changes, so a refused call leaves a
// running purchase as it was.
Promise<std::string> PurchaseService::realMoneyPurchase(const std::string& storeItem) {
    const std::string inFlight = "Step 1 - Trying to make a purchase when we already have one in flight - ";
    if (currentPurchasePromise) return refuse(Code::OUTSTANDING_REQUEST, inFlight + "currentPurchasePromise");
    // The last order is paid but its fulfilment isn't settled. A new purchase would overwrite it,
    // and consumeLastPurchase would then confirm the wrong order.
    if (currentPurchaseToConsume) return refuse(Code::OUTSTANDING_REQUEST, inFlight + "currentPurchaseToConsume");
    if (!canAllowRealMoneyPurchase())
        return refuse(Code::NOT_INITIALIZED,
                      "Step 1 - System not able to make purchases now. probably missing inventory");
    const std::string firstPartyId = setupData.getFirstPartyId(storeItem);
    const std::string ids = "storeItemId='" + storeItem + "' firstPartyId='" + firstPartyId + "'";
    if (firstPartyId.empty()) return refuse(Code::INVALID_PARAM, "Step 1 - Invalid real money item parameter " + ids);
    const StoreProduct* const product = getInventoryProduct(firstPartyId);
    if (!product) return refuse(Code::INVALID_PARAM, "Step 1 - Not configured in the platform store: " + ids);

    // Set before the store is called, because the handlers of its answer read it for logs and
    // analytics.
    currentStoreItem = storeItem;
    logStep("RealMoneyPurchase", 1, "Step 1 - Trying to buy " + ids + ' ');
    // The promise has to be in place before the store is called, or the order would count as
    // unexpected. The local copy is what the caller gets, since the member may already be emptied
    // if the store answers at once.
    const Promise<std::string> receipt = currentPurchasePromise.emplace();
    // The debug switch works for one purchase and resets itself.
    if (std::exchange(debugPurchaseCancelled, false)) {
        simulateCancel(ids, product->id);
    } else {
        device().appStore.purchase(*product);
    }
    return receipt;
}

// Logs and returns a rejected promise without touching currentPurchasePromise, so a purchase in
// flight goes on undisturbed.
Promise<std::string> PurchaseService::refuse(Code code, const std::string& message) const {
    logStepError("RealMoneyPurchase", 1, message);
    return Promise<std::string>::rejected(failureOf(code));
}

void PurchaseService::simulateCancel(const std::string& ids, const std::string& productId) {
    logStep("RealMoneyPurchase", 2, "Step 2 - Simulating Cancel for " + ids);
    logStep("RealMoneyPurchase", 2, "Step 2 - Waiting 1000 ms " + ids);
    // Ends in the handler for real failures, so a simulated cancel takes the same path as one by
    // the user. The product id is captured by value to outlast this call.
    after(Duration::fromSeconds(1), [this, productId] {
        logStep("RealMoneyPurchase", 2, "Step 2 - Calling OnPurchaseFailed" + firstPartyIdOf(productId));
        onPurchaseFailed({productId, PurchaseFailureReason::UserCancelled, "Debug User Cancelled"});
    });
}

// Runs for each order the store reports, and for each pending one when the inventory arrives. With
// a promise waiting the order answers that purchase; otherwise it goes to takeUnexpectedPurchase.
void PurchaseService::processPurchase(const StoreOrder& order) {
    const std::string firstPartyId = firstPartyIdOf(order.productId);
    // The order is neither recorded nor confirmed, so it stays with the device.
    if (firstPartyId.empty()) return logWarning("An order waits for a product that isn't sold: " + order.productId);
    const StoreProduct& product = inventory.at(firstPartyId);
    const PurchaseDetails purchase = toPurchaseDetails(order, firstPartyId);
    // Nobody is waiting, so the store item can only be derived from the first-party id; hence
    // "mostLikely" in the log.
    if (!currentPurchasePromise) currentStoreItem = setupData.getStoreItemIdFromPurchaseId(firstPartyId);
    const std::string ids = "firstPartyId=" + firstPartyId + " mostLikely storeItemId='" + currentStoreItem +
                            "' transactionId=" + order.orderId;
    logStep("PurchaseSucceeded", 2, "Step 2.a - purchaseSucceededEvent: " + ids);

    // The switch stands first so that it is reset whether or not a promise waits. When set, it
    // treats a good order as if its caller had been lost.
    if (std::exchange(debugFailToCallServer, false) || !currentPurchasePromise)
        return takeUnexpectedPurchase(purchase, product);
    PurchaseAnalytics::sendPurchaseSucceeded(currentStoreItem, purchase, product);
    logStep("PurchaseSucceeded", 2, "Step 2.b - Resolving valid purchase promise. " + ids);
    // The order is put on the unclaimed list right away. While currentPurchaseToConsume holds it,
    // isUnclaimed leaves it out; if fulfilment fails and that is cleared, it counts as unclaimed
    // without further work.
    potentialUnclaimedPurchases.push_back(currentPurchaseToConsume.emplace(purchase));
    // The member is emptied before the promise resolves, so code that runs on the receipt no
    // longer finds a purchase in flight. currentPurchaseToConsume must be set by then, as that
    // code ends with consumeLastPurchase.
    std::exchange(currentPurchasePromise, {})->resolve(purchase.Json);
    PurchaseAnalytics::sendPurchaseConfirm(0, "", "confirm", currentStoreItem, product);
    logStep("PurchaseSucceeded", 2, "Step 2.c - Resetting current purchase promise. " + ids);
}

void PurchaseService::takeUnexpectedPurchase(const PurchaseDetails& purchase, const StoreProduct& product) {
    // The server has already delivered this order and just the confirmation is missing, for
    // example after a restart between the two. It is confirmed without being listed, so it can't
    // be fulfilled again.
    if (setupData.isOrderProcessed(purchase.OrderId)) {
        logStepError(
            "PurchaseSucceeded", 2,
            "Step 2.b - All ready fulfilled order " + purchase.OrderId + ". going to consume/complete purchase");
        return consumePurchase(purchase);
    }
    logStepError("PurchaseSucceeded", 2, "Step 2.b - Potential unclaimed purchase (or missing purchase promise chain)");
    // Listed before the rejection, so whatever runs on the rejection already finds the order
    // counted.
    potentialUnclaimedPurchases.push_back(purchase);
    // Does something only when debugFailToCallServer led here; in the other case no promise is
    // waiting.
    rejectCurrentPurchase(failureOf(Code::MISSING_PURCHASE_CHAIN));
    PurchaseAnalytics::sendPurchaseConfirm(static_cast<int>(Code::MISSING_PURCHASE_CHAIN),
                                           "missing purchase chain most likely unclaimed purchase", "error",
                                           currentStoreItem, product);
    PurchaseAnalytics::sendPurchaseSucceeded(currentStoreItem, purchase, product);
}

void PurchaseService::onPurchaseFailed(const FailedPurchase& failure) {
    const std::string report = formatText("Step 2.a - purchaseFailedEvent: {0} errorCode = {1} msg = {2}",
                                          firstPartyIdOf(failure.productId), nameOf(failure.reason), failure.message);
    // Without a waiting purchase there is no caller to tell, so the failure is just logged.
    if (!currentPurchasePromise) return logStep("PurchaseFailed", 2, report);
    const bool isCancelled = failure.reason == PurchaseFailureReason::UserCancelled;
    // Analytics get the store's own reason number, while the caller gets a PurchaseException code.
    PurchaseAnalytics::sendPurchaseConfirmFail(static_cast<int>(failure.reason), failure.message,
                                               isCancelled ? "cancel" : "error", currentStoreItem);
    logStep(isCancelled ? "PurchaseCancelled" : "PurchaseFailed", 2, isCancelled ? "Transaction cancelled" : report);
    // The store's message travels as the inner exception. A cancel has its own code, so callers
    // can tell it from a real failure.
    rejectCurrentPurchase(failureOf(isCancelled ? Code::USER_CANCELLED : Code::PURCHASE_FAILED,
                                    std::make_exception_ptr(NonFatalException(failure.message))));
}

// Empties the member before rejecting, so a handler may start a new purchase at once and no
// promise is settled twice. Does nothing when none waits.
void PurchaseService::rejectCurrentPurchase(std::exception_ptr failure) {
    if (const auto waiting = std::exchange(currentPurchasePromise, {})) waiting->reject(std::move(failure));
}

// ---- steps 6 and 7: confirming ----

void PurchaseService::consumeLastPurchase() {
    // Released before the confirmation, so the next purchase isn't blocked even if that fails. In
    // that case the order counts as unclaimed again.
    const auto purchase = std::exchange(currentPurchaseToConsume, {});
    logStep("ConsumeLastPurchase", 6,
            std::string("Step 6. Fulfill succeeded. Consuming Last Purchase - ") +
                (purchase ? "didn't fail, consuming" : "but it is null"));
    if (purchase) consumePurchase(*purchase);
}

// For a fulfilment that failed. The order isn't confirmed and remains in
// potentialUnclaimedPurchases, so it becomes unclaimed, and realMoneyPurchase accepts a new
// request.
void PurchaseService::clearLastPurchase() { currentPurchaseToConsume.reset(); }

// Confirms the order with the device. Failures are logged and not passed on, so callers don't
// learn of them.
void PurchaseService::consumePurchase(const PurchaseDetails& purchase) {
    const std::string productId = setupData.storeProductId(purchase.Sku);
    try {
        // With the debug switch the confirmation is left out but the id is still recorded: this
        // run takes the order for consumed while the device still holds it.
        if (!std::exchange(debugFailToConsume, false)) device().appStore.confirm(purchase.OrderId);
        logStep("ConsumePurchase", 7,
                formatText("Step 7.a - consumePurchase Purchase: [TransactionID={0}] [OrderId={0}][firstPartyId={1}]",
                           purchase.OrderId, productId));
        // Recorded after the confirmation has returned. If it throws, the id stays out and
        // claimPurchase can try again.
        consumedTransactionIds.insert(purchase.OrderId);
    } catch (const Exception&) {
        logStepError("ConsumeFailure", 7,
                     "Step 7.a - consumePurchase failed for " + purchase.OrderId + ' ' + productId + '.');
    }
}

// ---- paid and never fulfilled ----

bool PurchaseService::isUnclaimed(const PurchaseDetails& purchase) const {
    // Leaves out orders already confirmed and the one now being fulfilled. With orders A, B and C
    // listed, A consumed and B in currentPurchaseToConsume, just C is unclaimed.
    return !consumedTransactionIds.contains(purchase.OrderId) &&
           !(currentPurchaseToConsume && currentPurchaseToConsume->OrderId == purchase.OrderId);
}

// Orders that popUnclaimedPurchase has handed out still count until they are consumed.
int PurchaseService::getUnclaimedPurchaseCount() const {
    return static_cast<int>(
        std::ranges::count_if(potentialUnclaimedPurchases, [this](const auto& each) { return isUnclaimed(each); }));
}

bool PurchaseService::isOnItsWay(const std::string& firstPartyId) const {
    return std::ranges::any_of(potentialUnclaimedPurchases, [&](const PurchaseDetails& each) {
        // Stricter than the count: an order the server has processed is delivered, even if its
        // confirmation is still missing.
        return each.Sku == firstPartyId && isUnclaimed(each) && !setupData.isOrderProcessed(each.OrderId);
    });
}

std::optional<UnclaimedPurchase> PurchaseService::popUnclaimedPurchase() {
    for (const PurchaseDetails& purchase : potentialUnclaimedPurchases) {
        // The order of the two tests matters: an order that is still being fulfilled isn't marked
        // as handed out, so it can be returned later. The insert fails for a known id, so each
        // order is handed out once per run, even if it is listed twice.
        if (!isUnclaimed(purchase) || !processedUnclaimedPurchases.insert(purchase.OrderId).second) continue;
        logStep("UnclaimedPurchaseFound", noStage,
                formatText("getUnclaimedPurchase() found unclaimed purchase for firstPartyId={0} transactionID={1} "
                           "inventory has {2} purchasable items and {3} unclaimed items",
                           purchase.Sku, purchase.OrderId, inventory.size(), getUnclaimedPurchaseCount()));
        return UnclaimedPurchase{purchase.Sku, purchase};
    }
    return std::nullopt;
}

// Decides how an unclaimed order goes on. One that is already fulfilled is confirmed right here,
// and the result says so; for the others the caller still has to call the server.
UnclaimedPurchaseInfo PurchaseService::preProcessUnclaimedPurchase(const UnclaimedPurchase& unclaimed) {
    const std::string &id = unclaimed.firstPartyId, &orderId = unclaimed.purchaseDetails.OrderId;
    const auto context = setupData.getPurchaseContextInfo(id);
    const bool isFulfilled = setupData.isOrderProcessed(orderId);  // the context may be that of a later purchase
    // The plain case: the store item is still known, so its id and the local price go back for a
    // normal fulfilment.
    if (context && context->hasStoreItem && !isFulfilled)
        return {getLocalPrice(id, context->defaultUSDPrice), context->storeItemId, false, context};

    const char* const expired =
        context && context->hasStoreItem ? "" : " but do not have a valid store item as it probably expired";
    const std::string found = context ? "Found unclaimed purchase firstPartyId=" + id +
                                            " storeItemId=" + context->storeItemId + " in purchase context" + expired
                                      : "Could not find unclaimed purchase firstPartyId=" + id + " in purchase context";
    if (isFulfilled) {
        logUnclaimedFlow(
            true, found + ", but order " + orderId + " was already fulfilled so just going to claim/consume purchase.");
        claimPurchase(unclaimed);
    } else {
        logUnclaimedFlow(
            false,
            found + (context ? ", but going to try and fulfill anyway."
                             : ", but going to pass firstPartyId to server. This will most likely not fulfill."));
    }
    // No price in these cases. Without a context the first-party id takes the place of the store
    // item id, which is all that can be passed to the server.
    return {{}, context ? context->storeItemId : id, isFulfilled, context};
}

void PurchaseService::claimPurchase(const UnclaimedPurchase& unclaimed) {
    const PurchaseDetails& purchase = unclaimed.purchaseDetails;
    // Keeps an order from being confirmed twice in one run. An earlier attempt that failed left no
    // id in the set, so it may be repeated.
    if (!consumedTransactionIds.contains(purchase.OrderId)) return consumePurchase(purchase);
    logError("unclaimedPurchase(): attempting to claim a purchase which has already been claimed. firstPartyId=" +
             purchase.Sku + " OrderId=" + purchase.OrderId);
}

// The flag selects the step's name; both kinds are logged as errors, even when the flow goes on.
void PurchaseService::logUnclaimedFlow(bool alreadyConsumed, const std::string& message) {
    logStepError(alreadyConsumed ? "UnclaimedAlreadyConsumed" : "UnclaimedError", noStage, message);
}
