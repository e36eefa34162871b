// Where a shot will go, for the preview lines. One object serves many previews in a row.
#pragma once
#include <memory>
#include <vector>

#include "engine/base/Cancellation.h"
#include "engine/base/Ref.h"
#include "engine/math/Vec.h"
#include "game/table/physics/simulation/FImpulse.h"
#include "game/table/physics/simulation/PreviewPaths.h"

class BallListener;
class PoolBall;

struct PartialPoolPhysicsSimulationData {
    using Points = std::vector<Vec3>;
    using CollisionType = PreviewPaths::CollisionType;

    Points cueballPositions;               // until the first contact
    Points kickLinePositions;              // the cue ball after a cushion that it met first
    Points cueballReflectionPositions;     // the cue ball after it met a ball
    Points targetBallPositions;            // the first ball that the cue ball hits
    Points targetBallReflectionPositions;  // that ball after a cushion or a further ball
    Points comboBallPositions;             // the ball that the target ball hits

    bool cueballHitTargetBallOrRail = false;
    CollisionType targetBallCollisionType = CollisionType::None;  // what the target ball met after it was hit
    Vec3 kickLineTableCollisionNormal;
    bool movedOutOfRoom = false;  // a ball left the surroundings of the table: something is wrong
    Ref<PoolBall> targetPoolBall, comboPoolBall;
    Vec3 targetBallDirection, comboBallDirection;
    int startingFrameNumber = 0;

    bool isKickLine() const { return !kickLinePositions.empty(); }
    bool isBankLine() const {
        return targetBallCollisionType == CollisionType::Rail && !targetBallReflectionPositions.empty();
    }
    BallListener* targetPoolBallListener() const;
    BallListener* comboPoolBallListener() const;
    Vec3 getTargetBallDirection(Vec3 targetBallPosition) const;

    // For the physics of the table. The first forgets the last preview and gives the paths for the next one, which the
    // second takes over.
    PreviewPaths reset(const std::vector<Ref<PoolBall>>& balls);
    void take(PreviewPaths finished, const std::vector<Ref<PoolBall>>& balls);

private:
    PreviewPaths paths;
    Vec3 directionFromLineOfCueBall(Vec3 position) const;
};

struct PartialPoolPhysicsSimulationParameters {
    std::vector<Ref<PoolBall>> poolBalls;  // cue ball first
    FImpulse fImpulse;
    PreviewLineLengths previewLineConfig;
    CancellationToken token;
    std::shared_ptr<PartialPoolPhysicsSimulationData> result;
};
