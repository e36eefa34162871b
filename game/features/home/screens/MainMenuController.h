// The home screen. Whenever it shows it hands out what waits for the player; its widgets run by themselves.
#pragma once
#include "game/core/text/LocManager.h"
#include "game/online/models/RewardGrant.h"
#include "game/ui/framework/views/UIScreen.h"

class CueSchoolWidgetController;
class TavButton;

class MainMenuController : public UIScreen, public ILocalization {
public:
    static void describe(TypeDescription<MainMenuController>& type);

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;
    void didShow() override;
    Promise<> onBackButton() override;  // quits

    void onPlayPool();
    void onCueSchoolBtn();
    void onFreeRewardsPress();
    void onSocialTabClicked();
    void onLeaderboardPress();
    void onSettingsPress();
    void localizeText() override { updateCueSchoolWidget(); }  // the other texts follow the language by themselves

protected:
    void onFrame() override;

private:
    Task<> runShowSequence(CancellationToken visit);
    Task<> collectWebPurchases(CancellationToken visit);
    Promise<> claimUnclaimedRewards(GrantReason reason);
    Task<> claimMissedMatches();
    void updateCueSchoolWidget();
    void verifyFTUE();
    void processDeepLink();

    Task<> collecting;  // what he has bought in the web store while he is here
    Ref<Object> freeRewardsButtonObject;
    Ref<TavButton> playButton;
    Ref<CueSchoolWidgetController> cueSchoolWidgetController;
};
