// Time outside the frame: it goes on while a frame runs. From any thread.
#pragma once
#include "engine/data/Instant.h"

// The clock of the device, which its user can set.
Instant systemNow();
// On a clock that nobody sets, since the application started.
Duration realTimeSinceStart();

// Measures real time. It can be stopped and go on.
class Stopwatch {
public:
    void start();
    void stop();
    void reset() { *this = {}; }
    void restart();
    bool isRunning() const { return running; }
    Duration elapsed() const;

private:
    Duration counted, startedAt;
    bool running = false;
};

// Time without a device: it moves in these calls only. For headless runs.
void holdTime();
void advanceTime(Duration step);
void setSystemTime(Instant now);
// The real clocks again, from zero.
void startTime();
