/*
 * Prepares shots on the calling side, runs them on workers and turns the reports into ball states.
 * A shot to be played streams its reports into a sink, a trial goes through `simulateTrial` with
 * copies of the balls, and a preview fills paths that are handed over and taken back. They share
 * `tableBody`, so `setUpTable` must run before any of them. Cancellation comes back as an empty
 * result or a flag, not as an exception.
 */
#include "game/table/physics/PhysicsSimulationManager.h"

#include "engine/base/Cancellation.h"
#include "engine/base/StopToken.h"
#include "engine/types/Json.h"
#include "game/core/time/TimeUtil.h"
#include "game/table/layouts/PoolUtils.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/NoStopForce.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/physics/TemplateParser.h"
#include "game/table/physics/TrialQueue.h"
#include "game/table/physics/simulation/PartialPoolPhysicsSimulator.h"
#include "game/table/physics/simulation/PoolTableTemplates.h"
#include "game/table/rules/RuzuDuzuGameManager.h"

void PhysicsSimulationManager::setUpTable(int tableSize) {
    feet = tableSize;
    const auto table = fromJson<SerializablePoolTableBody>(poolTableTemplates->getTemplate(tableSize));
    // Replaces the body instead of changing it: a preview that is still running keeps the one it
    // captured.
    tableBody = templateParser->initializeTable(table, pocketListeners);
}

// The playback speed is read at the time of this call, so a later change doesn't reach a
// simulation that was already prepared.
PoolPhysicsSimulatorParameters PhysicsSimulationManager::parametersOf(const FImpulse& fImpulse, BallBodies balls,
                                                                      MiscForces forces,
                                                                      const CancellationToken& token) const {
    return {.fImpulse = fImpulse,
            .simBalls = std::move(balls),
            .poolTablePhysicsBody = tableBody,
            .token = token.stopToken(),
            .miscForces = std::move(forces),
            .playbackSpeed = Fix64(SimConfig::currentPlaybackSpeed())};
}

Task<std::optional<SimProgressList>> PhysicsSimulationManager::simulate(FImpulse fImpulse, BallBodies balls,
                                                                        MiscForces forces,
                                                                        std::shared_ptr<SimProgressSink> updates,
                                                                        CancellationToken token) {
    PoolPhysicsSimulatorParameters parameters = parametersOf(fImpulse, std::move(balls), std::move(forces), token);
    // The parameters hold a bare pointer to the sink. The worker's lambda therefore captures
    // `updates` too, which keeps the sink alive until the worker is done, even if this task has
    // ended earlier through cancellation.
    parameters.simProgress = updates.get();
    auto outcome = co_await orCancelled(runOnPool(
        [parameters = std::move(parameters), updates] { return PoolPhysicsSimulator(parameters).simulateShot(); },
        token));
    if (outcome.isCancelled()) co_return std::nullopt;
    co_return std::move(*outcome.value);
}

Task<PhysicsSimulationManager::Trial> PhysicsSimulationManager::simulate(std::vector<Ref<PoolBall>> poolBalls,
                                                                         FImpulse fImpulse, Vec3 cueballPosition,
                                                                         std::shared_ptr<RuzuDuzuPlayer> shotPlayer,
                                                                         bool ignoreMines, CancellationToken token) {
    auto results = std::make_shared<ShotSimResults>();
    // Taken before the copies below, so the state before the shot shows the cue ball where it lies
    // on the table, not at `cueballPosition`.
    results->ballsStateBeforeShot = syncAndGetBallsMechanicalState(poolBalls);
    results->fImpulse = fImpulse;
    MiscForces forces;
    // Without a match the trial still runs, but with no game state, no players and no forces.
    if (const RuzuDuzuGameManager* const match = RuzuDuzuGameManager::instance()) {
        results->gameState = match->getClonedCurrentGameState();
        results->players = match->getAllClonedPlayers();
        // The player is looked up among the cloned players, so he belongs to the same snapshot as
        // the game state. A player given by the caller is used as he is.
        if (!shotPlayer) shotPlayer = match->getCurrentPlayer(results->players);
        if (shotPlayer && !ignoreMines) forces = SimConfig::convertToSimMiscForce(match->getMiscForces(*shotPlayer));
    }
    results->shotPlayer = std::move(shotPlayer);
    BallBodies balls;
    for (const Ref<PoolBall>& ball : poolBalls) {
        // The simulator gets a copy of each body, so that a trial leaves the bodies on the table
        // where they are.
        balls.push_back(std::make_shared<PoolBallPhysicsBody>(ball->listener->body()));
        if (ball->isCueBall()) balls.back()->position = FVector3::from(cueballPosition);
        // The reports speak of the copies; their addresses lead back to the listeners of the real
        // balls.
        results->bodyToListener[balls.back().get()] = ball->listener;
    }
    const Instant start = TimeUtil::now();
    auto reports = co_await simulateTrial(parametersOf(fImpulse, std::move(balls), std::move(forces), token));
    // Measured around the whole wait, so time spent before the trial gets its turn counts too.
    results->simTimeSpan = TimeUtil::now() - start;
    // A cancelled trial still hands out its results, but just with the state before the shot and
    // the time it took; `shotResults` and the final state stay unset.
    if (!reports) co_return Trial{results, true};
    results->shotResults = std::move(*reports);
    results->ballsStateAfterShot = getFinalMechanicalState(results->shotResults);
    co_return Trial{results, false};
}

// The paths travel: `reset` gives them out, the worker fills them, and `take` puts them back into
// the caller's result. This happens only after a completed run, so a cancelled or failed one ends
// in null and never reaches `take`.
Task<std::shared_ptr<PartialPoolPhysicsSimulationData>> PhysicsSimulationManager::getPreviewSimResult(
    PartialPoolPhysicsSimulationParameters parameters) {
    const auto result = parameters.result;
    for (const Ref<PoolBall>& ball : parameters.poolBalls) ball->syncSceneTransform();
    // The worker has the paths for itself, even when the next preview begins before it has ended.
    PreviewPaths paths = result->reset(parameters.poolBalls);
    const auto finished = co_await orCancelled(runOnPool(
        [=, table = tableBody, paths = std::move(paths)]() mutable -> std::optional<PreviewPaths> {
            PartialPoolPhysicsSimulator simulator(paths, parameters.previewLineConfig, table,
                                                  parameters.token.stopToken());
            // An empty optional marks a simulation that gave up by itself, as distinct from one
            // cancelled from outside. The caller gets null for both.
            if (!simulator.simulateShot(parameters.fImpulse)) return {};
            return std::move(paths);
        },
        parameters.token));
    if (finished.isCancelled() || !*finished.value) co_return nullptr;
    result->take(std::move(**finished.value), parameters.poolBalls);
    // The component may have been destroyed during the wait, so this is asked before `feet` is
    // read.
    if (isAlive() && result->movedOutOfRoom)
        PoolUtils::notifyServerAboutBadPreviewLineSimulation(parameters.poolBalls, feet, parameters.fImpulse);
    co_return result;
}

// The pocket id is -1 for a ball on the table, whatever the body still holds. `outOfTable` is
// purely a test of the position against the validation box and doesn't ask whether the ball is in
// a pocket.
BallMechanicalData PhysicsSimulationManager::getMechanicalData(const PoolBallPhysicsBody& body) const {
    return {.id = body.id,
            .pocketId = body.isInPocket ? body.pocketId : -1,
            .position = body.position,
            .rotation = body.rotation,
            .outOfTable = !tableBody->ballInsideTableValidationBounds.contains(body.position)};
}

std::vector<BallMechanicalData> PhysicsSimulationManager::syncAndGetBallsMechanicalState(
    const std::vector<Ref<PoolBall>>& balls) const {
    std::vector<BallMechanicalData> states;
    for (const Ref<PoolBall>& ball : balls) {
        ball->syncSceneTransform();
        states.push_back(getMechanicalData(ball->listener->body()));
    }
    return states;
}

// Needs the reports of a finished shot: the last one must be a `SimComplete`, otherwise the cast
// throws.
std::vector<BallMechanicalData> PhysicsSimulationManager::getFinalMechanicalState(
    const SimProgressList& reports) const {
    std::vector<BallMechanicalData> states;
    for (const auto& ball : dynamic_cast<const SimComplete&>(*reports.back()).balls)
        states.push_back(getMechanicalData(*ball.progressReportingSimBall));
    return states;
}
