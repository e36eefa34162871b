/*
 * Runs a match in which two players take turns at one table, whether the other one sits here, is
 * the computer or plays over the network. setupGame builds the rack, the players and the manager
 * through methods that a derived mode supplies, then connects the events. Against a person online,
 * startGame creates playerStateObserver, whose presence switches the streaming on: the aim and the
 * cue ball go out on a timer and at key moments, and onFrame shows the opponent's. A called pocket
 * steers both the bonus texts and the lit rails.
 */
#include "game/table/modes/SyncH2HPoolEngineManagerAdapter.h"

#include "engine/base/Log.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/NonFatalException.h"
#include "game/online/models/MatchBotConfig.h"
#include "game/table/ai/ShotInfo.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/driver/ITavrixSyncH2HDriver.h"
#include "game/table/driver/RailHighlighter.h"
#include "game/table/effects/PocketTextController.h"
#include "game/table/hud/PlayerHudElementController.h"
#include "game/table/layouts/PoolUtils.h"
#include "game/table/modes/Relayed.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/online/SyncH2HGameManager.h"
#include "game/table/rules/online/SyncH2HPoolPlayer.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameState.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/ShotController.h"

void SyncH2HPoolEngineManagerAdapter::describe(TypeDescription<SyncH2HPoolEngineManagerAdapter>& type) {
    type.name("SyncH2HPoolEngineManagerAdapter").base<H2HPoolEngineManagerAdapter>();
}

SyncH2HGameManager* SyncH2HPoolEngineManagerAdapter::gameManager() const {
    // Null until setupGame has stored a manager, and also when the stored one is of another type.
    return dynamic_cast<SyncH2HGameManager*>(ruzuDuzuGameManager.get());
}

int SyncH2HPoolEngineManagerAdapter::integerSeed() const { return floorToInt(seed); }
bool SyncH2HPoolEngineManagerAdapter::isAIMode() const { return RuzuDuzuGameLogic::inAIPlayMode(); }
bool SyncH2HPoolEngineManagerAdapter::isHotSeatMode() const { return RuzuDuzuGameLogic::inHotSeat(); }

// ---- setting up ----

Task<std::shared_ptr<RuzuDuzuGameManager>> SyncH2HPoolEngineManagerAdapter::setupGame(
    std::shared_ptr<const AdapterConfig> adapterConfig) {
    co_await initEngine(adapterConfig);
    // Casting to a reference throws std::bad_cast if the config belongs to another kind of match.
    const auto& config = dynamic_cast<const H2HAdapterConfig&>(*adapterConfig);
    // The seed must be known before setupBalls, where a derived mode can read it through
    // integerSeed to build its rack.
    seed = static_cast<float>(PoolUtils::getSeed(config.matchId));
    const std::shared_ptr<GameLayout> layout = setupBalls(config);
    setupPlayers(config.localPlayerInfo, config.otherPlayerInfo);
    // Runs after setupPlayers, since otherPlayer has to exist. The bot's settings are copied, so
    // the player doesn't depend on the config staying alive.
    if (const auto& bot = config.otherPlayerInfo.botConfig)
        SyncH2HPoolPlayer::otherPlayer()->botConfig = std::make_shared<MatchBotConfig>(*bot);
    equipPlayers();
    // From here on ruzuDuzuGameManager is set. attachEventListeners dereferences it, so the two
    // can't change places.
    ruzuDuzuGameManager = initGameManager(config);
    updateGameState(config, layout.get());
    attachEventListeners();
    shotController->setupGame(*physicsManager);
    setupMiscEntities(config);
    PoolCameraManager::instance()->onLoadingGameMode(*this);
    // Comes late because the felt ring is given the cue ball to track, and loading it may suspend
    // the setup. The manager is returned only once the bonuses are ready.
    co_await configureTableBonuses(config.bonusConfig);
    co_return ruzuDuzuGameManager;
}

void SyncH2HPoolEngineManagerAdapter::updateGameState(const H2HAdapterConfig& config, const GameLayout*) {
    gameState()->isInTutorial = config.isFTUEMatch;
    gameState()->rules = config.rules;
    gameState()->bonusState.setBonusesLevel(config.bonusConfig);
}

void SyncH2HPoolEngineManagerAdapter::setupMiscEntities(const H2HAdapterConfig& config) {
    const Rules& rules = config.rules;
    // Without a cushion rule railHighlighters stays empty, and highLightRailsIfRequired then
    // returns at once. One of the three rules is enough to build the rails.
    if (!rules.cushionShotAll && !rules.cushionShot8Ball && !rules.cushionShot9Ball) return;
    railHighlighters = physicsManager->initRailHighLights(
        *poolEngineResources->railHighlighter->root().getComponent<RailHighlighter>());
}

void SyncH2HPoolEngineManagerAdapter::attachEventListeners() {
    RuzuDuzuGameManager& manager = *ruzuDuzuGameManager;
    manager.OnGameComplete.add(*this, [this] {
        // A calculation may still be running when the game ends; cancelling it keeps its result
        // from moving the cue afterwards.
        cancelCalculatePlayerShot(nullptr);
        shotController->setEnabled(false);
    });
    manager.OnSetActiveBallsIds.add(*this, [this](const Player& player) { onSetActiveBallsIds(player); });
    manager.OnEnableControl.add(*this, [this](bool value) {
        shotController->OnEnableControl(value);
        // In the tutorial the panel is refreshed at each change of control too, not only when the
        // manager reports new active balls.
        if (gameState()->isInTutorial) onSetActiveBallsIds(RuzuDuzuPlayer::currentPlayer());
    });
    shotController->OnSelectBall.add(*this, [this] { onSelectBall(); });
    shotController->OnUnselectBall.add(*this, [this] { onUnselectBall(); });
}

void SyncH2HPoolEngineManagerAdapter::onSetActiveBallsIds(const Player& player) {
    auto* const driver = tavGameModeDriver<IH2HDriver>();
    // A table without such a driver has no panels to update, and a driver may also have none for
    // this player.
    if (!driver) return;
    if (auto* const panel = player->isLocalPlayer() ? driver->getPlayerUI() : driver->getOpponentUI())
        panel->setActiveBallsIds(player);
}

// ---- the course of a turn ----

void SyncH2HPoolEngineManagerAdapter::onStartingNextShotTimer(const Player& player, bool changeCameraIfRequired) {
    // The new player has not called a pocket yet, so -1 clears the rails lit for the last turn
    // before the base class starts this one.
    highLightRailsIfRequired(player, -1);
    H2HPoolEngineManagerAdapter::onStartingNextShotTimer(player, changeCameraIfRequired);
}

// A person starts with the cue where the computer would look; only in the hot seat with its spin as well.
void SyncH2HPoolEngineManagerAdapter::onCalculatingShot(const std::shared_ptr<ShotInfo>& shot, const Player& player,
                                                        bool allowTimerToExpire) {
    // A bot that isn't at this device never aims through aimForTheShot. Its shot is played only in
    // AI mode, on its own turn and when the timer need not run out; otherwise the result is
    // dropped.
    if (player->isBot() && !isAtThisDevice(*player)) {
        if (isAIMode() && player->myTurn && !allowTimerToExpire) player->cueStickController->playShot(*shot);
        return;
    }
    if (!isHotSeatMode()) shot->setDefaultShotPoint();
    // The player may shoot, or aim himself, before the cue has arrived.
    player->aimForTheShot(shot, true).toPromise().fail<NonFatalException>(*this, [] {}).done();
}

// In the tutorial's match the player lines up the last shot himself.
void SyncH2HPoolEngineManagerAdapter::alterShotIfNeeded(const Player& player, ShotInfo& shot) {
    // All conditions must hold: the player here, the tutorial, the mode's consent through
    // shouldAlterAICalculatedShot, and a straight shot. Any other shot keeps the calculated aim.
    if (player->isLocalPlayer() && gameState()->isInTutorial && shouldAlterAICalculatedShot(*player) &&
        shot.isStraightShot())
        shot.alterAim(MAIN_PLAYER_FTUE_SHOT_ALTER_ANGLE);
}

TableBonusesManager::BonusState* SyncH2HPoolEngineManagerAdapter::getBonusState(RuzuDuzuPlayer&) {
    // Both players share one state, so a bonus lit in one turn can still be lit when the other
    // player comes to the table.
    return &gameState()->bonusState;
}

int SyncH2HPoolEngineManagerAdapter::getTurnNumberForTableBonuses(const RuzuDuzuPlayer&) const {
    // Counts the shots of both, to match the shared bonus state: after 3 shots of one and 2 of the
    // other the turn is 5. Counting one player alone would make the turn stand still while the
    // other plays.
    return RuzuDuzuPlayer::mainPlayer()->shotNumber + SyncH2HPoolPlayer::otherPlayer()->shotNumber;
}

bool SyncH2HPoolEngineManagerAdapter::ignorePointerEventCallbacks() {
    // While the cue ball is held in hand the pointer moves the ball, and a player without control
    // of the cue has nothing to point at.
    return shotController->ballActiveInHand() || !RuzuDuzuPlayer::currentPlayer()->canControlCueStick();
}

bool SyncH2HPoolEngineManagerAdapter::shouldToggleViewOnStartOfShotInHybridMode() {
    return gameState()->inBreak() || H2HPoolEngineManagerAdapter::shouldToggleViewOnStartOfShotInHybridMode();
}

Promise<> SyncH2HPoolEngineManagerAdapter::setRelaventCamera() {
    // Placing the cue ball takes precedence over the camera that the base class would choose.
    return gameState()->cueBallInHand ? PoolCameraManager::instance()->setActiveCameraSequence(true)
                                      : H2HPoolEngineManagerAdapter::setRelaventCamera();
}

// ---- an opponent elsewhere ----

void SyncH2HPoolEngineManagerAdapter::startGame() {
    H2HPoolEngineManagerAdapter::startGame();
    // The computer and the hot seat have no one to stream to. They leave playerStateObserver
    // empty, which turns off sending and receiving alike.
    if (!RuzuDuzuGameLogic::isOnLine() || isAIMode()) return;
    playerStateObserver.emplace(*RuzuDuzuPlayer::mainPlayer(), *tavGameModeDriver<IH2HDriver>());
    invokeRepeating(PERIODIC_NETWORK_TRANSFER_INTERVAL, PERIODIC_NETWORK_TRANSFER_INTERVAL, [this] {
        // The timer keeps running for the whole match, so both conditions are asked anew at each
        // tick. Nothing goes out in the opponent's turn or while balls roll.
        if (isWatchedFromElsewhere() && isAiming(*RuzuDuzuPlayer::mainPlayer())) SendToNetwork();
    });
}

bool SyncH2HPoolEngineManagerAdapter::isWatchedFromElsewhere() const {
    return playerStateObserver && RuzuDuzuGameLogic::controlInNetwork();
}

bool SyncH2HPoolEngineManagerAdapter::isAiming(const RuzuDuzuPlayer& player) const {
    // Serves both directions: it limits what the timer sends for the player here and what onFrame
    // shows of the opponent. A running cue animation counts as not aiming, so half-finished poses
    // are neither sent nor overwritten.
    return ruzuDuzuGameManager->isTimerRunning() && !physicsManager->anyShotInProgress() &&
           player.canControlCueStick() && !player.isAnyCueStickAnimationInProgress();
}

void SyncH2HPoolEngineManagerAdapter::SendToNetwork() {
    playerStateObserver->sendDataOverNetworkIfChanged();
    // The controller gets the position sent last and decides whether a new one is due. If not,
    // only the aim has been sent.
    if (!shotController->sendCueBallPositionOverNetwork(cueBallPositionSentOverNetwork)) return;
    // Stored before sending, so that the next tick compares with this position.
    cueBallPositionSentOverNetwork = cueBall()->fPosition();
    tavGameModeDriver<ITavrixSyncH2HDriver>()->moveCueBall(cueBallPositionSentOverNetwork);
}

void SyncH2HPoolEngineManagerAdapter::onInitiatingShot(const Player& player) {
    H2HPoolEngineManagerAdapter::onInitiatingShot(player);
    // Sends once more without waiting up to 0.3 seconds for the timer. isAiming isn't asked here,
    // as the shot has already begun.
    if (isWatchedFromElsewhere()) SendToNetwork();
}

void SyncH2HPoolEngineManagerAdapter::onSelectBall() {
    if (!isWatchedFromElsewhere()) return;
    // Picking up the ball also renews the stored position, so the timer's next comparison starts
    // from where it was lifted.
    cueBallPositionSentOverNetwork = cueBall()->fPosition();
    tavGameModeDriver<ITavrixSyncH2HDriver>()->selectCueBallPosition(cueBallPositionSentOverNetwork);
}

void SyncH2HPoolEngineManagerAdapter::onUnselectBall() {
    if (!isWatchedFromElsewhere()) return;
    // The aim goes first, then the place where the ball was put down. That place is sent even if
    // it equals the last one, because it ends the move that onSelectBall announced.
    playerStateObserver->sendDataOverNetworkIfChanged();
    cueBallPositionSentOverNetwork = cueBall()->fPosition();
    tavGameModeDriver<ITavrixSyncH2HDriver>()->setCueBallPosition(cueBallPositionSentOverNetwork);
}

void SyncH2HPoolEngineManagerAdapter::onFrame() {
    H2HPoolEngineManagerAdapter::onFrame();
    // playerStateObserver is tested first, so local and computer matches leave before the network
    // state is asked.
    if (!playerStateObserver || !RuzuDuzuGameLogic::controlFromNetwork() || isGameOver()) return;
    const Player opponent = SyncH2HPoolPlayer::otherPlayer();
    if (isAiming(*opponent)) shotController->UpdateFromNetwork(opponent);
}

void SyncH2HPoolEngineManagerAdapter::syncBallMechStatesFromNetwork(const std::vector<BallMechanicalData>& states,
                                                                    const Player&) {
    std::size_t restored = 0;
    // State i belongs to ball i, so both lists must have the same order. A state that is left out
    // doesn't shift the others, and its ball keeps what it had. With 16 balls and 15 states, one
    // of them implausible, 14 are restored and the warning follows. States beyond the last ball
    // are ignored.
    for (std::size_t i = 0; i < poolBalls.size() && i < states.size(); ++i) {
        if (!Relayed::isPlausible(states[i])) continue;
        poolBalls[i]->setMechanicalData(states[i]);
        ++restored;
    }
    if (restored < poolBalls.size())
        logWarning("Only " + std::to_string(restored) + " of the table's balls came from the other player");
}

void SyncH2HPoolEngineManagerAdapter::restoreJumpedBalls(const std::vector<BallMechanicalData>& states) {
    // One reason is enough: a ball that left the table in these states, the cue ball in a pocket,
    // or a derived mode's own rule in shouldRestoreAnyBall.
    if (std::ranges::any_of(states, &BallMechanicalData::jumpedOutOfTable) || gameState()->cueBallInPocket() ||
        shouldRestoreAnyBall())
        shotController->reActivateBalls();
}

// ---- called pockets ----

Promise<int> SyncH2HPoolEngineManagerAdapter::enableCallPocketVisuals() {
    // The bonus texts are lit again without sound, so that the player sees what each pocket pays
    // before calling one.
    if (const Player player = RuzuDuzuPlayer::currentPlayer(); hasTableBonuses(player))
        turnOnSelectPocketTextAnimations(player, gameState()->bonusState, false);
    return H2HPoolEngineManagerAdapter::enableCallPocketVisuals();
}

// Only the called one of the lit pockets can still pay.
void SyncH2HPoolEngineManagerAdapter::disableCallPocketVisuals(int excludePocketId, const Markers* controllers) {
    H2HPoolEngineManagerAdapter::disableCallPocketVisuals(excludePocketId, controllers);
    // A negative id means that no pocket was called, so the bonus texts stay as they are.
    if (excludePocketId < 0 || !hasTableBonuses(RuzuDuzuPlayer::currentPlayer())) return;
    // If pockets 2 and 5 are lit and 2 is called, 2 is animated with true and 5 with false. If 4
    // is called, both get false.
    for (const int pocket : getPocketTextPattern(gameState()->bonusState))
        pocketTexts.at(static_cast<std::size_t>(pocket))->animate(pocket == excludePocketId, false);
}

void SyncH2HPoolEngineManagerAdapter::onCallingPocket(const Player& player, int pocketId) {
    // The reference cast throws for a player of another type, before the visuals change.
    dynamic_cast<SyncH2HPoolPlayer&>(*player).setCallingShot(pocketId);
    disableCallPocketVisuals(pocketId);
    highLightRailsIfRequired(player, pocketId);
}

bool SyncH2HPoolEngineManagerAdapter::isAIRequiredToCallShot() const {
    // Tested for null as well, so callAIShot can use the driver without asking again.
    auto* const driver = tavGameModeDriver<ITavrixSyncH2HDriver>();
    return isCallShotPlayMode() && driver && driver->isRequiredToCallShot(*SyncH2HPoolPlayer::otherPlayer());
}

void SyncH2HPoolEngineManagerAdapter::callAIShot(int pocketId) {
    // A call that the driver doesn't require is dropped without notice.
    if (isAIRequiredToCallShot()) tavGameModeDriver<ITavrixSyncH2HDriver>()->onSelectingPocket(pocketId, true);
}

// Lights the rails that the called pocket faces; none before it is called, nor for a player who needs no cushion.
void SyncH2HPoolEngineManagerAdapter::highLightRailsIfRequired(const Player& player, int selectedPocketId) {
    if (railHighlighters.empty()) return;
    const bool isRequired = gameState()->hasToPlayACushionShot(dynamic_cast<SyncH2HPoolPlayer&>(*player));
    // pocket stays null when no cushion is required or no pocket is called. The loop then turns
    // every rail off, so rails of an earlier call can't stay lit.
    const PocketListener* const pocket = isRequired ? getPocket(selectedPocketId) : nullptr;
    for (const Ref<RailHighlighter>& rail : railHighlighters)
        rail->enable(pocket && rail->isFacing(pocket->pocketCenter()));
}
