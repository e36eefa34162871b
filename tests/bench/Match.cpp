// What the frames of an online match cost, drawn at 540 x 960 off screen: from the first turn to the results, in real
// time, against corvane-server. For each moment of the match it prints the median and the worst frame.
//
//     LP_NUM_THREADS=0 build/release/bin/bench-Match
//
// makes the main thread do all of the drawing, so that its processor time tells the cost even while others work on the
// machine. Without it the renderer has threads of its own, and on a quiet machine the real time is what a player sees.
#include <algorithm>
#include <cstdio>
#include <ctime>
#include <map>
#include <thread>

#include "engine/app/Headless.h"
#include "engine/async/Frame.h"
#include "engine/async/RealTime.h"
#include "engine/base/Exception.h"
#include "engine/graphics/Passes.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Window.h"
#include "engine/scene/Scenes.h"
#include "game/app/GameTypes.h"
#include "game/app/SelfPlay.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/h2h/driver/H2HPoolGameModeController.h"
#include "game/flow/FlowManager.h"
#include "game/flow/ReloadManager.h"
#include "game/online/Current.h"
#include "game/online/config/Deployment.h"
#include "game/online/models/GlobalGameData.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/rules/RuzuDuzuGameManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/views/UILayer.h"
#include "tests/support/RealServer.h"

namespace {

using SteadyClock = std::chrono::steady_clock;
// Plays a scripted match against a server started for the purpose and sorts the cost of each frame
// by what was happening. The coroutine play acts as the player, while the loop in main advances
// the game, one paced frame at a time, until play ends. After each frame Moments names the current
// moment, and the cost is stored under that name for print to summarise.
constexpr double budget = 16;                       // milliseconds
constexpr std::chrono::microseconds frame{16'667};  // real time between two of them
// The count is compared before it rises, so he plays shots 0 to 5 and forfeits when his turn opens
// for the seventh time.
constexpr int ownShots = 6;                         // then he forfeits
constexpr int framesOfStart = 10, framesOfResults = 240;

H2HPoolGameModeController* match() { return PoolEngineManager::tavGameModeDriver<H2HPoolGameModeController>(); }

UIView* results() {
    UIView* const view = layerOf(LayerType::Screen).getCurrentView(false);
    return view && view->path == TemplatePaths::MatchResultsScreen ? view : nullptr;
}

// Names what a frame belongs to.
class Moments {
public:
    // Call it once a frame, since it counts the frames of a shot. The order of the tests matters:
    // the session is asked only once the match is ready, and a last shot still rolling belongs to
    // the shot, not to the end of the match.
    std::string now() {
        if (results()) return "results";
        if (!match() || !match()->isReadyToShow()) return "loading";
        if (match()->getMatchSession()->matchOver() && !match()->isShotInPlay()) return "end of the match";
        framesInPlay = match()->isShotInPlay() ? framesInPlay + 1 : 0;
        if (framesInPlay == 0) return match()->isLocalPlayersTurn() ? "own turn" : "opponent's turn";
        return framesInPlay <= framesOfStart ? "the shot starts" : "balls roll";
    }

private:
    int framesInPlay = 0;
};

struct Cost {
    double real = 0, processor = 0;  // milliseconds
    double at = 0;                   // seconds
};

// Counts the calling thread alone, so both readings of a difference must come from the same
// thread.
double processorTime() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

Task<> play() {
    co_await until([] { return FlowManager::instanceValid() && FlowManager::instance()->isReady(); });
    co_await seconds(2, TimeKind::unscaled);
    co_await SelfPlay::enterMatch(currentGameData()->h2hConfigs.at(TourType::eightball).at(1));
    co_await until([] { return match() && match()->isReadyToShow(); });
    for (int shots = 0; !match()->getMatchSession()->matchOver();) {
        if (SelfPlay::isOwnTurnOpen()) {
            if (shots++ == ownShots) match()->onForfeit();
            co_await SelfPlay::playEasiestShot(1);
        }
        // Gives control back each turn of the loop; without it the game could not advance while
        // the opponent plays.
        co_await nextFrame();
    }
    co_await until([] { return results() && results()->doneShowing(); });
    for (int i = 0; i < framesOfResults; ++i) co_await nextFrame();
}

// Takes a copy because each figure sorts it anew by its own kind. The index is the share of the
// last one, rounded down: of 201 frames the median is number 100, the 99 % number 198 and the
// worst number 200, counted from 0. The list must not be empty.
void print(const std::string& moment, std::vector<Cost> costs) {
    const auto at = [&](double Cost::* kind, double share) {
        std::ranges::sort(costs, {}, kind);
        return costs[static_cast<std::size_t>(share * static_cast<double>(costs.size() - 1))].*kind;
    };
    std::printf("%-18s %6zu | %6.1f %6.1f %6.1f | %6.1f %6.1f %6.1f\n", moment.c_str(), costs.size(),
                at(&Cost::processor, 0.5), at(&Cost::processor, 0.99), at(&Cost::processor, 1), at(&Cost::real, 0.5),
                at(&Cost::real, 0.99), at(&Cost::real, 1));
}

}  // namespace

int main() {
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    registerGameTypes();
    const ScratchFolder folder;
    const ServerProgram server({"--data", folder.path, "--player", "veteran"});
    const Instant realNow = systemNow();
    Headless headless;
    headless.setWallTime(realNow);
    headless.application.facts.deviceId = "bench-match";
    Window window({.title = "Match", .width = 540, .height = 960, .visible = false});
    // Set before the boot scene loads, because the port is known only once the server runs.
    Deployment::findServerBy([&] { return "http://127.0.0.1:" + std::to_string(server.port()); });
    scenes().load(ReloadManager::bootScene).forget();

    const Task<> whole = play();
    whole.forget();
    Moments moments;
    std::map<std::string, std::vector<Cost>> costs;
    const auto start = SteadyClock::now();
    for (auto last = start; whole.isRunning();) {
        // Counts from the start of the previous frame, not from a fixed schedule: after a frame of
        // 40 ms the next begins at once, and lost frames are not made up for.
        std::this_thread::sleep_until(last + frame);
        const auto now = SteadyClock::now();
        const double processorBefore = processorTime();
        window.update();
        // The exchange gives the previous start and stores the new one, so the game advances by
        // the real time between them, waiting included.
        headless.longFrame(std::chrono::duration<float>(now - std::exchange(last, now)).count());
        readPixels({0, 0, 1, 1});  // waits for the renderer
        const auto end = SteadyClock::now();
        const std::chrono::duration<double, std::milli> real = end - now;
        const std::chrono::duration<double> at = now - start;
        const Cost cost{real.count(), processorTime() - processorBefore, at.count()};
        // Asked after the frame, so a frame that changes the moment counts towards the new one.
        const std::string moment = FlowManager::instanceValid() ? moments.now() : "loading";
        costs[moment].push_back(cost);
        // Reports single frames above 24 ms of processor time as they happen, except while
        // loading.
        if (moment != "loading" && cost.processor > 1.5 * budget)
            std::printf("%7.2f s: %5.1f ms of the processor, %5.1f real (%s)\n", cost.at, cost.processor, cost.real,
                        moment.c_str());
        for (const Headless::Failure& failure : headless.takeFailures())
            std::fprintf(stderr, "%s: %s\n", failure.where.c_str(), describeFailure(failure.exception).c_str());
    }
    std::puts("                   frames | processor, ms: median, 99 %, worst | real, ms: the same");
    for (const auto& [moment, all] : costs) print(moment, all);
    // Tells a caller whether the script came to its end, not whether the frames kept to the
    // budget.
    return whole.status() == TaskStatus::finished ? 0 : 1;
}
