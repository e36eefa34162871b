/*
 * Stores the user's ad record from the sideband and the cooldown of each placement from the game
 * data, and claims rewards for watched ads. It also shows forced ads between screens: the user's
 * record decides whether a location may show one, the ad service says whether one is ready, and
 * then the claim and the ad start together. Where a check says no, the caller gets a resolved
 * promise and can go on at once.
 */
#include "game/features/rewards/service/WatchAndEarnService.h"

#include "game/core/collections/Collections.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/ads/api/AdvertisingServiceApi.h"
#include "game/features/rewards/api/ClaimWatchAndEarnRewardCommand.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/SidebandData.h"
#include "game/online/models/User.h"
#include "game/ui/framework/locks/InputLockManager.h"

namespace {

// Eight hours, or 28800 seconds, for a placement that the game data does not list.
constexpr std::int64_t defaultCooldownSeconds = 8 * 3600;
constexpr const char *forcedAdPlacement = "forcedAd", *adLock = "WATCH_VIDEO_BUTTON_CONTROLLER_LOCK";

}  // namespace

WatchAndEarnService::WatchAndEarnService() {
    publishes<WatchAndEarnDataUpdatedEvent>([] { return WatchAndEarnDataUpdatedEvent(); });
    onSideband(&SidebandData::watchAndEarnUserData, [this](User& user, const auto& watched) {
        user.watchAndEarnUserData = watched;
        republish<WatchAndEarnDataUpdatedEvent>();
    });
    onGameData([this](const GlobalGameData& data) {
        for (const auto& place : data.wtoePlacements)
            placementCooldowns.set(place.placement, place.cooldownTimeInSeconds);
    });
}

bool WatchAndEarnService::isPlacementSupported(const std::string& placement) const {
    return placementCooldowns.contains(placement);
}

std::int64_t WatchAndEarnService::getTimeoutForPlacement(const std::string& placement) const {
    return getOrDefault(placementCooldowns, placement, defaultCooldownSeconds);
}

Promise<RewardedItem> WatchAndEarnService::claimWatchAndEarnReward(const std::string& placement,
                                                                   Instant userStartedAdTime,
                                                                   const RewardContext& rewardContext) {
    return runCommand(ClaimWatchAndEarnRewardCommand({placement, userStartedAdTime, rewardContext}))
        .then(*this, [](const ClaimWatchAndEarnRewardResult& answer) { return answer.response.rewardedItem; });
}

// Without a network there is nothing to wait for.
Promise<> WatchAndEarnService::displayInterstitialAdIfRequired(DisplayLocation location) {
    const auto user = currentUser();
    const std::string name = WatchAndEarnUserData::ForceAdConfig::getName(location);
    // The limit is looked up by location name, while the ad and the claim use the one forced
    // placement.
    if (!user || !user->watchAndEarnUserData->forceAdConfig.canDisplay(name)) return Promise<>::resolved();
    return service<AdvertisingServiceApi>().isRewardAdReady(forcedAdPlacement).then(*this, [this, name](bool isReady) {
        return isReady ? showForcedAd(name) : Promise<>::resolved();
    });
}

Promise<> WatchAndEarnService::showForcedAd(const std::string& location) {
    RewardContext context;
    context.adLocation = location;
    // Sent before the ad is shown and not waited for, so a slow or failed claim does not hold up
    // the ad. The location travels in the context.
    claimWatchAndEarnReward(forcedAdPlacement, TimeUtil::now(), context).done();
    // Input is locked before the ad is requested and unlocked in the continuation of its promise;
    // add and remove must use the same key, or the lock would stay.
    InputLockManager::addLock(adLock);
    return service<AdvertisingServiceApi>().showInterstitialAd(forcedAdPlacement).continueWith(*this, [] {
        InputLockManager::removeLock(adLock);
    });
}
