// Keeps the schedule of battles and the player's entries. BattleMatch.cpp follows the match that he plays.
#pragma once
#include <set>

#include "game/features/battles/api/BattleMatchEvents.h"
#include "game/features/battles/api/BattleServiceApi.h"
#include "game/features/match/api/MatchSubscribers.h"
#include "game/online/FeatureService.h"
#include "game/online/RewardTables.h"

// Holds the battle schedule, the reward tables and the session of the match being played, and
// offers them to the screens through BattleServiceApi. Calls that have to wait, such as joining a
// battle or playing in it, return a Promise; plain lookups return their value directly. During a
// match the screens pass in shots and aim by cue ball id and stage index, while the private
// handlers take the match's events: its start, the start of a stage and the results of a stage.
class BattleService : public FeatureService, public BattleServiceApi {
public:
    BattleService();

    Promise<> initialBattleProcessingCompletedPromise() const override;
    DivisionType getMaxEligibleDivision() const override;
    std::vector<std::shared_ptr<BattleConfig::DivisionConfig>> getEligibleDivisions() const override;
    Promise<std::shared_ptr<BattleInfo>> getBattleInfo(const std::string& battleId) override;
    Promise<std::shared_ptr<BattleConfig>> getBattleRewardsAndUpdateConfigIfNeeded(
        const std::string& battleId) override;
    Promise<BattleLeaderboardResult> getLeaderboard(LeaderboardSpan span) override;
    std::shared_ptr<StoreItemDefn> getStoreItem(float price) const override;
    bool isFreeForUser(const CurrencyPrice& price) const override;
    Promise<BattleUserData::BattleEntry> joinEvent(const std::string& battleId, DivisionType division,
                                                   CurrencyType currency) override;
    Promise<bool> cancelEvent(const std::string& battleId) override;
    // An Entry can be empty, so test it before reading through it, as the reward code does with
    // getNextBattleStandingsToDisplay.
    Entry getActiveUserBattleEntry(const std::string& battleId) const override;
    Entry getCompletedUserBattleEntry(const std::string& battleId) const override;
    Entry getUserBattleEntry(const std::string& battleId) const override;
    std::optional<std::string> getBattleMatchId(const std::string& battleId) const override;
    // activeMatch may be nullopt, for a caller that has no match data to give.
    bool isUserEliminated(const std::string& battleId,
                          const std::optional<BattleUserData::ActiveMatchData>& activeMatch) const override;
    Promise<PlayBattleResult> playJoinedEvent(const std::string& battleId) override;
    // Null without a session. The menus take a session whose battle has the running battle's id as
    // proof that he has been at its table, and then don't ask him to return.
    std::shared_ptr<BattleMatchSession> getCurrentMatchSession() const override;
    // The results come by pointer, so a shot can be sent without them; keepShot takes a reference
    // and needs them.
    Promise<bool> sendShotTakenAction(const std::string& cueBallId, int stageIndex, const BattleShotReport& report,
                                      const ShotSimResults* simulationResults) override;
    void keepShot(const std::string& cueBallId, int stageIndex, const BattleShotReport& foreseen,
                  const ShotSimResults& simulationResults) override;
    Promise<bool> sendAimOrCueBallUpdatedActionIfNeeded(const std::string& cueBallId, int stageIndex) override;
    void resetConsumedCueBallStage() override;
    void exitMatch(const std::string& matchId) override;
    void addBattleMatchEventsSubscriber(const std::string& matchId, const Owner& subscriber,
                                        MatchServiceApi::EventHandler handler) override;
    // Takes the same pair of match id and subscriber that was given when the handler was added.
    void removeBattleMatchEventsSubscriber(const std::string& matchId, const Owner& subscriber) override;
    Promise<std::shared_ptr<BattleRewardGrant>> generateBattleRewardGrant(const std::string& battleId) override;
    std::shared_ptr<BattleRewardGrant> getPendingRewardGrant(std::int64_t rewardDefnId,
                                                             bool checkForBag) const override;
    Entry getNextBattleStandingsToDisplay() const override;

private:
    using Battles = std::vector<std::shared_ptr<BattleInfo>>;

    void takeSchedule(const Battles& schedule);
    // Throws when the schedule has no such battle, or it has no such division.
    std::shared_ptr<BattleConfig::DivisionConfig> scheduledDivision(const std::string& battleId,
                                                                    DivisionType type) const;

    void followMatches();
    void handleMatchEvents(const MatchEvents& events);
    void handleMatchStarted(const BattleMatchStartedEvent& event);
    void handleStageStarted(const BattleStageStartedEvent& event);
    void handleStageResults(const BattleStageResultsEvent& event);
    void eliminateUnless(bool goesOn);
    // Const, so it can't put the new action into rollingShot: keeping it is up to the caller.
    std::shared_ptr<PoolBattleUserShotAction> shotOf(const std::string& cueBallId, int stageIndex,
                                                     const BattleShotReport& report,
                                                     const ShotSimResults* simulationResults) const;
    // A bare pointer that owns nothing. Use it at once instead of storing it.
    BattleUserData::ActiveMatchData* activeMatchOfSession() const;

    Battles scheduledBattles;
    RewardTables<BattleConfig> rewardTables;
    // Bound to this service as it is constructed, and const, so the member can't be replaced by
    // another promise later.
    const Promise<> initialProcessing{*this};
    MatchSubscribers matchSubscribers;
    std::shared_ptr<BattleMatchSession> currentMatchSession;
    std::shared_ptr<PoolBattleUserShotAction> rollingShot;  // none once it is reported
    // A set, so noting the same battle twice changes nothing.
    std::set<std::string> eliminatedBattleIds;
};
