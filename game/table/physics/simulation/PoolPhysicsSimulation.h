// A table with its balls that moves on step by step. Subclasses decide when to stop, and hear what happens.
#pragma once
#include <stop_token>

#include "game/table/physics/simulation/Collisions.h"
#include "game/table/physics/simulation/FImpulse.h"
#include "game/table/physics/simulation/PoolTablePhysicsBody.h"

class PoolPhysicsSimulation {
public:
    // The simulation changes the given balls; their order decides between collisions at the same time.
    PoolPhysicsSimulation(BallBodies balls, std::shared_ptr<const PoolTablePhysicsBody> table, std::stop_token token);
    virtual ~PoolPhysicsSimulation() = default;
    PoolPhysicsSimulation(const PoolPhysicsSimulation&) = delete;
    PoolPhysicsSimulation& operator=(const PoolPhysicsSimulation&) = delete;

    void hitWithCueStick(PoolBallPhysicsBody& ball, const FImpulse& strike);
    void simulateOneStep();

protected:
    bool isCancelled() const { return token.stop_requested(); }
    void forceStopAllBalls();
    void markBallsOutOfTable();

    // After every step, with its collisions in the order of time.
    virtual void onStepDone(const std::vector<BallBallCollisionResult>& ballBall,
                            const std::vector<BallTableCollisionResult>& cushions) = 0;
    // Both before the ball is stopped.
    virtual void onBallPocketed(const BallBody&, int /*pocketId*/) {}
    virtual void onBallLeftTable(const BallBody&) {}

    const BallBodies balls;
    const std::shared_ptr<const PoolTablePhysicsBody> table;

private:
    void applyForces();
    void resolveCollisions();
    Fix64 resolveFirstCollision(Fix64 duration);
    void checkPockets();

    const std::stop_token token;
    std::vector<BallBallCollisionResult> ballBallCollisions;
    std::vector<BallTableCollisionResult> cushionCollisions;
};
