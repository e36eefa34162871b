// Keeps the user's record of watched ads in step with the server, and claims their rewards.
#pragma once
#include "game/features/rewards/api/WatchAndEarnServiceApi.h"
#include "game/online/FeatureService.h"

class WatchAndEarnService : public FeatureService, public WatchAndEarnServiceApi {
public:
    WatchAndEarnService();

    bool isPlacementSupported(const std::string& placement) const override;
    std::int64_t getTimeoutForPlacement(const std::string& placement) const override;
    Promise<RewardedItem> claimWatchAndEarnReward(const std::string& placement, Instant userStartedAdTime,
                                                  const RewardContext& rewardContext) override;
    Promise<> displayInterstitialAdIfRequired(DisplayLocation location) override;

private:
    Promise<> showForcedAd(const std::string& location);

    OrderedMap<std::string, std::int64_t> placementCooldowns;
};
