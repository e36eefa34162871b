// Played shots, from the strike until the balls rest.
#include "engine/audio/Audio.h"
#include "engine/base/Exception.h"
#include "game/table/modes/PoolGameSettings.h"
#include "game/table/modes/Relayed.h"
#include "game/table/physics/NoStopForce.h"
#include "game/table/rules/eightball/AightRuzuDuzuPlayer.h"
#include "tests/game/table/physics/TableTest.h"

using testing::Contains;
using testing::ElementsAre;
using testing::Not;

namespace {

// Plays shots from the strike until rest and checks events, final places, pace and sounds. One
// SimConfig goes two ways: startShotSimulation has a worker compute the results, and
// playShotSimulation shows them frame by frame and raises the events. The fixture listens to the
// table and writes a line for each event into one shared list, in the order of arrival. Results
// are there once the workers have finished and a frame has passed, which can be long before the
// balls rest.
class ShotTest : public TableTest {
protected:
    ShotTest() {
        // The listeners below take copies of these two helpers, since the locals are gone when the
        // constructor ends.
        const auto add = [this](const std::string& line) { events.push_back(line); };
        const auto name = [](const BallListener& ball) { return std::to_string(ball.poolBall->id); };
        table->OnStartShot.add(*table, [=](const auto&) { add("the shot starts"); });
        table->OnEndShot.add(*table, [=](const auto&) { add("the shot ends"); });
        table->OnBallStartMove.add(*table, [=](BallListener& ball, Vec3, Vec3, Vec3) { add(name(ball) + " moves"); });
        table->OnBallStopMove.add(*table, [=](BallListener& ball) { add(name(ball) + " rests"); });
        table->OnBallHitBall.add(
            *table, [=](BallListener& ball, BallListener& other, Vec3) { add(name(ball) + " hits " + name(other)); });
        table->OnBallHitRail.add(
            *table, [=](BallListener& ball, int rail) { add(name(ball) + " hits rail " + std::to_string(rail)); });
        table->OnBallHitPocket.add(*table, [=](BallListener& ball, PocketListener& pocket) {
            add(name(ball) + " falls into pocket " + std::to_string(pocket.id));
        });
        table->onBallJumpOutOfTable.add(*table, [=](BallListener& ball) { add(name(ball) + " leaves the table"); });
        table->beforeApplyingExternalForce.add(*table, [=](auto&, auto&, float, auto&) { add("a trap pushes"); });
    }
    std::vector<std::string> events;
};

}  // namespace

// Two balls follow each other into the same pocket, which shows the whole order of events, from
// the first strike to the end.
TEST_F(ShotTest, TellsWhatHappensInItsOrder) {
    putBalls({onCloth(0.3f, 0.1f), onCloth(0.8f, 0.4f)});
    const auto simConfig = shot(strike(0.795f, 0.4f, 0.4f));
    const auto results = table->startShotSimulation(simConfig);
    ASSERT_TRUE(table->playShotSimulation(simConfig));
    // The start is told at once, before there is a result to play.
    EXPECT_THAT(events, ElementsAre("the shot starts"));
    headless.finishWorkers();
    frames();
    ASSERT_EQ(results.status(), TaskStatus::finished);
    EXPECT_TRUE(table->anyShotInProgress()) << "the results come before the balls rest";
    ASSERT_TRUE(runUntilTheBallsRest());
    // A potted ball also comes to rest, after its fall into the pocket. The end of the shot waits
    // for the last ball.
    EXPECT_THAT(events, ElementsAre("the shot starts", "0 moves", "0 hits 1", "1 moves", "1 hits rail 1",
                                    "1 hits rail 2", "1 falls into pocket 2", "1 rests", "0 hits rail 1",
                                    "0 hits rail 2", "0 falls into pocket 2", "0 rests", "the shot ends"));
}

// Plays a recorded break and compares the scene with the computed results: what is shown must end
// exactly where the simulation did.
TEST_F(ShotTest, ABreakEndsInTheScene) {
    const RecordedShot recorded = RecordedShot::read("break-medium");
    putBalls(recorded);
    const auto simConfig = shot(recorded.impulse);
    const auto running = table->startShotSimulation(simConfig);
    ASSERT_TRUE(table->playShotSimulation(simConfig));
    ASSERT_TRUE(runUntilTheBallsRest());
    const ShotSimResults& results = *running.toPromise().value();
    for (std::size_t i = 0; i < balls.size(); i++) {
        SCOPED_TRACE(i);
        const BallMechanicalData& expected = results.ballsStateAfterShot[i];
        EXPECT_EQ(balls[i]->inPocket(), expected.isInPocket());
        // A potted ball drops out of sight in the scene, so only its being in the pocket can be
        // compared.
        if (expected.isInPocket()) continue;
        EXPECT_EQ(balls[i]->position(), expected.position.to<Vec3>());
        // The simulated rotation need not have length 1, so it is normalized before the angle is
        // taken.
        EXPECT_EQ(angle(balls[i]->transform().rotation(), normalize(expected.rotation.to<Quat>())), 0);
    }
}

TEST_F(ShotTest, WhatSpinsLongIsBelievedByAnotherTable) {
    putBalls({onCloth(-0.9f, 0)});
    const auto results = table->startShotSimulation(shot(strike(1, 0, 0.8f)));
    headless.finishWorkers();
    frames();
    const BallMechanicalData after = results.toPromise().value()->ballsStateAfterShot.front();
    // A squared length over 4 means that the quaternion has grown to more than twice its unit
    // length. A check that insisted on unit length would refuse an honest shot.
    EXPECT_GT(dot(after.rotation.to<Quat>(), after.rotation.to<Quat>()), 4);
    EXPECT_TRUE(Relayed::isPlausible(after));
}

// Runs the shots of two players at once and ends them in different ways: by force, by cancelling
// and by failure. In no case may the end of a shot be told.
TEST_F(ShotTest, AStoppedOrFailedShotEndsWithoutAWord) {
    const PhysicsManager::Player ann = std::make_shared<AightRuzuDuzuPlayer>(0),
                                 bob = std::make_shared<AightRuzuDuzuPlayer>(1);
    putBalls({onCloth(-0.5f, 0), onCloth(0.5f, 0.3f)});
    // Returns while the shot is still being played: three frames are enough to begin, not to
    // finish.
    const auto play = [&](const std::shared_ptr<SimConfig>& simConfig) {
        const auto results = table->startShotSimulation(simConfig);
        EXPECT_TRUE(table->playShotSimulation(simConfig));
        headless.finishWorkers();
        frames(3);
        return results;
    };
    const auto ofAnn = shot(strike(0, 0.5f, 0.5f), ann), ofBob = shot(strike(0, -0.5f, 0.5f), bob);
    const auto first = play(ofAnn), second = play(ofBob);
    // Stops only the shot of this player. The other one must stay in the list of live shots.
    table->forceStopMove(ann);
    EXPECT_THAT(table->liveShots(), ElementsAre(ofBob));
    EXPECT_TRUE(table->shotInProgress(bob.get()) && !table->shotInProgress(ann.get()));
    EXPECT_FALSE(balls[0]->listener->inMove());
    // Cancelling goes through the config, and the table gets two frames to notice it.
    ofBob->cancelSim();
    frames(2);
    EXPECT_FALSE(table->anyShotInProgress());

    // Without a ball to strike the simulation fails.
    const auto results = play(makeOwner<SimConfig>(ann, std::vector<Ref<PoolBall>>(), FImpulse(), nullptr, true));
    EXPECT_EQ(results.status(), TaskStatus::failed);
    // Takes up the failure with an empty handler, as it is expected here.
    results.toPromise().fail(*table, [] {}).done();
    EXPECT_FALSE(table->anyShotInProgress());
    EXPECT_THAT(events, Not(Contains("the shot ends")));
    // A shot that was stopped is over for good and is not played a second time.
    EXPECT_FALSE(table->playShotSimulation(ofAnn));
}

// A listener that throws must not keep the playback from reaching its end.
TEST_F(ShotTest, WhoeverFailsToListenDoesNotHoldUpTheShot) {
    putBalls({onCloth(-0.5f, 0), onCloth(0, 0)});
    table->OnBallHitBall.add(*table, [](auto&, auto&, Vec3) { throw Exception("no crowd to cheer"); });
    const auto simConfig = shot(strike(0, 0, 0.1f));
    table->startShotSimulation(simConfig).forget();
    table->playShotSimulation(simConfig);
    EXPECT_TRUE(runUntilTheBallsRest());
    EXPECT_EQ(events.back(), "the shot ends");
    // The exception is not lost: it is collected once, for the one hit between the two balls.
    EXPECT_EQ(headless.takeFailures().size(), 1u);
}

TEST_F(ShotTest, SlowMotionIsSmooth) {
    createObject("Settings")->addComponent<PoolGameSettings>();  // shots are played faster than in real time
    putBalls({onCloth(-0.5f, 0)});
    const auto simConfig = shot(strike(0, 0.1f, 0.3f));
    EXPECT_GT(simConfig->playbackSpeed, 1.5f);
    table->startShotSimulation(simConfig).forget();
    headless.finishWorkers();
    frames();
    // Measures the way of the ball in one frame, so each call also moves the game on by a frame.
    const auto wayInOneFrame = [&] {
        const Vec3 before = balls[0]->position();
        frames();
        return distance(before, balls[0]->position());
    };
    table->playShotSimulation(simConfig);
    frames(5);
    // The way at normal speed is the unit for what follows. It has to be measured before the
    // pause.
    const float normal = wayInOneFrame();
    simConfig->setSimStatus(SimConfig::SimStatus::PAUSE);
    EXPECT_EQ(wayInOneFrame(), 0);
    simConfig->setSimStatus(SimConfig::SimStatus::EASE_FROM_SLOW_TO_NORMAL_MOTION);
    frames();
    for (int i = 0; i < 20; i++) {
        const float way = wayInOneFrame() / normal;
        // At 60 frames a second a normal frame gives 1. If the clock runs at half speed, deltaTime
        // is 1/120 and the ball should cover 0.5 of its normal way.
        EXPECT_NEAR(way, gameClock().deltaTime() * 60, 0.11) << "a tenth of a report, or two";
    }
    // By now the easing is over: the status has gone back to playing by itself and the clock runs
    // at full speed.
    headless.run(1.1f);
    EXPECT_TRUE(simConfig->isPlayingSim());
    EXPECT_EQ(gameClock().timeScale, 1);
    ASSERT_TRUE(runUntilTheBallsRest());
    EXPECT_EQ(events.back(), "the shot ends");
}

// When the cue ball reaches the trap, the playback first stands still and only then applies the
// push.
TEST_F(ShotTest, ATrapHoldsTheTableBeforeItPushes) {
    putBalls({onCloth(-0.5f, 0), onCloth(0.1f, 0)});
    const auto simConfig = shot(strike(0, 0.001f, 0.06f));
    simConfig->miscForces = SimConfig::convertToSimMiscForce({NoStopForce({0, 0, 0}, 0.6f)});
    table->startShotSimulation(simConfig).forget();
    table->playShotSimulation(simConfig);
    headless.finishWorkers();
    // Reading the last line is possible from the start, because playShotSimulation has already
    // told the beginning of the shot.
    ASSERT_TRUE(headless.runUntil([&] { return events.back() == "a trap pushes"; }));
    const Vec3 held = balls[0]->position();
    // Nearly a second passes without any movement, though the shot is still in progress.
    headless.run(0.9f);
    EXPECT_EQ(balls[0]->position(), held);
    ASSERT_TRUE(runUntilTheBallsRest());
    // The push came after the pause, so the ball rests somewhere else.
    EXPECT_NE(balls[0]->position(), held);
}

TEST_F(ShotTest, TheHardestBlowsSoundFirst) {
    putBalls({onCloth(-0.5f, 0), onCloth(0, 0), onCloth(0.2f, 0), onCloth(0.4f, 0), onCloth(0.6f, 0)});
    const auto simConfig = shot(strike(0, 0, 0.1f));
    table->startShotSimulation(simConfig).forget();
    table->playShotSimulation(simConfig);
    for (int i = 0; i < 5; i++) {
        // The speeds are 0.1, 0.2, 0.9, 0.4 and 0.5. Balls 2, 4 and 3 thus strike hardest, in this
        // order, although ball 3 reports before ball 4.
        balls[i]->listener->body().linearVelocity.x = Fix64(0.1f * static_cast<float>(i == 2 ? 9 : i + 1));
        balls[i]->OnState(BallState::HitBall);
    }
    // The blows are reported within one frame and heard after it, so they can be ranked first.
    frames();
    std::vector<std::string> heard;
    for (const PlayedClip& clip : gameAudio().played()) heard.push_back(clip.name);
    EXPECT_THAT(heard, ElementsAre("ball_02", "ball_04", "ball_03")) << "and three at most";
}

// The only ball goes straight into the pocket, so its fall and the end of the shot come close
// together. The sound must not be lost with the shot.
TEST_F(ShotTest, APotThatEndsTheShotIsHeard) {
    putBalls({onCloth(0.8f, 0.4f)});
    // The fixture only writes the event down, so the ball is told here that it entered the pocket.
    table->OnBallHitPocket.add(*table,
                               [](BallListener& ball, auto&) { ball.poolBall->OnState(BallState::EnterInPocket); });
    const auto simConfig = shot(strike(1.1f, 0.55f, 0.2f));
    table->startShotSimulation(simConfig).forget();
    table->playShotSimulation(simConfig);
    ASSERT_TRUE(runUntilTheBallsRest());
    ASSERT_TRUE(balls[0]->inPocket());
    // The sound may come a little after the end of the shot, so some time is allowed before
    // counting.
    headless.run(0.3f);
    // With a single ball there are no blows between balls, and the one clip is that of the pot.
    ASSERT_EQ(gameAudio().played().size(), 1u);
}
