/*
 * Plays one shot to its end and records it as a list of timed reports. The first ball is struck,
 * then steps run in batches, each batch closed by a periodic report, until all balls sleep and no
 * extra force wants to act. Collisions, pocketed balls and balls that leave the table are reported
 * from the hooks that the base class calls during a step. The clock moves on only after a batch or
 * when extra forces act, so events within a batch share its starting time. Cancelling ends the
 * loops, silences the reports and discards the result.
 */
#include "game/table/physics/simulation/PoolPhysicsSimulator.h"

#include <stdexcept>

namespace {
constexpr int maxSteps = 600 * 120;  // two minutes; the longest real shots take three quarters of one
// Each batch counts as this much playback time. At speed 1 it holds 10 steps of 1/600 s, which is
// exactly 1/60 s; at 1.6 it packs 16 steps into the same time.
constexpr Fix64 reportInterval = Fix64::one / Fix64(60);
constexpr Fix64 miscForceDelay = Fix64::one;
}  // namespace

PoolPhysicsSimulator::PoolPhysicsSimulator(const PoolPhysicsSimulatorParameters& parameters)
    : PoolPhysicsSimulation(parameters.simBalls, parameters.poolTablePhysicsBody, parameters.token),
      strike(parameters.fImpulse),
      sink(parameters.simProgress),
      miscForces(parameters.miscForces),
      stepsPerReport((Fix64(10) * parameters.playbackSpeed).wholePart()),
      latestStates(balls.begin(), balls.end()) {
    if (balls.empty()) throw std::invalid_argument("a shot needs a ball");
    // The fraction is cut off, so a speed of 0.05 gives 0 steps. The loop in simulateShot would
    // then never move a ball and never end.
    if (stepsPerReport < 1) throw std::invalid_argument("the playback speed is below 0.1");
}

std::optional<SimProgressList> PoolPhysicsSimulator::simulateShot() {
    hitWithCueStick(*balls.front(), strike);
    do {
        for (std::int64_t i = 0; i < stepsPerReport; i++) {
            simulateOneStep();
            if (++stepCount == maxSteps) forceStopAllBalls();  // jammed ones may push each other for ever
            // isComplete may itself apply forces; it then returns false and the batch goes on.
            if (isComplete()) break;
        }
        // A batch that was cut short still counts as a full interval.
        time += reportInterval;
        SimPeriodicUpdate update;
        update.balls = currentStateOfBalls();
        report(std::move(update));
    } while (!isComplete());
    if (isCancelled()) return {};
    markBallsOutOfTable();
    SimComplete complete;
    complete.balls = currentStateOfBalls();
    report(std::move(complete));
    // Hands the list over instead of copying it, one reason why a second call can't work.
    return std::move(reports);
}

std::vector<BallMechanicalData> PoolPhysicsSimulator::ballsMechanicalData() const {
    std::vector<BallMechanicalData> states;
    for (const BallBody& ball : balls)
        states.push_back({.id = ball->id,
                          .pocketId = ball->isInPocket ? ball->pocketId : -1,
                          .position = ball->position,
                          .rotation = ball->rotation,
                          .outOfTable = !table->ballInsideTableValidationBounds.contains(ball->position)});
    return states;
}

// Balls that a force has set moving again keep the shot going.
bool PoolPhysicsSimulator::isComplete() {
    // Asked first, so that a cancelled run applies no further forces.
    if (isCancelled()) return true;
    for (const BallBody& ball : balls)
        if (!ball->isSleeping) return false;
    // The step limit comes before the forces, because they could otherwise set the balls moving
    // again after the forced stop.
    return stepCount >= maxSteps || !applyMiscForces();
}

bool PoolPhysicsSimulator::applyMiscForces() {
    SimExternalForceApplied applied;
    // All forces are asked before the first one acts, so each decides on the same resting balls.
    for (const auto& force : miscForces)
        if (force->canApplyForce(balls)) applied.externalForces.push_back(force);
    if (applied.externalForces.empty()) return false;
    // Only the clock jumps by a second; no steps are simulated for it. The report below carries
    // the later time.
    time += miscForceDelay;
    for (const auto& force : applied.externalForces) force->applyForce(balls);
    report(std::move(applied));
    return true;
}

const std::vector<SimPoolPhysicsBodyWrapper>& PoolPhysicsSimulator::currentStateOfBalls() {
    // Only balls whose motion has changed get a new snapshot; resting ones keep the one they had.
    for (SimPoolPhysicsBodyWrapper& latest : latestStates)
        if (latest.progressReportingSimBall->motion() != latest.simBall->motion())
            latest = SimPoolPhysicsBodyWrapper(latest.simBall);
    return latestStates;
}

template<class Report>
void PoolPhysicsSimulator::report(Report made) {
    if (isCancelled()) return;
    // The id is the position in the list, so ids run from 0 without gaps.
    made.id = static_cast<int>(reports.size());
    made.timeElapsed = time;
    reports.push_back(std::make_shared<Report>(std::move(made)));
    // The sink gets the same object that the list holds, not a copy.
    if (sink) sink->report(reports.back());
}

void PoolPhysicsSimulator::onStepDone(const std::vector<BallBallCollisionResult>& ballBall,
                                      const std::vector<BallTableCollisionResult>& cushions) {
    // Most of the value of this hook lies in steps with contacts; quiet steps leave no report.
    if (ballBall.empty() && cushions.empty()) return;
    SimCollision collision;
    collision.ballBallCollisionResults = {ballBall.begin(), ballBall.end()};
    collision.ballTableCollisionResults = {cushions.begin(), cushions.end()};
    report(std::move(collision));
}

// checkPockets has already marked the ball as pocketed, but it hasn't been stopped yet.
void PoolPhysicsSimulator::onBallPocketed(const BallBody& ball, int pocketId) {
    report(SimBallPocketed(pocketId, ball));
}

void PoolPhysicsSimulator::onBallLeftTable(const BallBody& ball) { report(SimBallJumpedOutOfTable(ball)); }
