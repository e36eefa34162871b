// A battle of the schedule.
#pragma once
#include <memory>
#include <string>

#include "engine/types/Described.h"
#include "game/online/models/BattleConfig.h"
#include "game/online/models/ModelEnums.h"

struct BattleInfo {
    static void describe(TypeDescription<BattleInfo>& type);
    std::string id;
    std::shared_ptr<BattleConfig> config;  // null in a schedule that leaves out what the client has already
    BattleState state{};
    std::string chatChannelId;
    int playerCount = 0;
};
