/*
 * Runs a whole match on one device. Loading creates the game states, then brings in the scenes,
 * the engine and the players; once the view is shown, the match begins and detached tasks keep it
 * going. A turn passes through the pre-shot state into play, and callbacks then report the shot,
 * the sunk balls and the end of the shot or of the time. Both endings lead back to playTurnAfter,
 * which starts the next turn unless the engine says the game is over. The end of the game shows
 * the winner and quits.
 */
#include "game/features/h2h/driver/TestPoolGameModeController.h"

#include "engine/data/Guid.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/h2h/driver/H2HGameStates.h"
#include "game/features/h2h/driver/MatchResultsState.h"
#include "game/features/h2h/driver/PocketCaller.h"
#include "game/features/h2h/driver/TableBonusRewards.h"
#include "game/flow/FlowManager.h"
#include "game/flow/modes/MessageStates.h"
#include "game/online/models/MatchBotConfig.h"
#include "game/table/ai/RuzuDuzuAIManager.h"
#include "game/table/hud/CommonPoolGameUIController.h"
#include "game/table/hud/PlayerHudElementController.h"
#include "game/table/modes/MessageInfo.h"
#include "game/table/modes/SyncH2HPoolEngineManagerAdapter.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/online/SyncH2HGameManager.h"
#include "game/table/rules/online/SyncH2HPoolPlayer.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameState.h"
#include "game/ui/toolkit/AnimationAudioPlayer.h"

using Driver = TestPoolGameModeController;

namespace {

constexpr double secondsAgainstComputer = 60, secondsInHotSeat = 3000;
constexpr float pauseBeforeTurn = 1, pauseAfterMatch = 3;

}  // namespace

void TestPoolGameModeController::describe(TypeDescription<TestPoolGameModeController>& type) {
    type.name("TestPoolGameModeController")
        .base<PoolGameModeBaseDriver>()
        .field("gameUI", &Driver::gameUI, required)
        .field("timerExpiredAudio", &Driver::timerExpiredAudio)
        .field("nineBallEngineTemplate", &Driver::nineBallEngineTemplate);
}

// ---- loading ----

void TestPoolGameModeController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    // Other data, or none, leaves the defaults of TestModeConfig in force.
    if (const auto* const given = data.as<TestModeConfig>()) config = *given;
    room = config.room;
    if (config.tourType == TourType::fastbreak)
        throw Exception("Trying to load incorrect gamemode controller for Fastbreak.");
    matchResultsState = gameStateMgr->createGameState<MatchResultsState>(*this);
    TimesUpState* const timesUp = gameStateMgr->createGameState<TimesUpState>(*this);
    // The sound is set through the concrete type, because the member keeps the state only as a
    // GameModeState.
    timesUp->timerExpiredAudio = timerExpiredAudio;
    timesUpState = timesUp;
    idleState = gameStateMgr->createGameState<H2HIdleState>(*this);
    playState = gameStateMgr->createGameState<H2HPlayState>(*this);
    preShotState = gameStateMgr->createGameState<H2HPreShotState>(*this);
    postShotState = gameStateMgr->createGameState<H2HPostShotState>(*this);
    pocketCaller = makeOwner<PocketCaller>(*this);
    // The base class loads as the follow-up to prepareMatch. The lambda copies the arguments,
    // since it may run after beginLoad has returned and its own parameters are gone.
    loadAfter(prepareMatch(), loadPromise,
              [=, this] { OfflineMatchDriver::beginLoad(loadPromise, data, restoreState); });
}

// The order matters: the play mode is set before anything loads, and the engine has to exist
// before setAiConfig reaches for its AI manager.
Task<> TestPoolGameModeController::prepareMatch() {
    RuzuDuzuGameLogic::setPlayMode(config.playMode);
    co_await loadScenes();
    engine = co_await loadAndInitGameEngine<SyncH2HPoolEngineManagerAdapter>(makeEngineConfig());
    setAiConfig();
    seatPlayers();
}

std::shared_ptr<Template> TestPoolGameModeController::getPoolEngineTemplate() const {
    return config.tourType == TourType::nineball ? nineBallEngineTemplate : OfflineMatchDriver::getPoolEngineTemplate();
}

// A given match id is passed on as it is, while an empty one is replaced by a new guid for each
// match. The rack is loaded here for 9-ball; for 8-ball gameLayout keeps its default.
std::shared_ptr<H2HAdapterConfig> TestPoolGameModeController::makeEngineConfig() const {
    const auto setup = std::make_shared<H2HAdapterConfig>(playScene());
    setup->localPlayerInfo.userId = "player1";
    setup->otherPlayerInfo.userId = "player2";
    setup->matchId = config.matchId.empty() ? newGuid() : config.matchId;
    setup->rules = config.rules;
    if (config.hasTableBonuses) setup->bonusConfig = {1, 1, 1};
    if (config.tourType == TourType::nineball) setup->gameLayout = resources().load<GameLayout>("table/rack-9-ball");
    return setup;
}

// Against the computer only the other player gets a bot config: a copy of the given one, so that
// changes to it don't reach the caller's, or else a stock one. In the hot seat both people get
// one, though they aim for themselves, and just when aim assist is on.
void TestPoolGameModeController::setAiConfig() {
    if (!isHotSeatMode()) {
        SyncH2HPoolPlayer::otherPlayer()->botConfig = config.computer
                                                          ? std::make_shared<MatchBotConfig>(*config.computer)
                                                          : botThatMisses(50, {{50, 25, 25, 50}});
    } else if (config.hasAimAssist) {
        engine->aiManager->aimAssist = true;
        for (const Player& player : RuzuDuzuPlayer::players()) player->botConfig = botThatMisses(0, {{60, 20, 20, 0}});
    }
}

void TestPoolGameModeController::didShow() {
    OfflineMatchDriver::didShow();
    playSceneAudio();
    startMatch().forget();
}

// ---- turns ----

Task<> TestPoolGameModeController::startMatch() {
    // The fly-by is awaited, so the game doesn't start underneath it. initTurns has to come before
    // the first turn, because playTurnAfter reads the current player.
    if (config.playFlyBy) co_await playFlyBy();
    engine->startGame();
    engine->gameManager()->initTurns(config.breaker);
    gameUI->show();
    co_await playTurnAfter(0);
}

// The game can end while this task sleeps, so it is asked again after each wait; otherwise a late
// turn would replace the results state with a pre-shot or play state. The wait given comes on top
// of the pause inside: after a timeout the next shot starts 1 + 1 = 2 seconds later, after an
// ordinary shot 0 + 1 = 1 second.
Task<> TestPoolGameModeController::playTurnAfter(float seconds) {
    co_await waitFor(seconds);
    if (engine->isGameOver()) co_return;
    gameStateMgr->setGameState(*preShotState);
    co_await waitFor(pauseBeforeTurn);
    if (engine->isGameOver()) co_return;
    gameStateMgr->setGameState(*playState);
    const Player player = RuzuDuzuPlayer::currentPlayer();
    const Instant now = TimeUtil::gameTimeNow();
    // A turn that starts at game time 100 s ends at 160 s against the computer and at 3100 s in
    // the hot seat.
    const Duration time = Duration::fromSeconds(isHotSeatMode() ? secondsInHotSeat : secondsAgainstComputer);
    engine->gameManager()->playNextShot(std::make_shared<H2HTimer>(now, now + time, player, player->shotNumber, 0));
}

void TestPoolGameModeController::onBeginTurn(const Timer& timer) {
    panelOf(*RuzuDuzuPlayer::currentPlayer()).setTimer(timer);
    // The cast gives null for any other kind of timer; playTurnAfter hands the engine an H2HTimer.
    // The event comes last, so listeners find the HUD set up and the pocket already asked for.
    gameUI->onBeginTurn(std::dynamic_pointer_cast<H2HTimer>(timer));
    callShot().done();
    onTurn.raise();
}

void TestPoolGameModeController::onStartShot(const Player& player) {
    panelOf(*player).resetTimer();
    gameUI->onStartShot(player);
}

void TestPoolGameModeController::onBallSunk(PoolBall& ball, const Player& player) {
    gameUI->onBallSunk(ball);
    // The temporary holds the bonus list by reference and is used up within this statement, so it
    // can't outlast the game state it reads.
    TableBonusRewards{*this, *engine, player, engine->gameState()->bonusState.bonusesEarned}.showThoseOf(
        {ball.id, ball.pocketId()});
}

void TestPoolGameModeController::onEndShot(const Player& player, const MessageInfo* message, const Timer&) {
    TableBonusRewards{*this, *engine, player, engine->gameState()->bonusState.bonusesEarned}.showFeltBonus();
    // A null message becomes an empty box, which the post-shot state receives in its place.
    gameStateMgr->setGameState(*postShotState, message ? Box(*message) : Box());
    gameUI->onEndShot(player);
    pocketCaller->clear();
}

// The next turn starts from here and not from onEndShot, so the post-shot state can take as long
// as it needs.
void TestPoolGameModeController::exitPostShotState() {
    gameStateMgr->setGameState(*idleState);
    playTurnAfter(0).forget();
}

// A turn lost to the clock skips the post-shot state, so this has to start the next turn itself.
// Whose turn it was decides both the wording of the message and its flag.
void TestPoolGameModeController::onEndTime(const std::shared_ptr<GameTimer>&) {
    pocketCaller->clear();
    gameUI->onEndTime();
    gameStateMgr->setGameState(*timesUpState);
    panelOf(*RuzuDuzuPlayer::currentPlayer()).resetTimer();
    const bool isOwn = isLocalPlayersTurn();
    setGameMessage({localized(isOwn ? "gameplay.youRanOutOfTime" : "gameplay.opponentRanOutOfTime"), isOwn});
    playTurnAfter(pauseBeforeTurn).forget();
}

// ---- the end ----

void TestPoolGameModeController::gameIsOver() { showWinnerAndQuit().forget(); }

// The winner must be settled before this runs, as the pointer is dereferenced for the name. The
// message stays for 3 seconds before the mode is left.
Task<> TestPoolGameModeController::showWinnerAndQuit() {
    gameStateMgr->setGameState(*matchResultsState);
    gameUI->gameIsOver();
    setGameMessage({localized("hotSeat.wins", {{"player", nameOf(*RuzuDuzuPlayer::GetWinner())}}), false, false});
    co_await waitFor(pauseAfterMatch);
    quit();
}

// A handler replaces the way to the main menu. It is given true after a finished game and false
// when the player leaves midway.
void TestPoolGameModeController::quit() {
    if (config.onQuit) return config.onQuit(engine->isGameOver());
    FlowManager::instance()->loadFrontEndScreen(TemplatePaths::MainMenuScreen).done();
}

// ---- calling a pocket ----

Promise<> TestPoolGameModeController::callShot() { return pocketCaller->ask(); }
bool TestPoolGameModeController::isRequiredToCallShot(const SyncH2HPoolPlayer& player) {
    return pocketCaller->isRequiredOf(player);
}
bool TestPoolGameModeController::isOpponentCallingShot() {
    return isRequiredToCallShot(*SyncH2HPoolPlayer::otherPlayer());
}

// Without a pocket nothing is accepted and the call stays as it was. The flag about the server
// goes unused, since there is none to tell.
void TestPoolGameModeController::onSelectingPocket(std::optional<int> pocketId, bool) {
    if (pocketId) pocketCaller->accept(*pocketId);
}

// ---- the HUD ----

void TestPoolGameModeController::onRepositioningPocketedBall(int) {
    gameUI->initBallReturn(engine->gameState()->pocketedBallIds);
}
void TestPoolGameModeController::openOpponentsSpinModal(const SpinModalData& data) {
    gameUI->openOpponentsSpinModal(data);
}
IWaiter* TestPoolGameModeController::waiter() { return getComponent<H2HWaitUtil>(); }
bool TestPoolGameModeController::isLocalPlayersTurn() { return engine->isLocalPlayersTurn(); }
