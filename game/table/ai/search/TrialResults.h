// What the searches keep of a trial shot.
#pragma once
#include "game/table/ai/search/ShotContext.h"

struct ShotSimResults;
using TrialPtr = std::shared_ptr<const ShotSimResults>;

// A shot, and the ball that it pots.
struct PocketedShotInfo {
    ShotPtr shotInfo;
    int ballId = 0, pocketId = 0;
    TrialPtr shotSimResults;
    bool scratched = false;

    bool isAWildShot() const;  // another ball than was meant, or another pocket
    void updateShotPocket();   // the shot now means the pocket that was hit
    int getNumTargetBallsPocketed() const;
    Vec3 getCueballInitialAccel() const;
};

struct TrialVerdict {
    PocketedShotPtr pocketedShot;  // null when no ball of the player's drops
    bool isFoul = false;
    bool cueballLandedOnMine = false;
};

// Where a ball met its first cushion, and how it left.
struct CushionBounce {
    Vec3 bouncePosition, bounceDirection;
};

// A kick or bank with the cue ball and the target ball alone.
struct CushionPotResult : CushionBounce {
    bool scratched = false, touchedTargetBall = false;
    bool pocketedTargetBall = false, inWrongPocket = false, hitNonAdjacentRailToPocket = false;

    // It pots cleanly or, for a player who means to miss, doesn't pot.
    bool canUseShot(bool missPocket, bool canScratch) const;
};

struct KickSimResult : CushionPotResult {
    static constexpr float Lvl2Threshold = 0.9063f, Lvl3Threshold = 0.7071f;  // cuts of 25 and 45 degrees
    Vec3 targetBallShotDirection, pocketedTargetBallFinalPosition;

    static KickShotDifficulty getDifficulty(bool isKickPreviewLineTouchingTargetBall, float dotProduct);
    using CushionPotResult::canUseShot;
    bool canUseShot(const ShotContext& shotContext, const PoolBall& targetBall) const;
};

struct BankSimResult : CushionPotResult {
    float distanceTravelled = 0;

    using CushionPotResult::canUseShot;
    bool canUseShot(const ShotContext& shotContext) const;
};

// A kick or bank that is to bring the target ball to a place.
struct StrategicPlaySimResult : CushionBounce {
    bool passedThroughOrNearDestinationPoint = false;
};
