// Traps on the cloth: where the cue ball springs one, a new target ball comes.
#pragma once
#include <vector>

#include "engine/math/Vec.h"
#include "game/table/physics/simulation/BallMechanicalData.h"
#include "game/table/physics/simulation/MiscForces.h"

class ITrapPlayer;
class PoolEngineManager;
struct NoStopForce;

void removeTrapAt(std::vector<NoStopForce>& traps, Vec3 position);

// In a simulated shot: takes the sprung traps from the player and adds to `newBalls` those that they bring, the very
// ones that the live table will bring.
void springTraps(const MiscForces& sprung, ITrapPlayer& player, int shotNumber, const PoolEngineManager& engine,
                 std::vector<BallMechanicalData>& newBalls);
