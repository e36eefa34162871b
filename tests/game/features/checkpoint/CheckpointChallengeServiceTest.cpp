/*
 * Checks that a checkpoint run is withheld until the configuration of its challenge is known, and
 * that saving it skips what has already been saved. The run comes with the user's data, its
 * configuration in a later push, and one update event marks the moment both are there.
 */
#include "game/features/checkpoint/service/CheckpointChallengeService.h"
#include "tests/support/ScriptedServiceTest.h"

namespace {

using testing::SizeIs;

using CheckpointChallengeServiceTest = ScriptedServiceTest;

TEST_F(CheckpointChallengeServiceTest, ARunWaitsForItsChallengeAndIsSavedAsSeenOnce) {
    auto& challenges = link->add<CheckpointChallengeServiceApi, CheckpointChallengeService>();
    logInWith("{}");
    const auto& updates = listenTo<UserCheckpointChallengeDataUpdatedEvent>();
    sideband(R"({"checkpointChallenges": {"activeCheckpointChallenges":
        {"c": {"checkpointChallengeId": "c", "wins": 2, "expirationTime": "2999-01-01T00:00:00Z"}}}})");
    EXPECT_FALSE(challenges.getUserCheckpointChallenge("c"));
    pushNow("checkpointchallenge", "CheckpointChallengeDataUpdatedMessage",
            R"("updatedCheckpointChallengeData": {"configs": [{"id": "c"}]})");
    EXPECT_THAT(updates, SizeIs(1));
    const UserCheckpointChallenge run = challenges.getUserCheckpointChallenge("c").value();
    EXPECT_TRUE(run.config);

    // Pairs of bonus lives and expected commands: the first save is sent, the same value again is
    // not, and a changed value is. Only a sent command can be answered.
    for (const auto& [bonusLives, saves] : {std::pair{1, 1}, {1, 0}, {2, 1}}) {
        challenges.saveCheckpointChallengeData(run, bonusLives).done();
        ASSERT_THAT(takeCommands(), SizeIs(saves));
        if (saves) answerNext();
    }
    EXPECT_EQ(challenges.getCheckpointChallengeSaveData("c")->userCheckpointChallenge, run);
}

}  // namespace
