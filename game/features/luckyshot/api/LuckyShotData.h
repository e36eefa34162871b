// The running lucky shot: a table with a target, for single shots at its rings.
#pragma once
#include <string>
#include <vector>

#include "engine/types/Described.h"
#include "game/online/models/GameLayout.h"

struct LuckyShotConfig {
    static void describe(TypeDescription<LuckyShotConfig>& type);
    std::string id;
    int sequenceNumber = 0;
    int difficultyLevel = 0;  // chooses the prizes
    std::string ballGroup;
    std::vector<float> ringRadiusSizes;  // widths from the inside; may be fewer than there are rings
};

struct LuckyShotData {
    static void describe(TypeDescription<LuckyShotData>& type);
    LuckyShotConfig config;
    int maxTargetRings = 0;
    GameLayout layout;
};
