// Starts the game.
#include <cstdio>
#include <stdexcept>
#include <string_view>

#include "engine/app/Application.h"
#include "engine/base/Exception.h"
#include "engine/base/Log.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"
#include "game/app/GameByItself.h"
#include "game/app/GameOptions.h"
#include "game/app/GameTypes.h"
#include "game/app/GameWindow.h"
#include "game/app/TableServices.h"
#include "game/online/models/BotLadder.h"
#include "game/table/modes/TestPoolGameModeController.h"

namespace {

constexpr const char* help =
    "Corvane 8 Ball Pool\n"
    "  ./play --table         8-ball for two players at this device\n"
    "      --nineball         9-ball\n"
    "      --computer N       against the computer, of strength 1 to 6\n"
    "  ./play --headless      without a window: the game plays a rack by itself and prints the score\n"
    "      --seed N           another rack\n"
    "      --pictures FOLDER  writes what a player would see on the way\n"
    "  ./play --help          shows this text\n"
    "F11 switches to the full screen and back, Escape goes back.\n";

GameOptions readOptions(int argc, char** argv) {
    GameOptions options;
    for (int i = 1; i < argc; ++i) {
        const std::string_view word = argv[i];
        const auto value = [&]() -> std::string {
            if (++i == argc) throw Exception(std::string(word) + " needs a value.\n" + help);
            return argv[i];
        };
        if (word == "--table")
            options.isTableOnly = true;
        else if (word == "--nineball")
            options.isNineBall = true;
        else if (word == "--computer")
            options.computerStrength = std::atoi(value().c_str());
        else if (word == "--headless")
            options.isHeadless = true;
        else if (word == "--seed")
            options.seed = std::strtoull(value().c_str(), nullptr, 10);
        else if (word == "--pictures")
            options.pictureFolder = value();
        else
            throw Exception("There is no option " + std::string(word) + ".\n" + help);
    }
    return options;
}

TestModeConfig tableConfig(const GameOptions& options) {
    TestModeConfig config{options.isNineBall ? TourType::nineball : TourType::eightball};
    if (const auto strength = options.computerStrength)
        config.computer = std::make_shared<MatchBotConfig>(BotLadder::load().botConfig(*strength));
    return config;
}

Task<> playAtTable(TestModeConfig config) {
    auto* const match =
        instantiate(resources().load<Template>("hotseat/HotSeat"))->getComponent<TestPoolGameModeController>();
    co_await match->load(std::move(config));
    co_await match->begin();
}

int playInWindow(const GameOptions& options) {
    if (!Window::hasDisplay()) {
        std::fputs("There is no display to play on; ./play --headless lets the game play by itself.\n", stderr);
        return 1;
    }
    const LogSink console([](LogLevel level, const std::string& line) {
        if (level != LogLevel::info) std::fprintf(stderr, "%s\n", line.c_str());
    });
    const auto application = makeOwner<Application>();
    const GameWindow window(*application);
    createTableServices();
    playAtTable(tableConfig(options)).forget();
    return application->run();
}

int playByItself(const GameOptions& options) {
    std::puts(GameByItself(options).play().c_str());
    return 0;
}

}  // namespace

int main(int argc, char** argv) {
    try {
        if (argc > 1 && std::string_view(argv[1]) == "--help") return std::fputs(help, stdout), 0;
        const GameOptions options = readOptions(argc, argv);
        registerGameTypes();
        return options.isHeadless ? playByItself(options) : playInWindow(options);
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "%s\n", failure.what());
        return 1;
    }
}
