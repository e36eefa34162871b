// Plays one clip at a time.
#pragma once
#include <functional>
#include <memory>

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioDevice.h"

class Audio;

// A sound without an end, whose samples are asked for a little before they are heard: on the main thread, at the start
// of a frame. `read` fills all of them, interleaved, and starts and stops no sound.
struct AudioStream {
    std::string name;
    int channels = 1, rate = 0;
    std::function<void(std::span<std::int16_t>)> read;
};

class Voice {
public:
    Voice() = default;
    ~Voice() { stop(); }
    Voice(const Voice&) = delete;
    Voice& operator=(const Voice&) = delete;

    VoiceSettings settings;  // changes take effect while it plays

    // Starts the clip anew, also while it plays.
    void play(Audio& audio, std::shared_ptr<const AudioClip> clip);
    void play(Audio& audio, AudioStream stream);
    void stop();
    bool isPlaying() const { return audio != nullptr; }

private:
    friend class Audio;
    Audio* audio = nullptr;  // only while it plays
    std::shared_ptr<const AudioClip> clip;
    AudioStream stream;   // without a clip
    double position = 0;  // in seconds of the clip; below 0, how much of the stream has been read ahead
    AudioDevice::Channel channel = AudioDevice::none;
};
