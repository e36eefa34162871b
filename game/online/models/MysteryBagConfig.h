// How long each kind of case takes to open, and what it holds in each tour.
#pragma once
#include <string>

#include "engine/data/Period.h"
#include "engine/types/Described.h"
#include "game/online/models/ModelEnums.h"

struct MysteryBagConfig {
    static void describe(TypeDescription<MysteryBagConfig>& type);
    BagType bagType{};
    Period durationToOpen;
    float speedupStartingCost = 0;  // of opening it at once when the wait begins
};

struct MysteryBagDistribution {
    static void describe(TypeDescription<MysteryBagDistribution>& type);
    std::string id;
    BagType bagType{};
    int tier = 0;
    int cueCommonNum = 0, cueRareNum = 0, cueEpicNum = 0;
    int cuePercentage = 0, tablePercentage = 0, tableBonusPercentage = 0;
};
