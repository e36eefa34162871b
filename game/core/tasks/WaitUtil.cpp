/*
 * Turns waits into promises in two ways. The base class starts a routine for each wait, which
 * resolves the promise when the wait ends. H2HWaitUtil keeps its predicates in a list instead and
 * tests them front to back in its own frame step; its waits for a duration still use the routine.
 */
#include "game/core/tasks/WaitUtil.h"

#include "engine/async/Routine.h"
#include "engine/types/TypeDescription.h"

namespace {
Routine resolveAfter(Wait wait, Promise<> promise) {
    co_yield wait;
    promise.resolve();
}
}  // namespace

void WaitUtil::describe(TypeDescription<WaitUtil>& type) { type.name("WaitUtil").base<Component>(); }

void H2HWaitUtil::describe(TypeDescription<H2HWaitUtil>& type) { type.name("H2HWaitUtil").base<WaitUtil>(); }

Promise<> WaitUtil::waitFor(float duration) {
    const Promise<> promise;
    startRoutine(resolveAfter(seconds(duration, TimeKind::unscaled), promise));
    return promise;
}

Promise<> WaitUtil::startWaiting(Predicate predicate) {
    const Promise<> promise;
    startRoutine(resolveAfter(until(std::move(predicate)), promise));
    return promise;
}

Promise<> H2HWaitUtil::startWaiting(Predicate predicate) {
    return waitingList.emplace_back(new Waiting{std::move(predicate), Promise<>(*this)})->promise;
}

void H2HWaitUtil::onFrame() {
    for (size_t i = 0; i < waitingList.size();) {  // what goes on may begin new waits
        const auto wait = waitingList[i];
        if (!wait->predicate()) {
            ++i;
            continue;
        }
        // Comes off the list before it resolves, because listeners may add to the list. The index
        // stays where it is: when B of A, B, C is done, C moves to index 1 and is looked at next.
        // The local pointer keeps the wait alive meanwhile.
        waitingList.erase(waitingList.begin() + static_cast<std::ptrdiff_t>(i));
        wait->promise.resolve();
    }
}
