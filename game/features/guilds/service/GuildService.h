// Fetches and caches clubs, sends the player's actions, and follows his club in sideband data and on the topic.
// The points that a result earns are reckoned in GuildSeasonPoints.cpp.
#pragma once
#include "game/core/caches/Cache.h"
#include "game/features/guilds/api/GuildServiceApi.h"
#include "game/online/FeatureService.h"

class GuildService : public FeatureService, public GuildServiceApi {
public:
    GuildService();

    Promise<std::vector<Summary>> getOpenGuilds(const GuildSearchParams& terms) override;
    // Fails for an empty id. The shared pointer may be the very object in the cache, up to five
    // minutes old unless something invalidated it.
    Promise<Info> getGuildInfo(const std::string& guildId) override;
    Promise<Summary> getGuildSummary(const std::string& guildId) override;
    // Takes effect on the next request only: nothing is fetched here and no event is published.
    void invalidateGuildInfo(const std::string& id) override;
    Promise<UserSummary::UserGuildSummary> getUserGuildSummary(const std::string& userId) override;
    bool isUserInGuild() const override;
    int getGuildCreateCost() const override;
    int getGuildMaxMembers() const override;
    int getGuildBenchWarmerThreshold() const override;

    Promise<> checkGuildName(const std::string& guildName) override;
    Promise<std::string> createGuild(const GuildSettings& config) override;
    // On success the joined guild is also in the cache, so a following `getGuildInfo` can be
    // answered at once.
    Promise<Info> joinGuild(const std::string& guildId) override;
    Promise<> leaveGuild(const std::string& guildId) override;
    Promise<> submitGuildApplication(const std::string& guildId) override;
    Promise<> resolveGuildApplication(const std::string& userId, bool accepted) override;
    // False covers both a refusal and a failed command, and the player is told of a refusal by a
    // notice, so callers needn't show one.
    Promise<bool> inviteToGuild(const std::string& userId) override;
    Promise<> resolveGuildInvitation(const std::string& guildId, bool accepted) override;
    Promise<> updateGuildMemberRole(const std::string& targetUserId, GuildRole newRole) override;
    Promise<> kickGuildMember(const std::string& userId) override;
    Promise<> modifyGuildSettings(const GuildSettings& guildSettings) override;
    Promise<> sendGuildMessage(const std::string& messageBody) override;
    Promise<> dismissGuildMessage(const std::string& messageId) override;

    Promise<std::string> getActiveGuildLeagueSeasonId() override;
    Promise<Season> getGuildLeagueSeason(const std::string& guildLeagueSeasonId) override;
    // Fails for an empty guild id and for a guild without an active league.
    Promise<Season> getGuildLeagueSeasonConfigWithGuildId(const std::string& guildId) override;
    Promise<std::shared_ptr<GuildLeague>> getGuildLeague(const std::string& guildLeagueId) override;
    void invalidateGuildLeague(const std::string& guildLeagueId) override;
    // Gives 0 when the threshold couldn't be fetched, so 0 doesn't prove that the server sent that
    // number.
    Promise<int> getTourProThreePromotionPointThreshold(const std::string& guildLeagueSeasonId) override;
    Promise<std::vector<LeagueScoreSnapshot>> getLeagueScoreSnapshots(const std::string& guildLeagueSeasonId) override;
    Promise<Entries> getGuildCorvaneLeaderboard(const std::string& guildLeagueSeasonId) override;
    Promise<Entries> getGuildLeagueLeaderboardEntries(LeaderboardScope scope, const std::string& guildLeagueSeasonId,
                                                      const std::vector<std::string>& guildIds) override;
    Promise<GuildLeaderboardResult> getGuildLeagueLeaderboard(LeaderboardScope scope, const std::string& guildSeasonId,
                                                              const std::string& guildId) override;
    // Despite its name it returns the leading entry, not a command; a default entry means that the
    // division has none.
    Promise<GuildLeaderboardEntry> getDivisionLeaderCommand(LeaderboardScope scope,
                                                            const std::string& guildLeagueSeasonId,
                                                            int division) override;

    Promise<int> getUserGuildLeagueSeasonPointsFromGameId(const std::string& gameId, int rank,
                                                          GameType gameType) override;
    Promise<int> getUserGuildLeagueSeasonPoints(DivisionType divisionType, int rank, GameType gameType,
                                                int maxParticipants, float guildPointsMultiplier,
                                                float guildBonusPointsMultiplier) override;
    Promise<bool> hasAnyClubPointsForGameType(DivisionType divisionType, GameType gameType) override;

    void saveGuildSnapshot(const GuildInfo& guild) override;
    std::optional<GuildSnapshot> getGuildSnapshot() const override;
    // A null `entry` removes what was stored for the league. The entry is only read during the
    // call, so the caller keeps ownership.
    void saveGuildLeaderboardEntrySnapshot(const std::string& guildLeagueId,
                                           const GuildLeague::LeaderboardEntry* entry) override;
    std::optional<GuildLeaderboardEntrySnapshot> getGuildLeaderboardEntrySnapshot(
        const std::string& guildLeagueId) const override;

    Promise<std::shared_ptr<Sprite>> getClubLocationSprite(const std::optional<std::string>& clubLocation) override;

private:
    // Shape of the caches below, each with a string key. The pointers are null until the
    // constructor has built them.
    template<class V>
    using ById = std::shared_ptr<ICache<std::string, V>>;
    template<class V>
    ById<V> cacheOf(Promise<V> (GuildService::*load)(const std::string&), std::optional<Duration> timeToLive,
                    int maxEntries);

    Promise<Info> loadInfo(const std::string& guildId);
    // Differs from the other loaders, which take one key and return a promise: the cache passes a
    // set of ids with a promise for the whole map, and the loader must settle it.
    void loadSummaries(const OrderedSet<std::string>& guildIds, Promise<OrderedMap<std::string, Summary>> promise);
    Promise<Season> loadSeason(const std::string& seasonId);
    Promise<std::shared_ptr<GuildLeague>> loadLeague(const std::string& leagueId);
    Promise<std::vector<LeagueScoreSnapshot>> loadAverageScores(const std::string& seasonId);
    Promise<int> loadPromotionThreshold(const std::string& seasonId);
    Promise<Entries> loadCorvaneLeaderboard(const std::string& seasonId);
    // The key is the JSON text made by `getDivisionLeaderCommand`, not an id.
    Promise<GuildLeaderboardEntry> loadDivisionLeader(const std::string& key);

    // `user` still holds the old data on entry; the method itself replaces it with `next`, which
    // must not be null.
    void handleUserData(User& user, const std::shared_ptr<GuildUserData>& next);
    void handleGuildChanged(const std::string& guildId);
    void invalidateOwnLeague(const std::string& guildId);
    void readSettings(const GlobalGameData& data);
    // Static, so that callbacks which outlast a command can use it without capturing the service.
    static void invalidateUser(const std::string& userId);
    static std::optional<std::string> activeGuild();

    Promise<int> tournamentPoints(const std::string& tournamentId, DivisionType divisionType, int rank);
    Promise<int> battlePoints(const std::string& battleId, DivisionType divisionType, int rank);
    static bool isOutsideDivisions(const GuildLeagueSeason& season, DivisionType divisionType, GameType gameType);

    // By guild id. `joinGuild` writes to it directly, apart from the loader.
    ById<Info> guildInfoCache;
    // By guild id like the one above, but filled in batches; `invalidateGuildInfo` keeps the two
    // in step.
    ById<Summary> guildSummaryCache;
    // By season id. Entries don't expire by age, and the limit of 14 bounds their number.
    ById<Season> guildLeagueConfigCache;
    // By league id, which isn't the season id: a player's league record carries both.
    ById<std::shared_ptr<GuildLeague>> guildLeagueCache;
    // By season id, with the shortest life of all these caches, 30 seconds.
    ById<std::vector<LeagueScoreSnapshot>> guildLeagueAverageScoresCache;
    // By season id. A push about the player's own guild drops the entry for his season before its
    // minute is over.
    ById<int> guildTourProThreePromotionPointThreshold;
    // By season id, for up to five hours, though loading a division leader drops that season's
    // board sooner.
    ById<Entries> guildCorvaneLeaderboardCache;
    ById<GuildLeaderboardEntry> guildTopDivisionLeaderCache;  // by the command's parameters, as JSON
    std::optional<int> guildMaxMembers, guildCreateCost, guildBenchWarmerThreshold;  // each is read once
};
