// What happens to the balls in a shot, as the modes that score it hear it. The live table and the records of a
// simulation tell the same events in the same order, so a mode that judges both through one class judges them alike.
#pragma once
#include "engine/math/Vec.h"
#include "game/table/layouts/ChallengeBall.h"
#include "game/table/physics/simulation/MiscForces.h"

class BallListener;
struct ShotSimResults;

// A ball at that moment, with the part that it plays in the layout.
struct PlayedBall {
    const PoolBallPhysicsBody& body;
    const ChallengeBall* role = nullptr;  // the cue ball has none
    Fix64 contactTime = {};               // of its last contact with a ball, in seconds of the shot's playback

    static PlayedBall onTable(const BallListener& ball);
    int id() const { return body.id; }
    bool isA(ChallengeBall::BallType type) const { return role && role->isOfType(type); }
    bool isTargetBall() const { return isA(ChallengeBall::BallType::TargetBall); }
};

class ShotEvents {
public:
    virtual ~ShotEvents() = default;
    virtual void onBallHitBall(const PlayedBall& ball, const PlayedBall& hitBall, Vec3 contactPoint) = 0;
    virtual void onBallHitRail(const PoolBallPhysicsBody& ball, int railId) = 0;
    virtual void onBallInPocket(const PlayedBall& ball, int pocketId) = 0;
    virtual void onBallJumpOutOfTable(const PoolBallPhysicsBody& /*ball*/) {}
    virtual void onTrapsSprung(const MiscForces& /*traps*/) {}
};

// Tells everything that happened in a simulated shot.
void readShot(const ShotSimResults& shot, ShotEvents& events);
