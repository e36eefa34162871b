/*
 * Declares the verdict on a finished shot and the hooks for pots and lost balls with which
 * nine-ball fills in the shared online referee.
 */
#pragma once
#include "game/table/rules/online/SyncH2HRuzuDuzuGameLogicProcessor.h"

// The referee of nine-ball.
class NineBallGameLogicProcessor : public SyncH2HRuzuDuzuGameLogicProcessor {
public:
    static constexpr int MAX_CONSECUTIVE_FOULS = 3;

    ShotVerdict onEndShot(const Shot& shot, Vec3 cueBallEndPosition) const override;

protected:
    bool onPot(const Shot& shot, PocketedBall pot) const override;
    void onBallLeftTable(State& state, int ballId) const override;
};
