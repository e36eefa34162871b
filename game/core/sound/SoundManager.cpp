#include "game/core/sound/SoundManager.h"

#include <algorithm>

#include "engine/audio/AudioSource.h"

AudioSource* SoundManager::playSfx(const std::shared_ptr<AudioClip>& clip, float /*fadeTime*/, float baseVolume) {
    if (!clip) return nullptr;
    const auto sources = object().getComponents<AudioSource>();
    const auto idle = std::ranges::find_if_not(sources, &AudioSource::isPlaying);
    AudioSource& source = idle == sources.end() ? object().addComponent<AudioSource>() : **idle;
    killTweensOf(source);  // of a sound that ended before it had faded out
    source.setClip(clip);
    source.setLoop(false);
    source.setVolume(baseVolume);
    source.play();
    return &source;
}

void SoundManager::stopSfx(const std::shared_ptr<AudioClip>& clip) {
    for (AudioSource* const source : object().getComponents<AudioSource>())
        if (source->clip() == clip) source->stop();
}

bool SoundManager::isPlaying(const std::shared_ptr<AudioClip>& clip) const {
    return std::ranges::any_of(object().getComponents<AudioSource>(), [&](const AudioSource* source) {
        return source->clip() == clip && source->isPlaying();
    });
}

void SoundManager::playMusic(const std::shared_ptr<AudioClip>& clip, float fadeTime) {
    if (clip && !(clip == wantedMusic && music->isPlaying())) changeMusic(clip, fadeTime);
}

void SoundManager::changeMusic(std::shared_ptr<AudioClip> clip, float fadeTime) {
    if (!music) music = &createObject("Music", &object())->addComponent<AudioSource>();
    wantedMusic = std::move(clip);
    const auto change = [this] {
        music->stop();
        music->setClip(wantedMusic);
        music->setVolume(1);
        music->setLoop(true);
        music->play();
    };
    musicFade.kill();
    if (fadeTime > 0 && music->isPlaying())
        musicFade = tween(*music, &AudioSource::volume, &AudioSource::setVolume, 0, fadeTime, {.onComplete = change});
    else
        change();
}
