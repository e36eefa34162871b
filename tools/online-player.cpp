// A client without a window that plays one match of the first tour by itself, in real time. Two of them meet each other
// on one `corvane-server --player veteran`; a new player would wait for his first lesson. After every shot it prints a
// digest of the shooter's balls, and at the end how often it saw the other one aim.
//
//     online-player http://127.0.0.1:8080 NAME [fastbreak]
#include <cstdio>
#include <thread>

#include "engine/app/Headless.h"
#include "engine/async/RealTime.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Transform.h"
#include "game/app/GameTypes.h"
#include "game/app/SelfPlay.h"
#include "game/features/h2h/driver/H2HMatchDriver.h"
#include "game/flow/FlowManager.h"
#include "game/flow/ReloadManager.h"
#include "game/online/Current.h"
#include "game/online/config/Deployment.h"
#include "game/online/models/GlobalGameData.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/rules/RuzuDuzuGameManager.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"
#include "game/table/shot/NewCueStickController.h"

namespace {

// Plays one match against a server without window or user. main prepares the game, starts
// playMatch as a task and then drives frames at the pace of the real clock until that task ends.
// The task waits for the game to be ready, enters the match, plays its own turns and watches the
// opponent's cue in between. After each shot a handler prints a digest of the balls, so that the
// output of two clients can be compared.
constexpr float secondsToAim = 0.8f;

void printTable(const PhysicsManager& physics, const RuzuDuzuPlayer& shooter) {
    // A player of this type has balls of his own, so those are taken; otherwise the balls of the
    // common table count.
    const auto* const withOwnBalls = dynamic_cast<const SimultaneousH2HPoolPlayer*>(&shooter);
    std::string balls;
    for (const BallMechanicalData& ball :
         withOwnBalls ? withOwnBalls->getBallsMechanicalData() : physics.getCurrentMechanicalStateOfBalls())
        balls += ball.isInPocket() ? std::to_string(ball.pocketId) : toJson(ball);
    // The hash covers the balls in the order of the list, and a pocketed one only by its pocket.
    // std::hash may differ between standard libraries, so compare digests of programs built alike.
    std::printf("table %016zx\n", std::hash<std::string>()(balls));
    std::fflush(stdout);
}

bool isOpponentsCueShown() {
    const auto opponent = RuzuDuzuPlayer::players().at(1);
    return opponent->canControlCueStick() && opponent->cueStickController->isCueStickVisible();
}

Task<> playMatch(TourType game) {
    co_await until([] { return FlowManager::instanceValid() && FlowManager::instance()->isReady(); });
    co_await seconds(2, TimeKind::unscaled);
    co_await SelfPlay::enterMatch(currentGameData()->h2hConfigs.at(game).at(1));
    // Looked up anew at each call, since it can still be null while the match is being entered.
    const auto running = [] { return PoolEngineManager::tavGameModeDriver<H2HMatchDriver>(); };
    co_await until([&] { return running() && running()->isReadyToShow(); });

    H2HMatchDriver& driver = *running();
    PhysicsManager& physics = *RuzuDuzuGameManager::instance()->physicsManager;
    physics.OnEndShot.add(driver, [&physics](const auto& shooter) { printTable(physics, *shooter); });
    Vec3 lastAim;
    int aimsSeen = 0;
    while (!driver.getMatchSession()->matchOver()) {
        if (SelfPlay::isOwnTurnOpen()) co_await SelfPlay::playEasiestShot(secondsToAim);
        const Vec3 aim = RuzuDuzuPlayer::players().at(1)->cueStickController->cuePivot->forward();
        // The aim is remembered only in frames where the cue is shown, because && stops before the
        // exchange otherwise. A cue that comes back is thus compared with where it was last seen.
        // Frames during an own shot aren't watched, as the loop waits for it above.
        aimsSeen += isOpponentsCueShown() && !equal(std::exchange(lastAim, aim), aim);
        co_await nextFrame();
    }
    // The match can be over while its last shot is still in play; leaving at once could end the
    // program before that table is printed.
    co_await until([&] { return !driver.isShotInPlay(); });
    const H2HMatchSession& session = *driver.getMatchSession();
    std::printf("%s against a %s, whose cue turned in %d frames\n",
                session.didMatchEndInTie()       ? "drew"
                : session.didLocalUserWinMatch() ? "won"
                                                 : "lost",
                session.isOpponentABot ? "computer" : "person", aimsSeen);
}

}  // namespace

int main(int argc, char** argv) {
    const bool isFastBreak = argc == 4 && argv[3] == std::string("fastbreak");
    if (argc != 3 && !isFastBreak) return std::fputs("online-player SERVER-URL NAME [fastbreak]\n", stderr), 1;
    registerGameTypes();
    // Read before Headless exists and handed to it afterwards, so the game starts at the real time
    // of day.
    const Instant realNow = systemNow();
    Headless headless;
    headless.setWallTime(realNow);
    // The name makes the device id, so two players on one server need different names to count as
    // two devices.
    headless.application.facts.deviceId = std::string("online-player-") + argv[2];
    Deployment::findServerBy([url = argv[1]] { return url; });
    scenes().load(ReloadManager::bootScene).forget();

    const Task<> match = playMatch(isFastBreak ? TourType::fastbreak : TourType::eightball);
    match.forget();
    for (auto last = std::chrono::steady_clock::now(); match.isRunning();) {
        // Aims at one frame every 16 ms, counted from the start of the last. After a slow frame
        // that moment has passed and the next one starts at once.
        std::this_thread::sleep_until(last + std::chrono::milliseconds(16));
        const auto now = std::chrono::steady_clock::now();
        // Passes the time that really went by, such as 0.04 s after a slow frame, so the game
        // keeps up with the clock.
        headless.longFrame(std::chrono::duration<float>(now - std::exchange(last, now)).count());
        // Failures are printed as they come but don't stop the loop; the state of the task alone
        // decides the exit code.
        for (const Headless::Failure& failure : headless.takeFailures())
            std::fprintf(stderr, "%s: %s\n", failure.where.c_str(), describeFailure(failure.exception).c_str());
    }
    return match.status() == TaskStatus::finished ? 0 : 1;
}
