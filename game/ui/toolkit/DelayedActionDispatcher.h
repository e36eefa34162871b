// The toolkit's timer for small work that comes later, always on behalf of an owner. One stands in a scene and then
// stays for the whole run; without one nothing is called.
#pragma once
#include <functional>
#include <vector>

#include "engine/scene/Component.h"

class DelayedActionDispatcher : public Component {
public:
    static void describe(TypeDescription<DelayedActionDispatcher>& type);
    using Action = std::function<void()>;

    // Gives a number for `cancel`. Without a delay the call comes at once and the number is -1. Time is scaled; what is
    // due in one frame comes in the order in which it was started.
    static int start(const Owner& owner, Action action, float seconds);
    // As long as that many frames last at the target frame rate.
    static int startFrames(const Owner& owner, Action action, int frames);
    static void cancel(const Owner& owner);
    static void cancel(int actionId);

    static DelayedActionDispatcher* instance();
    static bool instanceValid() { return instance(); }
    static bool instanceInvalid() { return !instance(); }
    static int targetFrameRate();

protected:
    void onWake() override;
    void onFrame() override;

private:
    struct DelayedAction {
        int id;
        std::shared_ptr<const Life> owner;
        Action action;
        double time;
    };

    std::vector<DelayedAction> delayedActions;
    std::vector<int> dueIds;  // of this frame
};
