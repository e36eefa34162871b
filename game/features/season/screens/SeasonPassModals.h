// The modal that sells the pass, and the toast of a mission that has come further.
#pragma once
#include "game/flow/api/Toasters.h"
#include "game/ui/framework/views/UIScreen.h"

class BasicProgressBarController;
struct RewardSeasonConfig;
class TavButton;
class Text;
class WebImage;

// The pass alone, or with some stages. Opened with the player's `RewardSeasonUserData`, by `offerSeasonPass`.
class SeasonPassPurchaseController : public UIScreen {
public:
    static void describe(TypeDescription<SeasonPassPurchaseController>& type);

    void afterLoad() override;
    void onPurchase();
    void onBundlePurchase();
    void onInformationalPressed();

private:
    Task<> onPurchaseConfirmed(std::string storeItemId);
    void updateButtons();

    Ref<WebImage> backgroundImage, backgroundLogoImage, logoImage;
    Ref<Text> titleLabel, pinBagPerkDescriptionLabel, bagOpenPerkDescriptionLabel;
    Ref<Text> bundleDescriptionLabel, rankBoostText, standardButtonPriceLabel, bundledButtonPriceLabel;
    Ref<TavButton> standardPurchaseButton, bundledPurchaseButton;
    std::shared_ptr<RewardSeasonConfig> season;
    bool isBuying = false;
};

class SeasonPassToaster : public UIView, public IMissionToaster {
public:
    static void describe(TypeDescription<SeasonPassToaster>& type);
    Event<> onShowMission, onHideMission;

    void onShow(const MissionsNotificationEntry& entry) override;
    bool getIsShowing() const override { return isShowingUIToaster; }
    void onHide();  // its cross: it goes now, and the missions that wait aren't shown

private:
    Task<> run();

    Ref<Text> goalDescription;
    Ref<BasicProgressBarController> progressBar;
    float secondsShown = 2.5f;
    bool isShowingUIToaster = false;
};
