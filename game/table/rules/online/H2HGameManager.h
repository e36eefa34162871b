// Leads a match between two players.
#pragma once
#include "game/table/rules/IPoolSimulation.h"
#include "game/table/rules/RuzuDuzuGameManager.h"

class H2HGameManager : public RuzuDuzuGameManager, public IPoolSimulation {
public:
    ShotController* getShotController() const override;
    PoolEngineManager* getPoolEngineManager() const override { return poolEngineManager.get(); }

    void stopGame() override;
    void forfeit(const Player& winner) override;
};
