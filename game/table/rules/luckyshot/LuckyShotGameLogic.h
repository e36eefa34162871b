#pragma once
#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/RuzuDuzuGameLogicProcessor.h"
#include "game/table/rules/luckyshot/LuckyShotGameState.h"

class PoolBall;
class PoolEngineManager;

class LuckyShotGameLogicProcessor : public RuzuDuzuGameLogicProcessor {
public:
    // Judges a simulated shot on its copy of the state.
    LuckyShotSimResults processSimResults(const ShotSimResults& results, const PoolEngineManager& engine) const;
    Trial judgeTrial(const ShotInfo& shot, const ShotSimResults& results) const override;
};

class LuckyShotGameLogic : public RuzuDuzuGameLogic {
public:
    static std::shared_ptr<LuckyShotGameState> gameState();  // made at its first use in a match
    const LuckyShotGameLogicProcessor* gameLogicProcessor() const override { return &luckyShotGameLogicProcessor; }
    void Deactivate() override;

private:
    LuckyShotGameLogicProcessor luckyShotGameLogicProcessor;
};
