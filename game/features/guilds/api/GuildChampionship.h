// The championship of the best clubs, and who has won it.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/data/Instant.h"
#include "engine/types/Described.h"

struct GuildChampionship {
    static void describe(TypeDescription<GuildChampionship>& type);
    // Carries only the club's id; its name and logo have to come from elsewhere, such as a
    // GuildSummary.
    struct LeaderboardEntry {
        static void describe(TypeDescription<LeaderboardEntry>& type);
        std::string guildId;
        int guildPoints = 0, rankIndex = 0;
    };
    std::string guildLeagueId;
    std::vector<LeaderboardEntry> leaderboard;
};

struct GuildChampionshipWinnerEntry {
    static void describe(TypeDescription<GuildChampionshipWinnerEntry>& type);
    std::string guildLeagueSeasonId;
    Instant startTime, endTime;
    std::string guildId;
    // Wider than the int of LeaderboardEntry::guildPoints, so copying a value from here into one
    // of those may narrow it.
    std::int64_t guildPoints = 0;

    std::string idBase() const;
    std::string championshipName() const;
};
