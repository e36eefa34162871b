// The timed missions: groups of steps, each step and each group with a reward.
#pragma once
#include <memory>
#include <string>

#include "engine/async/Promise.h"
#include "game/core/events/EventHubChannel.h"
#include "game/features/season/api/AchievementUserData.h"

// Every group and step in it has its configuration.
struct UserAchievementDataUpdatedEvent : EventHubEvent {
    std::shared_ptr<AchievementUserData> achievement;
    std::shared_ptr<AchievementData> achievementData;  // may be null while he has no missions
};

class AchievementServiceApi {
public:
    virtual ~AchievementServiceApi() = default;

    // The configuration of a group that is running; else null.
    virtual std::shared_ptr<AchievementConfig> getConfig(const std::string& achievementId) const = 0;

    virtual Promise<AchievementReward> claimAchievementReward(const std::string& achievementId) = 0;
    virtual Promise<AchievementReward> claimAchievementItemReward(const std::string& achievementId, int itemIndex) = 0;
    virtual Promise<> skipAchievementItemReward(const std::string& achievementId, int itemIndex) = 0;
    virtual Promise<> upgradeAchievementRewards(const std::string& achievementId) = 0;
};
