// What the simulation knows of one collision. Times count back from the end of the step: -0.001 is a millisecond
// before it.
#pragma once
#include "game/table/physics/simulation/PoolBallPhysicsBody.h"

struct BallBallCollisionResult {
    BallBody ball1, ball2;  // in the order of the simulation's balls
    FVector3 contactPoint;
    FVector3 normal;  // from the contact point to ball1
    Fix64 collisionTimeOffset;

    bool contains(const BallBody& ball) const { return ball == ball1 || ball == ball2; }
    bool containsCueball() const { return ball1->isCueBall() || ball2->isCueBall(); }
    // The same record with copies of both balls.
    BallBallCollisionResult clone() const;
};

enum class BallTableCollisionType {
    BallTableBoundary,  // a cushion
    BallTableEdge,      // the top of a rail
    BallCloth,          // the cloth or the rim of a pocket
};

struct BallTableCollisionResult {
    BallBody ball;
    BallTableCollisionType type;
    FVector3 contactPoint;
    FVector3 normal;  // towards the ball
    FVector3 collisionBallPosition;
    Fix64 collisionTimeOffset;
    int railId = 0;  // only cushions have one

    BallTableCollisionResult clone() const;
};
