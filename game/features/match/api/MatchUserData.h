// The player's tickets for matches that he has entered.
#pragma once
#include <string>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/types/Described.h"

struct MatchTicket {
    static void describe(TypeDescription<MatchTicket>& type);
    std::string token;
    std::string matchId;  // empty until the server has made the match
    Instant createTime;
};

struct MatchUserData {
    static void describe(TypeDescription<MatchUserData>& type);
    OrderedMap<std::string, MatchTicket> activeMatches;  // by token
};
