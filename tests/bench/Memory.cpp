// How much memory the game holds: a player visits every screen, plays some shots of every mode and goes home, again and
// again. It is drawn at 540 x 960 off screen, the server is inside, and time is the test's.
//
//     GLIBC_TUNABLES=glibc.malloc.hugetlb=1 build/release/bin/bench-Memory [ROUNDS]
//
// has the memory in large pages, as ./play. With TIMES=FILE it measures how quickly each view opens and draws, see
// tests/support/OpeningTimes.h: from the second round on these are those of a player who has been there before.
#include <cstdio>
#include <fstream>
#include <malloc.h>

#include "engine/async/Frame.h"
#include "engine/data/NumberText.h"
#include "engine/graphics/Passes.h"
#include "engine/graphics/Window.h"
#include "game/app/SelfPlay.h"
#include "game/core/scene/AssetUtil.h"
#include "game/features/h2h/driver/GenericH2HController.h"
#include "game/online/models/GlobalGameData.h"
#include "game/table/modes/GameModeManager.h"
#include "tests/support/OpeningTimes.h"
#include "tests/support/Wanderer.h"

namespace {

int rounds = 3;
constexpr int shotsOfAMode = 3, framesBetweenPictures = 6;

constexpr const char* screens[] = {
    "playpool",     "onevone",  "tournaments", "royale",     "store",  "cues",         "cueballs",
    "tables",       "friends",  "messages",    "guilds",     "season", "challengemap", "checkpointchallenge",
    "free_rewards", "settings", "profile",     "leaderboard"};
constexpr std::pair<TourType, const char*> matches[] = {
    {TourType::eightball, "8-ball"}, {TourType::nineball, "9-ball"}, {TourType::fastbreak, "fast break"}};
constexpr std::pair<const char*, const char*> otherModes[] = {{"lucky_shot", "lucky shot"},
                                                              {"checkpointchallenge", "checkpoint"},
                                                              {"tournaments", "tournament"},
                                                              {"royale", "battle"},
                                                              {"challengemap", "campaign"}};
// Labels and names of buttons, the first that can be reached counts.
constexpr std::string_view waysIn[] = {"Let’s play", "Got it",    "Confirm", "Take the shot", "Resume", "Play", "Enter",
                                       "Rookie",     "Quick Cue", "13",      "Continue",      "Buy",    "OK"};
constexpr std::string_view waysOut[] = {"Save & quit", "Leave", "Quit", "Forfeit", "Continue"};

// From a list of the system's such as /proc/self/status, in MB.
int sizeIn(const char* file, std::string_view name) {
    std::ifstream sizes(file);
    int kilobytes = 0;
    for (std::string word; sizes >> word;)
        if (word == name) sizes >> kilobytes;
    return kilobytes / 1024;
}

void tell(const std::string& when) {
    constexpr const char* rollup = "/proc/self/smaps_rollup";
    std::printf("  %-24s %4d MB, %4d without files, %4d in use; at most %4d\n", when.c_str(), sizeIn(rollup, "Rss:"),
                sizeIn(rollup, "Anonymous:"), static_cast<int>(AssetUtil::memoryInUse() >> 20),
                sizeIn("/proc/self/status", "VmHWM:"));
}

class Rounds : public Wanderer {
protected:
    Rounds() {
        if (OpeningTimes::isWanted()) return;  // has a window, and looks at each frame
        window.emplace(WindowSettings{.title = "Memory", .width = 540, .height = 960, .visible = false});
        gameFrame().add(Phase::posted, "pictures", [this] {
            gameFrame().skip(Phase::draw, ++frame % framesBetweenPictures != 0);
            window->update();
        });
        // Waits for the renderer, as a window does.
        gameFrame().add(Phase::endOfFrame, "pictures", [] { readPixels({0, 0, 1, 1}); });
    }

    void visitScreens() {
        for (const std::string link : screens) {
            follow(link);
            goHome();
            tell(link);
        }
    }

    void playModes() {
        for (const auto& [type, name] : matches) {
            await(SelfPlay::enterMatch(currentGameData()->h2hConfigs.at(type).at(1)).toPromise());
            playAndLeave(name);
        }
        for (const auto& [link, name] : otherModes) {
            follow(link);
            playAndLeave(name);
        }
    }

    void goHome() {
        for (int step = 0; !isHome(); ++step) {
            if (step == 100) throw Exception("there is no way home; " + std::string(sees("?").message()));
            const bool isAsked = GameModeManager::getCurrentGameMode() || layer(LayerType::Popups).getCurrentView();
            const Object* const way = isAsked ? controlFor(waysOut) : nullptr;
            way ? press(*way) : pressBack();
            headless.run(1);
        }
        settle();
        headless.run(3);  // closed screens are cleaned up
    }

private:
    void waitForTurn(const std::string& mode) {
        for (int second = 0; !mayShoot(); ++second) {
            if (second == 400) throw Exception("no turn comes in " + mode + "; " + std::string(sees("?").message()));
            if (const Object* const way = controlFor(waysIn)) press(*way);
            headless.run(1);
        }
    }

    void playAndLeave(const std::string& mode) {
        for (int shots = 0; shots < shotsOfAMode; ++shots) {
            waitForTurn(mode);
            headless.run(2);
            if (mayShoot()) playEasiestPot();
        }
        tell(mode + ", at the table");
        if (auto* const match = dynamic_cast<GenericH2HController*>(GameModeManager::getCurrentGameMode()))
            match->onForfeit();
        goHome();
        tell(mode);
    }

    std::optional<Window> window;
    int frame = 0;
};

TEST_F(Rounds, EveryScreenAndEveryMode) {
    boot("veteran");
    goHome();
    tell("main menu");
    for (int round = 1; round <= rounds; ++round) {
        std::printf("Round %d\n", round);
        visitScreens();
        playModes();
    }
}

}  // namespace

int main(int argc, char** argv) {
    mallopt(M_ARENA_MAX, 2);  // as the game
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    GTEST_FLAG_SET(brief, true);
    testing::InitGoogleMock(&argc, argv);
    if (argc > 1 && !parseNumber(argv[1], rounds)) return std::puts("bench-Memory [ROUNDS]"), 2;
    return RUN_ALL_TESTS();
}
