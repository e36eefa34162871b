/*
 * Keeps the driver in play, publishes the start and stop of modes, and stores the favorite camera
 * for each user. The driver registers itself and calls the enter and exit methods. The user's id
 * comes from the login event, so the preference keys change with a login.
 */
#include "game/table/modes/GameModeManager.h"

#include "engine/preferences/Preferences.h"
#include "game/core/events/EventBusRef.h"
#include "game/online/accounts/UserEvents.h"
#include "game/online/models/User.h"
#include "game/table/modes/GameModeBaseDriver.h"

namespace {

using Change = GameModeManager::GameModeChangeEvent;

void announce(const Change& change) {
    // Without a bus the news is dropped.
    if (EventBusRef::instanceValid()) EventBusRef::instance()->eventBus().publish(change);
}

}  // namespace

GameModeBaseDriver* GameModeManager::getCurrentGameMode() {
    return instanceValid() ? instance()->currentGameModeDriver.get() : nullptr;
}

void GameModeManager::onFirstFrame() {
    if (EventHub::instanceInvalid()) return;
    EventHub::instance()->subscribe<UserLoginEvent>(*this, [this](const UserLoginEvent& login) {
        // A login without a user keeps the id from before.
        if (login.user) userId = login.user->id;
    });
}

void GameModeManager::onEnterGameMode(GameModeBaseDriver& driver) {
    announce({&driver, Change::GameModeChangeType::GameModeStarted});
}

void GameModeManager::onExitGameMode(GameModeBaseDriver& driver) {
    announce({&driver, Change::GameModeChangeType::GameModeStopped});
}

// Publishes no stop itself: that follows from onExitGameMode(), which the driver calls when it is
// destroyed.
void GameModeManager::endCurrentGameMode() {
    if (currentGameModeDriver) currentGameModeDriver->quit();
    currentGameModeDriver = nullptr;
}

std::string GameModeManager::getPlayerPrefUserKey(const std::string& key) const {
    // Before a login "defaultCamera" becomes "common.defaultCamera"; for the id "42" it is
    // "42.defaultCamera".
    return (userId.empty() ? "common" : userId) + "." + key;
}

CamMode GameModeManager::getDefaultCamera() const {
    // The camera is saved as its enum number, so reordering CamMode would change the meaning of
    // saved choices.
    return static_cast<CamMode>(preferences().getInt(getPlayerPrefUserKey(DEFAULT_CAMERA_KEY)));
}

void GameModeManager::setDefaultCamera(CamMode mode) {
    preferences().setInt(getPlayerPrefUserKey(DEFAULT_CAMERA_KEY), static_cast<int>(mode));
    preferences().save();
}
