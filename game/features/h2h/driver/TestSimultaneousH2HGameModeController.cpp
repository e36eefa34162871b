/*
 * Runs a match in which both players shoot at the same time, each at their own pace. After the
 * ready-go message both are given a first shot; from then on the end of a shot or of its time
 * starts that same player's next one, without regard to the other. Each chain stops once its
 * player has taken all allowed shots. A tie gives both players a new layout and one more common
 * start, and the end of the game plays the closing animation and quits.
 */
#include "game/features/h2h/driver/TestSimultaneousH2HGameModeController.h"

#include "engine/data/Guid.h"
#include "engine/types/TypeDescription.h"
#include "game/features/h2h/api/H2HMatchSession.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/h2h/driver/TableBonusRewards.h"
#include "game/flow/FlowManager.h"
#include "game/online/models/MatchBotConfig.h"
#include "game/online/models/User.h"
#include "game/table/hud/PlayerHudElementController.h"
#include "game/table/modes/SimultaneousH2HPoolEngineManagerAdapter.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/fastbreak/SimultaneousH2HGameManager.h"
#include "game/table/rules/fastbreak/SimultaneousH2HGameState.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"

using Driver = TestSimultaneousH2HGameModeController;
using FastBreakPlayer = SimultaneousH2HPoolPlayer;
using Hud = SimultaneousH2HPoolGameUIController;

namespace {

constexpr float pauseBeforeTurn = 0.6f;

// The result refers into the player, so it is good only as long as the player lives. A player of
// another type makes the cast throw std::bad_cast.
const std::vector<BonusEarned>& bonusesOf(const RuzuDuzuPlayer& player) {
    return dynamic_cast<const FastBreakPlayer&>(player).bonusState.bonusesEarned;
}

}  // namespace

void TestSimultaneousH2HGameModeController::describe(TypeDescription<TestSimultaneousH2HGameModeController>& type) {
    type.name("TestSimultaneousH2HGameModeController")
        .base<PoolGameModeBaseDriver>()
        .field("gameUI", &Driver::gameUI, required)
        .field("defaultLayout", &Driver::defaultLayout, required);
}

// ---- loading ----

void TestSimultaneousH2HGameModeController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    // The box holds one type at most, so at most one of these two lines takes effect. A bare
    // layout replaces just the rack and leaves the other settings at their defaults.
    if (const auto* const given = data.as<FastPlayLoadData>()) config = *given;
    if (const auto* const layout = data.as<GameLayout>()) config.layout = std::make_shared<GameLayout>(*layout);
    loadAfter(prepareMatch(), loadPromise,
              [=, this] { OfflineMatchDriver::beginLoad(loadPromise, data, restoreState); });
}

Task<> TestSimultaneousH2HGameModeController::prepareMatch() {
    // Without a user this is skipped, and makeEngineConfig falls back to a fixed id.
    if (user) co_await getPlayerUI()->setUserInfo(user->id);
    co_await loadScenes();
    engine = co_await loadAndInitGameEngine<SimultaneousH2HPoolEngineManagerAdapter>(makeEngineConfig());
    seatPlayers();
    gameUI->setMaxShots(maxShotsAllowed);
}

// A named table is looked up in the user's inventory, so a table id calls for a user; an empty id
// leaves the choice to the base class.
TableSceneLoaderInfo TestSimultaneousH2HGameModeController::determineTableToLoad() {
    if (config.tableId.empty()) return OfflineMatchDriver::determineTableToLoad();
    return TableSceneLoaderInfo::createFromInventory(*user->inventory, config.tableId);
}

// The rack comes from the load data if it has one and from the template's default otherwise, and
// the computer's config is chosen in the same way. The match id is new each time.
std::shared_ptr<H2HAdapterConfig> TestSimultaneousH2HGameModeController::makeEngineConfig() const {
    const auto setup = std::make_shared<H2HAdapterConfig>(playScene());
    setup->localPlayerInfo.userId = user ? user->id : "player1";
    setup->otherPlayerInfo = {"", opponentUserId, config.computer ? config.computer : botThatMisses(0)};
    setup->matchId = newGuid();
    setup->gameLayout = config.layout ? config.layout : defaultLayout;
    if (config.hasTableBonuses) setup->bonusConfig = {1, 1, 1};
    return setup;
}

// The HUD's name is used only for the local player and only once it has one; until then, and for
// the opponent, the base class decides.
std::string TestSimultaneousH2HGameModeController::nameOf(const RuzuDuzuPlayer& player) const {
    const std::string& known = gameUI->userHudElement->playerName();
    return player.isLocalPlayer() && !known.empty() ? known : OfflineMatchDriver::nameOf(player);
}

bool TestSimultaneousH2HGameModeController::isHostPlayer(const RuzuDuzuPlayer& player) {
    return player.isLocalPlayer();
}

// ---- turns ----

void TestSimultaneousH2HGameModeController::didShow() {
    OfflineMatchDriver::didShow();
    playSceneAudio();
    startMatch().forget();
}

// The engine is started before the message, but no one can shoot until its 2 seconds are over,
// because the turns are given out afterwards.
Task<> TestSimultaneousH2HGameModeController::startMatch() {
    engine->startGame();
    gameUI->displayHUD();
    gameUI->displayReadyGoMessage(2);
    co_await waitFor(2);
    startBothTurns();
    if (user) aiChatController.attemptAnyMessage(AIChatController::goodLuckIdentifier, 25);
}

// Asks the manager directly, without the check on allowed shots in playNextShot, so it serves both
// the first shots and the tie break.
void TestSimultaneousH2HGameModeController::startBothTurns() {
    for (const auto& player : {FastBreakPlayer::mainPlayer(), FastBreakPlayer::otherPlayer()})
        engine->gameManager().playNextShot(player);
}

// Takes the player by value, so that the coroutine owns a share of it while it sleeps. The shots
// are counted after the wait and not before, so the check sees the state as it is when the turn
// would start.
Task<> TestSimultaneousH2HGameModeController::playNextShot(std::shared_ptr<FastBreakPlayer> player) {
    co_await waitFor(pauseBeforeTurn);
    if (!player->hasTakenAllAllowedShots()) engine->gameManager().playNextShot(player);
}

void TestSimultaneousH2HGameModeController::onBeginTurn(const Timer& timer) {
    gameUI->onBeginTurn(std::dynamic_pointer_cast<H2HTimer>(timer));
}
void TestSimultaneousH2HGameModeController::onInitiatingShot(const Player& player) { panelOf(*player).resetTimer(); }

void TestSimultaneousH2HGameModeController::onBallSunk(PoolBall& ball, const Player& player) {
    TableBonusRewards{*this, *engine, player, bonusesOf(*player)}.showThoseOf({ball.id, ball.pocketId()});
    gameUI->onBallSunk(ball);
}

void TestSimultaneousH2HGameModeController::onEndShot(const Player& player, const MessageInfo*, const Timer&) {
    TableBonusRewards{*this, *engine, player, bonusesOf(*player)}.showFeltBonus();
    gameUI->onEndShot(player);
    // The static cast relies on the type that bonusesOf has already checked with its dynamic cast,
    // two statements above.
    playNextShot(std::static_pointer_cast<FastBreakPlayer>(player)).forget();
}

void TestSimultaneousH2HGameModeController::onEndTime(const std::shared_ptr<GameTimer>& timer) {
    // Two turns run at once, so there is no single current player to ask; the timer itself says
    // whose time is up.
    const Player& player = dynamic_cast<H2HTimer&>(*timer).player;
    gameUI->onTimeRunningOut(*player);
    playNextShot(std::static_pointer_cast<FastBreakPlayer>(player)).forget();
}

void TestSimultaneousH2HGameModeController::onAddingPenalty(const SimultaneousH2HPenalty& penalty,
                                                            const SimultaneousH2HShotProgress& progress) {
    gameUI->onAddingPenalty(penalty, progress);
}

// ---- the end ----

Task<> TestSimultaneousH2HGameModeController::playTieBreak() {
    co_await waitFor(Hud::WAIT_TIME_BEFORE_GAME_OVER_OVERLAY_DISPLAY);
    engine->gameManager().setupTieBreakLayout();
    co_await gameUI->displayTieBreakInstructions();
    co_await waitFor(0);
    startBothTurns();
}

// If neither player is marked as the winner, winningUserId keeps its default. The closing
// animation is awaited in full before the last pause and quit.
Task<> TestSimultaneousH2HGameModeController::showWinnerAndQuit() {
    const auto session = std::make_shared<H2HMatchSession>();
    session->localUserId = FastBreakPlayer::mainPlayer()->userId;
    for (const auto& player : {FastBreakPlayer::mainPlayer(), FastBreakPlayer::otherPlayer()})
        if (player->isWinner) session->winningUserId = player->userId;
    gameUI->gameIsOver();
    co_await gameUI->playGenericEndingAnim(session);
    co_await waitFor(Hud::WAIT_TIME_BEFORE_GAME_OVER_OVERLAY_DISPLAY);
    quit();
}

void TestSimultaneousH2HGameModeController::quit() {
    // The handler learns whether the game was over; without one the way leads to the tour
    // selection, opened on the fast break.
    if (config.onQuit) return config.onQuit(engine->isGameOver());
    FlowManager::instance()
        ->loadFrontEndScreen(TemplatePaths::TourSelectionScreen, TourSelectLoadData{TourType::fastbreak})
        .done();
}
