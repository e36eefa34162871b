// Whole turns of the computer at the table, and what ends them.
#include "engine/base/Random.h"
#include "engine/scene/Transform.h"
#include "game/app/Duel.h"
#include "game/app/GameTypes.h"
#include "game/app/OfflineTable.h"
#include "game/core/time/TimeUtil.h"
#include "game/online/models/BotLadder.h"
#include "game/table/ai/players/H2HAIManager.h"
#include "game/table/modes/SyncH2HPoolEngineManagerAdapter.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/online/SyncH2HGameManager.h"
#include "game/table/rules/online/SyncH2HPoolPlayer.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameState.h"
#include "game/table/shot/NewCueStickController.h"
#include "tests/support/HeadlessTest.h"

namespace {

// The person has let his time pass, and the rack counts as broken: the computer is about to have ball in hand.
class ComputersTurn : public HeadlessTest {
protected:
    // Runs once for the whole suite, before the first fixture opens a table.
    static void SetUpTestSuite() { registerGameTypes(); }

    ComputersTurn() : HeadlessTest({.workers = WorkerMode::immediate}) {
        // A fixed seed makes the computer's choices repeat from run to run, which the time limits
        // in the tests depend on.
        sharedRandom().seed(3);
        config.matchId = "test-0";
        config.playFlyBy = false;
        // Opening takes a while, so the frames have to run until the promise is kept; only then is
        // there a match to ask for.
        const Promise<TestPoolGameModeController*> opening = openOfflineTable(config);
        EXPECT_TRUE(headless.runUntil(opening));
        match = opening.value();
        headless.run(2.5f);
        table().gameState()->setInBreak(false);
        table().gameManager()->callOnEndTimer(true);
        // Added after the setup, so shots counts only what is struck once the computer has the
        // turn. It belongs to this match and doesn't carry over to a table opened later.
        table().physicsManager->OnStartShot.add(*match, [this](const auto&) { ++shots; });
    }

    SyncH2HPoolEngineManagerAdapter& table() const { return *match->poolEngineManager(); }
    // Casting a reference throws if another kind of manager sits at the table, so a wrong setup
    // fails at once.
    H2HAIManager& brain() const { return dynamic_cast<H2HAIManager&>(*table().aiManager); }
    // Asks anew each time instead of keeping a pointer, since the players change when another
    // table is opened.
    static SyncH2HPoolPlayer& computer() { return *SyncH2HPoolPlayer::otherPlayer(); }
    // Turns seconds into frames at 60 a second, so 4 seconds allow at most 240 steps.
    bool within(float seconds, const std::function<bool()>& condition) {
        return headless.runUntil(condition, static_cast<int>(seconds * 60));
    }
    // Waits first, for up to 3 seconds, until the computer has the turn, and only then up to 40
    // seconds until the person has it. If the first wait fails, the second doesn't start.
    bool personGetsTheTable() {
        return within(3, [] { return computer().myTurn; }) && within(40, RuzuDuzuPlayer::isLocalPlayersTurn);
    }

    TestModeConfig config =
        casualGame(TourType::eightball, std::make_shared<MatchBotConfig>(BotLadder::load().botConfig(6)));
    TestPoolGameModeController* match;
    int shots = 0;
};

}  // namespace

TEST(Duel, TwoComputersPlayRacksToTheirEnd) {
    registerGameTypes();
    for (const bool isNineBall : {false, true}) {
        Duel duel({.strengths = {5, 6}, .isNineBall = isNineBall, .rules = {.callAllShots = true}});
        for (int rack = 0; rack < 2; ++rack) duel.playRack();
        const auto& [first, second] = duel.records();
        // Each rack must have exactly one winner, so two racks give two wins between the players.
        EXPECT_EQ(first.racksWon + second.racksWon, 2);
        // More than half of the shots must pot something: 30 shots need at least 16 pots.
        EXPECT_GT(2 * (first.pots + second.pots), first.shots + second.shots);
    }
}

TEST_F(ComputersTurn, CarriesTheBallAimsAndDrawsBackBeforeItStrikes) {
    ASSERT_TRUE(within(4, [] { return computer().suggestedShot != nullptr; }));
    // A copy, because the player may replace or drop its suggestion while the test goes on.
    const ShotInfo shot = *computer().suggestedShot;
    const NewCueStickController& cue = *computer().cueStickController;
    // The shot is already chosen but the ball isn't there yet, which shows that it is carried over
    // during the turn and not just set down.
    EXPECT_FALSE(equal(table().cueBall()->position(), shot.cueBallPosition));
    ASSERT_TRUE(within(30, [&] { return cue.inShot(); }));
    EXPECT_TRUE(equal(table().cueBall()->position(), shot.cueBallPosition));
    EXPECT_LT(angle(cue.cuePivot->forward(), shot.shotDirection2D()), 0.2f);
    EXPECT_NEAR(cue.getUISliderValue(), shot.shotImpulse, 0.01f);
}

TEST_F(ComputersTurn, HesitatesUntilItsTimeIsUp) {
    computer().botConfig->aiRulesConfig.timerExpirationProbability = 101;
    ASSERT_TRUE(within(3, [] { return computer().timer != nullptr; }));
    // Keeps the clock from ending the turn while the test waits, for up to 90 seconds, until the
    // computer has the pop over open.
    computer().timer->autoEndTimer = false;
    ASSERT_TRUE(within(90, [&] { return match->isSpinOrAnglePopOverOn(); }));
    computer().timer->autoEndTimer = true;
    // Moves the end of the clock to the present, so the time is up without waiting for the rest of
    // it.
    computer().timer->goOnUntil(TimeUtil::gameTimeNow());
    ASSERT_TRUE(within(3, RuzuDuzuPlayer::isLocalPlayersTurn));
    EXPECT_FALSE(match->isSpinOrAnglePopOverOn());
    EXPECT_FALSE(computer().cueStickController->isCueStickVisible());
    EXPECT_EQ(shots, 0);
}

TEST_F(ComputersTurn, ATurnThatEndsTakesTheBallOutOfItsHand) {
    const Vec3 start = table().cueBall()->position();
    // Once the ball has moved this far from its start, it is on its way in the computer's hand.
    ASSERT_TRUE(within(8, [&] { return distance(table().cueBall()->position(), start) > 0.05f; }));
    table().gameManager()->callOnEndTimer(true);
    const Vec3 left = table().cueBall()->position();
    // Long enough for a movement that was left running to show. The positions are then compared
    // exactly, so even a small push would fail.
    headless.run(20);
    EXPECT_EQ(table().cueBall()->position(), left);
    EXPECT_TRUE(table().cueBall()->isCast());
    EXPECT_TRUE(RuzuDuzuPlayer::isLocalPlayersTurn());
    EXPECT_EQ(shots, 0);
}

TEST_F(ComputersTurn, ItStopsPlayingWhenThePersonGivesUp) {
    const Vec3 start = table().cueBall()->position();
    ASSERT_TRUE(within(8, [&] { return distance(table().cueBall()->position(), start) > 0.05f; }));
    table().gameManager()->forfeit(SyncH2HPoolPlayer::otherPlayer());
    const Vec3 left = table().cueBall()->position();
    // As long as personGetsTheTable allows for a whole turn, so a computer that went on playing
    // would be noticed.
    headless.run(40);
    EXPECT_EQ(table().cueBall()->position(), left);
    EXPECT_FALSE(computer().cueStickController->isCueStickVisible());
    EXPECT_EQ(shots, 0);
}

TEST_F(ComputersTurn, AFailureEvenAfterItsTimeIsUpDoesntHangTheMatch) {
    ASSERT_TRUE(within(4, [] { return computer().suggestedShot != nullptr; }));
    // The cue must already be moving, so that the time runs out between the decision and the
    // strike.
    ASSERT_TRUE(within(20, [] { return computer().cueStickController->anyCueAnimationInProgress(); }));
    computer().timer->goOnUntil(TimeUtil::gameTimeNow());
    frames(3);
    ASSERT_TRUE(computer().timer) << "the clock waits for its shot";
    // The clock is now waiting for a shot that will never come. Unless the failure ends the turn,
    // neither player could go on.
    computer().cueStickController->stopInitiatedShot();  // breaks off the turn of the cue
    EXPECT_TRUE(personGetsTheTable());
    EXPECT_EQ(shots, 0);
}

TEST_F(ComputersTurn, TheTableMayGoWhileItThinks) {
    // The workers are switched at the very start of the thinking, so the old table is replaced in
    // the middle of it.
    brain().onStartThinking.add(*match, [this] { headless.setWorkers(WorkerMode::held); });
    ASSERT_TRUE(within(3, [] { return workerMode() == WorkerMode::held; }));
    config.breaker = 1;
    const Promise<TestPoolGameModeController*> opening = openOfflineTable(config);
    // The old players must be gone before the workers go on; only then does the rest of the
    // thinking meet a table that no longer exists.
    ASSERT_TRUE(within(1, [] { return !RuzuDuzuPlayer::initialized(); }));
    headless.setWorkers(WorkerMode::immediate);
    ASSERT_TRUE(headless.runUntil(opening));
    // table() goes through match, so this has to point to the new one before the last check.
    match = opening.value();
    EXPECT_TRUE(within(40, [&] { return table().physicsManager->anyShotInProgress(); })) << "it breaks the new rack";
}
