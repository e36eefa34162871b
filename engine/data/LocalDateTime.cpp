/*
 * Splits the nanoseconds since 1970 into calendar and clock fields, and sums them up again.
 */
#include "engine/data/LocalDateTime.h"

LocalDateTime LocalDateTime::at(Instant instant, Duration offset) {
    constexpr int64_t second = 1'000'000'000, day = 86400 * second;
    const int64_t time = (instant.sinceEpoch() + offset).nanoseconds();
    // Division cuts toward zero, so one nanosecond before 1970 would be day 0 with a negative
    // rest; less 1 it is day -1 at 23:59:59.999999999.
    const int64_t days = time / day - (time % day < 0);  // rounded down, also before 1970
    const int64_t rest = time - days * day;
    const int seconds = static_cast<int>(rest / second);
    return {LocalDate::fromDaysSinceEpoch(static_cast<int>(days)), seconds / 3600, seconds / 60 % 60, seconds % 60,
            static_cast<int>(rest % second)};
}

Instant LocalDateTime::toInstant(Duration offset) const {
    // An int would overflow here from 2038 on.
    const int64_t seconds = int64_t{date.daysSinceEpoch()} * 86400 + hour * 3600 + minute * 60 + second;
    return Instant::fromUnixSeconds(seconds) + Duration::fromNanoseconds(nanosecond) - offset;
}
