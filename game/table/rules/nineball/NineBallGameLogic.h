#pragma once
#include "game/table/rules/online/SyncH2HRuzuDuzuGameLogic.h"

class NineRuzuDuzuGameState;

// The rules of a live game of nine-ball.
class NineBallGameLogic : public SyncH2HRuzuDuzuGameLogic {
public:
    static std::shared_ptr<NineRuzuDuzuGameState> gameState();  // made at its first use in a match
    static bool canTarget(int ballId, const NineRuzuDuzuGameState& state);

    std::shared_ptr<SyncH2HRuzuDuzuGameState> syncH2HRuzuDuzuGameState() const override;
    const SyncH2HRuzuDuzuGameLogicProcessor& syncH2HGameLogicProcessor() const override;
    void Deactivate() override;
};
