/*
 * Plays matches and events on a test server, lets days pass by moving its clock, and then reads
 * the boards, ranks and grants that follow for leagues, trophies and the cup. Nothing is settled
 * by hand: the tests expect it to have happened by the time a user is next read or logs in.
 * Several of them therefore read a user twice, because a second reading must not pay again. Boards
 * are asked for by more than one player, since all of them should see the same standing.
 */
#include <gmock/gmock.h>

#include "game/features/cup/api/CupCommands.h"
#include "game/features/leaderboards/api/LeaderboardCommands.h"
#include "game/features/leagues/api/LeagueCommands.h"
#include "game/features/leagues/api/LeagueUserData.h"
#include "game/online/models/CorvaneCupUserData.h"
#include "game/online/models/RewardGrant.h"
#include "tests/support/Standings.h"

namespace {

// Keeps the order of the claim list and skips grants of other kinds. The cast also lets types
// derived from Grant through.
template<class Grant>
std::vector<std::shared_ptr<Grant>> grantsOf(const User& user) {
    std::vector<std::shared_ptr<Grant>> found;
    for (const auto& grant : user.rewards->rewardsToClaim)
        if (const auto known = std::dynamic_pointer_cast<Grant>(grant)) found.push_back(known);
    return found;
}

class ServerStandingsTest : public testing::Test {
protected:
    TestServer server;

    std::string playerIn(int division) {
        return server
            .makeUser([division](User& user) {
                // Without a current league the server has to assign one, and it goes by the
                // highest division reached.
                user.leagueUserData->currentLeague.reset();
                user.leagueUserData->maxDivisionIdReached = division;
            })
            .id;
    }
};

TEST_F(ServerStandingsTest, ALeagueIsSettledOnceHoweverLongHeWasAway) {
    // An empty purse means that he played no match, which is not the same as winning 0: the latter
    // puts him on the board as last and still earns a grant.
    const struct {
        const char* name;
        int division;
        std::optional<int> purse;
        int next, best;
        bool winsCase;
    } cases[] = {
        {"the first rises", 4, 5'000'000, 5, 5, true},
        {"the last falls", 4, 0, 3, 4, false},
        {"nobody rises from the top", 13, 500'000'000, 13, 13, true},
        {"nobody falls from the bottom", 1, 0, 1, 1, false},
        {"who hasn't played stays", 4, std::nullopt, 4, 4, false},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        const std::string id = playerIn(each.division);
        if (each.purse) endMatch(server, id, *each.purse);
        server.jump(Duration::fromDays(35));
        const User user = server.user(id);
        // In 35 days he moves by one division at most, however many leagues he missed.
        EXPECT_EQ(user.leagueUserData->currentLeague->divisionId, each.next);
        EXPECT_GT(user.leagueUserData->currentLeague->endTime, server.now());
        EXPECT_EQ(user.leagueUserData->maxDivisionIdReached, each.best);
        // The limit of tickets follows the new division, not the best one: the last of division 4
        // falls to 3 and gets 9 + 3 = 12.
        EXPECT_EQ(user.globalProgress->ticketMax, 9 + each.next);
        // The user is read once more on purpose; settling the league again would show here as a
        // second grant.
        const auto grants = grantsOf<LeagueRewardGrant>(server.user(id));
        ASSERT_EQ(grants.size(), each.purse ? 1u : 0u);
        // Falling also leaves a grant, but one without rewards.
        if (each.purse) EXPECT_EQ(grants[0]->leagueRewardDefn.rewardIds.size(), each.winsCase ? 1u : 0u);
    }
}

TEST_F(ServerStandingsTest, RivalsScoreWithTheClockAndAnEndedLeagueStandsStill) {
    Peer me = server.peer({}, "veteran");
    const std::string leagueId = me.login.user->leagueUserData->currentLeague->leagueId;
    // Moves the clock by the given hours, logs in anew and adds up the coins of the twenty
    // entries, so a rise can come only from the rivals.
    const auto coinsAfter = [&](double hours) {
        server.jump(Duration::fromMinutes(60 * hours));
        me.restart();
        const auto board = me.run<GetLeagueLeaderboardCommand>({leagueId}).leaderboard;
        EXPECT_EQ(board->entries.size(), 20u);
        std::int64_t coins = 0;
        for (const LeagueLeaderboardEntry& entry : board->entries) coins += entry.coins;
        return coins;
    };
    endMatch(server, me.id(), 100);
    // At the very start the rivals have nothing, so the sum is his own 100.
    EXPECT_EQ(coinsAfter(0), 100);
    // The two are initialised from left to right: the first is taken after 6 hours, the second
    // after 12. Swapping them would turn the comparison below around.
    const std::int64_t halfway = coinsAfter(6), atTheEnd = coinsAfter(6);
    EXPECT_GT(halfway, 100);
    EXPECT_GT(atTheEnd, halfway);
    // 42 hours after the start the sum is that of hour 12; an ended board no longer follows the
    // clock.
    EXPECT_EQ(coinsAfter(30), atTheEnd);
    // A player who isn't in that league gets no board at all.
    EXPECT_FALSE(server.peer().run<GetLeagueLeaderboardCommand>({leagueId}).leaderboard);
}

TEST_F(ServerStandingsTest, TwoPeopleOfADivisionMeetInItsLeagueAndItsCup) {
    Peer one = server.peer({}, "veteran"), other = server.peer({}, "veteran");
    const std::string leagueId = one.login.user->leagueUserData->currentLeague->leagueId;
    const auto boardOf = [&](Peer& peer) {
        const auto board = peer.run<GetLeagueLeaderboardCommand>({leagueId}).leaderboard;
        std::vector<std::string> ids;
        for (const LeagueLeaderboardEntry& entry : board->entries) ids.push_back(entry.userId);
        return ids;
    };
    EXPECT_THAT(boardOf(one), testing::Not(testing::Contains(other.id())));  // he hasn't played yet
    // Both win the same amount, so only a fixed rule for ties can give the two of them the same
    // order on the board.
    for (const Peer* const peer : {&one, &other}) endMatch(server, peer->id(), 500);
    const std::vector<std::string> board = boardOf(one);
    // The board stays at twenty, so a real player takes the place of a rival instead of making it
    // longer.
    EXPECT_EQ(board.size(), 20u);
    EXPECT_THAT(board, testing::Contains(other.id()));
    EXPECT_EQ(boardOf(other), board);

    for (const Peer* const peer : {&one, &other}) finishEvent(server, peer->id(), GameType::TOURNAMENT, 1);
    const std::string cupId = server.user(one.id()).corvaneCupUserData->activeEntry->corvaneCupInstanceId;
    const auto leaders = one.run<GetCorvaneCupLeaderboardCommand>({cupId, one.id()}).userLocalCorvaneCupPlayers;
    EXPECT_THAT(leaders, testing::IsSupersetOf({one.id(), other.id()}));
    // Both ask about the same player and must get the same list, whoever is asking.
    EXPECT_EQ(other.run<GetCorvaneCupLeaderboardCommand>({cupId, one.id()}).userLocalCorvaneCupPlayers, leaders);
    const auto rankOf = [&](const Peer& peer) {
        return server.user(peer.id()).corvaneCupUserData->activeEntry->corvaneCupRank;
    };
    // Equal results don't share a rank: one finished first and stands directly ahead.
    EXPECT_EQ(rankOf(other), rankOf(one) + 1);
}

TEST_F(ServerStandingsTest, TheBoardsOfTrophiesAgreeOnWhereHeStands) {
    Peer me = server.peer({}, "veteran"), beginner = server.peer();
    const int rank = me.run<GetUserLeaderboardEntryCommand>({"TROPHY"}).record->entry->rank;
    // Two places above him and one below, with himself in between, make four entries, and he is at
    // index 2.
    const auto around = me.run<GetLocalLeaderboardEntriesCommand>({"TROPHY", 2, 1}).entries;
    ASSERT_EQ(around.size(), 4u);
    EXPECT_EQ(around[2].userId, me.id());
    // A range from his rank to the same rank holds one entry, and it must be his even when
    // somebody else asks.
    EXPECT_EQ(beginner.run<GetLeaderboardEntriesRangeCommand>({"TROPHY", rank, rank}).entries.at(0).userId, me.id());

    GetFriendsLeaderboardEntriesParams asked{"TROPHY", {}};
    // The unknown id is passed over and the asking player is added, which makes two entries. Ranks
    // here count among friends, so the beginner is second and not somewhere far down the whole
    // board.
    for (const std::string& id : {me.id(), std::string("gone")}) asked.uids.insert(id);
    const auto friends = beginner.run<GetFriendsLeaderboardEntriesCommand>(asked).entries;
    ASSERT_EQ(friends.size(), 2u);
    EXPECT_EQ(friends[1].userId, beginner.id());
    EXPECT_EQ(friends[1].rank, 2);
    asked.uids.insert(beginner.id());
    EXPECT_EQ(me.run<GetFriendsLeaderboardEntriesCommand>(asked).entries.size(), 2u) << "also who hasn't played yet";
}

TEST_F(ServerStandingsTest, TheCupCountsTheBestFiveOfEachKindAndPaysEachStandingOnce) {
    server.jump(Duration::fromMinutes(1));
    const std::string id = server.makeUser({}, "veteran").id;
    std::vector<int> earned;
    // The score returned is what an event adds to the total. Rank 20 doesn't beat the five already
    // counted and adds 0; rank 2 is worth 31 and replaces the 23, which adds 8. That makes 4 * 32
    // + 31 = 159.
    for (const int rank : {10, 1, 1, 1, 1, 20, 2})
        earned.push_back(finishEvent(server, id, GameType::TOURNAMENT, rank).score);
    EXPECT_THAT(earned, testing::ElementsAre(23, 32, 32, 32, 32, 0, 8));
    const CorvaneCupStats firstBattle = finishEvent(server, id, GameType::BATTLE, 1);
    // He has no earlier rank among battles, but the tournaments have already given him one in the
    // cup.
    EXPECT_FALSE(firstBattle.prevRankMode);
    EXPECT_TRUE(firstBattle.prevRankCorvaneCup);
    // With the first one these are five wins of 32, together 160. Battles have a best five of
    // their own and push out no tournament.
    for (int more = 0; more < 4; ++more) finishEvent(server, id, GameType::BATTLE, 1);

    server.jump(Duration::fromDays(35));
    // The first reading settles the cup; the next one would show any grant that was paid twice.
    server.user(id);
    const User user = server.user(id);
    const CorvaneCupEntry& cup = user.corvaneCupUserData->completedEntries.back();
    EXPECT_EQ(cup.corvaneCupScore, 159 + 160);
    EXPECT_EQ(cup.corvaneCupRank, 1);
    EXPECT_EQ(user.corvaneCupUserData->activeEntry->corvaneCupScore, 0);
    const auto grants = grantsOf<CorvaneCupRewardGrant>(user);
    ASSERT_EQ(grants.size(), 3u);
    EXPECT_EQ(grants[2]->corvaneCupRewardDefn.clubBagType, BagType::diamond);
    EXPECT_EQ(grants[2]->rewardItem.virtualCoins, server.catalogue().fees(5, 12));
    // All seven tournaments count here, also those that no longer score.
    EXPECT_EQ(grantsOf<CorvaneCupTournamentRewardGrant>(user).at(0)->tournamentTrophyStats.totalTournaments, 7);
    const auto board = server.peer().run<GetCorvaneCupLeaderboardCommand>({cup.corvaneCupInstanceId, id});
    EXPECT_EQ(board.topCorvaneCupPlayers.at(0), id);
    const auto prizes = server.peer().run<GetCorvaneCupRewardsCommand>({cup.corvaneCupId, cup.bracket});
    EXPECT_EQ(prizes.bagRewardPreview.rewards.at(0).coins, server.catalogue().fees(5, 12));
}

TEST_F(ServerStandingsTest, NoCupPointsBeforeTheCueSchoolHasOpenedTheCup) {
    const std::string id = server.makeUser().id;
    // This user is not a veteran: even a win scores nothing and opens no entry in the cup.
    EXPECT_EQ(finishEvent(server, id, GameType::BATTLE, 1).score, 0);
    EXPECT_FALSE(server.user(id).corvaneCupUserData->activeEntry);
}

}  // namespace
