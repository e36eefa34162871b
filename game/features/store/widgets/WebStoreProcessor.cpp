/*
 * Works in two steps, and their order is fixed. A waiting sign-in link has its payload traded for
 * a token, with which the web store is opened; then the current user's grants are fulfilled one at
 * a time and their rewards shown. A failed sign-in is logged and goes no further, so the grants
 * are still offered after it. Both steps ask the player through the same popup.
 */
#include "game/features/store/widgets/WebStoreProcessor.h"

#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/net/Url.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/features/rewards/widgets/MultiRewardClaimer.h"
#include "game/features/store/api/StoreServiceApi.h"
#include "game/features/store/api/WebStoreServiceApi.h"
#include "game/features/store/widgets/PurchaseErrors.h"
#include "game/online/Current.h"
#include "game/online/links/DeepLinkingServiceApi.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/Store.h"
#include "game/online/models/User.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/locks/InputLock.h"

namespace {

// Any answer but "YES" counts as a refusal, and so does a missing UI manager. The subject picks
// the texts: "claim-grants" reads `webstore.claim-grants.title` and `webstore.claim-grants.body`.
Task<bool> ask(std::string subject) {
    if (!UIManager::instanceValid()) co_return false;
    GenericModalData question{localized("webstore." + subject + ".title"), localized("webstore." + subject + ".body"),
                              false, GenericModalData::EntryMood::Neutral};
    question.addRejectButton(localized("common.no"));
    question.addButton("YES", localized("common.yes"));
    co_return co_await UIManager::instance()->openGenericPopup(std::move(question)) == "YES";
}

Task<> processDeepLinkAuthentication() {
    const auto link = DeepLinkingServiceApi::getDeepLinkDescriptionIfMatch(WebStoreProcessor::signInCommand);
    if (!link) co_return;
    // Cleared before the first await, so that a link which fails or is declined is not followed
    // again.
    DeepLinkingServiceApi::clearDeepLinkDescription();
    const std::string* const payload = link->queryParameters.find("operationPayload");
    if (!payload) co_return logAssertion("Did not receive token through the xsolla deeplink authentication url");
    const std::string token = co_await service<WebStoreServiceApi>().authenticate(*payload);
    // Percent-encoding keeps a character such as & in the token from ending the query value early.
    if (co_await ask("authentication"))
        device().browser.open(currentGameData()->serverSettings.webStoreUrl + "?token=" + percentEncode(token));
}

bool hasGrants() { return currentUser() && currentUser()->store->hasWebStoreGrantsToClaim(); }

// Taking the pointer by value keeps `bought` valid across the awaits, even if the store drops the
// grant meanwhile.
Task<> claimGrant(std::shared_ptr<WebStorePurchaseGrant> grant) {
    InputLock lock("WEBSTORE_FULFILLMENT_LOCK");
    const WebStorePurchaseItem& bought = grant->purchaseItem;
    const PurchaseItemResult result = co_await service<StoreServiceApi>().fulfillRealMoneyItem(
        bought.storeItemId, bought.transactionId, "webstore", false,
        {bought.currencyCode, bought.localPrice, bought.localPriceValue});
    // Let go here, or the rewards would be shown with the lock still held.
    lock.release();
    co_await MultiRewardClaimer(grant->storeItemDefn ? *grant->storeItemDefn : StoreItemDefn(), result.rewardedItems)
        .run();
}

Task<> processWebStorePurchases(CancellationToken visit) {
    if (!hasGrants() || !co_await ask("claim-grants")) co_return;
    try {
        // The front is read anew each round, so a fulfilled grant must have left the list by then.
        // Cancelling is looked at between grants; one under way is finished.
        while (hasGrants() && !visit.isCancelled())
            co_await claimGrant(currentUser()->store->webStorePurchaseGrants.front());
    } catch (const NonFatalException&) {  // the link has told him
    } catch (const Exception&) {
        showPurchaseError(std::current_exception());
    }
}

}  // namespace

Task<> WebStoreProcessor::process(CancellationToken visit) {
    try {
        co_await processDeepLinkAuthentication();
    } catch (const Exception& failure) {
        logWarning("The web store's sign-in failed: " + failure.message());
    }
    co_await processWebStorePurchases(visit);
}
