#pragma once
#include "game/table/rules/online/SyncH2HRuzuDuzuGameLogicProcessor.h"

class AightRuzuDuzuGameState;
class AightRuzuDuzuPlayer;

// The referee of eight-ball.
class AightRuzuDuzuGameLogicProcessor : public SyncH2HRuzuDuzuGameLogicProcessor {
public:
    ShotVerdict onEndShot(const Shot& shot, Vec3 cueBallEndPosition) const override;
    // Whether a pot counts for the player: in his statistics, and for praise.
    static bool isValidShotCallOut(const AightRuzuDuzuGameState& state, const AightRuzuDuzuPlayer& player, int ballId);

protected:
    bool onPot(const Shot& shot, PocketedBall pot) const override;
    void onBallLeftTable(State& state, int ballId) const override;
};
