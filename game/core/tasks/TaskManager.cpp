/*
 * Queues calls from any thread and runs them on the main thread, in the order they were queued,
 * during the manager's frame step.
 */
#include "game/core/tasks/TaskManager.h"

void TaskManager::invokeOnMainThread(std::function<void()> call) {
    if (!isMainThread())
        postToMain([call = std::move(call)] { invokeOnMainThread(call); });
    else if (instanceValid())
        instance()->pendingActions.push_back(std::move(call));
}

void TaskManager::onFrame() {
    while (!pendingActions.empty()) {
        // Leaves the queue before it runs, so a call that throws isn't repeated in the next frame.
        const auto next = std::move(pendingActions.front());
        pendingActions.pop_front();
        next();
    }
}
