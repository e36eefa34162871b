// The sets of requirements that a player has met.
#pragma once
#include <string>

#include "engine/base/OrderedMap.h"
#include "engine/types/Described.h"

struct UnlockData {
    static void describe(TypeDescription<UnlockData>& type);
    OrderedSet<std::string> unlockedRequirementSets;
};
