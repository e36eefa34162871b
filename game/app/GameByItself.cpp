/*
 * Plays one whole game by itself with simulated touches, and takes pictures on the way if a folder
 * is given. play() opens the table with start() and repeats playShot() until the game is over:
 * find the easiest pot, call a pocket if the rules want it, aim, and pull the shot slider.
 * Callbacks from the table set hasTurn and hasPotted, which the waits look at. Time passes only
 * through the headless engine, so each touch or picture is followed by frames that let it take
 * effect.
 */
#include "game/app/GameByItself.h"

#include <filesystem>
#include <fstream>

#include "engine/async/Frame.h"
#include "engine/base/Random.h"
#include "engine/canvas/EventSystem.h"
#include "engine/graphics/Passes.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "engine/math/Quat.h"
#include "engine/queries/Queries.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "game/app/OfflineTable.h"
#include "game/table/ai/RuzuDuzuAIManager.h"
#include "game/table/modes/SyncH2HPoolEngineManagerAdapter.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/online/SyncH2HPoolPlayer.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameState.h"
#include "game/table/shot/DraggableShotSlider.h"
#include "game/table/shot/InputOutput.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/SpinButtonController.h"

namespace {

constexpr int mostShots = 200;
constexpr int shotToShowFoul = 4;  // unless there was one before

struct PictureSize {
    const char* name;
    int width, height;
};
// The name is added to the picture's file name: "04-aim" gives 04-aim.png, 04-aim-tall.png and
// 04-aim-tablet.png. The first size is also the one the game is played in.
constexpr PictureSize sizes[] = {{"", 540, 960}, {"-tall", 450, 975}, {"-tablet", 720, 960}};

constexpr int finger = 1;

Vec2 middleOf(const Component& control) {
    return screenPosition(static_cast<const RectTransform&>(control.transform()));
}

}  // namespace

GameByItself::GameByItself(const GameOptions& options)
    : options(options), headless({.workers = WorkerMode::immediate}) {
    sharedRandom().seed(options.seed);
    if (!options.soundFile.empty()) sound.emplace(options.soundFile);
    Screen::setResolution(sizes[0].width, sizes[0].height, false);
    // Without a folder there is no window, and takePicture() and showControls() do nothing.
    if (!options.pictureFolder.empty()) {
        std::filesystem::create_directories(options.pictureFolder);
        window.emplace(
            WindowSettings{.title = "", .width = sizes[0].width, .height = sizes[0].height, .visible = false});
        // Drawing is left out to save time; takePicture() turns it on for its own frames.
        gameFrame().skip(Phase::draw, true);
    }
}

std::string GameByItself::play() {
    start();
    while (!isOver()) {
        // Tested before each shot, so a game that ends with shot 200 still counts.
        if (shots == mostShots) throw Exception("The game didn't end within " + std::to_string(mostShots) + " shots");
        playShot();
    }
    headless.run(1);
    takePicture("11-winner");
    if (sound) {
        headless.run(3);  // until the fanfare is over
        sound->save();
    }
    for (const Headless::Line& line : headless.log())
        if (line.level != LogLevel::info) std::fprintf(stderr, "%s\n", line.text.c_str());
    // Comes after the sound is saved and the log is printed, so both are there to explain a
    // failure.
    if (const auto failures = headless.takeFailures(); !failures.empty()) std::rethrow_exception(failures[0].exception);
    return match->nameOf(*RuzuDuzuPlayer::GetWinner()) + " won after " + std::to_string(shots) + " shots.";
}

void GameByItself::start() {
    TestModeConfig config = casualGame(options.isNineBall ? TourType::nineball : TourType::eightball);
    config.room = options.room;
    config.matchId = "seed " + std::to_string(options.seed) + "-0";
    const Promise<TestPoolGameModeController*> opening = openOfflineTable(config);
    waitUntil("the table is loaded", [&] { return !opening.isPending(); });
    // The wait ends with a failed opening too, and its failure is passed on before the value is
    // asked for.
    if (opening.state() == PromiseState::rejected) throwFailure(opening.failure());
    match = opening.value();
    match->onTurn.add(*match, [this] { hasTurn = true; });
    match->poolEngineManager()->physicsManager->OnBallHitPocket.add(
        *match, [this](BallListener&, PocketListener&) { hasPotted = true; });
    headless.run(1.2f);
    takePicture("01-fly-by");
}

// ---- one shot ----

bool GameByItself::isOver() const { return match->poolEngineManager()->isGameOver(); }
bool GameByItself::isFoul() const { return match->poolEngineManager()->gameState()->cueBallInHand; }

void GameByItself::playShot() {
    waitUntil("the next turn", [&] { return hasTurn; });
    // Cleared at the start of the turn, so that hasPotted tells of this shot alone and the next
    // wait needs a new signal.
    hasTurn = hasPotted = false;
    headless.run(1);  // cue and camera come
    const auto player = RuzuDuzuPlayer::currentPlayer();
    SyncH2HPoolEngineManagerAdapter& engine = *match->poolEngineManager();
    const bool isBreak = engine.gameState()->inBreak();
    // At this point the ball in hand comes from the shot before, not from this player.
    if (!isBreak && isFoul()) takePicture("09-ball-in-hand");

    const auto search = engine.aiManager->easiestPot(player);
    waitUntil("a shot is found", [&] { return !search.isRunning(); });
    std::shared_ptr<ShotInfo> shot = search.toPromise().value();
    // Done before the shot may be exchanged for a miss below, as the call needs the pocket of the
    // shot that was found.
    if (match->isRequiredToCallShot(dynamic_cast<SyncH2HPoolPlayer&>(*player))) callPocket(*shot);
    // The fourth shot misses on purpose unless a foul was pictured before. Without a window no
    // picture is noted as taken, so then the fourth shot is always such a miss.
    if (++shots == shotToShowFoul && !taken.contains("08-foul")) shot = missEverything(player);

    // Aiming goes on by itself in the frames that follow; the 0.7 seconds give it time before the
    // picture.
    player->aimForTheShot(shot, false).forget();
    headless.run(0.7f);
    takePicture(isBreak ? "02-break" : "04-aim");
    if (!isBreak) showControls();
    strike(*shot);
}

void GameByItself::callPocket(const ShotInfo& shot) {
    takePicture("10-call-pocket");
    const int pocket = shot.pocket ? shot.pocket->id : 0;
    const Vec3 place = match->poolEngineManager()->getPocket(pocket)->transform().position();
    touch({xy(InputOutput::WorldToScreenPoint({place.x, 0, place.z}))});
    lift();
    // Checks that the tap went all the way from the screen to the player's called pocket.
    if (dynamic_cast<SyncH2HPoolPlayer&>(*RuzuDuzuPlayer::currentPlayer()).calledPocketId != pocket)
        throw Exception("A tap on pocket " + std::to_string(pocket) + " didn't call it");
    headless.run(0.8f);
    takePicture("10-called-pocket");
}

// A soft shot to where no ball lies: everybody fouls now and then.
std::shared_ptr<ShotInfo> GameByItself::missEverything(const std::shared_ptr<RuzuDuzuPlayer>& player) const {
    const PoolBall& cueBall = *match->poolEngineManager()->cueBall();
    // How far the cue ball can roll before it touches another ball, looking no further than 3.
    const auto wayInto = [&](Vec3 direction) {
        const Hit ball = sphereCast(cueBall.position(), cueBall.radius, direction, 3, GameLayers::Balls_Layer_Mask);
        return ball ? ball.distance : 3;
    };
    Vec3 best = Vec3::right();
    // Tries 36 directions, 10 degrees apart, and keeps the one with the longest free way; between
    // equals the first one stays.
    for (float degrees = 0; degrees < 360; degrees += 10)
        if (const Vec3 way = angleAxis(degrees, Vec3::up()) * Vec3::right(); wayInto(way) > wayInto(best)) best = way;
    const auto shot =
        std::make_shared<ShotInfo>(player, cueBall.position(), cueBall.position() + best, ShotType::Unknown);
    shot->shotImpulse = 0.04f;
    return shot;
}

void GameByItself::strike(const ShotInfo& shot) {
    const PhysicsManager& physics = *match->poolEngineManager()->physicsManager;
    // Read before the slider is pulled, as the break is over once the shot has been played.
    const bool isBreak = match->poolEngineManager()->gameState()->inBreak();
    pullSlider(shot.shotImpulse);
    waitUntil("the shot begins", [&] { return physics.anyShotInProgress(); });
    if (isBreak) {
        headless.run(0.3f);
        takePicture("03-break-rolls");
    }
    waitUntil("the balls lie still", [&] {
        // Tested in each frame of the roll, to catch the ball while it drops. Later calls cost
        // nothing, since each picture is taken once.
        if (hasPotted && !isBreak) takePicture("07-ball-drops");
        return !physics.anyShotInProgress();
    });
    headless.run(0.3f);
    // The end of the game is asked first: ball in hand matters only while there is a next turn.
    if (!isOver() && isFoul()) takePicture("08-foul");
}

void GameByItself::showControls() {
    // One demonstration per game is enough; the last picture taken here marks it as done.
    if (!window || taken.contains("06-full-power")) return;
    const Vec2 spin = middleOf(*findFirst<SpinButtonController>());
    touch({spin, spin + Vec2{12, 30}});
    headless.run(0.3f);
    takePicture("05-spin");
    // Back to the middle before letting go, so that the demonstration leaves no spin on the shot.
    gameInput().moveTouch(finger, spin);
    lift();
    pullSlider(1, [this] { takePicture("06-full-power"); });
}

// ---- a player's finger ----

void GameByItself::touch(const std::vector<Vec2>& way) {
    // The finger goes down at the first point and is dragged to the others. It stays down until
    // lift(), which has to follow.
    for (std::size_t i = 0; i < way.size(); ++i) {
        i == 0 ? gameInput().touch(finger, way[i]) : gameInput().moveTouch(finger, way[i]);
        headless.run(0.1f);
    }
}

void GameByItself::lift() {
    // One frame with the finger still down lets its last place be seen before the release; the two
    // after it let the release be handled.
    headless.frames();
    gameInput().releaseTouch(finger);
    headless.frames(2);
}

// With something to look at, the cue goes back without a shot.
void GameByItself::pullSlider(float power, const std::function<void()>& look) {
    const DraggableShotSlider& slider = *RuzuDuzuPlayer::currentPlayer()->cueStickController->uiShotSlider();
    const Vec2 way{0, slider.fullPullInPixels()};
    // The pull begins half its length from the slider's middle, so that a full one ends equally
    // far on the other side. With a full pull of 200 pixels it starts at +100; power 1 ends at
    // -100 and power 0.25 at +50.
    const Vec2 grip = middleOf(slider) + way / 2;
    touch({grip, grip - way * power});
    if (look) {
        look();
        gameInput().moveTouch(finger, grip);
    }
    lift();
}

void GameByItself::waitUntil(const char* what, const std::function<bool()>& condition, float mostSeconds) {
    // Seconds become frames at 60 a second, so the usual 60 seconds are 3600 frames.
    if (!headless.runUntil(condition, static_cast<int>(mostSeconds * 60)))
        throw Exception(std::string("Waited in vain until ") + what);
}

// ---- pictures ----

void GameByItself::takePicture(const std::string& name) {
    // The name is noted only if there is a window; a name already noted ends the call here.
    if (!window || !taken.insert(name).second) return;
    gameFrame().skip(Phase::draw, false);
    for (const PictureSize& size : sizes) {
        window->setSize(size.width, size.height, false);
        // Frames in the new size, so that the picture shows the layout for it and not the one
        // before.
        headless.frames(2);
        write(options.pictureFolder + "/" + name + size.name + ".png");
    }
    // The game goes on in the first size, and later touches are computed from the screen as it is
    // then.
    window->setSize(sizes[0].width, sizes[0].height, false);
    gameFrame().skip(Phase::draw, true);
    headless.frames();
}

void GameByItself::write(const std::string& file) const {
    const std::vector<std::uint8_t> png = captureScreen()->encodePng();
    std::ofstream out(file, std::ios::binary);
    out.write(reinterpret_cast<const char*>(png.data()), static_cast<std::streamsize>(png.size()));
    // Catches a file that couldn't be opened as well, since the stream stays failed.
    if (!out) throw Exception(file + " can't be written");
}
