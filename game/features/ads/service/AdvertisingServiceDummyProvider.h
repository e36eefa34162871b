// For tests and tools: every ad takes three seconds and ends as it was told, or as somebody chooses on a local web
// page.
#pragma once
#include <mutex>
#include <optional>

#include "engine/async/Task.h"
#include "engine/base/Cancellation.h"
#include "game/features/ads/service/AdvertisingServiceProviderApi.h"

class WebServer;

class AdvertisingServiceDummyProvider : public AdvertisingServiceProviderApi {
public:
    std::string getName() const override { return "AdvertisingServiceDummyProvider"; }
    Promise<bool> isRewardAdAvailable(const std::string&) override { return Promise<bool>::resolved(adsAvailable); }
    Promise<AdResult> showRewardedAd(const std::string& placement, const std::string& rewardId,
                                     int rewardAmount) override;
    Promise<AdResult> showInterstitialAd(const std::string& placement, const std::string& rewardId,
                                         int rewardAmount) override {
        return showRewardedAd(placement, rewardId, rewardAmount);
    }
    void cleanup() override;

    void setReturn(AdResult::RESULT_CODE code) { resultCode = code; }
    bool setAdsAvailable(bool available);  // gives what it was before
    bool adAvailableBlocking() const { return adsAvailable; }
    // In between, ads come and go every 20 seconds.
    void makeCallbacks();
    void stopCallbacks();

    std::string serveTestPage();                                // gives its address
    std::string advertisingHandler(const std::string& target);  // on any thread

private:
    Task<> answerLater(Promise<AdResult> result, std::string placement);
    Task<> toggle(CancellationToken token);
    Task<> webParseRoutine();

    bool adsAvailable = true;
    AdResult::RESULT_CODE resultCode = AdResult::RESULT_CODE::USER_SEEN;
    std::optional<Promise<AdResult>> currentResult;
    std::string placementName;
    std::optional<CancellationSource> toggling;

    std::mutex mutex;  // of the two that the page shares
    std::string potentialRewardId;
    std::optional<AdResult::RESULT_CODE> incomingResult;
    std::shared_ptr<WebServer> webServer;
};
