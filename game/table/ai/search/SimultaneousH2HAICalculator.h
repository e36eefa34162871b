// The shot search of fast break, where each player has balls of his own.
#pragma once
#include "game/table/ai/search/PoolAICalculator.h"

class SimultaneousH2HAICalculator : public PoolAICalculator {
public:
    // Room behind a ball that a set-up needs, and where it leaves the cue ball.
    static constexpr float MIN_DIST_FROM_TARGET_BALL_FOR_SENSIBLE_SHOT = 0.15f;
    static constexpr float DIST_FROM_TARGET_BALL_FOR_SENSIBLE_SHOT = 0.12f;
    static constexpr int MAX_SEED = 10000;

    ShotPtr findBestShot(AICalcContext& context) const override;
    LayerMask ballsLayerMask(const RuzuDuzuPlayer& player) const override;

    static ShotPtr tieBreakAim(const AICalcContext& context);  // along the table
    // Rolls the cue ball to a place from where a ball can be potted straight.
    Task<ShotPtr> hitToSinkBallInNextShot(AICalcContextPtr context) const;
    static ShotPtr findSomeStraightShotToATargetBall(const AICalcContext& context);
    static Task<ShotPtr> findASoftShot(std::vector<ShotPtr> safelyMissedShots, ShotContextPtr shotContext);

private:
    ShotPtr hasAStraightShotToPocketInNextShot(PoolBall& ball, const AICalcContext& context) const;
};
