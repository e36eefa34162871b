// What each ring wins, and what a shot has won.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/types/Described.h"
#include "game/online/models/RewardInstance.h"
#include "game/online/models/RewardedItem.h"

enum class LuckyShotType { free, paid };
void describe(EnumDescription<LuckyShotType>& type);

struct LuckyShotRewardItemDefn {
    static void describe(TypeDescription<LuckyShotRewardItemDefn>& type);
    std::string id;
    int difficultyLevel = 0, ringIndex = 0;
    LuckyShotType shotType{};
    std::optional<RewardInstance> reward;
    std::vector<std::string> rewardIds;  // of cases that come with it
};

struct LuckyShotReward {
    static void describe(TypeDescription<LuckyShotReward>& type);
    int ringIndex = 0;  // negative for a miss
    LuckyShotType shotType{};
    std::optional<RewardedItem> rewardedItem;
    std::vector<RewardedItem> rewardedBagItems;
};
