// A table on which two people play eight-ball, seen from above, with all that a hand can touch.
#pragma once
#include "engine/canvas/Canvas.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameLogic.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameManager.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameState.h"
#include "game/table/rules/eightball/AightRuzuDuzuPlayer.h"
#include "game/table/shot/InputOutput.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/ShotController.h"
#include "game/table/shot/ShotPreview.h"
#include "tests/game/table/physics/TableScene.h"
#include "tests/support/PoolSceneTest.h"

// The engine of a mode without its rules of setting up.
class BareEngine : public PoolEngineManager {
public:
    static void describe(TypeDescription<BareEngine>& type) { type.name("BareEngine").base<PoolEngineManager>(); }
    // Finishes at once without a manager; HandTest::start makes one and sets it on the engine
    // itself.
    Task<std::shared_ptr<RuzuDuzuGameManager>> setupGame(std::shared_ptr<const AdapterConfig>) override {
        co_return nullptr;
    }
};

// Stands in as the mode's driver and counts, so a test can tell that a shot was published exactly
// once.
class WatchingDriver : public GameModeBaseDriver, public ITavrixDriver {
public:
    int results = 0;  // of shots, as published
    void onShotSimResultsEvent(const std::shared_ptr<const ShotSimResults>&) override { ++results; }
};

class HandTest : public PoolSceneTest {
protected:
    // Hides the function of the base class, so it has to call that one itself before it adds its
    // own type.
    static void SetUpTestSuite() {
        PoolSceneTest::SetUpTestSuite();
        registerTypes<BareEngine>();
    }

    // Wires up the scene but lays no balls. The engine gets its resources and the table before the
    // hand is made, and then hand and engine are pointed at each other; a test goes on with start.
    HandTest() {
        driver = &createObject("Driver")->addComponent<WatchingDriver>();
        Object& root = find("/Engine");
        table = &find<PhysicsManager>("/Physics");
        table->init(8);
        engine = &root.addComponent<BareEngine>();
        engine->poolEngineResources = resources().load<PoolEngineData>("table/engine");
        engine->physicsManager = table;
        hand = instantiate(resources().load<Template>("table/Hand"), &root)->getComponent<ShotController>();
        hand->poolEngineManager = engine.get();
        engine->shotController = hand;
    }

    // Eight-ball with the cue ball first; player 0 has the turn and the cue ball lies.
    void start(const std::vector<Vec3>& places, PlayMode mode = PlayMode::HotSeat) {
        auto game = makeOwner<AightRuzuDuzuGameManager>();
        game->gameLogic = std::make_shared<AightRuzuDuzuGameLogic>();
        RuzuDuzuGameLogic::setPlayMode(mode);
        RuzuDuzuPlayer::players() = {std::make_shared<AightRuzuDuzuPlayer>(0),
                                     std::make_shared<AightRuzuDuzuPlayer>(1)};
        // Comes after the players are made and before anything that asks for the current one, as
        // cue() does.
        RuzuDuzuPlayer::SetTurn(0);
        engine->ruzuDuzuGameManager = game;
        layBalls(places);
        game->initialize(*table, nullptr, *engine);
        engine->equipPlayers();
        hand->setupGame(*table);
        PoolCameraManager::instance()->onLoadingGameMode(*engine);
        // With the ball lying, a finger aims. Tests that place the ball set this back to true
        // after start.
        state().cueBallInHand = false;
        // Both players get full values, so a test that lowers one has a known 100 to compare with.
        for (const auto& player : RuzuDuzuPlayer::players())
            player->cueStickController->applyCueStickParameters(100, 100, 100);
        hand->OnEnableControl(true);
        // Known direction for the tests: +x, with the cue visible and its animation over before
        // the first touch.
        cue().rotateCueStickTowards({1, 0, 0});
        EXPECT_TRUE(headless.runUntil(cue().hideCueStick(false, true)));
    }

    // Makes a new parent for the balls but removes nothing; a test that lays them a second time
    // calls clearBalls first.
    void layBalls(const std::vector<Vec3>& places) {
        Object& balls = *createObject("Balls");
        for (const Vec3 place : places) {
            // The number of balls laid so far picks the template, so the first place gets template
            // 0, the cue ball. More places than templates make at() throw.
            const auto& ball =
                engine->poolEngineResources->ballTemplates.at(static_cast<std::size_t>(balls.childCount()));
            instantiate(ball, &balls)->transform().setPosition(place);
        }
        engine->setupBalls(balls, false, false);
    }

    static AightRuzuDuzuGameState& state() { return *AightRuzuDuzuGameLogic::gameState(); }
    // Follows the turn: after SetTurn(1) it gives the other player's cue, so a reference kept from
    // before belongs to the player who has finished.
    static NewCueStickController& cue() { return *RuzuDuzuPlayer::currentPlayer()->cueStickController; }
    // Valid for the camera as it stands now; once the view changes, the pixel has to be reckoned
    // again.
    static Vec2 onScreen(Vec3 place) { return xy(InputOutput::WorldToScreenPoint(place)); }

    // One of the widgets beside the table, bound to the player's cue.
    template<class T>
    T& control(const std::string& name) {
        // Made with the first widget and shared by those that follow.
        if (!canvas) {
            canvas = createObject("Canvas");
            canvas->addComponent<RectTransform>();
            canvas->addComponent<Canvas>();
        }
        // Every call makes another widget, so a test should ask once per name and keep the
        // reference.
        T& widget = *instantiate(resources().load<Template>("table/controls/" + name), canvas.get())->getComponent<T>();
        // Lets the widget start and find its place before a test asks where it is on the screen.
        frames(2);
        return widget;
    }

    Ref<WatchingDriver> driver;
    Ref<Object> canvas;
    Ref<PhysicsManager> table;
    Ref<BareEngine> engine;
    Ref<ShotController> hand;
};
