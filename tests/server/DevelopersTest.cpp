/*
 * Takes one account through the debug commands and looks after each at the stored user or the
 * reply. They are refused until servesDevelopers is set and the server restarted, so the refusal
 * is tested first. The steps share the account, and its reset must come last because it leaves the
 * device with another one.
 */
#include <gmock/gmock.h>

#include "game/features/cup/api/CupCommands.h"
#include "game/features/h2h/api/H2HCommands.h"
#include "game/features/leagues/api/LeagueCommands.h"
#include "game/features/leagues/api/LeagueUserData.h"
#include "game/online/debug/DebugCommands.h"
#include "game/online/models/CorvaneCupUserData.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/RewardGrant.h"
#include "game/online/models/User.h"
#include "tests/support/TestServer.h"

namespace {

TEST(ServerDevelopersTest, TheyChangeTheirOwnAccountAndNobodyElseMay) {
    TestServer server;
    EXPECT_EQ(server.peer().refusalOf<EndCorvaneCupCommand>(), "NOT_IMPLEMENTED");
    server.settings.servesDevelopers = true;
    server.restart();
    const TestUser me = server.makeUser({}, "veteran");
    Peer peer = server.peer(me);
    // Reads the stored user anew at each call, so an expectation sees what the command before it
    // did.
    const auto user = [&] { return server.user(me.id); };

    peer.run<SetUserValueCommand>({"virtual", "", "", 77, 0});
    EXPECT_EQ(user().globalProgress->virtualCoins, 77);
    EXPECT_EQ(peer.refusalOf<SetUserValueCommand>({"happiness", "", "", 1, 0}), "INVALID_REQUEST");
    peer.run<FakeRewardCommand>({"premium", "", 5});
    EXPECT_EQ(user().rewards->rewardsToClaim.back()->rewardItem.premium, 5);
    EXPECT_TRUE(peer.run<ClaimTableBonusRewardCommand>({TableBonusType::felt, 2}).rewardedItem);

    peer.run<SetLeagueProgressDebugCommand>({900, 4});
    const auto board =
        peer.run<GetLeagueLeaderboardCommand>({user().leagueUserData->currentLeague->leagueId}).leaderboard;
    EXPECT_EQ(firstWhere(board->entries, &LeagueLeaderboardEntry::userId, me.id)->coins, 900);

    peer.run<SetCorvaneCupRanksCommand>({3, 7});
    // A copy from before the end of the cup, to be compared with the completed entry and with the
    // next one, which must start later.
    const std::optional<CorvaneCupEntry> cup = user().corvaneCupUserData->activeEntry;
    EXPECT_GT(cup->corvaneCupScore, 0);
    peer.run<EndCorvaneCupCommand>();
    EXPECT_EQ(user().corvaneCupUserData->completedEntries.back().corvaneCupId, cup->corvaneCupId);
    EXPECT_GT(user().corvaneCupUserData->activeEntry->startDate, cup->startDate);

    peer.run<ResetUserCommand>();
    EXPECT_NE(server.peer(me).id(), me.id) << "the same device has a new account";
}

}  // namespace
