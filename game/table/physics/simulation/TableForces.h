// The forces of the table on moving balls: gravity where nothing carries them, and the friction of the cloth.
#pragma once
#include "game/table/physics/simulation/PoolTablePhysicsBody.h"

void applyGravity(PoolBallPhysicsBody& ball, const PoolTablePhysicsBody& table);
// For a ball on the cloth.
void applyTableFriction(PoolBallPhysicsBody& ball);
