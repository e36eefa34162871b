// Draws what the cameras of a match show, each view at rest and some blends on their way, as PNGs in a folder.
#include <cstdio>
#include <filesystem>
#include <fstream>

#include "engine/app/Headless.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Passes.h"
#include "engine/graphics/Window.h"
#include "engine/math/Numbers.h"
#include "engine/rig/CameraRig.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/app/GameTypes.h"
#include "game/app/TableServices.h"
#include "game/table/cameras/CueBallCameraSequence.h"
#include "game/table/cameras/FlybyCameraSequence.h"
#include "game/table/cameras/FlybyCoordinator.h"
#include "game/table/cameras/New3dWatchCameraSequence.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/cameras/SpecialEffectCameraSequence.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/render/TableModel.h"
#include "game/table/render/cue/Cue3DController.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameLogic.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameManager.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameState.h"
#include "game/table/rules/eightball/AightRuzuDuzuPlayer.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/ShotController.h"
#include "tools/Help.h"

namespace {

// An engine whose match is staged by hand.
class StagedEngine : public PoolEngineManager {
public:
    static void describe(TypeDescription<StagedEngine>& type) { type.name("StagedEngine").base<PoolEngineManager>(); }
    // Stage::start makes the game manager itself and sets it on the engine, so there is nothing to
    // set up here and the task ends at once with null.
    Task<std::shared_ptr<RuzuDuzuGameManager>> setupGame(std::shared_ptr<const AdapterConfig>) override {
        co_return nullptr;
    }
};

// Adds no behaviour to its bases. Stage puts it on the engine's object before the StagedEngine.
class StagedDriver : public GameModeBaseDriver, public ITavrixDriver {
public:
    static void describe(TypeDescription<StagedDriver>& type) { type.name("StagedDriver").base<GameModeBaseDriver>(); }
};

// Entry i is the place of ballTemplates[i], its second number being z on the table: template 9
// lies at x -0.02, z 0.16. A further entry needs a template with the same index.
constexpr Vec2 spread[] = {{-0.56f, 0.07f},  {0.62f, 0.4f},   {-0.85f, -0.3f}, {0.3f, -0.36f},
                           {0.9f, -0.1f},    {-0.1f, 0.42f},  {0.72f, 0.05f},  {0.05f, -0.12f},
                           {0.48f, 0.14f},   {-0.02f, 0.16f}, {0.2f, 0.3f},    {0.98f, 0.33f},
                           {-0.35f, -0.42f}, {0.56f, -0.22f}, {-0.98f, 0.2f},  {0.38f, -0.06f}};

// Holds one match that is driven by hand. The constructor loads the scene and joins engine, table
// and hand, and start lays the balls and equips the players. After that a caller alternates aim,
// shoot and run with draw. Since time passes only in run and in the methods that call it, a
// picture shows the moment the caller has run to.
class Stage {
public:
    Stage(Headless& headless, std::string folder) : headless(headless), folder(std::move(folder)) {
        createTableServices();
        headless.runUntil(scenes().load("PoolEngineScene"));
        // The end of the wait doesn't tell whether the load worked, so the scene is looked up by
        // name before anything in it is used.
        if (!scenes().find("PoolEngineScene")) throw Exception("the scene of a match can't be loaded");
        buildTable(8);
        buildRoom();
        Object& root = *findObject("/Engine");
        table = findObject("/Physics")->getComponent<PhysicsManager>();
        table->init(8);
        root.addComponent<StagedDriver>();
        engine = &root.addComponent<StagedEngine>();
        engine->poolEngineResources = resources().load<PoolEngineData>("table/engine");
        engine->physicsManager = table;
        hand = instantiate(resources().load<Template>("table/Hand"), &root)->getComponent<ShotController>();
        // Engine and hand refer to each other, so both links are set here, before any match
        // starts.
        hand->poolEngineManager = engine;
        engine->shotController = hand;
        // The handler reaches the engine through this stage, so the stage has to live as long as
        // shots can start.
        table->OnStartShot.add(*engine, [this](const auto& player) { engine->onStartShot(player); });
    }

    // Players and turn come first because cue() goes through the current player. The balls must be
    // set up before aimFor can ask the engine for them, and the players are equipped before their
    // cue sticks are adjusted below.
    void start(Object& balls, bool isBreak) {
        const auto game = makeOwner<AightRuzuDuzuGameManager>();
        game->gameLogic = std::make_shared<AightRuzuDuzuGameLogic>();
        RuzuDuzuGameLogic::setPlayMode(PlayMode::HotSeat);
        RuzuDuzuPlayer::players() = {std::make_shared<AightRuzuDuzuPlayer>(0),
                                     std::make_shared<AightRuzuDuzuPlayer>(1)};
        RuzuDuzuPlayer::SetTurn(0);
        engine->ruzuDuzuGameManager = game;
        engine->setupBalls(balls, false, false);
        game->initialize(*table, nullptr, *engine);
        engine->equipPlayers();
        hand->setupGame(*table);
        cameras().onLoadingGameMode(*engine);
        // With no ball in hand, the cue ball is played from where the caller laid it.
        AightRuzuDuzuGameLogic::gameState()->cueBallInHand = false;
        AightRuzuDuzuGameLogic::gameState()->setInBreak(isBreak);
        // Both players get the same cue and values, so the pictures don't depend on whose turn it
        // is.
        for (const auto& player : RuzuDuzuPlayer::players()) {
            player->cueStickController->applyCueStickParameters(100, 100, 100);
            player->cueStickController->cue3DController->setUserCue("cue_1");
            player->cueStickController->cue3DController->setCueActive(true);
        }
        hand->OnEnableControl(true);
        // The task isn't awaited. The half second that follows gives it time to go on before a
        // caller draws.
        cue().hideCueStick(false, true).forget();
        run(0.5f);
    }

    void run(float seconds) { headless.run(seconds); }

    // Runs no time itself. The folder must exist already, as a stream doesn't create one; main
    // sees to that. Binary mode keeps the bytes of the PNG from being changed as line ends on
    // Windows.
    void draw(const std::string& name) {
        drawCameras();
        const std::vector<std::uint8_t> png = captureScreen()->encodePng();
        std::ofstream(folder + "/" + name + ".png", std::ios::binary)
            .write(reinterpret_cast<const char*>(png.data()), static_cast<std::streamsize>(png.size()));
    }

    // The second after the call lets the unawaited aiming go on, so that callers can draw or shoot
    // next.
    void aim(Vec3 direction) {
        cue().aimTowardsDir(direction).forget();
        run(1);
    }

    // The impulse is built from the cue's present direction and shot point, so aim and angle must
    // be set before. This only starts the shot; the balls move while the caller runs time.
    void shoot(float force) {
        FImpulse impulse = cue().getPlayerImpulse(cue().cueSlider->forward(), cue().cueStickShotPoint(), force);
        cue().playShot(impulse);
    }

    static PoolCameraManager& cameras() { return *PoolCameraManager::instance(); }
    // Looked up at each call, so it follows the turn. It needs the players that start puts in
    // place.
    static NewCueStickController& cue() { return *RuzuDuzuPlayer::currentPlayer()->cueStickController; }

    Headless& headless;
    std::string folder;
    // These three are set in the constructor's body and not owned: they point to components of
    // objects in the scene.
    PhysicsManager* table;
    StagedEngine* engine;
    ShotController* hand;
};

// Lays a ball for each entry of spread under one new parent, which start hands to the engine. The
// height of 0.035 is half the distance of 0.07 between touching balls that aimFor reckons with.
Object& spreadBalls() {
    Object& balls = *createObject("Balls");
    const auto data = resources().load<PoolEngineData>("table/engine");
    for (std::size_t i = 0; i < std::size(spread); ++i)
        instantiate(data->ballTemplates[i], &balls)->transform().setPosition({spread[i].x, 0.035f, spread[i].y});
    return balls;
}

// From the cue ball so that a ball goes towards a pocket.
Vec3 aimFor(const Stage& stage, int ball, Vec3 pocket) {
    // The cue ball has to touch the target on the side away from the pocket, so the aim is at a
    // point 0.07 behind the target's centre. With the target at x -0.02, z 0.16, the pocket at
    // 1.14, 0.58 and the cue ball at -0.56, 0.07, that point is about -0.086, 0.136 and the
    // direction about 0.99, 0.14.
    const Vec3 target = stage.engine->getBallById(ball)->position(), from = stage.engine->cueBall()->position();
    // Callers give the pocket at height 0. Raising it to the ball's height keeps the offset level.
    pocket.y = target.y;
    return normalize(target - normalize(pocket - target) * 0.07f - from);
}

void views(Stage& stage) {
    stage.start(spreadBalls(), false);
    PoolCameraManager& cameras = Stage::cameras();
    stage.run(0.7f);
    stage.draw("top");
    stage.aim(aimFor(stage, 9, {1.14f, 0, 0.58f}));
    stage.draw("top-aim");
    cameras.setCamMode(CamMode::ThreeD);
    // Four pictures 0.12 s apart catch the camera on its way from the top view to the cue. The
    // half second after them lets it come to rest.
    for (const char* const name : {"to-cue-1", "to-cue-2", "to-cue-3", "to-cue-4"}) {
        stage.run(0.12f);
        stage.draw(name);
    }
    stage.run(0.5f);
    stage.draw("cue");
    stage.cue().setCueAngle(45, true);
    stage.run(1);
    stage.draw("cue-raised");
    stage.cue().setCueAngle(0, true);
    stage.run(1);
    // The zoom picture is made only if the view could be switched. The second call switches back,
    // so that the shot starts from the cue view again.
    if (cameras.toggleAimView(Pivot::TargetBall)) {
        stage.run(1);
        stage.draw("zoom");
        cameras.toggleAimView(Pivot::TargetBall);
        stage.run(1);
    }
    stage.shoot(0.7f);
    // Eight steps of 0.4 s follow the shot for 3.2 s.
    for (int i = 0; i < 8; ++i) {
        stage.run(0.4f);
        stage.draw("shot-" + std::to_string(i));
    }
}

void breakShot(Stage& stage) {
    stage.start(*instantiate(resources().load<Template>("table/Rack8Ball")), true);
    auto* const flight = findObject("/Flyby")->getComponent<FlybyCoordinator>();
    // The flight isn't awaited, as that would leave no chance to draw it. The runs below carry it
    // on, with pictures after 0.7, 1.4, 2.1 and 2.8 s.
    Stage::cameras().playFlyBy(flight).done();
    for (int i = 0; i < 4; ++i) {
        stage.run(0.7f);
        stage.draw("flyby-" + std::to_string(i));
    }
    stage.run(0.5f);
    Stage::cameras().setCamMode(CamMode::ThreeD);
    stage.aim({1, 0, 0});
    stage.draw("break-aim");
    stage.shoot(1);
    for (int i = 0; i < 4; ++i) {
        stage.run(0.4f);
        stage.draw("break-" + std::to_string(i));
    }
}

// Prints what was logged above the info level. The log belongs to headless, so this must be called
// while that still lives.
void complain(const Headless& headless) {
    for (const Headless::Line& line : headless.log())
        if (line.level != LogLevel::info) std::fprintf(stderr, "%s\n", line.text.c_str());
}

void jumpShot(Stage& stage) {
    stage.start(spreadBalls(), false);
    Stage::cameras().setCamMode(CamMode::ThreeD);
    stage.aim(aimFor(stage, 9, {1.14f, 0, 0.58f}));
    Stage::cue().setCueAngle(55, false);
    stage.shoot(0.8f);
    // The steps are shorter than in views, 0.25 s instead of 0.4 s, for a closer look at the jump;
    // together they cover 2 s.
    for (int i = 0; i < 8; ++i) {
        stage.run(0.25f);
        stage.draw("jump-" + std::to_string(i));
    }
}

// Lays only templates 0 and 8, so the match stands at its last ball, and plays ball 8 towards a
// corner with a much weaker shot than the other stages.
void lastBall(Stage& stage) {
    Object& balls = *createObject("Balls");
    const auto data = resources().load<PoolEngineData>("table/engine");
    instantiate(data->ballTemplates[0], &balls)->transform().setPosition({-0.5f, 0.035f, -0.2f});
    instantiate(data->ballTemplates[8], &balls)->transform().setPosition({0.1f, 0.035f, 0.1f});
    stage.start(balls, false);
    Stage::cameras().setCamMode(CamMode::ThreeD);
    stage.aim(aimFor(stage, 8, {1.14f, 0, 0.58f}));
    stage.shoot(0.32f);
    for (int i = 0; i < 8; ++i) {
        stage.run(0.3f);
        stage.draw("last-ball-" + std::to_string(i));
    }
}

}  // namespace

int main(int argc, char** argv) {
    offerHelp(argc, argv, "views FOLDER [WIDTHxHEIGHT]", 1);
    try {
        int width = 540, height = 960;
        // A size that can't be read keeps the defaults, and a half-readable one changes just its
        // first part: "800" gives 800 by 960.
        if (argc > 2) std::sscanf(argv[2], "%dx%d", &width, &height);
        std::filesystem::create_directories(argv[1]);
        // Each stage gets its own Headless and window, so it starts from a freshly loaded scene.
        // The staged types must be registered before Stage adds them as components.
        for (void (*const stageIt)(Stage&) : {views, breakShot, jumpShot, lastBall}) {
            Headless headless;
            registerGameTypes();
            registerTypes<StagedEngine, StagedDriver>();
            Window window({.title = "Views", .width = width, .height = height, .visible = false});
            window.update();
            try {
                Stage stage(headless, argv[1]);
                stageIt(stage);
            } catch (...) {
                complain(headless);
                throw;
            }
            complain(headless);
        }
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "views: %s\n", failure.what());
        return 1;
    }
    return 0;
}
