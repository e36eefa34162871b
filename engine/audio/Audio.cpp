/*
 * Keeps the list of playing voices and moves each along by real time, whether or not a device is
 * there to be heard. `step` does the work once a frame: it looks after the device, advances
 * positions, refills streams and removes clips that are over. Because positions are kept here,
 * `connect` can go on with the clips on a new device where they were. Voices are not owned;
 * `start` and `remove` keep the list and each voice's pointer back in agreement.
 */
#include "engine/audio/Audio.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/PerRun.h"

static constexpr std::size_t historyLength = 1000;
static constexpr float secondsBetweenTries = 2;
static constexpr float streamPieceSeconds = 0.1f, streamAheadSeconds = 0.4f;  // a slow frame is not heard

Audio::Audio() = default;

Audio::~Audio() {
    // Voices may live longer than this and must not call back into it.
    for (Voice* voice : voices) voice->audio = nullptr;
}

void Audio::open(DeviceOpener newOpener) {
    opener = std::move(newOpener);
    connect();
}

void Audio::connect() {
    secondsUntilNextTry = secondsBetweenTries;
    device.reset();  // there can be only one
    device = opener();
    for (Voice* voice : voices) voice->channel = channelFor(*voice);
}

AudioDevice::Channel Audio::channelFor(const Voice& voice) {
    if (!device) return AudioDevice::none;
    return voice.clip ? device->start(voice.clip, voice.settings, voice.position) : device->startStream(voice.settings);
}

// A stream that isn't heard is read as fast as one that is.
void Audio::feed(Voice& voice) {
    const bool isHeard = voice.channel != AudioDevice::none;
    if (isHeard) device->set(voice.channel, voice.settings);
    // For a stream the position is minus the seconds still in stock. Unheard at -0.4, a frame of
    // 0.1 seconds at pitch 1 takes it to -0.3, and one more piece is read.
    voice.position = isHeard ? -device->secondsQueued(voice.channel) : std::min(voice.position, 0.0);
    const AudioStream& stream = voice.stream;
    // At least one frame, or a very low rate would give empty pieces and the loop below would
    // never end.
    const auto frames = std::max<std::size_t>(std::size_t(float(stream.rate) * streamPieceSeconds), 1);
    while (-voice.position < streamAheadSeconds) {
        std::vector<std::int16_t> samples(frames * std::size_t(stream.channels));
        stream.read(samples);
        const AudioClip piece(stream.name, stream.channels, stream.rate, std::move(samples));
        if (isHeard) device->append(voice.channel, piece);
        voice.position -= piece.length();
    }
}

std::vector<float> Audio::record(float seconds) { return device ? device->record(seconds) : std::vector<float>(); }

void Audio::step(float realSeconds) {
    if (paused) return;
    if (std::exchange(hasResumed, false)) realSeconds = 0;  // the time away didn't count
    secondsUntilNextTry -= realSeconds;
    const bool isLost = opener && !(device && device->isConnected());  // headphones were pulled out, or never in
    // The countdown goes on while a device works, so a loss after more than two seconds is
    // answered at once; further tries are two seconds apart.
    if (isLost && secondsUntilNextTry <= 0) connect();
    if (device) device->step();
    // A copy, since `remove` takes voices out of the list.
    const std::vector<Voice*> now = voices;
    for (Voice* voice : now) {
        const double length = voice->clip ? voice->clip->length() : 0;
        voice->position += double(realSeconds) * std::max(voice->settings.pitch, 0.f);
        if (!voice->clip) {
            feed(*voice);
        } else if (voice->position < length) {
            if (device) device->set(voice->channel, voice->settings);
        } else if (voice->settings.loop && length > 0) {
            // A long frame may skip whole rounds: 5.2 seconds into a clip of 2 goes on at 1.2. An
            // empty clip can't loop and ends below.
            voice->position = std::fmod(voice->position, length);
            if (device) device->set(voice->channel, voice->settings);
        } else {
            // The loudspeakers are some milliseconds behind: the end of the clip is still to be heard.
            if (device) device->release(voice->channel);
            // Without this `remove` would stop the channel and silence the end just released.
            voice->channel = AudioDevice::none;
            remove(*voice);
        }
    }
}

void Audio::setPaused(bool pause) {
    paused = pause;
    hasResumed = !pause;
    if (device) device->setPaused(pause);
}

void Audio::start(Voice& voice) {
    voice.audio = this;
    voices.push_back(&voice);
    voice.channel = channelFor(voice);
    history.push_back({voice.clip ? voice.clip->name() : voice.stream.name, voice.settings.volume});
    if (history.size() > historyLength) history.pop_front();
}

void Audio::remove(Voice& voice) {
    if (device) device->stop(voice.channel);
    voice.channel = AudioDevice::none;
    voice.audio = nullptr;
    std::erase(voices, &voice);
}

Audio& gameAudio() {
    static PerRun<Audio> audio;
    return *audio;
}
