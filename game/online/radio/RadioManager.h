// The announcer of battles. The radio plays while a screen wants it, the player's switch is on and the remote
// configuration names a station; the music is silent meanwhile. A stream that fails is tried again after a second.
#pragma once
#include <memory>
#include <optional>

#include "engine/base/Event.h"
#include "game/core/startup/ComponentSingleton.h"
#include "game/online/models/RadioStationData.h"

class RadioPlayer;
enum class StreamingStatus;
struct VantelUpdatedEvent;

class RadioManager : public ComponentSingleton<RadioManager> {
public:
    static constexpr const char* KEY_ANNOUNCER_SETTING = "announcerSetting";
    RadioManager();
    ~RadioManager() override;

    Event<> onAnnouncerStateChange;
    Event<std::string> OnErrorPlaying;
    std::optional<RadioAnnouncerData> radioAnnouncerData;

    void startRadio();
    void stopRadio();
    bool isMicHot() const { return wantRadioPlaying && station; }
    StreamingStatus GetStreamingStatus() const;

    // Each player's own.
    bool isAnnouncerOn() const;
    void setAnnouncerState(bool on);
    void resetUserSettings();

protected:
    void onFirstFrame() override;
    void onFrame() override;
    void onPause(bool paused) override;
    void onQuit() override;
    void onDestroy() override;

private:
    void takeConfiguration(const VantelUpdatedEvent& configuration);
    void fixRadioState();
    void leaveStation();
    std::string preferenceKey() const;

    std::optional<RadioStationData> station;
    std::string currentRadioUrl;  // empty while the radio is off
    std::unique_ptr<RadioPlayer> radioPlayer;
    std::optional<double> radioRetryTimer;
    std::string userId;
    int currentStreamId = 0;
    bool wantRadioPlaying = false;
};
