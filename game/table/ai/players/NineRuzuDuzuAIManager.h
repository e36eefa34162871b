// The computer opponent of 9-ball. Where it doesn't pot, it tries to hide the ball that has to be hit next.
#pragma once
#include "game/table/ai/players/SyncH2HAIManager.h"
#include "game/table/ai/search/SyncH2HAICalculator.h"

class NineRuzuDuzuAIManager : public SyncH2HAIManager {
public:
    static void describe(TypeDescription<NineRuzuDuzuAIManager>& type);
    const PoolAICalculator& aiCalculator() const override { return *calculator; }

protected:
    bool cannotTarget(const PoolBall& ball, bool, bool includeBallsThatCanOnlyBeTargetedInDirectly) const override;
    ShotPtr getDefaultAimShot(const AICalcContext& context, bool) const override;
    AICalcContext::Pockets getValidPockets(AICalcContext::Pockets all) const override;
    bool isInTutorial() const override { return false; }
    int numBallsSunk(const RuzuDuzuPlayer&) const override { return 0; }
    Task<ShotPtr> testStrategicMissShot(Context context) override;
    Task<ShotPtr> processCalculatedKickOrBankShot(Context context, ShotPtr calculatedKickOrBankShot) override;

private:
    const std::shared_ptr<PoolAICalculator> calculator = makeOwner<NineRuzuDuzuAICalculator>();
};
