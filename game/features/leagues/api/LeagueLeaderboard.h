// The standings of one league.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/types/Described.h"

struct LeagueLeaderboardEntry {
    static void describe(TypeDescription<LeagueLeaderboardEntry>& type);
    std::string userId;
    std::int64_t coins = 0;
    int gamesPlayed = 0;  // "games" in JSON
    int tiebreaker = 0;

    // Whether `a` ranks before `b`: by more coins, then more games, then the smaller tiebreaker.
    static bool DESCENDING_SORT(const LeagueLeaderboardEntry& a, const LeagueLeaderboardEntry& b);
};

struct LeagueLeaderboard {
    static void describe(TypeDescription<LeagueLeaderboard>& type);
    std::string leagueId;
    int divisionId = 0;
    std::vector<LeagueLeaderboardEntry> entries;  // by rank
    std::optional<int> maxPromotionIndex, minRelegationIndex;
};
