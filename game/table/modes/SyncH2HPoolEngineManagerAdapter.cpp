#include "game/table/modes/SyncH2HPoolEngineManagerAdapter.h"

#include "engine/math/Numbers.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/NonFatalException.h"
#include "game/online/models/MatchBotConfig.h"
#include "game/table/ai/ShotInfo.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/driver/ITavrixSyncH2HDriver.h"
#include "game/table/driver/RailHighlighter.h"
#include "game/table/layouts/PoolUtils.h"
#include "game/table/modes/PlayerHudElementController.h"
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
    return dynamic_cast<SyncH2HGameManager*>(ruzuDuzuGameManager.get());
}

int SyncH2HPoolEngineManagerAdapter::integerSeed() const { return floorToInt(seed); }
bool SyncH2HPoolEngineManagerAdapter::isAIMode() const { return RuzuDuzuGameLogic::inAIPlayMode(); }
bool SyncH2HPoolEngineManagerAdapter::isHotSeatMode() const { return RuzuDuzuGameLogic::inHotSeat(); }

// ---- setting up ----

Task<std::shared_ptr<RuzuDuzuGameManager>> SyncH2HPoolEngineManagerAdapter::setupGame(
    std::shared_ptr<const AdapterConfig> adapterConfig) {
    co_await initEngine(adapterConfig);
    const auto& config = dynamic_cast<const H2HAdapterConfig&>(*adapterConfig);
    seed = static_cast<float>(PoolUtils::getSeed(config.matchId));
    const std::shared_ptr<GameLayout> layout = setupBalls(config);
    setupPlayers(config.localPlayerInfo, config.otherPlayerInfo);
    if (const auto& bot = config.otherPlayerInfo.botConfig)
        SyncH2HPoolPlayer::otherPlayer()->botConfig = std::make_shared<MatchBotConfig>(*bot);
    equipPlayers();
    ruzuDuzuGameManager = initGameManager(config);
    updateGameState(config, layout.get());
    attachEventListeners();
    shotController->setupGame(*physicsManager);
    setupMiscEntities(config);
    PoolCameraManager::instance()->onLoadingGameMode(*this);
    co_return ruzuDuzuGameManager;
}

void SyncH2HPoolEngineManagerAdapter::updateGameState(const H2HAdapterConfig& config, const GameLayout*) {
    gameState()->isInTutorial = config.isFTUEMatch;
    gameState()->rules = config.rules;
}

void SyncH2HPoolEngineManagerAdapter::setupMiscEntities(const H2HAdapterConfig& config) {
    if (!config.rules.cushionShotAll && !config.rules.cushionShot8Ball) return;
    railHighlighters = physicsManager->initRailHighLights(
        *poolEngineResources->railHighlighter->root().getComponent<RailHighlighter>());
}

void SyncH2HPoolEngineManagerAdapter::attachEventListeners() {
    RuzuDuzuGameManager& manager = *ruzuDuzuGameManager;
    manager.OnGameComplete.add(*this, [this] { shotController->setEnabled(false); });
    manager.OnSetActiveBallsIds.add(*this, [this](const Player& player) { onSetActiveBallsIds(player); });
    manager.OnEnableControl.add(*this, [this](bool value) { shotController->OnEnableControl(value); });
}

void SyncH2HPoolEngineManagerAdapter::onSetActiveBallsIds(const Player& player) {
    auto* const driver = tavGameModeDriver<IH2HDriver>();
    if (!driver) return;
    if (auto* const panel = player->isLocalPlayer() ? driver->getPlayerUI() : driver->getOpponentUI())
        panel->setActiveBallsIds(player);
}

// ---- the course of a turn ----

void SyncH2HPoolEngineManagerAdapter::onStartingNextShotTimer(const Player& player, bool changeCameraIfRequired) {
    highLightRailsIfRequired(player, -1);
    H2HPoolEngineManagerAdapter::onStartingNextShotTimer(player, changeCameraIfRequired);
}

// A person starts with the cue where the computer would look; only in the hot seat with its spin as well.
void SyncH2HPoolEngineManagerAdapter::onCalculatingShot(const std::shared_ptr<ShotInfo>& shot, const Player& player,
                                                        bool allowTimerToExpire) {
    if (player->isBot() && !isAtThisDevice(*player)) {
        if (isAIMode() && player->myTurn && !allowTimerToExpire) player->cueStickController->playShot(*shot);
        return;
    }
    if (!isHotSeatMode()) shot->setDefaultShotPoint();
    // The player may shoot, or aim himself, before the cue has arrived.
    player->aimForTheShot(shot, true).toPromise().fail<NonFatalException>(*this, [] {}).done();
}

bool SyncH2HPoolEngineManagerAdapter::ignorePointerEventCallbacks() { return shotController->ballActiveInHand(); }

bool SyncH2HPoolEngineManagerAdapter::shouldToggleViewOnStartOfShotInHybridMode() {
    return gameState()->inBreak() || H2HPoolEngineManagerAdapter::shouldToggleViewOnStartOfShotInHybridMode();
}

Promise<> SyncH2HPoolEngineManagerAdapter::setRelaventCamera() {
    return gameState()->cueBallInHand ? PoolCameraManager::instance()->setActiveCameraSequence(true)
                                      : H2HPoolEngineManagerAdapter::setRelaventCamera();
}

void SyncH2HPoolEngineManagerAdapter::syncBallMechStatesFromNetwork(const std::vector<BallMechanicalData>& states,
                                                                    const Player&) {
    for (std::size_t i = 0; i < poolBalls.size() && i < states.size(); ++i) poolBalls[i]->setMechanicalData(states[i]);
}

// ---- called pockets ----

void SyncH2HPoolEngineManagerAdapter::onCallingPocket(const Player& player, int pocketId) {
    dynamic_cast<SyncH2HPoolPlayer&>(*player).setCallingShot(pocketId);
    disableCallPocketVisuals(pocketId);
    highLightRailsIfRequired(player, pocketId);
}

bool SyncH2HPoolEngineManagerAdapter::isAIRequiredToCallShot() const {
    auto* const driver = tavGameModeDriver<ITavrixSyncH2HDriver>();
    return isCallShotPlayMode() && driver && driver->isRequiredToCallShot(*SyncH2HPoolPlayer::otherPlayer());
}

void SyncH2HPoolEngineManagerAdapter::callAIShot(int pocketId) {
    if (isAIRequiredToCallShot()) tavGameModeDriver<ITavrixSyncH2HDriver>()->onSelectingPocket(pocketId, true);
}

void SyncH2HPoolEngineManagerAdapter::highLightRailsIfRequired(const Player& player, int selectedPocketId) {
    if (railHighlighters.empty() || !gameState()->hasToPlayACushionShot(dynamic_cast<SyncH2HPoolPlayer&>(*player)))
        return;
    const PocketListener* const pocket = getPocket(selectedPocketId);
    for (const Ref<RailHighlighter>& rail : railHighlighters)
        rail->enable(pocket && rail->isFacing(pocket->pocketCenter()));
}
