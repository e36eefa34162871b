// A match of one player on the real table. Its shots are thought out by the computer, or told as short texts; each is
// judged live and from its records.
#pragma once
#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"
#include "engine/types/Json.h"
#include "game/table/ai/RuzuDuzuAIManager.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/modes/MessageInfo.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/physics/ShotSimResults.h"
#include "game/table/rules/GameState.h"
#include "game/table/rules/RuzuDuzuGameManager.h"
#include "game/table/shot/NewCueStickController.h"
#include "tests/game/table/rules/ToldShot.h"
#include "tests/support/PoolSceneTest.h"

// Plays one-player modes on a real table in a headless scene and collects what the game reports. A
// shot comes from the computer's choice or from a short text, and it can be judged live, through
// the events of the physics, or from records built beside it. The driver component receives the
// callbacks of the game. Its isResting flag joins the two sides: it is cleared before a shot, and
// onEndShot sets it, which is what the tests wait for. setUpEngine has to run first, because the
// other helpers of the match reach the table through engine.
template<class Interface>
class SoloDriver : public GameModeBaseDriver, public Interface {
public:
    using Player = ITavrixDriver::Player;
    using Timer = ITavrixDriver::Timer;

    // Counts only shots whose end was reported, so a shot that is broken off leaves it unchanged.
    int shots = 0;
    bool isResting = false, isOver = false;
    std::string message;
    // Both hooks start as functions that do nothing, because calling an empty std::function would
    // throw.
    std::function<void(const ShotSimResults&)> onRecords = [](const ShotSimResults&) {};
    std::function<void()> onRest = [] {};

    void gameIsOver() override { isOver = true; }
    void onStartShot(const Player&) override { isResting = false; }
    void onEndShot(const Player&, const MessageInfo* info, const Timer&) override {
        ++shots;
        isResting = true;
        // The info may be null, and then the text of an earlier shot must not linger.
        message = info ? info->message : "";
        // Called last, so the hook already sees the new count, flag and message.
        onRest();
    }
    void onShotSimResultsEvent(const std::shared_ptr<const ShotSimResults>& shot) override { onRecords(*shot); }
};

template<class Driver>
class SoloMatch : public PoolSceneTest {
protected:
    SoloMatch() { driver = &createObject("Driver")->addComponent<Driver>(); }

    // A failed ASSERT leaves only this function, and the test that called it runs on.
    void setUpEngine(const std::string& engineTemplate, const std::shared_ptr<const AdapterConfig>& config) {
        engine = instantiate(resources().load<Template>(engineTemplate))->template getComponent<PoolEngineManager>();
        const auto ready = engine->setupGame(config);
        ASSERT_TRUE(headless.runUntil(ready));
        ASSERT_EQ(ready.status(), TaskStatus::finished);
        equip(*player());
        engine->startGame();
    }
    static std::shared_ptr<RuzuDuzuPlayer> player() { return RuzuDuzuPlayer::mainPlayer(); }
    template<class Manager>
    Manager& manager() const {
        // The cast to a reference throws if the engine template brought the manager of another
        // mode, so a wrong set-up shows here at once.
        return dynamic_cast<Manager&>(*engine->ruzuDuzuGameManager);
    }

    // The computer's best shot.
    void playBestShot() {
        const auto thought = engine->aiManager->easiestPot(player());
        ASSERT_TRUE(headless.runUntil(thought));
        ASSERT_EQ(thought.status(), TaskStatus::finished);
        // The flag may still be set from the shot before, and then the wait below would end before
        // this shot had begun.
        driver->isResting = false;
        NewCueStickController& cue = *player()->cueStickController;
        cue.playShot(cue.getImpulse(*thought.toPromise().value()));
        ASSERT_TRUE(headless.runUntil([&] { return driver->isResting; }, 6000));
    }

    // The records that a simulation of this shot would give, with copies of state and player.
    ShotSimResults recordsOf(const std::string& shot) const {
        // Call this before playTold: the clones and the ball states must show the table as it was
        // before the shot.
        const RuzuDuzuGameManager& match = *engine->ruzuDuzuGameManager;
        ShotSimResults results;
        results.gameState = match.getClonedCurrentGameState();
        results.players = match.getAllClonedPlayers();
        // The shooter has to be one of the clones, so that judging the records does not change the
        // live player.
        results.shotPlayer = results.players.front();
        results.ballsStateAfterShot = engine->physicsManager->getCurrentMechanicalStateOfBalls();
        // The records refer to bodies, not to balls. Each body asked for is made from the live
        // one, and the map leads from its address back to the listener of the ball.
        results.shotResults = ::recordsOf(shot, [&](int id) {
            const Ref<BallListener> ball = engine->getBallById(id)->listener;
            bodies.push_back(std::make_shared<PoolBallPhysicsBody>(ball->body()));
            results.bodyToListener[bodies.back().get()] = ball;
            return bodies.back();
        });
        // Only pots are carried over into the states after the shot: "1>0" gives ball 1 the
        // pocketId 0. Positions stay as they were, since a told shot moves nothing.
        for (const ToldEvent& event : tell(shot))
            for (BallMechanicalData& ball : results.ballsStateAfterShot)
                if (event.kind == '>' && ball.id == event.ball) ball.pocketId = event.other;
        return results;
    }
    // As the physics tells it while a shot is played back.
    void playTold(const std::string& shot) {
        PhysicsManager& physics = *engine->physicsManager;
        physics.OnStartShot.raise(player());
        // The sign decides what the second number means: a ball in "0-1", a rail after '|', a
        // pocket in "1>0". A jump with '^' has no use for it.
        for (const ToldEvent& event : tell(shot)) {
            BallListener& ball = *engine->getBallById(event.ball)->listener;
            if (event.kind == '-') physics.OnBallHitBall.raise(ball, *engine->getBallById(event.other)->listener, {});
            if (event.kind == '|') physics.OnBallHitRail.raise(ball, event.other);
            if (event.kind == '^') physics.onBallJumpOutOfTable.raise(ball);
            if (event.kind != '>') continue;
            // The ball is marked first, so that listeners to the pocket event already find it in
            // the pocket.
            ball.setInPocketState(true, event.other);
            physics.OnBallHitPocket.raise(ball, *physics.pocketListeners[event.other]);
        }
        // The end is raised at once, but the game may still have points to show. Callers wait for
        // isResting before they read the result.
        physics.OnEndShot.raise(player());
    }

    Ref<Driver> driver;
    Ref<PoolEngineManager> engine;

private:
    // Mutable because recordsOf is const. Nothing is removed during a test, so records of earlier
    // shots keep valid addresses.
    mutable std::vector<std::shared_ptr<PoolBallPhysicsBody>> bodies;  // the records know them by address
};

// A ball of a layout.
inline GameLayout::MPoolBall ballAt(int id, float x, float z,
                                    std::optional<ChallengeBall::SerializableData> role = {}) {
    GameLayout::MPoolBall ball;
    ball.id = id;
    ball.position = {x, 0.035f, z};
    ball.challengeBallConfig = role;
    return ball;
}
