// The table of a match that one player plays alone.
#pragma once
#include "game/table/driver/PoolEngineManager.h"

class ChallengeBall;
class RuzuDuzuGameLogic;

class SoloPoolEngineManagerAdapter : public PoolEngineManager {
public:
    static void describe(TypeDescription<SoloPoolEngineManagerAdapter>& type);
    Object* createLayout(const std::shared_ptr<GameLayout>& gameLayout) override;
    // Puts the ring on a ball that bursts, and takes it off any other.
    void markRole(const ChallengeBall& role);

protected:
    void setupPlayer(const Player& player);
    void setupGameManager(std::shared_ptr<RuzuDuzuGameManager> manager, std::shared_ptr<RuzuDuzuGameLogic> logic);
    // Turns the cue to where the computer would look.
    void aimForPlayer(const Player& player);
};
