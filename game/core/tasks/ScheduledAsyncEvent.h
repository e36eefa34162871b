// Calls a function once at a moment of the game's clock. It can be moved and cancelled.
#pragma once
#include <functional>

#include "engine/async/Task.h"
#include "engine/data/Instant.h"

class ScheduledAsyncEvent : public Owner {
public:
    bool IsScheduled() const { return scheduled; }
    // Takes the place of what was scheduled before. Never runs inside the call.
    void Schedule(Instant scheduledTime, std::function<void()> action);
    void Cancel();
    // The same function at another time, also after it has run or was cancelled.
    void Reschedule(Instant newTime);

private:
    Task<> WaitAndExecuteAsync(float delay, CancellationToken token);

    std::function<void()> callback;
    CancellationSource current;
    bool scheduled = false;
};
