/*
 * Queues calls on the one registered dispatcher and makes them from `onFrame` once the game clock
 * reaches their time. `start` stores the owner's life beside each call, so that `cancel` and the
 * last check before the call can both go by owner. Until a dispatcher has woken, delayed calls are
 * dropped, while those without a delay still run.
 */
#include "game/ui/toolkit/DelayedActionDispatcher.h"

#include <algorithm>

#include "engine/app/Application.h"
#include "engine/async/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/PerRun.h"
#include "engine/base/Sweep.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Scene.h"
#include "engine/types/TypeDescription.h"

namespace {
PerRun<Ref<DelayedActionDispatcher>> registered;
PerRun<int> actionsCreated;
}  // namespace

void DelayedActionDispatcher::describe(TypeDescription<DelayedActionDispatcher>& type) {
    type.name("DelayedActionDispatcher").base<Component>();
}

DelayedActionDispatcher* DelayedActionDispatcher::instance() { return registered->get(); }

int DelayedActionDispatcher::targetFrameRate() {
    const int rate = application().targetFrameRate;
    // Keeps `startFrames` from dividing by zero or a negative rate: a rate of -1 counts as 60, so
    // 30 frames last 0.5 s.
    return rate < 1 ? 60 : rate;
}

int DelayedActionDispatcher::start(const Owner& owner, Action action, float seconds) {
    if (approximately(seconds, 0)) {
        action();
        return -1;
    }
    DelayedActionDispatcher* const dispatcher = instance();
    if (!dispatcher) return -1;
    const int id = (*actionsCreated)++;
    dispatcher->delayedActions.push_back({id, owner.life(), std::move(action), gameClock().time() + seconds});
    return id;
}

int DelayedActionDispatcher::startFrames(const Owner& owner, Action action, int frames) {
    return start(owner, std::move(action), static_cast<float>(frames) / static_cast<float>(targetFrameRate()));
}

void DelayedActionDispatcher::cancel(const Owner& owner) {
    if (DelayedActionDispatcher* const dispatcher = instance())
        sweep(dispatcher->delayedActions, [&](const auto& action) { return action.owner == owner.life(); });
}

void DelayedActionDispatcher::cancel(int actionId) {
    if (DelayedActionDispatcher* const dispatcher = instance())
        sweep(dispatcher->delayedActions, [&](const auto& action) { return action.id == actionId; });
}

void DelayedActionDispatcher::onWake() {
    // The first to wake stays registered. Later ones are never given actions, so their `onFrame`
    // finds nothing to do.
    if (instance()) return;
    *registered = this;
    keepAcrossScenes(object());
}

void DelayedActionDispatcher::onFrame() {
    const double now = gameClock().time();
    // Due ids are gathered first because an action may start or cancel others and so change the
    // list between calls. What an action starts here waits for a later frame.
    dueIds.clear();
    for (const DelayedAction& action : delayedActions)
        if (now >= action.time) dueIds.push_back(action.id);

    for (const int id : dueIds) {
        const auto found = std::ranges::find(delayedActions, id, &DelayedAction::id);
        if (found == delayedActions.end()) continue;  // cancelled by one before it
        // Taken out of the list before the call, so that an action cancelling its own owner does
        // not destroy itself while it runs.
        const DelayedAction due = std::move(*found);
        delayedActions.erase(found);
        if (!due.owner->isAlive()) continue;
        try {
            due.action();
        } catch (...) {
            // One failing action must not keep the rest of this frame's actions from running.
            reportFailure(FailureKind::callback, std::current_exception(), "delayed action");
        }
    }
}
