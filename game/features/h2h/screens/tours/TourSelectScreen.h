// The lobby of head-to-head play: a tab with a strip of tours for each kind of game. Opened with a friend's id, it
// chooses the tour for a match against him.
#pragma once
#include "game/online/links/DeepLinkingServiceApi.h"
#include "game/online/models/ModelEnums.h"
#include "game/ui/framework/views/UIScreen.h"

class H2HChallengeBanner;
class TavToggle;
class Text;
class TourController;

class TourSelectScreen : public UIScreen, public IDeepLinkTarget {
public:
    static void describe(TypeDescription<TourSelectScreen>& type);
    static constexpr const char* FTUE_TOUR_SELECT_LOCK = "FTUE_TOUR_SELECT_LOCK";
    static constexpr const char* IS_EIGHT_BALL_TOOL_TIP_SHOWN_KEY = "tool-tip-eight-ball-shown-key";

    Event<> onStateFAST_BREAK, onState8_BALL;

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;
    void didShow() override;
    Promise<> onBackButton() override;
    void processDeepLink() override;

    void OnGoToFastBreak() { selectTab(TourType::fastbreak); }
    void OnGoToEightBall() { selectTab(TourType::eightball); }
    void onFastBreak();  // its tab is pressed
    bool getIsFriendsTourSelection() const { return isFriendTourSelection; }

private:
    void selectTab(TourType tab);
    TourController& currentStrip() const;
    void beginTutorialStep();
    Task<> runShowSequence(CancellationToken visit);

    Ref<TourController> eightBallTourController, fastBreakTourController;
    Ref<Text> fastbreakToggleLabel;
    Ref<H2HChallengeBanner> challengeBanner;
    std::optional<TourType> currentTab;
    bool isFastBreakUnlocked = false, isFriendTourSelection = false;
    InputLock tutorialLock;
};
