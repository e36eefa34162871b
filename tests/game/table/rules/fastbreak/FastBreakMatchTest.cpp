// Fast breaks on the real table. Every shot is judged twice, live and from the simulation's records.
#include "engine/audio/Audio.h"
#include "game/core/sound/SoundManager.h"
#include "game/table/effects/TargetRingController.h"
#include "game/table/physics/GameLayers.h"
#include "tests/game/table/rules/fastbreak/FastBreakTable.h"

// Each test builds a layout, sets up a match with it, and lets Ann and Bob shoot through play or
// through strike and waitForShot. The outcome is read from the driver's counters and from the two
// players. As waitForShot compares the live verdict with the one from the records, a test that
// shoots through it checks both roads without saying so. Tests that need a second match call
// tearDown first, and the driver with its counters lives on.
TEST_F(FastBreakTable, PlaysItselfToAWinner) {
    GameLayout layout;
    layout.mPoolBalls = {ball(1, 0.2f, 0.2f), ball(2, 0.5f, -0.3f), ball(3, 0.8f, 0.1f),
                         ball(12, 0, -0.2f, BallType::NothingBall), ball(8, 0.6f, 0.4f, BallType::ObstacleBall)};
    setUp(layout);
    // Bob shoots gently away from the balls three times. Each miss costs a point, so he starts the
    // real play behind.
    for (int wasted = 0; wasted < 3; ++wasted) play(bob(), {-1, 0.035f, 0.3f}, 0.1f);
    // HasFailure ends the loop as well, because a failed ASSERT inside waitForShot leaves only
    // that helper and the match might then never end.
    while (!driver->isOver && !driver->isInTieBreak && !HasFailure()) {
        for (const FastBreakPlayer& player : {ann(), bob()}) {
            // Ann's shot may have ended the match before Bob's turn comes, and a player without
            // shots left is passed over while the other plays on.
            if (driver->isOver || player->hasTakenAllAllowedShots()) continue;
            match().playNextShot(player);
            frames(2);
            const auto thought = engine->aiManager->easiestPot(player);
            // The value of the thought is dereferenced below, so it has to be there before the
            // strike.
            ASSERT_TRUE(headless.runUntil(thought));
            strike(player, *thought.toPromise().value());
            waitForShot(player);
        }
    }
    EXPECT_TRUE(driver->isOver);
    EXPECT_TRUE(ann()->isWinner);
    EXPECT_TRUE(ann()->sunkAllTargetBalls());
    // Points are penalties, so the winner is the one with the lower total.
    EXPECT_LT(ann()->totalScore(), bob()->totalScore());
}

TEST_F(FastBreakTable, BothShootAtOnce) {
    GameLayout layout;
    layout.mPoolBalls = {ball(1, 0.2f, 0), ball(2, 0.5f, 0.02f), ball(8, 0.8f, 0, BallType::ObstacleBall)};
    setUp(layout);
    match().playNextShot(ann());
    match().playNextShot(bob());
    frames(2);
    strike(ann(), {1, 0.035f, 0}, 0.7f);
    // Bob strikes half a minute's sixtieth later in frames, not in the same one, so the two shots
    // start apart.
    frames(30);
    strike(bob(), {1, 0.035f, 0}, 0.7f);
    // waitForShot would not do here: it counts from the moment it is called, and would miss a shot
    // that ended while it waited for the other player's.
    ASSERT_TRUE(headless.runUntil([&] { return driver->shots == std::array{1, 1}; }, 6000));
    EXPECT_EQ(driver->judgedLive, driver->judgedFromRecords);
    // Both made the same stroke on the same layout, so even the resting places of the balls must
    // agree.
    EXPECT_EQ(driver->judgedLive[0], driver->judgedLive[1]);
    EXPECT_GT(ann()->totalScore(), 1) << "the obstacle was hit";
}

TEST_F(FastBreakTable, ATieIsBrokenByTheNearerBall) {
    const struct {
        const char* name;
        float annsPower, bobsPower;  // 0: no shot
        const char* winner;
    } tieBreaks[] = {{"only one reaches the back rail", 0.4f, 0.1f, "ann"},
                     {"one lets his time pass", 0, 0.4f, "bob"},
                     {"none reaches it", 0.1f, 0, ""},
                     {"alike", 0.4f, 0.4f, ""}};
    for (const auto& [name, annsPower, bobsPower, winner] : tieBreaks) {
        SCOPED_TRACE(name);
        GameLayout layout;
        layout.mPoolBalls = {ball(1, 0.5f, 0.2f)};
        // With one shot each, the two equal misses below use up all shots and leave the totals
        // level, which leads to the tie-break.
        setUp(layout, 1);
        for (const FastBreakPlayer& player : {ann(), bob()}) play(player, {-1, 0.035f, 0.3f}, 0.2f);
        ASSERT_TRUE(driver->isInTieBreak);
        ASSERT_FALSE(driver->isOver);

        // The game is started anew, and hears from the server how it stands.
        match().updateGameState(nullptr, 0);
        match().setupTieBreakLayout();
        for (const FastBreakPlayer& player : {ann(), bob()}) {
            // The player goes through JSON and back, as a state from the server would, and the
            // copy is handed to the match instead of the player himself.
            const auto saved = fromJson<std::shared_ptr<RuzuDuzuPlayer>>(toJson(*player));
            auto& there = dynamic_cast<SimultaneousH2HPoolPlayer&>(*saved);
            there.initTieBreak(player->allBalls(), player->tieBreakTargetPosition);
            match().updatePlayerState(there);
        }
        // The aim is one unit to the right of wherever the cue ball lies, so equal powers give
        // equal shots, as the row "alike" needs.
        for (const auto& [player, power] : {std::pair(ann(), annsPower), {bob(), bobsPower}}) {
            if (power > 0) {
                play(player, player->cueball()->position() + Vec3::right(), power);
            } else {
                // A turn has to begin before its time can run out, so a player without a shot gets
                // his turn and loses it at once.
                match().playNextShot(player);
                match().endPlayersTimer(player);
            }
        }
        EXPECT_TRUE(driver->isOver);
        // The exchange also sets the counter back for the next row. A count of 1 shows that an
        // undecided tie-break doesn't start another.
        EXPECT_EQ(std::exchange(driver->ties, 0), 1);
        EXPECT_EQ(match().gameState().tieBreakNum, 0);
        // An empty winner matches neither user id, so both players must then have lost, and the
        // game counts as tied.
        EXPECT_EQ(ann()->isWinner, winner == ann()->userId);
        EXPECT_EQ(bob()->isWinner, winner == bob()->userId);
        EXPECT_EQ(match().gameState().gameTied, !*winner);
        // The driver outlives tearDown, so its flags would otherwise carry over into the next row.
        driver->isOver = driver->isInTieBreak = false;
        tearDown();
    }
}

TEST_F(FastBreakTable, TrapsBringTheSameBallsOnBothRoads) {
    GameLayout layout;
    layout.mPoolBalls = {ball(1, 0.5f, 0.5f), ball(2, 0.8f, 0.5f)};
    setUp(layout);
    // A first match without rings finds out where this stroke leaves the cue ball, so that rings
    // can be laid on both sides of that spot.
    play(ann(), {1, 0.035f, 0}, 0.2f);
    const Vec3 stop = ann()->cueball()->position();
    tearDown();

    for (const float aside : {0.05f, -0.05f}) layout.mTargetRings.emplace_back().position = {stop.x, 0, aside};
    layout.mTargetRings.emplace_back().position = {-0.8f, 0, 0.4f};
    setUp(layout);
    for (const FastBreakPlayer& player : {ann(), bob()}) {
        play(player, {1, 0.035f, 0}, 0.2f);
        // The cue ball, the two balls of the layout and two new ones make five, four of them
        // targets.
        ASSERT_EQ(player->allBalls().size(), 5u);
        EXPECT_EQ(player->traps.size(), 1u);
        EXPECT_EQ(player->numRemainingTargetBalls(), 4);
        // A set drops repeated ids, so a size of five proves that no new ball took an id in use.
        std::set<int> ids;
        for (const auto& one : player->allBalls()) ids.insert(one->id);
        EXPECT_EQ(ids.size(), 5u);
    }
    EXPECT_EQ(driver->newBalls, 4);
    EXPECT_EQ(ann()->allBalls().back()->id, bob()->allBalls().back()->id);

    // The match goes on after a restart of the game.
    const std::string saved = toJson(*ann()), stood = FastBreakDriver::verdict(*ann());
    tearDown();
    setUp(layout);
    const auto player = fromJson<std::shared_ptr<RuzuDuzuPlayer>>(saved);
    match().updatePlayerState(dynamic_cast<SimultaneousH2HPoolPlayer&>(*player));
    // The verdict reads this list, so it is taken anew from the balls on the table. Otherwise the
    // saved data would only be compared with itself.
    ann()->allBallsMechanicalData = ann()->getBallsMechanicalData();
    EXPECT_EQ(FastBreakDriver::verdict(*ann()), stood);
    // Only Ann's state was restored, so Bob still has the cue ball and the two balls of the
    // layout.
    EXPECT_EQ(bob()->allBalls().size(), 3u);
}

TEST_F(FastBreakTable, TheOthersTargetIsHeardWhileHisTableIsWatched) {
    GameLayout layout;
    layout.mPoolBalls = {ball(1, 0.5f, 0.2f)};
    setUp(layout);
    createObject("Sounds")->addComponent<SoundManager>();
    const auto looks = resources().load<Template>("Prefabs/PoolAssets/FeltBonus");
    auto& ring = *instantiate(looks)->getComponent<TargetRingController>();
    // Compares the number of sounds played before and after the ring is switched on, so sounds
    // from earlier calls don't count.
    const auto isHeard = [&] {
        headless.run(1);
        const std::size_t before = gameAudio().played().size();
        ring.animateOn(true);
        return gameAudio().played().size() > before;
    };
    EXPECT_TRUE(isHeard());
    ring.object().setLayerOfTree(GameLayers::Hidden_Ball_Layer_Num);
    EXPECT_FALSE(isHeard());
    // The ring stays on the hidden layer. Only Ann's watching changes, and that alone must make it
    // heard again.
    ann()->isViewingOpponentsPlay = true;
    EXPECT_TRUE(isHeard());
}

TEST_F(FastBreakTable, EachPlayerHasAClockOfHisOwn) {
    GameLayout layout;
    layout.mPoolBalls = {ball(1, 0.5f, 0.2f)};
    setUp(layout);
    match().playNextShot(ann());
    match().playNextShot(bob());
    bob()->timer->autoEndTimer = false;  // he plays elsewhere
    // At 60 frames a second this stops one second short of the end of the turn, and the 120 frames
    // below go one second beyond it.
    frames(60 * (SimultaneousH2HPoolPlayer::TURN_DURATION - 1));
    EXPECT_EQ(driver->timeouts, (std::array{0, 0}));
    frames(120);
    EXPECT_EQ(driver->timeouts, (std::array{1, 0}));
    EXPECT_EQ(ann()->totalScore(), 2);
    EXPECT_EQ(bob()->totalScore(), 0);
    EXPECT_TRUE(bob()->isTimerRunning());

    match().playNextShot(ann());
    match().endPlayersTimer(bob());
    // Ending the same turn a second time must cost nothing more, so Bob stays at 2.
    match().endPlayersTimer(bob());
    EXPECT_EQ(bob()->totalScore(), 2);
    EXPECT_EQ(driver->penaltiesTold, 2);
    EXPECT_TRUE(engine->shotController->enabled()) << "the other one goes on aiming";
}
