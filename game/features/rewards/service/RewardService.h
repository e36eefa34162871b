// Keeps the user's grants, claims them, and fetches the free ticket when it is due.
#pragma once
#include <unordered_set>

#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/online/FeatureService.h"
#include "game/online/models/TimedRewardData.h"

// Gives the game its view of what can be claimed, turns reward ids into items and tours, and sends
// claims. Sideband messages feed the private methods, which change the user's record and then
// publish, so screens can listen to events instead of polling. Lookups need the game data, and the
// grant list is empty without a user.
class RewardService : public FeatureService, public RewardServiceApi {
public:
    RewardService();

    std::shared_ptr<RewardItem> rewardItemFromRewardId(const std::string& rewardId) const override;
    std::shared_ptr<RewardItem> rewardItemFromBagTypeAndTour(BagType bagType, int tour, bool isStoreBag) const override;
    int getTourFromRewardId(const std::string& rewardId) const override;
    RewardGrants rewardsToClaim() const override;
    RewardGrants getRewardsByGrantReason(GrantReason reason) const override;
    bool addUserReward(std::shared_ptr<RewardGrant> grant) override;
    Promise<std::vector<ClaimedRewardGrant>> claimGlobalRewardGrants(std::vector<std::int64_t> grantIds,
                                                                     GrantReason grantReason) override;
    Promise<TimedReward> claimTickets() override;
    Promise<std::vector<RewardedItem>> claimPinsEarned() override;

private:
    void takeTimers(User& user, const OrderedMap<TimedRewardType, TimedRewardData::TimerData>& timers);
    void updateUserRewards(const RewardGrants& added);
    void claimTicketIfDue();

    // Ids whose claim has been sent. They are kept apart from the user's list because that list
    // still holds the grants until the answer comes, and rewardsToClaim() subtracts one from the
    // other.
    std::unordered_set<std::int64_t> processedGrantIds;
};
