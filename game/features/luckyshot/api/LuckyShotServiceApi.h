// The side event of single shots at a target whose rings hold prizes.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/async/Promise.h"
#include "game/features/luckyshot/api/LuckyShotData.h"
#include "game/features/luckyshot/api/LuckyShotReward.h"
#include "game/features/luckyshot/api/LuckyShotUserData.h"

// Both on the event bus.
struct LuckyShotDataUpdatedEvent {
    std::shared_ptr<LuckyShotData> updatedLuckyShotData;
};
struct LuckyShotUserDataUpdatedEvent {
    std::shared_ptr<LuckyShotUserData> updatedLuckyShotUserData;
};

class LuckyShotServiceApi {
public:
    virtual ~LuckyShotServiceApi() = default;

    virtual std::shared_ptr<LuckyShotData> getCurrentLuckyShotEventData() const = 0;  // null while none runs
    virtual std::vector<std::shared_ptr<LuckyShotRewardItemDefn>> getRewards() const = 0;
    virtual Promise<std::optional<GameLayout>> getLayout(const std::string& layoutName) = 0;

    virtual Promise<> sendLuckyShotSessionState(bool isInActiveSession) = 0;
    // The index counts all rings of the event, also those that he has won already.
    virtual Promise<LuckyShotReward> sendTakeShot(std::optional<int> targetIndexAchieved) = 0;
};
