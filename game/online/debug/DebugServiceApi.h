// Lines for the server's log, and the commands of developers. Those are refused without the setting `developer`.
#pragma once
#include <optional>

#include "engine/async/Promise.h"
#include "game/online/models/ModelEnums.h"

struct RewardedItem;

class DebugServiceApi {
public:
    virtual ~DebugServiceApi() = default;

    virtual Promise<> serverLog(const std::string& message) = 0;
    // The same for who doesn't wait. Without the service, or a connection, the line is lost.
    static void logInfo(const std::string& info);

    virtual Promise<bool> resetUser() = 0;
    virtual Promise<> resetFriendData() = 0;
    virtual Promise<> setUserValue(const std::string& valueType, const std::string& subType, std::int64_t amount,
                                   const std::string& subType2, std::optional<std::int64_t> longValue) = 0;
    virtual Promise<> setLeagueProgress(int coinsEarned, int gamesPlayed) = 0;
    virtual Promise<> fakeRewardCommand(const std::string& valueType, const std::string& subType, int amount) = 0;
    virtual Promise<> scheduleBattleCommand(int secsUntilStart) = 0;
    virtual Promise<> toggleH2HDebugForceCpuHoleOut(const std::string& matchId) = 0;
    virtual Promise<bool> toggleH2HDebugCpuSlowPlay(const std::string& matchId) = 0;  // gives whether it is on now
    virtual Promise<std::optional<RewardedItem>> claimTableBonusReward(TableBonusType tableBonusType, int level) = 0;
    virtual Promise<std::string> bigLog(const std::string& message) = 0;
    virtual Promise<> setCorvaneCupRanks(std::optional<int> tourRank, std::optional<int> battleRank) = 0;
    virtual Promise<> endCorvaneCup() = 0;
};
