// The game's clock: the device's, corrected by what the server's clock says, so that setting the device's clock forward
// wins nothing.
#pragma once
#include <optional>
#include <string>

#include "engine/async/RealTime.h"
#include "engine/data/TimeZone.h"
#include "game/core/time/SimpleMovingAverage.h"

class TimeUtil {
public:
    // From any thread; in whole microseconds.
    static Instant now();
    static Instant gameTimeNow() { return now(); }
    static Instant systemNow() { return ::systemNow(); }

    // One measurement of how far the server's clock is ahead, and of how long its answer took. One that is more than a
    // minute off the average starts anew: somebody has set the device's clock.
    static void setCurrentServerTimeOffsetAndLatency(Duration serverTimeOffset, Duration roundTripLatency);
    // Both in seconds.
    static const SimpleMovingAverage& serverTimeOffsetMovingAverage();
    static const SimpleMovingAverage& roundTripLatencyMovingAverage();

    // None when the system doesn't know the zone.
    static std::optional<TimeZone> nyTimeZone() { return TimeZone::find("America/New_York"); }

    // What clocks show where the device is.
    static LocalDateTime instantToSystemDateTime(Instant instant) { return TimeZone::device().toLocal(instant); }
    static bool isToday(Instant instant);
    static std::string instantToSimpleISO8601Format(Instant instant);   // 2024-03-05T14:07:09
    static std::string instantToPreciseFormat(Instant instant);         // 2024-03-05T14:07:09.045
    static std::string instantToSimpleDateTimeString(Instant instant);  // 20240305T140709
    static std::string getCurrentTimeString() { return instantToPreciseFormat(now()); }
};
