/*
 * Makes moments out of clock readings and Unix counts, and measures the span between two of them.
 */
#include "engine/data/Instant.h"

#include <chrono>

namespace {

Duration units(int64_t count, int64_t nanosecondsEach) {
    int64_t nanoseconds;
    if (!__builtin_mul_overflow(count, nanosecondsEach, &nanoseconds)) return Duration::fromNanoseconds(nanoseconds);
    // Too large a count ends at the limit instead of wrapping: 10'000'000'000 seconds are 10^19
    // nanoseconds, above the 9.2 * 10^18 that fit, and give latest().
    return count < 0 ? Duration::fromNanoseconds(INT64_MIN) : Duration::longest();
}

}  // namespace

Instant Instant::fromDeviceClock() {
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    return Instant(Duration::fromNanoseconds(std::chrono::duration_cast<std::chrono::nanoseconds>(now).count()));
}

Instant Instant::fromUnixSeconds(int64_t seconds) { return Instant(units(seconds, 1'000'000'000)); }
Instant Instant::fromUnixMilliseconds(int64_t milliseconds) { return Instant(units(milliseconds, 1'000'000)); }

Duration Instant::operator-(Instant o) const {
    // Has to come first, or two latest() would give the longest span instead of none.
    if (*this == o) return {};
    if (*this == latest()) return Duration::longest();
    return o == latest() ? -Duration::longest() : time - o.time;
}
