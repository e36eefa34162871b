/*
 * Runs a local match as a loop of callbacks. load brings in the scenes and builds the engine for
 * the first rack, begin starts the first turn, and after that onEndShot and onEndTime lead back to
 * startTurn after a pause. A finished rack stops the loop until startNewRack destroys the engine
 * and builds another; rack, won and config outlive it. lastMessage carries the text of one shot to
 * the next turn and to the winner's screen. load must have finished before begin, since startTurn
 * needs the engine.
 */
#include "game/table/modes/TestPoolGameModeController.h"

#include "engine/base/Cancellation.h"
#include "engine/data/Guid.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ApplicationExt.h"
#include "game/core/tasks/WaitUtil.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/online/models/HouseEquipment.h"
#include "game/table/cameras/FlybyCameraSequence.h"
#include "game/table/cameras/FlybyCoordinator.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/effects/SceneAudio.h"
#include "game/table/modes/AdapterUtils.h"
#include "game/table/modes/HotSeatGameUIController.h"
#include "game/table/modes/HotSeatPlayerPanel.h"
#include "game/table/modes/PoolGameSettings.h"
#include "game/table/modes/SyncH2HPoolEngineManagerAdapter.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/render/loading/TableLoader.h"
#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/online/SyncH2HGameManager.h"
#include "game/table/rules/online/SyncH2HPoolPlayer.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameState.h"
#include "game/table/shot/DraggableShotSlider.h"
#include "game/table/shot/NewCueStickController.h"

namespace {

constexpr double turnSeconds = 3000;  // nobody is hurried at one device
constexpr double computersTurnSeconds = 30;
constexpr float pauseAfterShot = 1;

// Of a message: the rest tells how the next turn begins.
std::string firstSentence(const std::string& text) {
    // Looks for a full stop with a blank after it, so a text of one sentence comes back whole. In
    // "Foul. Ball in hand." the stop is found at 4, and the first 5 characters, "Foul.", are kept
    // with it.
    const std::size_t end = text.find(". ");
    return end == std::string::npos ? text : text.substr(0, end + 1);
}

// That nothing went down is plain to see.
bool isWorthSaying(const MessageInfo& message) {
    // Compares translated texts, so it matches only when the message was made from the same entry
    // in the same language.
    return message.message != LocManager::instance()->translate("gameplay", "noBallsSunk");
}

}  // namespace

void TestPoolGameModeController::describe(TypeDescription<TestPoolGameModeController>& type) {
    type.name("TestPoolGameModeController")
        .base<GameModeBaseDriver>()
        .field("gameUI", &TestPoolGameModeController::gameUI)
        .field("room", &TestPoolGameModeController::room)
        .field("engineTemplate", &TestPoolGameModeController::engineTemplate)
        .field("nineBallEngineTemplate", &TestPoolGameModeController::nineBallEngineTemplate);
}

void TestPoolGameModeController::onViewWake() {
    GameModeBaseDriver::onViewWake();
    // The handler can't wait for the new rack, so the task is let go and runs on by itself.
    gameUI->onNewRack.add(*this, [this] { startNewRack().forget(); });
    // Changing a pocket takes the same path as the first call. When the current player has no shot
    // to call, callShot does nothing.
    gameUI->onChangePocket.add(*this, [this] { callShot().done(); });
}

// Undoes the neverSleep of load, so that the device may sleep again after this mode.
void TestPoolGameModeController::onDestroy() { ApplicationExt::resetSleepTimeout(); }

// Dereferences the engine, so it may be used only after createAndLoadMode has made one and not
// while startNewRack is replacing it.
SyncH2HGameManager& TestPoolGameModeController::match() const { return *engine->gameManager(); }

std::string TestPoolGameModeController::nameOf(int playerId) const {
    // Ids count from 0 and shown numbers from 1: id 1 becomes "2". Only id 1 can be the computer,
    // which agrees with otherPlayerInfo in createAndLoadMode.
    const char* const key = config.computer && playerId == 1 ? "computer" : "player";
    return LocManager::instance()->translate("hotSeat", key, "number", std::to_string(playerId + 1));
}

// ---- setting up ----

Task<> TestPoolGameModeController::load(TestModeConfig modeConfig) {
    // Kept for the whole match, because createAndLoadMode reads it again for every rack.
    config = std::move(modeConfig);
    RuzuDuzuGameLogic::setPlayMode(config.computer ? PlayMode::PlayerAI : PlayMode::HotSeat);
    co_await loadScenes();
    co_await createAndLoadMode();
    ApplicationExt::neverSleep();
}

Task<> TestPoolGameModeController::loadScenes() {
    // The scenes are added one after another to what is already loaded. The first that can't be
    // loaded throws, and load ends there without a table.
    for (const std::string& scene :
         {PoolGameSettings::instance()->playScene, std::string(PoolGameSettings::cTABLE_RENDER_SCENE), room})
        if (!co_await scenes().load(scene, SceneMode::additive)) throw Exception("There is no scene " + scene);
    TableLoader& loader = *TableLoader::findTableLoader();
    const int feet = PoolGameSettings::instance()->tableSizeToUse;
    co_await loader.initializeTable({"", room, true, PoolGameSettings::getTableFolderSuffix(feet)});
    // All pieces are started together and awaited as a group. The table is applied only
    // afterwards, so that it is not put together from half of them.
    std::vector<Promise<>> parts;
    for (int type = 0; type < TableCustomizationConstants::cNUM_PIECE_TYPES; ++type)
        parts.push_back(loader.setTableComponentIfDifferent(static_cast<TablePartType>(type), 0));
    co_await all(parts);
    co_await loader.applyTableIfChanged();
}

Task<> TestPoolGameModeController::createAndLoadMode() {
    const bool isNineBall = config.tourType == TourType::nineball;
    const auto setup = std::make_shared<H2HAdapterConfig>(*scenes().find(PoolGameSettings::instance()->playScene));
    setup->localPlayerInfo = {nameOf(0), "player1", nullptr};
    setup->otherPlayerInfo = {nameOf(1), "player2", config.computer};
    // A given id gets the rack's number, so that racks differ but can be repeated: "abc" gives
    // "abc-0" for the first and "abc-1" for the second. Without an id each rack gets a fresh one.
    setup->matchId = config.matchId.empty() ? newGuid() : config.matchId + "-" + std::to_string(rack);
    setup->rules = config.rules;
    // Only 9-ball names a layout here; for 8-ball the field keeps what the config was built with.
    if (isNineBall) setup->gameLayout = resources().load<GameLayout>("table/rack-9-ball");

    engine = instantiate(isNineBall ? nineBallEngineTemplate : engineTemplate)
                 ->getComponent<SyncH2HPoolEngineManagerAdapter>();
    gameUI->startRack();
    gameUI->setNames({nameOf(0), nameOf(1)});
    // Must be finished before the loop below, which goes through the players of this match and
    // gives them their cues.
    co_await engine->setupGame(setup);
    const HouseEquipment& house = HouseEquipment::get();
    for (const auto& player : RuzuDuzuPlayer::players()) {
        player->setupCue(house.houseCue);
        player->setupCueBall(house.houseCueBall, false, false);
        // There is one slider on the screen, so both players' cues are tied to the same one.
        player->cueStickController->setUIForceSlider(*gameUI->slider);
    }
    gameUI->slider->setCue(house.houseCue->cueId);
    engine->startGame();
    // The remainder runs 0, 1, 0, 1 over the racks, which makes the breaks alternate. It is set
    // before onRacked, so that listeners find the turns in order.
    match().initTurns(rack % 2);
    onRacked.raise();
}

Task<> TestPoolGameModeController::begin() {
    for (SceneAudio* const audio : findAll<SceneAudio>()) audio->play();
    // The controls are hidden during the flight and come back before the first turn, also when
    // there was no flight at all.
    gameUI->show(false);
    if (config.playFlyBy) co_await playFlyBy();
    gameUI->show(true);
    startTurn();
}

// Coordinator and flight are both optional. If either is lacking, this ends at once and begin goes
// on to the first turn.
Task<> TestPoolGameModeController::playFlyBy() {
    auto* const coordinator = findFirst<FlybyCoordinator>();
    if (!coordinator) co_return;
    FlybyCameraSequence* const flight = co_await PoolCameraManager::instance()->playFlyBy(coordinator);
    if (flight) co_await flight->onCompletingPath();
}

Task<> TestPoolGameModeController::startNewRack() {
    // The balls are cleared while their engine still exists. From the destroy until
    // createAndLoadMode has assigned a new one, nothing here may use the engine.
    engine->clearBalls(false);
    destroy(&engine->object());
    co_await nextFrame(lifeToken());  // the end of the last match clears what all matches share
    // Counted up before the set-up, which reads it: the second rack has 1, so its match id ends in
    // "-1" and initTurns gets 1.
    ++rack;
    co_await createAndLoadMode();
    startTurn();
}

// ---- turns ----

void TestPoolGameModeController::startTurn() {
    // Read before changeTurnsifRequired and again after it, since the comparison of the two tells
    // whether the turn has passed on.
    const Player before = RuzuDuzuPlayer::currentPlayer();
    match().changeTurnsifRequired();
    const Player player = RuzuDuzuPlayer::currentPlayer();
    gameUI->startTurn(*player);
    const bool isFirst = player->shotNumber == 0 && engine->gameState()->inBreak();
    // A text in lastMessage suppresses this one. Otherwise the break is announced, or a change of
    // player; someone who pots a ball and stays at the table gets no new announcement.
    if (lastMessage.empty() && (isFirst || player != before))
        setGameMessage({LocManager::instance()->translate("hotSeat", isFirst ? "breaks" : "turn", "player",
                                                          nameOf(player->playerId)),
                        false});
    const Instant now = TimeUtil::gameTimeNow();
    // Counted from the game time now: a turn that begins at 100 s ends at 130 s for the computer
    // and at 3100 s for a person.
    const Duration time = Duration::fromSeconds(isAtThisDevice(*player) ? turnSeconds : computersTurnSeconds);
    match().playNextShot(std::make_shared<H2HTimer>(now, now + time, player, player->shotNumber, 0));
}

// Remembers the engine before the pause. If a new rack has replaced it meanwhile, or the game has
// ended, the turn belongs to a table that is no longer played on and is not begun.
Task<> TestPoolGameModeController::beginNextTurn(float delay) {
    const Ref<SyncH2HPoolEngineManagerAdapter> table = engine;
    co_await seconds(delay, TimeKind::scaled, lifeToken());
    if (table && table == engine && !table->isGameOver()) startTurn();
}

void TestPoolGameModeController::onBeginTurn(const Timer&) {
    gameUI->enableButtons();
    // This only opens the choice of a pocket and doesn't wait for the tap, so onTurn is raised
    // while a person's choice is still open.
    callShot().done();
    onTurn.raise();
}

void TestPoolGameModeController::onStartShot(const Player&) { gameUI->startShot(); }

void TestPoolGameModeController::onEndShot(const Player&, const MessageInfo* message, const Timer&) {
    clearCalledShot();
    // Stored even when the game is over, because gameIsOver shows its first sentence. A missing
    // message or one not worth saying leaves it empty.
    lastMessage = message && isWorthSaying(*message) ? message->message : "";
    if (engine->isGameOver()) return;
    // A text that isn't empty can only have come from a message, so the pointer is not null here.
    if (!lastMessage.empty()) setGameMessage(*message);
    beginNextTurn(pauseAfterShot).forget();
}

// Takes the place of onEndShot when no shot was played. The stored text also keeps startTurn from
// announcing the next player over it.
void TestPoolGameModeController::onEndTime(const std::shared_ptr<GameTimer>&) {
    clearCalledShot();
    gameUI->disableButtons();
    lastMessage = LocManager::instance()->translate("hotSeat", "youRanOutOfTime");
    setGameMessage({lastMessage, true});
    beginNextTurn(pauseAfterShot).forget();
}

void TestPoolGameModeController::gameIsOver() {
    const int winner = RuzuDuzuPlayer::GetWinner()->playerId;
    // The winner's id is the index: with one rack each, a win by id 1 turns {1, 1} into {1, 2}. An
    // id beyond the two entries throws.
    ++won.at(static_cast<std::size_t>(winner));
    gameUI->disableButtons();
    gameUI->showWinner(nameOf(winner), won, firstSentence(lastMessage));
    onRackEnded.raise(nameOf(winner));
}

// ---- the pocket of the black ----

bool TestPoolGameModeController::isRequiredToCallShot(const SyncH2HPoolPlayer& player) {
    return player.myTurn && player.shouldCallShot(engine->gameState()->rules, *engine->gameState());
}

// Returns a promise that is already resolved when there is nothing to call or the computer is to
// call, so callers needn't tell the cases apart. The camera is changed before that second check,
// so it moves for the computer's call too.
Promise<> TestPoolGameModeController::callShot() {
    const auto player = std::dynamic_pointer_cast<SyncH2HPoolPlayer>(RuzuDuzuPlayer::currentPlayer());
    if (!player || !isRequiredToCallShot(*player)) return Promise<>::resolved();
    PoolCameraManager::instance()->setActiveCameraSequence(true).done();
    if (!isAtThisDevice(*player)) return Promise<>::resolved();  // the computer calls when it has aimed
    gameUI->showPocketCall(HotSeatGameUIController::PocketCall::open);
    return engine->enableCallPocketVisuals().then(*engine, [this](int pocket) { onSelectingPocket(pocket, false); });
}

// Without a pocket everything stays as it was. The engine is told of either player's call, while
// the screen and the camera follow only a person's.
void TestPoolGameModeController::onSelectingPocket(std::optional<int> pocketId, bool) {
    if (!pocketId) return;
    const Player player = RuzuDuzuPlayer::currentPlayer();
    engine->onCallingPocket(player, *pocketId);
    if (!isAtThisDevice(*player)) return;
    gameUI->showPocketCall(HotSeatGameUIController::PocketCall::made);
    // Pockets are tapped from above; the shot is aimed in the player's own view.
    if (!engine->gameState()->cueBallInHand) engine->setRelaventCamera().done();
}

// Resets all players and not just the one who shot, so that no call is carried into the next turn.
// Each must be a SyncH2HPoolPlayer; the cast throws for another kind.
void TestPoolGameModeController::clearCalledShot() {
    for (const Player& player : RuzuDuzuPlayer::players()) dynamic_cast<SyncH2HPoolPlayer&>(*player).resetCallingShot();
    engine->disableCallPocketVisuals(-1);
    gameUI->showPocketCall(HotSeatGameUIController::PocketCall::none);
}

// ---- the screen ----

void TestPoolGameModeController::setGameMessage(const MessageInfo& message) { gameUI->setGameMessage(message); }
void TestPoolGameModeController::setHint(bool enable, const std::string& text) { gameUI->setHint(enable, text); }
bool TestPoolGameModeController::isSpinOrAnglePopOverOn() { return gameUI->isSpinOrAngleUIOn(); }
void TestPoolGameModeController::openOpponentsSpinModal(const SpinModalData& data) { gameUI->showOpponentsSpin(data); }
// This mode shows its players and messages through gameUI, so this and the next two have nothing
// to give, and callers must be ready for null.
PlayerHudElementController* TestPoolGameModeController::getPlayerUI() { return nullptr; }
PlayerHudElementController* TestPoolGameModeController::getOpponentUI() { return nullptr; }
CommonPoolGameUIController* TestPoolGameModeController::gameUIController() { return nullptr; }
IWaiter* TestPoolGameModeController::waiter() { return getComponent<H2HWaitUtil>(); }
bool TestPoolGameModeController::isLocalPlayersTurn() { return RuzuDuzuPlayer::isLocalPlayersTurn(); }
bool TestPoolGameModeController::isOpponentCallingShot() {
    return !isLocalPlayersTurn() && isRequiredToCallShot(*SyncH2HPoolPlayer::otherPlayer());
}
