// Stands in the scene for one player of a match.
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
