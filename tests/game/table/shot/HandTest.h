// A table on which two people play eight-ball, seen from above, with all that a hand can touch.
#pragma once
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "engine/scene/Scenes.h"
#include "game/app/GameTypes.h"
#include "game/app/TableServices.h"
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
#include "tests/support/HeadlessTest.h"

// The engine of a mode without its rules of setting up.
class BareEngine : public PoolEngineManager {
public:
    static void describe(TypeDescription<BareEngine>& type) { type.name("BareEngine").base<PoolEngineManager>(); }
    Task<std::shared_ptr<RuzuDuzuGameManager>> setupGame(std::shared_ptr<const AdapterConfig>) override {
        co_return nullptr;
    }
};

class HandTest : public HeadlessTest {
protected:
    static void SetUpTestSuite() {
        registerGameTypes();
        registerTypes<BareEngine>();
    }

    HandTest() {
        createTableServices();
        EXPECT_TRUE(headless.runUntil(scenes().load("PoolEngineScene")));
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
        Object& balls = *createObject("Balls");
        for (const Vec3 place : places) {
            const auto& ball = engine->poolEngineResources->ballTemplates.at(static_cast<std::size_t>(balls.childCount()));
            instantiate(ball, &balls)->transform().setPosition(place);
        }
        auto game = makeOwner<AightRuzuDuzuGameManager>();
        game->gameLogic = std::make_shared<AightRuzuDuzuGameLogic>();
        RuzuDuzuGameLogic::setPlayMode(mode);
        RuzuDuzuPlayer::players() = {std::make_shared<AightRuzuDuzuPlayer>(0), std::make_shared<AightRuzuDuzuPlayer>(1)};
        RuzuDuzuPlayer::SetTurn(0);
        engine->ruzuDuzuGameManager = game;
        engine->setupBalls(balls, false, false);
        game->initialize(*table, nullptr, *engine);
        engine->equipPlayers();
        hand->setupGame(*table);
        PoolCameraManager::instance()->onLoadingGameMode(*engine);
        state().cueBallInHand = false;
        for (const auto& player : RuzuDuzuPlayer::players()) player->cueStickController->applyCueStickParameters(100, 100, 100);
        hand->OnEnableControl(true);
        cue().hideCueStick(false, true).forget();
        frames(60);
    }

    static AightRuzuDuzuGameState& state() { return *AightRuzuDuzuGameLogic::gameState(); }
    static NewCueStickController& cue() { return *RuzuDuzuPlayer::currentPlayer()->cueStickController; }
    static Vec2 onScreen(Vec3 place) { return xy(InputOutput::WorldToScreenPoint(place)); }

    Ref<PhysicsManager> table;
    Ref<BareEngine> engine;
    Ref<ShotController> hand;
};
