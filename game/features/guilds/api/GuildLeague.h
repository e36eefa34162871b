// The clubs that play a season against each other, the boards over all leagues, and the averages to compare with.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/types/Described.h"
#include "game/features/guilds/api/GuildInfo.h"

enum class LeaderboardScope { SEASON, WEEKLY, ALL_TIME };
void describe(EnumDescription<LeaderboardScope>& type);

struct GuildLeague {
    static void describe(TypeDescription<GuildLeague>& type);

    struct LeaderboardEntry {
        static void describe(TypeDescription<LeaderboardEntry>& type);
        std::string guildId;
        std::int64_t guildPoints = 0;
        int rankIndex = 0;  // from 0
        OrderedMap<GuildInfo::GuildPointsCategory, std::int64_t> categoryGuildPoints;
        OrderedMap<GuildInfo::GuildPointsCategory, OrderedMap<std::string, std::int64_t>> categoryUserGuildPoints;
    };
    struct UserCategoryEntry {
        std::string userId, guildId;
        std::int64_t guildPoints = 0;
    };
    struct CategoryEntry {
        std::string guildId;
        std::int64_t points = 0;
    };

    std::string id;
    int maxPromotionIndex = 0, maxPromotion2Index = 0,
        maxPromotion3Index = 0;  // the last to go up by one, two, three divisions
    int minRelegationIndex = 0;
    std::vector<LeaderboardEntry> leaderboard;

    // Among equals, the one that is listed first leads.
    std::int64_t getTotalPointsForUser(const std::string& userId) const;
    std::optional<UserCategoryEntry> getUserWithMostPoints() const;  // without his club
    std::optional<UserCategoryEntry> getUserCategoryLeader(GuildInfo::GuildPointsCategory category) const;
    std::vector<CategoryEntry> getCategoryEntries(GuildInfo::GuildPointsCategory category) const;  // the highest first
    std::optional<CategoryEntry> getCategoryLeader(GuildInfo::GuildPointsCategory category) const;
};

struct GuildLeaderboardEntry {
    static void describe(TypeDescription<GuildLeaderboardEntry>& type);
    struct RowData {
        static void describe(TypeDescription<RowData>& type);
        int clubPoints = 0;
    };
    int rank = 0;
    std::string guildId;
    RowData rowData;
};

struct GuildLeaderboardResult {
    std::vector<GuildLeaderboardEntry> topEntries, userLocalEntries;
    int totalEntries = 0;
};

// The points of all clubs of a league, or of a season, in one window of time.
struct LeagueScoreSnapshot {
    static void describe(TypeDescription<LeagueScoreSnapshot>& type);
    struct ScoreStats {
        static void describe(TypeDescription<ScoreStats>& type);
        int total = 0, population = 0;

        int getAverage() const { return population < 1 ? 0 : total / population; }
    };

    Instant windowStart;
    ScoreStats overallPoints;
    OrderedMap<GuildInfo::GuildPointsCategory, ScoreStats> eventPoints;
};
using SeasonScoreSnapshot = LeagueScoreSnapshot;
