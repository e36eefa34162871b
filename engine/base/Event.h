// Events in code. A component's event can also be wired by its template to operations of other components.
#pragma once
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/base/Owner.h"
#include "engine/base/WiredCalls.h"

struct EventToken {
    std::uint64_t number = 0;  // 0: of no listener
    bool operator==(const EventToken&) const = default;
};

// The listeners of one event, without their types. Delivery walks a snapshot, so listeners may come and go meanwhile.
class ListenerList {
public:
    struct Listener {
        EventToken token;
        std::shared_ptr<const Life> owner;
        std::shared_ptr<bool> wasCalled;  // of one that is called only once
        std::shared_ptr<void> function;
    };
    using Snapshot = std::shared_ptr<const std::vector<Listener>>;

    EventToken add(const Owner& owner, bool once, std::shared_ptr<void> function);
    // Takes the function over; it costs each kind of event less compile time than a shared pointer of its own.
    EventToken add(const Owner& owner, bool once, void* function, void (*destroy)(void*));
    void remove(EventToken token);
    void clear() { listeners.reset(); }
    bool any() const;
    // Calls `deliver` with the function of every listener that was there at the start and whose owner is still alive.
    template<class Deliver>
    void each(Deliver deliver) {
        const Snapshot now = listeners;
        if (!now) return;
        for (const Listener& listener : *now) {
            if (!listener.owner->isAlive()) continue;
            if (listener.wasCalled) {
                if (std::exchange(*listener.wasCalled, true)) continue;  // by a raise inside this one
                remove(listener.token);
            }
            deliver(listener.function.get());
        }
    }

private:
    Snapshot listeners;
};

// Sees every raise while a test records them: the event, and its first argument or null.
inline void (*eventWatcher)(const void* event, const void* firstArgument) = nullptr;

template<class... A>
class Event {
public:
    using Function = std::function<void(A...)>;

    Event() = default;
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;

    // The listener is gone with its owner. The same one may be added twice; a token removes one.
    EventToken add(const Owner& owner, Function listener) {
        return listeners.add(owner, false, new Function(std::move(listener)), deleteFunction);
    }
    EventToken addOnce(const Owner& owner, Function listener) {
        return listeners.add(owner, true, new Function(std::move(listener)), deleteFunction);
    }
    void remove(EventToken token) { listeners.remove(token); }
    void removeCodeListeners() { listeners.clear(); }
    bool hasListeners() const { return !wired.empty() || listeners.any(); }

    // What the template wired, then the code's listeners, in the order in which they were added. A listener's exception
    // leaves `raise`, and later ones don't run.
    void raise(A... arguments) {
        ++raised;
        if (eventWatcher) eventWatcher(this, first(arguments...));
        if (!wired.empty()) wired.call(first(arguments...));
        listeners.each([&](void* function) { (*static_cast<Function*>(function))(arguments...); });
    }
    int raisedCount() const { return raised; }

    WiredCalls wired;

private:
    static void deleteFunction(void* function) { delete static_cast<Function*>(function); }
    static const void* first() { return nullptr; }
    template<class F, class... R>
    static const void* first(const F& argument, const R&...) {
        return &argument;
    }

    ListenerList listeners;
    int raised = 0;
};
