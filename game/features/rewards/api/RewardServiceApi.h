// The grants that wait for the player, the one place that claims them, and the catalogue's rewards by their ids.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/async/Promise.h"
#include "game/core/events/EventHubChannel.h"
#include "game/online/models/RewardGrant.h"
#include "game/online/models/RewardedItem.h"

using RewardGrants = std::vector<std::shared_ptr<RewardGrant>>;

struct GlobalRewardsToClaimUpdatedEvent : EventHubEvent {
    RewardGrants rewardsToClaim;
};

// Not replayed to late subscribers.
struct ClaimedRewardGrantsEvent : EventHubEvent {
    std::vector<ClaimedRewardGrant> claimedRewardGrants;
};

// One of the user's timers has changed.
struct TimedRewardStatusEvent : EventHubEvent {
    TimedRewardType timedRewardType{};
};

struct GrantRewardsResponse {
    RewardGrants rewardsToClaim;
    std::vector<RewardedItem> rewardedItems;
};

class RewardServiceApi {
public:
    virtual ~RewardServiceApi() = default;

    // Both null for what the catalogue lacks.
    virtual std::shared_ptr<RewardItem> rewardItemFromRewardId(const std::string& rewardId) const = 0;
    virtual std::shared_ptr<RewardItem> rewardItemFromBagTypeAndTour(BagType bagType, int tour,
                                                                     bool isStoreBag) const = 0;
    // The number after the last "tier-": 0 when that is no number, -1 when no "." follows it.
    virtual int getTourFromRewardId(const std::string& rewardId) const = 0;

    // Without those that were sent for claiming, even in vain.
    virtual RewardGrants rewardsToClaim() const = 0;
    RewardGrants getFilteredRewardsToClaim() const { return rewardsToClaim(); }
    virtual RewardGrants getRewardsByGrantReason(GrantReason reason) const = 0;
    // The grants of that reason which are of that class.
    template<class Grant>
    std::vector<std::shared_ptr<Grant>> getGrants(GrantReason reason) const {
        std::vector<std::shared_ptr<Grant>> grants;
        for (const auto& grant : getRewardsByGrantReason(reason))
            if (auto known = std::dynamic_pointer_cast<Grant>(grant)) grants.push_back(std::move(known));
        return grants;
    }
    std::vector<std::shared_ptr<AdminRewardGrant>> getAdminRewards() const {
        return getGrants<AdminRewardGrant>(GrantReason::adminGrant);
    }
    // False when it is there already. Publishes nothing.
    virtual bool addUserReward(std::shared_ptr<RewardGrant> grant) = 0;

    virtual Promise<std::vector<ClaimedRewardGrant>> claimGlobalRewardGrants(std::vector<std::int64_t> grantIds,
                                                                             GrantReason grantReason) = 0;
    virtual Promise<TimedReward> claimTickets() = 0;  // the service does so itself when the time has come
    virtual Promise<std::vector<RewardedItem>> claimPinsEarned() = 0;
};
