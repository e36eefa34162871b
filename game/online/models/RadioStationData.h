// The radio's stream, and who speaks on it.
#pragma once
#include <string>

#include "engine/types/Described.h"

struct RadioStationData {
    static void describe(TypeDescription<RadioStationData>& type);
    std::string radioURL;
    int minRadioBufferTime = 0, maxRadioBufferTime = 0;
    bool forceBuffer = false;
    float duckSfx = 0, duckLoopSfx = 0;
};

struct RadioAnnouncerData {
    static void describe(TypeDescription<RadioAnnouncerData>& type);
    std::string name, imageUrl, flavorText;
};
