// Rewards for watched ads, and the ads that some screens show unasked.
#pragma once
#include <string>

#include "engine/async/Promise.h"
#include "game/core/events/EventHubChannel.h"
#include "game/features/rewards/api/WatchAndEarnUserData.h"
#include "game/online/models/RewardedItem.h"

struct WatchAndEarnDataUpdatedEvent : EventHubEvent {};

class WatchAndEarnServiceApi {
public:
    using DisplayLocation = WatchAndEarnUserData::ForceAdConfig::DisplayLocation;
    virtual ~WatchAndEarnServiceApi() = default;

    virtual bool isPlacementSupported(const std::string& placement) const = 0;
    // The seconds between two ads there; eight hours for a placement that the catalogue lacks.
    virtual std::int64_t getTimeoutForPlacement(const std::string& placement) const = 0;
    virtual Promise<RewardedItem> claimWatchAndEarnReward(const std::string& placement, Instant userStartedAdTime,
                                                          const RewardContext& rewardContext) = 0;
    // Unless the server has switched them off there. Input is locked meanwhile; it resolves whatever becomes of the ad.
    virtual Promise<> displayInterstitialAdIfRequired(DisplayLocation location) = 0;
};
