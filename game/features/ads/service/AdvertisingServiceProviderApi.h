// One source of ads. Made by `makeOwner`.
#pragma once
#include "game/features/ads/api/AdvertisingServiceApi.h"

// Sets what a source of ads has to offer, and builds the results that its ads end with. Each
// result shares ownership of its provider, so a provider that stores one keeps itself alive.
class AdvertisingServiceProviderApi : public Owner {
public:
    virtual std::string getName() const = 0;
    virtual bool validate() const { return true; }
    virtual Promise<bool> isRewardAdAvailable(const std::string& placement) = 0;
    virtual Promise<AdResult> showRewardedAd(const std::string& placement, const std::string& rewardId,
                                             int rewardAmount) = 0;
    virtual Promise<AdResult> showInterstitialAd(const std::string& placement, const std::string& rewardId,
                                                 int rewardAmount) = 0;
    // Does nothing unless overridden, as AppLovinMaxProvider does.
    virtual void setConsent(bool /*allowed*/) {}
    virtual void cleanup() = 0;  // before a reload

    // AdvertisingService adds its callers' callbacks directly to this event.
    Event<> statusChanged;

protected:
    // Needs the object to be held by a shared pointer already, so it can't be used in a
    // constructor.
    AdResult resultOf(AdResult::RESULT_CODE code, std::string placementName) {
        return {code, std::move(placementName),
                std::static_pointer_cast<AdvertisingServiceProviderApi>(shared_from_this())};
    }
};
