// What the preview that is shown says about the shot: for the aim, the cameras and the computer players.
#pragma once
#include <optional>

#include "engine/base/Ref.h"
#include "engine/math/Vec.h"

class BallListener;
class PoolBall;
struct PartialPoolPhysicsSimulationData;

struct LineSegment {
    Vec3 startingPoint, endingPoint;
    Vec3 direction() const;
    Vec3 directionXZ() const;
    float length() const;
};

// The way of the cue ball after a cushion that it met before any ball.
struct KickLineData {
    LineSegment lineSegment;
    Vec3 collisionNormal;
    Vec3 startingPoint() const { return lineSegment.startingPoint; }
    Vec3 directionXZ() const { return lineSegment.directionXZ(); }
    Vec3 collisionNormalXZ() const;
};
struct BankLineData {
    LineSegment lineSegment;
};

struct PreviewLineInfo {
    PreviewLineInfo() = default;
    PreviewLineInfo(Vec3 shotImpulse, const PartialPoolPhysicsSimulationData& simData);

    Ref<BallListener> targetBallListener, comboBallListener;
    Vec3 targetBallDirection, comboBallDirection;
    Vec3 cueBallHitDirection;  // on the plane of the table
    std::optional<KickLineData> kickLineData;
    std::optional<BankLineData> bankLineData;
    bool hasComboLine = false;

    PoolBall* targetBall() const;
    PoolBall* comboBall() const;
    bool hasKickLine() const { return kickLineData.has_value(); }
    Vec3 getCueballDisplacementDirectionBeforeHittingTargetBall(Vec3 cueballPosition) const;
};
