// The modal between lucky shots: the prize of each ring, the shots that are left, and the ways to get one more. After a
// hit it hands out the prize first.
#pragma once
#include <functional>

#include "game/features/luckyshot/api/LuckyShotServiceApi.h"
#include "game/ui/framework/views/UIScreen.h"

class GlobalRewardImage;
class Looks;
class Text;
class WatchVideoButtonController;
struct Sprite;
struct StoreItemDefn;

// One ring and its prize.
class LuckyShotRewardWidget : public Component {
public:
    static void describe(TypeDescription<LuckyShotRewardWidget>& type);
    void SetData(const LuckyShotRewardItemDefn& reward, bool claimed);
    void showState(const std::string& look);  // of its cells: ready, claimed or none
    Promise<> playAwardAnimation(const LuckyShotReward& currentReward);

private:
    std::vector<Ref<GlobalRewardImage>> rewardImages;
    std::shared_ptr<Sprite> coinPile;  // the larger, the nearer the centre
};

class LuckyShotModalController : public UIScreen {
public:
    static void describe(TypeDescription<LuckyShotModalController>& type);
    static constexpr const char* paidShotsStoreId = "store.corvaneShot.01";
    static constexpr const char* luckyShotClaimRewardLockId = "lucky_shot_claim";
    static constexpr const char* LUCKY_SHOT_PURCHASE_LOCK = "LUCKY_SHOT_PURCHASE_LOCK";

    struct LoadData {
        std::shared_ptr<LuckyShotData> CurrentLuckyShotData;
        std::optional<LuckyShotReward> CurrentReward;
        int FreeShots = 0, PaidShots = 0;
        std::function<void()> PlayCallback, QuitCallback;
        std::function<void()> CollectedCallback;  // there is no prize left to show
    };

    void afterLoad() override;
    void didShow() override;
    Promise<> onBackButton() override { return Promise<>::resolved(); }

private:
    int rewardedIndex() const { return data.CurrentReward ? data.CurrentReward->ringIndex : -1; }
    void setShotsRemaining();
    void setPurchaseShots();
    void setRewardItems(LuckyShotType shotType, int rewardedRing);
    Task<> collect();

    static bool canDisplayWatchButton();
    const char* getScreenToDisplay(bool canWatch, bool goToWatch) const;
    void invokeRelevantScreen(bool goToWatch);
    void onClaimingWatchAndEarnReward();

    void handleOnPlay() { leaveBy(data.PlayCallback); }
    void handleOnQuit() { leaveBy(data.QuitCallback); }
    void leaveBy(const std::function<void()>& way);
    void handleOnPurchase() { buyShots().forget(); }
    Task<> buyShots();
    void onClickingNoThanksBtn() { invokeRelevantScreen(false); }
    void onClickingWatchAnAdForFreeShotBtn() { invokeRelevantScreen(true); }

    Ref<Looks> screens;  // a look for each choice
    Ref<Text> shotsRemainingText, shotsRemainingLabel, purchaseShotsText;
    std::vector<Ref<LuckyShotRewardWidget>> rewardItems;  // from the centre
    Ref<WatchVideoButtonController> watchVideoButtonController;
    Event<> onRingLit;
    float secondsBeforeRingLights = 0.3f, secondsOfLitRing = 1.2f, secondsOfCheckmark = 0.8f;

    LoadData data;
    std::shared_ptr<StoreItemDefn> paidShotStoreItemDefn;
};
