/*
 * Prepares the preview paths for another run, reusing the ball copies and point lists of the one
 * before.
 */
#include "game/table/physics/simulation/PreviewPaths.h"

void PreviewPaths::reset(const BallBodies& sceneBalls) {
    simBalls.resize(sceneBalls.size());
    for (std::size_t i = 0; i < sceneBalls.size(); i++) {
        // A copy is kept only if the same ball still has this place; a new or different ball gets
        // a fresh copy.
        if (simBalls[i] && simBalls[i]->id == sceneBalls[i]->id)
            simBalls[i]->copyState(*sceneBalls[i]);
        else
            simBalls[i] = std::make_shared<PoolBallPhysicsBody>(*sceneBalls[i]);
    }
    for (Points* points : {&cueballPositions, &kickLinePositions, &cueballReflectionPositions, &targetBallPositions,
                           &targetBallReflectionPositions, &comboBallPositions})
        points->clear();
    targetBall = comboBall = nullptr;
    targetBallCollisionType = CollisionType::None;
    cueballHitTargetBallOrRail = movedOutOfRoom = false;
    kickLineTableCollisionNormal = FVector3::zero;
}
