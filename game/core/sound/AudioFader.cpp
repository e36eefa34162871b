/*
 * Moves the volume of an audio source frame by frame in one shared routine, fade, around which the
 * public ones put a start, a stop or a check of direction. It counts unscaled time and ends
 * without onArrival once the source is gone, has stopped or has another clip.
 */
#include "game/core/sound/AudioFader.h"

#include "engine/audio/AudioSource.h"

namespace {

// `onArrival` runs only if the fade has come to its end.
Routine fade(Ref<AudioSource> source, float fadeTime, float endVolume, std::function<void()> onArrival = {}) {
    if (!source || !source->clip()) co_return;
    const auto clip = source->clip();
    const float startVolume = source->volume();
    for (float elapsed = 0; source && source->isPlaying() && source->clip() == clip;) {
        elapsed += gameClock().unscaledDeltaTime();
        // A fadeTime of 0 arrives on the first pass, so it is never divided by. From 0.3 to 0 in
        // 0.5 s, the volume at 0.25 s is 0.15.
        const bool hasArrived = elapsed >= fadeTime || startVolume == endVolume;
        source->setVolume(hasArrived ? endVolume : std::lerp(startVolume, endVolume, elapsed / fadeTime));
        if (hasArrived && onArrival) onArrival();
        if (hasArrived) break;
        co_yield nextFrame();
    }
}

}  // namespace

Routine AudioFader::FadeOut(Ref<AudioSource> source, float fadeTime, bool clearClip) {
    return fade(source, fadeTime, 0, [source, clearClip] {
        source->stop();
        if (clearClip) source->setClip(nullptr);
    });
}

Routine AudioFader::FadeIn(Ref<AudioSource> source, float fadeTime, float endVolume) {
    if (!source || !source->clip()) co_return;
    source->setVolume(0);
    // Has to come before the fade, whose loop ends at once for a source that isn't playing.
    source->play();
    co_yield fade(source, fadeTime, endVolume);
}

Routine AudioFader::FadeDown(Ref<AudioSource> source, float fadeTime, float endVolume) {
    if (source && source->volume() > endVolume) co_yield fade(source, fadeTime, endVolume);
}

Routine AudioFader::FadeUp(Ref<AudioSource> source, float fadeTime, float endVolume) {
    if (source && source->volume() < endVolume) co_yield fade(source, fadeTime, endVolume);
}
