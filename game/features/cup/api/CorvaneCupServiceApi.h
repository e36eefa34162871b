// The recurring cup, in which tournaments and battles earn points for three standings.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/async/Promise.h"
#include "game/core/events/EventHubChannel.h"
#include "game/features/cup/api/CupCommands.h"
#include "game/online/models/CorvaneCupUserData.h"

struct CorvaneCupRewardGrant;

struct UserCorvaneCupUpdatedEvent : EventHubEvent {
    std::shared_ptr<CorvaneCupUserData> corvaneCupUserData;
};

class CorvaneCupServiceApi {
public:
    virtual ~CorvaneCupServiceApi() = default;

    virtual Promise<CorvaneCupLeaderboard> getCorvaneCupLeaderboard(const std::string& corvaneCupInstanceId,
                                                                    const std::string& userId) = 0;
    virtual Promise<GetCorvaneCupTournamentTrophiesResult> getCorvaneCupTournamentTrophies(
        const std::string& userId, const std::string& corvaneCupInstanceId) = 0;
    virtual Promise<GetCorvaneCupBattleTrophiesResult> getCorvaneCupBattleTrophies(
        const std::string& userId, const std::string& corvaneCupInstanceId) = 0;
    virtual Promise<GetCorvaneCupRewardsResult> getCorvaneCupRewards(const std::string& corvaneCupId,
                                                                     CorvaneCupBracket bracket) = 0;
    // Kept for an hour.
    virtual Promise<CorvaneCupRewardSummary> getCorvaneCupRewardSummary(const std::string& corvaneCupId) = 0;
    virtual void invalidateCorvaneCupRewardSummaryCache(const std::string& corvaneCupId) = 0;

    // The last finished cup whose prize still waits.
    virtual std::optional<CorvaneCupEntry> getNextCorvaneCupEntryToDisplay() const = 0;
    // The first for one of these prizes, or null. `checkForBagType`: only if it holds a case.
    virtual std::shared_ptr<CorvaneCupRewardGrant> getPendingRewardGrant(const std::vector<std::int64_t>& rewardDefnIds,
                                                                         bool checkForBagType) const = 0;
};
