/*
 * Counts free places and queues the tasks that find none. A returned permit goes straight to the
 * longest waiting task that is still wanted.
 */
#include "engine/async/AsyncSemaphore.h"

#include <deque>

struct AsyncSemaphore::State {
    int free;
    std::deque<CoreRef> waiting{};
};

AsyncSemaphore::AsyncSemaphore(int places) : state(new State{places}, DeleteOnMain<State>()) {}

Task<AsyncSemaphore::Permit> AsyncSemaphore::enter() {
    const Task<Permit> task(newCore<Permit>());
    if (state->free > 0) {
        --state->free;
        ValueCore<Permit>::resolve(task.core(), Permit(state));
    } else {
        state->waiting.push_back(task.core());
    }
    return task;
}

AsyncSemaphore::Permit& AsyncSemaphore::Permit::operator=(Permit&& other) noexcept {
    if (this == &other) return *this;
    giveBack();
    state = std::move(other.state);
    return *this;
}

void AsyncSemaphore::Permit::giveBack() {
    // The permit is emptied first, so a second call finds nothing to give back.
    const std::shared_ptr<State> from = std::move(state);
    state = nullptr;
    if (!from) return;
    // The job does nothing itself: its destruction on the main thread gives the permit back there.
    if (!isMainThread()) return postToMain(makeJob([permit = Permit(from)] {}));
    while (!from->waiting.empty()) {
        CoreRef next = std::move(from->waiting.front());
        from->waiting.pop_front();
        if (next->isAbandoned()) continue;  // its task is gone
        // `free` stays unchanged, so a newcomer can't overtake the queue.
        ValueCore<Permit>::resolve(std::move(next), Permit(from));
        return;
    }
    ++from->free;
}
