// The balls of a layout by the parts that they play.
#pragma once
#include <vector>

#include "engine/base/Ref.h"
#include "game/table/layouts/ChallengeBall.h"
#include "game/table/physics/simulation/BallMechanicalData.h"

class PoolBall;

// By their `targetOrder`; equal ones as they lie in the list.
std::vector<Ref<PoolBall>> ballsInOrder(const std::vector<Ref<PoolBall>>& balls, ChallengeBall::BallType type);
// The first one on the table.
PoolBall* firstOnTable(const std::vector<Ref<PoolBall>>& balls);
bool areRacked(const std::vector<Ref<PoolBall>>& balls);

// Puts the balls as they were saved. States and balls that have no counterpart are left out, with a line in the log.
void restoreBalls(const std::vector<Ref<PoolBall>>& balls, const std::vector<BallMechanicalData>& saved);
