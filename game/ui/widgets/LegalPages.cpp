#include "game/ui/widgets/LegalPages.h"

#include "engine/device/Device.h"
#include "game/online/Current.h"
#include "game/online/models/GlobalGameData.h"

static void openPage(const std::string& setting, const std::string& builtInAddress) {
    const auto data = currentGameData();
    const std::string* const address = data ? data->settings.find(setting) : nullptr;
    device().browser.open(address ? *address : builtInAddress);
}

void goToTerms() { openPage("termsURL", "https://corvane.invalid/terms"); }
void goToPrivacy() { openPage("privacyURL", "https://corvane.invalid/privacy"); }
