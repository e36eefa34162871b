/*
 * Turns a part of the time into a part of the way. Only the speeding-up form of each family is
 * written out; easeValue splits the enum value into family and side, then mirrors or halves that
 * form for the others. This relies on the enum listing In, Out and InOut of each family in that
 * order, right from InSine on.
 */
#include "engine/math/Ease.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Numbers.h"

namespace {

enum class Side { In, Out, InOut };

float powerIn(float t, int exponent) {
    float result = t;
    for (int i = 1; i < exponent; ++i) result *= t;
    return result;
}

float bounceOut(float t) {
    // The steepness is 2.75 squared, so the first parabola reaches exactly 1 at `part`. The later
    // ones dip to 0.75, 0.9375 and 0.984375 and meet at 1.
    constexpr float steepness = 7.5625f, part = 1 / 2.75f;  // each bounce is half as long as the one before
    if (t < part) return steepness * t * t;
    if (t < 2 * part) return steepness * (t - 1.5f * part) * (t - 1.5f * part) + 0.75f;
    if (t < 2.5f * part) return steepness * (t - 2.25f * part) * (t - 2.25f * part) + 0.9375f;
    return steepness * (t - 2.625f * part) * (t - 2.625f * part) + 0.984375f;
}

float elasticIn(float t, const EaseShape& shape) {
    // Below 1 the arcsine would have no value.
    const float amplitude = std::max(shape.amplitude, 1.0f);
    // Shifts the wave so that it passes through exactly 1 at t = 1, whatever the amplitude.
    const float shift = shape.period / (2 * pi) * std::asin(1 / amplitude);
    return -amplitude * std::exp2(10 * (t - 1)) * stableSin((t - 1 - shift) * 2 * pi / shape.period);
}

// The speeding-up form of the family whose first member is `family`.
float easeIn(Ease family, float t, const EaseShape& shape) {
    switch (family) {
        case Ease::InSine:
            return 1 - stableCos(t * pi / 2);
        case Ease::InQuad:
            return powerIn(t, 2);
        case Ease::InCubic:
            return powerIn(t, 3);
        case Ease::InQuart:
            return powerIn(t, 4);
        case Ease::InQuint:
            return powerIn(t, 5);
        case Ease::InExpo:
            return std::exp2(10 * (t - 1));
        case Ease::InCirc:
            return 1 - std::sqrt(1 - t * t);
        case Ease::InElastic:
            return elasticIn(t, shape);
        case Ease::InBack:
            return t * t * ((shape.overshoot + 1) * t - shape.overshoot);
        case Ease::InBounce:
            return 1 - bounceOut(1 - t);
        default:
            return t;
    }
}

// Ways alternate: there, back, there...
float flash(float t, int ways) { return pingPong(t * static_cast<float>(std::max(ways, 1)), 1); }

}  // namespace

float easeValue(Ease ease, float t, const EaseShape& shape) {
    // Must come before the fixed ends: with two flashes the movement is back at 0 when t is 1.
    if (ease == Ease::Flash) return flash(clamp01(t), shape.flashes);
    // The formulas don't all meet their ends; InExpo would start at 2^-10 instead of 0.
    if (t <= 0) return 0;
    if (t >= 1) return 1;
    if (ease == Ease::Linear) return t;

    // OutQuad is 4 places after InSine: 4 / 3 * 3 = 3 leads to InQuad, and 4 % 3 = 1 to Side::Out.
    const int number = static_cast<int>(ease) - static_cast<int>(Ease::InSine);
    const Ease family = static_cast<Ease>(static_cast<int>(Ease::InSine) + number / 3 * 3);
    switch (static_cast<Side>(number % 3)) {
        case Side::In:
            return easeIn(family, t, shape);
        case Side::Out:
            // Slowing down is speeding up played backwards and upside down.
            return 1 - easeIn(family, 1 - t, shape);
        default:
            break;
    }
    EaseShape wider = shape;  // each half is a whole movement, so elastic and back are adapted to look alike
    wider.period *= 1.5f;
    wider.overshoot *= 1.525f;
    // Two half-sized copies that meet at 0.5: InOutQuad gives 0.125 at 0.25 and 0.875 at 0.75.
    return t < 0.5f ? easeIn(family, t * 2, wider) / 2 : 1 - easeIn(family, 2 - t * 2, wider) / 2;
}
