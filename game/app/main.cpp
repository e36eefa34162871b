// Starts the game: reads the options, opens the window and hands over to the boot scene.
#include <algorithm>
#include <cstdio>
#include <malloc.h>
#include <string_view>

#include "engine/app/Application.h"
#include "engine/async/Wait.h"
#include "engine/base/Exception.h"
#include "engine/base/Log.h"
#include "engine/data/Folders.h"
#include "engine/data/NumberText.h"
#include "engine/device/Device.h"
#include "engine/device/Profile.h"
#include "engine/net/Url.h"
#include "engine/scene/Scenes.h"
#include "game/app/GameByItself.h"
#include "game/app/GameOptions.h"
#include "game/app/GameTypes.h"
#include "game/app/GameWindow.h"
#include "game/app/OfflineTable.h"
#include "game/features/campaign/api/TemplatePaths.h"
#include "game/flow/FlowManager.h"
#include "game/flow/ReloadManager.h"
#include "game/online/config/Deployment.h"
#include "game/online/links/DeepLinkingServiceApi.h"
#include "game/online/models/BotLadder.h"
#include "game/ui/framework/UIManager.h"
#include "server/LocalServer.h"

namespace {

// What the words after the program's name amount to. The settings stay raw text here, because
// readSettings hands them on together with the two settings files.
struct CommandLine {
    GameOptions game;
    server::ServerOptions localServer;
    std::vector<std::string> settings;  // NAME=VALUE
    bool wantsHelp = false, isVerbose = false, configuresServer = false;
};

// The server describes its own options through the %s. The text is a printf format, so a literal
// percent sign in it would have to be doubled. The 0 becomes the exit code.
int showHelp() {
    std::printf(
        "Corvane 8 Ball Pool\n"
        "  ./play                 the game, with a server of its own on this machine\n"
        "      --profile NAME     another player, with files of his own: two can play on one machine\n"
        "      --server URL       on another server\n"
        "      --link URL         opens a link into the game, such as corvane://store\n"
        "      --set NAME=VALUE   changes a setting, such as developer=true; a wrong name lists them all\n"
        "      --verbose          prints the whole log\n"
        "    and for its server, in the window that is opened first:\n"
        "%s"
        "  ./play --table         8-ball for two players at this device, without a server\n"
        "      --nineball         9-ball\n"
        "      --fastbreak        fast break, against the computer\n"
        "      --computer N       against the computer, of strength 1 to 6\n"
        "  ./play --editor        the editor of the campaign's layouts, with a player of its own\n"
        "  ./play --headless      without a window: the game plays a rack by itself and prints the score\n"
        "      --seed N           another rack\n"
        "      --pictures FOLDER  writes what a player would see on the way\n"
        "      --sound FILE.wav   writes what he would hear\n"
        "      --room NAME        Arena, BlackAsh, Arcade, Neon, Island or Aurora\n"
        "  ./play --help          shows this text\n"
        "F11 switches to the full screen and back, Escape goes back.\n",
        server::ServerOptions::help);
    return 0;
}

// Both http and https pass, since only the beginning of the scheme is compared. An address with a
// query is refused.
void checkServer(const std::string& address) {
    const std::optional<Url> url = Url::parse(address);
    if (!url || !url->scheme.starts_with("http") || !url->query.empty())
        throw Exception(address + " is no server address; one looks like http://127.0.0.1:8080.");
}

// The parsed link serves only as a test; the caller gets the text back unchanged and it is parsed
// again when it is opened.
std::string checkedLink(std::string link) {
    const LogSink silence([](LogLevel, const std::string&) {});
    if (!DeepLinkDescription::fromDeepLinkString(link)) throw Exception("A link looks like corvane://store.");
    return link;
}

// Both bounds are allowed. Text that is no number and a number out of range give the same message:
// "--computer 7" ends with "--computer takes a number from 1 to 6."
std::int64_t checkedNumber(std::string_view option, const std::string& text, std::int64_t least, std::int64_t most) {
    std::int64_t number = 0;
    if (!parseNumber(text, number) || number < least || number > most)
        throw Exception(formatText("{0} takes a number from {1} to {2}.", std::string(option), least, most));
    return number;
}

// The comparison is exact, so "arena" is refused. A new room has to be added both here and in the
// text of showHelp.
std::string checkedRoom(std::string name) {
    constexpr const char* rooms[] = {"Arena", "BlackAsh", "Arcade", "Neon", "Island", "Aurora"};
    if (std::ranges::count(rooms, name) == 0) throw Exception("There is no room " + name + "; --help lists them.");
    return name;
}

// Reads from left to right. A repeated option with a single value overwrites the earlier one,
// while --set and --server add to one list in the order given.
CommandLine readOptions(int argc, char** argv) {
    CommandLine line;
    GameOptions& game = line.game;
    for (int i = 1; i < argc; ++i) {
        const std::string_view word = argv[i];
        // Moves the loop's own index on, so that the value is not read as an option afterwards. It
        // may be called just once per option. With "--seed 5" it steps from the option to "5", and
        // the loop then goes on behind it.
        const auto value = [&]() -> std::string {
            if (++i == argc) throw Exception(std::string(word) + " needs a value.");
            return argv[i];
        };
        // Position matters for --editor, which sets the profile too: "--editor --profile anna"
        // plays as anna, the other way round as editor. Words unknown here are offered to the
        // local server last, together with the function that fetches a value.
        if (word == "--help")
            line.wantsHelp = true;
        else if (word == "--verbose")
            line.isVerbose = true;
        else if (word == "--server")
            line.settings.push_back("server=" + value());
        else if (word == "--set")
            line.settings.push_back(value());
        else if (word == "--profile")
            game.profile = value();
        else if (word == "--link")
            game.link = checkedLink(value());
        else if (word == "--editor")
            game.opensEditor = true, game.profile = "editor", line.localServer.player = "beginner";
        else if (word == "--table")
            game.isTableOnly = true;
        else if (word == "--nineball")
            game.isTableOnly = game.isNineBall = true;
        else if (word == "--fastbreak")
            game.isTableOnly = game.isFastBreak = true;
        else if (word == "--computer")
            game.isTableOnly = true, game.computerStrength = checkedNumber(word, value(), 1, 6);
        else if (word == "--headless")
            game.isHeadless = true;
        else if (word == "--seed")
            game.seed = checkedNumber(word, value(), 0, INT64_MAX);
        else if (word == "--pictures")
            game.pictureFolder = value();
        else if (word == "--sound")
            game.soundFile = value();
        else if (word == "--room")
            game.room = checkedRoom(value());
        else if (line.localServer.read(word, value))
            line.configuresServer = true;
        else
            throw Exception("There is no option " + std::string(word) + "; --help lists them.");
    }
    // Can be tested only after the loop, because the two options may come in either order.
    if (game.isHeadless && game.isFastBreak) throw Exception("--headless plays 8-ball and 9-ball only.");
    return line;
}

// An empty address is left unchecked, as it stands for the server on this machine; see bootClient.
Settings readSettings(const CommandLine& line) {
    Settings settings = Settings::read(contentFolder() + "/settings.json", Settings::userFile(), line.settings);
    if (!settings.server.empty()) checkServer(settings.server);
    return settings;
}

// For a start whose profile is held by another one. A link is left for takeLinks in the running
// game and counts as success; without a link there is nothing to hand over, and the exception
// makes the exit code 1.
int handOver(const Profile& running, const GameOptions& options) {
    if (options.link.empty())
        throw Exception("The profile " + options.profile + " is being played already; --profile NAME starts another.");
    running.leaveLink(options.link);
    return 0;
}

// Opens the links that a second start has left.
Task<> takeLinks(const Profile* profile) {
    // Has no end of its own; the life token of the application stops the wait. Unscaled time keeps
    // the links coming while the game's time is slowed or halted. The profile must outlive this
    // task.
    for (;;) {
        co_await seconds(1, TimeKind::unscaled, application().lifeToken());
        for (std::string& link : profile->takeLinks()) application().openLink(std::move(link));
    }
}

// Without a strength the bot's configuration is null, which leaves the table to two people. The
// ladder is loaded only when a strength was given.
TestModeConfig tableConfig(const GameOptions& options) {
    const auto strength = options.computerStrength;
    return casualGame(options.isNineBall ? TourType::nineball : TourType::eightball,
                      strength ? std::make_shared<MatchBotConfig>(BotLadder::load().botConfig(*strength)) : nullptr);
}

// Fast break is tested first and so wins over --nineball. It needs an opponent, hence strength 2
// when --computer is absent; "--fastbreak --computer 5" gives 5.
Task<> playAtTable(const GameOptions& options) {
    if (options.isFastBreak) return playFastBreaksAtOfflineTable(options.computerStrength.value_or(2));
    return playRacksAtOfflineTable(tableConfig(options));
}

Task<> openEditor() {
    // The order of the tests counts: FlowManager may not exist yet, and the UIManager is asked
    // only once the flow is ready.
    const auto hasStarted = [] {
        return FlowManager::instance() && FlowManager::instance()->isReady() && !UIManager::instance()->isBusy();
    };
    co_await until(hasStarted, application().lifeToken());
    FlowManager::instance()->loadGameMode(TemplatePaths::ChallengeEditorMode);
}

void bootClient(const CommandLine& line, server::LocalServer& local) {
    const GameOptions& options = line.game;
    const std::string server = device().settings.server;
    if (server.empty()) local.url();  // what keeps it from starting ends the game here, in plain words
    // Asked after url(), which starts the local server if need be.
    if (line.configuresServer && !local.isRunningHere())
        std::fputs(
            "This window joins a server that runs already. Its options, such as --player, count only in the window "
            "that is opened first.\n",
            stderr);
    // The function outlives this call, so it holds the address by value. The local server is held
    // by reference and has to live as long as anyone looks for a server; playInWindow keeps it
    // until the game has ended.
    Deployment::findServerBy([&local, server] { return server.empty() ? local.url() : server; });
    application().facts.launchLink = options.link;
    scenes().load(ReloadManager::bootScene).forget();
    if (options.opensEditor) openEditor().forget();
}

// The order of the locals is also their lifetime: the window goes first, then the application, the
// log sink, the profile and the server. A wrong setting or address ends the start before any of
// them exists.
int playInWindow(const CommandLine& line) {
    const GameOptions& options = line.game;
    const Settings settings = readSettings(line);
    server::LocalServer local(line.localServer);  // may outlast the player: others can be playing on it
    const Profile profile(userDataFolder(), options.profile);
    // Comes before the test for a display, so a link can be handed over even where no window could
    // open.
    if (!profile.isHeld()) return handOver(profile, options);
    if (!Window::hasDisplay())
        throw Exception("There is no display to play on; ./play --headless lets the game play by itself.");
    const LogSink console([&](LogLevel level, const std::string& text) {
        if (line.isVerbose || level != LogLevel::info) std::fprintf(stderr, "%s\n", text.c_str());
    });
    const auto application = makeOwner<Application>(ApplicationSettings{.dataFolder = profile.folder});
    // Has to be set before bootClient runs, which reads the server's address from the device.
    device().settings = settings;
    device().tracking.asks = settings.askTracking;
    const GameWindow window(*application, options.profile);
    takeLinks(&profile).forget();
    // The table wins when --editor is given as well, and its path never asks the local server for
    // an address. Both ways only start tasks; run() then keeps the game going and yields the exit
    // code.
    options.isTableOnly ? playAtTable(options).forget() : bootClient(line, local);
    return application->run();
}

// Takes neither the profile nor the settings that playInWindow prepares.
int playByItself(const GameOptions& options) {
    std::puts(GameByItself(options).play().c_str());
    return 0;
}

}  // namespace

// Whatever the steps below throw as a standard exception ends as one line on stderr and exit code
// 1, so they can report wrong input by throwing. Help returns before the types are registered, as
// it needs none of them.
int main(int argc, char** argv) {
    mallopt(M_ARENA_MAX, 2);  // else each thread keeps memory of its own, most of it unused
    try {
        const CommandLine line = readOptions(argc, argv);
        if (line.wantsHelp) return showHelp();
        registerGameTypes();
        return line.game.isHeadless ? playByItself(line.game) : playInWindow(line);
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "%s\n", failure.what());
        return 1;
    }
}
