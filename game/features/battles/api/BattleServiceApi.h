// Battles: scheduled events in which a field of players goes through stages, and only the best of each go on.
// Look-ups give null or none for what isn't there.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/async/Promise.h"
#include "engine/base/Exception.h"
#include "game/features/battles/api/BattleInfo.h"
#include "game/features/battles/api/BattleLeaderboardEntry.h"
#include "game/features/battles/api/BattleUserData.h"
#include "game/features/leaderboards/api/LeaderboardSpan.h"
#include "game/features/match/api/MatchServiceApi.h"
#include "game/online/models/CurrencyPrice.h"

struct BattleMatchSession;
struct BattleRewardGrant;
struct BattleShotReport;
struct BattleStageRankingUpdatedEvent;
struct PoolBattleUserShotAction;
struct ShotSimResults;
struct StoreItemDefn;

struct BattleScheduleUpdatedEvent : EventHubEvent {
    std::vector<std::shared_ptr<BattleInfo>> scheduledBattles;
};

struct BattleMatchSessionUpdatedEvent : EventHubEvent {
    std::shared_ptr<BattleMatchSession> matchSession;
    std::vector<std::shared_ptr<MatchEvent>> matchEvents;  // the new ones; for a new subscriber all so far
};

struct BattleUserStageRankingUpdatedEvent : EventHubEvent {
    std::shared_ptr<BattleStageRankingUpdatedEvent> battleStageRankingUpdatedEvent;  // null before the first
};

// These two on the event bus.
struct BattlePlayerCountUpdatedEvent {
    std::string battleId;
    int playerCount = 0;
};
struct PoolBattleUserShotEvent {
    std::shared_ptr<PoolBattleUserShotAction> action;
};

struct PlayBattleResult {
    std::string battleId;
    std::shared_ptr<MatchInfo> matchInfo;
};

// Its message is the name of its code.
class BattleException : public Exception {
public:
    enum class ErrorCode { BATTLE_ALREADY_STARTED, CANT_CANCEL, UNKOWN };
    explicit BattleException(ErrorCode errorCode, std::exception_ptr inner = {})
        : Exception(names[static_cast<int>(errorCode)], std::move(inner)), errorCode(errorCode) {}
    const ErrorCode errorCode;

private:
    static constexpr const char* names[] = {"BATTLE_ALREADY_STARTED", "CANT_CANCEL", "UNKOWN"};
};

class BattleServiceApi {
public:
    using Entry = std::optional<BattleUserData::BattleEntry>;
    virtual ~BattleServiceApi() = default;

    // ---- the schedule ----

    // Resolves when the server has settled the battles that ended while he was away.
    virtual Promise<> initialBattleProcessingCompletedPromise() const = 0;
    virtual DivisionType getMaxEligibleDivision() const = 0;
    virtual std::vector<std::shared_ptr<BattleConfig::DivisionConfig>> getEligibleDivisions() const = 0;
    virtual Promise<std::shared_ptr<BattleInfo>> getBattleInfo(const std::string& battleId) = 0;
    virtual Promise<std::shared_ptr<BattleConfig>> getBattleRewardsAndUpdateConfigIfNeeded(
        const std::string& battleId) = 0;
    virtual Promise<BattleLeaderboardResult> getLeaderboard(LeaderboardSpan span) = 0;

    // ---- his entries ----

    virtual std::shared_ptr<StoreItemDefn> getStoreItem(float price) const = 0;  // an entry for real money
    virtual bool isFreeForUser(const CurrencyPrice& price) const = 0;
    // A refusal is a `BattleException`.
    virtual Promise<BattleUserData::BattleEntry> joinEvent(const std::string& battleId, DivisionType division,
                                                           CurrencyType currency) = 0;
    virtual Promise<bool> cancelEvent(const std::string& battleId) = 0;  // false when the server won't let him
    virtual Entry getActiveUserBattleEntry(const std::string& battleId) const = 0;
    virtual Entry getCompletedUserBattleEntry(const std::string& battleId) const = 0;
    virtual Entry getUserBattleEntry(const std::string& battleId) const = 0;  // either
    virtual std::optional<std::string> getBattleMatchId(const std::string& battleId) const = 0;
    virtual bool isUserEliminated(const std::string& battleId,
                                  const std::optional<BattleUserData::ActiveMatchData>& activeMatch) const = 0;

    // ---- playing: a send tells whether the server took it, and false when nothing was sent ----

    virtual Promise<PlayBattleResult> playJoinedEvent(const std::string& battleId) = 0;
    virtual std::shared_ptr<BattleMatchSession> getCurrentMatchSession() const = 0;  // stays after the match
    virtual Promise<bool> sendShotTakenAction(const std::string& cueBallId, int stageIndex,
                                              const BattleShotReport& report,
                                              const ShotSimResults* simulationResults) = 0;
    // A shot whose balls still roll counts by this report if he leaves, or the game ends, before it is sent.
    virtual void keepShot(const std::string& cueBallId, int stageIndex, const BattleShotReport& foreseen,
                          const ShotSimResults& simulationResults) = 0;
    // Once for each stage and cue ball, until it is reset.
    virtual Promise<bool> sendAimOrCueBallUpdatedActionIfNeeded(const std::string& cueBallId, int stageIndex) = 0;
    virtual void resetConsumedCueBallStage() = 0;
    virtual void exitMatch(const std::string& matchId) = 0;
    // The server sends a match's events from its first subscriber on, until the last one is removed.
    virtual void addBattleMatchEventsSubscriber(const std::string& matchId, const Owner& subscriber,
                                                MatchServiceApi::EventHandler handler) = 0;
    virtual void removeBattleMatchEventsSubscriber(const std::string& matchId, const Owner& subscriber) = 0;

    // ---- prizes ----

    // The grant joins those that wait to be claimed.
    virtual Promise<std::shared_ptr<BattleRewardGrant>> generateBattleRewardGrant(const std::string& battleId) = 0;
    // `checkForBag`: only if it holds a case.
    virtual std::shared_ptr<BattleRewardGrant> getPendingRewardGrant(std::int64_t rewardDefnId,
                                                                     bool checkForBag) const = 0;
    virtual Entry getNextBattleStandingsToDisplay() const = 0;
};
