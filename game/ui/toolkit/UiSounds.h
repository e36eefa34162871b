// Plays the sound cues of views and controls through the sound manager.
#pragma once
#include "engine/scene/Component.h"
#include "game/ui/toolkit/AnimationAudioPlayer.h"

class UiSounds : public Component, public IClipAudioPlayer {
public:
    static void describe(TypeDescription<UiSounds>& type);

    std::unique_ptr<AudioPlayerPlugin> createPlugin(AnimationAudioPlayer& owner) override;
    AudioSource* playSfx(const std::shared_ptr<AudioClip>& clip, float fadeInTime, float volume, bool loop) override;
    void stopSfx(AudioSource& source, bool isLooping, float fadeOutTime, std::function<void()> onStopped) override;

protected:
    // At once, not in its first frame: views that wake earlier would stay silent for ever.
    void onWake() override { AnimationAudioPlayer::addAudioPlayer(this); }
    void onDestroy() override { AnimationAudioPlayer::removeAudioPlayer(this); }
};
