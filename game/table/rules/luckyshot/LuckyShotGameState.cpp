/*
 * Turns the resting place of the target ball into a ring index, and copies the state so that a
 * shot can be tried without changing the original.
 */
#include "game/table/rules/luckyshot/LuckyShotGameState.h"

#include "game/core/maths/MathUtil.h"
#include "game/table/effects/TargetRingController.h"
#include "game/table/physics/simulation/BallMechanicalData.h"

std::shared_ptr<GameState> LuckyShotGameState::clone() const {
    auto copy = std::make_shared<LuckyShotGameState>();
    // The player is cloned because he can change; the layout is const and can be shared.
    copy->player = player ? player->clone() : nullptr;
    copy->layout = layout;
    copy->maxTargetRings = maxTargetRings;
    return copy;
}

LuckyShotSimResults LuckyShotGameState::onEndShot(const BallMechanicalData& targetBall,
                                                  const TargetRingController* ring) {
    // Set before the early return, so a miss ends the game too.
    gameIsComplete = true;
    // A pocketed ball may lie below a ring.
    if (!ring || targetBall.isInPocket()) return {};
    return {ring->getRingIndex(flatten(targetBall.position.to<Vec3>()))};
}
