// The modes for one player have no computer opponent: they only point his cue.
#pragma once
#include "game/table/ai/RuzuDuzuAIManager.h"
#include "game/table/ai/search/PoolAICalculator.h"

// Leaves every ball open to aiming and hands out a plain PoolAICalculator. The two classes below
// add only their own type names and inherit all the behaviour from here.
class SoloAIManager : public RuzuDuzuAIManager {
public:
    static void describe(TypeDescription<SoloAIManager>& type);
    const PoolAICalculator& aiCalculator() const override { return *calculator; }

protected:
    // With false for every ball, AICalcContext leaves out only the cue ball and the pocketed
    // balls.
    bool cannotTarget(const PoolBall&, bool, bool) const override { return false; }
    Task<ShotPtr> calculateComputersShot(Context context) override;

private:
    const std::shared_ptr<PoolAICalculator> calculator = makeOwner<PoolAICalculator>();
};

class TournamentAIManager : public SoloAIManager {
public:
    static void describe(TypeDescription<TournamentAIManager>& type);
};

class LuckyShotAIManager : public SoloAIManager {
public:
    static void describe(TypeDescription<LuckyShotAIManager>& type);
};
