/*
 * Plays whole eight-ball matches between two clients of a test server and compares what each
 * client hears with exact event strings. SetUp() pairs ann and bob and brings them to ann's first
 * input; a test then sends actions, moves the server's clock with run() and reads events() from
 * both sides. In these strings "me" and "other" are relative to the reader, the number is a count
 * of that player's own inputs, and the name in end(...) is the winner's. Most matches finish in
 * expectWinner(), which claims the rewards of both and checks exact balances, so the amounts in
 * makePlayer() and the expected totals must change together.
 */
#include <gmock/gmock.h>

#include "engine/base/Exception.h"
#include "engine/data/Duration.h"
#include "game/features/chat/api/ChatCommands.h"
#include "game/features/chat/api/ChatMessage.h"
#include "game/features/h2h/api/BonusEarned.h"
#include "game/features/h2h/api/H2HActions.h"
#include "game/features/h2h/api/H2HMatchEvents.h"
#include "game/features/h2h/api/H2HShotResult.h"
#include "game/features/inventory/api/InventoryCommands.h"
#include "game/features/match/api/MatchCommands.h"
#include "game/features/match/api/MatchEvent.h"
#include "game/features/match/api/MatchTopicMessages.h"
#include "game/features/match/api/MatchUserData.h"
#include "game/features/match/api/UserMatchAction.h"
#include "game/features/rewards/api/ClaimGlobalRewardGrantsCommand.h"
#include "game/online/accounts/UserCommands.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/MysteryBoxUserData.h"
#include "game/online/models/RewardGrant.h"
#include "game/online/models/RewardedItem.h"
#include "game/online/models/User.h"
#include "game/online/models/UserSummary.h"
#include "server/features/Rewards.h"
#include "tests/support/MatchPeer.h"
#include "tests/support/Peer.h"
#include "tests/support/TestServer.h"

using enum H2HShotResult;

namespace {

// Ann hosts and has the break.
class TurnMatchTest : public testing::Test {
protected:
    // The order matters: ann joins first and so becomes the host whom the tests rely on. She is
    // told of the stage as soon as she sits down, but the input for the break starts only when bob
    // sits down too.
    void SetUp() override {
        ann.join("eightball-3");
        bob.join("eightball-3");
        ASSERT_EQ(ann.response() + bob.response(), "matchmatch");
        ann.sitDown();
        ASSERT_EQ(ann.events(), "started stage");
        bob.sitDown();
        ASSERT_EQ(ann.events(), "input(me 0 hand)");
        ASSERT_EQ(bob.events(), "started stage | input(other 0 hand)");
        // NobodyPlaysFasterThanBallsRoll counts on these five seconds, so another value here
        // changes the number of shots it may expect.
        server.run(5);  // she aims
    }

    // Gives both players the same known start. The 1000 coins and 70 trophies are the base of each
    // total checked later, and the single cue ball is what HisLastCueBallLastsTheMatch uses up.
    static void makePlayer(User& user) {
        user.mysteryBoxUserData->entries.clear();
        user.numberOfPinsEarned = 0;
        user.globalProgress->virtualCoins = 1000;
        user.h2hUserData->getTour(TourType::eightball).getTourEntry(3).trophies = 70;
        user.inventory->selectedBag().selectedCueId = "cue_5";  // 37 s at level 3
        user.inventory->selectedBag().selectedCueBallId = "cueball_2";
        user.inventory->cueBalls.at("cueball_2")->quantity = 1;
    }
    // Coins and trophies, once all is claimed.
    std::pair<std::int64_t, int> claim(MatchPeer& peer) {
        // Grant 1 is asked for twice on purpose: callers compare exact totals, so a grant that
        // paid twice would show. The user is read only after the claim, when no trace of an active
        // match may be left.
        peer.run<ClaimGlobalRewardGrantsCommand>({GrantReason::h2hMatch, {1, 1, 2}});
        const User user = server.user(peer.id());
        EXPECT_FALSE(user.h2hUserData->activeMatch);
        EXPECT_TRUE(user.matchUserData->activeMatches.empty());
        return {user.globalProgress->virtualCoins,
                user.h2hUserData->getTour(TourType::eightball).entries.at(3).trophies};
    }
    // Both began with 1000 coins and paid a stake of 200. The winner's purse of 400 makes 800 +
    // 400 = 1200, while the loser stays at 800. For trophies, 70 + 14 would be 84 but stops at 80,
    // and the loser drops from 70 to 68.
    void expectWinner(MatchPeer& winner, MatchPeer& loser) {
        EXPECT_EQ(claim(winner), std::pair(std::int64_t{1200}, 80));  // 14 more, up to the tour's cap
        EXPECT_EQ(claim(loser), std::pair(std::int64_t{800}, 68));
    }
    void skipEvents() { ann.events(), bob.events(); }
    // Starts a peer's client anew and finds the match again the way a client must: the login's
    // user gives the match token, the token leads to the match id, and the id opens the
    // subscription. It stops before the ready action, so that a test can let something happen
    // between the snapshot and ready(). The last check shows that having been ready before the
    // restart doesn't count.
    void startAgain(MatchPeer& peer) {
        peer.restart();
        const User& user = *peer.login.user;
        const std::string id =
            user.matchUserData->activeMatches.at(user.h2hUserData->activeMatch.value().matchToken).matchId;
        EXPECT_EQ(peer.run<GetMatchInfoCommand>({id}).hostPlayerId, ann.id());
        peer.run<StartMatchSubscriptionCommand>({id});
        EXPECT_EQ(peer.events(), "started stage");
        EXPECT_FALSE(peer.last<H2HStageStartedEvent>().readyOrTimedOutUserIds.contains(peer.id()));
    }
    static void ready(MatchPeer& peer) { EXPECT_TRUE(peer.act(peer.action<H2HUserStageReadyAction>())); }

    // The server is declared before the peers because their initializers use it; members are
    // destroyed in reverse, so it also outlives them.
    TestServer server;
    MatchPeer ann{server.peer(makePlayer, "veteran")}, bob{server.peer(makePlayer, "veteran")};
};

// Follows one match through all its stages: timer, aim, two shots of ann's, bob's losing shot, the
// delayed end, the claims, the statistics and at last the day when the match is forgotten.
TEST_F(TurnMatchTest, AMatchFromTheBreakToItsPurse) {
    ann.act(ann.action<UserShotReadyAction>());
    EXPECT_EQ(ann.events() + bob.events(), "timertimer");
    const auto& timer = ann.last<H2HInputTimerStartedEvent>();
    EXPECT_EQ((timer.inputEndTime - timer.inputStartTime).totalSeconds(), 45 + 7);

    MatchPlayerStateUpdateMessage aim;
    aim.matchId = ann.info.id;
    // Ann puts bob's id into her own aim. Bob must still receive it under ann's id, which shows
    // that the sender is taken from the connection and not from the message.
    aim.update.userId = bob.id();
    ann.send("match", aim);
    ann.act(ann.action<H2HCallShotAction>());
    // Nothing stands before the slash: aims and called shots go to the opponent and aren't echoed
    // to their sender.
    EXPECT_EQ(ann.events() + "/" + bob.events(), "/aim | action");
    EXPECT_EQ(bob.last<MatchPlayerStateUpdatedEvent>().update.userId, ann.id());

    auto pot = ann.shot(0, CONTINUE_TURN);
    pot.shotStats = {.ballsPocketed = 2, .solidsPocketed = 2, .isBreak = true};
    ann.act(pot);
    EXPECT_EQ(ann.events(), "shot done input(me 1)");
    // The next input is announced at once, but its timer start lies six seconds ahead. Ann may
    // shoot before that, as the next line does.
    EXPECT_EQ(*ann.last<H2HInputStartedEvent>().timerStartTime - server.now(), Duration::fromSeconds(2 + 4));
    ann.act(ann.shot(1, END_TURN_BALL_IN_HAND));
    // Ann sent no ready action for her second shot, so the shot itself brings the timer event
    // first. Bob's input is number 0 although ann has had two, since inputs are counted for each
    // player separately.
    EXPECT_EQ(bob.events(), "shot done input(other 1) | timer shot done input(me 0 hand)");

    bob.act(bob.shot(0, LOSE_GAME));
    EXPECT_EQ(bob.events(), "timer shot done");
    EXPECT_EQ(bob.sideband.rewardsAdded->size(), 1) << "the loser's results wait for a grant too";
    // The result is settled with the shot, but the end of the stage is announced about four
    // seconds later; the events read just before this must not contain it yet.
    server.run(4.1);
    EXPECT_EQ(bob.events(), "stageEnd end(other ELIMINATED)");
    // Winning alone pays nothing: ann still has 1000 - 200 = 800 coins until her grant is claimed.
    EXPECT_EQ(server.user(ann.id()).globalProgress->virtualCoins, 800);
    expectWinner(ann, bob);
    const User winner = server.user(ann.id()), loser = server.user(bob.id());
    EXPECT_EQ(winner.mysteryBoxUserData->entries.at(0).id, "reward.mysterybox.tier-3.bronze");
    EXPECT_TRUE(loser.mysteryBoxUserData->entries.empty());
    EXPECT_EQ(std::pair(winner.numberOfPinsEarned, loser.numberOfPinsEarned), std::pair(2, 1));
    EXPECT_EQ(bob.run<UserSummaryCommand>({{ann.id()}}).userSummaries.at(ann.id())->gameplayStats.ballsPocketedOnBreak,
              2);

    // A finished match can be asked for only for a while. Two days later even one of its own
    // players gets NOT_FOUND.
    server.jump(Duration::fromDays(2));
    EXPECT_EQ(ann.refusalOf<GetMatchInfoCommand>({ann.info.id}), "NOT_FOUND");
}

// Limits what one player can push to the other, by number and by size, without losing the shots
// that decide the match or the opponent's session.
TEST_F(TurnMatchTest, AFloodDoesNotReachTheOpponent) {
    MatchPlayerStateUpdateMessage aim;
    aim.matchId = ann.info.id;
    for (int i = 0; i < 300; ++i) {
        ann.send("match", aim);
        ann.act(ann.action<H2HCallShotAction>());
    }
    // Counting the letter 'a' counts messages, since "aim" and "action" have one each. Of the 600
    // sent, 499 arrive, and the ready action named in the message makes 500.
    EXPECT_EQ(std::ranges::count(bob.events(), 'a'), 499) << "each is an aim or an action; one told that she is ready";
    // Eleven seconds are enough for the allowance to recover. They also start ann's timer without
    // a ready action, which is why "timer" comes before the new aim.
    server.run(11);
    ann.send("match", aim);
    EXPECT_EQ(bob.events(), "timer | aim");

    auto large = ann.action<H2HCueBallPlacedAction>();
    // 60 << 10 is 61,440 characters, so 200 of these come to nearly 12 MB.
    large.endState.text = toJson(std::string(60 << 10, 'x'));
    for (int i = 0; i < 200; ++i) ann.act(large);
    EXPECT_TRUE(ann.act(ann.shot(0, END_TURN))) << "what counts still gets through";
    server.run(1);
    bob.cut();
    // RESUMED means that bob kept his session. Had the flood piled up for him without a bound, he
    // could not be sure to get the shot afterwards.
    EXPECT_EQ(bob.resume(), SessionStatus::RESUMED);
    EXPECT_THAT(bob.events(), testing::HasSubstr("shot done"));

    // Ann spends her allowance once more and leaves. Bob then meets carl, whose first aim must
    // arrive although bob has just been flooded.
    for (int i = 0; i < 600; ++i) ann.send("match", aim);
    ann.act(ann.action<UserForfeitMatchAction>());
    server.run(1);
    MatchPeer carl{server.peer(makePlayer, "veteran")};
    carl.join("eightball-3"), bob.join("eightball-3");
    ASSERT_EQ(carl.response() + bob.response(), "matchmatch");
    carl.sitDown(), bob.sitDown();
    bob.events();
    aim.matchId = carl.info.id;
    carl.send("match", aim);
    EXPECT_EQ(bob.events(), "aim") << "what the one has sent doesn't count against the next";
}

// Sends one wrong action after another at the same input. Each must be answered as not processed,
// and the check after them shows that neither player heard anything. The shot accepted at the end
// proves that the refusals left the input open.
TEST_F(TurnMatchTest, WhatDoesNotFitIsNotProcessedAndNobodyHearsOfIt) {
    MatchPeer stranger{server.peer()};
    // With ann's match info the stranger can build actions that look right in all but the sender.
    stranger.info = ann.info;
    // Spoils a single property of an otherwise acceptable shot, so that a refusal can come only
    // from that property. The same base with another settle time is accepted further down.
    const auto changed = [&](auto change) {
        auto shot = ann.shot(0, LOSE_GAME);
        change(shot);
        return shot;
    };
    EXPECT_FALSE(bob.act(bob.shot(0, LOSE_GAME))) << "out of turn";
    EXPECT_FALSE(bob.act(ann.shot(0, LOSE_GAME))) << "in another's name";
    EXPECT_FALSE(bob.act(ann.action<UserForfeitMatchAction>()));
    EXPECT_FALSE(stranger.act(ann.shot(0, LOSE_GAME)));
    EXPECT_FALSE(stranger.run<StartMatchSubscriptionCommand>({ann.info.id}).processed);
    EXPECT_EQ(stranger.refusalOf<GetMatchInfoCommand>({ann.info.id}), "NOT_FOUND");
    EXPECT_FALSE(ann.act(ann.shot(1, LOSE_GAME)));
    EXPECT_FALSE(ann.act(ann.shot(0, OBJECTIVE_COMPLETE)));
    EXPECT_FALSE(ann.act(changed([](auto& shot) { shot.shotSettleTime = -1; })));
    EXPECT_FALSE(ann.act(changed([](auto& shot) { shot.shotStats = {.bankShots = 1000}; })));
    EXPECT_FALSE(ann.act(changed([](auto& shot) { shot.endState = {}; })));
    EXPECT_FALSE(ann.act(ann.action<H2HDebugSetStateAction>()));
    auto call = ann.action<H2HCallShotAction>();
    // A table has six pockets, numbered 0 to 5, so 6 is the first index outside.
    call.pocketIndex = 6;
    EXPECT_FALSE(ann.act(call));
    EXPECT_EQ(ann.events() + bob.events(), "");

    // A huge settle time is accepted but must not delay the end for as long as it says: the match
    // is over within the next 40 seconds.
    EXPECT_TRUE(ann.act(changed([](auto& shot) { shot.shotSettleTime = 1e300; })));
    EXPECT_FALSE(ann.act(ann.shot(0, LOSE_GAME))) << "a second time";
    server.run(40);
    EXPECT_EQ(bob.events(), "timer shot done | stageEnd end(me ELIMINATED)");
}

// Covers both ways to lose a turn: ann sends a shot with no content, bob sends nothing at all.
// Either way the opponent gets the ball in hand.
TEST_F(TurnMatchTest, ATurnPassesWithAnEmptyShotOrInSilence) {
    ann.act(ann.action<UserShotReadyAction>());
    auto empty = ann.action<H2HUserShotTakenAction>();
    // The claimed win is worthless without the rest of the shot; bob hears "missed" and gets the
    // next input.
    empty.result = WIN_GAME;
    ann.act(empty);
    EXPECT_EQ(bob.events(), "timer | missed");
    server.run(2);
    EXPECT_EQ(bob.events(), "input(me 0 hand)");
    server.run(12);
    EXPECT_EQ(bob.events(), "timer");
    // After bob's timer event come his 52 seconds and some ten more in which a late shot could
    // still arrive. At 62.9 seconds nothing may have happened yet; by 65 the turn has passed back
    // to ann, whose second input is number 1.
    server.run(1 + 52 + 9.9);
    EXPECT_EQ(bob.events(), "");
    server.run(2.1);
    EXPECT_EQ(bob.events(), "missed | input(other 1 hand)");
}

// A forfeit ends the match for both without the four seconds that follow a last shot. Ann's own
// forfeit comes too late and is refused, and the long run afterwards must bring bob no second
// ending.
TEST_F(TurnMatchTest, AForfeitEndsItAtOnce) {
    // With 5 pins each, the winner's two and the loser's one both lead to 6, the most the case
    // holds.
    server.edit(ann.id(), [](User& user) { user.numberOfPinsEarned = 5; });
    server.edit(bob.id(), [](User& user) { user.numberOfPinsEarned = 5; });
    EXPECT_TRUE(bob.act(bob.action<UserForfeitMatchAction>()));
    EXPECT_FALSE(ann.act(ann.action<UserForfeitMatchAction>()));
    EXPECT_EQ(ann.events(), "stageEnd end(me FORFEITED)");
    server.run(200);
    EXPECT_EQ(bob.events(), "stageEnd end(other FORFEITED)");
    expectWinner(ann, bob);
    for (const MatchPeer* const peer : {&ann, &bob})
        EXPECT_EQ(server.user(peer->id()).numberOfPinsEarned, 6) << "with the season's pass the case takes no more";
}

// Ann's clock stands while she is cut off. 50 + 25 seconds are more than her 52, yet bob hears
// only "away" and no miss.
TEST_F(TurnMatchTest, AShotMadeDuringACutCountsThoughItsTimeIsUp) {
    ann.act(ann.action<UserShotReadyAction>());
    server.run(50);
    skipEvents();
    ann.cut();
    // The call fails because the line is down, but her client keeps the shot and delivers it on
    // resume(). Bob therefore gets the timer again and then the shot.
    EXPECT_THROW(ann.act(ann.shot(0, END_TURN)), Exception);
    server.run(25);
    EXPECT_EQ(bob.events(), "away");
    ann.resume();
    EXPECT_EQ(bob.events(), "back | timer | shot done input(me 0)");
    EXPECT_EQ(ann.events(), "timer | shot done input(other 0)");
}

// Ann's shot is processed while bob is away, but her next input waits for him. His absences are
// added up: 100 seconds here and 20 later make the 120 that lose the match.
TEST_F(TurnMatchTest, NoInputStartsWhileTheWatcherIsAwayAndTwoMinutesInAllLose) {
    bob.cut();
    ann.act(ann.shot(0, CONTINUE_TURN));
    server.run(100);
    EXPECT_EQ(ann.events(), "away | timer shot done");
    bob.resume();
    EXPECT_EQ(bob.events(), "timer shot done");
    server.run(3);
    EXPECT_EQ(ann.events() + "/" + bob.events(), "back | input(me 1)/input(other 1)");

    bob.cut();
    // 100 + 19.9 seconds are still short of two minutes, and the last tenth completes them. The
    // time he was back in between neither counts nor clears the sum.
    server.run(19.9);
    EXPECT_EQ(ann.events(), "away");
    server.run(0.1);
    EXPECT_EQ(ann.events(), "stageEnd end(me DISCONNECTED)");
    bob.resume();
    expectWinner(ann, bob);
}

// Seconds after the start, with who is cut (-) and who is back (+) then.
struct Absences {
    // Becomes part of the test's name, so it must be unique and made of letters and digits.
    const char* name;
    std::vector<std::pair<int, const char*>> moves;
    int end;                  // of the match
    const char* winner = "";  // none: it is called off
    // GoogleTest finds this by argument-dependent lookup and prints the name instead of the raw
    // bytes of the struct.
    friend void PrintTo(const Absences& absences, std::ostream* out) { *out << absences.name; }
};

// Three sums decide each row: ann away alone, bob away alone, and both away. The first to reach
// 120 seconds ends the match, and the shared one calls it off. In the third row ann is alone for
// 118 seconds, the next four are shared, and two more from 122 give 120 at second 124, so bob
// wins. In the second row she has 100 alone, then 120 are shared, and it is called off at 220.
const Absences absences[] = {
    {"Both", {{0, "-ann"}, {0, "-bob"}}, 120},
    {"OneBeforeTheOther", {{0, "-ann"}, {100, "-bob"}}, 220},
    {"OneIsCutForAMomentWhenTheOthersTimeIsUp", {{0, "-ann"}, {118, "-bob"}, {122, "+bob"}}, 124, "bob"},
    {"OneLeavesWhenTheOtherIsCut",
     {{0, "-ann"}, {110, "+ann"}, {120, "-bob"}, {121, "-ann"}, {125, "+bob"}}, 135, "bob"},
    {"OneIsBackAndWaitsTwoMinutes", {{0, "-ann"}, {0, "-bob"}, {110, "+ann"}}, 230, "ann"},
    {"BothAreBack", {{0, "-ann"}, {0, "-bob"}, {90, "+ann"}, {100, "+bob"}, {110, "-ann"}}, 230, "bob"},
};

class AbsenceTest : public TurnMatchTest, public testing::WithParamInterface<Absences> {};

TEST_P(AbsenceTest, NobodyWinsByOneThatBothShare) {
    int seconds = 0;
    for (const auto& [at, move] : GetParam().moves) {
        // The times count from the start, so each step runs only the difference. std::exchange
        // returns the previous time and stores the new one in the same expression.
        server.run(at - std::exchange(seconds, at));
        MatchPeer& peer = std::string_view(move).ends_with("ann") ? ann : bob;
        *move == '-' ? peer.cut() : void(peer.resume());
    }
    // One second before the expected end the match must still be active. Together with the single
    // second run after that, this pins the end from both sides.
    server.run(GetParam().end - seconds - 1);
    EXPECT_TRUE(server.user(ann.id()).h2hUserData->activeMatch);
    server.run(1);
    ann.resume(), bob.resume();
    const std::string_view winner = GetParam().winner;
    if (!winner.empty()) return winner == "ann" ? expectWinner(ann, bob) : expectWinner(bob, ann);
    for (MatchPeer* const peer : {&ann, &bob}) {
        EXPECT_THAT(peer->events(), testing::EndsWith("DISCONNECTED)"));
        const User user = server.user(peer->id());
        // The reference cast throws if the last grant isn't a match reward, so a wrong type fails
        // the test. It is read from a copy of the user taken before claim() collects the grant.
        const auto& told = dynamic_cast<H2HMatchRewardGrant&>(*user.rewards->rewardsToClaim.back()).h2HRewardsDefn;
        EXPECT_TRUE(told.wasAwayTooLong && told.placementType == h2HRewardsDefn::PlacementType::TIED);
        // A match that is called off costs nobody anything: both are back at 1000 coins and 70
        // trophies.
        EXPECT_EQ(claim(*peer), std::pair(std::int64_t{1000}, 70));
    }
}

INSTANTIATE_TEST_SUITE_P(TurnMatch, AbsenceTest, testing::ValuesIn(absences),
                         [](const auto& each) { return each.param.name; });

// Plays 20 seconds at a time with 30 seconds of absence between, once by a cut and once by a
// restart. The absence must cost no time, and both players must see the same rest.
TEST_F(TurnMatchTest, AClockStandsWhileItsPlayerIsAwayAndGoesOnWithTheRestForBoth) {
    ann.act(ann.shot(0, CONTINUE_TURN));
    server.run(4);
    ann.act(ann.action<UserShotReadyAction>(1));
    // The timer begins one second after the ready action, so the loop starts with all 52 seconds
    // left.
    server.run(1);
    skipEvents();
    const auto secondsLeft = [&](MatchPeer& peer) {
        return (peer.last<H2HInputTimerStartedEvent>().inputEndTime - server.now()).totalSeconds();
    };
    // Runs twice, with 32 and then 12 seconds expected to be left. The first pass cuts the line,
    // the last one restarts the client.
    for (double left = 52 - 20; left > 0; left -= 20) {
        server.run(20);
        if (left > 20) {
            ann.cut();
            server.run(30);
            ann.resume();
            EXPECT_EQ(ann.events(), "timer");
        } else {
            startAgain(ann);
            EXPECT_THAT(ann.last<H2HStageStartedEvent>().endState.text, testing::HasSubstr(ann.id() + " 0"));
            // After a restart the clock stands until ready() is called, not just until the client
            // has subscribed again. Then the same input 1 is shown once more with a new timer.
            server.run(30);
            ready(ann);
            EXPECT_EQ(ann.events(), "input(me 1) timer");
        }
        EXPECT_EQ(bob.events(), "away | back | timer");
        EXPECT_DOUBLE_EQ(secondsLeft(ann), left);
        EXPECT_DOUBLE_EQ(secondsLeft(bob), left);
    }
}

// Cuts or restarts once a second, with no time spent away. The turn must still run out after about
// 65 seconds: one until the timer starts, its 52, ten for a late shot and two until the next
// input.
TEST_F(TurnMatchTest, CutAfterCutWinsNoTime) {
    ann.act(ann.action<UserShotReadyAction>());
    skipEvents();
    double seconds = 0;
    // The limit of 100 keeps the test from running forever if each cut did win time. Passes 9, 19,
    // 29 and so on restart the client, the others only cut the line.
    for (; seconds < 100 && bob.events().find("input(me 0 hand)") == std::string::npos; ++seconds) {
        const bool isRestart = static_cast<int>(seconds) % 10 == 9;
        isRestart ? startAgain(ann) : ann.cut();
        isRestart ? ready(ann) : void(ann.resume());
        server.run(1);
    }
    EXPECT_NEAR(seconds, 1 + 52 + 10 + 2, 2);
}

// Bob is never back for longer than two seconds at a time. Ann's next input must still start in
// one of these gaps, although it doesn't start while he is away.
TEST_F(TurnMatchTest, ALineThatStuttersDoesNotHoldUpTheMatch) {
    bob.cut();
    ann.act(ann.shot(0, CONTINUE_TURN));
    for (int cuts = 0; cuts < 3; ++cuts) {
        server.run(2.2);
        bob.resume();
        server.run(2);
        bob.cut();
    }
    EXPECT_THAT(ann.events(), testing::HasSubstr("input(me 1)"));
}

TEST_F(TurnMatchTest, AShotStruckBeforeARestartCountsOnce) {
    ann.act(ann.action<UserShotReadyAction>());
    // The command is built once, before the cut, so both sends below carry the same text.
    ProcessUserMatchActionCommand miss({std::make_shared<H2HUserShotTakenAction>(ann.shot(0, END_TURN))});
    skipEvents();
    ann.cut();
    server.run(40);
    ann.restart();  // the client sends it before anything else
    // Both sends are answered as processed, but bob hears a single "shot done": the repeat gets
    // the same answer without playing the shot again.
    for (int time = 0; time < 2; ++time)
        EXPECT_TRUE(fromJson<MatchProcessedResult>(ann.ask(toJson(miss)).result.text).processed);
    EXPECT_EQ(bob.events(), "away | shot done");
    ann.sitDown();
    server.run(3);
    // The snapshot already holds the shot, so ann is shown bob's input and not her own old one.
    EXPECT_EQ(ann.events(), "started stage | input(other 0)");
    EXPECT_THAT(ann.last<H2HStageStartedEvent>().endState.text, testing::HasSubstr(ann.id() + " 0"));
}

// Tries results that the reported balls don't support. A refused claim leaves the input as it was,
// so the next row uses the same index.
TEST_F(TurnMatchTest, NobodyGoesOnOrWinsWithoutTheBallsForIt) {
    const struct {
        H2HShotResult result;
        UserShotTakenAction::ShotStats stats;
        // The first three rows fail, then six stripes are accepted. The seventh stripe and the
        // eight can't go in one shot, but that stripe alone can. After it the eight wins, provided
        // it isn't missing or potted with a foul.
        bool isTaken = false;
    } claims[] = {
        {CONTINUE_TURN, {}},
        {CONTINUE_TURN, {.solidsPocketed = 1, .scratched = true}},
        {WIN_GAME, {.solidsPocketed = 7, .sunk8Ball = true}},
        {CONTINUE_TURN, {.stripesPocketed = 6}, true},
        {WIN_GAME, {.stripesPocketed = 1, .sunk8Ball = true}},
        {CONTINUE_TURN, {.stripesPocketed = 1}, true},
        {WIN_GAME, {.solidsPocketed = 1}},
        {WIN_GAME, {.fouled = true, .sunk8Ball = true}},
        {WIN_GAME, {.sunk8Ball = true}, true},
    };
    for (int index = 0; const auto& [result, stats, isTaken] : claims) {
        auto shot = ann.shot(index, result);
        shot.shotStats = stats;
        EXPECT_EQ(ann.act(shot), isTaken) << &stats - &claims[0].stats;
        index += isTaken;
        // After the last row these seconds also cover the delay before the match's end is
        // announced.
        server.run(5);
    }
    EXPECT_THAT(ann.events(), testing::EndsWith("end(me ELIMINATED)"));
}

TEST_F(TurnMatchTest, NobodyPlaysFasterThanBallsRoll) {
    // Counts the accepted shots and serves as the next index. The refused shot doesn't use its
    // number up, so one second later the same index is accepted.
    int shots = 0;
    while (ann.act(ann.shot(shots, CONTINUE_TURN))) ++shots;
    EXPECT_EQ(shots, 10) << "in the 5 s since the match began";
    server.run(1);
    EXPECT_TRUE(ann.act(ann.shot(shots, CONTINUE_TURN)));
}

// Bob restarts at four different moments of ann's input. What he sees after ready() must continue
// from his snapshot, with nothing left out and nothing shown twice.
TEST_F(TurnMatchTest, AfterARestartTheOthersInputIsShownAsItStands) {
    ann.act(ann.action<UserShotReadyAction>());
    startAgain(bob);
    ready(bob);
    EXPECT_EQ(bob.events(), "input(other 0 hand) timer");

    startAgain(bob);
    // This shot falls between bob's snapshot and his ready action, so it must be replayed for him
    // on top of the input it belongs to. Ann's next input waits until he is ready.
    ann.act(ann.shot(0, CONTINUE_TURN));
    server.run(3);
    ready(bob);
    EXPECT_EQ(bob.events(), "input(other 0 hand) timer shot done") << "shot since the snapshot";
    server.run(3);
    EXPECT_EQ(bob.events(), "input(other 1)");

    bob.cut();
    // Here the shot comes first and the snapshot already shows its result; a replay would play it
    // a second time.
    ann.act(ann.shot(1, CONTINUE_TURN));
    startAgain(bob);
    ready(bob);
    server.run(3);
    EXPECT_EQ(bob.events(), "input(other 2)") << "shot before the snapshot";

    startAgain(bob);
    // An action without shot data counts as a missed turn. There is nothing to replay, and bob
    // goes straight to his own input with the ball in hand.
    ann.act(ann.action<H2HUserShotTakenAction>(2));
    ready(bob);
    server.run(3);
    EXPECT_EQ(bob.events(), "input(me 0 hand)") << "timed out";
}

// Restarts the server after a shot, during the absence of both and between the last shot and the
// announced end. The match must go on from what was stored.
TEST_F(TurnMatchTest, TheMatchOutlastsTheServer) {
    ann.act(ann.shot(0, END_TURN));
    server.restart();
    // 200 seconds pass in two parts with nobody connected, and the match is still there. Bob's own
    // two minutes are untouched when ann returns, as the expiry time shows.
    server.run(100);
    server.restart();
    server.run(100);
    startAgain(ann);
    ready(ann);
    EXPECT_EQ(ann.events(), "away");
    EXPECT_EQ(*ann.last<UserConnectionStatusEvent>().reconnectExpireTime - server.now(), Duration::fromMinutes(2));
    startAgain(bob);
    ready(bob);
    EXPECT_EQ(ann.events() + "/" + bob.events(), "back | input(other 0)/input(me 0)");
    bob.act(bob.shot(0, LOSE_GAME));
    server.restart();
    server.run(5);
    ann.restart(), bob.restart();
    // Startagain() would expect just "started stage", but this match has ended, and the
    // subscription delivers its ending along with the stage.
    bob.run<StartMatchSubscriptionCommand>({bob.info.id});
    EXPECT_EQ(bob.events(), "started stage stageEnd end(other ELIMINATED)");
    expectWinner(ann, bob);
}

// Each shot claims three bonuses: felt twice and one of the default type. The second felt is
// dropped, so two are paid per shot and the totals go 2, 4, 6, 8, 10 and stay at 10 for the sixth.
TEST_F(TurnMatchTest, TableBonusesGoByTheHostsLevelsOnceAShotAndTenAMatch) {
    std::int64_t coins = 800;
    std::vector<BonusEarned> paid;
    for (int index = 0; index < 6; ++index) {
        auto shot = ann.shot(index, CONTINUE_TURN);
        shot.tableBonuses = {{.bonusType = TableBonusType::felt, .level = 5, .rewardedItem = {}},
                             {.bonusType = TableBonusType::felt, .rewardedItem = {}},
                             {.rewardedItem = {}}};
        ann.act(shot);
        bob.events();
        // Reads what bob is told, which is the server's version: level 1 instead of the claimed 5,
        // with a reward filled in where the client sent none.
        for (const BonusEarned& bonus :
             *dynamic_cast<H2HUserShotTakenAction&>(*bob.last<UserMatchActionEvent>().action).tableBonuses) {
            EXPECT_EQ(bonus.level, 1);
            EXPECT_EQ(bonus.rewardedItem->getNumberOfRewards(), 1);
            coins += paid.emplace_back(bonus).rewardedItem->virtualCoins;
        }
        EXPECT_EQ(std::ssize(paid), std::min(2 * (index + 1), 10));
    }
    EXPECT_TRUE(paid.back().maxBonusesReached);
    EXPECT_GT(coins, 800);
    // Bonus coins are credited with the shot itself. No grant is claimed in this test, and 800 is
    // the balance after the stake.
    EXPECT_EQ(server.user(ann.id()).globalProgress->virtualCoins, coins);
}

TEST_F(TurnMatchTest, HisLastCueBallLastsTheMatch) {
    // Aiming uses up the cue ball, but only once a match: a second start must not take the
    // quantity below 0.
    for (int time = 0; time < 2; ++time) ann.act(ann.action<H2HUserStartAimAction>());
    const User user = server.user(ann.id());
    EXPECT_EQ(user.inventory->cueBalls.at("cueball_2")->quantity, 0);
    EXPECT_EQ(user.h2hUserData->activeMatch->consumedCueBallId, "cueball_2");
    // The ball stays selected although none is left, because it is still in play. Only the end of
    // the match puts the standard ball in its place.
    EXPECT_EQ(user.inventory->selectedBag().selectedCueBallId, "cueball_2");
    ann.act(ann.action<UserForfeitMatchAction>());
    EXPECT_EQ(ann.sideband.updatedSelectedCueBallIds->at(0), "cueball_1");
}

TEST_F(TurnMatchTest, WhoStartsAgainSeesTheCueBallThatIsInPlay) {
    // Ann changes her ball after the match was made but before she aims. Bob's fresh match info
    // must show the ball she plays with, and his own unchanged.
    ann.run<SelectCueBallCommand>({"cueball_3"});
    ann.act(ann.action<H2HUserStartAimAction>());
    bob.restart();
    for (const MatchPlayerInfo& player : bob.run<GetMatchInfoCommand>({bob.info.id}).players)
        EXPECT_EQ(player.inventory->selectedBag().selectedCueBallId,
                  player.userId == ann.id() ? "cueball_3" : "cueball_2");
}

TEST_F(TurnMatchTest, TheChatTakesCannedItemsOfItsPlayersAtAPace) {
    const std::string channel = ann.info.chatChannelId;
    // Returns the refusal's code, so an empty string means that the line was accepted.
    const auto say = [&](Peer& peer, const ChatMessage& line) {
        return peer.refusalOf<SendChatMessageCommand>({channel, line.payload});
    };
    const ChatMessage phrase(std::make_shared<PreCannedTextChatItem>("chat-text-2", "anything at all"));
    Peer stranger = server.peer();
    EXPECT_EQ(say(stranger, phrase), "CHAT_DISABLED");
    EXPECT_EQ(stranger.refusalOf<StartChatChannelSubscriptionCommand>({channel}), "CHAT_DISABLED");
    EXPECT_EQ(say(ann, ChatMessage("free text")), "INVALID_REQUEST");
    EXPECT_EQ(say(ann, ChatMessage(std::make_shared<EmojiChatItem>(8, ""))), "INVALID_REQUEST");
    EXPECT_EQ(say(ann, phrase), "");

    // Bob subscribes after the first line was said and gets it as history. The emoji then comes as
    // a second update, and its id must be the higher one.
    bob.run<StartChatChannelSubscriptionCommand>({channel});
    EXPECT_EQ(say(ann, ChatMessage(std::make_shared<EmojiChatItem>(0, "http://elsewhere/track.png"))), "");
    const auto updates = bob.take<ChatChannelUpdatedMessage>();
    ASSERT_EQ(updates.size(), 2);
    const ChatMessage &old = *updates[0]->messages.at(0), &fresh = *updates[1]->messages.at(0);
    // The text and picture address sent by ann are gone: the server keeps the item's id and fills
    // in the rest itself.
    EXPECT_EQ(old.payload->toString(), "id chat-text-2 text ");
    EXPECT_EQ(fresh.payload->toString(), "id 0 imageUrl http://server.test/images/emojis_3_1.png");
    EXPECT_EQ(fresh.sender->id, ann.id());
    EXPECT_GT(fresh.id, old.id);

    for (int line = 2; line < 6; ++line) EXPECT_EQ(say(ann, phrase), "");
    EXPECT_EQ(say(ann, phrase), "USER_MUTED");
    server.run(5);
    EXPECT_EQ(say(ann, phrase), "");
}

}  // namespace
