/*
 * Hands a voice to `Audio` and takes it back, ending the old sound before a new one starts.
 */
#include "engine/audio/Voice.h"

#include "engine/audio/Audio.h"

void Voice::play(Audio& on, std::shared_ptr<const AudioClip> newClip) {
    stop();
    clip = std::move(newClip);
    position = 0;
    on.start(*this);
}

void Voice::play(Audio& on, AudioStream newStream) {
    stop();
    stream = std::move(newStream);
    play(on, std::shared_ptr<const AudioClip>());
}

void Voice::stop() {
    if (audio) audio->remove(*this);
}
