/*
 * Sets up the table and the collider objects of the balls, runs shots through the simulation and
 * answers questions about table and balls. init prepares table and pockets, and
 * initializeBallColliders then gives each ball a listener that joins it to its body.
 * startShotSimulation records the state before a shot, waits for the simulation and gathers the
 * outcome, while playShotSimulation starts the playback separately from the same SimConfig. That
 * shared config is also how a failed simulation tells the playback to stop.
 */
#include "game/table/physics/PhysicsManager.h"

#include <algorithm>

#include "engine/queries/BoxCollider.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/time/TimeUtil.h"
#include "game/table/driver/RailHighlighter.h"
#include "game/table/layouts/PoolUtils.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/physics/Pocket.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/physics/TemplateParser.h"
#include "game/table/physics/simulation/PoolTableTemplates.h"
#include "game/table/rules/RuzuDuzuGameManager.h"

namespace {

// Both kinds of box hold a centre and half sizes, so the parts convert one to one.
Bounds toScene(const FBounds& bounds) { return {bounds.center.to<Vec3>(), bounds.extents.to<Vec3>()}; }

}  // namespace

void PhysicsManager::describe(TypeDescription<PhysicsManager>& type) {
    type.name("PhysicsManager")
        .base<Component>()
        .field("pocketListeners", &PhysicsManager::pocketListeners)
        .field("poolTableTemplates", &PhysicsManager::poolTableTemplates)
        .field("templateParser", &PhysicsManager::templateParser)
        .field("ballColliderTemplate", &PhysicsManager::ballColliderTemplate)
        .field("railHighlightContainer", &PhysicsManager::railHighlightContainer)
        .field("table7FtBreakSpace", &PhysicsManager::table7FtBreakSpace)
        .field("table8FtBreakSpace", &PhysicsManager::table8FtBreakSpace)
        .field("table9FtBreakSpace", &PhysicsManager::table9FtBreakSpace)
        .field("ballMaxVelocity", &PhysicsManager::_ballMaxVelocity)
        .field("ballMaxAngularVelocity", &PhysicsManager::_ballMaxAngularVelocity);
}

void PhysicsManager::init(int tableSize) {
    setUpTable(tableSize);
    for (const Ref<PocketListener>& pocket : pocketListeners) pocket->pocket->init();
}

// The container has to be created before the loop, because addBallCollider does nothing without
// it. Listeners end up in the order of poolBalls, which is also the order of
// getCurrentMechanicalStateOfBalls.
void PhysicsManager::initializeBallColliders(const std::vector<Ref<PoolBall>>& poolBalls, bool allowInputDragging) {
    ballsListener.clear();
    collidersContainer = createObject("Physics_Gemotry-Colliders", &object());
    for (const Ref<PoolBall>& ball : poolBalls) addBallCollider(*ball, allowInputDragging);
}

// Links ball, listener and manager to each other before onInitializing and onAttachingListener
// run, so both can rely on the links. The new listener is not entered in ballsListener;
// addBallCollider does that for the balls it adds. On the hidden layer a ball stays out of casts
// that use Balls_Layer_Mask.
BallListener& PhysicsManager::createBallListener(PoolBall& poolBall, bool allowInputDragging, bool useHiddenLayer) {
    BallListener& listener = *instantiate(ballColliderTemplate, collidersContainer.get())->getComponent<BallListener>();
    listener.object().layer = useHiddenLayer ? GameLayers::Hidden_Ball_Layer_Num : GameLayers::Ball_Layer_Num;
    listener.poolBall = &poolBall;
    listener.physicsManager = this;
    poolBall.listener = &listener;
    listener.onInitializing(allowInputDragging);
    poolBall.onAttachingListener();
    return listener;
}

void PhysicsManager::addBallCollider(PoolBall& poolBall, bool allowInputDragging) {
    if (collidersContainer) ballsListener.emplace_back(&createBallListener(poolBall, allowInputDragging, false));
}

void PhysicsManager::removeBallCollider(BallListener& listener) {
    // Destroys the object only if the listener was in the list, so a second call for one already
    // removed does not get as far as destroy, and a listener made by createBallListener alone is
    // left as it is.
    if (std::erase_if(ballsListener, [&](const Ref<BallListener>& one) { return one == &listener; }))
        destroy(&listener.object());
}

void PhysicsManager::clearAllColliders() {
    destroy(collidersContainer.get());
    ballsListener.clear();
}

std::vector<Ref<RailHighlighter>> PhysicsManager::initRailHighLights(const RailHighlighter& railHighlighter) {
    std::vector<Ref<RailHighlighter>> highlighters;
    const float height = RailHighlighter::getBumperVisualHeight();
    // One highlighter for each cushion edge that is not part of a pocket, in the order of the
    // edges.
    for (const PoolTableEdge& edge : poolTablePhysicsBody().nonPocketTableEdges)
        highlighters.emplace_back(
            &instantiate(railHighlighter, &railHighlightContainer->object())->init(edge, height, *this));
    return highlighters;
}

Task<std::shared_ptr<const ShotSimResults>> PhysicsManager::startShotSimulation(std::shared_ptr<SimConfig> simConfig) {
    try {
        auto results = std::make_shared<ShotSimResults>();
        // Taken before the wait, because it is the starting point that the result and the replay
        // both need.
        results->ballsStateBeforeShot = syncAndGetBallsMechanicalState(simConfig->poolBalls);
        // Saved before the outcome is known, so the replay holds the impulse and the starting
        // state but no results, and a shot that is cancelled later has been saved too.
        if (simConfig->saveReplayInfo) saveReplayData(*simConfig, results->ballsStateBeforeShot);
        const Instant start = TimeUtil::now();
        auto reports = co_await simulate(simConfig->fImpulse, simConfig->simBalls(), simConfig->miscForces,
                                         simConfig->simProgressUpdates(), simConfig->token());
        // This object may have been destroyed during the wait, so its life is checked before any
        // member is used again. A missing report means that the simulation did not finish.
        if (!reports || !isAlive()) throw NonFatalException("the shot was cancelled");
        results->simTimeSpan = TimeUtil::now() - start;
        // Has to read the reports before the next line moves them away.
        results->ballsStateAfterShot = getFinalMechanicalState(*reports);
        results->shotResults = std::move(*reports);
        results->simConfig = simConfig;
        results->gameState = simConfig->gameStateBeforeShot;
        results->preShotAimState = simConfig->shotAimState;
        results->fImpulse = simConfig->fImpulse;
        results->bodyToListener = simConfig->physicsBodyListeners();
        results->players = simConfig->allPlayers;
        results->shotPlayer = simConfig->shotPlayer;
        // Comes last, when the results are filled in, as it is handed the whole record.
        PoolUtils::notifyServerIfBallMovedOutOfTable(*results, tableSize(), ballInsideTableValidationBounds());
        co_return results;
    } catch (...) {
        simConfig->cancelSim();  // or the playback would wait for ever
        // The caller still gets the error, whatever its kind; only the playback is told here.
        throw;
    }
}

// Replays show the shots of whoever plays at this device.
void PhysicsManager::saveReplayData(const SimConfig& simConfig, const std::vector<BallMechanicalData>& states) const {
    const Player player = RuzuDuzuPlayer::mainPlayer();
    RuzuDuzuGameManager* const match = RuzuDuzuGameManager::instance();
    if (!match || !player || !player->myTurn) return;
    ShotData shot{simConfig.fImpulse, {}};
    // Joins state and ball by index, which holds because the states were made from the same
    // poolBalls list.
    for (std::size_t i = 0; i < states.size(); ++i) shot.ballsMechanicalData[simConfig.poolBalls[i].get()] = states[i];
    match->replayManager.saveReplay(std::move(shot));
}

bool PhysicsManager::playShotSimulation(const std::shared_ptr<SimConfig>& simConfig) {
    // Nothing is played for a missing shot, one whose playback was already told to stop, or one
    // that was simulated for its results alone.
    if (!simConfig || simConfig->stopPlayingSim() || simConfig->simulateAndForget) return false;
    startPlayback(simConfig);
    return true;
}

bool PhysicsManager::shotInProgress(const RuzuDuzuPlayer* player) const {
    return std::ranges::any_of(liveShots(), [&](const std::shared_ptr<SimConfig>& shot) {
        const RuzuDuzuPlayer* const other = shot->shotPlayer.get();
        // Two players are compared by playerId, so different objects for the same player match. If
        // either is null, only null matches null: asking with null finds a shot that has no
        // player.
        return player && other ? player->playerId == other->playerId : player == other;
    });
}
// Goes by the identity of the ball object and looks through the balls of each live shot, including
// those that the shot does not move.
bool PhysicsManager::shotInProgress(const PoolBall& ball) const {
    return std::ranges::any_of(liveShots(), [&](const std::shared_ptr<SimConfig>& shot) {
        return std::ranges::any_of(shot->poolBalls, [&](const Ref<PoolBall>& one) { return one == &ball; });
    });
}

std::vector<BallMechanicalData> PhysicsManager::getCurrentMechanicalStateOfBalls() const {
    std::vector<BallMechanicalData> states;
    for (const Ref<BallListener>& ball : ballsListener) states.push_back(getMechanicalData(ball->body()));
    return states;
}

void PhysicsManager::onShotStarted(SimConfig& simConfig) { OnStartShot.raise(simConfig.actualShotPlayer); }
void PhysicsManager::onShotEnded(SimConfig& simConfig) { OnEndShot.raise(simConfig.actualShotPlayer); }
// Passes on the delay along with the force, so that handlers know how long they have before it
// acts.
void PhysicsManager::beforeExternalForce(IMiscForce& force, SimConfig& simConfig) {
    beforeApplyingExternalForce.raise(force, simConfig.actualShotPlayer, EXTERNAL_FORCE_DELAY, simConfig);
}

float PhysicsManager::ballMass() { return static_cast<float>(PoolPhysicsConstants::poolBallMass); }
float PhysicsManager::cueBallMass() { return static_cast<float>(PoolPhysicsConstants::cuePoolBallMass); }

// Sizes 8 and 9 have their own space, and whatever else is set falls back to that of the 7 foot
// table. The chosen link must be set, as it is dereferenced at once.
Transform& PhysicsManager::breakSpace() const {
    return *(tableSize() == 8 ? table8FtBreakSpace : tableSize() == 9 ? table9FtBreakSpace : table7FtBreakSpace);
}
// Bounds take half sizes, hence the 0.5: a local scale of 2 gives an extent of 1 to each side.
// Neither a turn of the space nor the scale of its parents is taken into account.
Bounds PhysicsManager::breakBounds() const { return {breakSpace().position(), breakSpace().localScale() * 0.5f}; }
Transform& PhysicsManager::clothSpace() const { return templateParser->clothSpaceGO->transform(); }
BoxCollider& PhysicsManager::tableCollider() const { return *templateParser->clothCollider; }
Bounds PhysicsManager::clothBounds() const { return toScene(poolTablePhysicsBody().clothBounds); }
// Takes only the extents from the physics body and puts the box at TableCenter, unlike
// clothBounds, which keeps the centre of the body's own box.
Bounds PhysicsManager::tableOuterBounds() const {
    return {TableCenter, poolTablePhysicsBody().outerTableBounds.extents.to<Vec3>()};
}
// The same box that startShotSimulation hands over for the check on balls that left the table.
Bounds PhysicsManager::ballInsideTableValidationBounds() const {
    return toScene(poolTablePhysicsBody().ballInsideTableValidationBounds);
}
