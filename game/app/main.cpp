// Starts the game.
#include <cstdio>
#include <cstring>

#include "engine/app/Headless.h"
#include "engine/scene/Scenes.h"
#include "game/app/GameTypes.h"

namespace {

constexpr const char* help =
    "Corvane 8 Ball Pool\n"
    "  corvane              plays\n"
    "  corvane --headless   starts without a window, runs 60 frames and ends\n"
    "  corvane --help       shows this text\n";

int runHeadless() {
    Headless headless;
    const SceneOperation boot = scenes().load("Boot");
    headless.frames(60);
    const Scene* const scene = scenes().find("Boot");
    for (const Headless::Line& line : headless.log())
        if (line.level != LogLevel::info) std::fprintf(stderr, "%s\n", line.text.c_str());
    if (!scene || !headless.takeFailures().empty()) return 1;
    std::printf("The scene %s ran for 60 frames with %zu objects.\n", scene->name.c_str(), scene->roots().size());
    return 0;
}

}  // namespace

int main(int argc, char** argv) {
    registerGameTypes();
    const char* const option = argc > 1 ? argv[1] : "";
    if (!std::strcmp(option, "--headless")) return runHeadless();
    if (!std::strcmp(option, "--help")) return std::fputs(help, stdout), 0;
    if (argc > 1) return std::fprintf(stderr, "There is no option %s.\n%s", option, help), 2;
    std::puts("There is no picture yet: start it with --headless.");
    return 0;
}
