// A match of two people at one device on the real table, whose shots the computer thinks out.
#pragma once
#include "engine/data/Duration.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"
#include "engine/types/Json.h"
#include "game/core/time/TimeUtil.h"
#include "game/table/ai/RuzuDuzuAIManager.h"
#include "game/table/modes/MessageInfo.h"
#include "game/table/modes/SyncH2HPoolEngineManagerAdapter.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/physics/ShotSimResults.h"
#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/online/SyncH2HGameManager.h"
#include "game/table/rules/online/SyncH2HPoolPlayer.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameLogic.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameState.h"
#include "game/table/shot/NewCueStickController.h"
#include "tests/support/PoolSceneTest.h"

// Links the running match to the tests. The game reports through the driver's callbacks, and the
// fixture reads the plain fields they leave behind. isResting turns true when onEndShot arrives,
// and TableMatch::play waits on it to know that a shot is over.
class HotSeatDriver : public GameModeBaseDriver, public ITavrixDriver {
public:
    int shots = 0;
    bool isResting = false, isOver = false;
    std::string message;
    // Where the match stands after the latest shot: by what happened on the table, and by the simulation's records.
    std::string judgedLive, judgedFromRecords;

    // Writes the state and then each player on a line of its own, so two verdicts match as strings
    // only when everything toJson writes agrees, the order of the players included.
    static std::string verdict(const GameState& state, const std::vector<Player>& players) {
        std::string text = toJson(state);
        for (const Player& player : players) text += '\n' + toJson(*player);
        return text;
    }

    void gameIsOver() override { isOver = true; }
    void onStartShot(const Player&) override { isResting = false; }
    // Keeps the live verdict as text, so that later changes to the state or the players can't
    // alter what this shot led to. A shot without a message empties the field, or the text of an
    // earlier shot would linger.
    void onEndShot(const Player&, const MessageInfo* info, const Timer&) override {
        ++shots;
        isResting = true;
        judgedLive = verdict(*RuzuDuzuGameManager::instance()->currentGameState(), RuzuDuzuPlayer::players());
        message = info ? info->message : "";
    }
    // The cast to a reference throws std::bad_cast when another kind of processor is at work. The
    // records are processed before the verdict is taken, and that verdict reads the shot's own
    // state and players instead of the live ones.
    void onShotSimResultsEvent(const std::shared_ptr<const ShotSimResults>& shot) override {
        const auto& judge = dynamic_cast<const SyncH2HRuzuDuzuGameLogicProcessor&>(
            *RuzuDuzuGameLogic::instance()->gameLogicProcessor());
        judge.processSimResults(*shot);
        judgedFromRecords = verdict(*shot->gameState, shot->players);
    }
};

class TableMatch : public PoolSceneTest {
protected:
    TableMatch() { driver = &createObject("Driver")->addComponent<HotSeatDriver>(); }

    // The match's id decides how the balls are racked.
    static std::shared_ptr<H2HAdapterConfig> makeConfig(const std::string& matchId) {
        const auto config = std::make_shared<H2HAdapterConfig>(scene());
        config->localPlayerInfo.userId = "1";
        config->otherPlayerInfo.userId = "2";
        config->matchId = matchId;
        config->gameLayout = resources().load<GameLayout>("table/rack-9-ball");
        return config;
    }
    // "table/Engine8Ball" or "table/Engine9Ball".
    Task<std::shared_ptr<RuzuDuzuGameManager>> setUpEngine(const std::string& engineTemplate,
                                                           const std::shared_ptr<H2HAdapterConfig>& config) {
        RuzuDuzuGameLogic::setPlayMode(PlayMode::HotSeat);
        engine =
            instantiate(resources().load<Template>(engineTemplate))->getComponent<SyncH2HPoolEngineManagerAdapter>();
        const auto ready = engine->setupGame(config);
        // Runs the game until the setup task ends. EXPECT is used because ASSERT needs a function
        // that returns void; setUp checks the task's status instead.
        EXPECT_TRUE(headless.runUntil(ready));
        return ready;
    }
    // User 1 begins. He sits at this machine, or at the other one.
    void setUp(const std::string& engineTemplate, const std::string& matchId, const Rules& rules = {},
               bool isOtherMachine = false) {
        const auto config = makeConfig(matchId);
        config->rules = rules;
        // After the swap user 1 is the other player, so initTurns below gets 1 instead of 0 and
        // user 1 still begins.
        if (isOtherMachine) std::swap(config->localPlayerInfo, config->otherPlayerInfo);
        ASSERT_EQ(setUpEngine(engineTemplate, config).status(), TaskStatus::finished);
        for (const auto& player : RuzuDuzuPlayer::players()) equip(*player);
        engine->startGame();
        engine->gameManager()->initTurns(isOtherMachine ? 1 : 0);
    }

    // Ends one match so that a test can set up another. The driver outlives the engine, hence its
    // count and its end flag are reset here. isResting may stay as it is, since play clears it
    // before each shot.
    void tearDown() {
        destroy(&engine->object());
        driver->shots = 0;
        driver->isOver = false;
        frames();
    }

    void startTurn() {
        engine->gameManager()->changeTurnsifRequired();
        const Instant now = TimeUtil::now();
        // The timer allows 3000 seconds, 50 minutes, for the shot.
        engine->gameManager()->playNextShot(std::make_shared<GameTimer>(now, now + Duration::fromSeconds(3000)));
        frames(2);
    }

    // Calls the pocket first if the shot names one and the rules ask for it, then turns the shot
    // into an impulse with the player's own cue and plays that.
    void play(const ShotInfo& shot) {
        auto& player = dynamic_cast<SyncH2HPoolPlayer&>(*shot.player);
        if (shot.pocket && player.shouldCallShot(engine->gameState()->rules, *engine->gameState()))
            engine->onCallingPocket(shot.player, shot.pocket->id);
        play(player.cueStickController->getImpulse(shot));
    }
    void play(const FImpulse& impulse) {
        // Cleared before the stroke: a true left from the previous shot would end the wait below
        // at once. A failed ASSERT leaves just this function, and the calling test goes on.
        driver->isResting = false;
        RuzuDuzuPlayer::currentPlayer()->cueStickController->playShot(impulse);
        ASSERT_TRUE(headless.runUntil([&] { return driver->isResting; }, 6000));
    }

    // Takes the default aim that the computer offers for the current player and replaces its
    // impulse with the given power.
    void playBreak(float power = 1) {
        const auto shot = engine->aiManager->getDefaultAimShot(RuzuDuzuPlayer::currentPlayer());
        shot->shotImpulse = power;
        play(*shot);
    }

    Ref<HotSeatDriver> driver;
    Ref<SyncH2HPoolEngineManagerAdapter> engine;
};
