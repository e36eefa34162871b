// A cue at one level: what it can do, 0 to 100.
#pragma once
#include <string>

#include "engine/types/Described.h"

struct CueProgressionItem {
    static void describe(TypeDescription<CueProgressionItem>& type);
    std::string cueId;
    int level = 1;
    int power = 0, spin = 0, stickAngle = 0, time = 0;
};
