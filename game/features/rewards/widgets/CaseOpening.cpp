/*
 * Opens a case and brings its grants to the stage. `reveal` awaits a request that is already made,
 * passes the grants to the view and turns an exception into a message and false. `openFreeCase`
 * puts the time check and a lock in front of it.
 */
#include "game/features/rewards/widgets/CaseOpening.h"

#include "game/core/startup/ServiceLocator.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/rewards/api/CaseLoadData.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/locks/InputLockManager.h"

namespace CaseOpening {

Task<bool> reveal(Promise<RewardGrants> request, BagType bagType, std::string rewardSource) {
    try {
        const RewardGrants grants = co_await request;
        // An empty answer loads no stage and shows no message.
        if (grants.empty()) co_return false;
        const OpenMysteryRewardsLoadData data{.mysteryBagType = bagType,
                                              .rewardGrants = grants,
                                              .locationOpened = "main-menu",
                                              .rewardSource = rewardSource,
                                              .immediatelyEarnedBag = bagType == BagType::free};
        co_await UIManager::instance()->loadViewIntoLayer(TemplatePaths::OpenMysteryRewards, LayerType::Popups, data);
        co_return true;
    } catch (const Exception& failure) {
        showProblem(failure);
        co_return false;
    }
}

std::optional<Instant> freeCaseTime() {
    // Without an entry there is no time, and `isFreeCaseReady` then says no.
    const auto& entry = currentUser()->mysteryBoxUserData->bronzeBag;
    return entry ? std::optional(entry->openTime) : std::nullopt;
}

bool isFreeCaseReady() { return freeCaseTime() && *freeCaseTime() <= TimeUtil::now(); }

Task<bool> openFreeCase() {
    constexpr const char* lockKey = "CLAIM_FREE_BAG_MYSTERY_BOX";
    // Nothing is awaited between this test and taking the lock, so a second call finds it held.
    // The lock lasts until `reveal` has finished.
    if (!isFreeCaseReady() || InputLockManager::hasLock(lockKey)) co_return false;
    const InputLock lock(lockKey);
    co_return co_await reveal(service<MysteryBoxServiceApi>().openFreeBronzeMysteryBox(), BagType::free, "free-bag");
}

}  // namespace CaseOpening
