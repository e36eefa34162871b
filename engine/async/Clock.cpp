/*
 * Keeps real, scaled and fixed time; the fixed time follows the scaled one in steps.
 */
#include "engine/async/Clock.h"

#include <algorithm>

#include "engine/base/PerRun.h"
#include "engine/types/TypeDescription.h"

void describe(EnumDescription<TimeKind>& type) {
    type.value("Scaled", TimeKind::scaled).value("Unscaled", TimeKind::unscaled);
}

void Clock::beginFrame(float realSeconds) {
    unscaledDelta = realSeconds;
    // After a hang of 1 s at normal speed the scaled time moves by 5/60 s, the real time by the
    // full second.
    delta = std::min(realSeconds * timeScale, largestFrameStep);
    realTime += realSeconds;
    scaledTime += delta;
    ++frames;
}

bool Clock::nextFixedStep() {
    // half a microsecond of grace: sums of 1/60 differ from multiples of it
    if (timeScale <= 0 || fixedTimeStep <= 0 || fixed + fixedTimeStep > scaledTime + 5e-7) return false;
    fixed += fixedTimeStep;
    return true;
}

Clock& gameClock() {
    static PerRun<Clock> clock;
    return *clock;
}
