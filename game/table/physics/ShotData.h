// What a replay needs to show a shot again.
#pragma once
#include <unordered_map>

#include "game/table/physics/simulation/BallMechanicalData.h"
#include "game/table/physics/simulation/FImpulse.h"

class PoolBall;

struct ShotData {
    FImpulse shotImpulse;
    std::unordered_map<const PoolBall*, BallMechanicalData> ballsMechanicalData;
};
