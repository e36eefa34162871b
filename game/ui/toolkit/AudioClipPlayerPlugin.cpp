/*
 * Keeps the play list of one cue and a record of the sources it started. playClip moves through
 * the list, which is shuffled anew after each round unless the cue plays in order, and records the
 * source it gets. fadeOut takes that record, skips entries that no longer play their clip, and
 * stops the rest.
 */
#include "game/ui/toolkit/AudioClipPlayerPlugin.h"

#include <algorithm>
#include <utility>

#include "engine/audio/AudioSource.h"
#include "engine/base/Log.h"
#include "engine/base/PerRun.h"
#include "engine/base/Random.h"
#include "game/ui/toolkit/AnimationUtils.h"

namespace {

using Clips = std::vector<std::shared_ptr<AudioClip>>;

// Swaps from the back, each place with one at or before it. This needs range to leave out its
// upper bound, as n is the list's size on the first step.
void shuffle(Clips& clips) {
    static PerRun<Random> random;  // sounds don't shift the order of the game's own numbers
    for (int n = static_cast<int>(clips.size()); n > 1; --n) std::swap(clips[n - 1], clips[random->range(0, n)]);
}

}  // namespace

AudioClipPlayerPlugin::AudioClipPlayerPlugin(AnimationAudioPlayer& owner)
    : cue(owner), audioPlayer(AnimationAudioPlayer::getAudioPlayer<IClipAudioPlayer>()) {
    if (cue.audioClips.size() < 2 || cue.playInOrder) return;
    shuffle(cue.audioClips);
    // The first step in chooseNext then lands on 0.
    audioClipIndex = -1;
}

void AudioClipPlayerPlugin::chooseNext() {
    Clips& clips = cue.audioClips;
    if (clips.size() < 2 || ++audioClipIndex < static_cast<int>(clips.size())) return;
    audioClipIndex = 0;
    if (cue.playInOrder) return;
    // If the whole list is one clip, no order avoids a repeat and the loop would never end. For A,
    // A, B after A, the count is 2 of 3, so it shuffles until B leads.
    const bool hasChoice = std::ranges::count(clips, lastClipPlayed) < std::ssize(clips);
    do shuffle(clips);
    while (hasChoice && clips.front() == lastClipPlayed);
}

void AudioClipPlayerPlugin::playClip() {
    if (cue.audioClips.empty() || !audioPlayer) return;
    chooseNext();
    lastClipPlayed = cue.audioClips.at(audioClipIndex);
    // A failing player is reported and not passed on, so the caller carries on without the sound.
    try {
        if (AudioSource* const source =
                audioPlayer->playSfx(lastClipPlayed, cue.fadeInTime, cue.customVolume, cue.loop))
            playingAudioSources.push_back({source, lastClipPlayed});
    } catch (...) {
        reportFailure(FailureKind::callback, std::current_exception(), AnimationUtils::getOwnerString(&cue.object()));
    }
}

void AudioClipPlayerPlugin::fadeOut() {
    // Emptying the record first keeps a second call from stopping the same sounds again.
    for (const auto& [source, clip] : std::exchange(playingAudioSources, {})) {
        if (!source || !audioPlayer || !source->isPlaying() || source->clip() != clip) continue;
        if (std::ranges::count(*stoppingAudioSources, source)) continue;
        // Listed before stopSfx, so that even an immediate callback finds the entry to erase.
        stoppingAudioSources->push_back(source);
        audioPlayer->stopSfx(*source, cue.loop, cue.fadeOutTime,
                             [stopping = stoppingAudioSources, source] { std::erase(*stopping, source); });
    }
}
