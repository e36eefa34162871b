// The speed of the ball simulation on one thread: a computer opponent tries some 1,700 shots within its 8 seconds, and
// the preview lines follow the player's finger.
#include <benchmark/benchmark.h>
#include <chrono>
#include <fstream>
#include <random>

#include "game/table/physics/simulation/PartialPoolPhysicsSimulator.h"
#include "tools/ShotFile.h"

namespace {

using shotfile::Json;

// The paths given here are relative, so the benchmark has to be started in the folder that holds
// content and tests.
Json readJson(const std::string& file) {
    std::ifstream in(file);
    return Json::parse(in);
}

// Read at the first call and then shared by all simulations, which can't change it.
std::shared_ptr<const PoolTablePhysicsBody> eightFootTable() {
    static const auto table =
        std::make_shared<PoolTablePhysicsBody>(shotfile::toTable(readJson("content/table/8-foot.json")));
    return table;
}

// The centre lies one radius above zero, so the ball rests on the table's plane.
BallBody ballAt(int id, double x, double z) {
    const FVector3 position{Fix64(x), PoolPhysicsConstants::poolBallRadius, Fix64(z)};
    return std::make_shared<PoolBallPhysicsBody>(position, FQuat::identity, id);
}

// A strike through the ball's middle; the impulse of a hard break is about 1.
FImpulse strikeTowards(const BallBody& ball, double x, double z, double impulse) {
    // Dividing by the length leaves the force to the impulse alone: (3, 4) becomes (0.6, 0.8). x
    // and z must not both be 0. The cue meets the ball one radius behind its centre, seen along
    // the strike.
    const double length = std::hypot(x, z);
    const FVector3 direction{Fix64(x / length), {}, Fix64(z / length)};
    return {ball->position - direction * ball->radius, direction * Fix64(impulse), Fix64::half};
}

// Does nothing with a step's collisions, so that simulateOneStep can be timed by itself.
struct Steps : PoolPhysicsSimulation {
    using PoolPhysicsSimulation::PoolPhysicsSimulation;
    void onStepDone(const std::vector<BallBallCollisionResult>&,
                    const std::vector<BallTableCollisionResult>&) override {}
};

// Half a second in which all balls roll all over the table.
void stepWithSixteenMovingBalls(benchmark::State& state) {
    constexpr int steps = 300;
    std::chrono::duration<double> duration{};
    for (auto _ : state) {
        BallBodies balls;
        // The same seed in every iteration, so that each one simulates the same balls.
        std::mt19937 random(3);
        for (int i = 0; i < 16; i++) {
            // Four columns of four, far enough apart not to touch: ball 6 lies at (-0.3, 0.1).
            balls.push_back(ballAt(i, -0.9 + 0.6 * (i / 4), -0.4 + 0.25 * (i % 4)));
            // Each part of the impulse is one of seven values from -0.3 to 0.3. The cast to int
            // comes before the subtraction, as the random number is unsigned.
            balls.back()->addImpulse(
                FVector3{Fix64(static_cast<int>(random() % 7) - 3), {}, Fix64(static_cast<int>(random() % 7) - 3)} *
                Fix64(0.1));
        }
        Steps simulation(balls, eightFootTable(), {});
        const auto start = std::chrono::steady_clock::now();
        for (int i = 0; i < steps; i++) simulation.simulateOneStep();
        const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - start;
        // Only the steps count, not the laying out of the balls; UseManualTime below makes the
        // library take this time.
        state.SetIterationTime(passed.count());
        duration += passed;
    }
    state.counters["us/step"] = duration.count() * 1e6 / static_cast<double>(state.iterations() * steps);
}
BENCHMARK(stepWithSixteenMovingBalls)->UseManualTime()->Unit(benchmark::kMillisecond);

void breakUntilAllRest(benchmark::State& state) {
    // Read once, outside the loop, so that the file isn't part of the time.
    const Json shot = readJson("tests/data/shots/break-medium.json");
    for (auto _ : state) {
        PoolPhysicsSimulator simulator(shotfile::toParameters(shot));
        benchmark::DoNotOptimize(simulator.simulateShot());
    }
}
BENCHMARK(breakUntilAllRest)->Unit(benchmark::kMillisecond);

// Runs many shots of cue ball and one ball, and shows the median.
template<class Run>
void trialShots(benchmark::State& state, Run run) {
    std::vector<double> times;
    for (auto _ : state) {
        std::mt19937 random(7);
        // Both ends can occur, in 10,000 equal steps. The product is already a double when it is
        // divided, so nothing is cut off.
        const auto between = [&](double low, double high) { return low + (high - low) * (random() % 10'001) / 10'000; };
        for (int i = 0; i < 400; i++) {
            // The target lies at least 0.1 to the right of the cue ball, so strikeTowards never
            // gets a length of 0.
            const double x = between(-1, 0), z = between(-0.5, 0.5), targetX = between(0.1, 1),
                         targetZ = between(-0.5, 0.5);
            const BallBodies balls{ballAt(0, x, z), ballAt(1, targetX, targetZ)};
            // The aim is off by up to 0.05 to either side, so that the shots don't all hit the
            // ball full.
            const FImpulse strike =
                strikeTowards(balls[0], targetX - x, targetZ - z + between(-0.05, 0.05), between(0.15, 1));
            // Just the run is timed for the counters; the library's own time covers all 400 shots
            // and their set-up.
            const auto start = std::chrono::steady_clock::now();
            run(balls, strike);
            times.push_back(
                std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
        }
    }
    // One iteration gives 400 times, of which entries 200 and 396 are shown.
    std::ranges::sort(times);
    state.counters["median ms"] = times[times.size() / 2];
    state.counters["99% ms"] = times[times.size() * 99 / 100];
}

void trialShot(benchmark::State& state) {
    trialShots(state, [](const BallBodies& balls, const FImpulse& strike) {
        PoolPhysicsSimulator simulator({.fImpulse = strike,
                                        .simBalls = balls,
                                        .poolTablePhysicsBody = eightFootTable(),
                                        .playbackSpeed = Fix64(1.6F)});
        benchmark::DoNotOptimize(simulator.simulateShot());
    });
}
BENCHMARK(trialShot)->Unit(benchmark::kMillisecond);

void aimingPreview(benchmark::State& state) {
    // Kept across the shots and reset for each, as one set of lines serves again and again.
    PreviewPaths paths;
    trialShots(state, [&](const BallBodies& balls, const FImpulse& strike) {
        paths.reset(balls);
        PartialPoolPhysicsSimulator simulator(paths, {1, 1, 1, 1, 1, 1}, eightFootTable(), {});
        benchmark::DoNotOptimize(simulator.simulateShot(strike));
    });
}
BENCHMARK(aimingPreview)->Unit(benchmark::kMillisecond);

}  // namespace
