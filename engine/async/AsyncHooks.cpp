/*
 * Puts the queues of posted calls and waits into their frame phases, and empties them when the run
 * ends.
 */
#include "engine/async/AsyncHooks.h"

#include "engine/async/Wait.h"
#include "engine/async/WorkerPool.h"
#include "engine/base/PerRun.h"

namespace {
struct Ending {
    ~Ending() { endAsync(); }
};
}  // namespace

void hookAsync(Frame& frame) {
    // Touching the value creates it, so the reset of per-run values destroys it and thereby calls
    // `endAsync`.
    static PerRun<Ending> ending;
    *ending;
    claimMainThread();
    dropPosted();  // by threads of an earlier run
    frame.add(Phase::posted, "posted calls", runPosted);
    frame.add(Phase::fixedStep, "fixed-step waits", runFixedStepWaits);
    frame.add(Phase::waits, "waits", runWaits);
    frame.add(Phase::endOfFrame, "end-of-frame waits", runEndOfFrameWaits);
    frame.add(Phase::reports, "reports", [] {
        dropPromisesOfTheDead();
        reportUnhandled();
    });
}

void endAsync() {
    stopWorkers();
    // Reactions stay forbidden until a pass finds nothing left to drop.
    forbidReactions();
    while (dropWaits() || dropPosted() || dropReactions()) stopWorkers();  // scope exits may start new ones
    allowReactions();
    reportUnhandled();
}
