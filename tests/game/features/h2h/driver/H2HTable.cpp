/*
 * Brings the client into head-to-head matches and plays them turn by turn, against a computer
 * player or against a peer who joins the same test server. waitForTurn sits under the play loops:
 * it answers the peer's input events and returns either on an open turn or on the results, so a
 * caller that can reach the end has to ask which it was. The local player's shots go through
 * SelfPlay, while the peer's are worked out by the client's own physics and sent as finished
 * reports. shoot returns as soon as the turn closes, which is before the balls lie still.
 */
#include "tests/game/features/h2h/driver/H2HTable.h"

#include "engine/base/Random.h"
#include "game/app/SelfPlay.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/h2h/driver/MatchResultsState.h"
#include "game/features/leaderboards/widgets/StandingsViews.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/online/models/RewardGrant.h"
#include "game/table/ai/RuzuDuzuAIManager.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/rules/online/SyncH2HGameManager.h"
#include "game/table/rules/online/SyncH2HPoolPlayer.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameLogic.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameState.h"
#include "game/table/shot/NewCueStickController.h"

// With a fixed seed sharedRandom gives the same sequence in each test, so what draws from it can
// be repeated.
DuelTest::DuelTest() { sharedRandom().seed(7); }

void DuelTest::enter(TourType tourType, int tour) {
    await(SelfPlay::enterMatch(currentGameData()->h2hConfigs.at(tourType).at(tour)).toPromise());
}

void DuelTest::enterWithPeer(TourType tourType, int tour, const TestServer::Edit& edit) {
    peer.emplace(server.peer(edit, "veteran"));
    // The peer joins first and waits, because enter returns only when the client is in its match.
    // His response is therefore read after enter and has to say "match" before he sits down.
    peer->join(currentGameData()->h2hConfigs.at(tourType).at(tour)->matchConfigId);
    enter(tourType, tour);
    if (peer->response() != "match") throw Exception("the peer isn't in the match");
    peer->sitDown();
}

bool DuelTest::showsResults() {
    return dynamic_cast<MatchResultsState*>(GameStateManager::instance()->getCurrentState());
}

void DuelTest::leaveResults() {
    // The cast to a reference throws when another state is current, so a call before the results
    // fails here and not in the wait below.
    dynamic_cast<MatchResultsState&>(*GameStateManager::instance()->getCurrentState()).exit();
    waitUntil("the match has gone", [this] {
        // A popup may come up at any moment of the way back, so each poll dismisses the one it
        // finds.
        if (auto* const news = dynamic_cast<UIScreen*>(layer(LayerType::Popups).getCurrentView(false))) news->dismiss();
        auto* const screen = dynamic_cast<UIScreen*>(layer(LayerType::Screen).getCurrentView(false));
        const bool isBoard = dynamic_cast<StandingsResultScreen*>(screen);
        // The standings are dismissed only once they have finished showing; until then the poll
        // goes on.
        if (isBoard && screen->doneShowing()) screen->dismiss();
        // Done means some other screen is up, no game mode is left and no splash covers it.
        return screen && !isBoard && !GameModeManager::getCurrentGameMode() && layer(LayerType::Splash).views().empty();
    });
    settle();
}

void DuelTest::expectPaid(std::int64_t coinsBefore, int halves) {
    waitForView(TemplatePaths::MatchResultsScreen);
    const H2HMatchSession& session = *PoolEngineManager::tavGameModeDriver<H2HMatchDriver>()->getMatchSession();
    const int fee = session.h2hConfig->coinCost;
    // The multiplier counts for a full purse only. With a fee of 100, no half leaves 100 less than
    // before, one half gives the fee back, two halves leave 100 more, and two with a multiplier of
    // 3 pay 600, which is 500 more.
    const int multiplier = halves == 2 ? session.matchInfo->coinRewardMultiplier.value_or(1) : 1;
    EXPECT_EQ(coins(), coinsBefore - fee + halves * fee * multiplier);
    // A match reward still waiting to be claimed on the server would mean a second payment of the
    // same purse.
    const User user = server.user(player.id);
    for (const auto& grant : user.rewards->rewardsToClaim)
        EXPECT_FALSE(dynamic_cast<H2HMatchRewardGrant*>(grant.get()));
}

void DuelTest::cutFor20Seconds() {
    server.cut(TestServer::Cut::silent);
    headless.run(20);
    server.mend();
}

H2HPoolGameModeController* H2HTableTest::running() {
    return PoolEngineManager::tavGameModeDriver<H2HPoolGameModeController>();
}

bool H2HTableTest::isTurnOpen() {
    // The manager is checked for null before driver() is used, since driver() dereferences a
    // pointer that is null between matches.
    const RuzuDuzuGameManager* const match = RuzuDuzuGameManager::instance();
    return match && !match->gameIsComplete && match->isTimerRunning() && !driver().isShotInPlay();
}

void H2HTableTest::playComputer(TourType tourType, int tour) {
    enter(tourType, tour);
    waitForTurn();
}

void H2HTableTest::playPeer(const TestServer::Edit& edit) {
    enterWithPeer(TourType::eightball, 1, edit);
    waitForTurn();
}

void H2HTableTest::waitForTurn() {
    // Holds the last shot index that the peer has reported ready for; -1 stands for none yet.
    int readyFor = -1;
    waitSeconds("a turn begins", 90, [&] {
        if (peer && peer->line && peer->events().find("input(me") != std::string::npos)
            if (const int index = peer->last<H2HInputStartedEvent>().shotIndex; std::exchange(readyFor, index) != index)
                peer->act(peer->action<UserShotReadyAction>(index));
        // The results count as well, or a match that has just ended would hold the wait for its
        // full 90 seconds.
        return isTurnOpen() || showsResults();
    });
}

// The shot is returned and not sent, so that a test can alter it or hold it back. A pocket call
// that the rules demand does go to the server here, and the second after it lets the call arrive
// ahead of the shot.
H2HUserShotTakenAction H2HTableTest::peersShot() {
    const auto player = SyncH2HPoolPlayer::otherPlayer();
    const ShotPtr shot = await(table().aiManager->easiestPot(player).toPromise());
    if (driver().isRequiredToCallShot(*player)) {
        auto call = peer->action<H2HCallShotAction>(player->shotIndex());
        call.pocketIndex = shot->pocket ? shot->pocket->id : 0;
        peer->act(call);
        headless.run(1);
    }
    const FImpulse impulse = player->cueStickController->getImpulse(*shot);
    PhysicsManager& physics = *table().physicsManager;
    // Taken before the simulation, because the report has to name the positions that the shot
    // starts from.
    const auto before = physics.syncAndGetBallsMechanicalState(table().poolBalls);
    ShotSimResults results =
        *await(physics.simulate(table().poolBalls, impulse, shot->cueBallPosition, player, false, {}).toPromise())
             .results;
    // The shooter is looked up among the result's own players, and this has to be done before the
    // rules judge the result.
    results.shotPlayer = RuzuDuzuGameManager::getShotPlayer(results.players, *player);

    const H2HSimResults judged =
        table().gameManager()->syncH2HGameLogic().syncH2HGameLogicProcessor().processSimResults(results);
    auto action = peer->action<H2HUserShotTakenAction>(player->shotIndex());
    action.result = judged.shotResults;
    action.shotStats = judged.shotStats;
    action.shotData = {before, impulse};
    // The time of the last result is when the shot has settled, so the list must not be empty
    // here.
    action.shotSettleTime = static_cast<double>(results.shotResults.back()->timeElapsed);
    action.shotDelayTime = SimConfig::SHOT_DELAY_DURATION;
    H2HEndState endState;
    endState.ballsState = results.ballsStateAfterShot;
    // The static casts check nothing; they rely on this table being run by the synchronised rules,
    // whose state and players have these types.
    endState.gameState = std::static_pointer_cast<SyncH2HRuzuDuzuGameState>(results.gameState);
    for (const auto& each : results.players)
        endState.players.push_back(std::static_pointer_cast<SyncH2HPoolPlayer>(each));
    action.endState = endState;
    return action;
}

// When it is neither the local player's turn nor a peer's, nothing is played here and the wait
// simply covers the computer's own shot.
void H2HTableTest::shoot() {
    if (SelfPlay::isOwnTurnOpen())
        await(SelfPlay::playEasiestShot().toPromise());
    else if (peer && !peer->act(peersShot()))
        throw Exception("the server has refused the peer's shot");
    waitSeconds("the turn is played", 130, [] { return !isTurnOpen(); });
}

void H2HTableTest::playUntilTurnOf(bool localPlayer) {
    for (waitForTurn(); driver().isLocalPlayersTurn() != localPlayer; waitForTurn()) {
        // The other one lets his time pass.
        if (localPlayer) {
            // The action carries an index but no shot, which ends the peer's turn without waiting
            // for his clock.
            peer->act(peer->action<H2HUserShotTakenAction>(SyncH2HPoolPlayer::otherPlayer()->shotIndex()));
        } else {
            table().gameManager()->callOnEndTimer(true);
        }
        // Without this wait the next waitForTurn could return at once on the turn that is just
        // being given up.
        waitSeconds("the turn ends", 5, [] { return !isTurnOpen(); });
    }
}

void H2HTableTest::playToResults() {
    // The comma makes each round wait first and then ask whether the wait ended in a turn or in
    // the results. After 300 turns the match is taken to be stuck.
    for (int turns = 0; waitForTurn(), !showsResults(); ++turns) {
        if (turns == 300) throw Exception("the match doesn't end");
        shoot();
    }
    waitForView(TemplatePaths::MatchResultsScreen);
}
