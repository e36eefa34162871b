// Clubs: finding, joining and running one, its seasons, and the points that a result earns it. What is fetched is
// cached and shared. A refusal rejects with a `ServiceApiException` unless the line says otherwise.
#pragma once
#include "engine/async/Promise.h"
#include "game/core/events/EventHubChannel.h"
#include "game/features/guilds/api/GuildLeague.h"
#include "game/features/guilds/api/GuildSnapshot.h"
#include "game/online/models/GuildLeagueSeason.h"
#include "game/online/models/GuildUserData.h"
#include "game/online/models/TournamentConfigItem.h"
#include "game/online/models/UserSummary.h"

struct Sprite;

struct GuildData {
    std::string guildId;
};

// A late subscriber to one of these three gets an event that holds nothing.
struct GuildUserDataUpdatedEvent : EventHubEvent {
    std::shared_ptr<GuildUserData> guildUserData, previousGuildUserData;
};
struct UserGuildUpdatedEvent : EventHubEvent {
    std::optional<GuildData> guildData;
};
struct UpdatedGuildSnapshotEvent : EventHubEvent {
    std::optional<GuildSnapshot> guildSnapshot;
};
// On the event bus, for any club.
struct GuildUpdatedEvent {
    std::string guildId;
};

class GuildServiceApi {
public:
    using Info = std::shared_ptr<GuildInfo>;
    using Summary = std::shared_ptr<GuildSummary>;
    using Season = std::shared_ptr<GuildLeagueSeason>;
    using Entries = std::vector<GuildLeaderboardEntry>;
    using Flight = std::pair<std::optional<int>, const TournamentConfigItem::RewardTierConfig*>;
    virtual ~GuildServiceApi() = default;

    // ---- clubs ----

    virtual Promise<std::vector<Summary>> getOpenGuilds(const GuildSearchParams& terms) = 0;
    virtual Promise<Info> getGuildInfo(const std::string& guildId) = 0;
    virtual Promise<Summary> getGuildSummary(const std::string& guildId) = 0;  // fetched together with others
    virtual void invalidateGuildInfo(const std::string& id) = 0;               // its summary too
    virtual Promise<UserSummary::UserGuildSummary> getUserGuildSummary(const std::string& userId) = 0;
    virtual bool isUserInGuild() const = 0;
    static bool isBotClub(const std::string& guildId) { return guildId.starts_with("bot:"); }
    virtual int getGuildCreateCost() const = 0;
    virtual int getGuildMaxMembers() const = 0;
    virtual int getGuildBenchWarmerThreshold() const = 0;

    // ---- actions ----

    virtual Promise<> checkGuildName(const std::string& guildName) = 0;
    virtual Promise<std::string> createGuild(const GuildSettings& config) = 0;  // its id
    virtual Promise<Info> joinGuild(const std::string& guildId) = 0;            // a refusal's message is its code
    virtual Promise<> leaveGuild(const std::string& guildId) = 0;
    virtual Promise<> submitGuildApplication(const std::string& guildId) = 0;
    virtual Promise<> resolveGuildApplication(const std::string& userId, bool accepted) = 0;
    virtual Promise<bool> inviteToGuild(const std::string& userId) = 0;  // tells the player how it went; never rejects
    virtual Promise<> resolveGuildInvitation(const std::string& guildId, bool accepted) = 0;
    virtual Promise<> updateGuildMemberRole(const std::string& targetUserId, GuildRole newRole) = 0;
    virtual Promise<> kickGuildMember(const std::string& userId) = 0;
    virtual Promise<> modifyGuildSettings(const GuildSettings& guildSettings) = 0;
    virtual Promise<> sendGuildMessage(const std::string& messageBody) = 0;
    virtual Promise<> dismissGuildMessage(const std::string& messageId) = 0;

    // ---- seasons and boards ----

    virtual Promise<std::string> getActiveGuildLeagueSeasonId() = 0;
    virtual Promise<Season> getGuildLeagueSeason(const std::string& guildLeagueSeasonId) = 0;
    virtual Promise<Season> getGuildLeagueSeasonConfigWithGuildId(
        const std::string& guildId) = 0;  // of its active league
    static std::string getSeasonStageIdFromDebugId(const std::string& seasonStageId);
    virtual Promise<std::shared_ptr<GuildLeague>> getGuildLeague(const std::string& guildLeagueId) = 0;
    virtual void invalidateGuildLeague(const std::string& guildLeagueId) = 0;
    virtual Promise<int> getTourProThreePromotionPointThreshold(
        const std::string& guildLeagueSeasonId) = 0;  // 0 on failure
    virtual Promise<std::vector<LeagueScoreSnapshot>> getLeagueScoreSnapshots(
        const std::string& guildLeagueSeasonId) = 0;
    virtual Promise<Entries> getGuildCorvaneLeaderboard(const std::string& guildLeagueSeasonId) = 0;
    virtual Promise<Entries> getGuildLeagueLeaderboardEntries(LeaderboardScope scope,
                                                              const std::string& guildLeagueSeasonId,
                                                              const std::vector<std::string>& guildIds) = 0;
    virtual Promise<GuildLeaderboardResult> getGuildLeagueLeaderboard(LeaderboardScope scope,
                                                                      const std::string& guildSeasonId,
                                                                      const std::string& guildId) = 0;
    // An empty entry where nobody leads.
    virtual Promise<GuildLeaderboardEntry> getDivisionLeaderCommand(LeaderboardScope scope,
                                                                    const std::string& guildLeagueSeasonId,
                                                                    int division) = 0;

    // ---- what a result earns the player's club ----

    virtual Promise<int> getUserGuildLeagueSeasonPointsFromGameId(const std::string& gameId, int rank,
                                                                  GameType gameType) = 0;
    virtual Promise<int> getUserGuildLeagueSeasonPoints(DivisionType divisionType, int rank, GameType gameType,
                                                        int maxParticipants, float guildPointsMultiplier,
                                                        float guildBonusPointsMultiplier) = 0;
    virtual Promise<bool> hasAnyClubPointsForGameType(DivisionType divisionType, GameType gameType) = 0;
    // The tier of prizes for a cohort, and its index. None when the tournament lacks that division.
    static std::optional<Flight> getFlight(DivisionType divisionType, int cohortTier,
                                           const TournamentConfigItem& tournament);

    // ---- how things stood when he last looked; kept on the device ----

    virtual void saveGuildSnapshot(const GuildInfo& guild) = 0;
    virtual std::optional<GuildSnapshot> getGuildSnapshot() const = 0;
    // Without an entry the league is forgotten. Ten leagues are kept.
    virtual void saveGuildLeaderboardEntrySnapshot(const std::string& guildLeagueId,
                                                   const GuildLeague::LeaderboardEntry* entry) = 0;
    virtual std::optional<GuildLeaderboardEntrySnapshot> getGuildLeaderboardEntrySnapshot(
        const std::string& guildLeagueId) const = 0;

    // ---- names and pictures; no location at all stands for any ----

    static std::shared_ptr<Sprite> getGuildDivisionSprite(int division);
    static std::string getLocalizedGuildDivisionName(int division);
    static const std::vector<std::string>& getClubLocations() { return clubLocations(); }
    static std::vector<std::string> translatedClubLocations();
    static std::optional<std::string> getTranslatedClubLocation(const std::optional<std::string>& clubLocation);
    virtual Promise<std::shared_ptr<Sprite>> getClubLocationSprite(const std::optional<std::string>& clubLocation) = 0;
};
