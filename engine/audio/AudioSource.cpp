#include "engine/audio/AudioSource.h"

#include <algorithm>

#include "engine/audio/Audio.h"
#include "engine/scene/Transform.h"

void AudioSource::setClip(std::shared_ptr<AudioClip> clip) {
    if (clip == ownClip) return;
    stop();
    ownClip = std::move(clip);
}

void AudioSource::play() {
    if (!ownClip || !isActiveAndEnabled()) return;
    voice.settings.brightness = 1;
    placeVoice();
    voice.play(gameAudio(), ownClip);
}

void AudioSource::onLate() {
    if (isPlaying()) placeVoice();
}

static float volumeAt(float distance, float nearest, float furthest, RollOff rollOff) {
    if (distance <= nearest) return 1;
    if (rollOff == RollOff::Logarithmic) return nearest / std::clamp(furthest, nearest, distance);
    return distance < furthest ? (furthest - distance) / (furthest - nearest) : 0;
}

void AudioSource::placeVoice() {
    const Ear& ear = gameAudio().ear;
    const Vec3 away = transform().position() - ear.position;
    const float distance = length(away);
    const float share = std::clamp(blend, 0.f, 1.f);
    voice.settings.volume = ownVolume * (1 - share + share * volumeAt(distance, nearest, furthest, decline));
    voice.settings.direction = Vec3::forward();
    if (share > 0 && distance > 0)
        voice.settings.direction = Vec3::forward() * (1 - share) + inverse(ear.rotation) * away * (share / distance);
}
