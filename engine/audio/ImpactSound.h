// How loud and how bright a blow sounds, from its speed.
#pragma once
#include <algorithm>
#include <cmath>

struct ImpactSound {
    float volume;
    float brightness;
};

// `speed` as a share of the fastest possible; from half of that on it is as loud as it gets. Slow bodies touch each
// other for longer, which swallows the high tones.
inline ImpactSound impactSound(float speed) {
    const float volume = std::clamp(2 * std::abs(speed), 0.f, 1.f);
    return {volume, std::pow(volume, 0.25f)};
}
