// Plays sounds that belong to no place in the scene.
#pragma once
#include <memory>

#include "game/core/startup/ComponentSingleton.h"

class AudioClip;
class AudioSource;

class SoundManager : public ComponentSingleton<SoundManager> {
public:
    AudioSource* playSfx(const std::shared_ptr<AudioClip>& clip, float fadeTime = 0, float baseVolume = 1);
    void stopSfx(const std::shared_ptr<AudioClip>& clip);
    bool isPlaying(const std::shared_ptr<AudioClip>& clip) const;
};
