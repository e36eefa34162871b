/*
 * Runs the device's consent form and remembers whether it allowed personalised ads. Loading
 * initialises the form and then shows it if required; the settings screen opens it again on
 * demand. Once a form step has succeeded, `takeAnswer` reads the result from the form, and
 * `didConsent` returns that copy.
 */
#include "game/online/consent/ConsentProviders.h"

#include "engine/data/NumberText.h"
#include "engine/device/Device.h"
#include "game/online/accounts/AppleAppTrackingTransparency.h"
#include "game/online/consent/CMPDataAccess.h"

static void note(const std::string& text) { logInfo("GoogleUMPAdConsentProvider: " + text); }

Promise<> GoogleUMPAdConsentProvider::LoadConsent() {
    note("LoadConsent");
    ConsentForm& form = device().consentForm;
    form.onStatusChanged.add(*this, [](ConsentStatus status) {
        note(std::string("onStatusChanged consentStatus=") + consentStatusName(status));
    });
    return form.initialize().then(*this, [this](ConsentStatus status) {
        note(std::string("Initialize status=") + consentStatusName(status));
        // A form that fails does not fail the loading; the answer just stays as it was.
        return showConsentFormIfRequired().fail(*this, [] {});
    });
}

Promise<> GoogleUMPAdConsentProvider::setDebugGeography(int debugGeography) {
    // Thrown straight at the caller, not through the promise, and before any stored consent is
    // deleted.
    if (debugGeography != 1)
        throw Exception("GoogleUMPAdConsentProvider: Only supported debug option is 1 (EEA) with this provider");
    // The old answers go first and the debug mode is set before the form is asked again.
    CMPDataAccess::reset();
    device().consentForm.setDebugMode(true);
    note("after setDebugGeography status=" + getStatus());
    return showConsentFormIfRequired();
}

Promise<> GoogleUMPAdConsentProvider::showConsentFormIfRequired() {
    // With tracking denied no form shows and no answer is taken, so `didConsent` may still be
    // empty after this success.
    if (AppleAppTrackingTransparency::isTrackingDenied()) return Promise<>::resolved();
    return device().consentForm.showFormIfRequired().then(*this, [this] { takeAnswer(); });
}

Promise<> GoogleUMPAdConsentProvider::showConsentSettings() {
    return device().consentForm.showPrivacyOptions().then(*this, [this] { takeAnswer(); });
}

void GoogleUMPAdConsentProvider::takeAnswer() { consentGiven = device().consentForm.canShowPersonalizedAds(); }

std::string GoogleUMPAdConsentProvider::getStatus() const {
    const ConsentForm& form = device().consentForm;
    return formatText(
        " GoogleUMP.ConsentStatus={0}\n GoogleUMP.IsGDPRRequired={1}\n GoogleUMP.IsFormRequired={2}\n"
        " GoogleUMP.IsFormAvailable=True\n CMPDataAccess.GetGDPRApplicability={3}\n"
        " CMPDataAccess.canShowPersonalizedAds()={4}",
        consentStatusName(form.status()), form.isGdprRequired(), form.status() == ConsentStatus::Required,
        CMPDataAccess::GetGDPRApplicability(), CMPDataAccess::canShowPersonalizedAds());
}
