/*
 * Takes away traps by their place on the cloth and turns each one sprung in a simulated shot into
 * a new target ball.
 */
#include "game/table/rules/scoring/Traps.h"

#include "game/table/driver/PoolEngineManager.h"
#include "game/table/layouts/PoolUtils.h"
#include "game/table/physics/Geometry.h"
#include "game/table/physics/NoStopForce.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/ITrapPlayer.h"

void removeTrapAt(std::vector<NoStopForce>& traps, Vec3 position) {
    // Traps are told apart by position alone: all that lie at this point go, and if none does the
    // list stays as it was.
    std::erase_if(traps, [&](const NoStopForce& trap) { return equal(trap.pointOfOrigin, position); });
}

void springTraps(const MiscForces& sprung, ITrapPlayer& player, int shotNumber, const PoolEngineManager& engine,
                 std::vector<BallMechanicalData>& newBalls) {
    for (const auto& trap : sprung) {
        // Built anew for each trap, because `newBalls` grows in this loop: the second trap's ball
        // is chosen with the first one's id already listed.
        std::vector<int> present;
        for (const Ref<PoolBall>& ball : player.allBalls()) present.push_back(ball->id);
        for (const BallMechanicalData& ball : newBalls) present.push_back(ball.id);
        const GameLayout::MPoolBall ball = PoolUtils::getNewTargetBallToAdd(
            engine.allBallIds(), present, shotNumber,
            Geometry::positionOnTable(trap->pointOfOrigin(), PoolEngineManager::Default_Ball_Radius));
        // Fields not named here keep their defaults.
        newBalls.push_back(
            {.id = ball.id, .position = FVector3::from(ball.position), .rotation = FQuat::from(ball.rotation)});
        player.removeTrapAt(trap->pointOfOrigin().to<Vec3>());
    }
}
