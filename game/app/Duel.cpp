/*
 * Plays racks between two computer players and keeps a record for each. playRack() opens a table
 * and calls playTurn() until the game is over, while callbacks from the table set hasTurn and
 * measure the thinking. Everything advances through waitUntil(), which runs frames until a
 * condition holds, and which also passes on failures from the frames. The second player acts
 * through the table's own computer player; the first is the table's local player, so his shot is
 * started here.
 */
#include "game/app/Duel.h"

#include <thread>

#include "engine/base/Random.h"
#include "game/app/OfflineTable.h"
#include "game/online/models/BotLadder.h"
#include "game/table/ai/players/H2HAIManager.h"
#include "game/table/modes/SyncH2HPoolEngineManagerAdapter.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/rules/online/SyncH2HGameManager.h"
#include "game/table/rules/online/SyncH2HPoolPlayer.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameState.h"
#include "game/table/shot/NewCueStickController.h"

namespace {

constexpr int mostTurns = 300;
// 5400 frames, which are 90 seconds at 60 frames a second.
constexpr int mostFrames = 90 * 60;  // of one wait
constexpr std::chrono::microseconds frameTime{16667};

std::shared_ptr<MatchBotConfig> botOf(int strength) {
    return std::make_shared<MatchBotConfig>(BotLadder::load().botConfig(strength));
}

// The table takes him for a person, and leaves the calling and the stroke to him.
Task<> playFirstPlayersShot(Ref<TestPoolGameModeController> match) {
    const auto player = RuzuDuzuPlayer::mainPlayer();
    SyncH2HPoolEngineManagerAdapter& table = *match->poolEngineManager();
    const auto query = std::make_shared<CalcQuery>(player);
    const ShotPtr shot = (co_await table.aiManager->calculateShot(query, false)).shot;
    // The search may choose to let the turn pass; then the timer is ended at once and no ball is
    // struck.
    if (query->allowTimerToExpire) co_return table.gameManager()->callOnEndTimer(true);
    // The pocket has to be called before the stroke; a shot without a pocket calls number 0.
    if (match->isRequiredToCallShot(dynamic_cast<SyncH2HPoolPlayer&>(*player)))
        match->onSelectingPocket(shot->pocket ? shot->pocket->id : 0, false);
    player->cueStickController->playShot(player->cueStickController->getImpulse(*shot));
}

}  // namespace

Duel::Duel(const DuelSettings& settings) : settings(settings), headless({.workers = WorkerMode::immediate}) {
    sharedRandom().seed(settings.seed);
}

void Duel::playRack() {
    // Each finished rack has one winner, so the sum of wins numbers the racks from 0. It goes into
    // the match id and makes the players break in turn: 0 and 2 for one, 1 and 3 for the other.
    const int rack = played[0].racksWon + played[1].racksWon;
    TestModeConfig config =
        casualGame(settings.isNineBall ? TourType::nineball : TourType::eightball, botOf(settings.strengths[1]));
    config.rules = settings.rules;
    config.matchId = "duel " + std::to_string(settings.seed) + "-" + std::to_string(rack);
    config.breaker = rack % 2;
    config.playFlyBy = false;
    const auto opening = openOfflineTable(config);
    opening.forget();
    waitUntil("the table", [&] { return !opening.isRunning(); });
    match = opening.toPromise().value();
    // No frame runs between the opening and this call, so the callbacks are in place before the
    // next frames bring a turn.
    watchTable();
    int turns = 0;
    do {
        if (++turns > mostTurns) throw Exception("A rack didn't end within " + std::to_string(mostTurns) + " turns");
        playTurn();
    } while (!match->poolEngineManager()->isGameOver());
    ++played.at(static_cast<std::size_t>(RuzuDuzuPlayer::GetWinner()->playerId)).racksWon;
}

void Duel::watchTable() {
    match->onTurn.add(*match, [this] { hasTurn = true; });
    // The opponent got his strength through the match configuration; the first player gets his
    // here.
    RuzuDuzuPlayer::mainPlayer()->botConfig = botOf(settings.strengths[0]);
    auto& computer = dynamic_cast<H2HAIManager&>(*match->poolEngineManager()->aiManager);
    computer.onStartThinking.add(*match, [this] {
        thinkingSince = SteadyClock::now();
        // Worker threads are used only while a player thinks; onShotSelected() goes back to
        // immediate work.
        if (settings.thinksInRealTime) headless.setWorkers(WorkerMode::threads);
    });
    computer.onShotSelected.add(*match, [this](const ShotContext& shotContext) { onShotSelected(shotContext); });
}

void Duel::onShotSelected(const ShotContext& shotContext) {
    Record& record = played.at(static_cast<std::size_t>(shotContext.player->playerId));
    // Relies on onStartThinking having come before, which set thinkingSince.
    record.thinkingTimes.push_back(std::chrono::duration<double>(SteadyClock::now() - *thinkingSince).count());
    thinkingSince.reset();
    headless.setWorkers(WorkerMode::immediate);
    record.searchesTimedOut += shotContext.hasRunOutOfTime;
    if (!shotContext.allowTimerToExpire) ++record.kindsOfShot[shotContext.selectedShot->shotType];
}

void Duel::playTurn() {
    // Takes the signal and clears it in one step, so each turn is played once.
    waitUntil("the next turn", [&] { return std::exchange(hasTurn, false); });
    const auto player = RuzuDuzuPlayer::currentPlayer();
    const SyncH2HPoolEngineManagerAdapter& table = *match->poolEngineManager();
    const SyncH2HRuzuDuzuGameState& state = *table.gameState();
    // Read before the stroke, because the state moves on with the shot.
    const bool isBreak = state.inBreak();
    Record& record = played.at(static_cast<std::size_t>(player->playerId));
    const double start = gameClock().time();

    if (player->isLocalPlayer()) playFirstPlayersShot(match).forget();
    // A turn ends in a shot or with the player's timer gone; the second counts as a turn let pass.
    waitUntil("a shot", [&] { return table.physicsManager->anyShotInProgress() || !player->timer; });
    if (!player->timer) {
        ++record.turnsLetPass;
        return;
    }
    // Game time, not real time: it advances with the frames, however fast they run.
    record.turnTimes.push_back(gameClock().time() - start);
    waitUntil("the balls to lie still", [&] { return !table.physicsManager->anyShotInProgress(); });
    if (isBreak) return;
    const bool isOver = table.isGameOver();
    ++record.shots;
    // While the rack goes on, keeping the turn counts as a pot and ball in hand as a foul. Once it
    // is over the winner decides: the last shot is a pot if the shooter won, else a foul.
    record.pots += isOver ? player->isWinner : !state.needToChangeTurn;
    record.fouls += isOver ? !player->isWinner : state.cueBallInHand;
}

void Duel::waitUntil(const char* what, const std::function<bool()>& condition) {
    for (int frames = 0; !condition(); ++frames) {
        if (frames == mostFrames) throw Exception(std::string("Waited in vain for ") + what);
        const auto start = SteadyClock::now();
        headless.frames();
        // Holds a frame to about a sixtieth of a second, but only while someone thinks in real
        // time; all other frames run at full speed.
        if (thinkingSince && settings.thinksInRealTime) std::this_thread::sleep_until(start + frameTime);
        for (const Headless::Failure& failure : headless.takeFailures()) std::rethrow_exception(failure.exception);
    }
}
