// Promises that resolve after some seconds, or when something has become true. They count real time: slow motion and
// pauses of the game don't stretch them.
//
//     AutoPromiseTimer::instance()->WaitFor(0.5f).done(*this, [this] { open(); });
#pragma once
#include "engine/async/Promise.h"
#include "engine/base/Ref.h"
#include "game/core/startup/ComponentSingleton.h"

// How long a wait has lasted.
struct TimeData {
    float elapsedTime = 0, deltaTime = 0;  // in seconds
    int elapsedUpdates = 0;                // frames
};

class AutoPromiseTimer : public ComponentSingleton<AutoPromiseTimer> {
public:
    using Predicate = std::function<bool(const TimeData&)>;

    // A wait begins at the end of the manager's next step and is looked at in the one after that, not before.
    Promise<> WaitFor(float seconds);
    // The predicate isn't called any more when its owner is gone; the promise stays pending then.
    Promise<> WaitUntil(const Owner& owner, Predicate predicate);
    Promise<> WaitWhile(const Owner& owner, Predicate predicate);
    // The promise never settles. False when it has settled already, or isn't one of these.
    bool Cancel(const Promise<>& promise);

protected:
    void onFrame() override;

private:
    struct Waiting {
        Ref<const Owner> owner;
        Predicate predicate;
        Promise<> promise{};
        double start = 0;
        int updates = 0;
        bool isOver = false;
    };
    using List = std::vector<std::shared_ptr<Waiting>>;

    void look(Waiting& wait, double now);

    List registered, pending;
    double previousTime = 0;
};
