// Gives the balls of one collision their new motion, and moves them from the place of contact to where they are at the
// end of the step.
#pragma once
#include "game/table/physics/simulation/Collisions.h"

void resolveBallBallCollision(const BallBallCollisionResult& collision);
void resolveCushionCollision(const BallTableCollisionResult& collision);
void resolveLanding(const BallTableCollisionResult& collision);
void resolveCueTipContact(PoolBallPhysicsBody& ball, const FVector3& hitPoint);
