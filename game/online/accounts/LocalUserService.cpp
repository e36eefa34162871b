/*
 * Keeps one fixed user in memory and his settings in the preferences as JSON. The constructor
 * loads them once; each update changes the user in place and then saves.
 */
#include "game/online/accounts/LocalUserService.h"

#include "engine/preferences/Preferences.h"
#include "engine/types/Json.h"
#include "game/online/models/ClientSettings.h"

namespace {

// Under another key the settings stored so far would not be found, and the player would get those
// of ofNewPlayer.
constexpr const char* settingsKey = "localUser.clientSettings";

// The cue keeps up with the finger, and the view is that along the cue.
ClientSettings ofNewPlayer() {
    ClientSettings settings;
    settings.aimSensitivity = 0.3f;
    settings.perspectiveState = CamMode::ThreeD;
    return settings;
}

// Settings that are missing or can't be parsed are replaced as a whole by those of ofNewPlayer.
User storedUser() {
    User user;
    user.id = "local";
    user.username = "Player 1";
    *user.clientSettings =
        tryFromJson<ClientSettings>(preferences().getString(settingsKey, "")).value_or(ofNewPlayer());
    return user;
}

}  // namespace

LocalUserService::LocalUserService() : user(std::make_shared<User>(storedUser())) {}

// Writes into the existing settings object, so whoever holds the user from getUser sees the
// change.
void LocalUserService::updateClientSettings(const ClientSettings& settings) {
    *user->clientSettings = settings;
    preferences().setString(settingsKey, toJson(settings));
    preferences().save();
}
