/*
 * Copies a collision record together with its balls, so later changes to the simulation's balls
 * don't reach it; contains() on a copy no longer recognises the originals.
 */
#include "game/table/physics/simulation/Collisions.h"

BallBallCollisionResult BallBallCollisionResult::clone() const {
    BallBallCollisionResult copy = *this;
    copy.ball1 = std::make_shared<PoolBallPhysicsBody>(*ball1);
    copy.ball2 = std::make_shared<PoolBallPhysicsBody>(*ball2);
    return copy;
}

BallTableCollisionResult BallTableCollisionResult::clone() const {
    BallTableCollisionResult copy = *this;
    copy.ball = std::make_shared<PoolBallPhysicsBody>(*ball);
    return copy;
}
