// How a computer opponent plays.
#pragma once
#include "engine/types/Described.h"

struct MatchBotConfig {
    static void describe(TypeDescription<MatchBotConfig>& type);
    int minimumScore = 0;
};
