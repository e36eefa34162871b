/*
 * Tells the time either from the device's clocks or from held values that move only by calls; one
 * flag switches both the system time and the time since the start. `Stopwatch` reads the latter,
 * so under held time it advances only with `advanceTime`.
 */
#include "engine/async/RealTime.h"

#include <atomic>
#include <chrono>

namespace {

std::atomic<bool> isHeld = false;
// in nanoseconds
std::atomic<int64_t> heldTime = 0, heldSystemTime = 0, start = 0;

int64_t steadyTime() {
    return std::chrono::duration_cast<std::chrono::nanoseconds>(std::chrono::steady_clock::now().time_since_epoch())
        .count();
}

}  // namespace

Instant systemNow() {
    return isHeld ? Instant::sinceEpoch(Duration::fromNanoseconds(heldSystemTime)) : Instant::fromDeviceClock();
}

Duration realTimeSinceStart() { return Duration::fromNanoseconds(isHeld ? heldTime.load() : steadyTime() - start); }

void holdTime() {
    heldTime = 0;
    heldSystemTime = Instant::fromDeviceClock().sinceEpoch().nanoseconds();
    // Set last, so a thread that sees the flag also finds the held times filled in.
    isHeld = true;
}

void advanceTime(Duration step) {
    heldTime += step.nanoseconds();
    heldSystemTime += step.nanoseconds();
}

void setSystemTime(Instant now) { heldSystemTime = now.sinceEpoch().nanoseconds(); }

void startTime() {
    start = steadyTime();
    isHeld = false;
}

void Stopwatch::start() {
    if (running) return;
    running = true;
    startedAt = realTimeSinceStart();
}

void Stopwatch::stop() {
    // Counted first, while `running` still lets `elapsed` add the current stretch.
    counted = elapsed();
    running = false;
}

void Stopwatch::restart() {
    reset();
    start();
}

Duration Stopwatch::elapsed() const { return running ? counted + (realTimeSinceStart() - startedAt) : counted; }
