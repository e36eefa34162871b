/*
 * Advances all balls by one fixed time step. Forces change the velocities first, then every ball
 * moves over the whole step, and only then are the collisions on that movement looked for and
 * worked off in order of time. Pockets are checked after that, on the final positions. The two
 * collision lists are members that each step empties and refills, and a subclass gets them by
 * reference through onStepDone at the end.
 */
#include "game/table/physics/simulation/PoolPhysicsSimulation.h"

#include "game/table/physics/simulation/CollisionDetector.h"
#include "game/table/physics/simulation/CollisionResolver.h"
#include "game/table/physics/simulation/TableForces.h"

namespace {
// Bounds the work of one step when balls lie packed together; collisions beyond the fiftieth are
// not looked for in that step.
constexpr int maxCollisionsInStep = 50;
}

PoolPhysicsSimulation::PoolPhysicsSimulation(BallBodies balls, std::shared_ptr<const PoolTablePhysicsBody> table,
                                             std::stop_token token)
    : balls(std::move(balls)), table(std::move(table)), token(std::move(token)) {
    ballBallCollisions.reserve(maxCollisionsInStep);
    cushionCollisions.reserve(maxCollisionsInStep);
}

void PoolPhysicsSimulation::hitWithCueStick(PoolBallPhysicsBody& ball, const FImpulse& strike) {
    ball.addImpulse(strike.impulse);
    // shotSpinPower scales only the angular part, so the push given in the line above doesn't
    // depend on it.
    ball.addAngularImpulseAtPoint(strike.impulse * strike.shotSpinPower, strike.point);
    resolveCueTipContact(ball, strike.point);
}

void PoolPhysicsSimulation::simulateOneStep() {
    applyForces();
    for (const BallBody& ball : balls) ball->integrate();
    resolveCollisions();
    checkPockets();
    for (const BallBody& ball : balls) ball->onCompletingStep();
    // The next step clears both lists, so a subclass that wants to keep the results has to copy
    // them.
    onStepDone(ballBallCollisions, cushionCollisions);
}

void PoolPhysicsSimulation::applyForces() {
    for (const BallBody& ball : balls)
        if (!ball->isSleeping) applyGravity(*ball, *table);
    // A flying ball gets gravity but no friction, since it doesn't touch the cloth.
    for (const BallBody& ball : balls)
        if (!ball->isSleeping && !ball->isFlying) applyTableFriction(*ball);
}

// The balls have moved over the whole step. Each collision sends its balls to the end of the step again, so the next
// one is looked for in the time that was left after it.
void PoolPhysicsSimulation::resolveCollisions() {
    ballBallCollisions.clear();
    cushionCollisions.clear();
    Fix64 remaining = PoolPhysicsConstants::simulationStep;
    for (int i = 0; i < maxCollisionsInStep && remaining > Fix64::zero; i++)
        remaining = resolveFirstCollision(remaining);
}

Fix64 PoolPhysicsSimulation::resolveFirstCollision(Fix64 duration) {
    auto ballBall = firstBallBallCollision(balls, duration);
    auto cushion = firstCushionCollision(balls, *table, duration);
    const auto landing = firstLanding(balls, *table, duration);
    // At the same time a landing comes first, then a cushion.
    if (ballBall && cushion) {
        // Offsets count back from the end of the step: -0.0010 is earlier than -0.0004, and its
        // absolute value, 0.0010 s, is the time still left after that collision.
        if (ballBall->collisionTimeOffset < cushion->collisionTimeOffset)
            cushion.reset();
        else
            ballBall.reset();
    }
    // With neither collision the limit is the largest value, so any landing wins.
    const Fix64 earliest = ballBall  ? ballBall->collisionTimeOffset
                           : cushion ? cushion->collisionTimeOffset
                                     : Fix64::maxValue;
    if (landing && landing->collisionTimeOffset <= earliest) {
        // A landing uses up one of the passes but enters neither list, so onStepDone doesn't hear
        // of it.
        resolveLanding(*landing);
        return abs(landing->collisionTimeOffset);
    }
    if (ballBall) {
        resolveBallBallCollision(*ballBall);
        ballBallCollisions.push_back(std::move(*ballBall));
        // The result has been moved into the list by now, which is why the time comes from the
        // copy in earliest.
        return abs(earliest);
    }
    if (cushion) {
        resolveCushionCollision(*cushion);
        cushionCollisions.push_back(std::move(*cushion));
        return abs(earliest);
    }
    // Nothing was found, and the zero ends the loop in resolveCollisions.
    return {};
}

// Balls on the cloth are never pocketed: over a hole they begin to fall first.
void PoolPhysicsSimulation::checkPockets() {
    for (const BallBody& ball : balls) {
        if (!ball->isFlying) continue;
        if (const auto pocket = table->pocketUnder(*ball)) {
            // With a radius of 0.035 the centre must sink below 0.0525. A ball over a hole that
            // fails this test is skipped entirely, so it is not reported as having left the table
            // either.
            if (pocket->touchesRim || ball->position.y >= ball->radius * Fix64(1.5F)) continue;
            // Both fields are set before the callback, so that a subclass already sees them in the
            // ball.
            ball->isInPocket = true;
            ball->pocketId = pocket->pocketId;
            onBallPocketed(ball, pocket->pocketId);
            ball->forceStop();
        } else if (ball->position.y < Fix64::zero) {
            onBallLeftTable(ball);
            ball->forceStop();
        }
    }
}

void PoolPhysicsSimulation::forceStopAllBalls() {
    for (const BallBody& ball : balls)
        if (!ball->isSleeping) ball->forceStop();
}

void PoolPhysicsSimulation::markBallsOutOfTable() {
    // A pocketed ball may lie outside the bounds, so it is excepted here.
    for (const BallBody& ball : balls)
        ball->outOfTable = !ball->isInPocket && !table->ballInsideTableValidationBounds.contains(ball->position);
}
