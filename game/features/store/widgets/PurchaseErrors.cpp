/*
 * Turns a failed purchase into one popup with a body and a title. Failures that call for no words
 * are dropped first, then the text is picked by the kind of failure: the store's own exception, a
 * delayed purchase on the platform, or the general text for the rest.
 */
#include "game/features/store/widgets/PurchaseErrors.h"

#include "game/core/text/LocManager.h"
#include "game/features/store/api/StoreExceptions.h"
#include "game/flow/FatalMessageManager.h"
#include "game/ui/framework/UIManager.h"

namespace {

// The defaults are the general text. A case that gives only a body, such as billing not being
// initialized, keeps the default title.
struct Words {
    const char* body = "store.transaction-cancelled-purchase-incomplete-body";
    const char* title = "store.transaction-cancelled-default-title";
};

constexpr Words pending{"store.transaction-cancelled-pending"};

Words wordsFor(const StoreException& failure) {
    // The inner cause is more exact than the code around it, so it is tried first:
    // UNABLE_TO_FULFILL picks its own text whatever errorCode says.
    const std::string cause = failure.inner() ? describeFailure(failure.inner()) : "";
    if (cause == "UNABLE_TO_FULFILL")
        return {"store.transaction-cancelled-notfull-body", "store.transaction-cancelled-notfull-title"};
    if (cause == "INVALID_ITEM")
        return {"store.transaction-cancelled-not-avail-body", "store.transaction-cancelled-not-avail-title"};
    switch (failure.errorCode) {
        case StoreException::ErrorCode::FULFILLMENT_PENDING:
            return pending;
        case StoreException::ErrorCode::BILLING_NOT_INITIALIZED:
            return {"store.billing-not-initialized-android"};
        case StoreException::ErrorCode::PURCHASES_NOT_AVAILABLE:
            return {"store.transaction-cancelled-purchase-not-avail-body"};
        default:
            return {};
    }
}

bool hasCode(const std::exception_ptr& failure, PurchaseException::ErrorCode code) {
    const auto* const platform = failureAs<PurchaseException>(failure);
    return platform && platform->errorCode == code;
}

}  // namespace

void showPurchaseError(const std::exception_ptr& failure) {
    if (hasCode(failure, PurchaseException::ErrorCode::USER_CANCELLED) || failureAs<CancelledException>(failure))
        return;
    // A purchase can fail when there is no UI to show it on, so this is tested before instance()
    // is used.
    if (!UIManager::instanceValid()) return;
    if (FatalMessageManager::instanceValid() && FatalMessageManager::instance()->isCurrentlyHandlingError()) return;
    const auto* const refusal = failureAs<StoreException>(failure);
    // With no failure given, neither test matches and the general text shows.
    const Words words = refusal                                                            ? wordsFor(*refusal)
                        : hasCode(failure, PurchaseException::ErrorCode::PURCHASE_DELAYED) ? pending
                                                                                           : Words();
    UIManager::instance()
        ->openGenericPopup(localized(words.title), localized(words.body), true, GenericModalData::EntryMood::Neutral,
                           true)
        .done();
}
