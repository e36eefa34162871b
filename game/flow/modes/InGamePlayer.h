// Stands in the scene for one player of a match. No driver here makes one, not even the battle's: what it would hold, the
// match session knows (his place) and `CueBallSystem` (his ball).
#pragma once
#include "engine/scene/Component.h"

class RuzuDuzuPlayer;

enum class InGamePlayerType { LOCAL, REMOTE, CPU, CPU_SIM };

class InGamePlayer : public Component {
public:
    int playerIndex = 0;
    InGamePlayerType ingamePlayerType = InGamePlayerType::LOCAL;

    bool isLocal() const { return ingamePlayerType == InGamePlayerType::LOCAL; }
    bool isRemote() const { return ingamePlayerType == InGamePlayerType::REMOTE; }
    bool isCPU() const { return ingamePlayerType == InGamePlayerType::CPU; }
    virtual void cleanup() {
        if (isAlive()) destroy(&object());
    }
};

class PoolPlayer : public InGamePlayer {
public:
    std::shared_ptr<RuzuDuzuPlayer> ruzuDuzuPlayer;
};
