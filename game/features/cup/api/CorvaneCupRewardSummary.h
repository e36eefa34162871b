// The top prize of each standing and bracket.
#pragma once
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/types/Described.h"
#include "game/online/models/ModelEnums.h"

// One prize. The amounts start at zero and both cue ball collections empty, so a default item
// holds no currency and no balls.
struct CorvaneCupRewardItem {
    static void describe(TypeDescription<CorvaneCupRewardItem>& type);
    int virtualCurrency = 0, premiumCurrency = 0;
    BagType cueBagType{};
    int cueTier = 0;
    std::vector<std::string> cueBallPackIds;
    OrderedMap<std::string, int> cueBalls;
};

struct CorvaneCupRewardSummary {
    static void describe(TypeDescription<CorvaneCupRewardSummary>& type);
    // Each map goes from bracket to prize. A bracket may be missing, so look for it before reading
    // its prize.
    OrderedMap<CorvaneCupBracket, CorvaneCupRewardItem> topCorvaneCupRewards, topTournamentCupRewards,
        topBattleCupRewards;
};
