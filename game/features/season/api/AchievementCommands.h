// Collecting, skipping and upgrading missions. The player's new progress follows as sideband data.
#pragma once
#include <optional>
#include <string>

#include "engine/types/Described.h"
#include "game/features/season/api/AchievementUserData.h"
#include "game/online/net/ClientCommand.h"

// Serves both kinds of claim, told apart by whether `itemIndex` is set. Steps are counted from 0,
// so 2 asks for the third step's reward.
struct ClaimAchievementRewardParams {
    static void describe(TypeDescription<ClaimAchievementRewardParams>& type);
    std::string achievementId;
    std::optional<int> itemIndex;  // none: the group's own reward
};
struct ClaimAchievementRewardResult {
    static void describe(TypeDescription<ClaimAchievementRewardResult>& type);
    // All three parts of the reward are optional, so test each one before use.
    AchievementReward achievementReward{};
};
struct ClaimAchievementRewardCommand : ClientCommand<ClaimAchievementRewardParams, ClaimAchievementRewardResult> {
    using ClientCommand::ClientCommand;
};

struct SkipAchievementItemParams {
    static void describe(TypeDescription<SkipAchievementItemParams>& type);
    std::string achievementId;
    // Not optional as in a claim, because a skip is for one step; left unset, it names the first.
    int itemIndex = 0;
};
struct SkipAchievementItemCommand : ClientCommand<SkipAchievementItemParams> {
    using ClientCommand::ClientCommand;
};

// Has no step index: the upgrade is for the whole group, whose configuration holds its price.
struct UpgradeAchievementRewardsParams {
    static void describe(TypeDescription<UpgradeAchievementRewardsParams>& type);
    std::string achievementId;
};
struct UpgradeAchievementRewardsCommand : ClientCommand<UpgradeAchievementRewardsParams> {
    using ClientCommand::ClientCommand;
};
