/*
 * Computes the game's time as the device's time plus a smoothed server offset, and words instants
 * in local time. Each measurement goes into two moving averages held in serverClock; the offset's
 * average is then copied into the atomic serverOffset, from which now() reads. So now() doesn't
 * touch the sample queues, which have no lock of their own.
 */
#include "game/core/time/TimeUtil.h"

#include <atomic>
#include <cmath>

#include "engine/base/PerRun.h"
#include "engine/data/DateText.h"

namespace {

std::atomic<double> serverOffset = 0;  // in seconds; other threads read the time too

struct ServerClock {
    // The offset goes with the averages it came from, so that it doesn't outlive them.
    ~ServerClock() { serverOffset = 0; }
    SimpleMovingAverage offset{20}, latency{20};
};
PerRun<ServerClock> serverClock;

}  // namespace

Instant TimeUtil::now() {
    // A tick is 100 nanoseconds: an offset of 1.5 seconds is 15,000,000 ticks.
    const auto ticks = static_cast<int64_t>(serverOffset * 1e7);
    const Instant time = systemNow() + Duration::fromTicks(ticks);
    return time - Duration::fromNanoseconds(time.sinceEpoch().nanoseconds() % 1000);
}

void TimeUtil::setCurrentServerTimeOffsetAndLatency(Duration serverTimeOffset, Duration roundTripLatency) {
    ServerClock& clock = *serverClock;
    const double offset = serverTimeOffset.totalSeconds();
    // With an average of 2 seconds, a sample of 63 is 61 away and clears both averages, so the new
    // average is 63 at once instead of creeping there over 20 samples. The count is checked
    // because an empty average reads 0, which isn't a measurement.
    if (clock.offset.Count() > 0 && std::abs(offset - clock.offset.average()) > 60) {
        clock.offset.clearSamples();
        clock.latency.clearSamples();
    }
    clock.offset.addSample(offset);
    clock.latency.addSample(roundTripLatency.totalSeconds());
    serverOffset = clock.offset.average();
}

const SimpleMovingAverage& TimeUtil::serverTimeOffsetMovingAverage() { return serverClock->offset; }
const SimpleMovingAverage& TimeUtil::roundTripLatencyMovingAverage() { return serverClock->latency; }

bool TimeUtil::isToday(Instant instant) {
    return instantToSystemDateTime(instant).date == instantToSystemDateTime(systemNow()).date;
}

std::string TimeUtil::instantToSimpleISO8601Format(Instant instant) {
    return formatTime(instantToSystemDateTime(instant), "yyyy-MM-dd'T'HH:mm:ss");
}
std::string TimeUtil::instantToPreciseFormat(Instant instant) {
    return formatTime(instantToSystemDateTime(instant), "yyyy-MM-dd'T'HH:mm:ss.fff");
}
std::string TimeUtil::instantToSimpleDateTimeString(Instant instant) {
    return formatTime(instantToSystemDateTime(instant), "yyyyMMdd'T'HHmmss");
}
