// Challenges of tournaments, in strokes and in points.
#include "game/table/driver/ITavrixTournamentDriver.h"
#include "game/table/modes/TournamentPoolEngineManagerAdapter.h"
#include "game/table/rules/tournament/TournamentGameManager.h"
#include "tests/game/table/modes/SoloMatch.h"

namespace {

using enum ChallengeBall::BallType;
using testing::ElementsAre;

// Plays tournament challenges and checks their scores, streaks, tie-breaks, traps and endings. The
// stage read in setUp holds two challenges: index 0 counts strokes and index 1 counts points for
// pockets. A test starts one with startChallenge and then tells, aims or lets the computer choose
// its shots. The live game manager judges a shot on the table, while TournamentGameLogicProcessor
// judges its records, and verdict turns either state into text so that both can be compared. The
// driver keeps the ids of the balls that a trap brings.
class TournamentDriver : public SoloDriver<ITavrixTournamentDriver> {
public:
    std::vector<int> newBalls;
    void onUpdatingPlayerScore(TournamentPoolPlayer&) override {}
    void onUpdatingScoreUpdate(const TournamentScoreUpdate&) override {}
    void onResumingChallenge(TournamentPoolPlayer&) override {}
    void onAddingNewTargetBall(const Player&, PoolBall& ball) override { newBalls.push_back(ball.id); }
};

class TournamentTest : public SoloMatch<TournamentDriver> {
protected:
    // An ordinary method, not the SetUp that GoogleTest calls by itself, so each test calls it
    // first.
    void setUp() {
        // Within one challenge the costs of the fouls differ, so a sum shows which of them were
        // counted. In points, an obstacle, an explosion and a first miss make 3 + 11 + 5 = 19.
        const auto tournament = fromJson<TournamentConfigItem>(R"({"tiebreakerPoints":
            {"twoBallsSameShot": 15, "threePlusBallsSameShot": 25, "comboShot": 40, "bankShot": 50}, "divisions": [
            {"stages": [{"challengeInfo": [
                {"type": "TournamentChallengeStandardConfig", "pointsLostForScratch": 2, "pointsLostForExplosion": 3,
                 "pointsLostForHittingCueballOutOfTable": 4, "pointsLostForSinkingInDeadPocket": 5,
                 "pointsLostForHittingObstacleBall": 6},
                {"type": "TournamentChallengePocketPointsConfig", "pointsLostForScratch": 7,
                 "pointsLostForExplosion": 11, "pointsLostForHittingCueballOutOfTable": 8,
                 "pointsLostForSinkingInDeadPocket": 9, "pointsLostForHittingObstacleBall": 3,
                 "lostPointsForMissedShot": -5, "beastModeStreak": 2, "pocketPoints": {"side": 30, "corner": 20},
                 "pocketPointsIncr": {"side": 6, "corner": 10}, "beastModePocketPointsIncr": {"side": 12, "corner": 25}}
            ]}]}]})");
        stage = tournament.divisions[0]->stages[0];
        const auto config = std::make_shared<TournamentAdapterConfig>(scene());
        // The engine and the tests share one stage, so the challenges that the tests start are the
        // very ones the engine was given.
        config->divisionStageConfig = stage;
        setUpEngine("table/EngineTournament", config);
    }
    TournamentGameManager& match() const { return manager<TournamentGameManager>(); }
    // Looked up at each call, so no test has to keep a reference to a state across startChallenge.
    static TournamentGameState& state() { return *TournamentGameLogic::gameState(); }
    // The player as JSON, the two flags as one digit each, then score and tie-break of the shot.
    // The space keeps 1 and 15 apart from 11 and 5.
    static std::string verdict(const TournamentGameState& state) {
        return toJson(*state.player) + std::to_string(state.challengeComplete) + std::to_string(state.gameIsComplete) +
               std::to_string(state.player->currentShotStats->score) + " " +
               std::to_string(state.player->currentShotStats->tieBreakerScore);
    }
    // Where everything stays in its place from attempt to attempt.
    static GameLayout layoutOf(std::vector<GameLayout::MPoolBall> balls) {
        GameLayout layout;
        layout.mPoolBalls = std::move(balls);
        // The emplace also creates the meta info, which ScoresRunsOfShots later changes through
        // the optional. Without it there would be nothing to point to.
        layout.challengeMetaInfo.emplace().randomType = ChallengeMetaInfo::RandomType::NoRandomization;
        return layout;
    }

    std::shared_ptr<TournamentConfigItem::DivisionStageConfig> stage;
};

GameLayout::MPoolBall target(int id, float x, float z) { return ballAt(id, x, z, {{TargetBall, 1}}); }

}  // namespace

// Tells each run shot by shot and judges each shot twice. The scores are totals after each shot,
// while streak, tie-break and bonus are looked at once, at the end of the run.
TEST_F(TournamentTest, ScoresRunsOfShots) {
    enum Style { Strokes, Points };
    // In strokes a shot costs 1 plus its fouls. The four fouls add 1 + 2, 1 + 3, 1 + 4 and 1 + 6,
    // which gives 3, 7, 12 and 19. Touching the obstacle again within one shot adds nothing, so
    // that run stays at 1 + 6 = 7.
    const struct {
        const char* name;
        Style style;
        std::vector<std::string> shots;
        // In points a pot grows with the streak before it. The long run earns 20 in a corner, 30 +
        // 6 at the side, 20 + 10 + 10 in a corner, and then 20 + 10 + 10 + 25, because beast mode
        // has begun after the third pot. The totals are 20, 56, 96 and 161.
        std::vector<int> scores;  // after each shot
        // Below zero it counts misses. They cost 5 and then 10, and the streak stops at -2, so the
        // third costs 10 again. After a pot the first miss only takes the streak back to 0 and is
        // free; the next one makes it -1 and costs 5.
        int streak;
        // Two balls in one stroke give 2 for the streak and 15 for the pair, which makes 17. In
        // points the pair alone counts: 15.
        int tieBreaker = 0;  // of the last shot
        // The pair of the points run makes 20 + 36 + 15 = 71. The combination after two pots
        // brings 40 for the pocket and 80 as bonus, twice the configured 40, so 56 becomes 176.
        int bonus = 0;       // of the last pot, for the statistics
    } runs[] = {
        {"a pot is one stroke", Strokes, {"0-1 1>0", "0-2 2>0"}, {1, 2}, 2, 2},
        {"fouls cost strokes", Strokes, {"0-1 0>2", "0-9", "0-1 0^", "0-5"}, {3, 7, 12, 19}, 0},
        {"a ball that leans on an obstacle touches it once", Strokes, {"0-5 0-5 5-0"}, {7}, 0},
        {"two balls in one stroke break ties", Strokes, {"0-1 0-2 1>0 2>1"}, {1}, 2, 17, 15},
        {"a dead pocket costs strokes", Strokes, {"0-1 1>5"}, {6}, 0},
        {"a run is worth more and more", Points, {"0-1 1>0", "0-2 2>1", "0-3 3>2", "0-4 4>2"}, {20, 56, 96, 161}, 4},
        {"two balls in one shot", Points, {"0-1 0-2 1>0 2>1"}, {71}, 2, 15, 15},
        {"a combination counts with the run", Points, {"0-1 1>0", "0-2 2>1", "0-3 3-4 4>2"}, {20, 56, 176}, 3, 80, 80},
        {"misses cost more and more, up to a limit", Points, {"0-1", "0-1", "0-1"}, {-5, -15, -25}, -2},
        {"the first miss after a run is free", Points, {"0-1 1>0", "0-2", "0-2"}, {20, 20, 15}, -1},
        {"a scratch ends the run", Points, {"0-1 1>0 0>3", "0-2 2>0"}, {13, 33}, 1},
        {"obstacles and explosions", Points, {"0-5 0-9"}, {-19}, -1},
        {"the cue ball off the table", Points, {"0-1 0^"}, {-5}, -1},
        {"a pocket that took a ball dies after the shot", Points, {"0-1 0-2 1>3 2>3", "0-3 3>3"}, {65, 56}, 0},
    };
    setUp();
    GameLayout layout =
        layoutOf({ballAt(0, -0.8f, 0), target(1, 0, 0), target(2, 0.2f, 0), target(3, 0.4f, 0), target(4, 0.6f, 0),
                  ballAt(5, 0, 0.3f, {{ObstacleBall}}), ballAt(9, 0.4f, 0.3f, {{ExplodingBall}})});
    for (const auto& run : runs) {
        SCOPED_TRACE(run.name);
        layout.challengeMetaInfo->usePocketRule = true;
        // Pocket 5 is left out, which makes it the dead one. The list is written anew for each
        // run, before startChallenge gets the layout.
        layout.challengeMetaInfo->validPocketIds = {0, 1, 2, 3, 4};
        // The end of the name switches this rule on. In the last run both balls fall into pocket 3
        // in one shot and count, 20 + 30 + 15 = 65. The next ball there costs 9 and leaves 56. The
        // other run that matches has a single shot, so no pocket is used after it has died.
        layout.challengeMetaInfo->invalidatePocketOnSinkingBall = std::string_view(run.name).ends_with("shot");
        match().startChallenge(stage->challengeInfo[run.style], layout);
        std::vector<int> scores;
        for (const std::string& shot : run.shots) {
            const ShotSimResults records = recordsOf(shot);
            // This changes only the clones in the records. The live state is still that of before
            // the shot and gets its own judgement from playTold.
            TournamentGameLogicProcessor().processSimResults(records, *engine);
            driver->isResting = false;
            playTold(shot);
            ASSERT_TRUE(headless.runUntil([&] { return driver->isResting; })) << "the points stay for ever";
            EXPECT_EQ(verdict(state()), verdict(dynamic_cast<TournamentGameState&>(*records.gameState)));
            scores.push_back(state().player->score);
        }
        EXPECT_EQ(scores, run.scores);
        EXPECT_EQ(state().player->streak, run.streak);
        EXPECT_EQ(state().player->currentShotStats->tieBreakerScore, run.tieBreaker);
        // Bonuses are kept as separate entries, so their sum is compared.
        int bonus = 0;
        for (const TournamentPoints& points : state().player->bonusPoints) bonus += points.value;
        EXPECT_EQ(bonus, run.bonus);
    }
    // A gain gets a plus sign, and a kind of bonus adds its word. A loss already carries its
    // minus.
    EXPECT_EQ(TournamentGameManager::textOf({40, TournamentPoints::TournamentPointsUpdateType::COMBO}), "+40 COMBO!");
    EXPECT_EQ(TournamentGameManager::textOf({-20}), "-20");
}

// Rolls the cue ball at a ring in the middle until it springs the trap. The ball that then appears
// on the table must have the id that the records report.
TEST_F(TournamentTest, ATrapBringsTheSameBallHereAndInTheReport) {
    setUp();
    GameLayout layout =
        layoutOf({ballAt(0, -0.5f, 0), target(1, 0.8f, 0.4f), ballAt(3, 0.8f, -0.4f, {{ObstacleBall}})});
    layout.mTargetRings.emplace_back().position = {0, 0, 0};
    match().startChallenge(stage->challengeInfo[1], layout);
    match().playNextShot(nullptr);
    frames(2);
    std::vector<BallMechanicalData> reported;
    // Runs for every attempt and overwrites the report, so what remains is that of the last shot,
    // the one that ended the loop.
    driver->onRecords = [&](const ShotSimResults& shot) {
        reported = TournamentGameLogicProcessor().processSimResults(shot, *engine).newTargetBallsData;
    };
    NewCueStickController& cue = *player()->cueStickController;
    const Vec3 from = engine->cueBall()->position();
    // The right strength is not fixed here but searched for: 0.05, 0.07, 0.09 and so on, below
    // 0.4. The loop ends as soon as the driver hears of a new ball.
    for (float power = 0.05f; driver->newBalls.empty() && power < 0.4f; power += 0.02f) {
        // Each attempt starts from the same place, so only the power differs.
        engine->cueBall()->setPosition(from);
        ShotInfo shot(player(), from, {}, ShotType::Unknown);
        shot.shotImpulse = power;
        driver->isResting = false;
        cue.playShot(cue.getImpulse(shot));
        ASSERT_TRUE(headless.runUntil([&] { return driver->isResting; }, 6000));
    }
    ASSERT_EQ(reported.size(), 1u);
    EXPECT_THAT(driver->newBalls, ElementsAre(reported[0].id));
    // Balls 0, 1 and 3 are on the table. Counting them would give 3, which is taken, so the new id
    // has to go past the highest one.
    EXPECT_EQ(reported[0].id, 4) << "there is a number 3 already";
    EXPECT_EQ(engine->poolBalls.size(), 4u);
    EXPECT_EQ(state().player->targetBalls().size(), 2u);
    // The trap is used up by the ball it brought.
    EXPECT_TRUE(state().player->traps.empty());
}

// Resumes a challenge from a saved end state, once with the player and once with the balls alone.
TEST_F(TournamentTest, AnInterruptedChallengeGoesOn) {
    setUp();
    GameLayout layout = layoutOf({ballAt(0, -0.5f, 0), target(1, 0.8f, 0.4f), target(2, 0.8f, 0)});
    layout.mTargetRings.emplace_back().position = {0, 0, 0};
    match().startChallenge(stage->challengeInfo[1], layout);
    // A first pot in corner pocket 2: 20 points and a streak of 1, which the resumed challenge has
    // to show again.
    playTold("0-1 1>2");
    ASSERT_TRUE(headless.runUntil([&] { return driver->isResting; }));
    state().player->traps.clear();  // the cue ball sprang it
    TournamentUserShotTakenAction::EndState saved{engine->physicsManager->getCurrentMechanicalStateOfBalls(),
                                                  state().player};
    saved.ballMechStates.emplace_back().id = 5;  // which came for it
    // Going through text, as a stored state does, also cuts the tie to the live player that saved
    // still shares.
    const auto endState = fromJson<TournamentUserShotTakenAction::EndState>(toJson(saved));

    match().startChallenge(stage->challengeInfo[1], layout, &endState);
    EXPECT_EQ(state().player->score, 20);
    EXPECT_EQ(state().player->streak, 1);
    // The layout has a ring, but the saved player has none left, and the saved player wins.
    EXPECT_TRUE(state().player->traps.empty());
    EXPECT_TRUE(engine->getBallById(1)->inPocket());
    // Ball 5 is not in the layout. It has to be made from its saved state and given the role of a
    // target.
    EXPECT_TRUE(PoolBall::isTargetBall(engine->getBallById(5)));
    EXPECT_THAT(player()->GetActiveBallsIds().value(), ElementsAre(2, 5));

    // Without a player the score starts at 0 and the trap comes back from the layout, while the
    // balls still lie as they were saved.
    const TournamentUserShotTakenAction::EndState onlyBalls{endState.ballMechStates, nullptr};
    match().startChallenge(stage->challengeInfo[1], layout, &onlyBalls);
    EXPECT_EQ(state().player->score, 0);
    EXPECT_EQ(state().player->traps.size(), 1u);
    EXPECT_THAT(player()->GetActiveBallsIds().value(), ElementsAre(2, 5));
}

// Starts a challenge anew at two awkward moments, while the balls roll and while points are shown.
// Nothing of the broken-off shot may reach the new attempt.
TEST_F(TournamentTest, ANewAttemptEndsTheShot) {
    setUp();
    const GameLayout layout = layoutOf({ballAt(0, -0.5f, 0), target(1, 0.8f, 0.4f)});
    match().startChallenge(stage->challengeInfo[0], layout);
    match().playNextShot(nullptr);
    frames(2);
    ShotInfo shot(player(), engine->cueBall()->position(), {0.8f, 0.035f, 0.4f}, ShotType::Straight);
    shot.setShotImpulse(0.8f, true);
    player()->cueStickController->playShot(player()->cueStickController->getImpulse(shot));
    ASSERT_TRUE(headless.runUntil([&] { return engine->physicsManager->anyShotInProgress(); }));
    frames(20);
    match().startChallenge(stage->challengeInfo[0], layout);
    // Long enough for a late end of the old shot to turn up, if it had not been dropped.
    headless.run(15);
    match().startChallenge(stage->challengeInfo[1], layout);
    playTold("0-1 1>2");
    match().startChallenge(stage->challengeInfo[1], layout);  // while the points are still shown
    headless.run(15);
    // Neither the rolling shot nor the told one was reported as ended, and the pot left no points
    // behind.
    EXPECT_EQ(driver->shots, 0);
    EXPECT_EQ(state().player->score, 0);
}

// The computer plays both challenges to their end, and after each shot the records must lead to
// the same verdict as the live game.
TEST_F(TournamentTest, PlaysItselfThroughAStage) {
    setUp();
    const GameLayout layout = layoutOf({ballAt(0, -0.5f, 0), target(1, -0.1f, 0.3f), target(2, 0.5f, 0.2f),
                                        target(3, 0.6f, -0.3f), ballAt(4, 0.1f, -0.1f, {{ObstacleBall}})});
    std::string fromRecords;
    // Judges the state that comes with the records and keeps the text, to be compared once the
    // balls rest.
    driver->onRecords = [&](const ShotSimResults& shot) {
        TournamentGameLogicProcessor().processSimResults(shot, *engine);
        fromRecords = verdict(dynamic_cast<TournamentGameState&>(*shot.gameState));
    };
    for (const auto& challenge : stage->challengeInfo) {
        // Also checked before the second challenge: finishing the first one must not end the game.
        EXPECT_FALSE(driver->isOver);
        match().startChallenge(challenge, layout);
        // A failed ASSERT in playBestShot returns only from there, so HasFailure has to stop the
        // loop. Ten shots are the limit for a challenge that does not finish.
        for (int shots = 0; shots < 10 && !state().challengeComplete && !HasFailure(); ++shots) {
            match().playNextShot(nullptr);
            frames(2);
            playBestShot();
            EXPECT_EQ(verdict(state()), fromRecords);
        }
        EXPECT_TRUE(state().challengeComplete);
    }
    EXPECT_TRUE(driver->isOver);
}
