// A player's balances and level.
#pragma once
#include <cstdint>

#include "engine/types/Described.h"

// Keeps a player's amounts as 64-bit numbers that start at zero; the defaulted comparison covers
// every member, so records are equal only when all agree.
struct GlobalProgress {
    static void describe(TypeDescription<GlobalProgress>& type);
    std::int64_t premium = 0;
    std::int64_t virtualCoins = 0;  // "virtual" in JSON
    std::int64_t level = 0;
    std::int64_t tickets = 0, ticketMax = 0, ticketsH2H = 0, ticketsBattle = 0, ticketsTournament = 0;
    std::int64_t checkpointChallengeToken = 0;

    bool operator==(const GlobalProgress&) const = default;
};
