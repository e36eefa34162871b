// Draws a table, a template or a scene and writes what a player would see.
//   picture OUT.png table [FEET] [LOOK] [--eye X,Y,Z] [--to X,Y,Z] [--lens DEGREES]
//   picture OUT.png NAME [--frames N]
//   --size WIDTHxHEIGHT, --time also prints the milliseconds that a frame takes
#include <chrono>
#include <cstdio>
#include <ctime>
#include <fstream>
#include <sstream>

#include "engine/app/Application.h"
#include "engine/base/TypeDescription.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Graphics.h"
#include "engine/graphics/Passes.h"
#include "engine/graphics/Quality.h"
#include "engine/graphics/Window.h"
#include "engine/scene/SceneTypes.h"
#include "engine/scene/Transform.h"
#include "game/table/render/RenderTypes.h"
#include "game/table/render/TableBalls.h"
#include "game/table/render/TableModel.h"

namespace {

Vec3 vector(const std::string& text) {
    Vec3 value;
    if (std::sscanf(text.c_str(), "%f,%f,%f", &value.x, &value.y, &value.z) != 3)
        throw Exception("expected X,Y,Z instead of " + text);
    return value;
}

void rack(TableBalls& balls) {
    constexpr float r = TableBalls::radius;
    constexpr int order[] = {1, 9, 2, 10, 8, 3, 11, 4, 12, 5, 6, 13, 14, 7, 15};
    balls.ball(0).transform().setPosition({-0.56f, r, 0});
    for (int row = 0, i = 0; row < 5; ++row)
        for (int column = 0; column <= row; ++column, ++i) {
            Object& ball = balls.ball(order[i]);
            ball.transform().setPosition(
                {0.56f + static_cast<float>(row) * r * 1.7325f, r, static_cast<float>(2 * column - row) * r * 1.001f});
            ball.transform().setEulerAngles(
                {static_cast<float>(order[i] * 37 % 60), static_cast<float>(order[i] * 71 % 360), 0});
        }
}

}  // namespace

int main(int argc, char** argv) {
    std::vector<std::string> names;
    Vec3 eye = {-1.95f, 0.85f, 0}, to = {0.1f, -0.12f, 0};
    float lens = 45;
    int width = 1280, height = 720, frames = 3;
    bool time = false;
    try {
        for (int i = 1; i < argc; ++i) {
            const std::string word = argv[i];
            const auto value = [&] {
                if (++i >= argc) throw Exception(word + " needs a value");
                return std::string(argv[i]);
            };
            if (word == "--eye")
                eye = vector(value());
            else if (word == "--to")
                to = vector(value());
            else if (word == "--lens")
                lens = std::stof(value());
            else if (word == "--frames")
                frames = std::stoi(value());
            else if (word == "--size")
                std::sscanf(value().c_str(), "%dx%d", &width, &height);
            else if (word == "--time")
                time = true;
            else
                names.push_back(word);
        }
        if (names.size() < 2) throw Exception("picture OUT.png table|TEMPLATE");
        ApplicationSettings settings;
        settings.headless = true;
        const auto application = makeOwner<Application>(settings);
        registerSceneTypes();
        registerGraphicsTypes();
        registerTableRenderTypes();
        Window window({.title = "Picture", .width = width, .height = height, .visible = false});
        window.update();

        buildTable(names.size() > 2 ? std::stoi(names[2]) : 8, names.size() > 3 ? names[3] : "walnut");
        rack(createObject("Balls")->addComponent<TableBalls>());
        buildRoom();
        auto& camera = createObject("Camera")->addComponent<Camera>();
        camera.nearClip = 0.05f;
        camera.farClip = 20;
        camera.fieldOfView = lens;
        camera.transform().setPosition(eye);
        camera.transform().setRotation(lookRotation(
            to - eye, std::abs(eye.x - to.x) + std::abs(eye.z - to.z) < 0.01f ? Vec3::forward() : Vec3::up()));
        for (int i = 0; i < frames; ++i) gameFrame().run(1.0f / 60);
        drawCameras();
        const std::vector<std::uint8_t> file = captureScreen()->encodePng();
        std::ofstream(names[0], std::ios::binary)
            .write(reinterpret_cast<const char*>(file.data()), static_cast<std::streamsize>(file.size()));
        if (time) {
            const auto start = std::chrono::steady_clock::now();
            const std::clock_t work = std::clock();
            for (int i = 0; i < 10; ++i) {
                drawCameras();
                readPixels({0, 0, 1, 1});  // waits for the driver
            }
            const std::chrono::duration<double, std::milli> taken = std::chrono::steady_clock::now() - start;
            std::printf("%.1f ms a frame, %.1f ms of all processors, %d draw calls, %d triangles\n", taken.count() / 10,
                        static_cast<double>(std::clock() - work) * 100 / CLOCKS_PER_SEC, drawStatistics().drawCalls,
                        drawStatistics().triangles);
        }
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "picture: %s\n", failure.what());
        return 1;
    }
    return 0;
}
