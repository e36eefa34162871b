// The bridge between other threads and the main one, where everything of the game happens.
#pragma once
#include <deque>

#include "engine/async/Task.h"
#include "game/core/startup/ComponentSingleton.h"

class TaskManager : public ComponentSingleton<TaskManager> {
public:
    // Runs `work` on another thread, where it may touch neither scene objects nor services. The promise settles on the
    // main thread.
    template<class F>
    auto submitTask(F work) {
        return runOnPool(std::move(work)).toPromise();
    }

    // From any thread. Calls from inside such a call run in the same frame. Dropped while there is no manager.
    static void invokeOnMainThread(std::function<void()> call);

protected:
    // A call that fails ends the frame's run; the rest follow in the next one.
    void onFrame() override;

private:
    std::deque<std::function<void()>> pendingActions;
};
