// The questions of consent. An answer is sent to the server without waiting for it.
#pragma once
#include "game/ui/framework/views/UIScreen.h"

class ConsentModalController : public UIScreen {
public:
    static void describe(TypeDescription<ConsentModalController>& type);
    void onTermsAndConditionsPressed();
    void onPrivacyPolicyPressed();
    Promise<> onBackButton() override { return Promise<>::resolved(); }  // only an answer closes it

protected:
    void answerWith(bool allowsTargetedAds, bool hasSeenGDPRModal);
};

class PrivacyPolicyModalController : public ConsentModalController {
public:
    static void describe(TypeDescription<PrivacyPolicyModalController>& type);
    void onAcceptPressed();
};

class TargetedAdsModalController : public ConsentModalController {
public:
    static void describe(TypeDescription<TargetedAdsModalController>& type);
    void onAllowPressed() { answerWith(true, true); }
    void onNoThanksPressed() { answerWith(false, true); }
};

// Says why the system is about to ask whether ads may follow the player.
class AppTrackingController : public ConsentModalController {
public:
    static void describe(TypeDescription<AppTrackingController>& type);
    void HandleOnNextButton();
};
