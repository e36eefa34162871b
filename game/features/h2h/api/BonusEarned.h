// A table bonus that a shot has earned.
#pragma once
#include <memory>

#include "engine/types/Described.h"
#include "game/online/models/ModelEnums.h"

struct RewardedItem;

struct BonusEarned {
    static void describe(TypeDescription<BonusEarned>& type);
    TableBonusType bonusType{};
    int level = 0;
    int ballId = 0, pocketId = 0;                // 0 and -1 for the felt's
    bool maxBonusesReached = false;              // it was the last that the match pays
    std::shared_ptr<RewardedItem> rewardedItem;  // the server adds it
};
