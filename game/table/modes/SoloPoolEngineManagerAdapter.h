// The table of a match that one player plays alone.
#pragma once
#include "game/table/driver/PoolEngineManager.h"

class RuzuDuzuGameLogic;

class SoloPoolEngineManagerAdapter : public PoolEngineManager {
public:
    static void describe(TypeDescription<SoloPoolEngineManagerAdapter>& type);

protected:
    void setupPlayer(const Player& player);
    void setupGameManager(std::shared_ptr<RuzuDuzuGameManager> manager, std::shared_ptr<RuzuDuzuGameLogic> logic);
    // Turns the cue to where the computer would look.
    void aimForPlayer(const Player& player);
};
