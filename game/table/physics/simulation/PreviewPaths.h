// The paths that the preview lines show while the player aims. One object serves many previews in a row.
#pragma once
#include "game/table/physics/simulation/PoolBallPhysicsBody.h"

// How far the lines go, in metres; 0 leaves a line out.
struct PreviewLineLengths {
    float targetLine = 0, cueBallLine = 0, kickLine = 0, comboLine = 0, caromLine = 0, bankLine = 0;
    bool operator==(const PreviewLineLengths&) const = default;
};

struct PreviewPaths {
    enum class CollisionType { None, Rail, Ball };
    using Points = std::vector<FVector3>;

    BallBodies simBalls;  // copies of the scene's balls, in their order

    Points cueballPositions;               // until the first contact
    Points kickLinePositions;              // the cue ball after a cushion that it met first
    Points cueballReflectionPositions;     // the cue ball after it met a ball
    Points targetBallPositions;            // the first ball that the cue ball hits
    Points targetBallReflectionPositions;  // that ball after a cushion or a further ball
    Points comboBallPositions;             // the ball that the target ball hits

    BallBody targetBall, comboBall;
    CollisionType targetBallCollisionType = CollisionType::None;  // what the target ball met after it was hit
    bool cueballHitTargetBallOrRail = false;
    FVector3 kickLineTableCollisionNormal;
    bool movedOutOfRoom = false;  // a ball left the surroundings of the table: something is wrong

    bool isKickLine() const { return !kickLinePositions.empty(); }
    bool isBankLine() const {
        return targetBallCollisionType == CollisionType::Rail && !targetBallReflectionPositions.empty();
    }
    // Forgets the paths and takes over the balls as they lie now.
    void reset(const BallBodies& sceneBalls);
};
