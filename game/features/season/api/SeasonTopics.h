// The server pushes the season and the missions, before any progress that names them.
#pragma once
#include <memory>

#include "engine/types/Described.h"
#include "game/features/season/api/AchievementConfig.h"
#include "game/features/season/api/RewardSeasonConfig.h"
#include "game/online/net/ApplicationMessage.h"
#include "game/online/net/GameServerTopic.h"
#include "game/online/net/ServerProxy.h"

// The names under which it is read are the strings in its describe(), so renaming the struct or
// its member in C++ alone leaves them unchanged.
struct RewardSeasonDataUpdatedMessage : ApplicationMessage {
    static void describe(TypeDescription<RewardSeasonDataUpdatedMessage>& type);
    std::shared_ptr<RewardSeasonData> updatedRewardSeasonData;
};

// Only fixes the topic's name; the base class gets it together with the proxy.
struct RewardSeasonTopic : GameServerTopic {
    explicit RewardSeasonTopic(ServerProxy& proxy) : GameServerTopic(proxy, "rewardseason") {}
};

struct AchievementDataUpdatedMessage : ApplicationMessage {
    static void describe(TypeDescription<AchievementDataUpdatedMessage>& type);
    std::shared_ptr<AchievementData> updatedAchievementData;
};

// The missions' counterpart of RewardSeasonTopic, built in the same way.
struct AchievementTopic : GameServerTopic {
    explicit AchievementTopic(ServerProxy& proxy) : GameServerTopic(proxy, "achievement") {}
};
