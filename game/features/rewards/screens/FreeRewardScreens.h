// The screen of all that is free, and the views of the free case: its panel there, and the modal that hurries it.
#pragma once
#include "game/ui/framework/views/UIScreen.h"

class CaseCountdown;
class FreeRewardWatchToEarnController;
class WatchVideoButtonController;

// The countdown of the free case with the video that shortens it.
class FreeRewardCaseController : public Component {
public:
    static void describe(TypeDescription<FreeRewardCaseController>& type);
    Event<> onReady, onNotReady;  // whenever that changes
    Event<> onOpened;

    void setup();
    void onButtonPressed();

private:
    void updateUI();

    Ref<CaseCountdown> countdown;
    Ref<WatchVideoButtonController> watchAndEarnController;
    std::optional<bool> isClaimable;
};

class FreeRewardScreenController : public UIScreen {
public:
    static void describe(TypeDescription<FreeRewardScreenController>& type);
    void afterLoad() override;
    void didShow() override;

private:
    Ref<FreeRewardCaseController> freeRewardCaseController;
    Ref<FreeRewardWatchToEarnController> freeRewardWatchToEarnController;
};

// Opens the free case by itself as soon as it is ready.
class FreeCaseScreenController : public UIScreen {
public:
    static void describe(TypeDescription<FreeCaseScreenController>& type);
    void afterLoad() override;

private:
    Ref<FreeRewardCaseController> freeCase;
};
