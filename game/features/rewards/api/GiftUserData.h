// The gifts of coins that the player exchanges with his friends.
#pragma once
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/types/Described.h"

struct GiftEntry {
    static void describe(TypeDescription<GiftEntry>& type);
    std::string senderUserId;
    int coins = 0;
    Instant claimTime;  // from when it can be accepted
};

struct GiftUserData {
    static void describe(TypeDescription<GiftUserData>& type);
    std::vector<GiftEntry> pendingGifts;
    OrderedMap<std::string, Instant> acceptedGiftTimestamps;  // of the last gift from each friend
    OrderedSet<std::string> sentInitialGiftUserIds;
};
