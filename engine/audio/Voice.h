// Plays one clip at a time.
#pragma once
#include <memory>

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioDevice.h"

class Audio;

class Voice {
public:
    Voice() = default;
    ~Voice() { stop(); }
    Voice(const Voice&) = delete;
    Voice& operator=(const Voice&) = delete;

    VoiceSettings settings;  // changes take effect while it plays

    // Starts the clip anew, also while it plays.
    void play(Audio& audio, std::shared_ptr<const AudioClip> clip);
    void stop();
    bool isPlaying() const { return audio != nullptr; }

private:
    friend class Audio;
    Audio* audio = nullptr;  // only while it plays
    std::shared_ptr<const AudioClip> clip;
    double position = 0;  // in seconds of the clip
    AudioDevice::Channel channel = AudioDevice::none;
};
