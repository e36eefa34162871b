// The season's screen: its header with the player's progress, and two tabs, missions and rewards. Claims run here,
// since a row may be recycled while one is on its way.
#pragma once
#include "game/features/rewards/api/IAwardCounter.h"
#include "game/features/season/api/AchievementUserData.h"
#include "game/features/season/api/RewardSeasonCommands.h"
#include "game/features/season/api/RewardSeasonUserData.h"
#include "game/online/links/DeepLinkingServiceApi.h"
#include "game/ui/framework/views/UIScreen.h"

// Declared and not included, as this header holds them only through Ref; a .cpp that calls into
// one includes its header itself.
class CurrencySpawnerController;
class GlobalRewardImage;
class Looks;
class MissionsViewController;
class SeasonProgressBarController;
class SeasonRewardsViewController;
class Text;
class Toggle;
class WebImage;

// Cells of the rewards tab find this screen by walking up their parents, so they must sit below it
// in the tree for a claim to reach it.
class SeasonPassScreenController : public UIScreen, public IAwardCounter, public IDeepLinkTarget {
public:
    static void describe(TypeDescription<SeasonPassScreenController>& type);

    void afterLoad() override;
    void didShow() override;
    void processDeepLink() override;
    CurrencyType countedCurrency() const override { return CurrencyType::RewardSeasonPoints; }
    Promise<> playAward(RectTransform* origin, int quantity) override;

    void selectTab(int index);
    // Starts the purchase and drops its task, so the caller learns neither when it ends nor how.
    void onPurchaseRank() { purchaseRank().forget(); }
    void onPurchasePass();
    void onInformational();
    bool getIsPreviousRewardSeasonSelected() const { return isPreviousRewardSeasonSelected; }
    void setPreviousRewardSeasonSelected(bool isSelected);

    // Currencies fly from the cells that show them; the rest is revealed afterwards. One claim runs at a time.
    Task<> claimStage(ClaimRewardSeasonRewardParams reward, Ref<GlobalRewardImage> cell);
    // The arguments are taken by value because a coroutine keeps only its own copies once it has
    // suspended; a reference into a recycled row would dangle.
    Task<> claimMission(std::string achievementId, UserAchievement::Item mission,
                        std::vector<Ref<GlobalRewardImage>> cells, Ref<GlobalRewardImage> clubCell);
    Task<> claimPinBag();

private:
    // Nested, so that it may reach the private fields of the screen.
    class ClaimPause;
    using Entry = RewardSeasonUserData::Entry;

    // A borrowed pointer, which the caller must not delete or keep across a co_await.
    const Entry* displayedEntry() const;
    bool showsPreviousSeason() const;
    void updateUI();
    void updateHeader();
    void updateTimer();
    Task<> offerPreviousSeason();
    Task<> purchaseRank();

    Ref<Looks> looks;
    Ref<Text> titleLabel, timerLabel, rankUpPriceLabel, missionsBadgeLabel, rewardSeasonBadgeLabel;
    Ref<WebImage> headerBackgroundImage, backgroundHeaderLogoImage;
    Ref<SeasonProgressBarController> seasonProgressBar;
    Ref<CurrencySpawnerController> currencySpawnerController;
    Ref<Toggle> missionsTab, rewardsTab;
    Ref<MissionsViewController> missionsViewController;
    Ref<SeasonRewardsViewController> seasonRewardsViewController;
    std::shared_ptr<AchievementData> lastAchievementData;
    // Empty until a tab is chosen, which keeps "none yet" apart from tab 0.
    std::optional<int> currentSelectedTabIndex;
    bool isPreviousRewardSeasonSelected = false, isClaiming = false;
};
