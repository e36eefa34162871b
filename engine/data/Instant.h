// A moment, the same one everywhere on earth, exact to the nanosecond. The default one (the start of 1970) stands for
// "not set" in records.
#pragma once
#include "engine/data/Duration.h"

class Instant {
public:
    constexpr Instant() = default;

    // "Never": whatever is added to it or taken away, it stays.
    static constexpr Instant latest() { return Instant(Duration::longest()); }
    // In 1677; earlier dates of records are read as this one.
    static constexpr Instant earliest() { return Instant(Duration::fromNanoseconds(INT64_MIN)); }
    // The clock of the device, which its user can set. The game counts in server time instead.
    static Instant fromDeviceClock();
    static constexpr Instant sinceEpoch(Duration sinceStartOf1970) { return Instant(sinceStartOf1970); }
    static Instant fromUnixSeconds(int64_t seconds);
    static Instant fromUnixMilliseconds(int64_t milliseconds);
    static Instant fromUnixTicks(int64_t ticks) { return Instant(Duration::fromTicks(ticks)); }  // of 100 nanoseconds

    constexpr bool isSet() const { return *this != Instant(); }
    constexpr Duration sinceEpoch() const { return time; }
    constexpr int64_t unixSeconds() const { return time.wholeSeconds(); }
    constexpr int64_t unixMilliseconds() const { return time.wholeMilliseconds(); }
    constexpr int64_t unixTicks() const { return time.ticks(); }

    Instant operator+(Duration d) const { return *this == latest() ? *this : Instant(time + d); }
    Instant operator-(Duration d) const { return *this == latest() ? *this : Instant(time - d); }
    Duration operator-(Instant o) const;  // endless up to "never", none between two of them
    constexpr auto operator<=>(const Instant&) const = default;

private:
    constexpr explicit Instant(Duration sinceStartOf1970) : time(sinceStartOf1970) {}

    Duration time;
};
