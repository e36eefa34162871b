/*
 * Repeats work at an interval. BasicTimerController runs a routine that writes the time left into
 * its text, and setData restarts it through play. IUITimer starts a detached task that calls a
 * subscriber instead.
 */
#include "game/ui/framework/text/Timers.h"

#include "engine/async/Task.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"

void BasicTimerController::describe(TypeDescription<BasicTimerController>& type) {
    type.name("BasicTimerController")
        .base<Component>()
        .field("timer", &BasicTimerController::timer, required)
        .operation("play", &BasicTimerController::play)
        .operation("stop", &BasicTimerController::stop);
}

void BasicTimerController::setData(std::optional<Instant> endTime, Formatter timeFormatter) {
    end = endTime;
    formatter = std::move(timeFormatter);
    play();
}

void BasicTimerController::play() {
    // The end and formatter from setData are kept, so a later play() on the active object uses
    // them.
    if (!object().isActive()) return;
    // Keeps it to one countdown at a time.
    stop();
    timerRoutine = startRoutine(countDown());
}

void BasicTimerController::stop() {
    if (const auto running = std::exchange(timerRoutine, std::nullopt)) stopRoutine(*running);
}

Routine BasicTimerController::countDown() {
    for (;;) {
        // No end, or one that has passed, gives zero; the loop goes on showing it until stopped.
        const Duration left = end ? std::max(*end - TimeUtil::gameTimeNow(), Duration::zero()) : Duration::zero();
        timer->setText(formatter ? formatter(left) : TimeUtilFormatter::timeRemainingFormat(left));
        co_yield seconds(1);
    }
}

static Task<> keepUpdating(Ref<IUITimerSubscriber> subscriber, float interval, CancellationToken token) {
    // Asked again after each wait, as the subscriber may have been destroyed meanwhile.
    while (subscriber) {
        subscriber->onIntervalUpdate();
        co_await seconds(interval, TimeKind::unscaled, token);
    }
}

void IUITimer::updateTimerPeriodically(IUITimerSubscriber& subscriber, double interval, CancellationToken token) {
    keepUpdating(&subscriber, static_cast<float>(interval), std::move(token)).forget();
}
