// What waiting costs: a settlement with its handler, a task's start and end, a frame full of waits.
#include <benchmark/benchmark.h>

#include "engine/async/AsyncHooks.h"
#include "engine/async/Routine.h"
#include "engine/async/Task.h"

namespace {

// An owner whose tasks and routine stand for the usual kinds of waiting.
struct Someone : Owner {
    Task<int> answer() { co_return 1; }
    Task<> sum() { total += co_await answer(); }
    Task<> everyFrame() {
        while (isAlive()) co_await nextFrame();
    }
    // A million seconds are 60 million frames of 1/60 s, so this wait stays pending while frames
    // are measured.
    Task<> longWait() { co_await seconds(1e6f); }
    Routine steps() {
        while (true) co_yield nextFrame();
    }
    void leave() { endLife(); }
    int total = 0;
};

void thenAndResolve(benchmark::State& state) {
    const auto someone = makeOwner<Someone>();
    for (auto _ : state) {
        // A promise settles only once, so each turn needs a new one.
        const Promise<int> promise;
        promise.then(*someone, [&](int x) { someone->total += x; });
        promise.resolve(1);
    }
}
BENCHMARK(thenAndResolve);

void awaitFinishedMemberTask(benchmark::State& state) {
    const auto someone = makeOwner<Someone>();
    for (auto _ : state) someone->sum().forget();
}
BENCHMARK(awaitFinishedMemberTask);

// Starts the waits once, outside the loop, so that only frames are timed. `start` gets both the
// owner and the runner, and uses whichever it needs.
template<class F>
void frameWith(benchmark::State& state, F start) {
    Frame frame;
    hookAsync(frame);
    const auto someone = makeOwner<Someone>();
    RoutineRunner runner(*someone);
    for (int i = 0; i < state.range(0); ++i) start(*someone, runner);
    for (auto _ : state) frame.run(1.f / 60);
    // Gives the rate per wait: with 1,000 of them, a frame of 50 microseconds shows as 20 million
    // items a second.
    state.SetItemsProcessed(state.iterations() * state.range(0));
    // Ends everything started above while `frame`, a local, still exists.
    runner.stopAll();
    someone->leave();
    endAsync();
}
void frameOfTasksThatGoOn(benchmark::State& state) {
    frameWith(state, [](Someone& someone, RoutineRunner&) { someone.everyFrame().forget(); });
}
void frameOfRoutinesThatGoOn(benchmark::State& state) {
    frameWith(state, [](Someone& someone, RoutineRunner& runner) { runner.start(someone.steps()); });
}
void frameOfTasksThatWait(benchmark::State& state) {
    frameWith(state, [](Someone& someone, RoutineRunner&) { someone.longWait().forget(); });
}
BENCHMARK(frameOfTasksThatGoOn)->Arg(1000);
BENCHMARK(frameOfRoutinesThatGoOn)->Arg(1000);
BENCHMARK(frameOfTasksThatWait)->Arg(1000);

}  // namespace
