// What all files of clubs share: their rules, a stored club, and the clubs of computer players. Such a club
// follows from its number and the clock, and is stored only while a person has to do with it or has points there.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "game/features/guilds/api/GuildInfo.h"
#include "game/online/models/GuildLeagueSeason.h"
#include "server/catalogue/Data.h"
#include "server/core/Transaction.h"

namespace server {

struct GuildsData {
    static void describe(TypeDescription<GuildsData>& type);
    static constexpr const char* file = "clubs";
    struct Points {
        static void describe(TypeDescription<Points>& type);
        int win = 0, winATour = 0, loss = 0;
        int checkpointWin = 0, luckyShotHit = 0, newStar = 0;
        std::vector<GuildLeagueSeason::PointsConfig::RankPointMap> eventRanks;
        int mostOver = 0;           // tours or divisions below his own that still count
        int activityThreshold = 0;  // a member with fewer points has no share in the season's prize
        int botADay = 0, botADayADivision = 0;
        std::vector<int> botSteps, botCategoryWeights;
    };
    struct PlacePrize {
        static void describe(TypeDescription<PlacePrize>& type);
        int maxRank = 0, cashADivision = 0;
        Prize prize;
    };
    struct Applicants {
        static void describe(TypeDescription<Applicants>& type);
        Period every, thenEvery;
        int upToMembers = 0, mostWaiting = 0;
    };

    Schedule season;
    int firstSeason = 0;  // the schedule's number of the one that players know as 1
    Period scoreWindow;
    int divisions = 0, clubsADivision = 0;
    std::vector<int> members;  // the fewest and the most of a computer club
    int privatePct = 0, pastSeasons = 0;
    Period acceptsAfter, answersAfter, requestsLast;
    int mostInvitations = 0;
    std::vector<std::string> firstWords, secondWords, descriptions, greetings;
    std::string notice;
    Points points;
    std::vector<int> movesByPlace;
    int pointsForTopDivision = 0;
    std::vector<PlacePrize> prizes;
    Applicants applicants;
    OrderedMap<std::string, std::string> presetGuilds;  // in which a player of that preset is a captain

    std::string seasonId(const Occurrence& occurrence) const;
    std::optional<Occurrence> findSeason(const std::string& id) const;
};

struct Guild {
    static void describe(TypeDescription<Guild>& type);
    static constexpr const char* kind = "guild";

    // What a computer player will do.
    struct Errand {
        static void describe(TypeDescription<Errand>& type);
        enum class Task { acceptApplication, acceptInvitation, greet, knock };
        friend void describe(EnumDescription<Task>& type);
        Instant at;
        Task task{};
        std::string userId = {};
    };

    std::string id;
    std::optional<Instant> due;
    GuildInfo info;
    Instant countedUntil;  // what its computer players have earned since then isn't in `info` yet
    std::vector<Errand> errands;
};

using GuildSeason = GuildInfo::GuildLeagueInstance;

const GuildsData& guildRules(const Transaction& tx);
int guildSetting(const Transaction& tx, const std::string& name);
std::string stockLogoUrl(const std::string& baseUrl);

// ---- computer clubs ----

std::vector<std::string> computerGuildIds(const GuildsData& rules, std::optional<int> division = {});
// As it is while no person has to do with it, at the start of the present season. None for any other id.
std::optional<Guild> computerGuild(const Transaction& tx, const std::string& id);
// Empty for a computer player who is in none of them, and so free to join a person's club.
std::string homeGuildOf(const GuildsData& rules, const std::string& playerId);
std::string anyFreePlayer(Transaction& tx);

// ---- points ----

// With all its windows of time, and no points.
GuildSeason blankSeason(const GuildsData& rules, const std::string& guildId, const Occurrence& season, int division);
void addScore(GuildSeason& season, Instant time, const std::string& userId, GuildInfo::GuildPointsCategory category,
              int points);
// Brings `countedUntil` to that time. Due before its members change.
void countComputerPoints(const GuildsData& rules, Guild& guild, Instant until);
// Any club with the points of this moment; nothing is written.
std::optional<GuildInfo> presentGuild(Transaction& tx, const std::string& id);
std::vector<GuildInfo> presentGuilds(Transaction& tx);

// ---- persons ----

std::vector<std::string> personsOf(const GuildInfo& guild);
// Its members' clients fetch it anew.
void announceChange(Transaction& tx, Guild& guild);

// ---- leagues, in GuildSeasons.cpp ----

// Gives the club its place in a league of the running season.
void enterSeason(Transaction& tx, Guild& guild, int division);
// For a computer club that is stored just now: the seasons before, and the running one as it stands.
void takeUpSeasons(Transaction& tx, Guild& guild);
// Adds how a computer club did in the seasons for which it wasn't stored, as the standings of its rivals have it.
void recallSeasons(Transaction& tx, GuildInfo& guild);
void withdrawFromSeason(Transaction& tx, const Guild& guild);
// Writes the club's running season into a member's record.
void noteSeason(User& member, const Guild& guild);

}  // namespace server
