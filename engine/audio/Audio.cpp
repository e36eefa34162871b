#include "engine/audio/Audio.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/PerRun.h"

static constexpr std::size_t historyLength = 1000;

Audio::Audio() = default;

Audio::~Audio() {
    for (Voice* voice : voices) voice->audio = nullptr;
}

void Audio::openSpeakers() { connect(AudioDevice::openSpeakers); }
void Audio::openRecorder() { connect(AudioDevice::openRecorder); }

void Audio::connect(std::unique_ptr<AudioDevice> (*open)()) {
    device.reset();  // there can be only one
    device = open();
    for (Voice* voice : voices)
        voice->channel = device ? device->start(voice->clip, voice->settings, voice->position) : AudioDevice::none;
}

std::vector<float> Audio::record(float seconds) { return device ? device->record(seconds) : std::vector<float>(); }

void Audio::step(float realSeconds) {
    if (paused) return;
    if (std::exchange(hasResumed, false)) realSeconds = 0;  // the time away didn't count
    if (device && !device->isConnected()) openSpeakers();   // headphones were pulled out
    const std::vector<Voice*> now = voices;
    for (Voice* voice : now) {
        const double length = voice->clip->length();
        voice->position += double(realSeconds) * std::max(voice->settings.pitch, 0.f);
        if (voice->position < length) {
            if (device) device->set(voice->channel, voice->settings);
        } else if (voice->settings.loop && length > 0) {
            voice->position = std::fmod(voice->position, length);
            if (device) device->set(voice->channel, voice->settings);
        } else {
            // The loudspeakers are some milliseconds behind: the end of the clip is still to be heard.
            if (device) device->release(voice->channel);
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
    if (device) voice.channel = device->start(voice.clip, voice.settings, 0);
    history.push_back({voice.clip->name(), voice.settings.volume});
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
