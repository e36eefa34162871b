// The running lucky shot: a table with a target, for single shots at its rings.
#pragma once
#include <set>
#include <string>
#include <vector>

#include "game/online/models/GameLayout.h"

struct LuckyShotData {
    int maxTargetRings = 0;
    std::vector<float> ringRadiusSizes;  // widths from the inside; may be fewer
    GameLayout layout;
};

struct LuckyShotUserData {
    std::string instanceId;               // of this run of the event; it decides how the layout varies
    std::set<int> targetIndexesAchieved;  // rings that the player has won already
};
