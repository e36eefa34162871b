// A fast break on the real table, with a clock for each player, and the driver that a match has.
#pragma once
#include "engine/data/Duration.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"
#include "engine/types/Json.h"
#include "game/core/time/TimeUtil.h"
#include "game/table/ai/RuzuDuzuAIManager.h"
#include "game/table/driver/ITavrixAsyncH2HDriver.h"
#include "game/table/modes/SimultaneousH2HPoolEngineManagerAdapter.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/physics/ShotSimResults.h"
#include "game/table/rules/fastbreak/FastBreakShotInfo.h"
#include "game/table/rules/fastbreak/SimultaneousH2HGameLogic.h"
#include "game/table/rules/fastbreak/SimultaneousH2HGameManager.h"
#include "game/table/rules/fastbreak/SimultaneousH2HGameState.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/ShotController.h"
#include "tests/support/PoolSceneTest.h"

// Sets up a match between Ann and Bob and notes what it reports. A test calls setUp, then play,
// which begins a turn, strikes and runs frames until the driver has counted the end of the shot.
// By then the driver holds two verdicts as text, one taken from the live player and one from the
// player judged by the simulation's records, and waitForShot compares them. The driver is made
// once for each test, while setUp and tearDown make and destroy the engine, so setUp must come
// before anything that uses the match.
class FastBreakDriver : public GameModeBaseDriver, public ITavrixAsyncH2HDriver {
public:
    bool isOver = false, isInTieBreak = false;
    int penaltiesTold = 0, newBalls = 0, ties = 0;
    // The index is the playerId, 0 for Ann and 1 for Bob.
    std::array<int, 2> shots{}, timeouts{};
    // What each player's latest shot was worth, and where he stands: on the table, and by the simulation's records.
    std::array<std::string, 2> judgedLive, judgedFromRecords;

    // Everything goes into one text, so a single comparison covers it and a failure shows what
    // differs. The player must have a shot result already, since it is dereferenced.
    static std::string verdict(const SimultaneousH2HPoolPlayer& player) {
        SimultaneousH2HShotProgress shot = *player.lastShotResult();
        shot.timeTakenToPlayShot = 0;
        for (auto& penalty : shot.penalties) penalty.position.reset();  // the playback is up to a frame off
        std::string text = toJson(shot) + toJson(player.isFinished) + toJson(player.gameRules) + toJson(player.traps);
        // A ball in a pocket is told by the pocket's number alone. Its position counts only while
        // it is on the table.
        for (const BallMechanicalData& ball : player.allBallsMechanicalData)
            text += "\n" + std::to_string(ball.id) + " " + std::to_string(ball.pocketId) +
                    (ball.isInPocket() ? "" : toJson(ball.position.to<Vec3>()));
        return text + toJson(player.tieBreakShotResult);
    }

    void gameIsOver() override { isOver = true; }
    // The verdict is taken as the shot ends, before a later turn can change the player. It is
    // stored in the same call as the count, so whoever waits for the count finds it ready.
    void onEndShot(const Player& player, const MessageInfo*, const Timer&) override {
        ++shots[player->playerId];
        judgedLive[player->playerId] = verdict(dynamic_cast<SimultaneousH2HPoolPlayer&>(*player));
    }
    void onShotSimResultsEvent(const std::shared_ptr<const ShotSimResults>& shot) override {
        const auto& judge = dynamic_cast<const SimultaneousH2HGameLogicProcessor&>(
            *RuzuDuzuGameLogic::instance()->gameLogicProcessor());
        // The returned result isn't needed: the judge writes into the shot's own player, whose
        // verdict is read next.
        judge.processSimResults(*shot);
        judgedFromRecords[shot->shotPlayer->playerId] =
            verdict(dynamic_cast<SimultaneousH2HPoolPlayer&>(*shot->shotPlayer));
    }
    void onEndTime(const std::shared_ptr<GameTimer>& timer) override {
        ++timeouts[dynamic_cast<H2HTimer&>(*timer).player->playerId];
    }
    void onAddingPenalty(const SimultaneousH2HPenalty&, const SimultaneousH2HShotProgress&) override {
        ++penaltiesTold;
    }
    void onAddingNewTargetBall(const Player&, PoolBall&) override { ++newBalls; }
    void onEnteringTieBreakState() override {
        isInTieBreak = true;
        ++ties;
    }

    // The remaining overrides only satisfy the interfaces: there is no user interface to hand out,
    // and cue movements go nowhere.
    void onUpdatingTieBreakState(SimultaneousH2HPoolPlayer&) override {}
    void displayOpponentsView() override {}
    bool isHostPlayer(const RuzuDuzuPlayer& player) override { return player.isLocalPlayer(); }
    PlayerHudElementController* getPlayerUI() override { return nullptr; }
    PlayerHudElementController* getOpponentUI() override { return nullptr; }
    CommonPoolGameUIController* gameUIController() override { return nullptr; }
    void sendCueControlInfo(Quat, Vec3, float, float) override {}
    void forceSendCueControlInfo(Quat, Vec3, float, float) override {}
    int getTableBonusProgressionItemFrequency(TableBonusType, int) override { return 1; }
};

class FastBreakTable : public PoolSceneTest {
protected:
    using FastBreakPlayer = std::shared_ptr<SimultaneousH2HPoolPlayer>;
    using BallType = ChallengeBall::BallType;

    FastBreakTable() { driver = &createObject("Driver")->addComponent<FastBreakDriver>(); }

    // Without a role the ball gets no challenge configuration, which is how setUp makes the cue
    // ball.
    static GameLayout::MPoolBall ball(int id, float x, float z, std::optional<BallType> role = BallType::TargetBall) {
        GameLayout::MPoolBall ball;
        ball.id = id;
        ball.position = {x, 0.035f, z};
        if (role) ball.challengeBallConfig = {*role, 0};
        return ball;
    }

    // The layout isn't varied, so that tests can aim.
    void setUp(GameLayout layout, int maxShots = 10) {
        // The cue ball goes in front, as id 0. The layout is a copy, so a test can pass the same
        // one again without gathering a second cue ball.
        layout.mPoolBalls.insert(layout.mPoolBalls.begin(), ball(0, -0.5f, 0, std::nullopt));
        const auto config = std::make_shared<H2HAdapterConfig>(scene());
        config->localPlayerInfo.userId = "ann";
        config->otherPlayerInfo.userId = "bob";
        config->matchId = "match-1";
        config->isFTUEMatch = true;
        config->gameLayout = std::make_shared<GameLayout>(std::move(layout));
        engine = instantiate(resources().load<Template>("table/EngineFastBreak"))
                     ->getComponent<SimultaneousH2HPoolEngineManagerAdapter>();
        const auto ready = engine->setupGame(config);
        ASSERT_TRUE(headless.runUntil(ready));
        // The wait only shows that the task came to an end. The status shows that it didn't fail.
        ASSERT_EQ(ready.status(), TaskStatus::finished);
        for (const auto& player : RuzuDuzuPlayer::players()) {
            equip(*player);
            // The players exist only once the setup is done, and the limit must be in place before
            // the game starts.
            dynamic_cast<SimultaneousH2HPoolPlayer&>(*player).maxShotsAllowed = maxShots;
        }
        engine->startGame();
    }

    // Looks the player up on each call, so after another setUp it gives the player of the new
    // match, while a pointer kept from before still holds the old one.
    static FastBreakPlayer ann() { return SimultaneousH2HPoolPlayer::mainPlayer(); }
    static FastBreakPlayer bob() { return SimultaneousH2HPoolPlayer::otherPlayer(); }
    SimultaneousH2HGameManager& match() const {
        return dynamic_cast<SimultaneousH2HGameManager&>(*engine->ruzuDuzuGameManager);
    }

    // Shoots from where the cue ball lies now towards a point on the table. The turn must have
    // begun already, because this doesn't start one.
    void strike(const FastBreakPlayer& player, Vec3 towards, float power) {
        ShotInfo shot(player, player->cueball()->position(), towards, ShotType::Straight);
        shot.setShotImpulse(power, true);
        strike(player, shot);
    }
    void strike(const FastBreakPlayer& player, const ShotInfo& shot) {
        player->cueStickController->playShot(player->cueStickController->getImpulse(shot));
    }
    void waitForShot(const FastBreakPlayer& player) {
        // Counts from here, so call this right after the strike. A shot that has already ended
        // would not be noticed, and the wait would run to its limit.
        const int before = driver->shots[player->playerId];
        ASSERT_TRUE(headless.runUntil([&] { return driver->shots[player->playerId] > before; }, 6000));
        EXPECT_EQ(driver->judgedLive[player->playerId], driver->judgedFromRecords[player->playerId]);
    }
    void play(const FastBreakPlayer& player, Vec3 towards, float power) {
        match().playNextShot(player);
        // Gives the new turn two frames to take effect before the strike.
        frames(2);
        strike(player, towards, power);
        waitForShot(player);
    }
    // GoogleTest calls TearDown with a capital T, not this one, so tests call it themselves
    // between matches. The driver isn't part of the engine's object and stays.
    void tearDown() {
        destroy(&engine->object());
        frames();
    }

    Ref<FastBreakDriver> driver;
    Ref<SimultaneousH2HPoolEngineManagerAdapter> engine;
};
