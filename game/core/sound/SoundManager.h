// Plays sounds that belong to no place in the scene.
#pragma once
#include <memory>

#include "engine/motion/Tween.h"
#include "game/core/startup/ComponentSingleton.h"

class AudioClip;
class AudioSource;

class SoundManager : public ComponentSingleton<SoundManager> {
public:
    AudioSource* playSfx(const std::shared_ptr<AudioClip>& clip, float fadeTime = 0, float baseVolume = 1);
    void stopSfx(const std::shared_ptr<AudioClip>& clip);
    bool isPlaying(const std::shared_ptr<AudioClip>& clip) const;

    // Music plays on until another one comes, which waits until the old one has faded out.
    static constexpr float DEFAULT_FADE_TIME = 0.5f;
    void playMusic(const std::shared_ptr<AudioClip>& clip, float fadeTime = DEFAULT_FADE_TIME);
    void stopMusic(float fadeTime = DEFAULT_FADE_TIME) { changeMusic(nullptr, fadeTime); }

private:
    void changeMusic(std::shared_ptr<AudioClip> clip, float fadeTime);
    Ref<AudioSource> music;
    std::shared_ptr<AudioClip> wantedMusic;
    Tween musicFade;
};
