// Rewards that are free again after a time.
#pragma once
#include <optional>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/types/Described.h"
#include "game/online/models/ModelEnums.h"

// Keeps a timer for each type of timed reward, from which it can be told whether that reward may
// be claimed now.
struct TimedRewardData {
    static void describe(TypeDescription<TimedRewardData>& type);
    struct TimerData {
        static void describe(TypeDescription<TimerData>& type);
        std::optional<Instant> nextClaimTime, lastClaimTime;
        int numClaims = 0;

        // Without nextClaimTime nothing can be claimed; at exactly that time it already can.
        bool canClaim(Instant now) const { return nextClaimTime && now >= *nextClaimTime; }
    };
    OrderedMap<TimedRewardType, TimerData> timers;
};

using TimedTicketData = TimedRewardData::TimerData;
