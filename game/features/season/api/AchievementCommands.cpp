/*
 * Ties the members of the mission commands' parameters and results to the names they carry as
 * data. Each `describe` only fills in the description it is handed, and the code holds no state.
 * The quoted names are what the other side sees, so a member can be renamed freely while its
 * string must stay.
 */
#include "game/features/season/api/AchievementCommands.h"

#include "engine/types/TypeDescription.h"

void ClaimAchievementRewardParams::describe(TypeDescription<ClaimAchievementRewardParams>& type) {
    type.field("achievementId", &ClaimAchievementRewardParams::achievementId)
        .field("itemIndex", &ClaimAchievementRewardParams::itemIndex);
}

void ClaimAchievementRewardResult::describe(TypeDescription<ClaimAchievementRewardResult>& type) {
    type.field("achievementReward", &ClaimAchievementRewardResult::achievementReward);
}

void SkipAchievementItemParams::describe(TypeDescription<SkipAchievementItemParams>& type) {
    type.field("achievementId", &SkipAchievementItemParams::achievementId)
        .field("itemIndex", &SkipAchievementItemParams::itemIndex);
}

void UpgradeAchievementRewardsParams::describe(TypeDescription<UpgradeAchievementRewardsParams>& type) {
    type.field("achievementId", &UpgradeAchievementRewardsParams::achievementId);
}
