#include "game/online/Current.h"

#include "engine/base/Exception.h"
#include "engine/base/Log.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/online/UserServiceApi.h"
#include "game/online/config/GlobalDataServiceApi.h"
#include "game/online/models/ClientSettings.h"

std::shared_ptr<User> currentUser() {
    auto* const users = ServiceLocator::safeGetService<UserServiceApi>();
    return users ? users->getUser() : nullptr;
}

std::shared_ptr<const GlobalGameData> currentGameData() {
    auto* const data = ServiceLocator::safeGetService<GlobalDataServiceApi>();
    return data ? data->getCachedData() : nullptr;
}

const ClientSettings& currentClientSettings() { return editableClientSettings(); }

ClientSettings& editableClientSettings() {
    // The cue keeps up with the finger, and the view is that along the cue.
    static ClientSettings withoutUser = [] {
        ClientSettings settings;
        settings.aimSensitivity = 0.3f;
        settings.perspectiveState = CamMode::ThreeD;
        return settings;
    }();
    const auto user = currentUser();
    return user ? *user->clientSettings : withoutUser;
}

// Menus save as they go, also with a client that is ending: then there is no link any more.
void saveClientSettings() {
    const auto user = currentUser();
    if (!user) return;
    const auto warn = [](std::exception_ptr failure) {
        logWarning("The settings weren't saved: " + describeFailure(failure));
    };
    UserServiceApi& users = service<UserServiceApi>();
    users.updateClientSettings(*user->clientSettings).done(*ServiceLocator::instance(), [](bool) {}, warn);
}
