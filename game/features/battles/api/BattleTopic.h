// What the server pushes about battles.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/types/Described.h"
#include "game/features/battles/api/BattleInfo.h"
#include "game/online/net/ApplicationMessage.h"
#include "game/online/net/GameServerTopic.h"
#include "game/online/net/ServerProxy.h"

struct BattleScheduleUpdatedMessage : ApplicationMessage {
    static void describe(TypeDescription<BattleScheduleUpdatedMessage>& type);
    std::vector<std::shared_ptr<BattleInfo>> scheduledBattles;
};

// After the login: the battles that have ended are settled.
struct BattleProcessingCompletedMessage : ApplicationMessage {
    static void describe(TypeDescription<BattleProcessingCompletedMessage>& type);
};

struct BattlePlayerCountUpdatedMessage : ApplicationMessage {
    static void describe(TypeDescription<BattlePlayerCountUpdatedMessage>& type);
    std::string battleId;
    int playerCount = 0;
};

struct BattleTopic : GameServerTopic {
    explicit BattleTopic(ServerProxy& proxy) : GameServerTopic(proxy, "battle") {}
};
