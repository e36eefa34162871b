/*
 * Condenses a simulated preview into the few facts that others ask about: which balls are met,
 * where they go, and the kick and bank lines. The constructor copies these out of the simulation
 * data, and the methods derive directions and balls from the copy.
 */
#include "game/table/shot/PreviewLineInfo.h"

#include "game/core/maths/MathUtil.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PartialPoolPhysicsSimulationData.h"
#include "game/table/physics/PoolBall.h"

Vec3 LineSegment::direction() const { return normalize(endingPoint - startingPoint); }
Vec3 LineSegment::directionXZ() const { return normalize(flatten(endingPoint - startingPoint)); }
float LineSegment::length() const { return distance(startingPoint, endingPoint); }
Vec3 KickLineData::collisionNormalXZ() const { return normalize(flatten(collisionNormal)); }

PreviewLineInfo::PreviewLineInfo(Vec3 shotImpulse, const PartialPoolPhysicsSimulationData& simData)
    : targetBallListener(simData.targetPoolBallListener()),
      comboBallListener(simData.comboPoolBallListener()),
      targetBallDirection(simData.targetBallDirection),
      comboBallDirection(simData.comboBallDirection),
      cueBallHitDirection(normalize(flatten(shotImpulse))),
      hasComboLine(!simData.comboBallPositions.empty()) {
    // Only the first and last points are kept, so a path with more points becomes one straight
    // line. The path must not be empty, which is why isKickLine() and isBankLine() are asked
    // first.
    const auto segment = [](const std::vector<Vec3>& path) { return LineSegment{path.front(), path.back()}; };
    if (simData.isKickLine()) kickLineData = {segment(simData.kickLinePositions), simData.kickLineTableCollisionNormal};
    if (simData.isBankLine()) bankLineData = {segment(simData.targetBallReflectionPositions)};
}

PoolBall* PreviewLineInfo::targetBall() const {
    return targetBallListener ? targetBallListener->poolBall.get() : nullptr;
}
PoolBall* PreviewLineInfo::comboBall() const { return comboBallListener ? comboBallListener->poolBall.get() : nullptr; }

Vec3 PreviewLineInfo::getCueballDisplacementDirectionBeforeHittingTargetBall(Vec3 cueballPosition) const {
    const PoolBall* const target = targetBall();
    if (!target) return cueBallHitDirection;
    // The centre of the cue ball at contact lies two radii behind the target, against the way the
    // target will go. For a target at x = 1 with radius 0.03 that moves along +x, this is x =
    // 0.94. It takes both balls to be of the same size.
    const Vec3 atContact = target->position() - targetBallDirection * (target->radius * 2);
    return normalize(atContact - cueballPosition);
}
