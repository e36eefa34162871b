/*
 * Passes the play and fade requests of a cue on to every sound player that was registered when the
 * cue woke. Players enter a shared list, and a waking cue asks each of them for a plug-in, which
 * the cue then owns. So a player has to register before the cues that it should serve wake up.
 * Requests come from direct calls or from the `play` flag, which is compared with its last value
 * each frame.
 */
#include "game/ui/toolkit/AnimationAudioPlayer.h"

#include <algorithm>

#include "engine/audio/AudioClip.h"
#include "engine/base/PerRun.h"
#include "engine/types/TypeDescription.h"

void AnimationAudioPlayer::describe(TypeDescription<AnimationAudioPlayer>& type) {
    type.name("AnimationAudioPlayer")
        .base<Component>()
        .field("audioClips", &AnimationAudioPlayer::audioClips)
        .field("loop", &AnimationAudioPlayer::loop)
        .field("fadeInTime", &AnimationAudioPlayer::fadeInTime)
        .field("fadeOutTime", &AnimationAudioPlayer::fadeOutTime)
        .field("playInOrder", &AnimationAudioPlayer::playInOrder)
        .field("doNotInterrupt", &AnimationAudioPlayer::doNotInterrupt)
        .field("customVolume", &AnimationAudioPlayer::customVolume)
        .field("play", &AnimationAudioPlayer::play)
        .operation("playClip", &AnimationAudioPlayer::playClip)
        .operation("fadeOut", &AnimationAudioPlayer::fadeOut);
}

std::vector<Ref<IAudioPlayerBase>>& AnimationAudioPlayer::audioPlayers() {
    static PerRun<std::vector<Ref<IAudioPlayerBase>>> players;
    return *players;
}

void AnimationAudioPlayer::addAudioPlayer(IAudioPlayerBase* player) {
    // A player listed twice would give each new cue two plug-ins, and so every sound twice.
    if (std::ranges::count(audioPlayers(), player) == 0) audioPlayers().emplace_back(player);
}

void AnimationAudioPlayer::removeAudioPlayer(const IAudioPlayerBase* player) {
    // Empty references go as well. The order of the rest stays, on which `getAudioPlayer` depends,
    // and plug-ins that cues already hold are not touched.
    std::erase_if(audioPlayers(), [&](const auto& known) { return !known || known.get() == player; });
}

void AnimationAudioPlayer::onWake() {
    for (const Ref<IAudioPlayerBase>& player : audioPlayers())
        if (player) audioPlugIns.push_back(player->createPlugin(*this));
}

void AnimationAudioPlayer::playClip() {
    if (!enabled()) return;
    for (const auto& plugIn : audioPlugIns) plugIn->playClip();
}

void AnimationAudioPlayer::fadeOut() {
    // Only the fade is refused; `playClip` doesn't look at this flag.
    if (doNotInterrupt) return;
    for (const auto& plugIn : audioPlugIns) plugIn->fadeOut();
}

void AnimationAudioPlayer::onFrame() {
    // `lastPlay` starts false, so a flag that is already true at the first frame plays the cue.
    // One that flips and returns between two frames goes unnoticed.
    if (play == lastPlay) return;
    lastPlay = play;
    play ? playClip() : fadeOut();
}
