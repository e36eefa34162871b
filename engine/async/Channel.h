// A queue from many writers to one task that reads.
//
//     while (const auto message = co_await channel.read()) show(*message);
#pragma once
#include <deque>

#include "engine/async/Task.h"

template<class T>
class Channel {
public:
    // From any thread; another one's writes go through the main queue.
    void write(T item) const {
        onMain([item = std::move(item)](State& state) mutable {
            if (state.isComplete) return;
            if (state.reader && !state.reader->isAbandoned())
                ValueCore<std::optional<T>>::resolve(std::exchange(state.reader, {}), std::move(item));
            else
                state.items.push_back(std::move(item));
        });
    }
    // Later writes are dropped; what was written before can still be read.
    void complete() const {
        onMain([](State& state) {
            state.isComplete = true;
            if (state.reader) ValueCore<std::optional<T>>::resolve(std::exchange(state.reader, {}), std::nullopt);
        });
    }
    // None at the end. There is one reader: it waits for one item at a time.
    Task<std::optional<T>> read() const {
        const Task<std::optional<T>> task(newCore<std::optional<T>>());
        if (!state->items.empty()) {
            T item = std::move(state->items.front());
            state->items.pop_front();
            ValueCore<std::optional<T>>::resolve(task.core(), std::move(item));
        } else if (state->isComplete) {
            ValueCore<std::optional<T>>::resolve(task.core(), std::nullopt);
        } else {
            state->reader = task.core();
        }
        return task;
    }

private:
    struct State {
        std::deque<T> items;
        CoreRef reader;
        bool isComplete = false;
    };

    template<class F>
    void onMain(F change) const {
        if (isMainThread()) {
            const auto alive = state;  // whoever reads may let go of the channel
            change(*alive);
        } else {
            postToMain(makeJob([state = state, change = std::move(change)]() mutable { change(*state); }));
        }
    }

    std::shared_ptr<State> state{new State, DeleteOnMain<State>()};
};
