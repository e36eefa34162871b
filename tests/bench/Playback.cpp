// What the frames of a break cost on the main thread while a worker still simulates it: a frame has 16.7 ms for all.
#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>
#include <thread>

#include "engine/app/Headless.h"
#include "tests/game/table/physics/TableScene.h"

namespace {

using Milliseconds = std::chrono::duration<double, std::milli>;

void playBreak(benchmark::State& state) {
    Headless headless;
    TableScene scene;
    const RecordedShot recorded = RecordedShot::read("break-medium");
    std::vector<double> frames;
    for (auto _ : state) {
        scene.putBalls(recorded);
        const auto simConfig = scene.shot(recorded.impulse);
        // Times the given work together with the engine's frame that follows it, as both share the
        // main thread.
        const auto frame = [&](auto work) {
            const auto start = std::chrono::steady_clock::now();
            work();
            headless.frames();
            frames.push_back(Milliseconds(std::chrono::steady_clock::now() - start).count());
        };
        // Declared outside the timed work, as the task must outlive the frame that starts it.
        std::optional<Task<std::shared_ptr<const ShotSimResults>>> simulation;
        frame([&] { simulation = scene.table->startShotSimulation(simConfig); });
        // Playback begins in the next frame, without waiting for the simulation's result.
        frame([&] { scene.table->playShotSimulation(simConfig); });
        while (scene.table->anyShotInProgress()) {
            // Leaves the worker some time between two frames. The sleep lies outside the measured
            // span.
            if (simulation->isRunning()) std::this_thread::sleep_for(Milliseconds(4));
            frame([] {});
        }
    }
    // Frames of all iterations are pooled and sorted: of 1,000, entry 990 is the 99% value.
    std::ranges::sort(frames);
    state.counters["median ms"] = frames[frames.size() / 2];
    state.counters["99% ms"] = frames[frames.size() * 99 / 100];
    state.counters["longest ms"] = frames.back();
}
BENCHMARK(playBreak)->Iterations(20)->Unit(benchmark::kMillisecond);

}  // namespace
