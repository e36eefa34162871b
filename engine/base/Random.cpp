/*
 * Provides two sources of numbers. `Random` moves a 64-bit state forward and scales 32-bit draws
 * to the range asked for, but uses up scripted numbers first. `SubtractiveRandom` fills a table
 * from its seed, then subtracts pairs of entries and writes each result back. A seed fixes either
 * sequence, so an added, dropped or reordered call changes what later callers get.
 */
#include "engine/base/Random.h"

#include <algorithm>
#include <cstdlib>
#include <string>

#include "engine/base/Exception.h"
#include "engine/base/PerRun.h"
#include "engine/base/Seeds.h"
#include "engine/math/Color.h"
#include "engine/math/Vec.h"

Random::Random() : state(freshSeed()) {}

// SplitMix64
uint32_t Random::draw() {
    ++drawCount;
    uint64_t x = state += 0x9E3779B97F4A7C15;
    x = (x ^ x >> 30) * 0xBF58476D1CE4E5B9;
    x = (x ^ x >> 27) * 0x94D049BB133111EB;
    return static_cast<uint32_t>((x ^ x >> 31) >> 32);
}

// False means that nothing is scripted and the caller must draw. A scripted number is removed and
// counted before the check, so one that throws is used up too. The state stays where it was.
bool Random::takeScripted(double from, double to, double& result) {
    if (scripted.empty()) return false;
    result = scripted.front();
    scripted.pop_front();
    ++drawCount;
    if (result >= from && result <= to) return true;
    throw Exception("The scripted random number " + std::to_string(result) + " is not between " + std::to_string(from) +
                    " and " + std::to_string(to));
}

float Random::range(float from, float to) {
    if (double result; takeScripted(std::min(from, to), std::max(from, to), result)) return static_cast<float>(result);
    // The divisor is the largest draw, so the share reaches 1 and `to` can come up.
    const double share = draw() / 4294967295.0;
    return static_cast<float>(from + (static_cast<double>(to) - from) * share);
}

int Random::range(int from, int to) {
    if (to < from) throw Exception("A random number from " + std::to_string(from) + " to " + std::to_string(to));
    if (double result; takeScripted(from, std::max(from, to - 1), result)) return static_cast<int>(result);
    // At most 4294967295, so the product with a draw fits in 64 bits. The shift keeps the draw's
    // share of the width: for 0 to 6, a draw of 2147483648 gives 3. Equal ends still use up a
    // draw.
    const uint64_t width = static_cast<uint64_t>(static_cast<int64_t>(to) - from);
    return static_cast<int>(from + static_cast<int64_t>(draw() * width >> 32));
}

Vec3 Random::pointInUnitSphere() {
    for (;;) {
        const float x = range(-1.0f, 1.0f), y = range(-1.0f, 1.0f), z = range(-1.0f, 1.0f);
        const Vec3 point = {x, y, z};
        // Points in the cube's corners are dropped, which keeps the spread even but makes the
        // number of draws vary.
        if (squaredLength(point) <= 1) return point;
    }
}


Random& sharedRandom() {
    static PerRun<Random> shared;
    return *shared;
}

namespace {

constexpr int32_t base = 2147483647;

// Seeds above 161803398 make differences that pass the ends of 32 bits; the sequence counts on their wrapping round.
int32_t difference(int32_t a, int32_t b) {
    const int32_t result = static_cast<int32_t>(static_cast<uint32_t>(a) - static_cast<uint32_t>(b));
    // Brings a negative difference back up by `base`: 1 minus 5 gives 2147483643.
    return result < 0 ? static_cast<int32_t>(static_cast<uint32_t>(result) + base) : result;
}

}  // namespace

SubtractiveRandom::SubtractiveRandom(int32_t seed) {
    // INT32_MIN has no positive counterpart in 32 bits. A seed and its negative give the same
    // sequence.
    int32_t last = 161803398 - (seed == INT32_MIN ? INT32_MAX : std::abs(seed));
    int32_t value = 1;
    values[55] = last;
    for (int i = 1; i <= 54; ++i) {
        // 21 and 55 share no factor, so the steps 21, 42, 8 and so on meet each place from 1 to 54
        // once.
        const int place = 21 * i % 55;
        values[place] = value;
        value = difference(last, value);
        last = values[place];
    }
    // Each entry loses the one 31 places on, round the ring: entry 1 uses 32, entry 25 uses 1.
    for (int round = 0; round < 4; ++round)
        for (int i = 1; i <= 55; ++i) values[i] = difference(values[i], values[1 + (i + 30) % 55]);
}

int32_t SubtractiveRandom::next() {
    // Both indices go round 1 to 55 and keep their distance; the first call reads places 1 and 22.
    first = first == 55 ? 1 : first + 1;
    second = second == 55 ? 1 : second + 1;
    int32_t result = static_cast<int32_t>(static_cast<uint32_t>(values[first]) - static_cast<uint32_t>(values[second]));
    // `base` itself would make `nextDouble` return 1.
    if (result == base) --result;
    if (result < 0) result += base;
    return values[first] = result;
}

double SubtractiveRandom::nextDouble() { return next() * (1.0 / base); }

int32_t SubtractiveRandom::next(int32_t end) {
    if (end < 0) throw Exception("A random number below " + std::to_string(end));
    return static_cast<int32_t>(nextDouble() * end);
}

int32_t SubtractiveRandom::next(int32_t from, int32_t end) {
    if (from > end) throw Exception("A random number from " + std::to_string(from) + " to " + std::to_string(end));
    // In 64 bits, as the distance between two 32-bit numbers can be too big for 32.
    const int64_t width = static_cast<int64_t>(end) - from;
    if (width <= base)
        return static_cast<int32_t>(static_cast<int64_t>(nextDouble() * static_cast<double>(width)) + from);
    // Wider than one number reaches: a second one decides the sign.
    const int32_t size = next();
    // The signed size lies within 2147483646 of zero, so the share runs from 0 to just below 1.
    // This path uses up two numbers, the narrow one only one.
    const double share = ((next() % 2 == 0 ? -size : size) + 2147483646.0) / 4294967293.0;
    return static_cast<int32_t>(static_cast<int64_t>(share * static_cast<double>(width)) + from);
}
