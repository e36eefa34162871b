/*
 * Finishes real-money purchases that were paid for but never claimed. The loop takes one at a
 * time, has the server fulfil it, and shows the rewards before it takes the next. Conditions are
 * checked afresh on every round, so leaving the screen stops the loop between two purchases and
 * not in the middle of one. A purchase that fails is logged and the loop goes on, but a cancel
 * ends it.
 */
#include "game/features/store/widgets/UnclaimedPurchaseProcessor.h"

#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/rewards/widgets/MultiRewardClaimer.h"
#include "game/features/store/api/StoreExceptions.h"
#include "game/features/store/api/StoreServiceApi.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/online/Current.h"
#include "game/online/models/Store.h"
#include "game/online/models/User.h"
#include "game/ui/framework/UIManager.h"

namespace {

using Rewards = std::vector<RewardedItem>;

// Accounts younger than this wait; one without a join date isn't held back.
const Duration youngestAccount = Duration::fromDays(2);

PurchaseServiceApi& purchases() { return service<PurchaseServiceApi>(); }

std::optional<UnclaimedPurchase> takeNext(const CancellationToken& visit) {
    if (visit.isCancelled() || !UIManager::instanceValid() || purchases().debugFailToCallServer ||
        purchases().debugFailToConsume)
        return {};
    if (!PoolFTUEManager::isTutorialFinished() || !isFeatureUnlocked(CueSchoolUnlock::MOTDs)) return {};
    const std::optional<Instant> joined = currentUser()->dateJoined;
    if (joined && TimeUtil::now() - *joined < youngestAccount) return {};
    // Popping comes last because it takes the purchase out of the queue; every reason to wait must
    // be ruled out before.
    return purchases().popUnclaimedPurchase();
}

void giveUp(const UnclaimedPurchase& unclaimed, const Exception& failure) {
    const auto* const refusal = dynamic_cast<const StoreException*>(&failure);
    // The receipt has been used already, so the purchase is claimed to get it out of the way.
    // After any other failure it stays unclaimed.
    if (refusal && refusal->errorCode == StoreException::ErrorCode::ALREADY_VALIDATED) {
        purchases().logUnclaimedFlow(true, "Receipt already validated so already consumed");
        purchases().claimPurchase(unclaimed);
    } else {
        purchases().logUnclaimedFlow(
            false, "Server failed to fulfill real money purchase, this is bad. ex " + failure.message());
    }
    purchases().clearLastPurchase();
}

// None when the server hasn't fulfilled it now.
Task<std::optional<Rewards>> fulfil(UnclaimedPurchase unclaimed, UnclaimedPurchaseInfo info) {
    // Held until the coroutine ends, so input stays locked while the server answers and is free
    // again before reveal opens its popup.
    const InputLock lock("UNCLAIMED_PURCHASE_FULFILLMENT_LOCK");
    try {
        const PurchaseItemResult result = co_await service<StoreServiceApi>().fulfillRealMoneyItem(
            info.unclaimedId, unclaimed.purchaseDetails.Json, purchases().getStoreName(), true, info);
        // Claimed as soon as the server has answered without an error, before the check of whose
        // it is: an order that went to another account is settled too, only without a reveal.
        purchases().claimPurchase(unclaimed);
        if (auto* const analytics = ServiceLocator::safeGetService<AnalyticsServiceApi>())
            analytics->sendPurchaseFlowInfo("UnclaimedPurchaseSucceeded",
                                            "Unclaimed item successfully processed. unclaimedId=" + info.unclaimedId);
        // An order counts once, and another account on this device may have got it.
        const bool isHis = currentUser()->store->receiptIds.contains(unclaimed.purchaseDetails.OrderId);
        // Looks for the order id among the receipts of the current player. Without it he is shown
        // no rewards, even if the result lists some.
        co_return isHis ? std::optional(result.rewardedItems) : std::nullopt;
    } catch (const CancelledException&) {
        throw;  // the game reloads
    } catch (const Exception& failure) {
        giveUp(unclaimed, failure);
        co_return std::nullopt;
    }
}

Task<> reveal(std::string storeItemId, Rewards rewards) {
    co_await UIManager::instance()->openGenericPopup(localized("webstore.claim-grants.title"),
                                                     localized("store.unclaimed.body"), false,
                                                     GenericModalData::EntryMood::Neutral, true);
    const auto item = service<StoreServiceApi>().getItemDefn(storeItemId);
    // The store may no longer know the item; a blank one stands in so that the rewards are shown
    // all the same.
    co_await MultiRewardClaimer(item ? *item : StoreItemDefn(), rewards).run();
}

}  // namespace

Task<> UnclaimedPurchaseProcessor::process(CancellationToken visit) {
    while (const auto unclaimed = takeNext(visit)) {
        const UnclaimedPurchaseInfo info = purchases().preProcessUnclaimedPurchase(*unclaimed);
        // Nothing to fulfil or show, so the next one is taken.
        if (info.alreadyClaimed) continue;
        if (const auto rewards = co_await fulfil(*unclaimed, info)) co_await reveal(info.unclaimedId, *rewards);
    }
}
