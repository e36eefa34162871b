// The button that plays a video and claims its reward, as in `views/WatchVideoButton`. Its location says which reward
// that is, and how long the button then counts down.
#pragma once
#include <functional>
#include <optional>

#include "engine/async/Task.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "game/online/models/RewardedItem.h"

class Text;
struct GenericModalData;

enum class WatchToEarnLocation {
    UNDEFINED,
    MAIN_MENU,
    GAME_STORE,
    SOLO_CHALLENGE,
    PROGRESSIVE_REWARDS,
    SPEED_UP_FREE_CASE,
    SPEED_UP_MYSTERY_BOX,
    MYSTERY_BAG,
    LUCKY_SHOT,
    CHECKPOINT_CHALLENGE,
    FORCED_AD
};

class WatchVideoButtonController : public Component {
public:
    using OnClaim = std::function<void(const RewardedItem&)>;
    using OnError = std::function<void(const GenericModalData&)>;
    static void describe(TypeDescription<WatchVideoButtonController>& type);
    static constexpr const char* WATCH_VIDEO_BUTTON_CONTROLLER_LOCK = "WATCH_VIDEO_BUTTON_CONTROLLER_LOCK";

    static std::string getPlacementName(WatchToEarnLocation location);
    static Promise<bool> isAdReady(WatchToEarnLocation location);  // rejected for one without a placement
    static Promise<bool> isAdReady(const std::string& placement);

    Event<> onHide, onShowNotReady, onShowReady, onShowNotReadyNoTimer;

    // The main menu's, the store's and the campaign's reward is shown in a modal; the others are the owner's to show.
    void Init(WatchToEarnLocation location, bool startOn = true, RewardContext rewardContext = {}, OnClaim onClaim = {},
              OnError handleErrorCb = {});
    void Hide();  // until the next `Init`
    void disableVideoButton();
    void displayAdsAgain() { checkAds().forget(); }
    Promise<bool> isAdReady() const { return isAdReady(location); }

    void setButtonLabel(std::string text);
    void setPlacementSuffix(std::string suffix) { placementSuffix = std::move(suffix); }  // for the ad, not the claim
    void setNextAvailableInstant(std::optional<Instant> instant);  // in place of the user's stored time
    void onClicked();

protected:
    void onFrame() override;

private:
    void listen();
    Instant nextTimeForAd() const;
    bool hasCooldown() const;
    Task<> checkAds();
    void show(Event<>& look);
    void startCooldown();
    Task<> watch();
    Task<> claimReward(Instant startAdTime);
    void showError(const std::string& reason);

    Ref<Text> timerTextField, buttonLabel;
    WatchToEarnLocation location = WatchToEarnLocation::UNDEFINED;
    std::string placementSuffix;
    RewardContext rewardContext;
    OnClaim onClaimCallback;
    OnError handleErrorCb;
    std::optional<Instant> nextAvailableTimeInstant;
    Instant nextWatchToEarnGameTime;
    bool isOn = false, isListening = false, isCountingDown = false, isWatching = false;
    bool isAwaitingAd = false;  // the next news of the ads may change its look
};

// Says on a banner what its video brings.
class WatchAndEarnBannerLocalization : public Component {
public:
    static void describe(TypeDescription<WatchAndEarnBannerLocalization>& type);

protected:
    void onFirstFrame() override;

private:
    Ref<Text> bannerTextField;
    std::string key;  // of the amount, in the section "watchAndEarn"
};
