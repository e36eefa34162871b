#include "game/features/battles/api/BattleMatchSession.h"
#include "game/features/battles/api/BattleShotReport.h"
#include "game/features/battles/service/BattleService.h"
#include "game/features/match/service/MatchService.h"
#include "tests/support/ScriptedServiceTest.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

class BattleServiceTest : public ScriptedServiceTest {
protected:
    BattleServiceTest() {
        logInWith(R"({"id": "me", "match": {"activeMatches": {"t": {"matchId": "m"}}},
            "battle": {"activeEntries": {"b": {"battleId": "b", "activeMatch": {"matchToken": "t"}}}}})");
        schedule(R"({"id": "b", "config": {"rewardTableHash": "h", "stages": [{}, {}], "divisions": [{
            "stages": [{"type": "SixBallChallengeStageConfig", "cutLine": 5}, {"type": "TargetChallengeStageConfig"}],
            "rewardPreview": {"rewards": [{"maxRank": 1, "coins": 90}, {"maxRank": 5, "coins": 10}]}}]}})");
    }
    void schedule(const std::string& battlesJson) {
        pushNow("battle", "BattleScheduleUpdatedMessage", R"("scheduledBattles": [)" + battlesJson + ']');
    }
    void play() {
        battles.playJoinedEvent("b").done();
        answerNext(R"({"id": "m", "players": [{"userId": "me"}]})");
        for (std::size_t open = takeCommands().size() - 1; open > 0; --open) answerNext();
    }

    MatchServiceApi& matches = link->add<MatchServiceApi, MatchService>();
    BattleServiceApi& battles = link->add<BattleServiceApi, BattleService>();
};

TEST_F(BattleServiceTest, TheScheduleIsCompletedWithWhatCameBefore) {
    const auto& updates = listenTo<BattleScheduleUpdatedEvent>();
    schedule(
        R"({"id": "b", "state": "ACTIVE"}, {"id": "never-told"}, {"id": "c", "config": {"rewardTableHash": "h", "divisions": [{}]}})");
    const auto scheduled = updates.back().scheduledBattles;
    ASSERT_THAT(scheduled, SizeIs(2));
    EXPECT_TRUE(scheduled[0]->config->isActive());
    EXPECT_TRUE(scheduled[1]->config->hasRewardsDefined());
    schedule("");
    schedule(R"({"id": "b"})");
    EXPECT_THAT(updates.back().scheduledBattles, IsEmpty());
}

TEST_F(BattleServiceTest, AStagesResultsDecideWhoGoesOnAndWithWhichPrize) {
    const struct {
        int stage;
        const char* row;
        bool isOut;
        int coins;
    } cases[] = {{0, R"({"userId": "me", "rank": 5})", false, 10},
                 {1, R"({"userId": "me", "rank": 9})", false, 0},
                 {0, R"({"userId": "me", "rank": 6})", true, 0},
                 {0, R"({"userId": "me"})", true, 0},
                 {0, R"({"userId": "other", "rank": 1})", true, 0}};
    for (const auto& [stage, row, isOut, coins] : cases) {
        play();
        pushNow("battle", "MatchEventsMessage",
                R"("events": [{"type": "BattleStageResultsEvent", "matchId": "m", "stageIndex": )" +
                    std::to_string(stage) + R"(, "stageLeaderboard": {"maxAdvancingRank": 5, "rows": [)" + row +
                    "]}}]");
        const auto session = battles.getCurrentMatchSession();
        EXPECT_THAT(*session->receivedMatchEvents, SizeIs(1)) << row;
        EXPECT_EQ(session->isEliminated, isOut) << row;
        EXPECT_EQ(session->rewardToClaim ? session->rewardToClaim->coins : 0, coins) << row;
        EXPECT_EQ(battles.isUserEliminated("b", BattleUserData::ActiveMatchData()), isOut) << row;
    }
}

TEST_F(BattleServiceTest, ShotsTakeTheFormOfTheirStageAndACueBallIsReportedOnce) {
    play();
    for (const int stage : {0, 1}) {
        battles.sendAimOrCueBallUpdatedActionIfNeeded("cueball_2", stage).done();
        battles.sendAimOrCueBallUpdatedActionIfNeeded("cueball_2", stage).done();
        battles.sendShotTakenAction("cueball_2", stage, {}, nullptr).done();
    }
    EXPECT_THAT(takeCommands(), ElementsAre(HasSubstr("PoolBattleAimOr"), HasSubstr("PoolBattleUserShotAction"),
                                            HasSubstr("PoolBattleAimOr"), HasSubstr("TargetChallengeUserShotAction")));
}

}  // namespace
