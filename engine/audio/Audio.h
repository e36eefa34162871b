// All sounds that play now. They follow real time, with loudspeakers and without: a silent sound ends like any other.
#pragma once
#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/audio/Voice.h"
#include "engine/math/Quat.h"

struct PlayedClip {
    std::string name;
    float volume;
    bool operator==(const PlayedClip&) const = default;
};

// Where the sounds in the scene are heard from.
struct Ear {
    Vec3 position;
    Quat rotation;
};

class Audio {
public:
    Audio();
    ~Audio();
    Audio(const Audio&) = delete;
    Audio& operator=(const Audio&) = delete;

    using DeviceOpener = std::function<std::unique_ptr<AudioDevice>()>;  // gives none where there is no sound
    // Connects a device, and again when it is lost or when it comes later. Without one everything is silent.
    void open(DeviceOpener opener);
    void openSpeakers() { open(AudioDevice::openSpeakers); }
    // Plays into memory from now on, for measurements; each `record` goes on where the last one ended.
    void openRecorder() { open(AudioDevice::openRecorder); }
    std::vector<float> record(float seconds);  // stereo, interleaved, 48,000 samples a second

    Ear ear;  // follows the main camera

    // Called at the start of each frame with the real time since the last one. Changed settings are heard from here on.
    void step(float realSeconds);
    // While the application is in the background: sounds stand still.
    void setPaused(bool paused);

    // The latest started clips, oldest first.
    const std::deque<PlayedClip>& played() const { return history; }

private:
    friend class Voice;
    void connect();
    void start(Voice& voice);
    AudioDevice::Channel channelFor(const Voice& voice);
    void feed(Voice& voice);
    void remove(Voice& voice);

    DeviceOpener opener;
    std::unique_ptr<AudioDevice> device;  // none while silent
    float secondsUntilNextTry = 0;
    std::vector<Voice*> voices;  // those that play
    std::deque<PlayedClip> history;
    bool paused = false, hasResumed = false;
};

// The sound of the running application.
Audio& gameAudio();
