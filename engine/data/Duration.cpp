/*
 * Makes and adds durations so that a result beyond 64 bits stops at the nearer end instead of
 * wrapping.
 */
#include "engine/data/Duration.h"

#include <cmath>

Duration Duration::fromUnits(double n, double nanosecondsEach) {
    const double nanoseconds = std::round(n * nanosecondsEach);
    if (std::isnan(nanoseconds)) return {};
    // 2^63 is the first double above the range. Casting it or anything larger would be undefined,
    // so the limits are checked first.
    if (nanoseconds >= 0x1p63) return longest();
    return Duration(nanoseconds <= -0x1p63 ? INT64_MIN : static_cast<int64_t>(nanoseconds));
}

Duration Duration::fromTicks(int64_t ticks) {
    int64_t nanoseconds;
    if (!__builtin_mul_overflow(ticks, 100, &nanoseconds)) return Duration(nanoseconds);
    return Duration(ticks < 0 ? INT64_MIN : INT64_MAX);
}

Duration Duration::operator+(Duration o) const {
    int64_t sum;
    if (!__builtin_add_overflow(count, o.count, &sum)) return Duration(sum);
    // A sum overflows only when both have the same sign, so one of them tells the end.
    return Duration(count < 0 ? INT64_MIN : INT64_MAX);
}

Duration Duration::operator-(Duration o) const {
    int64_t difference;
    if (!__builtin_sub_overflow(count, o.count, &difference)) return Duration(difference);
    // Here the signs differ, and the left one decides. Zero minus the lowest value counts as
    // positive and gives the longest.
    return Duration(count < 0 ? INT64_MIN : INT64_MAX);
}
