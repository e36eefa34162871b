/*
 * Makes the season's messages, topics, commands and components known to the engine's type registry
 * through a single function that has no result and keeps no state of its own. Each topic follows
 * the message type it belongs with; the commands come next, and the screens, rows and widgets
 * last.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/season/api/AchievementCommands.h"
#include "game/features/season/api/RewardSeasonCommands.h"
#include "game/features/season/api/SeasonTopics.h"
#include "game/features/season/screens/MissionsViewController.h"
#include "game/features/season/screens/SeasonPassModals.h"
#include "game/features/season/screens/SeasonPassScreenController.h"
#include "game/features/season/screens/SeasonRewardsViewController.h"
#include "game/features/season/widgets/SeasonProgressBarController.h"

// Only the outer types are listed. The parameter and result records of the commands, such as
// `ClaimAchievementRewardParams`, have a `describe` but no line here, so a new command adds one
// line and not three.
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
    registerType<SeasonPassScreenController>();
    registerType<MissionsViewController>();
    registerType<MissionsSectionTitle>();
    registerType<MissionsItem>();
    registerType<SeasonRewardsViewController>();
    registerType<SeasonPassRewardImage>();
    registerType<SeasonRewardsRow>();
    registerType<SeasonRewardsVaultRow>();
    registerType<SeasonPassPurchaseController>();
    registerType<SeasonPassToaster>();
}
