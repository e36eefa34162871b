/*
 * Runs the match and tournament services against a scripted server: what it pushes and answers is
 * written as JSON, and what the services send is read back as text. Most tests push a schedule
 * first, since the service works from the tournaments it was last told of. A request stays pending
 * until the test answers or refuses it, in turn. Taking the commands also empties their list, so a
 * later check sees just what was sent since.
 */
#include "game/features/match/service/MatchService.h"
#include "game/features/tournaments/api/TournamentMatchSession.h"
#include "game/features/tournaments/service/TournamentService.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/User.h"
#include "tests/support/ScriptedServiceTest.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::SizeIs;
using testing::StartsWith;

class TournamentServiceTest : public ScriptedServiceTest {
protected:
    // Member initializers run before this body, so both services are on the link when the login
    // arrives. Of the two hidden tournaments, "gone" is missing from some schedules, which is what
    // one test relies on.
    TournamentServiceTest() { logInWith(R"({"id": "me", "clientSettings": {"hiddenTournamentIds": ["a", "gone"]}})"); }
    void schedule(const std::string& json) {
        pushNow("tournament", "TournamentScheduleUpdatedMessage", R"("scheduledTournaments": [)" + json + ']');
    }
    // Both tournaments carry the hash "h" and so share one table of prizes. His cohort's tier 2
    // reaches the minimum of 1, which adds 10 percent to the coins and 50 percent to the first
    // ball.
    void scheduleTwoOfOneTable() {
        const std::string rest =
            R"(, "userEligible": true, "divisionCohorts": {"Amateur": {"tier": 2}}, "config": {"rewardTableHash": "h",
            "divisions": [{"rewardTiers": [{"minTier": 1, "virtualRewardPercentAdjust": 10, "ballRewardPercentAdjusts": [50]}], "stages": [{"challengeInfo": [
            {"type": "TournamentChallengeStandardConfig"}, {"type": "TournamentChallengeStandardConfig"}]}]}]}})";
        schedule(R"({"id": "a")" + rest + R"(, {"id": "gone")" + rest);
    }
    void pushEvent(const std::string& members) {
        pushNow("match", "MatchEventsMessage", R"("events": [{"matchId": "m", )" + members + "}]");
    }

    MatchServiceApi& matches = link->add<MatchServiceApi, MatchService>();
    TournamentServiceApi& tournaments = link->add<TournamentServiceApi, TournamentService>();
};

// He isn't eligible for "x" in any case, so it shows when there is a way in: a required tournament
// that is itself scheduled, or a price for the unqualified. The wish to display it is not enough
// when the required one is unscheduled.
TEST_F(TournamentServiceTest, OneThatHeCannotEnterShowsOnlyWithAWayIn) {
    const auto needing = [](const std::string& id) {
        return R"("config": {"metadata": {"displayWhenIneligible": true}, "entryRequirements": [{"type": "TournamentFinishesRule", "tournamentIds": [")" +
               id + R"("]}]})";
    };
    const std::pair<std::string, bool> cases[] = {
        {R"("config": {})", false},
        {needing("a"), true},
        {needing("unscheduled"), false},
        {R"("qualificationStatus": "UNQUALIFIED_RANK", "config": {"divisions": [{"unqualifiedCost": {"price": 1}}]})",
         true}};
    for (const auto& [members, isShown] : cases) {
        schedule(R"({"id": "x", )" + members + R"(}, {"id": "a", "userEligible": true, "config": {}})");
        EXPECT_EQ(tournaments.doesTournamentExist("x"), isShown) << members;
    }
    // Four schedules without "gone" lead to one command, which drops it from the hidden ones and
    // keeps "a".
    EXPECT_THAT(takeCommands(), ElementsAre(HasSubstr(R"("hiddenTournamentIds":["a"])")));
}

TEST_F(TournamentServiceTest, ATableOfPrizesIsFetchedOnceAndScaledToHisCohort) {
    scheduleTwoOfOneTable();
    const auto refused = tournaments.getTournamentRewardsAndUpdateConfigIfNeeded("a");
    // A refusal must not be remembered as the table: the next call asks again, and that request is
    // the one answered below.
    refuseNext();
    EXPECT_NE(failureOf(refused), "not rejected");

    tournaments.getTournamentRewardsAndUpdateConfigIfNeeded("a").done();
    answerNext(R"({"tournamentConfig": {"rewardTableHash": "h", "divisions": [{"rewardPreview": {"rewards": [
        {"coins": 100, "cueBallDefn": {"cueBalls": [{"amount": 7}, {"amount": 7}]}}]}}]}})");
    // Resolved at once and without an answer, because the table for "h" is already there.
    const auto second = tournaments.getTournamentRewardsAndUpdateConfigIfNeeded("gone");
    ASSERT_EQ(second.state(), PromiseState::resolved);
    const auto& prize = second.value()->divisions[0]->scaledRewardPreview.rewards.at(0);
    // 100 and 10 percent make 110. Half as much again of 7 is 10.5, rounded to 11. The second ball
    // has no percentage of its own and stays at 7.
    EXPECT_EQ(prize.coins, 110);
    EXPECT_EQ(prize.cueBallDefn->cueBalls[0].amount, 11);
    EXPECT_EQ(prize.cueBallDefn->cueBalls[1].amount, 7);
}

TEST_F(TournamentServiceTest, APlayIsFollowedFromItsStartToItsEnd) {
    scheduleTwoOfOneTable();
    EXPECT_EQ(failureOf(tournaments.playEvent("a", DivisionType::Pro, 0, false, 0, false)), "Unknown division Pro");
    const auto& updates = listenTo<TournamentMatchSessionUpdatedEvent>();
    tournaments.playEvent("a", DivisionType::Amateur, 0, false, 0, false).done();
    answerNext(R"({"matchInfo": {"id": "m", "players": [{"userId": "me"}]}})");
    // Throws away what the start has sent, so that the list at the end holds the shot and the
    // farewell alone.
    takeCommands();
    pushEvent(
        R"("type": "TournamentMatchStartedEvent", "scorecard": {"playerScorecard": {"challengeScores": [{"challengeCompleted": true}]}})");
    pushEvent(R"("type": "TournamentChallengeStartedEvent", "challengeIndex": 1)");
    pushEvent(R"("type": "TournamentChallengeInputStartedEvent", "challengeIndex": 1, "shotIndex": 4)");
    const auto session = tournaments.getCurrentMatchSession();
    EXPECT_EQ(session->tournamentScorecard->getCurrentChallengeIndex(), 1);

    // The shot index 4 is not among these arguments; it comes from the input event pushed above,
    // so that event has to arrive before the action is made.
    tournaments
        .sendShotTakenAction(tournaments.getShotTakenAction(
            "cueball_1", TournamentUserShotTakenAction::ShotResult::OBJECTIVE_COMPLETE, {}, {}, {}, 1, {}))
        .done();
    EXPECT_TRUE(session->hasTakenShotThisChallenge());
    pushEvent(R"("type": "TournamentMatchCompleteEvent")");
    pushEvent(R"("type": "TournamentChallengeStartedEvent")");
    // Five events were pushed, the last of them after the match had ended, and three updates are
    // expected in all.
    EXPECT_THAT(updates, SizeIs(3));
    EXPECT_THAT(takeCommands(),
                ElementsAre(AllOf(HasSubstr(R"("stageIndex":1,"shotIndex":4)"), HasSubstr("OBJECTIVE_COMPLETE")),
                            StartsWith("StopMatchSubscription")));
}

TEST_F(TournamentServiceTest, HisRowsAreFetchedEightAtATimeAndAMissingOneIsRemembered) {
    for (int i = 0; i < 10; ++i) tournaments.getTournamentEntry(std::to_string(i)).done();
    // The ten calls are gathered and sent within these frames: eight ids in one command and two in
    // the next.
    frames(30);
    EXPECT_THAT(takeCommands(), SizeIs(2));
    answerNext(R"({"tournamentEntries": {"0": {"rank": 3}}})");
    EXPECT_EQ(tournaments.getTournamentEntry("0").value()->rank, 3);
    // "1" was asked for together with "0" but is missing from the answer. It resolves to nothing,
    // and is neither rejected nor left pending.
    ASSERT_EQ(tournaments.getTournamentEntry("1").state(), PromiseState::resolved);
    EXPECT_FALSE(tournaments.getTournamentEntry("1").value());
}

}  // namespace
