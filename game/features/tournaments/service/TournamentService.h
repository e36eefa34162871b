// The one owner of what the client knows of tournaments. Its plays, payments and standings have a source each.
#pragma once
#include "game/core/caches/Cache.h"
#include "game/core/collections/Pair.h"
#include "game/features/match/api/MatchEvent.h"
#include "game/features/tournaments/api/TournamentServiceApi.h"
#include "game/features/tournaments/service/TournamentAnalytics.h"
#include "game/online/FeatureService.h"
#include "game/online/RewardTables.h"

// Keeps the schedule, the current match session, the caches of standings and the ids of claimed
// prizes in one object, which screens reach through TournamentServiceApi. Standings are asked for
// by tournament id or by instance id: the player's entry leads from the one to the other, and the
// caches ask the server for what they don't hold. buildCaches has to run before the first such
// request, as both cache pointers start out null. Pending prizes are read afresh from
// RewardServiceApi at each call; what is kept of prizes is the set of claimed ids, which callers
// change through a reference.
class TournamentService : public FeatureService, public TournamentServiceApi {
public:
    TournamentService();

    bool doesTournamentExist(const std::string& tournamentId) const override;
    const Tournaments& getUnFilteredScheduledTournaments() const override;
    std::shared_ptr<TournamentInfo> getTournamentFromUnfilteredSchedule(const std::string& tournamentId) const override;
    Tournaments getActiveUserTournaments() const override;
    Tournaments getJoineableTournaments() const override;
    Tournaments getTournamentsUnlockedBy(const std::string& tournamentId) const override;
    std::optional<bool> isQualifiedForTournament(const std::string& tournamentId) const override;
    DivisionType getMaxEligibleDivision() const override;
    Promise<Config> getTournamentConfig(const std::string& tournamentId) override;
    Promise<Config> getTournamentRewardsAndUpdateConfigIfNeeded(const std::string& tournamentId) override;
    Entry getActiveUserTournamentEntry(const std::string& tournamentId) const override;
    Entry getCompletedUserTournamentEntry(const std::string& tournamentId) const override;
    Entry getUserTournamentEntry(const std::string& tournamentId) const override;
    std::shared_ptr<StoreItemDefn> getStoreItem(float price) const override;
    bool isRoundFreeForUser(const CurrencyPrice& currencyPrice) const override;
    Promise<> processTournamentPayment(CurrencyPrice currencyPrice, bool showEquipScreenBeforeEntry) override;
    Promise<> rejoinTournament(const std::string& tournamentId) override;
    Promise<PlayTournamentResult> playEvent(const std::string& tournamentId, DivisionType division, int replayNumber,
                                            bool useTicket, int stageSelected, bool isBuyingBack) override;
    Promise<PlayTournamentResult> resumeEvent(const std::string& tournamentId, DivisionType division,
                                              int stageIndex) override;
    std::shared_ptr<TournamentMatchSession> getCurrentMatchSession() const override;
    std::shared_ptr<Shot> getShotTakenAction(const std::string& cueBallId, Shot::ShotResult result,
                                             Shot::ShotData shotData, Shot::ShotScore shotScore,
                                             const Shot::EndState& endState, double shotSettleTime,
                                             const Shot::ShotStats& shotStats) const override;
    Promise<bool> sendShotTakenAction(std::shared_ptr<Shot> shotTakenAction) override;
    Promise<bool> sendAimOrCueBallUpdatedActionIfNeeded(const std::string& cueBallId) override;
    void exitEvent(const std::string& tournamentId) override;
    Promise<bool> forfeitTournamentMatch(const std::string& tournamentId) override;
    // Takes the id of the tournament, not of the instance; the player's own entry supplies the
    // latter. Without an entry the promise is rejected and the server isn't asked.
    Promise<std::shared_ptr<TournamentLeaderboard>> getTournamentLeaderboard(const std::string& tournamentId,
                                                                             std::optional<int> stageIndex) override;
    // Takes the instance id, unlike getTournamentLeaderboard. The promise yields an empty optional
    // when the server names no entry for that instance, so a caller has to check before use.
    Promise<std::optional<TournamentLeaderboard::Entry>> getTournamentEntry(
        const std::string& tournamentInstanceId) override;
    // Drops the one board with exactly this instance and stage, and the row of the instance. After
    // a call with stage 2, the boards of stage 1 and of no stage stay cached, so each one that has
    // changed needs its own call.
    void invalidateLeaderboardCaches(const std::string& tournamentInstanceId, std::optional<int> stageIndex) override;
    // Goes to the server at every call; neither cache takes part.
    Promise<TournamentLeaderboardResult> getLeaderboard(LeaderboardSpan leaderboardSpan) override;
    // With checkForBagType, a matching grant that has no mystery bag to claim yields null, just as
    // if there were no grant.
    std::shared_ptr<TournamentRewardGrant> getPendingRewardGrant(std::int64_t rewardDefnId,
                                                                 bool checkForBagType) const override;
    std::shared_ptr<TournamentStageRewardGrant> getPendingStageRewardGrant() const override;
    // An empty id stands for all tournaments.
    std::vector<std::shared_ptr<TournamentStageRewardGrant>> getPendingStageRewardGrants(
        const std::string& tournamentId) const override;
    std::vector<std::int64_t> getPendingStageRewardGrantIds(const std::string& tournamentId) const override;
    Entry getNextTournamentStandingsToDisplay() const override;
    // Hands out the set itself. The rewards processor inserts a grant's id and goes on only when
    // it was new; a caller working on a copy would lose that guard.
    std::set<std::int64_t>& claimedTournamentGrants() override;

private:
    using Info = std::shared_ptr<TournamentInfo>;
    using Division = std::shared_ptr<TournamentConfigItem::DivisionConfig>;
    using Row = std::optional<TournamentLeaderboard::Entry>;
    using BoardKey = Pair<std::string, int>;  // the instance, and the stage or -1

    void takeSchedule(const Tournaments& schedule);
    bool tournamentPassesScheduleFilter(const TournamentInfo& tournament) const;
    void updateUserHiddenTournamentIds();
    Promise<Info> getTournamentInfo(const std::string& tournamentId);
    Promise<> updateConfigIfNeeded(Info tournament);

    void publishPlays();
    // Throws when he may see no such tournament, or it has no such division.
    std::pair<Config, Division> scheduledDivision(const std::string& tournamentId, DivisionType type) const;
    void startSession(std::shared_ptr<MatchInfo> matchInfo, Config config, Division division, int stageIndex,
                      TournamentAnalytics::Start how);
    void reportStart();
    void stopFollowingMatch();
    void handleMatchEvent(const std::shared_ptr<MatchEvent>& event);

    Promise<> securePayment(const CurrencyPrice& price);
    Promise<> confirmEquipment(const CurrencyPrice& price);

    void buildCaches();

    Tournaments scheduledTournaments, unFilteredScheduledTournaments;
    RewardTables<TournamentConfigItem> rewardTables;
    std::shared_ptr<TournamentMatchSession> currentMatchSession;
    bool isFollowingMatch = false;
    std::optional<TournamentAnalytics::Start> unreportedStart;
    // Boards by instance and stage: stage 2 of instance "a" has the key {"a", 2}, the board asked
    // for without a stage {"a", -1}. Loader and invalidation both rely on -1, so no real stage may
    // be negative.
    std::shared_ptr<ICache<BoardKey, std::shared_ptr<TournamentLeaderboard>>> tournamentLeaderboardCache;
    std::shared_ptr<ICache<std::string, Row>> tournamentEntryCache;
    std::set<std::int64_t> claimedGrantIds;
};
