// Joins the player's progress with the missions' configuration, whichever of the two comes first.
#pragma once
#include "game/features/season/api/AchievementServiceApi.h"
#include "game/online/AwaitingConfig.h"
#include "game/online/FeatureService.h"

// Both sources end in linkAndStore, whose result tells whether the progress could be linked and
// was stored.
class AchievementService : public FeatureService, public AchievementServiceApi {
public:
    AchievementService();

    std::shared_ptr<AchievementConfig> getConfig(const std::string& achievementId) const override;
    Promise<AchievementReward> claimAchievementReward(const std::string& achievementId) override;
    Promise<AchievementReward> claimAchievementItemReward(const std::string& achievementId, int itemIndex) override;
    Promise<> skipAchievementItemReward(const std::string& achievementId, int itemIndex) override;
    Promise<> upgradeAchievementRewards(const std::string& achievementId) override;

private:
    using Progress = std::shared_ptr<AchievementUserData>;

    // Const for the service, but it writes the configuration into the achievement passed in.
    bool link(UserAchievement& achievement) const;
    bool linkAndStore(const Progress& progress);

    // Null until the first push, and replaced as a whole by each later one.
    std::shared_ptr<AchievementData> lastAchievementData;
    // The lambda holds this, so the service must stay at its address and not be copied or moved.
    AwaitingConfig<Progress> queuedAchievements{[this](const Progress& progress) { return linkAndStore(progress); }};
};
