// The cases that the player has won and not opened yet.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Instant.h"
#include "engine/types/Described.h"
#include "game/online/models/ModelEnums.h"

struct MysteryBoxEntry {
    static void describe(TypeDescription<MysteryBoxEntry>& type);
    std::string id;
    Instant openTime;
    bool locked = false;  // its wait hasn't been started
    int slotIndex = 0;
    BagType bagType{};
    int tier = 0, numCueCards = 0;
    bool canAnimateHeaders = false;

    bool canBeOpened(Instant now) const { return !locked && now > openTime; }
    bool canBeSpeedUp(Instant now) const { return now < openTime; }
};

struct MysteryBoxUserData {
    static void describe(TypeDescription<MysteryBoxUserData>& type);
    std::vector<MysteryBoxEntry> entries;
    std::optional<MysteryBoxEntry> bronzeBag;
};
