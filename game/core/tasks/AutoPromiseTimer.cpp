/*
 * Tests the predicate of each registered wait once a frame, against unscaled time. New waits
 * gather in a pending list; the end of the frame step stamps their start and registers them, so
 * the next frame is the first to look at them. The other waits are WaitUntil with a wrapped
 * predicate. A wait that is over is only marked, and the sweep at the end of the step removes it.
 */
#include "game/core/tasks/AutoPromiseTimer.h"

#include <algorithm>

#include "engine/async/Clock.h"

Promise<> AutoPromiseTimer::WaitFor(float seconds) {
    return WaitUntil(*this, [seconds](const TimeData& time) { return time.elapsedTime >= seconds; });
}

Promise<> AutoPromiseTimer::WaitWhile(const Owner& owner, Predicate predicate) {
    return WaitUntil(owner, [predicate = std::move(predicate)](const TimeData& time) { return !predicate(time); });
}

Promise<> AutoPromiseTimer::WaitUntil(const Owner& owner, Predicate predicate) {
    return pending.emplace_back(new Waiting{&owner, std::move(predicate), Promise<>(*this)})->promise;
}

bool AutoPromiseTimer::Cancel(const Promise<>& promise) {
    for (List* const list : {&registered, &pending})
        for (const auto& wait : *list)
            if (wait->promise.id() == promise.id()) return !std::exchange(wait->isOver, true);
    return false;
}

void AutoPromiseTimer::onFrame() {
    const double now = gameClock().unscaledTime();
    for (const auto& wait : List(registered)) look(*wait, now);
    previousTime = now;

    for (const auto& wait : std::exchange(pending, {})) {
        wait->start = now;
        registered.push_back(wait);
    }
    std::erase_if(registered, [](const auto& wait) { return wait->isOver; });
}

void AutoPromiseTimer::look(Waiting& wait, double now) {
    if (!wait.owner) wait.isOver = true;
    if (wait.isOver) return;
    // A WaitFor of 0.5 that started at 10.0 sees 0.3 in a frame at 10.3 and resolves in one at
    // 10.6.
    const TimeData time{static_cast<float>(now - wait.start), static_cast<float>(now - previousTime), ++wait.updates};
    try {
        // The predicate may itself have cancelled the wait, so isOver is tested again after it.
        // Setting it before resolving makes Cancel return false for listeners.
        if (!wait.predicate(time) || std::exchange(wait.isOver, true)) return;
        wait.promise.resolve();
    } catch (...) {
        // When resolve was reached the wait is already over, so only a failing predicate can
        // reject the promise.
        if (!std::exchange(wait.isOver, true)) wait.promise.reject(std::current_exception());
    }
}
