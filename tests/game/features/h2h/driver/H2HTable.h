// The whole client at a head-to-head table of the real server: against a computer player, or a peer whose shots are
// worked out on the client's own table.
#pragma once
#include <optional>

#include "game/features/h2h/api/H2HActions.h"
#include "game/features/h2h/driver/H2HPoolGameModeController.h"
#include "game/table/modes/SyncH2HPoolEngineManagerAdapter.h"
#include "tests/support/GameTest.h"
#include "tests/support/MatchPeer.h"

// What is the same in every game.
class DuelTest : public GameTest {
protected:
    DuelTest();

    void enter(TourType tourType, int tour);
    void enterWithPeer(TourType tourType, int tour, const TestServer::Edit& edit = {});  // he hosts
    std::optional<MatchPeer> peer;

    static bool showsResults();
    void leaveResults();
    // When the results have shown: the fee was taken once, and that many halves of the purse were paid once.
    void expectPaid(std::int64_t coinsBefore, int halves);
    void cutFor20Seconds();

    void waitSeconds(const std::string& what, float mostSeconds, const std::function<bool()>& condition) {
        waitUntil(what, condition, static_cast<int>(mostSeconds * 60));
    }
};

class H2HTableTest : public DuelTest {
protected:
    // They return when the first turn has begun. The peer breaks.
    void playComputer(TourType tourType = TourType::eightball, int tour = 1);
    void playPeer(const TestServer::Edit& edit = {});

    static H2HPoolGameModeController* running();  // null between matches
    static H2HPoolGameModeController& driver() { return *running(); }
    static SyncH2HPoolEngineManagerAdapter& table() { return *driver().poolEngineManager(); }
    static bool isTurnOpen();

    void waitForTurn();  // or for the results
    // Whoever has the turn, unless it is the computer's; they return when the cue has been let go.
    void shoot();
    H2HUserShotTakenAction peersShot();
    void playUntilTurnOf(bool localPlayer);
    void playToResults();
};
