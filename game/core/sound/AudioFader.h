// Routines that move the volume of an audio source, in real time. Each ends by itself when the source stops or gets
// another clip.
#pragma once
#include "engine/async/Routine.h"
#include "engine/base/Ref.h"

class AudioSource;

class AudioFader {
public:
    static Routine FadeOut(Ref<AudioSource> source, float fadeTime, bool clearClip);  // and stops it
    static Routine FadeIn(Ref<AudioSource> source, float fadeTime, float endVolume);  // starts it, from silence
    static Routine FadeDown(Ref<AudioSource> source, float fadeTime, float endVolume);
    static Routine FadeUp(Ref<AudioSource> source, float fadeTime, float endVolume);
};
