/*
 * Runs a match in which two players shoot at the same time, each at his own set of balls on one
 * table. The local set lives in poolBalls, the opponent's in opponentsBalls under a container of
 * its own, normally on the hidden layer so that the sets don't mix. setupGame builds the manager,
 * then balls, players, pocket marks and bonuses, each step using what earlier ones stored. During
 * play, the local cue is sent to a human opponent at intervals, and his is applied each frame
 * while he aims. The tie-break replaces both sets with two visible layouts, side by side.
 */
#include "game/table/modes/SimultaneousH2HPoolEngineManagerAdapter.h"

#include <algorithm>
#include <ranges>

#include "engine/base/Log.h"
#include "engine/data/NumberText.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/maths/MathUtil.h"
#include "game/online/models/MatchBotConfig.h"
#include "game/table/ai/ShotInfo.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/driver/IH2HDriver.h"
#include "game/table/effects/CallPocketController.h"
#include "game/table/effects/EffectsController.h"
#include "game/table/effects/PocketTextController.h"
#include "game/table/effects/TargetRingController.h"
#include "game/table/layouts/TieBreakLayouts.h"
#include "game/table/modes/Relayed.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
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

using FastBreakPlayer = SimultaneousH2HPoolPlayer;

namespace {

// The cue ball stands for its whole set: the mask returned limits a placement or overlap check to
// the balls of the same player.
LayerMask layerOf(const FastBreakPlayer& player) {
    return player.cueball()->isHidden() ? GameLayers::Hidden_Balls_Layer_Mask : GameLayers::Balls_Layer_Mask;
}

// Turns each target ring of a layout into the force that acts at its place. A layout without rings
// gives an empty list, which tryGetFeltBonusPosition treats as a case of its own.
std::vector<NoStopForce> getMiscTraps(const GameLayout& layout) {
    std::vector<NoStopForce> traps;
    for (const GameLayout::MTargetRing& ring : layout.mTargetRings) traps.push_back(PoolUtils::getRingTrap(ring));
    return traps;
}

// A reference cast, so a player of another type raises std::bad_cast instead of yielding null.
FastBreakPlayer& inFastBreak(RuzuDuzuPlayer& player) { return dynamic_cast<FastBreakPlayer&>(player); }

// One test for both directions: startGame uses it to decide whether to send the local cue, onFrame
// whether to apply the opponent's.
bool isAiming(const FastBreakPlayer& player) {
    return player.isTimerRunning() && player.canControlCueStick() && !player.isAnyCueStickAnimationInProgress();
}

}  // namespace

// Needs the manager that setupGameManager creates; neither this nor gameState() may be called
// before that.
SimultaneousH2HGameManager& SimultaneousH2HPoolEngineManagerAdapter::gameManager() const {
    return dynamic_cast<SimultaneousH2HGameManager&>(*ruzuDuzuGameManager);
}
SimultaneousH2HGameState& SimultaneousH2HPoolEngineManagerAdapter::gameState() const {
    return gameManager().gameState();
}

// ---- setting up ----

Task<std::shared_ptr<RuzuDuzuGameManager>> SimultaneousH2HPoolEngineManagerAdapter::setupGame(
    std::shared_ptr<const AdapterConfig> adapterConfig) {
    co_await initEngine(adapterConfig);
    const auto& config = dynamic_cast<const H2HAdapterConfig&>(*adapterConfig);
    // Later code takes the front of the ball list as the cue ball, for instance when the felt
    // bonus is attached, so a layout whose first id isn't 0 is refused here.
    if (!config.gameLayout || config.gameLayout->mPoolBalls.empty() || config.gameLayout->mPoolBalls.front().id)
        throw Exception("A fast break needs a layout that begins with the cue ball");
    // Derived from the match id alone, then used again for the players, the felt bonus places and
    // the tie-break layout.
    seed = PoolUtils::getSeed(config.matchId);
    // The tutorial plays its layout exactly as configured; other matches get one altered with the
    // seed. Either way a new copy is made and the configured layout stays unchanged.
    const auto layout =
        std::make_shared<GameLayout>(config.isFTUEMatch ? *config.gameLayout
                                                        : PoolUtils::alterAndRandomizeLayout(
                                                              *config.gameLayout, physicsManager->clothSpace(), seed));

    RuzuDuzuGameLogic::setPlayMode(PlayMode::SimultaneousH2H);
    // Must come before the next line, as gameState() reads the manager made here. initTargetRing
    // asks the same state when rings are built.
    setupGameManager(layout);
    gameState().isInTutorial = config.isFTUEMatch;
    setupBalls(layout, false, false);
    repositionOverlappedBalls(poolBalls, GameLayers::Balls_Layer_Mask);
    // The opponent's set is built from the same layout as the local one. Their balls start in the
    // same places, and the separate layers keep the two overlap corrections from seeing each
    // other's balls.
    setupBallsForOpponent(layout, true);
    repositionOverlappedBalls(opponentsBalls, GameLayers::Hidden_Balls_Layer_Mask);
    // The players are handed poolBalls and opponentsBalls, so both lists must be filled by now.
    setupPlayers(config, *layout);
    shotController->setupGame(*physicsManager);
    // Looks up both players, and stores the pocket texts that configurePocketBonuses later walks
    // through. It therefore belongs after setupPlayers and before the table bonuses.
    initPlayersPocketEntities();
    PoolCameraManager::instance()->onLoadingGameMode(*this);
    co_await configureTableBonuses(config.bonusConfig);
    co_return ruzuDuzuGameManager;
}

void SimultaneousH2HPoolEngineManagerAdapter::setupGameManager(const std::shared_ptr<GameLayout>& layout) {
    ruzuDuzuGameManager = makeOwner<SimultaneousH2HGameManager>();
    // The logic is put in place before initialize runs, and shares the layout with the caller
    // instead of copying it.
    ruzuDuzuGameManager->gameLogic = std::make_shared<SimultaneousH2HGameLogic>(layout);
    ruzuDuzuGameManager->initialize(*physicsManager, aiManager.get(), *this);
    ruzuDuzuGameManager->OnEnableControl.add(*this, [this](bool value) { shotController->OnEnableControl(value); });
    ruzuDuzuGameManager->OnGameComplete.add(*this, [this] {
        shotController->stopShot();
        shotController->disableShotControl();
    });
}

void SimultaneousH2HPoolEngineManagerAdapter::setupPlayers(const H2HAdapterConfig& config, const GameLayout& layout) {
    const std::vector<NoStopForce> traps = getMiscTraps(layout);
    // Both players get the same seed, traps and bonus levels; they differ in id, user, balls and
    // bot settings. A bot's settings are copied, so the player doesn't depend on the
    // configuration's lifetime.
    const auto player = [&](int id, const H2HUserInfo& info, const std::vector<Ref<PoolBall>>& balls) {
        const auto made = std::make_shared<FastBreakPlayer>(id, info.userId, balls, layout.challengeMetaInfo, traps);
        made->seed = seed;
        made->bonusState.setBonusesLevel(config.bonusConfig);
        if (info.botConfig) made->botConfig = std::make_shared<MatchBotConfig>(*info.botConfig);
        return made;
    };
    // Each id equals the player's index in this list. onForcingPlayerUpdate and
    // getFeltBonusController index by playerId, so the two must stay in step.
    RuzuDuzuPlayer::players() = {player(0, config.localPlayerInfo, poolBalls),
                                 player(1, config.otherPlayerInfo, opponentsBalls)};
    equipPlayers();
    // The opponent's cue is hidden along with his balls until setupTieBreakLayout shows it again.
    RuzuDuzuPlayer::players()[1]->cueStickController->hideFromCamera(true);
}

// Each has his own marks at the pockets, and those of the opponent are seen only with his balls.
void SimultaneousH2HPoolEngineManagerAdapter::initPlayersPocketEntities() {
    const auto& pockets = physicsManager->pocketListeners;
    FastBreakPlayer &main = *FastBreakPlayer::mainPlayer(), &other = *FastBreakPlayer::otherPlayer();
    // The local player takes over the markers the table already has, while the opponent gets a
    // second set made for the same pockets.
    main.pocketEntities = {callPocketControllers, initializePocketTexts()};
    other.pocketEntities = {initializeCallPocketVisuals(pockets), initializePocketTexts(pockets)};
    for (const FastBreakPlayer* const player : {&main, &other}) {
        const int layer = player == &main ? GameLayers::Ball_Layer_Num : GameLayers::Hidden_Ball_Layer_Num;
        for (const auto& marker : player->pocketEntities.first) marker->object().setLayerOfTree(layer);
        for (const auto& text : player->pocketEntities.second) text->object().setLayerOfTree(layer);
        highLightValidPockets(*player);
    }
}

void SimultaneousH2HPoolEngineManagerAdapter::setupBallsForOpponent(const std::shared_ptr<GameLayout>& layout,
                                                                    bool hide) {
    opponentsBallsContainer = createObject("Opponents_Balls", &object());
    // Placing the balls under the container comes before the refresh, which finds them by
    // searching the container's children.
    createLayout(layout)->setParent(opponentsBallsContainer.get());
    refreshOpponentsBalls();
    // Covers the whole tree. The listeners are added afterwards, and each then moves its ball to
    // the listener's own layer.
    if (hide) opponentsBallsContainer->setLayerOfTree(GameLayers::Hidden_Ball_Layer_Num);
    for (const Ref<PoolBall>& ball : opponentsBalls) addOpponentsListener(*ball, hide);
}
void SimultaneousH2HPoolEngineManagerAdapter::addOpponentsListener(PoolBall& ball, bool hide) {
    BallListener& listener = physicsManager->createBallListener(ball, false, hide);
    listener.object().setParent(opponentsBallsContainer.get());  // not cleared with the other player's
    if (hide) ball.object().setLayerOfTree(listener.object().layer);
}
// Rebuilds the list from the scene, so it has to be called after any ball is added under the
// container. Players keep their own list and need updateBallSet as well.
void SimultaneousH2HPoolEngineManagerAdapter::refreshOpponentsBalls() {
    opponentsBalls.clear();
    for (PoolBall* const ball : opponentsBallsContainer->getComponentsInChildren<PoolBall>())
        opponentsBalls.emplace_back(ball);
}

TargetRingController* SimultaneousH2HPoolEngineManagerAdapter::initTargetRing(const GameLayout::MTargetRing& mRing,
                                                                              Transform* parent) {
    // The look is chosen when the ring is built: a ring made before the state turns to tie-break
    // gets the felt mine's look.
    const PoolEngineData& looks = *poolEngineResources;
    return addSingleRing(gameState().inTieBreak() ? looks.targetRingController : looks.feltMineController, mRing,
                         parent, false);
}

// ---- balls ----

Transform* SimultaneousH2HPoolEngineManagerAdapter::getPlayerBallsContainer(const Player& player) {
    return player->isLocalPlayer() ? poolBallsContainer.get() : &opponentsBallsContainer->transform();
}

PoolBall* SimultaneousH2HPoolEngineManagerAdapter::updateBallsAndTrapsOfPlayer(const GameLayout::MPoolBall& mBall,
                                                                               ITrapPlayer& player,
                                                                               const IMiscForce* externalForce) {
    // Compares identity, not ids. The local player's balls are handled by the base class; the rest
    // of the method serves the opponent's separate set.
    if (&player == FastBreakPlayer::mainPlayer().get())
        return PoolEngineManager::updateBallsAndTrapsOfPlayer(mBall, player, externalForce);
    // The new ball joins the parent of the existing ones, so refreshOpponentsBalls will find it.
    // It also takes over whether they are hidden.
    PoolBall* const ball = addBall(mBall, &opponentsBalls.front()->object().parent()->transform());
    addOpponentsListener(*ball, opponentsBalls.front()->isHidden());
    if (externalForce) player.removeTrapAt(externalForce->pointOfOrigin().to<Vec3>());
    refreshOpponentsBalls();
    player.updateBallSet(opponentsBalls, {});
    return ball;
}

Promise<> SimultaneousH2HPoolEngineManagerAdapter::playDeadBallExplosionEffect(Vec3 position, const Player& player) {
    // Without an effects controller the promise is already resolved, so a caller that waits for
    // the explosion simply goes on.
    if (!shotController->effectsCtrl) return Promise<>::resolved();
    return shotController->effectsCtrl->playDeadBallExplosionEffect(
        position, player->isLocalPlayer(),
        player->isLocalPlayer() ? std::optional<int>() : GameLayers::Hidden_Ball_Layer_Num);
}

void SimultaneousH2HPoolEngineManagerAdapter::resetPlayersLayout(FastBreakPlayer& player,
                                                                 const std::shared_ptr<GameLayout>& layout) {
    if (player.isLocalPlayer()) {
        clearBalls(false);
        setupBalls(layout, false, false);
    } else {
        destroy(opponentsBallsContainer.get());
        // Outside the tie-break the rebuilt balls are hidden again; within it they stay visible.
        setupBallsForOpponent(layout, !player.inTieBreak);
    }
    // The player still refers to the balls just removed, so he must be given the new list after
    // the rebuild, along with the traps of the new layout.
    player.updateBallSet(player.isLocalPlayer() ? poolBalls : opponentsBalls, getMiscTraps(*layout));
}

// In the tie-break a person plays where his own table has him, which isn't where this one has.
void SimultaneousH2HPoolEngineManagerAdapter::syncBallMechStatesFromNetwork(
    const std::vector<BallMechanicalData>& states, const Player& player) {
    const FastBreakPlayer& owner = inFastBreak(*player);
    const FastBreakPlayer::Balls balls = owner.allBalls();
    // A difference in number is logged but doesn't stop the update. Balls are paired by position
    // in the list up to the shorter one: with 10 here and 9 received, nine are set and the tenth
    // keeps its state.
    if (balls.size() != states.size())
        logError(
            formatText("Some thing wrong; different number of balls according to the data received: localInfo: {0} and "
                       "receivedInfo: {1}",
                       balls.size(), states.size()));
    if (owner.inTieBreak && !owner.isBot()) return;
    // Each state is judged by itself, so one implausible ball is skipped and the others still
    // move.
    for (std::size_t i = 0; i < balls.size() && i < states.size(); ++i)
        if (Relayed::isPlausible(states[i])) balls[i]->setMechanicalData(states[i]);
}

// What the hand does for the balls of the player here.
void SimultaneousH2HPoolEngineManagerAdapter::reactivateOpponentsBalls() {
    const LayerMask balls = layerOf(*FastBreakPlayer::otherPlayer());
    for (const Ref<PoolBall>& ball : opponentsBalls) {
        // In a pocket only the cue ball counts as lost, since other balls belong there once
        // potted. Outside a pocket, a ball of either kind is lost if it jumped off the table or
        // left its space.
        const bool isLost = ball->inPocket() ? ball->isCueBall() : ball->jumpedOutOfTable() || !ball->inSpace();
        if (isLost) reactivateBall(*ball, physicsManager->clothSpace(), {}, balls);
    }
}

// ---- the course of a turn ----

void SimultaneousH2HPoolEngineManagerAdapter::startGame() {
    H2HPoolEngineManagerAdapter::startGame();
    // Offline or against a bot no observer is made. onFrame tests for the observer, so this also
    // switches off reading the opponent's cue from the network.
    if (!RuzuDuzuGameLogic::isOnLine() || FastBreakPlayer::otherPlayer()->isBot()) return;
    playerStateObserver.emplace(*RuzuDuzuPlayer::mainPlayer(), *tavGameModeDriver<IH2HDriver>());
    // A tick sends nothing unless the local player is aiming and his state has changed.
    invokeRepeating(PERIODIC_NETWORK_TRANSFER_INTERVAL, PERIODIC_NETWORK_TRANSFER_INTERVAL, [this] {
        if (isAiming(*FastBreakPlayer::mainPlayer())) playerStateObserver->sendDataOverNetworkIfChanged();
    });
}

void SimultaneousH2HPoolEngineManagerAdapter::onFrame() {
    H2HPoolEngineManagerAdapter::onFrame();
    const auto opponent = FastBreakPlayer::otherPlayer();
    if (playerStateObserver && !isGameOver() && isAiming(*opponent)) shotController->UpdateFromNetwork(opponent);
}

void SimultaneousH2HPoolEngineManagerAdapter::onStartingNextShotTimer(const Player& player,
                                                                      bool changeCameraIfRequired) {
    const auto& here = dynamic_cast<const FastBreakPlayer&>(*player);
    // Done for both players before the paths part, each on the layer of his own balls.
    separateNewBalls(here.allBalls(), *gameState().gameLayout, layerOf(here));
    if (player->isLocalPlayer())
        return H2HPoolEngineManagerAdapter::onStartingNextShotTimer(player, changeCameraIfRequired);
    // For the opponent the base version is skipped and its place taken by these three steps. Lost
    // balls return to the cloth first, so that the shot is calculated with them in place.
    reactivateOpponentsBalls();
    calculatePlayerShot(player);
    resetTableBonuses(player);
}

void SimultaneousH2HPoolEngineManagerAdapter::onCalculatingShot(const std::shared_ptr<ShotInfo>& shot,
                                                                const Player& player, bool allowTimerToExpire) {
    // The local player and a human opponent only have the cue aimed for them. A bot plays the shot
    // at once, unless there is none or its timer is meant to run out, in which case nothing
    // happens here.
    if (player->isLocalPlayer() || !player->isBot()) {
        // The player may shoot, or aim himself, before the cue has arrived.
        player->aimForTheShot(shot, true).toPromise().fail<NonFatalException>(*this, [] {}).done();
    } else if (!allowTimerToExpire && shot) {
        player->cueStickController->playShot(*shot);
    }
}

void SimultaneousH2HPoolEngineManagerAdapter::onEndShot(const Player& player) {
    PoolEngineManager::onEndShot(player);
    // The valid pockets may differ after a shot, so the marks are set anew once the base has
    // finished with it.
    highLightValidPockets(dynamic_cast<const FastBreakPlayer&>(*player));
}

void SimultaneousH2HPoolEngineManagerAdapter::onEndTime(const std::shared_ptr<GameTimer>& timer, const Player& player) {
    if (player->isLocalPlayer()) return H2HPoolEngineManagerAdapter::onEndTime(timer, player);
    // The player here goes on aiming.
    shotController->OnEndTime(player);
    // Passing the player limits the stop to the opponent. The next call goes straight to
    // PoolEngineManager, leaving out the H2HPoolEngineManagerAdapter version used for the local
    // player.
    shotController->stopShot(player);
    PoolEngineManager::onEndTime(timer, player);
}

void SimultaneousH2HPoolEngineManagerAdapter::onForcingPlayerUpdate(const FastBreakPlayer& player) {
    highLightValidPockets(player);
    // In the tie-break a ring marks the target and isn't tied to a trap, so it must not be
    // switched off below.
    if (gameState().inTieBreak()) return;
    const Player& one = RuzuDuzuPlayer::players()[static_cast<std::size_t>(player.playerId)];
    // Brings the rings in line with the traps: one with no trap left at its place is animated off.
    // Both positions are flattened first, so a difference in height alone doesn't count.
    for (auto* const ring : getPlayerBallsContainer(one)->object().getComponentsInChildren<TargetRingController>())
        if (std::ranges::none_of(player.traps, [&](const NoStopForce& trap) {
                return equal(flatten(trap.pointOfOrigin), flatten(ring->position()));
            }))
            ring->animateOff(false);
}

void SimultaneousH2HPoolEngineManagerAdapter::highLightValidPockets(const FastBreakPlayer& player) {
    if (player.inTieBreak || !player.hasPocketRule()) return;
    // Marker and text work in opposite ways: with only pocket 2 valid, the marker at 2 is switched
    // on and the texts of the other pockets are highlighted as closed.
    for (const auto& marker : player.pocketEntities.first)
        marker->activate(player.gameRules->isValidPocket(marker->id()));
    for (const auto& text : player.pocketEntities.second)
        text->highLight(!player.gameRules->isValidPocket(text->pocketListener->id), true);
}

void SimultaneousH2HPoolEngineManagerAdapter::watchOpponentsPlay() {
    disablePlayerEntities(RuzuDuzuPlayer::mainPlayer());
}

void SimultaneousH2HPoolEngineManagerAdapter::disablePlayerEntities(const Player& player) {
    // References into the player's own entities, so just his marks, rings and felt bonus go off
    // while the other's stay.
    const auto& [markers, texts] = inFastBreak(*player).pocketEntities;
    disableCallPocketVisuals(-1, &markers);
    for (const auto& text : texts) text->highLight(false, false);
    for (auto* const ring : getPlayerBallsContainer(player)->object().getComponentsInChildren<TargetRingController>())
        ring->animateOff(false);
    turnOffFeltBonus(player, false);
}

// ---- table bonuses ----

SimultaneousH2HPoolEngineManagerAdapter::BonusState* SimultaneousH2HPoolEngineManagerAdapter::getBonusState(
    RuzuDuzuPlayer& player) {
    return &inFastBreak(player).bonusState;
}

TargetRingController* SimultaneousH2HPoolEngineManagerAdapter::getFeltBonusController(
    const RuzuDuzuPlayer& player) const {
    // Index 0 is the local player and 1 the opponent, as in configureFeltBonuses; at() throws for
    // an id outside the array.
    return feltBonusControllers.at(static_cast<std::size_t>(player.playerId)).get();
}

Task<> SimultaneousH2HPoolEngineManagerAdapter::configureFeltBonuses(int level) {
    feltBonusControllers[0] = co_await createFeltBonusController(level, cueBall());
    // The front of the list is the opponent's cue ball, which the check at the start of setupGame
    // guarantees for the layout.
    feltBonusControllers[1] = co_await createFeltBonusController(level, opponentsBalls.front());
    feltBonusControllers[0]->object().setLayerOfTree(GameLayers::Ball_Layer_Num);
    feltBonusControllers[1]->object().setLayerOfTree(GameLayers::Hidden_Ball_Layer_Num);
}

void SimultaneousH2HPoolEngineManagerAdapter::configurePocketBonuses(int level) {
    for (const Player& player : RuzuDuzuPlayer::players())
        for (const auto& text : inFastBreak(*player).pocketEntities.second) text->initializePocketPoints(level);
}

std::optional<Vec3> SimultaneousH2HPoolEngineManagerAdapter::tryGetFeltBonusPosition(const Player& player) {
    const std::vector<NoStopForce>& traps = inFastBreak(*player).traps;
    // Without traps the base class chooses the place; with them the choice has to take the traps
    // into account.
    if (traps.empty()) return H2HPoolEngineManagerAdapter::tryGetFeltBonusPosition(player);
    // Adding the shot number gives consecutive turns different seeds. The sum is unsigned because
    // signed overflow is undefined: a seed of 2147483647 plus shot 1 wraps to -2147483648.
    const auto turnSeed = static_cast<int>(static_cast<unsigned>(seed) + static_cast<unsigned>(player->shotNumber));
    return TableBonusesManager::tryGetFeltBonusPosition(physicsManager->clothBounds(), traps,
                                                        player->cueball()->position(), turnSeed);
}

void SimultaneousH2HPoolEngineManagerAdapter::turnOnSelectPocketTextAnimations(const Player& player,
                                                                               const BonusState& state, bool playSFX) {
    if (!state.pocketTableBonusActive) return;
    const FastBreakPlayer& owner = inFastBreak(*player);
    // The exchange hands the sound flag to the first pocket and clears it for the rest. With
    // pockets 1 and 4 enabled, 1 gets the caller's flag and 4 gets false, so the sound isn't
    // doubled.
    for (const int pocket : TableBonusesManager::getEnabledPocketIds(owner, state.lastTurn(TableBonusType::pocket)))
        owner.pocketEntities.second.at(static_cast<std::size_t>(pocket))->enableText(std::exchange(playSFX, false));
}

// The red marks of closed pockets stay.
void SimultaneousH2HPoolEngineManagerAdapter::turnOffPocketTextAnimation(const Player& player) {
    const FastBreakPlayer& owner = inFastBreak(*player);
    // With a pocket rule only the bonus text is disabled, which leaves the closed marks alone;
    // without one the whole text is animated off.
    for (const auto& text : owner.pocketEntities.second)
        owner.hasPocketRule() ? text->enableTextController(false) : text->animateOff(false);
}

// ---- tie-break ----

std::pair<GameLayout, GameLayout> SimultaneousH2HPoolEngineManagerAdapter::getPlayersTieBreakLayout() const {
    // The opponent's layout is a shifted copy of the finished local one, so both face the same
    // task. With a z extent of 0.5 the shift is 1. The copy has to be made before the return moves
    // the first layout away.
    GameLayout mine = PoolUtils::alterFastPlayLayout(PoolUtils::getFastPlayTieBreakLayout(physicsManager->tableSize()),
                                                     physicsManager->clothSpace(), Vec3::right(), seed);
    GameLayout theirs = PoolUtils::getShiftedFastPlayLayout(mine, 2 * physicsManager->clothBounds().extents.z);
    return {std::move(mine), std::move(theirs)};
}

void SimultaneousH2HPoolEngineManagerAdapter::setupTieBreakLayout() {
    // Runs while the old balls and containers still exist, because the rings are looked up in
    // them.
    for (const Player& player : RuzuDuzuPlayer::players()) disablePlayerEntities(player);
    clearBalls(false);
    destroy(opponentsBallsContainer.get());
    const auto [mine, theirs] = getPlayersTieBreakLayout();
    setupBalls(std::make_shared<GameLayout>(mine), false, false);
    // Not hidden this time: both sets are in view together, and the shift between the layouts
    // keeps them apart instead of the layers.
    setupBallsForOpponent(std::make_shared<GameLayout>(theirs), false);
    // Each player gets his new balls and the first ring of his layout as target, so a tie-break
    // layout needs at least one ring.
    FastBreakPlayer::mainPlayer()->initTieBreak(poolBalls, mine.mTargetRings.front().position);
    FastBreakPlayer::otherPlayer()->initTieBreak(opponentsBalls, theirs.mTargetRings.front().position);
    shotController->disableAiming(true);
    FastBreakPlayer::otherPlayer()->cueStickController->hideFromCamera(false);
    // The camera change isn't waited for; the method returns while it may still be running.
    PoolCameraManager::instance()->setActiveCameraSequence(true).done();
}

FImpulse SimultaneousH2HPoolEngineManagerAdapter::getAdjustedTieBreakImpulse(FImpulse strike,
                                                                             const FVector3& recordedCueBall,
                                                                             const RuzuDuzuPlayer& player) {
    // Only the offset from the recorded cue ball is carried over, because the ball lies elsewhere
    // on this table. Recorded at x 1.00 and struck at 1.02, the offset of 0.02 goes through
    // acrossTable and is added to the ball's position here. The impulse gets the same treatment,
    // and the spin is left as it is.
    strike.point = player.cueball()->fPosition() + acrossTable(strike.point - recordedCueBall);
    strike.impulse = acrossTable(strike.impulse);
    return strike;
}

// ---- cameras ----

Promise<> SimultaneousH2HPoolEngineManagerAdapter::setRelaventCamSequenceIfIn3DMode() {
    // The sequence that setupTieBreakLayout started must stay, so this and the next two overrides
    // do nothing during a tie-break and return a resolved promise.
    return gameState().inTieBreak() ? Promise<>::resolved() : PoolEngineManager::setRelaventCamSequenceIfIn3DMode();
}
Promise<> SimultaneousH2HPoolEngineManagerAdapter::setRelavengCamSequenceIfIn2DMode() {
    return gameState().inTieBreak() ? Promise<>::resolved() : PoolEngineManager::setRelavengCamSequenceIfIn2DMode();
}
Promise<> SimultaneousH2HPoolEngineManagerAdapter::setRelaventCamViewIfInHybridMode() {
    return gameState().inTieBreak() ? Promise<>::resolved() : PoolEngineManager::setRelaventCamViewIfInHybridMode();
}
void SimultaneousH2HPoolEngineManagerAdapter::changeCameraOnStartShot(const Player& player) {
    // Both players shoot at the same time, so a shot by anyone but the current player must not
    // move the camera.
    if (!gameState().inTieBreak() && player == RuzuDuzuPlayer::currentPlayer())
        PoolEngineManager::changeCameraOnStartShot(player);
}
void SimultaneousH2HPoolEngineManagerAdapter::changeCameraOnReleasingCueStick(const Player& player) {
    const auto main = FastBreakPlayer::mainPlayer();
    // An opponent's shot may move the camera only once the local player has finished and chosen to
    // watch; until then it would disturb his own aiming.
    const bool isWatched = player == main || (main->isFinished && main->isInWatchMode);
    if (!gameState().inTieBreak() && isWatched) PoolEngineManager::changeCameraOnReleasingCueStick(player);
}
