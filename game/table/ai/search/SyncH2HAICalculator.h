// The shot search of the games in turns: it breaks, and places the cue ball when it has it in hand.
#pragma once
#include "game/table/ai/search/PoolAICalculator.h"

class SyncH2HAICalculator : public PoolAICalculator {
public:
    static constexpr float MIN_CUE_BALL_MOVE_DIST = 0.08f, MAX_CUE_BALL_MOVE_DIST = 0.5f;  // behind a ball

    ShotPtr findBestShot(AICalcContext& context) const override;

protected:
    void placeCueBallAtAGoodPosition(AICalcContext& context) const override;
    ShotPtr findShotByMovingCueBall(const AICalcContext& context, PoolBall& ball,
                                    PocketListener& pocket) const override;
};

class AightRuzuDuzuAICalculator : public SyncH2HAICalculator {};

class NineRuzuDuzuAICalculator : public SyncH2HAICalculator {
protected:
    bool canHitDirectly(const PoolBall& ball, const AICalcContext& context) const override {
        return !context.cannotTarget(ball, false, false);
    }
};
