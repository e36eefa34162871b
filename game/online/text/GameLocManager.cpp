/*
 * Keeps the client's texts in step with the server. A login and a change of language both end in
 * the same request, and its answer goes to applyCurrentUpdatedLocData.
 */
#include "game/online/text/GameLocManager.h"

#include "engine/preferences/Preferences.h"
#include "game/online/accounts/UserEvents.h"
#include "game/online/assets/DownloadPaths.h"
#include "game/online/text/LocalizationService.h"

void GameLocManager::onWake() {
    Utils::deleteCachedLocFilesOfOtherBuilds();
    LocManager::onWake();
}

void GameLocManager::onStartupComplete() {
    EventHub::instance()->subscribe<UserLoginEvent>(*this, [this](const auto&) { startLocDataSubscription().done(); });
}

Promise<> GameLocManager::setLanguage(const std::string& code) {
    LocManager::setLanguage(code);
    preferences().save();
    return startLocDataSubscription();
}

Promise<> GameLocManager::startLocDataSubscription() {
    // The language is noted when the request starts, so a late answer for one that the user has
    // left meanwhile is dropped and can't replace the newer table.
    const auto apply = [this, asked = currentLanguage()](const std::optional<LocFileData>& table) {
        if (asked == currentLanguage()) applyCurrentUpdatedLocData(table ? &*table : nullptr);
    };
    return service<LocalizationServiceApi>()
        .startLocDataSubscription(currentLanguage(), currentLocState())
        .then(*this, apply, [] {});
}
