// What a whole frame of a match costs with its room and its controls, at 540 x 960 off screen, before the break.
#include <benchmark/benchmark.h>

#include "engine/app/Headless.h"
#include "engine/async/Frame.h"
#include "engine/graphics/Passes.h"
#include "engine/graphics/Window.h"
#include "game/app/GameTypes.h"
#include "game/app/OfflineTable.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/render/quality/RenderQualityManager.h"

namespace {

// Opens one offline match that all six benchmarks share, and times its frames for two cameras at
// three quality levels. The match starts with the draw phase skipped, then main registers the
// combinations. Before it times anything, draw brings the camera and the quality to its own
// combination, so no benchmark depends on what the one before it left behind.
void startMatch(Headless& headless) {
    TestModeConfig config = casualGame();
    config.matchId = "bench-0";
    headless.runUntil(openOfflineTable(config));
    headless.run(10);
}

void draw(benchmark::State& state, Headless& headless, Window& window, bool isFromAbove, int level) {
    PoolCameraManager& cameras = *PoolCameraManager::instance();
    // The click toggles, so it is made only when the view is the wrong one: 3D while the top view
    // is wanted, or the reverse.
    if (cameras.isIn3DView() == isFromAbove) cameras.onClickingToggleCamMode();
    gameFrame().skip(Phase::draw, true);
    headless.run(2);
    gameFrame().skip(Phase::draw, false);
    RenderQualityManager::instance()->setRenderQualityLevel(level);
    window.update();
    const auto frame = [&] {
        headless.frames();
        readPixels({0, 0, 1, 1});  // waits for the driver
    };
    frame();  // the driver builds its shaders
    for (auto _ : state) frame();
    state.counters["drawCalls"] = drawStatistics().drawCalls;
    state.counters["triangles"] = drawStatistics().triangles;
}

}  // namespace

int main(int argc, char** argv) {
    benchmark::Initialize(&argc, argv);
    Headless headless;
    registerGameTypes();
    Window window({.title = "Drawing", .width = 540, .height = 960, .visible = false});
    gameFrame().skip(Phase::draw, true);
    startMatch(headless);
    // The benchmarks run after these loops have ended, so they keep copies of both loop variables;
    // headless and window are taken by reference and outlive the run.
    for (const bool isFromAbove : {false, true})
        for (const int level : {0, 1, 2})
            benchmark::RegisterBenchmark(
                ((isFromAbove ? "top/quality:" : "aim/quality:") + std::to_string(level)).c_str(),
                [&, isFromAbove, level](benchmark::State& state) { draw(state, headless, window, isFromAbove, level); })
                ->Unit(benchmark::kMillisecond)
                ->MeasureProcessCPUTime()
                ->UseRealTime();
    benchmark::RunSpecifiedBenchmarks();
}
