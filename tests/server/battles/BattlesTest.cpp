// Battles from the entry to the prize, between peers.
#include <gmock/gmock.h>

#include "game/features/battles/api/BattleActions.h"
#include "game/features/battles/api/BattleCommands.h"
#include "game/features/battles/api/BattleMatchEvents.h"
#include "game/features/battles/api/BattleTopic.h"
#include "game/features/battles/api/BattleUserData.h"
#include "game/features/chat/api/ChatCommands.h"
#include "game/features/chat/api/ChatMessage.h"
#include "game/features/match/api/MatchTopicMessages.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/UserMessageData.h"
#include "server/battles/Battle.h"
#include "tests/support/TestServer.h"

namespace {

using Row = BattleStageLeaderboard::Row;
// Entry into this division costs 400 coins: a purse of 500 falls to 100, and a cancel brings it
// back to 500.
constexpr DivisionType rookie = DivisionType::Rookie;

// Tests move the clock with runTo, get a paid-up peer from entrant, and call follow once the
// battle has started, because shoot sends the matchId that follow stores.
class BattlesTest : public testing::Test {
protected:
    // Counts from the schedule's number for the present moment: 0 is a battle that has already
    // started, 1 the one open for entry, 2 one that is not open yet.
    server::Battle battleAhead(int starts) {
        const server::Schedule& schedule = server.catalogue().data<server::BattlesData>().schedule;
        return {server.catalogue(), schedule.numbered(schedule.at(server.now()).number + starts)};
    }
    // server.run wants a length of time, so targets must be given in order of time; an earlier one
    // would make a negative length.
    void runTo(Instant time) { server.run((time - server.now()).totalSeconds()); }
    std::int64_t coinsOf(const Peer& peer) { return server.user(peer.id()).globalProgress->virtualCoins; }
    BattleUserData battlesOf(const Peer& peer) { return *server.user(peer.id()).battleUserData; }

    Peer entrant() {
        Peer peer = server.peer({}, "veteran");
        EXPECT_EQ(peer.refusalOf<JoinBattleCommand>({battle.id, rookie, CurrencyType::Virtual}), "");
        return peer;
    }
    void follow(Peer& peer) {
        // A peer without an active entry throws here. matchId belongs to the fixture and the last
        // caller sets it, so peers who shoot afterwards must share a match.
        matchId = battlesOf(peer).activeEntries.at(battle.id).battleMatchId;
        peer.run<SubscribeBattleEventsCommand>({matchId});
    }
    bool shoot(Peer& peer, int stage, int score) {
        const auto shot = std::make_shared<PoolBattleUserShotAction>();
        std::tie(shot->userId, shot->matchId, shot->stageIndex, shot->score) =
            std::tuple(peer.id(), matchId, stage, score);
        // A mark to look for later: it must be gone when the next stage starts, and must come back
        // when the player returns in the middle of a stage.
        shot->userClientState.currentBallGroupIndex = 2;
        return peer.run<ProcessUserMatchActionCommand>({shot}).processed;
    }
    template<class E>
    static std::shared_ptr<E> lastEvent(Peer& peer) {
        // The messages are read without being taken out, so the newest event of the type wins, and
        // an old one is found again if nothing newer has come. Stays null when there is none.
        std::shared_ptr<E> last;
        for (const auto& message : peer.received())
            if (const auto* const batch = dynamic_cast<MatchEventsMessage*>(message.get()))
                for (const auto& event : batch->events)
                    if (const auto found = std::dynamic_pointer_cast<E>(event)) last = found;
        return last;
    }

    TestServer server;
    // Stands after server, as its initializer reads that server's clock and schedule.
    const server::Battle battle = battleAhead(1);
    std::string matchId;
};

TEST_F(BattlesTest, OneWinsThreeStagesAndTheOtherIsCutAfterTheFirst) {
    Peer winner = entrant(), idler = entrant();
    for (Peer* const peer : {&winner, &idler}) peer->run<StartChatChannelSubscriptionCommand>({battle.chatChannelId()});
    winner.run<SendChatMessageCommand>({battle.chatChannelId(), ChatMessage("Rack them up").payload});
    EXPECT_EQ(idler.take<ChatChannelUpdatedMessage>().back()->messages.back()->payload->toString(), "Rack them up");
    runTo(battle.start);
    EXPECT_EQ(idler.take<BattlePlayerCountUpdatedMessage>().back()->playerCount, 32);
    follow(winner);
    follow(idler);

    // The board halves from stage to stage: 32, 16, 8. The first pair fixes the type that the
    // braces after it take on.
    for (const auto [stage, players] : {std::pair(0, 32), {1, 16}, {2, 8}}) {
        runTo(battle.times(stage).announced);
        EXPECT_FALSE(shoot(winner, stage, 1)) << "too early";
        EXPECT_FALSE(lastEvent<BattleStageStartedEvent>(winner)->userClientState) << "of the stage before";
        runTo(battle.times(stage).inputStart);
        // The same 9000 is refused at the opening instant and accepted five seconds after input
        // ends, so the time played decides whether a score can stand.
        EXPECT_FALSE(shoot(winner, stage, 9000)) << "no ball is so quick";
        runTo(battle.times(stage).inputEnd + Duration::fromSeconds(5));
        EXPECT_TRUE(shoot(winner, stage, 9000)) << "it was still rolling";
        // In stage 0 he names stage 1, which is not being played yet; in stages 1 and 2 he names
        // the right one but is already out.
        EXPECT_FALSE(shoot(idler, std::max(stage, 1), 1));
        runTo(battle.times(stage).ranked);
        EXPECT_FALSE(shoot(winner, stage, 1)) << "too late";
        const BattleStageLeaderboard board = lastEvent<BattleStageResultsEvent>(winner)->stageLeaderboard;
        // The boards must match in the later stages too, so one who has been cut still hears the
        // results.
        EXPECT_EQ(toJson(board), toJson(lastEvent<BattleStageResultsEvent>(idler)->stageLeaderboard));
        ASSERT_EQ(std::ssize(board.rows), players);
        EXPECT_EQ(board.rows[0].userId, winner.id());
        EXPECT_GT(board.rows[1].points, 0);
        EXPECT_EQ(battlesOf(idler).completedEntries.at(0).rank, 32);
    }
    runTo(battle.ends());
    EXPECT_FALSE(lastEvent<BattleMatchCompleteEvent>(winner)->cancelled);

    const auto first = winner.run<GenerateBattleRewardGrantCommand>({battle.id}).rewardToClaim;
    EXPECT_EQ(first->rewardItem.virtualCoins, 2400);
    EXPECT_EQ(first->battleRewardDefn.winnerUserId, winner.id());
    // Asking again returns the grant already made, not a second prize.
    EXPECT_EQ(first->grantId, winner.run<GenerateBattleRewardGrantCommand>({battle.id}).rewardToClaim->grantId);
    EXPECT_EQ(idler.run<GenerateBattleRewardGrantCommand>({battle.id}).rewardToClaim->rewardItem.virtualCoins, 100);
    const auto ownCoins = [](Peer& peer) {
        const auto near = peer.run<GetBattleLeaderboardCommand>({LeaderboardSpan::ALL_TIME}).userLocalPlayers;
        return firstWhere(near, &BattleLeaderboardEntry::userId, peer.id())->coinsEarned;
    };
    // The prizes differ by 2400 - 100 = 2300. Comparing the difference leaves out what two equal
    // veterans had earned before.
    EXPECT_EQ(ownCoins(winner) - ownCoins(idler), 2300);
}

TEST_F(BattlesTest, ComputerPlayersDontRepeatEachOtherForWhoWithdrawsAndEntersAgain) {
    Peer peer = entrant();
    server.run(30);
    peer.run<CancelBattleCommand>({battle.id});
    server.run(10);
    peer.run<JoinBattleCommand>({battle.id, rookie, CurrencyType::Virtual});
    runTo(battle.start - Duration::fromSeconds(1));
    peer.run<StartChatChannelSubscriptionCommand>({battle.chatChannelId()});
    const auto history = peer.take<ChatChannelUpdatedMessage>().back();
    std::vector<std::string> remarks;
    for (const auto& line : history->messages) remarks.push_back(line->payload->toString());
    // Without a fair number of remarks the check for repeats would pass on an empty history.
    EXPECT_GT(remarks.size(), 5u);
    EXPECT_EQ(std::set(remarks.begin(), remarks.end()).size(), remarks.size());
}

TEST_F(BattlesTest, AnEntryIsCheckedPaidOnceAndRefundedOnlyBeforeTheStart) {
    Peer peer = server.peer([](User& user) { user.globalProgress->virtualCoins = 500; }, "veteran");
    const auto join = [&](const server::Battle& which, DivisionType division,
                          CurrencyType currency = CurrencyType::Virtual) {
        return peer.refusalOf<JoinBattleCommand>({which.id, division, currency});
    };
    // The refusals come before the one entry that succeeds, and the balance of 100 after it shows
    // that they cost nothing.
    EXPECT_EQ(join(battleAhead(0), rookie), "BATTLE_ALREADY_STARTED");
    EXPECT_EQ(join(battleAhead(2), rookie), "BATTLE_NOT_OPEN");
    EXPECT_EQ(join(battle, DivisionType::Veteran), "NOT_ENOUGH_CURRENCY");
    EXPECT_EQ(join(battle, rookie, CurrencyType::RealMoney), "NOT_ENOUGH_CURRENCY");
    EXPECT_EQ(peer.refusalOf<StartChatChannelSubscriptionCommand>({battle.chatChannelId()}), "CHAT_DISABLED");
    EXPECT_EQ(join(battle, rookie), "");
    EXPECT_EQ(join(battle, DivisionType::Amateur), "ALREADY_ENTERED");
    EXPECT_EQ(coinsOf(peer), 100);
    EXPECT_EQ(peer.refusalOf<CancelBattleCommand>({battle.id}), "");
    // A second cancel is refused, so the fee comes back once: 100 + 400 = 500.
    EXPECT_EQ(peer.refusalOf<CancelBattleCommand>({battle.id}), "CANT_CANCEL");
    EXPECT_EQ(coinsOf(peer), 500);
    EXPECT_EQ(join(battle, rookie), "");
    runTo(battle.start);
    EXPECT_EQ(peer.refusalOf<CancelBattleCommand>({battle.id}), "CANT_CANCEL");
    follow(peer);
    EXPECT_NE(server.peer().refusalOf<SubscribeBattleEventsCommand>({matchId}), "");
}

TEST_F(BattlesTest, WhoComesBackInAStageGoesOnWhereHeWas) {
    Peer peer = entrant();
    runTo(battle.times(0).inputStart + Duration::fromSeconds(1));
    follow(peer);
    ASSERT_TRUE(shoot(peer, 0, 3));
    const Instant end = battle.times(0).inputEnd;
    server.restart();
    peer.restart();
    // lastEvent would otherwise find events from before the restart, and the checks below would
    // prove nothing.
    peer.received().clear();
    follow(peer);
    const auto started = lastEvent<BattleStageStartedEvent>(peer);
    EXPECT_EQ(started->userLeaderboardRow->points, 3);
    EXPECT_EQ(started->userClientState->currentBallGroupIndex, 2);
    EXPECT_EQ(lastEvent<BattleStageInputStartedEvent>(peer)->inputEndTime, end);
}

class SleepingServerTest : public BattlesTest, public testing::WithParamInterface<double> {};

// From the start on, and from a moment before the first stroke.
INSTANTIATE_TEST_SUITE_P(SecondsBeforeTheStroke, SleepingServerTest, testing::Values(23, 1));

TEST_P(SleepingServerTest, AStageThatIsMissedEndsTheBattleAndAllArePaidBack) {
    Peer peer = entrant(), absentee = entrant();
    // Serves for both peers, as two veterans start with the same coins and pay the same fee.
    const std::int64_t afterFee = coinsOf(peer);
    runTo(battle.times(0).inputStart - Duration::fromSeconds(GetParam()));
    follow(peer);
    // The clock leaps past the opening of the first stroke in one go; the two seconds of running
    // afterwards let the server notice.
    server.jump(Duration::fromMinutes(5));
    server.run(2);
    EXPECT_TRUE(lastEvent<BattleMatchCompleteEvent>(peer)->cancelled);
    EXPECT_EQ(coinsOf(peer), afterFee + 400);
    EXPECT_TRUE(battlesOf(peer).activeEntries.empty());
    EXPECT_FALSE(peer.run<GenerateBattleRewardGrantCommand>({battle.id}).rewardToClaim);
    // The note carries the battle's id as its own. It goes to the one who was not following, while
    // the follower had the event instead.
    const auto noteTo = [&](const Peer& entrant) {
        const auto notes = server.user(entrant.id()).userMessageData;
        return firstWhere(notes->messages, &UserMessageItem::id, battle.id) != nullptr;
    };
    EXPECT_FALSE(noteTo(peer)) << "he has heard it at the table";
    EXPECT_TRUE(noteTo(absentee));
    EXPECT_EQ(coinsOf(absentee), afterFee + 400);
}

}  // namespace
