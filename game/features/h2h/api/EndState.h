// The balls and the state of the rules after a shot, from which a match can go on.
#pragma once
#include <memory>
#include <vector>

#include "engine/types/Described.h"
#include "game/table/physics/simulation/BallMechanicalData.h"

class SimultaneousH2HGameState;
class SimultaneousH2HPoolPlayer;
class SyncH2HPoolPlayer;
class SyncH2HRuzuDuzuGameState;

struct EndState {
    static void describe(TypeDescription<EndState>& type);
    virtual ~EndState() = 0;
    std::vector<BallMechanicalData> ballsState;
};

// How a shot of 8-ball or 9-ball ended.
struct H2HEndState : EndState {
    static void describe(TypeDescription<H2HEndState>& type);
    std::shared_ptr<SyncH2HRuzuDuzuGameState> gameState;
    std::vector<std::shared_ptr<SyncH2HPoolPlayer>> players;
};

// How a shot of one player of fast break ended.
struct SimultaneousH2HEndState : EndState {
    static void describe(TypeDescription<SimultaneousH2HEndState>& type);
    std::shared_ptr<SimultaneousH2HGameState> gameState;
    std::shared_ptr<SimultaneousH2HPoolPlayer> player;
};
