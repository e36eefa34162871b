/*
 * Plays each sound through an AudioSource on the manager's own object, and finds the sounds again
 * by their clip.
 */
#include "game/app/SoundManager.h"

#include <algorithm>

#include "engine/audio/AudioSource.h"

AudioSource* SoundManager::playSfx(const std::shared_ptr<AudioClip>& clip, float /*fadeTime*/, float baseVolume) {
    if (!clip) return nullptr;
    const auto sources = object().getComponents<AudioSource>();
    // A source that has finished is used again. Another is added only when all are busy, so three
    // sounds at once need three sources, and the fourth, later, needs none.
    const auto idle = std::ranges::find_if_not(sources, &AudioSource::isPlaying);
    AudioSource& source = idle == sources.end() ? object().addComponent<AudioSource>() : **idle;
    source.setClip(clip);
    source.setVolume(baseVolume);
    source.play();
    return &source;
}

void SoundManager::stopSfx(const std::shared_ptr<AudioClip>& clip) {
    // The same clip may sound from several sources, and all of them stop.
    for (AudioSource* const source : object().getComponents<AudioSource>())
        if (source->clip() == clip) source->stop();
}

bool SoundManager::isPlaying(const std::shared_ptr<AudioClip>& clip) const {
    return std::ranges::any_of(object().getComponents<AudioSource>(), [&](const AudioSource* source) {
        return source->clip() == clip && source->isPlaying();
    });
}
