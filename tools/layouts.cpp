// Checks layouts that were drawn by hand: balls that overlap or stick into a rail.
//   layouts [--mend] [--table 7|8|9] FILE.json ...
// With --mend it writes them back with the balls in sound places. `picture OUT.png table --layout FILE.json` shows one.
#include <cstdio>

#include "engine/app/Headless.h"
#include "engine/data/Files.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"
#include "engine/types/Json.h"
#include "game/app/GameTypes.h"
#include "game/table/layouts/LayoutAutoCorrector.h"
#include "game/table/physics/PhysicsManager.h"

int main(int argc, char** argv) try {
    bool isMending = false;
    int feet = 8;
    std::vector<std::string> files;
    for (int i = 1; i < argc; ++i) {
        const std::string word = argv[i];
        if (word == "--mend")
            isMending = true;
        else if (word == "--table" && i + 1 < argc)
            feet = std::stoi(argv[++i]);
        else
            files.push_back(word);
    }
    if (files.empty()) throw Exception("usage: layouts [--mend] [--table 7|8|9] FILE.json ...");

    const Headless headless;
    registerGameTypes();
    auto& table = *instantiate(resources().load<Template>("table/PhysicsTable"))->getComponent<PhysicsManager>();
    table.init(feet);
    // A member that isn't known here would be lost when the file is written.
    const JsonSettings settings{.indent = 2, .failOnUnknownMembers = true};
    int faulty = 0;
    for (const std::string& file : files) {
        LayoutAutoCorrector corrector(fromJson<GameLayout>(readFile(file), settings, file), table);
        const bool isOverlapping = corrector.isAnyBallOverlappingWithAnotherBall(),
                   isAtRail = corrector.onOrOutsideRail();
        std::printf("%s: %s%s%s", file.c_str(), isOverlapping ? "balls overlap" : "",
                    isOverlapping && isAtRail ? ", " : "", isAtRail ? "balls stick into a rail" : "");
        if (corrector.isValid()) {
            std::puts("sound");
            continue;
        }
        if (isMending) writeFile(file, toJson(corrector.autoCorrect(), settings) + "\n");
        std::puts(!isMending ? "" : corrector.isValid() ? "; mended" : "; some faults remain");
        faulty += !corrector.isValid();
    }
    return faulty ? 1 : 0;
} catch (const std::exception& failure) {
    std::fprintf(stderr, "%s\n", failure.what());
    return 2;
}
