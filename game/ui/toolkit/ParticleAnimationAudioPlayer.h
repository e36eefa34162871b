// Plays a cue when particles appear and another one when they go.
#pragma once
#include "engine/scene/Component.h"

class AnimationAudioPlayer;
class ParticleSystem;

class ParticleAnimationAudioPlayer : public Component {
public:
    static void describe(TypeDescription<ParticleAnimationAudioPlayer>& type);

protected:
    void onFirstFrame() override;
    void onFrame() override;

private:
    Ref<AnimationAudioPlayer> enterSoundPlayer, exitSoundPlayer;
    Ref<ParticleSystem> particles;
    int currentParticleCount = 0;
};
