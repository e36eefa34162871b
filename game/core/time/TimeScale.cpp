/*
 * Keeps the values that the game clock's scale had before on a stack: from 1, push(0.5) and
 * push(0.1) are undone by two pops, first to 0.5, then to 1.
 */
#include "game/core/time/TimeScale.h"

#include <vector>

#include "engine/async/Clock.h"
#include "engine/base/PerRun.h"

namespace {
PerRun<std::vector<float>> timeScales;  // what was in force before each `push`
}

float TimeScale::get() { return gameClock().timeScale; }

void TimeScale::push(float value) {
    timeScales->push_back(get());
    gameClock().timeScale = value;
}

void TimeScale::pop() {
    if (timeScales->empty()) return resetToDefault();
    gameClock().timeScale = timeScales->back();
    timeScales->pop_back();
}

void TimeScale::resetToDefault() {
    gameClock().timeScale = 1;
    // Pushes still open are forgotten, so their later pops give 1 as well.
    timeScales->clear();
}
