/*
 * Tests the league service alone, on scripted data: which case each rank earns, and which rank a
 * player held before his latest coins and games.
 */
#include "game/features/leagues/service/LeagueService.h"
#include "tests/support/ScriptedServiceTest.h"

namespace {

using LeagueServiceTest = ScriptedServiceTest;

TEST_F(LeagueServiceTest, RanksHaveCasesAndEarlierRanksAreReckoned) {
    const auto& leagues = link->add<LeagueServiceApi, LeagueService>();
    logInWith(
        "{}",
        R"({"leagueDivisions": [{"id": 1, "rewards": [{"max": 1, "bagType": "gold"}, {"max": 2, "bagType": "silver"}]}]})");
    // "max" counts the ranks a reward covers, following on from the one before: one gold, then two
    // silver for ranks 2 and 3.
    EXPECT_EQ(leagues.getMysteryBagsForRanks(1),
              (OrderedMap<int, BagType>{{1, BagType::gold}, {2, BagType::silver}, {3, BagType::silver}}));
    EXPECT_TRUE(leagues.getMysteryBagsForRanks(2).empty());

    LeagueLeaderboard board;
    board.entries = {{"a", 2000, 1}, {"me", 1000, 5}, {"b", 700, 3}, {"c", 500, 1}};
    // The coins and games are taken off first: 1000 - 600 leaves 400, below c's 500, hence rank 4.
    // With 300 off he ties with b at 700, and games decide: 5 - 1 = 4 beats b's 3, while 5 - 3 = 2
    // does not.
    EXPECT_EQ(leagues.calculatePreviousRank(board, "me", 600, 2), 4);
    EXPECT_EQ(leagues.calculatePreviousRank(board, "me", 300, 1), 2) << "as many coins, more games";
    EXPECT_EQ(leagues.calculatePreviousRank(board, "me", 300, 3), 3);
    EXPECT_THROW(leagues.calculatePreviousRank(board, "nobody", 0, 0), Exception);
}

}  // namespace
