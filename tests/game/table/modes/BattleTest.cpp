// Stages of a battle.
#include "engine/base/Random.h"
#include "engine/data/NumberText.h"
#include "engine/scene/Transform.h"
#include "game/core/time/TimeUtil.h"
#include "game/table/driver/ITavrixBattleDriver.h"
#include "game/table/effects/TargetRingController.h"
#include "game/table/modes/BattlePoolEngineManagerAdapter.h"
#include "game/table/modes/IBattleGameUI.h"
#include "game/table/rules/battle/BattleGameManager.h"
#include "tests/game/table/modes/SoloMatch.h"

namespace {

using enum ChallengeBall::BallType;
using testing::ElementsAre;

// Keeps the last text or number it was given, so a test can read what the player would see now.
// Calls that no test asks about do nothing.
class Screen : public IBattleGameUI {
public:
    std::string timer, label;
    int points = 0, streak = 0;
    void setTimerField(const std::string& text) override { timer = text; }
    void setPointsLabel(const std::string& text) override { label = text; }
    void setPointsValue(int value, bool) override { points = value; }
    void setStreak(int value, bool) override { streak = value; }
    void show() override {}
    void setStreakVisible(bool) override {}
    void setBeastModeStreak(int) override {}
    void setGameMessage(const MessageInfo&) override {}
    void showCueSlider() override {}
    void hideCueSlider() override {}
    void enableButtons() override {}
    void disableButtons() override {}
};

// Remembers the last toggle, so a test can check that a run switches beast mode on and that a miss
// switches it off.
class BattleDriver : public SoloDriver<ITavrixBattleDriver> {
public:
    bool isBeastMode = false;
    void onBeastModeToggle(bool inBeastMode) override { isBeastMode = inBeastMode; }
};

GameLayout::MPoolBall target(int id, float x, float z) { return ballAt(id, x, z, {{TargetBall, 1}}); }

class BattleTest : public SoloMatch<BattleDriver> {
protected:
    BattleTest() {
        // Both callbacks look up the manager when they are called, not here: a test may destroy
        // its engine and call setUp again. The manager hears of a shot twice, once with its
        // records and once when the balls rest.
        driver->onRecords = [this](const ShotSimResults& shot) { match().onShotSimResultsEvent(shot); };
        driver->onRest = [this] { match().onEndShot(); };
    }
    // Builds a match of two stages and starts the first. The caller sets what is special to its
    // stage; ball groups and penalties are filled in here and replace what it put there. With a
    // progress, the player comes back to a stage he has already begun.
    void setUp(std::shared_ptr<PoolBattleStageConfig> stage,
               std::shared_ptr<const PoolBattleClientProgress> progress = nullptr) {
        const auto config = std::make_shared<BattleAdapterConfig>(scene());
        config->gameUI = &screen;
        setUpEngine("table/EngineBattle", config);

        const auto battle = std::make_shared<BattleConfig>();
        battle->id = "battle-1";
        const GameLayout::MPoolBall cueBall = ballAt(0, -0.5f, 0);
        // Rack "two" has targets 1 and 2, rack "three" has targets 3 to 5 and the exploding ball
        // 9. Apart from the cue ball no id occurs twice, so a shot such as 0-3 shows which rack it
        // needs.
        battle->gameLayouts["two"].layout.mPoolBalls = {cueBall, target(1, 0.2f, 0.3f), target(2, 0.6f, 0)};
        battle->gameLayouts["three"].layout.mPoolBalls = {cueBall, target(3, 0, -0.3f), target(4, 0.3f, 0.3f),
                                                          target(5, 0.6f, 0),
                                                          ballAt(9, -0.8f, 0.4f, {{ExplodingBall}})};
        // The ring lies exactly where ball 5 starts, so a test that doesn't want that ball to
        // score has to move it away.
        battle->gameLayouts["three"].layout.mTargetRings.emplace_back().position = {0.6f, 0, 0};
        // Tests name balls by id and rely on where they lie, so the layouts must not be shuffled.
        for (auto& [name, info] : battle->gameLayouts)
            info.layout.challengeMetaInfo.emplace().randomType = ChallengeMetaInfo::RandomType::NoRandomization;
        // Index 0 is "two" and index 1 is "three"; after the last group the first comes again. The
        // penalties differ so that a score tells them apart: a pot with a scratch gives 1 - 2 =
        // -1, a pot with an explosion 1 - 3 = -2.
        stage->ballGroups = {"two", "three"};
        stage->pointsLostForScratch = 2;
        stage->pointsLostForExplosion = 3;

        session = std::make_shared<BattleMatchSession>();
        session->battleConfig = battle;
        const auto division = std::make_shared<BattleConfig::DivisionConfig>();
        // One object serves as both stages, so startStage(1) begins a new stage under the same
        // rules.
        division->stages = {stage, stage};
        session->division = division;
        startStage(0, progress);
    }
    // The events go into the session before the manager gets it, and play starts only after
    // loading. It may be called again on the same engine once onStageStopPlay has ended the stage
    // before.
    void startStage(int stage, std::shared_ptr<const PoolBattleClientProgress> progress = nullptr) {
        const auto started = std::make_shared<BattleStageStartedEvent>();
        started->stageIndex = stage;
        if (progress) started->userClientState = std::make_shared<PoolBattleClientProgress>(*progress);
        // The 7 points and 4 attempts come from this row, not from the progress: the screen then
        // starts at 7, and the next shot is the fifth of the stage.
        if (progress) started->userLeaderboardRow = {.userId = "me", .rank = 1, .points = 7, .attemptsCount = 4};
        const auto input = std::make_shared<BattleStageInputStartedEvent>();
        input->inputEndTime = TimeUtil::now() + Duration::fromSeconds(90);
        session->receivedMatchEvents->insert(session->receivedMatchEvents->end(), {started, input});
        match().setGameModeDriver(&*driver);
        // The rack's name is taken inside the callback, since a look after the wait wouldn't show
        // whether the new rack came before the report.
        match().onStageLoaded(session, [this](const BattleShotReport& report) {
            reports.push_back(report);
            rackAtReport = rack();
        });
        match().onStageStartPlay();
        frames(2);
    }
    BattleGameManager& match() const { return manager<BattleGameManager>(); }
    std::string rack() const { return engine->poolBallsContainer->object().name; }
    // Until the next shot may be played.
    void playAll(const std::string& shot) {
        // Counted before the shot, so a report that arrives while playTold is still running isn't
        // missed. If none comes, the ASSERT leaves only this helper and the calling test goes on.
        const std::size_t before = reports.size();
        playTold(shot);
        ASSERT_TRUE(headless.runUntil([&] { return reports.size() > before; }));
    }

    Screen screen;
    std::shared_ptr<BattleMatchSession> session;
    std::vector<BattleShotReport> reports;
    std::string rackAtReport;
};

}  // namespace

TEST_F(BattleTest, ASearchEndsWithItsRack) {
    setUp(std::make_shared<SixBallChallengeStageConfig>());
    // The balls are reset while the search runs. It has to stop as cancelled; a search that merely
    // finished would fail the status check.
    const auto search = engine->aiManager->easiestPot(player());
    engine->resetBalls();
    ASSERT_TRUE(headless.runUntil([&] { return !search.isRunning(); }));
    EXPECT_EQ(search.status(), TaskStatus::cancelled);
}

TEST_F(BattleTest, AClearedRackIsReplacedBeforeTheReport) {
    setUp(std::make_shared<SixBallChallengeStageConfig>());
    EXPECT_EQ(screen.label, "Points");
    // The cue ball strikes ball 1, which drops into pocket 2. One of the two targets is left, so
    // the rack stays.
    playAll("0-1 1>2");
    EXPECT_EQ(rackAtReport, "two");
    EXPECT_EQ(reports[0].score, 1);
    EXPECT_EQ(reports[0].clientProgress.progressData->context.targetBallsRemaining(), 1);

    // Played without waiting for the report, to look into the pause before it. Ball 2 clears the
    // rack and the cue ball drops too. After 1.4 seconds the old rack still lies there; 0.2
    // seconds later both the new rack and the report have come.
    playTold("0-2 2>1 0>3");
    headless.run(1.4f);
    EXPECT_EQ(reports.size(), 1u);
    EXPECT_EQ(rack(), "two");
    EXPECT_FALSE(player()->canControlCueStick()) << "what he strikes now would roll on into the next rack";
    headless.run(0.2f);
    ASSERT_EQ(reports.size(), 2u);
    EXPECT_EQ(rackAtReport, "three");
    EXPECT_EQ(reports[1].score, 1 - 2);
    EXPECT_TRUE(reports[1].fouled);
    EXPECT_EQ(reports[1].clientProgress.currentBallGroupIndex, 1);
    // Pots add up across racks, while the progress data already describes the new rack: three
    // targets left, and five balls with the cue ball and ball 9.
    EXPECT_EQ(reports[1].clientProgress.pocketedBalls, 2);
    EXPECT_EQ(reports[1].clientProgress.progressData->context.targetBallsRemaining(), 3);
    EXPECT_EQ(reports[1].clientProgress.progressData->ballMechStates.size(), 5u);
    EXPECT_FALSE(engine->cueBall()->inPocket());
    playAll("0-3 3-9 3>1");
    EXPECT_EQ(reports[2].score, 1 - 3);
    // The three shots gave 1, then 1 - 2 = -1, then 1 - 3 = -2. The total is -2, so points may
    // fall below zero.
    EXPECT_EQ(screen.points, 1 - 1 - 2);
}

TEST_F(BattleTest, ARunIsWorthMoreAndMoreAcrossRacks) {
    const auto stage = std::make_shared<SixBallManiaStageConfig>();
    stage->pocketPoints = {.side = 30, .corner = 20};
    stage->pocketPointsIncr = {.side = 3, .corner = 2};
    stage->beastModePocketPointsIncr = {.side = 10, .corner = 5};
    stage->beastModeStreak = 3;
    setUp(stage);
    // The first two pots empty "two", the next two leave only ball 5 of "three". The run has to
    // survive the change of racks.
    for (const char* const shot : {"0-1 1>0", "0-2 2>0", "0-3 3>0", "0-4 4>0"}) playAll(shot);
    EXPECT_TRUE(driver->isBeastMode);
    playAll("0-5 5>0");
    std::vector<int> scores;
    for (const BattleShotReport& report : reports) scores.push_back(report.score);
    // The steps are the corner increments: 18, 20, 22 and 24 rise by 2, and the fifth pot, made in
    // beast mode, adds 5 to reach 29. The plain corner value of 20 is reached with the second pot.
    EXPECT_THAT(scores, ElementsAre(18, 20, 22, 24, 29));
    EXPECT_EQ(screen.streak, 5);
    // The fifth pot emptied "three", so ball 1 is on the table again. Touching it without a pot
    // ends both the run and beast mode.
    playAll("0-1");
    EXPECT_EQ(screen.streak, 0);
    EXPECT_FALSE(driver->isBeastMode);
}

TEST_F(BattleTest, OnTargetsEveryShotGetsAFreshRack) {
    const auto stage = std::make_shared<TargetChallengeStageConfig>();
    stage->ringPoints = {{0, 50}, {1, 20}};
    stage->shotsPerGroup = 2;
    const auto progress = std::make_shared<PoolBattleClientProgress>();
    progress->currentBallGroupIndex = 1;
    setUp(stage, progress);
    EXPECT_EQ(screen.points, 7);
    ASSERT_EQ(rack(), "three");
    const auto& ring = *engine->poolBallsContainer->object().getComponentsInChildren<TargetRingController>().front();
    // Ball 3 lies 0.01 beyond the edge of ring 0, so in ring 1 for 20 points. Ball 4 lies 0.01
    // from the centre, in ring 0 for 50. Ball 5 is taken off the target. That makes 70 points, two
    // hits and one bull's eye.
    engine->getBallById(3)->setPosition(ring.position() + Vec3{ring.getRingRadius(0) + 0.01f, 0.035f, 0});
    engine->getBallById(4)->setPosition(ring.position() + Vec3{0, 0.035f, 0.01f});
    engine->getBallById(5)->setPosition({-0.9f, 0.035f, 0});
    playAll("0-3");
    EXPECT_EQ(reports[0].score, 70);
    EXPECT_EQ(reports[0].bullsEyeCount, 1);
    EXPECT_EQ(reports[0].targetHitCount, 2);
    EXPECT_EQ(rackAtReport, "three") << "the fifth shot of the stage is the group's first";
    // The same group again, but laid anew: ball 5 was moved to x = -0.9 and is back on its side of
    // the table.
    EXPECT_GT(engine->getBallById(5)->position().x, 0);
    // The sixth shot is the second of its pair, so now the group changes.
    playAll("0-3");
    EXPECT_EQ(rackAtReport, "two");
}

TEST_F(BattleTest, AnInterruptedRackGoesOn) {
    setUp(std::make_shared<SixBallChallengeStageConfig>());
    playAll("0-1 1>2");
    // Goes through JSON and back as saved progress would, so a value lost on the way shows in the
    // checks below.
    const auto progress = std::make_shared<PoolBattleClientProgress>(
        fromJson<PoolBattleClientProgress>(toJson(reports[0].clientProgress)));
    destroy(&engine->object());
    frames();
    // Engine, session and stage are new, but the screen and the list of reports belong to the
    // fixture and stay. The next report is therefore reports[1].
    setUp(std::make_shared<SixBallChallengeStageConfig>(), progress);
    EXPECT_EQ(screen.points, 7);
    EXPECT_TRUE(engine->getBallById(1)->inPocket());
    playAll("0-2 2>1");
    // Only ball 2 was left, so one pot clears the rack, and the run of 1 from before the break
    // grows to 2.
    EXPECT_EQ(rackAtReport, "three");
    EXPECT_EQ(reports[1].clientProgress.consecutiveShotsMade, 2);
}

TEST_F(BattleTest, AShotEndsWithItsStage) {
    setUp(std::make_shared<SixBallChallengeStageConfig>());
    playTold("0-1 0-2 1>2 2>1");  // the next rack would come in a moment
    match().onStageStopPlay();
    startStage(1);
    // Longer than a change of racks takes. One left over from the stopped stage would have put
    // "three" on the table by now.
    headless.run(3);
    EXPECT_EQ(rack(), "two");

    NewCueStickController& cue = *player()->cueStickController;
    ShotInfo shot(player(), engine->cueBall()->position(), engine->getBallById(1)->position(), ShotType::Straight);
    shot.setShotImpulse(0.8f, true);
    cue.playShot(cue.getImpulse(shot));
    // The stage has to end in the middle of a simulated shot, so wait until the physics is under
    // way and let the balls roll for some frames.
    ASSERT_TRUE(headless.runUntil([&] { return engine->physicsManager->anyShotInProgress(); }));
    frames(20);
    match().onStageStopPlay();
    startStage(1);
    headless.run(15);
    // Covers both stopped stages, as the list is not emptied in between. The shot below then shows
    // that the new stage still counts its own.
    EXPECT_TRUE(reports.empty());
    EXPECT_EQ(screen.points, 0);
    playAll("0-1 1>2");
    EXPECT_EQ(reports[0].score, 1);
}

// With the balls on the table; none in a rack that is about to be replaced.
static std::string outcomeOf(const BattleShotReport& report, bool isRackKept) {
    // The whole outcome becomes one text, so a failed comparison prints both reports in full.
    const PoolBattleClientProgress& progress = report.clientProgress;
    std::string text = formatText("score {0}, pots {1}, foul {2}, on target {3}, in its middle {4}, ", report.score,
                                  report.pocketedBalls, report.fouled, report.targetHitCount, report.bullsEyeCount) +
                       formatText("run {0}, all pots {1}, group {2}, ", progress.consecutiveShotsMade,
                                  progress.pocketedBalls, progress.currentBallGroupIndex) +
                       toJson(report.shotStats);
    if (!isRackKept) return text;
    // A potted ball is written as a dash, so its position in the pocket isn't compared.
    for (const BallMechanicalData& ball : progress.progressData->ballMechStates)
        text +=
            ball.isInPocket() ? "-" : formatText("({0}, {1})", ball.position.to<Vec3>().x, ball.position.to<Vec3>().z);
    return text + toJson(progress.progressData->context);
}

TEST_F(BattleTest, AShotIsForeseenAsItIsReportedWhenTheBallsLieStill) {
    const auto mania = std::make_shared<SixBallManiaStageConfig>();
    mania->pocketPoints = {.side = 30, .corner = 20};
    const auto targets = std::make_shared<TargetChallengeStageConfig>();
    targets->ringPoints = {{0, 50}, {1, 20}};
    targets->shotsPerGroup = 2;
    std::optional<BattleShotReport> foreseen;
    // Replaces the callback set in the constructor, so it has to pass the records on itself before
    // it asks for the forecast.
    driver->onRecords = [&](const ShotSimResults& shot) {
        match().onShotSimResultsEvent(shot);
        if (!driver->isResting) foreseen = match().foreseeReport(shot);  // else the worker was slower than this clock
    };
    int compared = 0;
    const std::vector<std::shared_ptr<PoolBattleStageConfig>> stages = {std::make_shared<SixBallChallengeStageConfig>(),
                                                                        mania, targets};
    for (const auto& stage : stages) {
        setUp(stage);
        for (int shots = 0; shots < 40; ++shots) {
            // Otherwise a shot whose records come late would be compared with the forecast of an
            // earlier one.
            foreseen.reset();
            const std::size_t before = reports.size();
            // A full turn is about 6.283, so 6.3 covers every direction. The aim point below lies
            // one unit from the cue ball.
            const float angle = sharedRandom().range(0.0f, 6.3f), force = sharedRandom().range(0.2f, 1.0f);
            const Vec3 from = engine->cueBall()->position(), to = from + Vec3{std::cos(angle), 0, std::sin(angle)};
            NewCueStickController& cue = *player()->cueStickController;
            cue.playShot(cue.getImpulse(ShotInfo(player(), from, to, ShotType::Straight).setShotImpulse(force, true)));
            ASSERT_TRUE(headless.runUntil([&] { return reports.size() > before; }, 6000));
            if (foreseen) {
                // A forecast without progress data means that the rack will be replaced. The
                // report then describes the new rack, so the balls are left out of both texts.
                const bool isRackKept = foreseen->clientProgress.progressData != nullptr;
                ASSERT_EQ(outcomeOf(*foreseen, isRackKept), outcomeOf(reports.back(), isRackKept)) << shots;
                ++compared;
            }
            frames(2);
        }
        destroy(&engine->object());
        frames();
    }
    // Three stages of 40 shots make 120. More than half must have been compared, or the test could
    // pass without showing much.
    EXPECT_GT(compared, 60);
}

TEST_F(BattleTest, PlaysItselfUntilTheTimeIsUp) {
    setUp(std::make_shared<SixBallChallengeStageConfig>());
    int racks = 0;
    while (screen.timer != "00:00" && !HasFailure()) {
        const std::size_t before = reports.size();
        playBestShot();
        headless.runUntil([&] { return reports.size() > before; });
        // A context without shots belongs to a rack that was just laid, so this counts the changes
        // of racks.
        racks += reports.back().clientProgress.progressData->context.numShots() == 0;
        frames(2);
        // Ends the test if the clock never reaches zero.
        ASSERT_LT(reports.size(), 100u);
    }
    match().onStageStopPlay();
    EXPECT_EQ(screen.timer, "Time’s up!");
    EXPECT_GE(racks, 3);
    EXPECT_EQ(screen.points, match().points());
    const std::size_t reported = reports.size();
    // The stage is over, so this shot must bring no further report, even after 3 seconds.
    playTold("0|1");
    headless.run(3);
    EXPECT_EQ(reports.size(), reported) << "a late shot doesn't count";
}
