// The waits of the game modes, as promises. They end with the component.
#pragma once
#include "engine/async/Promise.h"
#include "engine/scene/Component.h"

class IWaiter {
public:
    using Predicate = std::function<bool()>;
    virtual ~IWaiter() = default;
    // Looks once a frame, from the next one on; `checkConditionImmediately`: before that, inside the call.
    virtual Promise<> waitUntil(Predicate predicate, bool checkConditionImmediately = false) = 0;
    virtual Promise<> waitFor(float seconds) = 0;  // of real time
};

class WaitUtil : public Component, public IWaiter {
public:
    static void describe(TypeDescription<WaitUtil>& type);

    Promise<> waitUntil(Predicate predicate, bool checkConditionImmediately = false) final {
        if (checkConditionImmediately && predicate()) return Promise<>::resolved();
        return startWaiting(std::move(predicate));
    }
    Promise<> waitFor(float seconds) final;

protected:
    virtual Promise<> startWaiting(Predicate predicate);
};

// Looks at all its waits in their order, in its own frame callback: both clients of a match go on in the same order.
class H2HWaitUtil : public WaitUtil {
public:
    static void describe(TypeDescription<H2HWaitUtil>& type);

protected:
    Promise<> startWaiting(Predicate predicate) override;
    void onFrame() override;

private:
    struct Waiting {
        Predicate predicate;
        Promise<> promise;
    };
    std::vector<std::shared_ptr<Waiting>> waitingList;
};
