// What is derived from the records that features keep in the user.
#include "game/features/battles/api/BattleUserData.h"
#include "game/features/campaign/api/CampaignProgressionItem.h"
#include "game/features/campaign/api/CampaignUserData.h"
#include "game/features/checkpoint/api/CheckpointChallenge.h"
#include "game/features/checkpoint/api/CheckpointChallengeUserData.h"
#include "game/features/h2hchallenge/api/H2HChallenge.h"
#include "game/features/h2hchallenge/api/H2HChallengeUserData.h"
#include "game/features/season/api/AchievementUserData.h"
#include "game/features/season/api/RewardSeasonUserData.h"
#include "game/features/tournaments/api/TournamentInfo.h"
#include "tests/support/RecordTest.h"

// The player was cut in stage 0 and is looked at from 11:30, inside stage 1. The right to buy back
// ends with that stage and not with closeDuration: at 12:01 it is gone, although closeDuration is
// two hours.
TEST(FeatureRecords, APlayerWhoWasCutMayBuyBackWhileTheNextStageIsOpen) {
    const auto info = readRecord<TournamentInfo>(R"({"id": "t", "config": {"closeDuration": "PT2H", "stages": [
        {"startTime": "2026-01-01T10:00:00Z", "endTime": "2026-01-01T11:00:00Z"},
        {"startTime": "2026-01-01T11:00:00Z", "endTime": "2026-01-01T12:00:00Z"}]}})");
    const auto user = readRecord<TournamentUserData>(R"({"completedSubset": {"Pro": {"recent": [{"id": "t",
        "eliminatedStageIndex": 0, "stages": {"0": {"roundsStarted": 3, "roundsCompleted": 1, "processed": true}}}]}}})");
    auto entry = *user->getEntry(info->config->id);
    const Instant inSecondStage = newYearAt("11:30");

    // Rounds started less rounds completed: 3 - 1.
    EXPECT_EQ(entry.getStageReplays(0), 2);
    EXPECT_TRUE(entry.hasMissedCut(0));
    EXPECT_TRUE(entry.canBuyBackIntoStage(1, *info->config, inSecondStage));
    EXPECT_FALSE(entry.canBuyBackIntoStage(1, *info->config, newYearAt("12:01")));
    EXPECT_TRUE(info->hasEntered(*user, inSecondStage, 0));
    // Without an index the answer is no: at 11:30 stage 1 runs, and the entry has no record for
    // it.
    EXPECT_FALSE(info->hasEntered(*user, inSecondStage));
    EXPECT_TRUE(info->canUserViewTournament(*user, inSecondStage));
    EXPECT_FALSE(info->canUserViewTournament({}, inSecondStage));

    // A cut counts only once its stage is processed; until then there is nothing to buy back from,
    // though eliminatedStageIndex is still 0.
    entry.stages[0].processed = false;
    EXPECT_FALSE(entry.hasMissedCut(0));
    EXPECT_FALSE(entry.canBuyBackIntoStage(1, *info->config, inSecondStage));
}

TEST(FeatureRecords, BattleFiguresOverAllDivisions) {
    // The rank counts are distinct powers of two, so each sum tells which of them went into it.
    const auto battles = readRecord<BattleUserData>(R"({"activeEntries": {"b": {"division": "Pro"}}, "stats": {
        "Pro": {"finalRankCounts": {"0": 1, "1": 2, "25": 4, "26": 8}, "finalRoundCount": 3, "attempts": 15},
        "Rookie": {"finalRankCounts": {"1": 16}, "finalRoundCount": 16, "attempts": 16}}})");
    EXPECT_EQ(battles->getTotalWins(), 18);
    // Ranks 1 to 25, both ends included: 2 + 4 + 16. Ranks 0 and 26 stay out.
    EXPECT_EQ(battles->getTotalWinsAbove25(), 22);
    // The active entry counts as an attempt: 15 + 16 + 1 overall, and 15 + 1 for Pro.
    EXPECT_EQ(battles->getTotalAttempted(), 32);
    EXPECT_EQ(battles->getTotalAttemptedForDivision(DivisionType::Pro), 16);
    // Attempts less final rounds: 15 - 3 in Pro, 16 - 16 in Rookie.
    EXPECT_EQ(battles->getTotalEliminations(), 12);
}

TEST(FeatureRecords, CampaignIdsAndTotals) {
    EXPECT_EQ(CampaignUtils::getChallenge("c-3-2-7"), 7);
    // A part that is not a number gives -1, whereas a part that is not there throws.
    EXPECT_EQ(CampaignUtils::getLevel("c-x-2"), -1);
    EXPECT_THROW(CampaignUtils::getSubLevel("c-3"), Exception);
    const auto level = readRecord<CampaignProgressionItem>(R"({"id": "c-1", "type": "level"})");
    EXPECT_TRUE(level->hasEventId("c-1-2"));
    // A plain prefix test would take c-10-2 for an event of c-1; the id has to end at a dash.
    EXPECT_FALSE(level->hasEventId("c-10-2"));

    const auto campaign = readRecord<CampaignUserData>(R"({"unlockedChallenges": {
        "a": {"challengeId": "c-1-1-1", "maxStarsReached": 3, "timesPlayed": 1},
        "b": {"challengeId": "c-1-1-2", "maxStarsReached": 2, "timesPlayed": 4}, "c": {"challengeId": "c-2-1-1"}}})");
    EXPECT_EQ(campaign->getTotalStarsEarned(1), 5);
    EXPECT_TRUE(campaign->isLevelComplete(1));
    EXPECT_FALSE(campaign->isLevelComplete(2));
    EXPECT_EQ(campaign->getHighestOverallLevelAttempts(), 1);
}

TEST(FeatureRecords, ASeasonIsCompleteBeforeItsVaultIs) {
    const auto season = readRecord<RewardSeasonUserData>(R"({"points": 20, "activeEntry": {"stages": [
        {"stage": 0, "unlocked": true, "collectedStandardReward": true},
        {"stage": 1, "unlocked": true, "collectedStandardReward": true}, {"stage": 2}]}})");
    // A reference, because the config attached below must reach the season too: its total needs
    // the pointsRequired of the stages.
    auto& entry = *season->activeEntry;
    EXPECT_FALSE(entry.isRewardSeasonComplete());
    entry.config = readRecord<RewardSeasonConfig>(R"({"vaultIndex": 1,
        "stages": [{"pointsRequired": 100}, {"pointsRequired": 150}, {"pointsRequired": 200}]})");
    // With vaultIndex 1, the unlocked stages 0 and 1 complete the season, while stage 2 is still
    // locked and keeps the vault incomplete.
    EXPECT_TRUE(entry.isRewardSeasonComplete());
    EXPECT_FALSE(entry.isVaultAndRewardSeasonComplete());
    // The two unlocked stages and the points on hand: 100 + 150 + 20.
    EXPECT_EQ(season->getTotalSeasonPoints(), 270);
    EXPECT_FALSE(entry.hasUnclaimedStandardRewards());
    EXPECT_TRUE(entry.hasUnclaimedPremiumRewards());
}

TEST(FeatureRecords, AGroupOfMissionsPaysWhenEveryStepIsClaimed) {
    const auto config = readRecord<AchievementConfig>(R"({"startTime": "2026-01-01T10:00:00Z", "duration": "PT1H",
        "rewards": [{}], "items": [{"rewards": [{}]}, {"rewards": [{}, {}], "skipPrice": {}, "unlocksNext": true}]})");
    UserAchievement group = readRecord<AchievementUserData>(R"({"activeAchievements": {"daily": {"items": [
        {"state": "Achieved", "rewardClaimed": true}, {"state": "Failed"}]}}})")
                                ->activeAchievements.at("daily");
    group.config = config;
    // The JSON gives no itemIndex, so this relies on the items being numbered by their place when
    // they are read.
    for (auto& item : group.items) item.config = config->items.at(item.itemIndex);

    EXPECT_EQ(group.firstLockedItem(), &group.items[1]);
    EXPECT_TRUE(group.items[1].canSkip());
    EXPECT_TRUE(group.canUpgradeRewards());
    group.items[1].state = UserAchievement::Item::State::Achieved;
    // Achieving the last step is not enough; the group pays only after that step's own reward is
    // claimed.
    EXPECT_FALSE(group.hasRewardsToClaim());
    group.items[1].rewardClaimed = true;
    EXPECT_TRUE(group.hasRewardsToClaim());
    EXPECT_FALSE(group.canUpgradeRewards());
    // 11:00 is start plus duration. At that very moment the group has expired, but its config has
    // not.
    EXPECT_TRUE(group.isExpired(newYearAt("11:00")));
    EXPECT_FALSE(config->hasExpired(newYearAt("11:00")));
}

TEST(FeatureRecords, ACheckpointIsReachedWithItsLastWin) {
    auto run = *readRecord<UserCheckpointChallenge>(R"({"checkpointChallengeCohortId": "all", "wins": 2,
        "expirationTime": "2026-01-01T20:00:00Z", "refreshLifeTimeStart": "2026-01-01T10:00:00Z", "speedUps": ["PT15M", "PT15M"]})");
    auto seen = run;
    run.config = readRecord<CheckpointChallenge>(R"({"cohorts": {"all": {"lifeRefreshTime": "PT2H", "stages": {
        "last": {"gamesRequired": 5}, "first": {"gamesRequired": 2}}}}})");
    seen.totalResets = 1;
    // Equality looks at neither config nor totalResets, but it does look at wins, as the change to
    // 5 shows.
    EXPECT_EQ(run, seen);
    // With 2 wins the stage that needs 2 is behind, so the one that needs 5 is current.
    EXPECT_EQ(run.checkpointStage()->gamesRequired, 5);
    // 10:00 plus two hours, less two speed-ups of 15 minutes.
    EXPECT_EQ(run.refreshLifeTimeEnd(), newYearAt("11:30"));
    EXPECT_FALSE(run.isChallengeComplete(newYearAt("19:59")));
    EXPECT_TRUE(run.isChallengeComplete(newYearAt("20:00")));
    run.wins = 5;
    EXPECT_NE(run, seen);
    // No stage needs more than 5 wins, so none is left and the run is complete before it expires.
    EXPECT_FALSE(run.checkpointStage());
    EXPECT_TRUE(run.isChallengeComplete(newYearAt("19:59")));
}

TEST(FeatureRecords, AHeadToHeadChallengeClimbsByItsPoints) {
    auto entry =
        fromJson<H2HChallengeUserData::Entry>(R"({"h2hChallengeCohortId": "all", "points": 10, "multiplierIndex": 2})");
    EXPECT_FALSE(entry.allStagesCompleted());
    entry.config =
        readRecord<H2HChallenge>(R"({"cohorts": {"all": {"pointMultipliers": [{"multiplier": 1}, {"multiplier": 3}],
        "stages": {"b": {"stageId": "b", "pointsRequired": 30}, "a": {"stageId": "a", "pointsRequired": 10}}}}})");
    // 10 points have reached a, so b, which needs 30, is the one being climbed.
    EXPECT_EQ(entry.stage()->stageId, "b");
    EXPECT_EQ(entry.getPreviousStage(entry.stage())->stageId, "a");
    EXPECT_EQ(entry.multiplier(), std::nullopt);  // beyond the ladder
    EXPECT_EQ(entry.maxMultiplier(), 3);
    entry.points = 30;
    EXPECT_TRUE(entry.allStagesCompleted());
}
