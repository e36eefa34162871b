// How long a table with its room and 16 balls takes to draw, at 1280 x 720 off screen. `tools/picture` shows the same.
#include <benchmark/benchmark.h>

#include "engine/app/EngineTypes.h"
#include "engine/app/Headless.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Passes.h"
#include "engine/graphics/Quality.h"
#include "engine/graphics/Window.h"
#include "engine/scene/Transform.h"
#include "game/app/GameTypes.h"
#include "game/table/render/TableBalls.h"
#include "game/table/render/TableModel.h"

namespace {

struct View {
    const char* name;
    Vec3 eye, to;
};
constexpr View views[] = {{"player", {-1.95f, 0.85f, 0.02f}, {0.1f, -0.12f, 0}},
                          {"above", {-0.02f, 2.6f, 0}, {0, 0, 0}},
                          {"close", {-0.72f, 0.13f, 0.16f}, {-0.42f, 0.02f, 0.02f}}};

void draw(benchmark::State& state, Window& window, Camera& camera, const View& view, int samples) {
    quality().antiAliasing = samples;
    window.update();
    camera.transform().setPosition(view.eye);
    camera.transform().setRotation(lookRotation(view.to - view.eye));
    drawCameras();  // the driver builds its shaders
    readPixels({0, 0, 1, 1});
    for (auto _ : state) {
        drawCameras();
        readPixels({0, 0, 1, 1});  // waits for the driver
    }
    state.counters["drawCalls"] = drawStatistics().drawCalls;
    state.counters["triangles"] = drawStatistics().triangles;
}

}  // namespace

int main(int argc, char** argv) {
    benchmark::Initialize(&argc, argv);
    Headless headless;
    registerEngineTypes();
    registerGameTypes();
    Window window({.title = "Drawing", .visible = false});
    buildTable(8);
    buildRoom();
    auto& balls = createObject("Balls")->addComponent<TableBalls>();
    for (int i = 0; i < TableBalls::count; ++i)
        balls.ball(i).transform().setPosition(
            {static_cast<float>(i % 4) * 0.4f - 0.6f, TableBalls::radius, static_cast<float>(i / 4) * 0.24f - 0.36f});
    headless.frames();
    auto& camera = createObject("Camera")->addComponent<Camera>();
    camera.nearClip = 0.05f;
    camera.farClip = 20;
    camera.fieldOfView = 45;
    for (const View& view : views)
        for (const int samples : {1, 4})
            benchmark::RegisterBenchmark(
                (std::string(view.name) + "/samples:" + std::to_string(samples)).c_str(),
                [&, samples](benchmark::State& state) { draw(state, window, camera, view, samples); })
                ->Unit(benchmark::kMillisecond)
                ->MeasureProcessCPUTime()
                ->UseRealTime();
    benchmark::RunSpecifiedBenchmarks();
}
