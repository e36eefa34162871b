// What happened in a shot: the simulation's reports, in the order in which they were made. Each pairs the ball of the
// simulation, by which it is recognised, with a copy that shows it at the time of the report.
#pragma once
#include "game/table/physics/simulation/Collisions.h"
#include "game/table/physics/simulation/MiscForces.h"

struct SimPoolPhysicsBodyWrapper {
    BallBody simBall;
    // Reports share the copies of balls that lie still.
    std::shared_ptr<const PoolBallPhysicsBody> progressReportingSimBall;

    explicit SimPoolPhysicsBodyWrapper(const BallBody& ball)
        : simBall(ball), progressReportingSimBall(std::make_shared<PoolBallPhysicsBody>(*ball)) {}
};

template<class Collision>
struct SimCollisionResultWrapper {
    Collision simCollisionResult, progressReportingCollisionResult;

    explicit SimCollisionResultWrapper(const Collision& collision)
        : simCollisionResult(collision), progressReportingCollisionResult(collision.clone()) {}
};
using SimBallBallCollisionResultWrapper = SimCollisionResultWrapper<BallBallCollisionResult>;
using SimBallTableCollisionResultWrapper = SimCollisionResultWrapper<BallTableCollisionResult>;

struct SimProgress {
    int id = 0;         // counts from 0 without gaps
    Fix64 timeElapsed;  // in seconds of playback
    virtual ~SimProgress() = default;
};

// The state of all balls, once for each 1/60 s of playback.
struct SimPeriodicUpdate : SimProgress {
    std::vector<SimPoolPhysicsBodyWrapper> balls;
};

struct SimCollision : SimProgress {
    std::vector<SimBallBallCollisionResultWrapper> ballBallCollisionResults;
    std::vector<SimBallTableCollisionResultWrapper> ballTableCollisionResults;
};

struct SimBallPocketed : SimProgress {
    int pocketInd;
    SimPoolPhysicsBodyWrapper pocketBall;
    SimBallPocketed(int pocketInd, const BallBody& ball) : pocketInd(pocketInd), pocketBall(ball) {}
};

struct SimBallJumpedOutOfTable : SimProgress {
    SimPoolPhysicsBodyWrapper jumpedBall;
    explicit SimBallJumpedOutOfTable(const BallBody& ball) : jumpedBall(ball) {}
};

struct SimExternalForceApplied : SimProgress {
    MiscForces externalForces;
};

// Always the last report.
struct SimComplete : SimProgress {
    std::vector<SimPoolPhysicsBodyWrapper> balls;
};

using SimProgressList = std::vector<std::shared_ptr<const SimProgress>>;

// Hears each report when it is made, on the thread that simulates.
class SimProgressSink {
public:
    virtual ~SimProgressSink() = default;
    virtual void report(const std::shared_ptr<const SimProgress>& progress) = 0;
};
