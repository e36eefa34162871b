#include "game/table/modes/SimultaneousH2HPoolEngineManagerAdapter.h"

#include <algorithm>
#include <ranges>

#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/maths/MathUtil.h"
#include "game/online/models/MatchBotConfig.h"
#include "game/table/ai/ShotInfo.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/effects/CallPocketController.h"
#include "game/table/effects/EffectsController.h"
#include "game/table/effects/PocketTextController.h"
#include "game/table/effects/TargetRingController.h"
#include "game/table/layouts/TieBreakLayouts.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/fastbreak/SimultaneousH2HGameLogic.h"
#include "game/table/rules/fastbreak/SimultaneousH2HGameManager.h"
#include "game/table/rules/fastbreak/SimultaneousH2HGameState.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/ShotController.h"

void SimultaneousH2HPoolEngineManagerAdapter::describe(TypeDescription<SimultaneousH2HPoolEngineManagerAdapter>& type) {
    type.name("SimultaneousH2HPoolEngineManagerAdapter").base<H2HPoolEngineManagerAdapter>();
}

using Adapter = SimultaneousH2HPoolEngineManagerAdapter;
using FastBreakPlayer = SimultaneousH2HPoolPlayer;

namespace {

LayerMask layerOf(const FastBreakPlayer& player) {
    return player.cueball()->isHidden() ? GameLayers::Hidden_Balls_Layer_Mask : GameLayers::Balls_Layer_Mask;
}

}  // namespace

SimultaneousH2HGameState& Adapter::gameState() const {
    return dynamic_cast<SimultaneousH2HGameManager&>(*ruzuDuzuGameManager).gameState();
}

// ---- setting up ----

Task<std::shared_ptr<RuzuDuzuGameManager>> Adapter::setupGame(std::shared_ptr<const AdapterConfig> adapterConfig) {
    co_await initEngine(adapterConfig);
    const auto& config = dynamic_cast<const H2HAdapterConfig&>(*adapterConfig);
    if (!config.gameLayout || config.gameLayout->mPoolBalls.empty() || config.gameLayout->mPoolBalls.front().id)
        throw Exception("A fast break needs a layout that begins with the cue ball");
    seed = PoolUtils::getSeed(config.matchId);
    const auto layout =
        std::make_shared<GameLayout>(config.isFTUEMatch ? *config.gameLayout
                                                        : PoolUtils::alterAndRandomizeLayout(
                                                              *config.gameLayout, physicsManager->clothSpace(), seed));

    RuzuDuzuGameLogic::setPlayMode(PlayMode::SimultaneousH2H);
    setupGameManager(layout);
    gameState().isInTutorial = config.isFTUEMatch;
    setupBalls(layout, false, false);
    repositionOverlappedBalls(poolBalls, GameLayers::Balls_Layer_Mask);
    setupBallsForOpponent(layout, true);
    repositionOverlappedBalls(opponentsBalls, GameLayers::Hidden_Balls_Layer_Mask);
    setupPlayers(config, *layout);
    shotController->setupGame(*physicsManager);
    highLightValidPockets(*FastBreakPlayer::mainPlayer());
    PoolCameraManager::instance()->onLoadingGameMode(*this);
    co_return ruzuDuzuGameManager;
}

void Adapter::setupGameManager(const std::shared_ptr<GameLayout>& layout) {
    ruzuDuzuGameManager = makeOwner<SimultaneousH2HGameManager>();
    ruzuDuzuGameManager->gameLogic = std::make_shared<SimultaneousH2HGameLogic>(layout);
    ruzuDuzuGameManager->initialize(*physicsManager, aiManager.get(), *this);
    ruzuDuzuGameManager->OnEnableControl.add(*this, [this](bool value) { shotController->OnEnableControl(value); });
    ruzuDuzuGameManager->OnGameComplete.add(*this, [this] {
        shotController->stopShot();
        shotController->disableShotControl();
    });
}

void Adapter::setupPlayers(const H2HAdapterConfig& config, const GameLayout& layout) {
    std::vector<NoStopForce> traps;
    for (const GameLayout::MTargetRing& ring : layout.mTargetRings) traps.push_back(PoolUtils::getRingTrap(ring));
    const auto player = [&](int id, const H2HUserInfo& info, const std::vector<Ref<PoolBall>>& balls) {
        const auto made = std::make_shared<FastBreakPlayer>(id, info.userId, balls, layout.challengeMetaInfo, traps);
        made->seed = seed;
        if (info.botConfig) made->botConfig = std::make_shared<MatchBotConfig>(*info.botConfig);
        return made;
    };
    RuzuDuzuPlayer::players() = {player(0, config.localPlayerInfo, poolBalls),
                                 player(1, config.otherPlayerInfo, opponentsBalls)};
    equipPlayers();
    RuzuDuzuPlayer::players()[1]->cueStickController->hideFromCamera(true);
}

void Adapter::setupBallsForOpponent(const std::shared_ptr<GameLayout>& layout, bool hide) {
    opponentsBallsContainer = createObject("Opponents_Balls", &object());
    createLayout(layout)->setParent(opponentsBallsContainer.get());
    refreshOpponentsBalls();
    if (hide) opponentsBallsContainer->setLayerOfTree(GameLayers::Hidden_Ball_Layer_Num);
    for (const Ref<PoolBall>& ball : opponentsBalls) addOpponentsListener(*ball, hide);
}
void Adapter::addOpponentsListener(PoolBall& ball, bool hide) {
    BallListener& listener = physicsManager->createBallListener(ball, false, hide);
    listener.object().setParent(opponentsBallsContainer.get());  // not cleared with the other player's
    if (hide) ball.object().setLayerOfTree(listener.object().layer);
}
void Adapter::refreshOpponentsBalls() {
    opponentsBalls.clear();
    for (PoolBall* const ball : opponentsBallsContainer->getComponentsInChildren<PoolBall>())
        opponentsBalls.emplace_back(ball);
}

TargetRingController* Adapter::initTargetRing(const GameLayout::MTargetRing& mRing, Transform* parent) {
    const PoolEngineData& looks = *poolEngineResources;
    return addSingleRing(gameState().inTieBreak() ? looks.targetRingController : looks.feltMineController, mRing,
                         parent, false);
}

// ---- balls ----

Transform* Adapter::getPlayerBallsContainer(const Player& player) {
    return player->isLocalPlayer() ? poolBallsContainer.get() : &opponentsBallsContainer->transform();
}

PoolBall* Adapter::updateBallsAndTrapsOfPlayer(const GameLayout::MPoolBall& mBall, ITrapPlayer& player,
                                               const IMiscForce* externalForce) {
    if (&player == FastBreakPlayer::mainPlayer().get())
        return PoolEngineManager::updateBallsAndTrapsOfPlayer(mBall, player, externalForce);
    PoolBall* const ball = addBall(mBall, &opponentsBalls.front()->object().parent()->transform());
    addOpponentsListener(*ball, opponentsBalls.front()->isHidden());
    if (externalForce) player.removeTrapAt(externalForce->pointOfOrigin().to<Vec3>());
    refreshOpponentsBalls();
    player.updateBallSet(opponentsBalls, {});
    return ball;
}

Promise<> Adapter::playDeadBallExplosionEffect(Vec3 position, const Player& player) {
    if (!shotController->effectsCtrl) return Promise<>::resolved();
    return shotController->effectsCtrl->playDeadBallExplosionEffect(
        position, player->isLocalPlayer(),
        player->isLocalPlayer() ? std::optional<int>() : GameLayers::Hidden_Ball_Layer_Num);
}

// What the hand does for the balls of the player here.
void Adapter::reactivateOpponentsBalls() {
    const LayerMask balls = layerOf(*FastBreakPlayer::otherPlayer());
    for (const Ref<PoolBall>& ball : opponentsBalls) {
        const bool isLost = ball->inPocket() ? ball->isCueBall() : ball->jumpedOutOfTable() || !ball->inSpace();
        if (isLost) reactivateBall(*ball, physicsManager->clothSpace(), {}, balls);
    }
}

// ---- the course of a turn ----

void Adapter::onStartingNextShotTimer(const Player& player, bool changeCameraIfRequired) {
    const auto& here = dynamic_cast<const FastBreakPlayer&>(*player);
    separateNewBalls(here.allBalls(), *gameState().gameLayout, layerOf(here));
    if (player->isLocalPlayer())
        return H2HPoolEngineManagerAdapter::onStartingNextShotTimer(player, changeCameraIfRequired);
    reactivateOpponentsBalls();
    calculatePlayerShot(player);
}

void Adapter::onCalculatingShot(const std::shared_ptr<ShotInfo>& shot, const Player& player, bool allowTimerToExpire) {
    if (player->isLocalPlayer() || !player->isBot()) {
        // The player may shoot, or aim himself, before the cue has arrived.
        player->aimForTheShot(shot, true).toPromise().fail<NonFatalException>(*this, [] {}).done();
    } else if (!allowTimerToExpire && shot) {
        player->cueStickController->playShot(*shot);
    }
}

void Adapter::onEndShot(const Player& player) {
    PoolEngineManager::onEndShot(player);
    highLightValidPockets(dynamic_cast<const FastBreakPlayer&>(*player));
}

void Adapter::onEndTime(const std::shared_ptr<GameTimer>& timer, const Player& player) {
    if (player->isLocalPlayer()) return H2HPoolEngineManagerAdapter::onEndTime(timer, player);
    // The player here goes on aiming.
    shotController->OnEndTime(player);
    shotController->stopShot(player);
    PoolEngineManager::onEndTime(timer, player);
}

void Adapter::onForcingPlayerUpdate(const FastBreakPlayer& player) {
    highLightValidPockets(player);
    if (gameState().inTieBreak()) return;
    const Player& one = RuzuDuzuPlayer::players()[static_cast<std::size_t>(player.playerId)];
    for (auto* const ring : getPlayerBallsContainer(one)->object().getComponentsInChildren<TargetRingController>())
        if (std::ranges::none_of(player.traps, [&](const NoStopForce& trap) {
                return equal(flatten(trap.pointOfOrigin), flatten(ring->position()));
            }))
            ring->animateOff(false);
}

void Adapter::highLightValidPockets(const FastBreakPlayer& player) {
    if (!player.isLocalPlayer() || player.inTieBreak || !player.gameRules) return;
    markClosedPockets(*player.gameRules);
}

void Adapter::watchOpponentsPlay() {
    disableCallPocketVisuals(-1);
    for (const Ref<PocketTextController>& text : pocketTexts) text->enableTextController(false);
    if (!poolBallsContainer) return;
    for (auto* const ring : poolBallsContainer->object().getComponentsInChildren<TargetRingController>())
        ring->animateOff(false);
}

// ---- tie-break ----

std::pair<GameLayout, GameLayout> Adapter::getPlayersTieBreakLayout() const {
    GameLayout mine = PoolUtils::alterFastPlayLayout(PoolUtils::getFastPlayTieBreakLayout(physicsManager->tableSize()),
                                                     physicsManager->clothSpace(), Vec3::right(), seed);
    GameLayout theirs = PoolUtils::getShiftedFastPlayLayout(mine, 2 * physicsManager->clothBounds().extents.z);
    return {std::move(mine), std::move(theirs)};
}

void Adapter::setupTieBreakLayout() {
    watchOpponentsPlay();
    clearBalls(false);
    destroy(opponentsBallsContainer.get());
    const auto [mine, theirs] = getPlayersTieBreakLayout();
    setupBalls(std::make_shared<GameLayout>(mine), false, false);
    setupBallsForOpponent(std::make_shared<GameLayout>(theirs), false);
    FastBreakPlayer::mainPlayer()->initTieBreak(poolBalls, mine.mTargetRings.front().position);
    FastBreakPlayer::otherPlayer()->initTieBreak(opponentsBalls, theirs.mTargetRings.front().position);
    shotController->disableAiming(true);
    FastBreakPlayer::otherPlayer()->cueStickController->hideFromCamera(false);
    PoolCameraManager::instance()->setActiveCameraSequence(true).done();
}

// ---- cameras ----

Promise<> Adapter::setRelaventCamSequenceIfIn3DMode() {
    return gameState().inTieBreak() ? Promise<>::resolved() : PoolEngineManager::setRelaventCamSequenceIfIn3DMode();
}
Promise<> Adapter::setRelavengCamSequenceIfIn2DMode() {
    return gameState().inTieBreak() ? Promise<>::resolved() : PoolEngineManager::setRelavengCamSequenceIfIn2DMode();
}
Promise<> Adapter::setRelaventCamViewIfInHybridMode() {
    return gameState().inTieBreak() ? Promise<>::resolved() : PoolEngineManager::setRelaventCamViewIfInHybridMode();
}
void Adapter::changeCameraOnStartShot(const Player& player) {
    if (!gameState().inTieBreak() && player == RuzuDuzuPlayer::currentPlayer())
        PoolEngineManager::changeCameraOnStartShot(player);
}
void Adapter::changeCameraOnReleasingCueStick(const Player& player) {
    const auto main = FastBreakPlayer::mainPlayer();
    const bool isWatched = player == main || (main->isFinished && main->isInWatchMode);
    if (!gameState().inTieBreak() && isWatched) PoolEngineManager::changeCameraOnReleasingCueStick(player);
}
