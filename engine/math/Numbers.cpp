#include "engine/math/Numbers.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstdint>
#include <limits>

bool approximately(float a, float b) {
    const float scale = 1e-6f * std::max(std::fabs(a), std::fabs(b));
    return std::fabs(b - a) < std::max(scale, 8 * std::numeric_limits<float>::denorm_min());
}

float smoothStep(float a, float b, float t) {
    t = clamp01(t);
    return lerpUnclamped(a, b, t * t * (3 - 2 * t));
}

float moveTowards(float from, float to, float maxStep) {
    if (std::fabs(to - from) <= maxStep) return to;
    return to < from ? from - maxStep : from + maxStep;
}

float repeat(float x, float length) {
    const float rest = x - std::floor(x / length) * length;
    return rest < 0 || rest >= length ? 0 : rest;
}

float pingPong(float x, float length) { return length - std::fabs(repeat(x, length * 2) - length); }

float deltaAngle(float from, float to) {
    const float delta = repeat(to - from, 360);
    return delta > 180 ? delta - 360 : delta;
}

float lerpAngle(float from, float to, float t) { return from + deltaAngle(from, to) * clamp01(t); }

float moveTowardsAngle(float from, float to, float maxStep) {
    const float delta = deltaAngle(from, to);
    if (std::fabs(delta) <= maxStep) return to;
    return delta < 0 ? from - maxStep : from + maxStep;
}

int saturatedInt(double x) {
    if (x >= 2147483647.0) return std::numeric_limits<int>::max();
    if (x <= -2147483648.0) return std::numeric_limits<int>::min();
    return std::isnan(x) ? 0 : static_cast<int>(x);
}

int saturatedInt(float x) { return saturatedInt(static_cast<double>(x)); }

// The processor's standing mode of rounding, which nothing in the game changes.
float roundToEven(float x) { return std::nearbyint(x); }
double roundToEven(double x) { return std::nearbyint(x); }
int roundToInt(float x) { return saturatedInt(roundToEven(x)); }
int floorToInt(float x) { return saturatedInt(std::floor(x)); }
int ceilToInt(float x) { return saturatedInt(std::ceil(x)); }

namespace {

// The bits of 2 / pi behind the binary point, enough for the largest float.
constexpr uint32_t twoOverPi[] = {0xA2F9836E, 0x4E441529, 0xFC2757D1, 0xF534DDC0,
                                  0xDB629599, 0x3C439041, 0xFE5163AB, 0xDEBBC561};

struct Turned {
    int quarters;  // whole quarter turns, 0 to 3
    double rest;   // from -pi/4 to pi/4
};

// Splits an angle into quarter turns and a rest, exactly enough even where the rest is tiny.
Turned turned(float x) {
    constexpr double quarter = 1.5707963267948966;
    if (std::fabs(x) <= 0.785398f) return {0, x};

    const uint32_t bits = std::bit_cast<uint32_t>(std::fabs(x));
    const uint64_t mantissa = (bits & 0x7FFFFF) | 0x800000;
    const int exponent = static_cast<int>(bits >> 23) - 150;  // |x| = mantissa * 2^exponent
    // Only 2 bits before and some 90 behind the point of mantissa * 2/pi * 2^exponent matter: bits of 2/pi that count
    // more than 4 quarters, times a whole mantissa, are left out.
    const int first = std::max(exponent - 2, 0);
    const uint32_t* words = twoOverPi + first / 32;
    unsigned __int128 window = 0;
    for (int i = 0; i < 4; ++i) window = window << 32 | words[i];
    window = window << first % 32 >> 32;  // 96 bits from `first` on
    // product = |x| * 2/pi * 2^(first + 96 - exponent), without whole turns
    const unsigned __int128 product = window * mantissa;
    const int point = first + 96 - exponent;
    const int quarters = static_cast<int>(product >> point) & 3;
    const unsigned __int128 fraction = product << (128 - point);
    // As a signed number the fraction goes from -1/2 to 1/2, with the next quarter as its zero.
    const double rest = static_cast<double>(static_cast<__int128>(fraction)) * 0x1p-128 * quarter;
    const int nearest = quarters + static_cast<int>(fraction >> 127);
    return x < 0 ? Turned{-nearest & 3, -rest} : Turned{nearest & 3, rest};
}

// Taylor's series: on an eighth of a turn the first part left out is below the last bit of a double.
double sineOfRest(double x) {
    const double s = x * x;
    double sum = -1.0 / 1307674368000;
    for (const double part : {1.0 / 6227020800, -1.0 / 39916800, 1.0 / 362880, -1.0 / 5040, 1.0 / 120, -1.0 / 6})
        sum = sum * s + part;
    return x + x * (s * sum);
}

double cosineOfRest(double x) {
    const double s = x * x;
    double sum = 1.0 / 20922789888000;
    for (const double part :
         {-1.0 / 87178291200, 1.0 / 479001600, -1.0 / 3628800, 1.0 / 40320, -1.0 / 720, 1.0 / 24, -1.0 / 2})
        sum = sum * s + part;
    return 1 + s * sum;
}

float sineAfter(Turned angle, int moreQuarters) {
    const int quarters = (angle.quarters + moreQuarters) & 3;
    const double value = quarters % 2 == 0 ? sineOfRest(angle.rest) : cosineOfRest(angle.rest);
    return static_cast<float>(quarters < 2 ? value : -value);
}

}  // namespace

float stableSin(float x) {
    return std::isfinite(x) ? sineAfter(turned(x), 0) : std::numeric_limits<float>::quiet_NaN();
}
float stableCos(float x) {
    return std::isfinite(x) ? sineAfter(turned(x), 1) : std::numeric_limits<float>::quiet_NaN();
}
