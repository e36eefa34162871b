#include "engine/types/TypeDescription.h"
#include "game/features/season/api/AchievementCommands.h"
#include "game/features/season/api/RewardSeasonCommands.h"
#include "game/features/season/api/SeasonTopics.h"
#include "game/features/season/widgets/SeasonProgressBarController.h"

void registerSeasonTypes() {
    registerType<RewardSeasonDataUpdatedMessage>();
    registerTopic<RewardSeasonTopic>();
    registerType<AchievementDataUpdatedMessage>();
    registerTopic<AchievementTopic>();
    registerType<ClaimRewardSeasonRewardCommand>();
    registerType<PurchaseRewardSeasonStageUnlockCommand>();
    registerType<ClaimAchievementRewardCommand>();
    registerType<SkipAchievementItemCommand>();
    registerType<UpgradeAchievementRewardsCommand>();
    registerType<SeasonProgressBarController>();
}
