/*
 * Plays a clip through one `Voice` and keeps its loudness and direction in step with the distance
 * to the ear. `play` places the voice before it starts. `onLate`, in the last late stage, places
 * it again while it sounds, so changes to volume, blend or distances reach the voice there.
 */
#include "engine/audio/AudioSource.h"

#include <algorithm>

#include "engine/audio/Audio.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"

static void describe(EnumDescription<RollOff>& type) {
    type.value("Logarithmic", RollOff::Logarithmic).value("Linear", RollOff::Linear);
}

void AudioSource::describe(TypeDescription<AudioSource>& type) {
    type.name("AudioSource")
        .base<Component>()
        .property("clip", &AudioSource::clip, &AudioSource::setClip)
        .property("volume", &AudioSource::volume, &AudioSource::setVolume)
        .property("pitch", &AudioSource::pitch, &AudioSource::setPitch)
        .property("loop", &AudioSource::loop, &AudioSource::setLoop)
        .property("spatialBlend", &AudioSource::spatialBlend, &AudioSource::setSpatialBlend)
        .property("minDistance", &AudioSource::minDistance, &AudioSource::setMinDistance)
        .property("maxDistance", &AudioSource::maxDistance, &AudioSource::setMaxDistance)
        .property("rollOff", &AudioSource::rollOff, &AudioSource::setRollOff)
        .field("priority", &AudioSource::priority)
        .field("stereoPan", &AudioSource::stereoPan)
        .field("reverbZoneMix", &AudioSource::reverbZoneMix)
        .field("dopplerLevel", &AudioSource::dopplerLevel)
        .field("spread", &AudioSource::spread)
        .field("bypassEffects", &AudioSource::bypassEffects)
        .field("bypassListenerEffects", &AudioSource::bypassListenerEffects)
        .field("bypassReverbZones", &AudioSource::bypassReverbZones)
        .operation("play", &AudioSource::play)
        .operation("stop", &AudioSource::stop);
}

void AudioSource::setClip(std::shared_ptr<AudioClip> clip) {
    // The same clip set again plays on undisturbed.
    if (clip == ownClip) return;
    stop();
    ownClip = std::move(clip);
}

void AudioSource::play() {
    if (!ownClip || !isActiveAndEnabled()) return;
    // A brightness set before this call is lost; set it after `play`.
    voice.settings.brightness = 1;
    placeVoice();
    voice.play(gameAudio(), ownClip);
}

void AudioSource::onLate() {
    if (isPlaying()) placeVoice();
}

// With nearest 1 and furthest 500, a logarithmic distance of 4 gives 1/4, and from 500 on it stays
// at 1/500. Linear with 1 and 11 gives (11 - 6) / 10 = 0.5 at 6. There the divisor is above 0,
// because the distance lies between the two.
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
    // A blend of 0.5 where the distance leaves 0.2 gives 0.5 + 0.5 * 0.2 = 0.6 of the own volume.
    voice.settings.volume = ownVolume * (1 - share + share * volumeAt(distance, nearest, furthest, decline));
    voice.settings.direction = Vec3::forward();
    // `share / distance` also scales `away` to unit length, so a source right at the ear has to
    // keep the forward direction. The inverse rotation turns world space into the ear's.
    if (share > 0 && distance > 0)
        voice.settings.direction = Vec3::forward() * (1 - share) + inverse(ear.rotation) * away * (share / distance);
}
