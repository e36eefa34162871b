/*
 * Plays fast break matches between two peers and reads from their events how clocks, points and
 * the tie-break work out. SetUp seats both and leaves them aiming at turn 0. From there play sends
 * a string of turns through shot, and outcome judges the match by the end of ann's new events.
 * Reading events uses them up, so the order of these reads matters. The table of games takes the
 * same path for each row, and some rows go on into a second stage.
 */
#include <gmock/gmock.h>

#include "game/online/models/RewardGrant.h"
#include "tests/support/MatchPeer.h"

using enum H2HShotResult;

namespace {

// The first tour: three balls, ten shots, a fee of 50.
class FastBreakTest : public testing::Test {
protected:
    void SetUp() override {
        ann.join("fastbreak-1");
        bob.join("fastbreak-1");
        ASSERT_EQ(ann.response() + bob.response(), "matchmatch");
        ann.sitDown();
        bob.sitDown();
        ASSERT_EQ(ann.events(), "started stage | input(me 0) input(other 0)");
        server.run(5);  // they aim
    }

    // It costs one point, and one more for each scratch. The balls go down with the one that clears the table.
    static H2HUserShotTakenAction shot(MatchPeer& peer, int index, H2HShotResult result = CONTINUE_TURN,
                                       int scratches = 0) {
        H2HUserShotTakenAction made = peer.shot(index, result);
        SimultaneousH2HShotProgress& record = made.fastbreakShotInfo.emplace().shotResult;
        // One entry for each scratch, then one for the shot itself: with one scratch that makes
        // two entries and a total of 2. The three sunk balls of a clearing shot are listed too but
        // add nothing to the total.
        record.penalties.assign(static_cast<std::size_t>(scratches), {SimultaneousH2HPenalty::Type::ScratchedBall});
        record.penalties.push_back({SimultaneousH2HPenalty::Type::TakeShot});
        if (result == OBJECTIVE_COMPLETE)
            record.penalties.insert(record.penalties.end(), 3, {SimultaneousH2HPenalty::Type::SunkTargetBall});
        record.totalPenaltyThisShot = 1 + scratches;
        return made;
    }
    // A letter a turn: m misses, s scratches, t runs out of time, c clears the table.
    void play(MatchPeer& peer, const std::string& turns) {
        int index = 0;
        for (const char turn : turns) {
            // For t the bare action goes out, without fastbreakShotInfo. The last argument is true
            // for s, which becomes one scratch. A refused turn ends play only, not the test that
            // called it.
            ASSERT_TRUE(peer.act(
                turn == 't' ? peer.action<H2HUserShotTakenAction>(index)
                            : shot(peer, index, turn == 'c' ? OBJECTIVE_COMPLETE : CONTINUE_TURN, turn == 's')));
            ++index;
            // The next turn is refused while the balls roll, and four seconds let them stop.
            server.run(4);
        }
    }
    // Who has won, as the last events say.
    std::string outcome() {
        // Uses up the events, so a second call judges only what came in between.
        const std::string events = ann.events();
        if (events.ends_with("stageEnd stage")) return "tie-break";
        if (!events.ends_with("ELIMINATED)")) return events.ends_with("ACTIVE)") ? "draw" : "open";
        // The name in end(...) is the winner's, though the word after it speaks of the loser: read
        // from ann's side, me means that ann has won.
        return events.ends_with("end(me ELIMINATED)") ? "ann" : "bob";
    }

    TestServer server;
    MatchPeer ann{server.peer({}, "veteran")}, bob{server.peer({}, "veteran")};
};

TEST_F(FastBreakTest, TheFirstClocksStartTogetherAndTheNextTurnWaitsForTheBalls) {
    EXPECT_EQ(ann.info.maxAllowedShots, 10);
    ann.act(ann.action<UserShotReadyAction>(0));
    EXPECT_EQ(ann.events(), "");
    // Only when the second player is ready too do both clocks start, and input opens three seconds
    // later.
    bob.act(bob.action<UserShotReadyAction>(0));
    EXPECT_EQ(ann.events(), "timer timer");
    EXPECT_EQ(ann.last<H2HInputTimerStartedEvent>().inputStartTime, server.now() + Duration::fromSeconds(3));

    ASSERT_TRUE(ann.act(shot(ann, 0)));
    EXPECT_FALSE(ann.act(shot(ann, 1)));
    server.run(3.9);
    EXPECT_EQ(ann.events(), "shot done");
    server.run(0.2);
    EXPECT_EQ(ann.events(), "input(me 1)");
}

TEST_F(FastBreakTest, RefusesAShotThatDoesNotAddUp) {
    using Shot = H2HUserShotTakenAction;
    const std::function<void(Shot&)> faults[] = {
        [](Shot& shot) { shot.fastbreakShotInfo.reset(); },
        [](Shot& shot) { shot.fastbreakShotInfo->shotResult.totalPenaltyThisShot = -5; },
        [](Shot& shot) { shot.fastbreakShotInfo->shotResult = {}; },
        [](Shot& shot) { shot.fastbreakShotInfo->tieBreakerDistance = -1; },
        [](Shot& shot) { shot.stageIndex = 1; },
        [](Shot& shot) { shot.result = OBJECTIVE_COMPLETE; },
        [this](Shot& shot) { shot.userId = bob.id(); },
    };
    for (const auto& fault : faults) {
        Shot wrong = shot(ann, 0);
        fault(wrong);
        EXPECT_FALSE(ann.act(wrong)) << &fault - faults;
    }
    // The same shot unspoilt is accepted, so the faults were the cause and the refusals did not
    // use up the turn.
    EXPECT_TRUE(ann.act(shot(ann, 0)));
}

TEST_F(FastBreakTest, TwoWhoNeverShootDrawAndGetTheirStakesBack) {
    server.run(20 * 60);
    ASSERT_EQ(outcome(), "draw");
    for (const MatchLeaderboardEntry& row : ann.last<H2HMatchCompleteEvent>().results) {
        EXPECT_EQ(row.fastbreakStageResults.at(0).score, 20);
        EXPECT_TRUE(row.fastbreakStageResults.at(1).tiebreaker);
    }
    const User user = server.user(bob.id());
    const auto isOfMatch = [](const auto& grant) { return dynamic_cast<H2HMatchRewardGrant*>(grant.get()); };
    const auto grant = std::ranges::find_if(user.rewards->rewardsToClaim, isOfMatch);
    ASSERT_NE(grant, user.rewards->rewardsToClaim.end());
    EXPECT_EQ(isOfMatch(*grant)->h2HRewardsDefn.purse, 50);
}

TEST_F(FastBreakTest, GoesOnAfterTheServersRestart) {
    play(ann, "s");
    server.restart();
    for (MatchPeer* const peer : {&ann, &bob}) {
        peer->restart();
        peer->sitDown();
    }
    EXPECT_EQ(ann.events(), "started stage | away | back | input(me 1) input(other 0)");
    const PlayerState& state = ann.last<H2HStageStartedEvent>().playerStates->at(ann.id());
    // The scratch before the restart cost 1 + 1 = 2, and that record must survive.
    EXPECT_EQ(state.fastbreakShotInfo.at(0).shotResult.totalPenaltyThisShot, 2);
    EXPECT_EQ(state.lastShotTakenActionIndex, 0);
    EXPECT_TRUE(ann.act(shot(ann, 1)));
}

// A row of the verdict table. The distances are read only when a result after the tie-break is
// given; an empty one stands for a ball that missed the cushion.
struct Game {
    const char *name, *anns, *bobs, *outcome;
    std::optional<float> annsDistance = {}, bobsDistance = {};
    const char* afterTieBreak = "";
    friend void PrintTo(const Game& game, std::ostream* out) { *out << game.name; }
};

// m and c cost 1 and s costs 2, so in the first row 3 points lose to 2. After two misses bob can
// still clear for 3 and tie; after a miss and a timeout he cannot, so a timeout costs more than 1.
// Ten misses against nine and a scratch are 10 to 11 and still a tie-break, since points do not
// decide when neither clears the table.
const Game games[] = {
    {"FewerPoints", "mmc", "mc", "bob"},
    {"TheOtherCanStillTie", "mmc", "mm", "open"},
    {"TheOtherCannotCatchUp", "mmc", "mt", "ann"},
    {"TheOtherWasBehindAlready", "ss", "mmc", "bob"},
    {"OutOfShotsAgainstOneWhoStillPlays", "mmmmmmmmmm", "ssssss", "open"},
    {"EqualPointsAndTheNearerBall", "mmc", "sc", "tie-break", 0.2f, 0.1f, "bob"},
    {"NobodyClearsAndOneMissesTheCushion", "mmmmmmmmmm", "mmmmmmmmms", "tie-break", 0.9f, {}, "ann"},
    {"BothMissTheCushion", "c", "c", "tie-break", {}, {}, "draw"},
};

class FastBreakVerdicts : public FastBreakTest, public testing::WithParamInterface<Game> {};

TEST_P(FastBreakVerdicts, FollowThePoints) {
    const Game& game = GetParam();
    play(ann, game.anns);
    play(bob, game.bobs);
    ASSERT_EQ(outcome(), game.outcome);
    if (!*game.afterTieBreak) return;
    for (MatchPeer* const peer : {&ann, &bob}) {
        EXPECT_EQ(ann.events(), "") << "both read the instructions first";
        auto ready = peer->action<H2HUserStageReadyAction>();
        ready.stageIndex = 1;
        ASSERT_TRUE(peer->act(ready));
    }
    for (const auto& [peer, distance] : {std::pair(&ann, game.annsDistance), {&bob, game.bobsDistance}}) {
        H2HUserShotTakenAction lag = peer->shot(0, OBJECTIVE_COMPLETE);
        lag.stageIndex = 1;
        // A blank result would be refused in the first stage; here the distance is what counts.
        lag.fastbreakShotInfo = {{}, distance};
        ASSERT_TRUE(peer->act(lag));
    }
    server.run(4);
    EXPECT_EQ(outcome(), game.afterTieBreak);
}

INSTANTIATE_TEST_SUITE_P(FastBreak, FastBreakVerdicts, testing::ValuesIn(games),
                         [](const auto& each) { return each.param.name; });

}  // namespace
