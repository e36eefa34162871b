#include "game/ui/toolkit/UiSounds.h"

#include "engine/audio/AudioSource.h"
#include "engine/motion/Tween.h"
#include "engine/types/TypeDescription.h"
#include "game/core/sound/SoundManager.h"
#include "game/ui/toolkit/AudioClipPlayerPlugin.h"

void UiSounds::describe(TypeDescription<UiSounds>& type) { type.name("UiSounds").base<Component>(); }

std::unique_ptr<AudioPlayerPlugin> UiSounds::createPlugin(AnimationAudioPlayer& owner) {
    return std::make_unique<AudioClipPlayerPlugin>(owner);
}

AudioSource* UiSounds::playSfx(const std::shared_ptr<AudioClip>& clip, float fadeInTime, float volume, bool loop) {
    SoundManager* const sounds = SoundManager::instance();
    AudioSource* const source = sounds ? sounds->playSfx(clip, fadeInTime, volume) : nullptr;
    if (source) source->setLoop(loop);
    return source;
}

void UiSounds::stopSfx(AudioSource& source, bool, float fadeOutTime, std::function<void()> onStopped) {
    const auto stop = [&source, onStopped] {
        source.stop();
        source.setLoop(false);  // the next sound takes the same source
        onStopped();
    };
    if (fadeOutTime > 0)
        tween(source, &AudioSource::volume, &AudioSource::setVolume, 0, fadeOutTime,
              {.onComplete = stop, .onKill = onStopped});
    else
        stop();
}
