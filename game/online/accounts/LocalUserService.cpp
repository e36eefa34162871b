#include "game/online/accounts/LocalUserService.h"

#include "engine/preferences/Preferences.h"
#include "engine/types/Json.h"

namespace {

constexpr const char* settingsKey = "localUser.clientSettings";

// The cue keeps up with the finger, and the view is that along the cue.
constexpr ClientSettings ofNewPlayer{.aimSensitivity = 0.3f, .perspectiveState = 1};

User storedUser() {
    const std::string settings = preferences().getString(settingsKey, "");
    return {"local", "Player 1", tryFromJson<ClientSettings>(settings).value_or(ofNewPlayer)};
}

}  // namespace

LocalUserService::LocalUserService() : user(std::make_shared<User>(storedUser())) {}

void LocalUserService::updateClientSettings(const ClientSettings& settings) {
    user->clientSettings = settings;
    preferences().setString(settingsKey, toJson(settings));
    preferences().save();
}
