// The promo codes that the player has redeemed.
#pragma once
#include <string>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/types/Described.h"

struct PromoCodeEntry {
    static void describe(TypeDescription<PromoCodeEntry>& type);
    std::string codeId;
    Instant lastClaimed;
    int totalClaims = 0;
};

struct PromoCodeUserData {
    static void describe(TypeDescription<PromoCodeUserData>& type);
    OrderedMap<std::string, PromoCodeEntry> claimHistory;
};
