// The referee of fast break: what the end of a turn means for the match, and what a simulated shot is worth.
#pragma once
#include "game/table/physics/simulation/BallMechanicalData.h"
#include "game/table/rules/RuzuDuzuGameLogicProcessor.h"

class SimultaneousH2HGameState;
class SimultaneousH2HPoolPlayer;
struct SimultaneousH2HSimResults;

class SimultaneousH2HGameLogicProcessor : public RuzuDuzuGameLogicProcessor {
public:
    using State = SimultaneousH2HGameState;
    using Player = SimultaneousH2HPoolPlayer;

    void onEndShot(State& state, Player& shooter, Player& other, std::vector<BallMechanicalData> shootersBalls) const;

    // After every shot and every turn that a player let pass. True when the match is over: won, or drawn after the
    // tie-break. A tie before that is noted in the state.
    static bool checkAndSetWinnerInfo(State& state, Player& player1, Player& player2);

    // The results hold copies of state and players.
    SimultaneousH2HSimResults processSimResults(const ShotSimResults& results) const;
    Trial judgeTrial(const ShotInfo& shot, const ShotSimResults& results) const override;
};
