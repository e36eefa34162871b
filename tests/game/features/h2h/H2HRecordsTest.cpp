// What the players of a head-to-head match and the server say to each other.
#include "game/features/h2h/api/H2HActions.h"
#include "game/features/h2h/api/H2HMatchSession.h"
#include "game/features/h2h/api/PlayerControls.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/User.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameState.h"
#include "game/table/rules/eightball/AightRuzuDuzuPlayer.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"
#include "tests/support/HeadlessTest.h"
#include "tests/support/RecordTest.h"

namespace {

using testing::HasSubstr;
using testing::Not;

struct H2HRecordsTest : HeadlessTest {
    // The tests read records whose class is named in a "type" member, so the game's types are
    // registered before each test body runs.
    H2HRecordsTest() { registerGameTypes(); }
};

TEST_F(H2HRecordsTest, WhatIsNotSetIsNotWritten) {
    EXPECT_EQ(toJson(UserForfeitMatchAction("u", "m")),
              R"({"type":"UserForfeitMatchAction","matchId":"m","userId":"u"})");
    EXPECT_EQ(toJson(SpinModalData({}, false)), R"({"type":"SpinModalData","openAngleUI":false})");
    H2HUserShotTakenAction shot("u", "m", 0, 3);
    shot.shotStartInstant = newYearAt("10:00");
    // The instant is written under another name than the field's, shotStartTime instead of
    // shotStartInstant, and the members left unset must not appear even as null.
    EXPECT_THAT(toJson(shot), AllOf(HasSubstr(R"("shotStartTime":"2026-01-01T10:00:00Z")"), Not(HasSubstr("endState")),
                                    Not(HasSubstr("tableBonuses")), Not(HasSubstr("shotData"))));
    // A type name that is not accepted makes the reading throw, so no half-filled record comes out
    // of it.
    EXPECT_THROW(readRecord<UserMatchAction>(R"({"type": "UserShotTakenAction"})"), Exception);
    EXPECT_THROW(readRecord<MatchEvent>(R"({"type": "ShotInputStartedEvent"})"), Exception);
}

TEST_F(H2HRecordsTest, AnEndStateArrivesAsItWasWhenItWasSet) {
    H2HEndState state;
    state.ballsState.emplace_back().id = 8;
    state.gameState = std::make_shared<AightRuzuDuzuGameState>();
    state.players = {std::make_shared<AightRuzuDuzuPlayer>()};
    state.players[0]->shotNumber = 1;
    H2HCueBallPlacedAction action("u", "m", 0, 1);
    action.endState = state;
    // The state holds this player by pointer, so a mere copy of the struct would show 2 later. The
    // 1 expected below proves that the assignment to endState had already written the player down.
    state.players[0]->shotNumber = 2;

    const auto arrived = readRecord<UserMatchAction>(toJson(action));
    const auto& endState = dynamic_cast<H2HCueBallPlacedAction&>(*arrived).endState;
    // Asked for as a kind it is not, the end state gives an empty pointer and does not throw.
    EXPECT_FALSE(endState.decode<SimultaneousH2HEndState>());
    const auto decoded = endState.decode<H2HEndState>();
    EXPECT_EQ(decoded->ballsState.at(0).id, 8);
    EXPECT_TRUE(std::dynamic_pointer_cast<AightRuzuDuzuGameState>(decoded->gameState));
    EXPECT_EQ(dynamic_cast<AightRuzuDuzuPlayer&>(*decoded->players.at(0)).shotNumber, 1);
}

TEST_F(H2HRecordsTest, TurnsThatRanOutAreAddedToAResumedFastBreak) {
    // Three turns are listed with 2 points each, but the player's own results hold just shot 2,
    // with 1 point. Entry 0 stands for shot 1, so shots 1 and 3 are filled in and shot 2 keeps its
    // 1: 2 + 1 + 2 = 5.
    const auto state = readRecord<PlayerState>(R"({"endState": {"type": "SimultaneousH2HEndState", "player":
        {"type": "SimultaneousH2HPoolPlayer", "resultPerShot": {"2": {"totalPenaltyThisShot": 1}}}}, "fastbreakShotInfo": [
        {"shotResult": {"totalPenaltyThisShot": 2}}, {"shotResult": {"totalPenaltyThisShot": 2}},
        {"shotResult": {"totalPenaltyThisShot": 2}}]})");
    const auto player = state->getEndState<SimultaneousH2HEndState>()->player;
    EXPECT_EQ(player->shotNumber, 3);
    EXPECT_EQ(player->totalScore(), 2 + 1 + 2);
    EXPECT_TRUE(player->resultPerShot.at(3).find(SimultaneousH2HPenalty::Type::NoShot));
}

TEST_F(H2HRecordsTest, TheTableIsTheHostsElseOnesOwnElseTheDefault) {
    H2HMatchSession session;
    session.hostPlayersInventory = readRecord<Inventory>(R"({"bags": [{"selectedTableId": "hosts"}]})");
    session.localUser = readRecord<User>(R"({"inventory": {"bags": [{"selectedTableId": "own"}]}})");
    const auto tableWith = [&](std::set<std::string> known, std::set<std::string> onDevice) {
        return session
            .getTableBeingPlayedOn([&](const std::string& id) { return known.contains(id); },
                                   [&](const auto& table) { return onDevice.contains(table.tableId); })
            .tableId;
    };
    EXPECT_EQ(tableWith({"hosts", "own"}, {"hosts", "own"}), "hosts");
    EXPECT_EQ(tableWith({"hosts", "own"}, {"own"}), "own");
    EXPECT_EQ(tableWith({"hosts", "own"}, {}), "table_1");
    // A host's table that is not known leads straight to the default, even though one's own is
    // known and on the device.
    EXPECT_EQ(tableWith({"own"}, {"own"}), "table_1");
}

}  // namespace
