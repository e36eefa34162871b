// Hands every call to its one provider.
#pragma once
#include "game/features/ads/service/AdvertisingServiceProviderApi.h"
#include "game/online/FeatureService.h"

// Stands between the callers of the ad API and the provider it was built with. It neither queues
// nor checks requests: refusing a second ad while one runs is left to the provider.
class AdvertisingService : public FeatureService, public AdvertisingServiceApi {
public:
    AdvertisingService();  // with the device's ad network
    // Takes another provider, such as the dummy. It must not be null, as the methods use it
    // unchecked.
    explicit AdvertisingService(std::shared_ptr<AdvertisingServiceProviderApi> provider)
        : provider(std::move(provider)) {}
    void destroy() override;

    bool validate() const override { return provider->validate(); }
    Promise<bool> isRewardAdReady(const std::string& placement) override;
    Promise<AdResult> showRewardAd(const std::string& placement, const std::string& rewardId,
                                   int rewardAmount) override;
    Promise<AdResult> showInterstitialAd(const std::string& placement, const std::string& rewardId,
                                         int rewardAmount) override;
    EventToken registerCallback(const Owner& owner, std::function<void()> statusChangeCallback) override;
    void removeCallback(EventToken token) override { provider->statusChanged.remove(token); }
    void setConsent(bool allowed) override;

private:
    // Const, so a token from registerCallback and its later removal concern the same event.
    const std::shared_ptr<AdvertisingServiceProviderApi> provider;
};
