// The lobby of battles: the cards of the schedule, or the staging room of the one that he has entered.
#pragma once
#include "engine/motion/Tween.h"
#include "game/features/battles/screens/BattleUIUtil.h"
#include "game/online/links/DeepLinkingServiceApi.h"
#include "game/ui/framework/views/UIScreen.h"

class BattleHomeScreenController;
class BattleStagingScreenController;

class RoyaleSelectScreenController : public UIScreen, public IDeepLinkTarget {
public:
    static void describe(TypeDescription<RoyaleSelectScreenController>& type);

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;
    void didShow() override;
    void beginUnload(ViewPromise unloadPromise) override;
    Promise<> onBackButton() override;
    void processDeepLink() override;

    void goToHome();
    void gotoStagingScreen(const BattleDivision& event);

private:
    void acknowledgeWelcomeScreen();
    void goBack() { onBackButton().done(); }
    void onRulesRewards();
    void onLeaders();

    Ref<Looks> looks;  // welcome, staging
    Ref<BattleHomeScreenController> battleHomeScreen;
    Ref<BattleStagingScreenController> battleStagingScreen;
    Tween hudDisplayDelayedCall;
};
