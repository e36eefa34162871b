/*
 * Adds tournament rules to the solo table: it colours the rings of pockets that don't count and
 * lays traps on the cloth. setupGame comes first, as it creates the player, the manager and the
 * game state that the other steps rely on. setupBalls then starts a table with no pocket in red,
 * validatePockets reddens those the current challenge rules out, and resumeInProgressChallenge
 * restores traps and balls from a saved end state.
 */
#include "game/table/modes/TournamentPoolEngineManagerAdapter.h"

#include <algorithm>

#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/effects/PocketRingController.h"
#include "game/table/effects/TargetRingController.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/tournament/TournamentGameManager.h"
#include "game/table/shot/ShotController.h"

void TournamentPoolEngineManagerAdapter::describe(TypeDescription<TournamentPoolEngineManagerAdapter>& type) {
    type.name("TournamentPoolEngineManagerAdapter").base<SoloPoolEngineManagerAdapter>();
}

TournamentGameManager& TournamentPoolEngineManagerAdapter::tournamentGameManager() const {
    // Throws when the manager is of another kind, so it may be called only after setupGame has
    // installed the tournament's.
    return dynamic_cast<TournamentGameManager&>(*ruzuDuzuGameManager);
}

Task<std::shared_ptr<RuzuDuzuGameManager>> TournamentPoolEngineManagerAdapter::setupGame(
    std::shared_ptr<const AdapterConfig> config) {
    co_await initEngine(config);
    setupPlayer(std::make_shared<TournamentPoolPlayer>());
    setupGameManager(makeOwner<TournamentGameManager>(), std::make_shared<TournamentGameLogic>());
    // Set after setupGameManager, which brings in the logic whose state is written here. The
    // config must be a TournamentAdapterConfig, or the cast throws.
    TournamentGameLogic::gameState()->tournamentConfig =
        dynamic_cast<const TournamentAdapterConfig&>(*config).divisionStageConfig;
    PoolCameraManager::instance()->onLoadingGameMode(*this);
    co_return ruzuDuzuGameManager;
}

Object* TournamentPoolEngineManagerAdapter::setupBalls(const std::shared_ptr<GameLayout>& gameLayout,
                                                       bool allowInputDragging, bool) {
    clearBalls(false);
    initializePocketRings();
    // With every pocket passed as valid none turns red, and rings still red from before are put
    // out.
    highLightDeadPockets({PhysicsManager::allPocketIds.begin(), PhysicsManager::allPocketIds.end()});
    Object* const layout = SoloPoolEngineManagerAdapter::setupBalls(gameLayout, allowInputDragging, false);
    shotController->setupGame(*physicsManager);
    // Comes after the balls have been laid out, since it is their places that are checked for
    // overlaps.
    repositionOverlappedBalls(poolBalls, GameLayers::Balls_Layer_Mask);
    return layout;
}

void TournamentPoolEngineManagerAdapter::onStartingNextShotTimer(const Player& player, bool changeCameraIfRequired) {
    // New balls are moved apart before the base class starts the timer, so that the player aims at
    // their final places. Without a layout this is skipped.
    if (const auto& layout = TournamentGameLogic::gameState()->gameLayout)
        separateNewBalls(poolBalls, *layout, GameLayers::Balls_Layer_Mask);
    SoloPoolEngineManagerAdapter::onStartingNextShotTimer(player, changeCameraIfRequired);
}

// ---- pockets ----

void TournamentPoolEngineManagerAdapter::validatePockets(const TournamentPoolPlayer& player) {
    using enum TournamentChallengeStyle;
    // Challenges with neither style leave the rings as they are. With one of them, a missing list
    // counts as an empty one, and all pockets turn red.
    const auto& config = player.currentChallengeConfig;
    if (!config || !(config->hasStyle(deadPockets) || config->hasStyle(eliminator))) return;
    const auto valid = player.gameRules ? player.gameRules->validPocketIds : std::nullopt;
    highLightDeadPockets(valid.value_or(std::vector<int>()));
}
void TournamentPoolEngineManagerAdapter::highLightDeadPockets(const std::vector<int>& validPocketIds) {
    for (const Ref<PocketRingController>& ring : pocketRings) {
        // If the valid ids are 1 and 3, the rings of all others turn red, while 1 and 3 are put
        // out only if they were red; a ring in another state is not disturbed.
        if (std::ranges::find(validPocketIds, ring->pocketListener->id) == validPocketIds.end()) {
            ring->setPocketRed();
        } else if (ring->isInRed()) {
            ring->animateOff(false);
        }
    }
}
void TournamentPoolEngineManagerAdapter::disableAllPocketRings() {
    for (const Ref<PocketRingController>& ring : pocketRings) ring->animateOff(false);
}

// ---- traps ----

TargetRingController* TournamentPoolEngineManagerAdapter::initTargetRing(const GameLayout::MTargetRing& mRing,
                                                                         Transform* parent) {
    return addSingleRing(poolEngineResources->feltMineController, mRing, parent, true);
}

void TournamentPoolEngineManagerAdapter::resumeInProgressChallenge(
    const TournamentUserShotTakenAction::EndState& endState) {
    const Player player = RuzuDuzuPlayer::mainPlayer();
    // A saved state without a player leaves the traps alone, but the target balls are still dealt
    // with.
    if (endState.player) resetTraps(endState.player->traps, *getPlayerBallsContainer(player));
    addNewTargetBallIfRequired(dynamic_cast<TournamentPoolPlayer&>(*player), endState.ballMechStates);
}

void TournamentPoolEngineManagerAdapter::resetTraps(const std::vector<NoStopForce>& traps, Transform& container) {
    // The old rings go first, so that resuming twice doesn't lay each trap double. An empty list
    // just clears the cloth.
    for (TargetRingController* const ring : container.object().getComponentsInChildren<TargetRingController>())
        destroy(&ring->object());
    for (const NoStopForce& trap : traps) {
        GameLayout::MTargetRing ring;
        ring.position = trap.pointOfOrigin;
        ring.radius = trap.radius;
        initTargetRing(ring, &container);
    }
}
