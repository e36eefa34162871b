#include "engine/device/ConsentForm.h"

#include "engine/device/Device.h"
#include "engine/preferences/Preferences.h"
#include "engine/scene/TemplateNames.h"

namespace {

constexpr const char *answerKey = "IABTCF_TCString", *purposesKey = "IABTCF_PurposeConsents";
constexpr int purposeCount = 11, vendorCount = 1000;

template<class T>
Promise<T> inALaterFrame(T value) {
    return Script<T>().answer(value);
}

}  // namespace

const char* consentStatusName(ConsentStatus status) {
    constexpr const char* names[] = {"Unknown", "NotRequired", "Required", "Obtained"};
    return names[static_cast<int>(status)];
}

Promise<ConsentStatus> ConsentForm::initialize() {
    note("initialize");
    isInitialized = true;
    storeRegion();
    return inALaterFrame(status());
}

void ConsentForm::setDebugMode(bool forgetsAnswer) {
    note(forgetsAnswer ? "debug mode, reset" : "debug mode");
    isDebugging = true;
    if (forgetsAnswer) preferences().deleteKey(answerKey);
    storeRegion();
}

void ConsentForm::storeRegion() {
    preferences().setInt("IABTCF_gdprApplies", isGdprRequired());
    onStatusChanged.raise(status());
}

Promise<bool> ConsentForm::showFormIfRequired() {
    note("form if required");
    if (status() != ConsentStatus::Required) return inALaterFrame(false);
    return showPrivacyOptions().then(owner(), [] { return true; });
}

// All who ask while it is open wait for the same answer.
Promise<> ConsentForm::showPrivacyOptions() {
    if (openForm && openForm->isPending()) return *openForm;
    note("form");
    const auto ask = [this] {
        return device()
            .sheet
            .show({.text = templateText("device.ask-ads"),
                   .buttons = {templateText("device.allow"), templateText("device.refuse")}})
            .then(owner(), [](int button) { return button == 0; });
    };
    return *(openForm = choice.answerBy(ask).then(owner(), [this](bool allows) { store(allows); }));
}

void ConsentForm::store(bool allows) {
    Preferences& stored = preferences();
    const char bit = allows ? '1' : '0';
    stored.setString(answerKey, "local");
    stored.setString(purposesKey, std::string(purposeCount, bit));
    stored.setString("IABTCF_VendorConsents", std::string(vendorCount, bit));
    stored.save();
    onStatusChanged.raise(status());
}

ConsentStatus ConsentForm::status() const {
    if (!isInitialized) return ConsentStatus::Unknown;
    if (!isGdprRequired()) return ConsentStatus::NotRequired;
    return preferences().getString(answerKey).empty() ? ConsentStatus::Required : ConsentStatus::Obtained;
}

bool ConsentForm::isGdprRequired() const { return isDebugging || device().settings.askConsent; }

bool ConsentForm::canShowPersonalizedAds() const {
    if (preferences().getString(answerKey).empty()) return !isGdprRequired();
    return preferences().getString(purposesKey).starts_with('1');
}
