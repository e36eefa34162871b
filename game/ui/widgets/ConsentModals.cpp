/*
 * Turns the buttons of the consent screens into two flags for the server. The derived screens
 * choose the flags, while answerWith in the base sends them and closes the screen.
 * AppTrackingController doesn't use that path: it closes itself and leaves the question to the
 * system.
 */
#include "game/ui/widgets/ConsentModals.h"

#include "engine/device/Device.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/online/Current.h"
#include "game/online/UserServiceApi.h"
#include "game/online/accounts/AppleAppTrackingTransparency.h"
#include "game/ui/widgets/LegalPages.h"

void ConsentModalController::describe(TypeDescription<ConsentModalController>& type) {
    type.name("ConsentModalController")
        .base<UIScreen>()
        .operation("onTermsAndConditionsPressed", &ConsentModalController::onTermsAndConditionsPressed)
        .operation("onPrivacyPolicyPressed", &ConsentModalController::onPrivacyPolicyPressed);
}

void ConsentModalController::onTermsAndConditionsPressed() { goToTerms(); }
void ConsentModalController::onPrivacyPolicyPressed() { goToPrivacy(); }

void ConsentModalController::answerWith(bool allowsTargetedAds, bool hasSeenGDPRModal) {
    // Without a user there is nobody to store the answer for, but the screen must still close,
    // since the back button does nothing here.
    if (currentUser())
        service<UserServiceApi>().updateTargetedAdsConsentState(allowsTargetedAds, hasSeenGDPRModal).done();
    dismiss();
}

void PrivacyPolicyModalController::describe(TypeDescription<PrivacyPolicyModalController>& type) {
    type.name("PrivacyPolicyModalController")
        .base<ConsentModalController>()
        .operation("onAcceptPressed", &PrivacyPolicyModalController::onAcceptPressed);
}

void PrivacyPolicyModalController::onAcceptPressed() {
    // This screen has no ads question of its own, so the first flag follows the system's tracking
    // state. The false reports the GDPR modal as not seen.
    answerWith(AppleAppTrackingTransparency::isTrackingAllowed(), false);
}

void TargetedAdsModalController::describe(TypeDescription<TargetedAdsModalController>& type) {
    type.name("TargetedAdsModalController")
        .base<ConsentModalController>()
        .operation("onAllowPressed", &TargetedAdsModalController::onAllowPressed)
        .operation("onNoThanksPressed", &TargetedAdsModalController::onNoThanksPressed);
}

void AppTrackingController::describe(TypeDescription<AppTrackingController>& type) {
    type.name("AppTrackingController")
        .base<ConsentModalController>()
        .operation("HandleOnNextButton", &AppTrackingController::HandleOnNextButton);
}

void AppTrackingController::HandleOnNextButton() {
    dismiss();
    device().tracking.request();
}
