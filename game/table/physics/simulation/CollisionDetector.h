// Finds the earliest collision of each kind within the last `stepSize` seconds. The balls have already moved over the
// step; each test looks back along their paths.
#pragma once
#include <optional>

#include "game/table/physics/simulation/Collisions.h"
#include "game/table/physics/simulation/PoolTablePhysicsBody.h"

std::optional<BallBallCollisionResult> firstBallBallCollision(const BallBodies& balls, Fix64 stepSize);
std::optional<BallTableCollisionResult> firstCushionCollision(const BallBodies& balls,
                                                              const PoolTablePhysicsBody& table, Fix64 stepSize);
// The first touch of a flying ball with the cloth, the top of a rail or the rim of a pocket.
std::optional<BallTableCollisionResult> firstLanding(const BallBodies& balls, const PoolTablePhysicsBody& table,
                                                     Fix64 stepSize);
