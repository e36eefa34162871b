// The ads of a device. The network starts once, when the player's consent is first known, so this provider outlasts
// reloads. An ad is loaded only when it is to be shown, and the game is silent while it plays.
#pragma once
#include "engine/async/Task.h"
#include "engine/device/Ads.h"
#include "game/features/ads/service/AdvertisingServiceProviderApi.h"

class AppLovinMaxProvider : public AdvertisingServiceProviderApi {
public:
    static std::shared_ptr<AppLovinMaxProvider> setUpInstance();  // at every boot

    std::string getName() const override { return "AppLovinMaxProvider"; }
    Promise<bool> isRewardAdAvailable(const std::string& placement) override;
    Promise<AdResult> showRewardedAd(const std::string& placement, const std::string& rewardId,
                                     int rewardAmount) override;
    Promise<AdResult> showInterstitialAd(const std::string& placement, const std::string& rewardId,
                                         int rewardAmount) override;
    void setConsent(bool allowed) override;
    void cleanup() override;

private:
    struct Request {
        AdKind kind;
        std::string placementName, rewardId;
        int rewardAmount = 0;
        Promise<bool> loaded{};  // false: the network has no ad
        Promise<> closed{};
        bool wasSeen = false;
    };

    void initMaxSdk(bool consent);
    Promise<AdResult> show(Request request);
    Task<AdResult> run(std::shared_ptr<Request> request);
    Task<bool> load(std::shared_ptr<Request> request);
    Task<> limitLoad(std::shared_ptr<Request> request);
    void handleNews(const AdNews& news);

    bool maxSdkInitialized = false;
    std::optional<bool> hasInitializedWell;  // none until the network has said
    std::shared_ptr<Request> inFlight;
};
