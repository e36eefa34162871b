// A signed number with 32 fractional bits. Every machine and every build computes the same bits with it, so that two
// players can each simulate a shot and agree. What doesn't fit ends at the nearest limit; nothing wraps around.
#pragma once
#include <cmath>
#include <compare>
#include <cstdint>
#include <limits>
#include <stdexcept>
#include <string>

template<class T>
class TypeDescription;

class Fix64 {
public:
    static const Fix64 minValue, maxValue, zero, half, one, two;
    static const Fix64 pi, piOver2, piTimes2, deg2Rad, rad2Deg;

    constexpr Fix64() = default;
    constexpr explicit Fix64(int whole) : bits(whole * (std::int64_t{1} << 32)) {}
    // Cuts towards zero. Numbers out of range end at the limits, and what is no number becomes zero.
    constexpr explicit Fix64(double number) : bits(toBits(number)) {}
    constexpr explicit Fix64(float number) : bits(toBits(number)) {}
    static constexpr Fix64 fromRaw(std::int64_t raw) {
        Fix64 made;
        made.bits = raw;
        return made;
    }

    // The number times 2^32: the form in which it is stored and sent.
    constexpr std::int64_t raw() const { return bits; }
    constexpr std::int64_t wholePart() const { return bits >> 32; }
    constexpr explicit operator float() const { return static_cast<float>(bits) * 0x1p-32F; }
    constexpr explicit operator double() const { return static_cast<double>(bits) * 0x1p-32; }

    static void describe(TypeDescription<Fix64>& type);

    constexpr auto operator<=>(const Fix64&) const = default;

    friend constexpr Fix64 operator+(Fix64 a, Fix64 b) {
        std::int64_t sum = 0;
        if (__builtin_add_overflow(a.bits, b.bits, &sum)) [[unlikely]]
            return limit(a.bits < 0);
        return fromRaw(sum);
    }
    friend constexpr Fix64 operator-(Fix64 a, Fix64 b) {
        std::int64_t difference = 0;
        if (__builtin_sub_overflow(a.bits, b.bits, &difference)) [[unlikely]]
            return limit(a.bits < 0);
        return fromRaw(difference);
    }
    constexpr Fix64 operator-() const { return Fix64() - *this; }
    // Rounds towards negative infinity.
    friend constexpr Fix64 operator*(Fix64 a, Fix64 b) {
        const __int128 product = static_cast<__int128>(a.bits) * b.bits;
        const auto high = static_cast<std::int64_t>(product >> 64);
        if (high != static_cast<std::int32_t>(high)) [[unlikely]]
            return limit(high < 0);
        return fromRaw(static_cast<std::int64_t>(product >> 32));
    }
    // Rounds to the nearest, halves away from zero.
    friend constexpr Fix64 operator/(Fix64 a, Fix64 b) {
        if (b.bits == 0) throw std::domain_error("division by zero");
        const std::uint64_t dividend = magnitude(a.bits), divisor = magnitude(b.bits);
        const bool negative = (a.bits ^ b.bits) < 0;
        unsigned __int128 twice = 0;
        if (dividend >> 31 == 0)
            twice = (dividend << 33) / divisor;
        else
            twice = (static_cast<unsigned __int128>(dividend) << 33) / divisor;
        const unsigned __int128 quotient = (twice + 1) >> 1;
        if (quotient >> 63 != 0) [[unlikely]]
            return limit(negative);
        const auto result = static_cast<std::int64_t>(quotient);
        return fromRaw(negative ? -result : result);
    }
    constexpr Fix64& operator+=(Fix64 b) { return *this = *this + b; }
    constexpr Fix64& operator-=(Fix64 b) { return *this = *this - b; }
    constexpr Fix64& operator*=(Fix64 b) { return *this = *this * b; }

    // At most ten decimal places.
    std::string toString() const;

private:
    static constexpr Fix64 limit(bool negative) {
        using Limits = std::numeric_limits<std::int64_t>;
        return fromRaw(negative ? Limits::min() : Limits::max());
    }
    static constexpr std::uint64_t magnitude(std::int64_t bits) {
        return bits < 0 ? -static_cast<std::uint64_t>(bits) : static_cast<std::uint64_t>(bits);
    }
    static constexpr std::int64_t toBits(double number) {
        if (number != number) return 0;
        if (number >= 0x1p31) return std::numeric_limits<std::int64_t>::max();
        if (number <= -0x1p31) return std::numeric_limits<std::int64_t>::min();
        return static_cast<std::int64_t>(number * 0x1p32);
    }

    std::int64_t bits = 0;
};

inline constexpr Fix64 Fix64::minValue = fromRaw(std::numeric_limits<std::int64_t>::min());
inline constexpr Fix64 Fix64::maxValue = fromRaw(std::numeric_limits<std::int64_t>::max());
inline constexpr Fix64 Fix64::zero = Fix64(0);
inline constexpr Fix64 Fix64::half = fromRaw(0x80000000);
inline constexpr Fix64 Fix64::one = Fix64(1);
inline constexpr Fix64 Fix64::two = Fix64(2);
inline constexpr Fix64 Fix64::pi = fromRaw(0x3243F6A88);
inline constexpr Fix64 Fix64::piOver2 = fromRaw(0x1921FB544);
inline constexpr Fix64 Fix64::piTimes2 = fromRaw(0x6487ED511);
inline constexpr Fix64 Fix64::deg2Rad = pi * two / Fix64(360);
inline constexpr Fix64 Fix64::rad2Deg = one / deg2Rad;

constexpr int sign(Fix64 x) { return (x.raw() > 0) - (x.raw() < 0); }
constexpr Fix64 abs(Fix64 x) { return x.raw() < 0 ? -x : x; }
constexpr Fix64 min(Fix64 a, Fix64 b) { return a < b ? a : b; }
constexpr Fix64 max(Fix64 a, Fix64 b) { return a > b ? a : b; }
// The lower bound wins when the bounds are crossed.
constexpr Fix64 clamp(Fix64 x, Fix64 low, Fix64 high) { return x < low ? low : min(x, high); }
constexpr Fix64 clamp01(Fix64 x) { return clamp(x, Fix64::zero, Fix64::one); }
constexpr Fix64 floor(Fix64 x) { return Fix64::fromRaw(x.raw() & ~std::int64_t{0xFFFFFFFF}); }
// Halves go to the even neighbour.
constexpr Fix64 round(Fix64 x) {
    const Fix64 below = floor(x), fraction = Fix64::fromRaw(x.raw() - below.raw());
    const bool up = fraction == Fix64::half ? below.wholePart() % 2 != 0 : fraction > Fix64::half;
    return up ? below + Fix64::one : below;
}

// The nearest root, but for the last bit of a few large ones. The processor's root only gives the first guess: the bits
// never depend on it.
inline Fix64 sqrt(Fix64 x) {
    if (x.raw() < 0) throw std::domain_error("Negative value passed to Sqrt");
    const auto number = static_cast<std::uint64_t>(x.raw());
    // The root of number * 2^32 in whole numbers. Its remainder is small, so the low 64 bits tell it.
    auto root = static_cast<std::int64_t>(std::sqrt(static_cast<double>(x.raw())) * 0x1p16);
    auto remainder = static_cast<std::int64_t>((number << 32) - static_cast<std::uint64_t>(root) * root);
    while (remainder < 0) remainder += 2 * --root + 1;
    while (remainder > 2 * root) remainder -= 2 * root++ + 1;
    // The agreed root counts a trifle less of numbers above 2^30 whose whole root leaves more than 32 bits.
    if (number >> 62 != 0) [[unlikely]] {
        const auto whole = static_cast<std::uint64_t>(root >> 16);
        if ((number - whole * whole) >> 32 != 0) remainder -= std::int64_t{1} << 30;
        if (remainder < 0) remainder += 2 * --root + 1;
    }
    return Fix64::fromRaw(remainder > root ? root + 1 : root);
}

Fix64 sin(Fix64 angle);
Fix64 cos(Fix64 angle);
Fix64 acos(Fix64 x);
Fix64 pow(Fix64 base, Fix64 exponent);
