// What the server lets a player do with his cues, tables and bonuses.
#include <gtest/gtest.h>

#include "game/features/campaign/api/CampaignActiveChallenge.h"
#include "game/features/campaign/api/CampaignUserData.h"
#include "game/features/inventory/api/InventoryCommands.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/H2HUserData.h"
#include "server/core/Transaction.h"
#include "server/features/Rewards.h"
#include "tests/support/TestServer.h"

namespace {

using enum TablePartType;

// Each test starts from the veteran's account, changed so that every refusal below has one cause
// to show. The edits run as the peer is made, before a test sends its first command.
class ServerInventory : public testing::Test {
protected:
    TestServer server;
    Peer peer = server.peer(
        [](User& user) {
            // Too little for cue_3 at 300, table_3 at 1200 and the pocket bonus at 200, the prices
            // that the second test adds up.
            user.globalProgress->virtualCoins = 150;
            // Level 0 is a cue that is listed but not owned, so selecting it gives NOT_OWNED. The
            // erased cue_10 has no entry at all and gives NOT_FOUND.
            user.inventory->cues.at("cue_7")->level = 0;
            user.inventory->cues.at("cue_9")->level = 6;
            user.inventory->cues.erase("cue_10");
            user.inventory->tables.at("table_3")->purchased = user.inventory->tables.at("table_4")->purchased = false;
            // Enough pieces for table_3, which leaves its price as the reason to refuse it.
            // table_4 gets none here and fails on the pieces.
            user.inventory->tables.at("table_3")->tableShards = 3;
        },
        "veteran");
    // The whole user as text, so that a comparison notices a change in any member that is written
    // to JSON.
    std::string everything() { return toJson(server.user(peer.id())); }
};

TEST_F(ServerInventory, RefusesWhatIsNotOwnedOrCannotBePaid) {
    const std::string before = everything();
    // The commands run while this array is being filled, from top to bottom and on the same
    // account. A refusal that changed something could therefore spoil the rows after it, and the
    // last check would show it.
    const std::pair<std::string, const char*> cases[] = {
        {peer.refusalOf<SelectCueCommand>({"cue_10"}), "NOT_FOUND"},
        {peer.refusalOf<SelectCueCommand>({"cue_7"}), "NOT_OWNED"},
        {peer.refusalOf<UpgradeCueCommand>({"cue_2", 4}), "NOT_ENOUGH_PIECES"},
        {peer.refusalOf<UpgradeCueCommand>({"cue_3", 4}), "NOT_ENOUGH_CURRENCY"},
        {peer.refusalOf<UpgradeCueCommand>({"cue_6", 5}), "WRONG_LEVEL"},
        {peer.refusalOf<UpgradeCueCommand>({"cue_6", 2}), "WRONG_LEVEL"},
        {peer.refusalOf<UpgradeCueCommand>({"cue_9", 7}), "WRONG_LEVEL"},
        {peer.refusalOf<SelectTableCommand>({"table_3"}), "NOT_OWNED"},
        {peer.refusalOf<PurchaseTableCommand>({"table_3"}), "NOT_ENOUGH_CURRENCY"},
        {peer.refusalOf<PurchaseTableCommand>({"table_4"}), "NOT_ENOUGH_PIECES"},
        {peer.refusalOf<SelectTablePartCommand>({"table_2", felt, 1}), "NOT_OWNED"},
        {peer.refusalOf<SelectTablePartCommand>({"table_1", felt, 0}), "NOT_FOUND"},
        {peer.refusalOf<PurchaseTablePartCommand>({"table_2", felt, 2}), "NOT_ENOUGH_PIECES"},
        {peer.refusalOf<PurchaseTablePartCommand>({"table_2", felt, -1}), "WRONG_LEVEL"},
        {peer.refusalOf<PurchaseTablePartCommand>({"table_2", cornerPocket, 3}), "NOT_ENOUGH_CURRENCY"},
        {peer.refusalOf<UpgradeTableBonusCommand>({TableBonusType::felt, 2}), "NOT_ENOUGH_PIECES"},
        {peer.refusalOf<UpgradeTableBonusCommand>({TableBonusType::pocket, 2}), "NOT_ENOUGH_CURRENCY"},
    };
    // The row is a reference into the array, so the pointer difference is its index and names the
    // case that failed.
    for (const auto& row : cases) EXPECT_EQ(row.first, row.second) << "case " << &row - cases;
    EXPECT_EQ(everything(), before);
}

TEST_F(ServerInventory, WhatIsAskedForTwiceIsPaidOnce) {
    server.edit(peer.id(), [](User& user) { user.globalProgress->virtualCoins = 10'000; });
    // The second round asks for exactly what the first one brought, as a client does that never
    // got its answer.
    for (int time = 0; time < 2; ++time) {
        peer.run<UpgradeCueCommand>({"cue_3", 4});
        peer.run<PurchaseTableCommand>({"table_3"});
        peer.run<PurchaseTablePartCommand>({"table_2", felt, 1});
        peer.run<UpgradeTableBonusCommand>({TableBonusType::pocket, 2});
    }
    // The restart comes before the reading, so the checks see what the server kept and not just
    // what it had in memory.
    server.restart();
    const User user = server.user(peer.id());
    // One charge for each of the four commands, 1750 together, which leaves 8250. A second charge
    // for any of them would make it less.
    EXPECT_EQ(user.globalProgress->virtualCoins, 10'000 - 300 - 1200 - 50 - 200);
    EXPECT_EQ(user.inventory->cues.at("cue_3")->upgradePoints, 2);
    EXPECT_EQ(user.inventory->tableBonuses.at(TableBonusType::pocket)->upgradePoints, 2);
}

// A ball with none left can still be selected while the running match or challenge is the one that
// consumed it. Otherwise the command is answered with the old selection and not refused.
TEST_F(ServerInventory, HisLastCueBallIsHisUntilHeLeavesTheTableThatHasBeenChargedForIt) {
    const auto challengeWith = [](const char* cueBallId) {
        const auto challenge = std::make_shared<CampaignActiveChallenge>();
        challenge->consumedCueBallId = cueBallId;
        return challenge;
    };
    using Match = std::optional<H2HUserData::ActiveMatchData>;
    const struct {
        const char* name;
        // An engaged match with an empty ball id differs from no match. In the last row it decides
        // alone, so the challenge's cueball_2 isn't looked at and cueball_1 stays.
        Match match;
        std::shared_ptr<CampaignActiveChallenge> challenge;
        const char* selected;
    } cases[] = {
        {"away from the tables", {}, nullptr, "cueball_1"},
        {"a challenge", {}, challengeWith("cueball_2"), "cueball_2"},
        {"another ball's challenge", {}, challengeWith("cueball_3"), "cueball_1"},
        {"a match", Match({"", "", 0, "cueball_2"}), nullptr, "cueball_2"},
        {"a match, but it is a challenge's", Match({"", "", 0, ""}), challengeWith("cueball_2"), "cueball_1"},
    };
    for (const auto& row : cases) {
        // Every row sets all four values again, since the row before may have left cueball_2
        // selected.
        server.edit(peer.id(), [&](User& user) {
            user.inventory->cueBalls.at("cueball_2")->quantity = 0;
            user.inventory->selectedBag().selectedCueBallId = "cueball_1";
            user.h2hUserData->activeMatch = row.match;
            user.campaignUserData->activeChallenge = row.challenge;
        });
        EXPECT_EQ(peer.run<SelectCueBallCommand>({"cueball_2"}).updatedBag->selectedCueBallId, row.selected)
            << row.name;
    }
}

// The index counts back from the latest use, and a ball used again moves to the front instead of
// being listed twice. The uses 2, 3, 4, 3 therefore give ball 3 index 0, ball 4 index 1 and ball 2
// index 2.
TEST_F(ServerInventory, CueBallsAreNumberedByTheirLastUse) {
    server.transact([&](server::Transaction& tx) {
        for (const char* const id : {"cueball_2", "cueball_3", "cueball_4", "cueball_3"})
            server::useUpCueBall(tx, tx.user(peer.id()), id);
    });
    const auto balls = server.user(peer.id()).inventory->cueBalls;
    EXPECT_EQ(balls.at("cueball_3")->lastUsedIndex, 0);
    EXPECT_EQ(balls.at("cueball_4")->lastUsedIndex, 1);
    EXPECT_EQ(balls.at("cueball_2")->lastUsedIndex, 2);
    // A ball that was never used has no index, which is not the same as 0, the latest.
    EXPECT_FALSE(balls.at("cueball_5")->lastUsedIndex);
}

}  // namespace
