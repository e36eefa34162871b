// The computer opponent of 8-ball.
#pragma once
#include "game/table/ai/players/SyncH2HAIManager.h"
#include "game/table/ai/search/SyncH2HAICalculator.h"

class AightRuzuDuzuAIManager : public SyncH2HAIManager {
public:
    static void describe(TypeDescription<AightRuzuDuzuAIManager>& type);
    const PoolAICalculator& aiCalculator() const override { return *calculator; }

protected:
    bool cannotTarget(const PoolBall& ball, bool, bool) const override;
    ShotPtr getDefaultAimShot(const AICalcContext& context, bool) const override;
    bool isInTutorial() const override;
    int numBallsSunk(const RuzuDuzuPlayer& player) const override;
    // On an open table it goes for the group of which more balls are down.
    Shots getPriorityShots(const ShotContext& shotContext, Shots shotsToVerify) const override;

private:
    const std::shared_ptr<PoolAICalculator> calculator = makeOwner<AightRuzuDuzuAICalculator>();
};
