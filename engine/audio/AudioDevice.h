// The loudspeakers, or a recorder in memory, behind OpenAL. `Audio` alone uses it.
#pragma once
#include <map>
#include <memory>
#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/audio/MusicReader.h"
#include "engine/math/Vec.h"

struct VoiceSettings {
    float volume = 1;      // 0 to 1
    float pitch = 1;       // speed, and pitch with it
    float brightness = 1;  // what is left of the sharp high tones, 0 to 1
    bool loop = false;
    Vec3 direction = Vec3::forward();  // seen from the ear; heard in mono clips only
};

class AudioDevice {
public:
    using Channel = unsigned;
    static constexpr Channel none = 0;

    static std::unique_ptr<AudioDevice> openSpeakers();  // none where the machine has no sound
    static std::unique_ptr<AudioDevice> openRecorder();
    ~AudioDevice();
    AudioDevice(const AudioDevice&) = delete;
    AudioDevice& operator=(const AudioDevice&) = delete;

    bool isConnected() const;
    void setPaused(bool paused);
    void step();  // once a frame: music is read on, and what was stopped fades away
    std::vector<float> record(float seconds);

    // Gives `none`, and no sound, when too many play.
    Channel start(const std::shared_ptr<const AudioClip>& clip, const VoiceSettings& settings, double position);
    void set(Channel channel, const VoiceSettings& settings);
    void stop(Channel channel);
    void release(Channel channel);  // lets it end by itself

    // A channel that plays pieces one after the other, and goes on when one comes after it has run dry.
    Channel startStream(const VoiceSettings& settings);
    void append(Channel channel, const AudioClip& piece);
    float secondsQueued(Channel channel);  // still to be heard

private:
    struct Piece {
        unsigned buffer;
        float seconds;
    };
    struct Playing {
        bool isHeld = false;  // by a voice
        int framesToFade = 0;
        std::vector<Piece> pieces = {};  // of a stream or of music, oldest first
        std::unique_ptr<MusicReader> music = {};
        float musicAhead = 0;  // seconds that are decoded before they are heard
        bool musicLoops = false;
    };

    AudioDevice(void* device, const int* attributes);
    Channel freeChannel();
    unsigned bufferOf(const std::shared_ptr<const AudioClip>& clip);
    void feedMusic(Channel channel, float secondsAhead);
    void clear(Channel channel);

    void* device;   // ALCdevice
    void* context;  // ALCcontext
    unsigned filter = 0;
    std::map<Channel, Playing> channels;
    std::map<std::weak_ptr<const AudioClip>, unsigned, std::owner_less<>> buffers;
};
