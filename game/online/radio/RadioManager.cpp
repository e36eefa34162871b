/*
 * Brings the radio in line with three things: the screen's wish, the player's switch and the
 * configured station. Whatever changes one of them ends in fixRadioState or leaveStation, which
 * start or drop the player. The current URL marks that the music is muted, and it outlives a
 * failed or paused player, so the music doesn't come back between two tries. Each frame drives the
 * player and replaces it after an error.
 */
#include "game/online/radio/RadioManager.h"

#include "engine/async/Clock.h"
#include "engine/preferences/Preferences.h"
#include "engine/types/Json.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/events/EventHub.h"
#include "game/core/sound/SoundManager.h"
#include "game/online/accounts/UserEvents.h"
#include "game/online/config/VantelServiceApi.h"
#include "game/online/models/User.h"
#include "game/online/radio/RadioPlayer.h"

namespace {

constexpr double secondsBeforeRetry = 1;

// Empty or unreadable text gives nothing; unreadable text is also reported, but doesn't stop the
// configuration from being taken.
template<class Record>
std::optional<Record> recordIn(const VantelConfig& entry) try {
    if (entry.stringVal.empty()) return std::nullopt;
    return fromJson<Record>(entry.stringVal);
} catch (const JsonException&) {
    CrashManager::sendHandledCrashReport(std::current_exception());
    return std::nullopt;
}

// Muting and restoring come in pairs, so it is called only when the current URL becomes set or
// empty.
void makeRoomForRadio(bool isOn) {
    SoundManager* const sounds = SoundManager::instance();
    if (!sounds) return;
    isOn ? sounds->muteMusic() : sounds->restoreMutedMusic();
    isOn ? sounds->duckSfx() : sounds->restoreDuckedSfx();
}

}  // namespace

// Both are defined here because the header knows RadioPlayer only by name, and unique_ptr needs
// the whole type to delete it.
RadioManager::RadioManager() = default;
RadioManager::~RadioManager() = default;

void RadioManager::onFirstFrame() {
    EventHub::instance()->subscribe<UserLoginEvent>(*this, [this](const UserLoginEvent& login) {
        // Only the first login goes on to subscribe; later ones just change whose setting is used.
        if (!std::exchange(userId, login.user->id).empty()) return;
        EventHub::instance()->subscribe<VantelUpdatedEvent>(
            *this, [this](const VantelUpdatedEvent& configuration) { takeConfiguration(configuration); });
    });
}

void RadioManager::takeConfiguration(const VantelUpdatedEvent& configuration) {
    station = recordIn<RadioStationData>(configuration["radioConfig"]);
    // An empty URL counts as no station, since an empty current URL already means that the radio
    // is off.
    if (station && station->radioURL.empty()) station.reset();
    radioAnnouncerData = recordIn<RadioAnnouncerData>(configuration["announcer"]);
    fixRadioState();
}

// ---- the wish and the switch ----

void RadioManager::startRadio() {
    wantRadioPlaying = true;
    fixRadioState();
}

void RadioManager::stopRadio() {
    wantRadioPlaying = false;
    leaveStation();
}

std::string RadioManager::preferenceKey() const {
    // For a user "42" the key is "42.announcerSetting", before any login
    // "common.announcerSetting".
    return (userId.empty() ? "common" : userId) + '.' + KEY_ANNOUNCER_SETTING;
}

// A player who never touched the switch has it on.
bool RadioManager::isAnnouncerOn() const { return preferences().getInt(preferenceKey(), 1) != 0; }

void RadioManager::setAnnouncerState(bool on) {
    preferences().setInt(preferenceKey(), on);
    preferences().save();
    fixRadioState();
    // Raised last, so that listeners find the setting saved and the radio already switched.
    onAnnouncerStateChange.raise();
}

void RadioManager::resetUserSettings() {
    if (userId.empty()) return;
    preferences().deleteKey(preferenceKey());
    preferences().save();
}

// ---- the stream ----

StreamingStatus RadioManager::GetStreamingStatus() const {
    return radioPlayer ? radioPlayer->GetStreamingStatus() : StreamingStatus::Black;
}

// Can be called at any time: a player on the right URL is left running. isMicHot comes first
// because it also proves that there is a station to look into.
void RadioManager::fixRadioState() {
    if (!isMicHot() || !isAnnouncerOn()) return leaveStation();
    if (station->radioURL != currentRadioUrl) {
        // Leaving empties the current URL, so the new one is set after it.
        leaveStation();
        currentRadioUrl = station->radioURL;
        makeRoomForRadio(true);
    }
    radioRetryTimer.reset();
    // After a failure or a pause the URL is unchanged, and only the player is made anew, with the
    // next stream number.
    if (!radioPlayer) radioPlayer = std::make_unique<RadioPlayer>(*station, ++currentStreamId);
}

void RadioManager::leaveStation() {
    radioPlayer.reset();
    radioRetryTimer.reset();
    // The exchange makes the restoring happen once, however often the station is left.
    if (!std::exchange(currentRadioUrl, "").empty()) makeRoomForRadio(false);
}

// A due retry runs first, so its new player is updated in the same frame. A stream that fails at
// 10.0 is tried again in the first frame after 11.0.
void RadioManager::onFrame() {
    const double now = gameClock().unscaledTime();
    if (radioRetryTimer && now > *radioRetryTimer) fixRadioState();
    if (!radioPlayer) return;
    radioPlayer->update();
    const std::string reason = radioPlayer->errorReason();
    if (reason.empty()) return;
    // The text was copied before, and listeners to the error find the player already gone.
    radioPlayer.reset();
    radioRetryTimer = now + secondsBeforeRetry;
    OnErrorPlaying.raise(reason);
}

void RadioManager::onPause(bool paused) {
    radioRetryTimer.reset();
    // A pause drops the stream but not the current URL, so the music stays muted; coming back
    // opens a new stream if the radio is still wanted.
    paused ? radioPlayer.reset() : fixRadioState();
}

void RadioManager::onQuit() { radioPlayer.reset(); }

void RadioManager::onDestroy() {
    radioPlayer.reset();
    ComponentSingleton::onDestroy();
}
