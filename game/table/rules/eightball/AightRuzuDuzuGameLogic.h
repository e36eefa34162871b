#pragma once
#include "game/table/rules/online/SyncH2HRuzuDuzuGameLogic.h"

class AightRuzuDuzuGameState;
class AightRuzuDuzuPlayer;

// The rules of a live game of eight-ball.
class AightRuzuDuzuGameLogic : public SyncH2HRuzuDuzuGameLogic {
public:
    static constexpr int totalNumBallsInAGroup = 7;
    static std::shared_ptr<AightRuzuDuzuGameState> gameState();  // made at its first use in a match
    static bool canTarget(int ballId, const AightRuzuDuzuPlayer& player, const AightRuzuDuzuGameState& state);

    std::shared_ptr<SyncH2HRuzuDuzuGameState> syncH2HRuzuDuzuGameState() const override;
    const SyncH2HRuzuDuzuGameLogicProcessor& syncH2HGameLogicProcessor() const override;
    void Deactivate() override;
};
