/*
 * Computes sines, cosines, arc cosines, powers and decimal text for the fixed-point numbers. The
 * sine blends two neighbouring entries of a table, and the cosine is a shifted sine. A power goes
 * through the base-2 logarithm and back, and the arc cosine through the arc tangent. Each step
 * rounds, so regrouping a formula can change the last bits of its result.
 */
#include "game/table/physics/numbers/Fix64.h"

#include <cstdlib>
#include <vector>

namespace {

constexpr std::int64_t one = Fix64::one.raw(), pi = Fix64::pi.raw(), halfPi = Fix64::piOver2.raw();
constexpr Fix64 ln2 = Fix64::fromRaw(0xB17217F7);

// Wraps around where the operator would stop at the limits.
std::int64_t wrappingProduct(std::int64_t a, std::int64_t b) {
    return static_cast<std::int64_t>(static_cast<__int128>(a) * b >> 32);
}
std::int64_t wrappingSum(std::int64_t a, std::int64_t b) {
    return static_cast<std::int64_t>(static_cast<std::uint64_t>(a) + static_cast<std::uint64_t>(b));
}

// The sine over a quarter turn, both ends included.
constexpr int lastSine = (Fix64::piOver2.raw() >> 15) - 1;
std::int64_t sineAt(int index) {
    static const std::vector<std::int64_t> table = [] {
        std::vector<std::int64_t> sines(lastSine + 1);
        const double step = 3.14159265358979323846 / 2 / lastSine;
        for (int i = 0; i <= lastSine; i++) sines[i] = static_cast<std::int64_t>(std::sin(i * step) * 0x1p32);
        return sines;
    }();
    return table[index];
}

Fix64 log2(Fix64 x) {
    if (x <= Fix64::zero) throw std::domain_error("Non-positive value passed to Ln");
    std::int64_t result = 0, rest = x.raw();
    for (; rest < one; rest <<= 1) result -= one;
    for (; rest >= 2 * one; rest >>= 1) result += one;
    // Squaring doubles the logarithm, so each round yields its next binary digit: 1.5 squared is
    // 2.25, which reaches 2, so the digit worth a half is set and 1.125 goes on.
    for (std::int64_t bit = one / 2; bit != 0; bit >>= 1) {
        rest = wrappingProduct(rest, rest);
        if (rest < 2 * one) continue;
        rest >>= 1;
        result += bit;
    }
    return Fix64::fromRaw(result);
}

Fix64 pow2(Fix64 x) {
    if (x == Fix64::zero) return Fix64::one;
    const bool negative = x < Fix64::zero;
    if (negative) x = -x;
    if (x == Fix64::one) return negative ? Fix64::half : Fix64::two;
    if (x >= Fix64(31)) return negative ? Fix64::one / Fix64::maxValue : Fix64::maxValue;
    const std::int64_t fraction = x.raw() & 0xFFFFFFFF;
    Fix64 result = Fix64::one, term = Fix64::one;
    // The series of e^(fraction * ln 2), until a term rounds to zero. For -2.5 the half gives
    // about 1.4142, the shift by 2 makes it 5.6569, and the reciprocal is 0.1768.
    for (int i = 1; term != Fix64::zero; i++) {
        term = Fix64::fromRaw(wrappingProduct(wrappingProduct(fraction, term.raw()), ln2.raw())) / Fix64(i);
        result += term;
    }
    result = Fix64::fromRaw(static_cast<std::int64_t>(static_cast<std::uint64_t>(result.raw()) << x.wholePart()));
    return negative ? Fix64::one / result : result;
}

Fix64 atan(Fix64 z) {
    if (z == Fix64::zero) return Fix64::zero;
    const bool negative = z < Fix64::zero;
    if (negative) z = -z;
    const bool inverted = z > Fix64::one;
    // The series shrinks fast only up to 1; above it, atan(z) is a quarter turn less atan(1 / z).
    if (inverted) z = Fix64::one / z;
    const Fix64 square = z * z, twoSquares = square * Fix64::two, squarePlusOne = square + Fix64::one;
    const Fix64 divisorStep = squarePlusOne * Fix64::two;
    Fix64 dividend = twoSquares, divisor = squarePlusOne * Fix64(3);
    Fix64 result = Fix64::one, term = Fix64::one;
    // Each term is less than half the one before. At z = 1 they run 1, 1/3, 2/15 towards a sum of
    // pi / 2, which the last formula halves to pi / 4.
    for (int i = 2; i < 30 && term != Fix64::zero; i++) {
        term *= dividend / divisor;
        result += term;
        dividend += twoSquares;
        divisor += divisorStep;
    }
    result = result * z / squarePlusOne;
    if (inverted) result = Fix64::piOver2 - result;
    return negative ? -result : result;
}

}  // namespace

Fix64 sin(Fix64 angle) {
    std::int64_t turned = angle.raw();
    constexpr std::int64_t manyTurns = 7'244'019'458'077'122'842;  // pi times 2^29
    // Starts with large multiples of a full turn, which carry more digits of pi than one rounded
    // turn does, and ends with a single turn. The remainder keeps the angle's sign, hence the turn
    // added below.
    for (int i = 0; i < 29; i++) turned %= manyTurns >> i;
    if (angle.raw() < 0) turned += Fix64::piTimes2.raw();
    const bool flipVertical = turned >= pi;
    while (turned >= pi) turned -= pi;
    const bool flipHorizontal = turned >= halfPi;
    if (flipHorizontal) turned -= halfPi;

    constexpr Fix64 entriesPerRadian = Fix64(lastSine) / Fix64::piOver2;
    const Fix64 position = Fix64::fromRaw(wrappingProduct(turned, entriesPerRadian.raw()));
    // Position 10.75 takes entry 11 and, as the error is -0.25, goes a quarter of the way back to
    // entry 10.
    const Fix64 rounded = round(position), error = position - rounded;
    const int index = static_cast<int>(rounded.wholePart()), next = index + sign(error);
    // In the second quarter the sine falls again, so the table is read from its end and delta is
    // subtracted.
    const std::int64_t nearest = sineAt(flipHorizontal ? lastSine - index : index);
    const std::int64_t second = sineAt(flipHorizontal ? lastSine - next : next);
    const std::int64_t delta = wrappingProduct(error.raw(), std::abs(nearest - second));
    const std::int64_t value = flipHorizontal ? nearest - delta : nearest + delta;
    return Fix64::fromRaw(flipVertical ? -value : value);
}

Fix64 cos(Fix64 angle) {
    // Both shifts lead to the same sine, a full turn apart; shifting towards zero keeps large
    // angles within range.
    return sin(Fix64::fromRaw(wrappingSum(angle.raw(), angle.raw() > 0 ? -(pi + halfPi) : halfPi)));
}

Fix64 acos(Fix64 x) {
    if (x < -Fix64::one || x > Fix64::one) throw std::domain_error("Acos takes numbers from -1 to 1");
    if (x == Fix64::zero) return Fix64::piOver2;
    // For a negative x the arc tangent is negative: for -0.5 it is -1.0472, and adding pi gives
    // 2.0944.
    const Fix64 result = atan(sqrt(Fix64::one - x * x) / x);
    return x < Fix64::zero ? result + Fix64::pi : result;
}

Fix64 pow(Fix64 base, Fix64 exponent) {
    if (base == Fix64::one || exponent == Fix64::zero) return Fix64::one;
    if (base == Fix64::zero) {
        if (exponent < Fix64::zero) throw std::domain_error("division by zero");
        return Fix64::zero;
    }
    return pow2(exponent * log2(base));
}

std::string Fix64::toString() const {
    constexpr std::uint64_t places = 10'000'000'000;
    const std::uint64_t size = magnitude(bits);
    const auto scaled = static_cast<unsigned __int128>(size) * places + (std::uint64_t{1} << 31);
    const auto whole = static_cast<std::uint64_t>((scaled >> 32) / places);
    const auto fraction = static_cast<std::uint64_t>((scaled >> 32) % places);
    std::string text = std::to_string(whole);
    if (fraction != 0) {
        // The 1 put in front keeps leading zeros: 0.05 gives 10500000000, then 0500000000, then
        // 05.
        const std::string digits = std::to_string(places + fraction).substr(1);
        text += "." + digits.substr(0, digits.find_last_not_of('0') + 1);
    }
    return bits < 0 ? "-" + text : text;
}
