// The track of rewards that are earned one after the other by watching videos, as in `views/WatchToEarn`.
#pragma once
#include <optional>

#include "engine/async/Task.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "game/online/models/RewardedItem.h"

class CurrencyBarController;
class GlobalRewardImage;
class Slider;
class TavButton;
class Text;
struct RewardItem;

// One stop of the track.
class FreeRewardWatchToEarnItemController : public Component {
public:
    static void describe(TypeDescription<FreeRewardWatchToEarnItemController>& type);
    Event<> onLocked, onWatch, wasWatched;
    Event<> onWatched;  // after `wasWatched`, when it was earned just now

    void setupItem(int number, bool locked, bool watched, const RewardItem& rewardItem);
    const std::string& description() const { return rewardName; }  // "3 Cash"

    Ref<GlobalRewardImage> globalRewardImage;

private:
    Ref<Text> rewardQty, stepNumber;
    std::string rewardName;
    std::optional<bool> isCompletedBefore;
};

class FreeRewardWatchToEarnController : public Component {
public:
    static void describe(TypeDescription<FreeRewardWatchToEarnController>& type);
    static constexpr const char* claimLock = "WATCH_AND_EARN_CLAIM_REWARD_LOCK";

    static Promise<bool> areAdsAvailable();
    // Whether he is on a track that the catalogue knows.
    static bool canDisplayAds(bool displayOnlyIfNotWatchedAllAds);

    void setup(CurrencyBarController* hud = nullptr);  // a bar of its own, in a modal
    void onWatchBtn();

private:
    void layOut();
    void updateTimer();
    void updateButton();
    Task<> watch();
    Task<bool> playVideo();
    Task<> claimReward(Ref<FreeRewardWatchToEarnItemController> node, Instant startAdTime);

    std::vector<Ref<FreeRewardWatchToEarnItemController>> rewardItems;
    Ref<Text> timer, watchLabel;
    Ref<TavButton> watchButton;
    Ref<Slider> rail;
    Ref<CurrencyBarController> customCurrencyBarController;
    Ref<FreeRewardWatchToEarnItemController> nextNode;  // none when all are earned
    bool watchingAd = false;
};
