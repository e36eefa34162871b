/*
 * Collects the campaign's waiting grants from the campaign service, claims them in batches from
 * the reward service, and sorts or announces what was won. Each step takes its own list of grants
 * before it claims, and goes on working with that list afterwards. The steps are coroutines that
 * await one another, so claims within a call follow in order and don't overlap.
 */
#include "game/features/campaign/widgets/CampaignRewardsProcessor.h"

#include <set>

#include "game/core/startup/ServiceLocator.h"
#include "game/features/campaign/api/CampaignServiceApi.h"
#include "game/features/campaign/api/TemplatePaths.h"
#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/features/rewards/api/RewardUtil.h"
#include "game/ui/framework/Dialogs.h"

namespace {

using Grants = std::vector<CampaignServiceApi::Grant>;

CampaignServiceApi& campaign() { return service<CampaignServiceApi>(); }

// With no grants it resolves at once to an empty list and sends no request, so callers needn't
// check first.
Promise<std::vector<ClaimedRewardGrant>> claim(const Grants& grants, GrantReason reason) {
    if (grants.empty()) return Promise<std::vector<ClaimedRewardGrant>>::resolved({});
    std::vector<std::int64_t> ids;
    for (const auto& grant : grants) ids.push_back(grant->grantId);
    return service<RewardServiceApi>().claimGlobalRewardGrants(ids, reason);
}

}  // namespace

Task<> CampaignRewardsProcessor::processRewards() {
    co_await processCampaignRewards();
    // The grants of the second reason are read only after the first claim has finished. What was
    // won is dropped, as nothing is shown here.
    for (const GrantReason reason : {GrantReason::campaignUnlock, GrantReason::campaignPotOfGold})
        co_await claim(campaign().getCampaignRewardGrants(reason), reason);
}

Task<ProcessedCampaignRewards> CampaignRewardsProcessor::processCampaignRewards() {
    const Grants grants = campaign().getCampaignCompleteRewardGrants();
    ProcessedCampaignRewards processed;
    // A claimed reward names only its grant, so the ids of grants with a bag are noted before
    // claiming.
    std::set<std::int64_t> cases;
    for (const auto& grant : grants) {
        const auto bagType = campaign().getBagTypeFromCampaignRewardGrant(*grant);
        if (!bagType) continue;
        processed.bagType = bagType;
        cases.insert(grant->grantId);
    }
    // Grants with and without a bag go in one claim. If 5 has a bag and 6 has none, the items of 5
    // are merged into caseContent and those of 6 are listed in rewardedItems.
    const std::vector<ClaimedRewardGrant> claimed = co_await claim(grants, GrantReason::campaign);
    for (const ClaimedRewardGrant& one : claimed) {
        if (cases.contains(one.grantId))
            RewardUtil::aggregateRewardedItem(processed.caseContent, one.rewardedItem);
        else
            processed.rewardedItems.push_back(one.rewardedItem);
    }
    co_return processed;
}

Task<> CampaignRewardsProcessor::processCampaignUnlocks() {
    const Grants grants = campaign().getCampaignUnlockRewardGrants();
    if (grants.empty()) co_return;
    co_await claim(grants, GrantReason::campaignUnlock);
    // Comes after the claim: while solo mode is locked the rewards are still collected, and only
    // the modals are left out.
    if (!campaign().isSoloModeUnlocked()) co_return;
    for (const auto& grant : grants)
        co_await runModal(TemplatePaths::CampaignLevelUnlockedModal,
                          LevelUnlockedLoadData{grant->campaignRewardDefn->getLevel()});
}
