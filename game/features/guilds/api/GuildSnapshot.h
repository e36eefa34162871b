// How the player's club stood when he last looked; kept on the device.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/types/Described.h"

struct GuildSnapshot {
    static void describe(TypeDescription<GuildSnapshot>& type);
    struct SnapshotMember {
        static void describe(TypeDescription<SnapshotMember>& type);
        std::string id;
        std::int64_t points = 0;
    };

    std::string leagueId;  // of the season
    std::string guildId;
    int snapshotDivision = 0;
    std::vector<SnapshotMember> members;
};

struct GuildLeaderboardEntrySnapshot {
    static void describe(TypeDescription<GuildLeaderboardEntrySnapshot>& type);
    std::string guildId, guildLeagueId;
    int rankIndex = 0;
};
