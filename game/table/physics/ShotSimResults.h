// The outcome of a simulated shot, as the rules judge it.
#pragma once
#include "engine/data/Duration.h"
#include "game/table/physics/SimConfig.h"

struct ShotSimResults {
    std::shared_ptr<SimConfig> simConfig;  // none for a trial shot
    std::shared_ptr<GameState> gameState;  // before the shot
    std::shared_ptr<const AimState> preShotAimState;
    FImpulse fImpulse;
    std::vector<BallMechanicalData> ballsStateBeforeShot, ballsStateAfterShot;  // in the order of the balls
    SimProgressList shotResults;
    Duration simTimeSpan;  // how long the computation took
    BallListeners bodyToListener;
    std::vector<std::shared_ptr<RuzuDuzuPlayer>> players;
    std::shared_ptr<RuzuDuzuPlayer> shotPlayer;  // one of `players`
};

// On the event bus, once a shot's results are known and its playback has begun.
struct ShotSimulationCompleteEvent {
    std::shared_ptr<const ShotSimResults> simulationResults;
};
