// Simulates one whole shot, from the strike until every ball rests.
#pragma once
#include "game/table/physics/simulation/PoolPhysicsSimulation.h"
#include "game/table/physics/simulation/SimProgress.h"

struct PoolPhysicsSimulatorParameters {
    FImpulse fImpulse;
    BallBodies simBalls;  // the first one is struck
    std::shared_ptr<const PoolTablePhysicsBody> poolTablePhysicsBody;
    std::stop_token token{};
    SimProgressSink* simProgress = nullptr;
    MiscForces miscForces{};
    Fix64 playbackSpeed = Fix64::one;  // 1.6 packs 16 steps into each periodic report instead of 10
};

class PoolPhysicsSimulator : public PoolPhysicsSimulation {
public:
    explicit PoolPhysicsSimulator(const PoolPhysicsSimulatorParameters& parameters);

    // Call it once. Nothing comes back from a cancelled run. Balls that still move after two minutes are stopped.
    std::optional<SimProgressList> simulateShot();

    std::vector<BallMechanicalData> ballsMechanicalData() const;
    int steps() const { return stepCount; }

private:
    void onStepDone(const std::vector<BallBallCollisionResult>& ballBall,
                    const std::vector<BallTableCollisionResult>& cushions) override;
    void onBallPocketed(const BallBody& ball, int pocketId) override;
    void onBallLeftTable(const BallBody& ball) override;

    bool isComplete();
    bool applyMiscForces();
    const std::vector<SimPoolPhysicsBodyWrapper>& currentStateOfBalls();
    template<class Report>
    void report(Report made);

    const FImpulse strike;
    SimProgressSink* const sink;
    const MiscForces miscForces;
    const std::int64_t stepsPerReport;
    SimProgressList reports;
    std::vector<SimPoolPhysicsBodyWrapper> latestStates;
    Fix64 time;
    int stepCount = 0;
};
