// For something that animates out of one state before it enters the next. A newer request cuts the running exit short:
// its state is entered for an instant, and the next exit begins from there.
#pragma once
#include <optional>

#include "engine/async/Promise.h"
#include "game/core/errors/NonFatalException.h"

template<class T>
class IUIStateTransition {
public:
    virtual ~IUIStateTransition() = default;
    virtual void exitState(T currentState, T nextState, Promise<> exitPromise) = 0;  // resolves it when it is done
    virtual void enterState(T newState) = 0;
    virtual void cleanupStateTransition() = 0;  // after an exit that failed or was cut short
};

// A member of its consumer.
template<class T>
class UIStateTransition {
public:
    template<class Consumer>
    explicit UIStateTransition(Consumer& consumer) : consumer(consumer), owner(consumer) {}

    T currentState{};
    bool stateDirty = false;  // a change is under way

    void setState(T newState) {
        if (newState == currentState || newState == targetState) return;
        if (const auto running = exitStatePromise)
            running->reject(std::make_exception_ptr(NonFatalException("Canceling State Change")));

        const Promise<> exit = exitState(newState);
        exitStatePromise = exit;
        targetState = newState;
        stateDirty = true;
        exit.fail(owner, [this] { consumer.cleanupStateTransition(); }).done(owner, [this, newState] {
            exitStatePromise.reset();
            targetState.reset();
            stateDirty = false;
            enterState(newState);
        });
    }

    Promise<> exitState(T nextState) {
        const Promise<> exit;
        consumer.exitState(currentState, nextState, exit);
        return exit;
    }
    void enterState(T newState) {
        currentState = newState;
        consumer.enterState(newState);
    }

private:
    IUIStateTransition<T>& consumer;
    const Owner& owner;
    std::optional<Promise<>> exitStatePromise;
    std::optional<T> targetState;
};
