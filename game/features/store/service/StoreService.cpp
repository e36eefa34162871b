/*
 * Keeps the list of store items in step with the server and runs purchases in game currency or
 * real money. Items arrive by push, by sideband data or with the answer to a purchase; they are
 * adjusted for sales and the user's offers and then published. A purchase first sends its context
 * and then pays. For real money the purchase service supplies a receipt, the server fulfils it,
 * and the outcome decides whether the order is confirmed or left unclaimed.
 */
#include "game/features/store/service/StoreService.h"

#include "engine/data/Culture.h"
#include "engine/data/NumberText.h"
#include "engine/types/EnumName.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/analytics/api/CurrencyAnalytics.h"
#include "game/features/store/api/StoreExceptions.h"
#include "game/features/store/api/StoreTopic.h"
#include "game/features/store/service/PurchaseAnalytics.h"
#include "game/online/CommandResults.h"
#include "game/online/accounts/FacebookServiceApi.h"
#include "game/online/debug/DebugServiceApi.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/SidebandData.h"
#include "game/online/models/Store.h"
#include "game/online/models/User.h"

namespace {

using Code = StoreException::ErrorCode;

std::exception_ptr failureSaying(const std::string& message) { return std::make_exception_ptr(Exception(message)); }

void logToServer(const std::string& text) {
    DebugServiceApi::logInfo(std::string("PURCHASEFLOW: ") + PurchaseServiceApi::providerName + ' ' + text);
}

// Codes not listed fall back to PURCHASES_NOT_AVAILABLE. The server's own code survives as the
// text of the inner exception.
StoreException refusedPurchase(const std::string& errorCode) {
    const Code code = errorCode == "INVALID_ITEM"        ? Code::INVALID_ITEM
                      : errorCode == "UNABLE_TO_FULFILL" ? Code::UNABLE_TO_FULFILL
                                                         : Code::PURCHASES_NOT_AVAILABLE;
    return StoreException(code, failureSaying(errorCode));
}

// An internal error while validating says nothing about the receipt, so it maps to pending and not
// to invalid. Any other unlisted code counts as invalid.
StoreException refusedReceipt(const ServiceException& refusal) {
    const Code code = refusal.errorCode == "INTERNAL_ERROR_VALIDATING_RECEIPT" ? Code::FULFILLMENT_PENDING
                      : refusal.errorCode == "ALREADY_VALIDATED"               ? Code::ALREADY_VALIDATED
                                                                               : Code::FULFILLMENT_INVALID;
    return StoreException(code, failureSaying(refusal.message));
}

// An item that is hidden by default shows inside the window of its active offer; no item shows while its offer rests.
void applyOfferState(StoreItemDefn& item, const Store::OfferState& offer, Instant now) {
    bool isInWindow = false;
    if (offer.storeStartTime && offer.durationInStore) {
        // The end itself is outside: with a start at 10:00 and a duration of two hours, the window
        // is open at 11:59 and closed at 12:00.
        const Instant end = *offer.storeStartTime + offer.durationInStore->toDuration();
        isInWindow = now < end;
        // The end of the offer becomes the item's expiration, unless it already has one.
        if (isInWindow && !item.expirationDT)
            item.expirationDT = OffsetDateTime{LocalDateTime::at(end), Duration::zero()};
    } else if (offer.storeStartTime) {
        // Without a duration the window opens after the start and lasts until the item's own
        // expiration, or without limit if it has none.
        isInWindow = now > *offer.storeStartTime && (!item.expirationDT || now < item.expirationDT->toInstant());
    }
    // Computed from origHidden, because hidden is overwritten on each run and would otherwise feed
    // on its own last result. An item not hidden by default needs just an active offer, whatever
    // the window says.
    item.metadata.hidden = !offer.isActive() || (item.metadata.origHidden && !isInWindow);
}

std::optional<WebStoreUserGrantsUpdatedEvent> grantsEventOf(User& user) {
    if (!user.store->hasWebStoreGrantsToClaim()) return std::nullopt;
    return WebStoreUserGrantsUpdatedEvent{{}, user.store->webStorePurchaseGrants};
}

// Empty when it may be bought now.
std::string objectionToEndlessOffer(const StoreItemDefn& item, const std::string& offerId) {
    // Costs are checked here because purchaseEndlessOfferItem takes the first one without looking.
    if (!item.isEndlessOffer() || item.costs.empty()) return item.storeItemId + " is not an endless offer store item";
    const auto* const offer = firstWhere(currentUser()->store->endlessOffers.activeEntries,
                                         &UserEndlessOffers::EndlessOfferEntry::endlessOfferId, offerId);
    if (!offer) return offerId + " is not an active endless offer entry";
    // The items of an offer are bought in order, so the number bought is the index of the next:
    // with a, b and c on offer and one bought, index 1 allows b alone. hasItemToPurchase is asked
    // before indexing, as there may be none left.
    if (offer->hasItemToPurchase() && offer->storeItemIds[offer->itemsPurchased.size()] == item.storeItemId) return {};
    return item.storeItemId + " is not the next item to be purchased for endless off " + offerId;
}

}  // namespace

// The publishers read the current state when they are called, so a change has to be stored before
// republish. A push brings a full list that replaces the old one, while sideband data may update
// single items.
StoreService::StoreService() {
    publishes<StoreUserItemsUpdatedEvent>([this] { return StoreUserItemsUpdatedEvent{{}, storeItems}; });
    publishesOfUser<StoreUserDataUpdatedEvent>([](User&) { return StoreUserDataUpdatedEvent{{}, currentUser()}; });
    publishesOfUser<WebStoreUserGrantsUpdatedEvent>(grantsEventOf);
    onPush<StoreTopic, StoreItemsUpdatedMessage>(
        [this](const auto& message) { replaceStoreItems(message.storeItems); });
    onSideband([this](User& user, const SidebandData& sideband) { handleSidebandData(user, sideband); });
}

// ---- the items ----

const StoreItems& StoreService::getStoreItems() const { return storeItems; }

// Empty when no item has this id.
std::shared_ptr<StoreItemDefn> StoreService::getItemDefn(const std::string& storeItemId) const {
    return firstWhere(storeItems, &StoreItemDefn::storeItemId, storeItemId);
}

StoreItems StoreService::getItemsByStoreType(const std::string& storeItemType) const {
    // Filters a copy of the list, so storeItems keeps its entries. The items themselves are
    // shared, and a change to one shows in both.
    StoreItems items = storeItems;
    std::erase_if(items, [&](const auto& item) { return item->storeItemType != storeItemType; });
    return items;
}

// The state of an item depends on the list, the user's offers and the time, so this has to run
// again when the list or user.store is replaced. Without a user just the sale data are applied.
void StoreService::processStoreItems() {
    const auto user = currentUser();
    const Instant now = TimeUtil::now();
    for (const auto& item : storeItems) {
        item->applySaleData(now);
        if (const auto* const offer = user ? user->store->offers.find(item->storeItemId) : nullptr)
            applyOfferState(*item, *offer, now);
    }
}

// Takes the list by value, so handleSidebandData can pass storeItems itself. Nulls have to go
// before processStoreItems, which dereferences each item.
void StoreService::replaceStoreItems(StoreItems items) {
    storeItems = std::move(items);
    dropNulls(storeItems);
    processStoreItems();
    republish<StoreUserItemsUpdatedEvent>();
}

void StoreService::handleSidebandData(User& user, const SidebandData& sideband) {
    if (sideband.store) {
        user.store = sideband.store;
        // New offers can hide or show items even though the list is the same.
        processStoreItems();
        republish<StoreUserDataUpdatedEvent>();
        republish<WebStoreUserGrantsUpdatedEvent>();
    }
    if (const StoreItems* const updated = sideband.updatedStoreItems()) {
        // Merges by id and adds nothing: with a and b in the list and an update for b and c, b is
        // replaced and c is ignored.
        for (auto& item : storeItems)
            if (auto newer = firstWhere(*updated, &StoreItemDefn::storeItemId, item->storeItemId))
                item = std::move(newer);
        replaceStoreItems(storeItems);
    }
    // Comes after the new store is set, so grants sent on their own win over those inside it.
    if (sideband.webStorePurchaseGrants) {
        user.store->webStorePurchaseGrants = *sideband.webStorePurchaseGrants;
        republish<WebStoreUserGrantsUpdatedEvent>();
    }
}

// ---- buying ----

StoreService::Purchase StoreService::purchaseItem(std::shared_ptr<StoreItemDefn> storeItemDefn, CurrencyType currency,
                                                  float price) {
    const std::string id = storeItemDefn->storeItemId;
    // A second request for an item still being bought gets the same promise, so a double tap
    // doesn't pay twice. The currency and price of the second call are ignored.
    if (const Purchase* const pending = pendingPurchaseOperations.find(id)) return *pending;
    const Purchase purchase(*this);
    // Registered before any work starts and removed when the purchase ends, whether it succeeded
    // or failed; an entry left behind would block the item for good.
    pendingPurchaseOperations.set(id, purchase);
    purchase.continueWith(*this, [this, id] { pendingPurchaseOperations.erase(id); }).done();
    // The payment is passed as a function, so it can't start before prePurchaseItem has been
    // called. It captures the shared pointer, which keeps the item alive even if the list is
    // replaced meanwhile.
    settle(purchase, prePurchaseItem(*storeItemDefn), [=, this] {
        return storeItemDefn->isRealMoneyItem() ? payWithMoney(storeItemDefn, price)
                                                : payWithCurrency(*storeItemDefn, currency, price);
    });
    return purchase;
}

StoreService::Purchase StoreService::purchaseEndlessOfferItem(std::shared_ptr<StoreItemDefn> storeItemDefn,
                                                              const std::string& endlessOfferId) {
    const std::string objection = objectionToEndlessOffer(*storeItemDefn, endlessOfferId);
    if (!objection.empty()) return rejectedWith<PurchaseItemResult>(objection);
    // Set before purchaseItem, since prePurchaseItem sends the context from there. It is written
    // to the shared definition and replaces any earlier context.
    storeItemDefn->purchaseContext = PurchaseContext{{{"endlessOfferId", endlessOfferId}}};
    // Copied out first, because the next line moves the pointer away and arguments have no fixed
    // order of evaluation. The check above has made sure that there is a cost.
    const CurrencyPrice cost = storeItemDefn->costs.front();
    return purchaseItem(std::move(storeItemDefn), cost.currency, cost.price);
}

bool StoreService::isBeingPurchased(const std::string& storeItemId) const {
    return pendingPurchaseOperations.contains(storeItemId);
}

std::string StoreService::getStoreName() const { return service<PurchaseServiceApi>().getStoreName(); }

Promise<> StoreService::prePurchaseItem(StoreItemDefn& item) {
    // A real-money item gets a context with its first-party id, the id by which
    // preProcessUnclaimedPurchase looks up a context. Entries already there are kept, such as an
    // endlessOfferId.
    if (item.isRealMoneyItem()) {
        if (!item.purchaseContext) item.purchaseContext.emplace();
        auto& context = item.purchaseContext->context;
        if (!context.contains(PurchaseContext::firstPartyIdKey))
            context.set(PurchaseContext::firstPartyIdKey, item.firstPartyId);
    }
    // An item for game currency without a context has nothing to announce, so no command is sent.
    if (!item.purchaseContext) return Promise<>::resolved();
    return completionOf(*this, PrePurchaseItemCommand({item.storeItemId, *item.purchaseContext}));
}

StoreService::Purchase StoreService::payWithCurrency(const StoreItemDefn& item, CurrencyType currency, float price) {
    // The item's id is captured by value, since the reference may be gone when the server answers.
    return runCommand(PurchaseItemCommand({item.id, toLower(enumName(currency)), price}))
        .then(*this,
              [this, price, id = item.id](const PurchaseItemResult& answer) {
                  // Done before the error check, so a refusal can still bring a fresh list of
                  // items.
                  if (!answer.storeItems.empty()) replaceStoreItems(answer.storeItems);
                  if (!answer.errorCode.empty()) throw refusedPurchase(answer.errorCode);
                  if (auto* const facebook = ServiceLocator::safeGetService<FacebookServiceApi>())
                      facebook->appEventSpentCredits(price, id);
                  return answer;
              })
        .fail(*this, [](std::exception_ptr failure) -> PurchaseItemResult {
            throw StoreException(Code::PURCHASES_NOT_AVAILABLE, failure);
        });
}

StoreService::Purchase StoreService::payWithMoney(std::shared_ptr<StoreItemDefn> item, float price) {
    return service<PurchaseServiceApi>()
        .realMoneyPurchase(item->storeItemId)
        .then(*this, [=, this](const std::string& receipt) {
            // A one-time debug switch: it throws after the payment but before the server is
            // called, so the order stays paid and unfulfilled.
            if (std::exchange(service<PurchaseServiceApi>().debugFailToCallServer, false))
                throw NonFatalException("Fail to call our server on purpose.");
            return fulfillPlatformPurchase(item, price, receipt);
        });
}

StoreService::Purchase StoreService::fulfillPlatformPurchase(std::shared_ptr<StoreItemDefn> item, float price,
                                                             const std::string& receipt) {
    // Read once before the call, so the server and analytics are told the same price.
    const LocalPrice paid = service<PurchaseServiceApi>().getLocalPrice(item->firstPartyId, item->firstPrice());
    // The false makes an already validated receipt an error, as a fresh purchase should have a new
    // one.
    return fulfillRealMoneyItem(item->storeItemId, receipt, getStoreName(), false, paid)
        .then(
            *this,
            [item, price, paid](const PurchaseItemResult& result) {
                // Confirmed after the server has fulfilled the order. Earlier, a failure of the
                // server would leave a paid order that the device no longer reports.
                service<PurchaseServiceApi>().consumeLastPurchase();
                PurchaseAnalytics::sendFulfilled(*item, price, paid);
                return result;
            },
            [](std::exception_ptr failure) -> PurchaseItemResult {
                PurchaseAnalytics::sendFulfillmentFailed(failure);
                // Cleared and not consumed: the order stays unconfirmed and turns up as unclaimed,
                // and the next purchase is no longer blocked.
                service<PurchaseServiceApi>().clearLastPurchase();
                // Rethrown so that the buyer's promise fails too; this handler has no result to
                // return.
                std::rethrow_exception(failure);
            });
}

StoreService::Purchase StoreService::fulfillRealMoneyItem(const std::string& storeItemId, const std::string& receipt,
                                                          const std::string& storeName, bool noErrorOnAlreadyValidated,
                                                          const LocalPrice& paid) {
    // Logs whether there is a receipt, not its content. The last flag tells an unclaimed order
    // from a fresh purchase.
    logToServer(formatText("Step 3 - Calling fulfillRealMoneyItem due to {0} purchase: {1},{2},{3},{4}",
                           noErrorOnAlreadyValidated ? "unclaimed" : "successful", storeItemId,
                           receipt.empty() ? "empty" : "present", storeName, noErrorOnAlreadyValidated));
    return runCommand(FulfillRealMoneyPurchasedItemCommand({storeItemId, receipt, storeName, noErrorOnAlreadyValidated,
                                                            paid.currencyCode, paid.localPrice, paid.localPriceValue}))
        .then(*this, [](const FulfillRealMoneyPurchasedItemResult& answer) {
            logToServer(std::string("Step 3.a - Received response. ") +
                        (answer.exception ? "exception" : "no exception"));
            // The command itself can succeed while its answer carries a refusal. It has to become
            // a failure here, or fulfillPlatformPurchase would confirm an order the server didn't
            // accept.
            if (answer.exception) throw refusedReceipt(*answer.exception);
            PurchaseItemResult result;
            // Just the rewards are carried over; the other fields of the result keep their
            // defaults.
            result.rewardedItems = answer.rewardedItems;
            for (const RewardedItem& item : result.rewardedItems)
                GameAnalyticsUtils::sendRewardedItemAnalyticsData(AnalyticsName::REAL_MONEY_PURCHASE, item,
                                                                  AnalyticsWord::STORE, AnalyticsWord::STORE);
            return result;
        });
}
