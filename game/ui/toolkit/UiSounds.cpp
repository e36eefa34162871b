/*
 * Hands requests for sounds to the SoundManager, choosing its looping or single calls by a flag.
 * Without a manager, requests do nothing.
 */
#include "game/ui/toolkit/UiSounds.h"

#include "engine/audio/AudioSource.h"
#include "engine/types/TypeDescription.h"
#include "game/core/sound/SoundManager.h"
#include "game/ui/toolkit/AudioClipPlayerPlugin.h"

void UiSounds::describe(TypeDescription<UiSounds>& type) { type.name("UiSounds").base<Component>(); }

std::unique_ptr<AudioPlayerPlugin> UiSounds::createPlugin(AnimationAudioPlayer& owner) {
    return std::make_unique<AudioClipPlayerPlugin>(owner);
}

AudioSource* UiSounds::playSfx(const std::shared_ptr<AudioClip>& clip, float fadeInTime, float volume, bool loop) {
    SoundManager* const sounds = SoundManager::instance();
    // Callers have to expect null, which here means that nothing plays.
    if (!sounds) return nullptr;
    return loop ? sounds->loopSfx(clip, fadeInTime, volume) : sounds->playSfx(clip, fadeInTime, volume);
}

// `isLooping` has to match the `loop` given to playSfx(), as the manager has separate calls for
// each. Without a manager `onStopped` isn't called.
void UiSounds::stopSfx(AudioSource& source, bool isLooping, float fadeOutTime, std::function<void()> onStopped) {
    SoundManager* const sounds = SoundManager::instance();
    if (!sounds) return;
    if (isLooping)
        sounds->stopLoopingSfx(&source, fadeOutTime, false, std::move(onStopped));
    else
        sounds->stopSfx(&source, fadeOutTime, std::move(onStopped));
}
