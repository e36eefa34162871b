/*
 * Opens the terms, the privacy policy and the store page in the device's browser. The current game
 * data may replace each address, and the two legal pages post an analytics event before they open.
 */
#include "game/ui/widgets/LegalPages.h"

#include "engine/device/Device.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/online/Current.h"
#include "game/online/models/GlobalGameData.h"

// The setting wins whenever its key exists. The built-in address serves while there is no game
// data, or when the data lacks the key.
static void openPage(const std::string& setting, const std::string& builtInAddress) {
    const auto data = currentGameData();
    const std::string* const address = data ? data->settings.find(setting) : nullptr;
    device().browser.open(address ? *address : builtInAddress);
}

void goToTerms() {
    postAnalytics(AnalyticsName::CHANGE_SETTINGS,
                  {{AnalyticsKey::SETTING, "terms_conditions"}, {AnalyticsKey::ACTION, "viewed_terms_conditions"}});
    openPage("termsURL", "https://corvane.invalid/terms");
}
void goToPrivacy() {
    postAnalytics(AnalyticsName::CHANGE_SETTINGS,
                  {{AnalyticsKey::SETTING, "privacy_policy"}, {AnalyticsKey::ACTION, "viewed_privacy_policy"}});
    openPage("privacyURL", "https://corvane.invalid/privacy");
}
void goToStorePage() { openPage("androidRateUsURL", "market://details?id=" + device().settings.applicationId); }
