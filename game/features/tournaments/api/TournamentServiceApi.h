// The schedule of tournaments, the player's entries and plays, their standings and the prizes that wait for him.
// Look-ups give null or none for what isn't there.
#pragma once
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/async/Promise.h"
#include "engine/base/Exception.h"
#include "game/core/events/EventHubChannel.h"
#include "game/features/leaderboards/api/LeaderboardSpan.h"
#include "game/features/tournaments/api/TournamentInfo.h"
#include "game/features/tournaments/api/TournamentLeaderboard.h"
#include "game/features/tournaments/api/TournamentUserShotTakenAction.h"

struct MatchInfo;
struct StoreItemDefn;
struct TournamentChallengePlayerShotEvent;
struct TournamentMatchEvent;
struct TournamentMatchSession;
struct TournamentRewardGrant;
struct TournamentStageRewardGrant;

using Tournaments = std::vector<std::shared_ptr<TournamentInfo>>;

struct TournamentScheduleUpdatedEvent : EventHubEvent {
    Tournaments scheduledTournaments;  // those that he may see
};

// The play has started or ended, or one of its challenges.
struct TournamentMatchSessionUpdatedEvent : EventHubEvent {
    std::shared_ptr<TournamentMatchEvent> matchEvent;
};

struct TournamentShotEvent : EventHubEvent {
    std::shared_ptr<TournamentChallengePlayerShotEvent> shotEvent;
};

struct TournamentUserDataUpdatedEvent : EventHubEvent {};

// The server doesn't know it, or not any longer.
struct UnknownTournament : Exception {
    using Exception::Exception;
};

struct PlayTournamentResult {
    std::string tournamentInstanceId;
    std::shared_ptr<MatchInfo> matchInfo;
};

// The picture's address with "_background" or "_badge" before its ending; empty without one.
std::string getTournamentImage(const std::string& imageUrl, const std::string& imageSuffix);

class TournamentServiceApi {
public:
    using Config = std::shared_ptr<TournamentConfigItem>;
    using Entry = std::optional<TournamentUserData::TournamentEntry>;
    using Shot = TournamentUserShotTakenAction;
    virtual ~TournamentServiceApi() = default;

    // ---- the schedule ----

    virtual bool doesTournamentExist(const std::string& tournamentId) const = 0;  // among those that he may see
    virtual const Tournaments& getUnFilteredScheduledTournaments() const = 0;
    virtual std::shared_ptr<TournamentInfo> getTournamentFromUnfilteredSchedule(
        const std::string& tournamentId) const = 0;
    virtual Tournaments getActiveUserTournaments() const = 0;  // in which he has a play open
    virtual Tournaments getJoineableTournaments() const = 0;
    virtual Tournaments getTournamentsUnlockedBy(const std::string& tournamentId) const = 0;
    // None for a tournament that requires nothing.
    virtual std::optional<bool> isQualifiedForTournament(const std::string& tournamentId) const = 0;
    virtual DivisionType getMaxEligibleDivision() const = 0;
    static const auto& getEligibleDivisions(const TournamentInfo& tournament) { return tournament.config->divisions; }
    // Both fetch a tournament that isn't on the schedule; the second also its prizes, scaled to his cohort.
    virtual Promise<Config> getTournamentConfig(const std::string& tournamentId) = 0;
    virtual Promise<Config> getTournamentRewardsAndUpdateConfigIfNeeded(const std::string& tournamentId) = 0;

    virtual Entry getActiveUserTournamentEntry(const std::string& tournamentId) const = 0;
    virtual Entry getCompletedUserTournamentEntry(const std::string& tournamentId) const = 0;
    virtual Entry getUserTournamentEntry(const std::string& tournamentId) const = 0;  // either

    // ---- entering: first the payment, then for a buy-back `rejoinTournament`, then `playEvent` ----

    virtual std::shared_ptr<StoreItemDefn> getStoreItem(float price) const = 0;  // an entry for real money
    virtual bool isRoundFreeForUser(const CurrencyPrice& currencyPrice) const = 0;
    // Resolves when he has what it costs, which only the server takes. When he backs out, or has been told why he
    // can't pay, it rejects with a `NonFatalException`.
    virtual Promise<> processTournamentPayment(CurrencyPrice currencyPrice, bool showEquipScreenBeforeEntry = true) = 0;
    virtual Promise<> rejoinTournament(const std::string& tournamentId) = 0;
    virtual Promise<PlayTournamentResult> playEvent(const std::string& tournamentId, DivisionType division,
                                                    int replayNumber, bool useTicket, int stageSelected,
                                                    bool isBuyingBack) = 0;
    virtual Promise<PlayTournamentResult> resumeEvent(const std::string& tournamentId, DivisionType division,
                                                      int stageIndex) = 0;

    // ---- playing: a send tells whether the server took it, and false when nothing was sent ----

    virtual std::shared_ptr<TournamentMatchSession> getCurrentMatchSession() const = 0;  // stays after the play
    virtual std::shared_ptr<Shot> getShotTakenAction(const std::string& cueBallId, Shot::ShotResult result,
                                                     Shot::ShotData shotData, Shot::ShotScore shotScore,
                                                     const Shot::EndState& endState, double shotSettleTime,
                                                     const Shot::ShotStats& shotStats) const = 0;
    virtual Promise<bool> sendShotTakenAction(std::shared_ptr<Shot> shotTakenAction) = 0;
    virtual Promise<bool> sendAimOrCueBallUpdatedActionIfNeeded(const std::string& cueBallId) = 0;
    virtual void exitEvent(const std::string& tournamentId) = 0;  // the play stays open
    virtual Promise<bool> forfeitTournamentMatch(const std::string& tournamentId) = 0;

    // ---- standings ----

    // The board of his own instance; kept until it is invalidated.
    virtual Promise<std::shared_ptr<TournamentLeaderboard>> getTournamentLeaderboard(const std::string& tournamentId,
                                                                                     std::optional<int> stageIndex) = 0;
    // His row; kept for six minutes, and fetched together with others.
    virtual Promise<std::optional<TournamentLeaderboard::Entry>> getTournamentEntry(
        const std::string& tournamentInstanceId) = 0;
    virtual void invalidateLeaderboardCaches(const std::string& tournamentInstanceId,
                                             std::optional<int> stageIndex) = 0;
    virtual Promise<TournamentLeaderboardResult> getLeaderboard(LeaderboardSpan leaderboardSpan) = 0;

    // ---- prizes that wait ----

    // `checkForBagType`: only if it holds a case.
    virtual std::shared_ptr<TournamentRewardGrant> getPendingRewardGrant(std::int64_t rewardDefnId,
                                                                         bool checkForBagType) const = 0;
    virtual std::shared_ptr<TournamentStageRewardGrant> getPendingStageRewardGrant() const = 0;  // the last
    // Without an id, of all tournaments.
    virtual std::vector<std::shared_ptr<TournamentStageRewardGrant>> getPendingStageRewardGrants(
        const std::string& tournamentId) const = 0;
    virtual std::vector<std::int64_t> getPendingStageRewardGrantIds(const std::string& tournamentId) const = 0;
    virtual Entry getNextTournamentStandingsToDisplay() const = 0;
    // Whoever claims a grant notes it here first, so that none is shown twice.
    virtual std::set<std::int64_t>& claimedTournamentGrants() = 0;
};
