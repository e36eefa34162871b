// Shows rewarded and interstitial ads, one at a time. A request that can't begin, or whose ad never loads, is rejected.
#pragma once
#include "engine/async/Promise.h"
#include "engine/base/Event.h"

class AdvertisingServiceProviderApi;

struct AdResult {
    enum class RESULT_CODE { USER_SEEN, USER_CANCELLED, USER_CLICKED_THROUGH, AD_ERROR };
    RESULT_CODE resultCode{};
    std::string placementName;
    std::shared_ptr<AdvertisingServiceProviderApi> provider;

    const char* codeName() const {
        constexpr const char* names[] = {"USER_SEEN", "USER_CANCELLED", "USER_CLICKED_THROUGH", "AD_ERROR"};
        return names[static_cast<int>(resultCode)];
    }
};

class AdvertisingServiceApi {
public:
    virtual ~AdvertisingServiceApi() = default;

    virtual bool validate() const = 0;  // the provider can serve ads
    virtual Promise<bool> isRewardAdReady(const std::string& placement) = 0;
    virtual Promise<AdResult> showRewardAd(const std::string& placement, const std::string& rewardId = "",
                                           int rewardAmount = 0) = 0;
    virtual Promise<AdResult> showInterstitialAd(const std::string& placement, const std::string& rewardId = "",
                                                 int rewardAmount = 0) = 0;

    // Called when ads have become available, or are so no longer.
    virtual EventToken registerCallback(const Owner& owner, std::function<void()> statusChangeCallback) = 0;
    virtual void removeCallback(EventToken token) = 0;
    virtual void setConsent(bool allowed) = 0;
};
