/*
 * Passes ad requests, consent and status callbacks on to the provider, whose promises go back to
 * the caller unchanged. Unless it is given a provider, the service takes the one that
 * AppLovinMaxProvider sets up, and it cleans that provider up when it is destroyed.
 */
#include "game/features/ads/service/AdvertisingService.h"

#include "engine/base/Log.h"
#include "engine/data/NumberText.h"
#include "game/features/ads/service/AppLovinMaxProvider.h"

AdvertisingService::AdvertisingService() : AdvertisingService(AppLovinMaxProvider::setUpInstance()) {}

void AdvertisingService::destroy() {
    // Comes before the base class's own teardown; AppLovinMaxProvider rejects a request that is
    // still loading here.
    provider->cleanup();
    FeatureService::destroy();
}

Promise<bool> AdvertisingService::isRewardAdReady(const std::string& placement) {
    return provider->isRewardAdAvailable(placement);
}

Promise<AdResult> AdvertisingService::showRewardAd(const std::string& placement, const std::string& rewardId,
                                                   int rewardAmount) {
    return provider->showRewardedAd(placement, rewardId, rewardAmount);
}

Promise<AdResult> AdvertisingService::showInterstitialAd(const std::string& placement, const std::string& rewardId,
                                                         int rewardAmount) {
    return provider->showInterstitialAd(placement, rewardId, rewardAmount);
}

EventToken AdvertisingService::registerCallback(const Owner& owner, std::function<void()> statusChangeCallback) {
    // The token belongs to the provider's event, which is where removeCallback takes it back.
    return provider->statusChanged.add(owner, std::move(statusChangeCallback));
}

void AdvertisingService::setConsent(bool allowed) {
    logInfo(formatText("AdvertisingService: setConsent. allowed = {0}", allowed));
    provider->setConsent(allowed);
}
