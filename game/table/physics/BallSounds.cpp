#include "game/table/physics/BallSounds.h"

#include <algorithm>

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/ImpactSound.h"
#include "engine/types/TypeDescription.h"

void BallSounds::describe(TypeDescription<BallSounds>& type) { type.name("BallSounds").base<Component>(); }

void BallSounds::play(Kind kind, std::shared_ptr<AudioClip> clip, float speed) {
    blows.push_back({kind, std::move(clip), speed});
}

void BallSounds::onLate() {
    std::ranges::stable_sort(blows, std::greater(), &Blow::speed);
    for (const auto& [kind, clip, speed] : blows) {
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

AudioSource* BallSounds::idleSource(Kind kind) {
    constexpr std::size_t mostAtOnce = 3;
    std::vector<Ref<AudioSource>>& all = sources[static_cast<std::size_t>(kind)];
    for (const Ref<AudioSource>& source : all)
        if (!source->isPlaying()) return source.get();
    if (all.size() == mostAtOnce) return nullptr;
    return all.emplace_back(&object().addComponent<AudioSource>()).get();
}
