/*
 * Runs trial shots on the worker pool and lets their searches go on in the order in which the
 * trials were added, whichever finishes first. A call posted to the main thread waits briefly for
 * the front trial, completes it, and posts itself again until the queue is empty.
 */
#include "game/table/physics/TrialQueue.h"

#include <deque>
#include <future>

#include "engine/async/WorkerPool.h"

namespace {

using Reports = std::optional<SimProgressList>;
using SteadyClock = std::chrono::steady_clock;

constexpr std::chrono::milliseconds shareOfAFrame{5};

struct RunningTrial {
    std::shared_future<Reports> outcome;
    CompletionSource<> end;
};
using RunningTrials = std::deque<RunningTrial>;

// Kept by the call that is posted to take them up, so that they end with the application.
std::weak_ptr<RunningTrials> current;

void takeUp(const std::shared_ptr<RunningTrials>& trials);
void takeUpInNextFrame(std::shared_ptr<RunningTrials> trials) {
    postToMain([trials = std::move(trials)] { takeUp(trials); });
}

void takeUp(const std::shared_ptr<RunningTrials>& trials) {
    const auto deadline =
        SteadyClock::now() + (workerMode() == WorkerMode::threads ? shareOfAFrame : shareOfAFrame.zero());
    // A deadline that has passed turns the wait into a mere question whether the front trial is
    // done.
    while (!trials->empty() && trials->front().outcome.wait_until(deadline) == std::future_status::ready) {
        // Copied and popped before it is completed, since the search may push to this same queue
        // meanwhile.
        const CompletionSource<> end = trials->front().end;
        trials->pop_front();
        end.trySet();  // its search goes on from here, and may add the next trial
        // In immediate mode the deadline has already passed, so this test would end the loop after
        // one trial.
        if (workerMode() != WorkerMode::immediate && SteadyClock::now() >= deadline) break;
    }
    if (trials->empty())
        current.reset();
    else
        takeUpInNextFrame(trials);
}

void add(RunningTrial trial) {
    auto trials = current.lock();
    if (!trials) {
        current = trials = std::make_shared<RunningTrials>();
        takeUpInNextFrame(trials);
    }
    trials->push_back(std::move(trial));
}

Task<> start(std::packaged_task<Reports()> simulation, std::shared_future<Reports> outcome) {
    const CompletionSource<> end;
    add({std::move(outcome), end});
    startOnPool(makeJob(std::move(simulation)));
    return end.task();
}

}  // namespace

Task<Reports> simulateTrial(PoolPhysicsSimulatorParameters parameters) {
    std::packaged_task<Reports()> simulation([parameters] { return PoolPhysicsSimulator(parameters).simulateShot(); });
    const std::shared_future<Reports> outcome = simulation.get_future();
    const Task<> end = start(std::move(simulation), outcome);
    co_await end;
    // A stopped trial gives no result even if it has finished. Otherwise get also passes on an
    // exception from the simulation.
    if (parameters.token.stop_requested()) co_return std::nullopt;
    co_return outcome.get();
}
