// Stands in for a consent platform. It asks only with the setting `askConsent`, and keeps the answer in the
// preferences, under the keys of the IAB's Transparency and Consent Framework.
#pragma once
#include "engine/base/Event.h"
#include "engine/device/Script.h"

enum class ConsentStatus { Unknown, NotRequired, Required, Obtained };
const char* consentStatusName(ConsentStatus status);

class ConsentForm : public StandIn {
public:
    Promise<ConsentStatus> initialize();
    // As if the device stood in the European Economic Area, for this run.
    void setDebugMode(bool forgetsAnswer);
    Promise<bool> showFormIfRequired();  // gives whether it showed
    Promise<> showPrivacyOptions();

    ConsentStatus status() const;
    Event<ConsentStatus> onStatusChanged;
    bool isGdprRequired() const;
    bool canShowPersonalizedAds() const;

    Script<bool> choice;  // in place of the sheet: true for "Allow"

private:
    void storeRegion();
    void store(bool allows);

    bool isInitialized = false, isDebugging = false;
    std::optional<Promise<>> openForm;
};
