/*
 * Holds one action and at most one live wait for it. Scheduling cancels the earlier wait and
 * starts a coroutine that sleeps until the time and then calls the action. The action is kept
 * after it has run or was cancelled, which is what lets Reschedule use it again.
 */
#include "game/core/tasks/ScheduledAsyncEvent.h"

#include <algorithm>

#include "engine/base/Cancellation.h"
#include "game/core/time/TimeUtil.h"

void ScheduledAsyncEvent::Schedule(Instant scheduledTime, std::function<void()> action) {
    Cancel();
    callback = std::move(action);
    current = CancellationSource();
    scheduled = true;
    // A time that has already passed gives a delay of zero, not a negative one.
    const Duration delay = std::max(Duration::zero(), scheduledTime - TimeUtil::now());
    WaitAndExecuteAsync(static_cast<float>(delay.totalSeconds()), current.token()).forget();
}

void ScheduledAsyncEvent::Cancel() {
    current.cancel();
    scheduled = false;
}

void ScheduledAsyncEvent::Reschedule(Instant newTime) {
    if (callback) Schedule(newTime, callback);
}

Task<> ScheduledAsyncEvent::WaitAndExecuteAsync(float delay, CancellationToken token) {
    co_await seconds(delay, TimeKind::scaled, token);
    // Cleared before the action runs. Afterwards it would wipe out the mark of a wait that the
    // action itself had just scheduled.
    scheduled = false;
    const auto action = callback;  // it may schedule the next one
    action();
}
