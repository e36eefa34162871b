/*
 * Gathers the blows of a frame in play and sounds them together in onLate, which then empties the
 * list. Waiting until then lets equal clips merge and the hardest blows go first.
 */
#include "game/table/physics/BallSounds.h"

#include <algorithm>

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/ImpactSound.h"
#include "engine/types/TypeDescription.h"

void BallSounds::describe(TypeDescription<BallSounds>& type) { type.name("BallSounds").base<Component>(); }

void BallSounds::play(Kind kind, std::shared_ptr<AudioClip> clip, float speed) {
    constexpr float leastHeard = 0.002f;
    if (speed < leastHeard) return;
    // A ball that runs into several at once, or rattles in the jaws of a pocket, is heard once: equal sounds add up.
    const auto same = std::ranges::find(blows, clip, &Blow::clip);
    // Two blows with the same clip at 0.3 and 0.5 become one at 0.5.
    if (same == blows.end())
        blows.push_back({kind, std::move(clip), speed});
    else
        same->speed = std::max(same->speed, speed);
}

void BallSounds::onLate() {
    constexpr int mostInFrame = 3;
    std::array<int, 3> started{};
    std::ranges::stable_sort(blows, std::greater(), &Blow::speed);
    for (const auto& [kind, clip, speed] : blows) {
        // Counted for each kind apart: of five different ball clips the three fastest pass, and
        // cushions still have their own three.
        if (++started[static_cast<std::size_t>(kind)] > mostInFrame) continue;
        AudioSource* const source = idleSource(kind);
        if (!source) continue;
        const auto [volume, brightness] = impactSound(speed);
        source->setClip(clip);
        source->setVolume(volume);
        source->play();
        source->setBrightness(brightness);
    }
    blows.clear();
}

// Reuses a source that has fallen silent and adds one only when all are busy. With eight busy it
// returns null, and the blow is dropped.
AudioSource* BallSounds::idleSource(Kind kind) {
    constexpr std::size_t mostAtOnce = 8;  // with those that are dying away
    std::vector<Ref<AudioSource>>& all = sources[static_cast<std::size_t>(kind)];
    for (const Ref<AudioSource>& source : all)
        if (!source->isPlaying()) return source.get();
    if (all.size() == mostAtOnce) return nullptr;
    return all.emplace_back(&object().addComponent<AudioSource>()).get();
}
