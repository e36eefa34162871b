/*
 * Compares the particle count of each frame with that of the frame before, and plays one cue for a
 * rise and another for a fall.
 */
#include "game/ui/toolkit/ParticleAnimationAudioPlayer.h"

#include "engine/base/Log.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/types/TypeDescription.h"
#include "game/ui/toolkit/AnimationAudioPlayer.h"

void ParticleAnimationAudioPlayer::describe(TypeDescription<ParticleAnimationAudioPlayer>& type) {
    type.name("ParticleAnimationAudioPlayer")
        .base<Component>()
        .field("enterSoundPlayer", &ParticleAnimationAudioPlayer::enterSoundPlayer)
        .field("exitSoundPlayer", &ParticleAnimationAudioPlayer::exitSoundPlayer);
}

void ParticleAnimationAudioPlayer::onFirstFrame() {
    particles = getComponent<ParticleSystem>();
    if (!particles) logError("ParticleAudioPlayer: Missing ParticleSystem");
}

void ParticleAnimationAudioPlayer::onFrame() {
    if (!particles) return;
    const int count = particles->particleCount();
    // Equal counts pick the enter cue here too, but the next line then plays nothing. A fall from
    // 5 to 3 sounds once, not twice.
    const Ref<AnimationAudioPlayer>& cue = count < currentParticleCount ? exitSoundPlayer : enterSoundPlayer;
    if (count != currentParticleCount && cue) cue->playClip();
    currentParticleCount = count;
}
