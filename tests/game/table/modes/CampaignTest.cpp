// Challenges of the campaign.
#include "game/features/campaign/api/ChallengeExpressionEvaluator.h"
#include "game/table/modes/ChallengePoolEngineManagerAdapter.h"
#include "game/table/modes/IChallengeGameUI.h"
#include "game/table/rules/challenge/ChallengeGameLogic.h"
#include "game/table/rules/challenge/ChallengeGameManager.h"
#include "tests/game/table/modes/SoloMatch.h"

namespace {

using enum ChallengeOverReason;
using enum ChallengeBall::BallType;
using testing::ElementsAre;
using testing::IsEmpty;
using StarRules = CampaignChallengeConfig::Rules;

// Keeps the texts and the ball return for the tests to read; the other calls do nothing.
class Screen : public IChallengeGameUI {
public:
    std::string message, shots;
    std::vector<int> ballReturn;
    void setGameMessage(const MessageInfo& info) override { message = info.message; }
    void setNumShots(const std::string& text) override { shots = text; }
    void initBallReturn(const std::vector<int>& ids) override { ballReturn = ids; }
    void useMinutesTimerFormatter() override {}
    void useSecondsTimerFormatter() override {}
    void setTimer(const ChallengeContext&) override {}
    void setOrderedTargetBalls(const std::vector<Ref<PoolBall>>&) override {}
    void resetAfterRewind() override {}
    void showCueSlider() override {}
    void hideCueSlider() override {}
    void enableButtons() override {}
    void disableButtons() override {}
};

class CampaignTest : public SoloMatch<SoloDriver<ITavrixDriver>> {
protected:
    // Lays the balls, starts a challenge under the given star rules and lets two frames pass. It
    // can be called repeatedly in one test if the engine before was destroyed.
    void setUp(const StarRules& rules, std::vector<GameLayout::MPoolBall> balls, std::vector<int> validPockets = {}) {
        const auto config = std::make_shared<ChallengeAdapterConfig>(scene());
        config->rules = rules;
        config->gameUI = &screen;
        config->layout = std::make_shared<GameLayout>();
        config->layout->mPoolBalls = std::move(balls);
        // The pocket rule is switched on only when pockets are named; with an empty list the
        // layout gets no challenge info at all.
        if (!validPockets.empty()) {
            config->layout->challengeMetaInfo.emplace();
            config->layout->challengeMetaInfo->usePocketRule = true;
            config->layout->challengeMetaInfo->validPocketIds = std::move(validPockets);
        }
        setUpEngine("table/EngineChallenge", config);
        match().startChallenge().done();
        frames(2);
    }
    ChallengeGameManager& match() const { return manager<ChallengeGameManager>(); }
    // Asks for the state at each call, so a test that starts another challenge doesn't hold on to
    // the old one. There must be a challenge, as the result is dereferenced.
    static CampaignChallengeGameState& state() { return *ChallengeGameLogic::gameState(); }

    // Everything that stars and saved progress depend on.
    static std::string verdict(const CampaignChallengeGameState& state) {
        // Joins the reason and the shot statistics into one text, so a state worked out from
        // records can be compared with the live one. Elapsed time is left out, since records alone
        // don't move the clock.
        return std::to_string(static_cast<int>(state.challengeOverReason())) + toJson(state.challengeContext.shotStats);
    }

    Screen screen;
};

std::vector<GameLayout::MPoolBall> allKinds() {
    // Balls 1 and 2 have order 1 and ball 3 has order 2, so it may only fall after them. Ball 8 is
    // given no type; it is the black, and potting it early loses as a scratch does.
    return {ballAt(0, -0.8f, 0),
            ballAt(1, 0, 0, {{TargetBall, 1}}),
            ballAt(2, 0.2f, 0, {{TargetBall, 1}}),
            ballAt(3, 0.4f, 0, {{TargetBall, 2}}),
            ballAt(4, 0, 0.3f, {{NonTargetBall}}),
            ballAt(5, 0.2f, 0.3f, {{ObstacleBall}}),
            ballAt(6, 0.4f, 0.3f, {{NothingBall}}),
            ballAt(7, 0, -0.3f, {{DeadBall}}),
            ballAt(9, 0.2f, -0.3f, {{ExplodingBall}}),
            ballAt(8, 0.4f, -0.3f)};
}

}  // namespace

TEST_F(CampaignTest, ChallengesEndForAReason) {
    // Stars count in order. Clearing in three shots breaks maxShots(2), and although no obstacle
    // was hit, the result is one star and not two.
    const StarRules easy{.star1Rule = "allTargetBallsCleared()",
                         .star2Rule = "clearTable() && maxShots(2)",
                         .star3Rule = "noObstaclesHit() and noExplodingBallsHit()",
                         .maxShots = 4};
    // The first star is earned with one pot, but the challenge goes on while a shot is left,
    // because more stars are still possible. The second shot pots nothing and ends it with that
    // one star.
    const StarRules oneBall{
        .star1Rule = "clearTargets(1)", .star2Rule = "clearTargets(3)", .star3Rule = "false", .maxShots = 2};
    // Only a clearance with the first shot would do. Clearing with the second leaves no star to
    // give, which counts as a loss.
    const StarRules strict{.star1Rule = "clearTable() && maxShots(1)", .star2Rule = "false", .star3Rule = "false"};
    // The targets alone don't end this one: ball 9 has to be hit as well, here by a shot of its
    // own.
    const StarRules explosive{
        .star1Rule = "clearTable() && clearExplodingBalls()", .star2Rule = "false", .star3Rule = "false"};
    // The cue ball touches only ball 1, then the three targets fall in the order 1, 2, 3, which
    // respects their order numbers.
    const std::string clear = "0-1 1>2 2>1 3>2";
    const struct {
        const char* name;
        StarRules rules;
        std::vector<std::string> shots;
        ChallengeOverReason reason;
        // Empty unless a case names pockets. With 0 and 5 valid, a pot into pocket 2 loses.
        std::vector<int> validPockets = {};
    } challenges[] = {
        {"all stars in one shot", easy, {clear}, won3Star},
        {"an obstacle costs the third star", easy, {"0-1 1-5 1>2 2>1 3>2"}, won2Star},
        {"the third shot costs the second star", easy, {"0-1 1>2", "0-2 2>2", "0-3 3>2"}, won1Star},
        {"more balls to come", easy, {"0-1 1>2"}, notOver},
        {"out of shots", easy, {"0-1", "0-1", "0-1", "0-1"}, lostDueToNoShotsRemaining},
        {"a star waits for the last shot", oneBall, {"0-1 1>2"}, notOver},
        {"and is given with it", oneBall, {"0-1 1>2", "0-2"}, won1Star},
        {"scratch", easy, {"0-1 1>2 0>3"}, lostDueToScratch},
        {"black among the targets' shots", easy, {"0-1 8>2"}, lostDueToScratch},
        {"non-target first", easy, {"0-4 1>2"}, lostDueToFoul},
        {"non-target later", easy, {"0-1 0-4"}, notOver},
        {"obstacle first", easy, {"0-5"}, lostDueToFoul},
        {"nothing and exploding ball first", easy, {"0-6", "0-9"}, notOver},
        {"dead ball touched by any ball", easy, {"0-1 1-7"}, lostDueToFoul},
        {"second order first", easy, {"0-1 1>2 3>2"}, lostDueToWrongOrder},
        {"wrong pocket", easy, {"0-1 1>2"}, lostDueToWrongPocket, {0, 5}},
        {"the first reason counts", easy, {"0-4 0>1"}, lostDueToFoul},
        {"cleared too late for any star", strict, {"0-1", clear}, lostDueToFailedMinimumRequirements},
        {"cleared but for the exploding ball", explosive, {clear}, notOver},
        {"and then that one", explosive, {clear, "0-9"}, won1Star},
    };
    for (const auto& challenge : challenges) {
        SCOPED_TRACE(challenge.name);
        setUp(challenge.rules, allKinds(), challenge.validPockets);
        for (const std::string& shot : challenge.shots) {
            // The records are made and judged before the same shot is played live. The verdict
            // from the records and the one on the table must agree after each shot, not just at
            // the end.
            const ShotSimResults records = recordsOf(shot);
            ChallengeGameLogicProcessor().processSimResults(records);
            playTold(shot);
            // A shot is settled only when the player can no longer take it back, so the verdict is
            // read after this.
            match().rewindWindowEnded();
            EXPECT_EQ(verdict(state()), verdict(dynamic_cast<CampaignChallengeGameState&>(*records.gameState)));
        }
        EXPECT_EQ(state().challengeOverReason(), challenge.reason);
        EXPECT_EQ(driver->isOver, challenge.reason != notOver);
        destroy(&engine->object());
        // The driver outlives the engine, so its flag must be cleared or the next case would start
        // as already over.
        driver->isOver = false;
        frames();
    }
}

TEST_F(CampaignTest, AShotIsTakenBackWithItsBallsAndItsTime) {
    setUp({.star1Rule = "clearTable()", .star2Rule = "true", .star3Rule = "true", .timeLimit = 100},
          {ballAt(0, -0.3f, 0), ballAt(1, 0, 0.2f, {{TargetBall, 1}}), ballAt(2, 0.5f, 0.1f, {{TargetBall, 1}})});
    // Compares the state of the balls as text, so a rewind has to restore it exactly and not just
    // nearly.
    const auto balls = [&] { return toJson(engine->physicsManager->getCurrentMechanicalStateOfBalls()); };
    playBestShot();
    // Closes the window of the first shot, so the rewind further down can only take back the
    // second.
    match().rewindWindowEnded();
    EXPECT_EQ(state().challengeContext.targetBallsRemaining(), 1);
    headless.run(3);
    // Taken right before the second shot and after 3 seconds of thinking time, which the rewind
    // must keep.
    const std::string before = balls();
    const float timeBefore = state().challengeContext.elapsedTimeTaken;
    const std::vector<int> potted = state().challengeContext.pocketedTargetBallIds();
    EXPECT_GT(timeBefore, 2);

    playBestShot();
    // The window is still open here. The clock has moved on by more than 2 seconds, so the rewind
    // really has time to give back.
    headless.run(3);
    EXPECT_GT(state().challengeContext.elapsedTimeTaken, timeBefore + 2);
    match().rewindLastShot().done();
    EXPECT_EQ(balls(), before);
    EXPECT_EQ(state().challengeContext.elapsedTimeTaken, timeBefore);
    EXPECT_EQ(state().challengeContext.shotsTaken(), 1);
    EXPECT_EQ(screen.ballReturn, potted);
    headless.run(3);
    EXPECT_EQ(state().challengeContext.elapsedTimeTaken, timeBefore) << "the clock waits for the next shot";

    // The same position again, this time settled. The second and third rules are simply true, so
    // clearing the table gives three stars.
    playBestShot();
    match().rewindWindowEnded();
    EXPECT_EQ(state().challengeOverReason(), won3Star);
    EXPECT_TRUE(driver->isOver);
}

TEST_F(CampaignTest, TimeRunsOutBetweenShotsOnly) {
    setUp({.star1Rule = "clearTargets(1)", .star2Rule = "clearTable()", .star3Rule = "true", .timeLimit = 5},
          {ballAt(0, -0.3f, 0), ballAt(1, 0, 0.2f, {{TargetBall, 1}}), ballAt(2, 0.5f, 0.1f, {{TargetBall, 1}})});
    playTold("0-1 1>2");
    // Two seconds past the limit of 5, with the shot not yet settled.
    headless.run(7);
    EXPECT_FALSE(driver->isOver) << "the player may still take the shot back";
    match().rewindWindowEnded();
    // One target is down, which is enough for the first star, so running out of time ends the
    // challenge as won. The third rule is true but adds nothing, since the second star is missing.
    EXPECT_EQ(state().challengeOverReason(), won1Star);
    EXPECT_TRUE(driver->isOver);
}

TEST_F(CampaignTest, SavedProgressGoesOnAsFarAsItReaches) {
    setUp({.star1Rule = "clearTable()", .star2Rule = "true", .star3Rule = "true"}, allKinds());
    playTold("0-1 1>2");
    // Copied through JSON, as it would be when saved, and taken before the reset so that the pot
    // of ball 1 is in it.
    const auto progress = fromJson<ChallengeContext>(toJson(state().challengeContext));
    auto balls = engine->physicsManager->getCurrentMechanicalStateOfBalls();
    // Moved to a place the layout doesn't have, so the check below can tell saved positions from
    // the original ones. The states are in order of ball id here.
    balls[2].position.x = Fix64(-0.4f);
    balls.resize(5);  // fewer than there are
    // Puts the layout back first; that ball 1 is down afterwards can then only come from the saved
    // data.
    engine->resetBalls().done();
    const CampaignActiveChallenge::ProgressData saved{progress, balls};
    match().startChallenge(&saved).done();
    EXPECT_TRUE(engine->getBallById(1)->inPocket());
    EXPECT_NEAR(engine->getBallById(2)->position().x, -0.4f, 1e-6f);
    // Three targets less the one that was potted. Balls 5 to 9 have no saved state, and the
    // challenge still starts.
    EXPECT_EQ(state().challengeContext.targetBallsRemaining(), 2);
    EXPECT_THAT(screen.ballReturn, ElementsAre(1));
}

TEST_F(CampaignTest, PlaysItselfToItsStars) {
    setUp({.star1Rule = "clearTable()", .star2Rule = "maxShots(6)", .star3Rule = "noObstaclesHit()", .maxShots = 8},
          {ballAt(0, -0.5f, 0), ballAt(1, -0.1f, 0.3f, {{TargetBall, 1}}), ballAt(2, 0.5f, 0.2f, {{TargetBall, 2}}),
           ballAt(3, 0.6f, -0.3f, {{TargetBall, 3}}), ballAt(4, 0.1f, -0.1f, {{ObstacleBall}})});
    std::string fromRecords;
    // The records of each shot are judged as they arrive and the text is kept until the live
    // verdict can be compared with it.
    driver->onRecords = [&](const ShotSimResults& shot) {
        ChallengeGameLogicProcessor().processSimResults(shot);
        fromRecords = verdict(dynamic_cast<CampaignChallengeGameState&>(*shot.gameState));
    };
    // The limit of 10 is above the 8 shots allowed, so it only stops a challenge that fails to end
    // by itself.
    while (!driver->isOver && driver->shots < 10 && !HasFailure()) {
        playBestShot();
        match().rewindWindowEnded();
        EXPECT_EQ(verdict(state()), fromRecords);
        frames(2);
    }
    // How many stars are won depends on how well the computed shots go; the test asks only for a
    // win.
    EXPECT_TRUE(isWon(state().challengeOverReason())) << static_cast<int>(state().challengeOverReason());
    EXPECT_EQ(screen.message, "Table cleared!");
}

TEST(StarRuleTexts, AreFormulasOverTheProgress) {
    // Filled by hand, without an engine: four shots in 60.5 seconds, two of three targets potted
    // and both exploding balls hit.
    ChallengeContext context;
    context.numTargetBalls = 3;
    context.numExplodingBalls = 2;
    context.elapsedTimeTaken = 60.5f;
    context.shotStats.resize(4);
    context.shotStats[0].targetBallsPocketedIds = {1, 2};
    context.shotStats[1].explodingBallsHit = 2;
    // Without a number clearTargets asks for all three targets, so two are not enough. maxSecs(60)
    // fails at 60.5 seconds. In the last rule maxShots(3) is false for four shots, so the part
    // after the colon counts: 2 + 4 = 6 meets >= 6.
    const std::pair<const char*, bool> rules[] = {{"clearTargets(2)", true},
                                                  {"clearTargets(3)", false},
                                                  {"clearTargets()", false},
                                                  {"clearExplodingBalls() && !noExplodingBallsHit()", true},
                                                  {"maxShots(4) and noSolidsHit()", true},
                                                  {"maxShots(3) or maxSecs(60)", false},
                                                  {"(maxShots(3) ? hideTime() : 2 + 2 * 2 >= 6) && 1 < 2", true}};
    for (const auto& [rule, isMet] : rules)
        EXPECT_EQ(ChallengeExpressionEvaluator::didMeetRequirement(rule, context), isMet) << rule;
    // A rule that can't be read throws instead of counting as not met: an unclosed bracket, two
    // calls without an operator between them, or a sum where a yes or no is needed.
    for (const char* const rule : {"", "jumpShots()", "maxShots(3", "clearTable() clearTable()", "1 + 1"})
        EXPECT_THROW(ChallengeExpressionEvaluator::didMeetRequirement(rule, context), Exception) << rule;
}
