// A length of time, exact to the nanosecond. About 292 years is the most; longer ones stay there.
#pragma once
#include <compare>
#include <cstdint>

// Holds a signed count of nanoseconds. The functions that take a double, and scaling too, pass
// through fromUnits(), which rounds to whole nanoseconds and stops at the ends of the range;
// ticks, sums and differences stop there as well. The whole and part readings all divide that one
// count and cut towards zero.
class Duration {
public:
    constexpr Duration() = default;

    static constexpr Duration zero() { return {}; }
    static constexpr Duration longest() { return Duration(INT64_MAX); }
    static constexpr Duration fromNanoseconds(int64_t n) { return Duration(n); }
    static Duration fromTicks(int64_t ticks);  // of 100 nanoseconds
    static Duration fromMilliseconds(double n) { return fromUnits(n, 1e6); }
    static Duration fromSeconds(double n) { return fromUnits(n, 1e9); }
    static Duration fromMinutes(double n) { return fromUnits(n, 6e10); }
    static Duration fromHours(double n) { return fromUnits(n, 3.6e12); }
    static Duration fromDays(double n) { return fromUnits(n, 8.64e13); }

    // All of it in one unit.
    constexpr double totalMilliseconds() const { return static_cast<double>(count) / 1e6; }
    // A double is exact up to 2^53 nanoseconds, about 104 days; beyond that the last digits may be
    // rounded.
    constexpr double totalSeconds() const { return static_cast<double>(count) / 1e9; }
    constexpr double totalMinutes() const { return static_cast<double>(count) / 6e10; }
    constexpr double totalHours() const { return static_cast<double>(count) / 3.6e12; }
    constexpr double totalDays() const { return static_cast<double>(count) / 8.64e13; }

    // The same without the fraction.
    constexpr int64_t nanoseconds() const { return count; }
    // Cut towards zero, so -150 nanoseconds are -1 tick.
    constexpr int64_t ticks() const { return count / 100; }
    constexpr int64_t wholeMilliseconds() const { return count / 1'000'000; }
    constexpr int64_t wholeSeconds() const { return count / 1'000'000'000; }
    constexpr int64_t wholeMinutes() const { return wholeSeconds() / 60; }
    constexpr int64_t wholeHours() const { return wholeSeconds() / 3600; }

    // The parts of a reading such as "2 days 3:05:07.250"; all negative in a negative duration.
    constexpr int days() const { return static_cast<int>(wholeSeconds() / 86400); }
    // What is left after whole days: 51 hours give 2 days and 3 hours.
    constexpr int hours() const { return static_cast<int>(wholeHours() % 24); }
    // For -90 seconds this is -1 and seconds() is -30, so the parts still add up to the whole.
    constexpr int minutes() const { return static_cast<int>(wholeMinutes() % 60); }
    constexpr int seconds() const { return static_cast<int>(wholeSeconds() % 60); }
    constexpr int milliseconds() const { return static_cast<int>(wholeMilliseconds() % 1000); }

    Duration operator+(Duration o) const;
    Duration operator-(Duration o) const;
    // Through the subtraction, because the lowest count has no positive twin; it becomes the
    // longest duration.
    Duration operator-() const { return Duration() - *this; }
    // The count goes in as the number and the factor as its unit, which brings the same rounding
    // and limits.
    Duration operator*(double factor) const { return fromUnits(static_cast<double>(count), factor); }
    // Dividing by zero gives an end of the range by way of infinity, and zero by zero gives a zero
    // duration.
    Duration operator/(double divisor) const { return fromUnits(static_cast<double>(count) / divisor, 1); }
    // How many times the other fits, with its fraction. Nothing is limited here, so a zero divisor
    // gives infinity or NaN.
    double operator/(Duration o) const { return static_cast<double>(count) / static_cast<double>(o.count); }
    Duration& operator+=(Duration o) { return *this = *this + o; }
    Duration& operator-=(Duration o) { return *this = *this - o; }
    constexpr auto operator<=>(const Duration&) const = default;

private:
    // Private and explicit, so that callers must name the unit of a bare number.
    constexpr explicit Duration(int64_t nanoseconds) : count(nanoseconds) {}
    static Duration fromUnits(double n, double nanosecondsEach);

    int64_t count = 0;
};
