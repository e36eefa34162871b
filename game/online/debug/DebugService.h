// Sends the server's log its lines, and the commands of developers.
#pragma once
#include "game/online/FeatureService.h"
#include "game/online/debug/DebugServiceApi.h"

// The forward declaration is enough for `setMatchOptions` below, since a declaration may take an
// incomplete type by value. Code that defines or calls it needs the full type.
struct SetH2HMatchDebugOptionsParams;

class DebugService : public FeatureService, public DebugServiceApi {
public:
    Promise<> serverLog(const std::string& message) override;
    Promise<bool> resetUser() override;
    Promise<> resetFriendData() override;
    // `subType` and `subType2` are both strings around the amount, so swapping them still
    // compiles.
    Promise<> setUserValue(const std::string& valueType, const std::string& subType, std::int64_t amount,
                           const std::string& subType2, std::optional<std::int64_t> longValue) override;
    Promise<> setLeagueProgress(int coinsEarned, int gamesPlayed) override;
    Promise<> fakeRewardCommand(const std::string& valueType, const std::string& subType, int amount) override;
    Promise<> scheduleBattleCommand(int secsUntilStart) override;
    Promise<> toggleH2HDebugForceCpuHoleOut(const std::string& matchId) override;
    Promise<bool> toggleH2HDebugCpuSlowPlay(const std::string& matchId) override;
    Promise<std::optional<RewardedItem>> claimTableBonusReward(TableBonusType tableBonusType, int level) override;
    Promise<std::string> bigLog(const std::string& message) override;
    Promise<> setCorvaneCupRanks(std::optional<int> tourRank, std::optional<int> battleRank) override;
    Promise<> endCorvaneCup() override;

private:
    // The return type comes from the command's own `Result`, so a command type without that member
    // can't be passed. The body isn't in this header, so a source file can instantiate it only
    // where the definition is visible.
    template<class C>
    Promise<typename C::Result> runForDeveloper(C command);
    Promise<bool> setMatchOptions(SetH2HMatchDebugOptionsParams options);
};
