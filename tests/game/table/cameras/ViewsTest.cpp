// Which view a match shows when, on the real table.
#include "engine/graphics/Camera.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "engine/rig/CameraRig.h"
#include "engine/scene/Transform.h"
#include "game/table/cameras/CueBallCameraSequence.h"
#include "game/table/cameras/FlybyCameraSequence.h"
#include "game/table/cameras/FlybyCoordinator.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/cameras/PoolCameraUtils.h"
#include "game/table/cameras/SpecialEffectCameraSequence.h"
#include "game/table/cameras/TargetBallCameraSequence.h"
#include "game/table/cameras/TutorialFlybyCameraSequence.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/SimConfig.h"
#include "tests/game/table/driver/TableMatch.h"

namespace {

class ViewsTest : public TableMatch {
protected:
    // Brings a match to the aiming phase of a turn. Mode, ball in hand and break are written
    // before setRelaventCamera, which chooses the view by them, and the second afterwards lets the
    // camera arrive.
    void startMatch(CamMode mode, bool isBreak = false) {
        setUp("table/Engine8Ball", "match-1");
        EXPECT_EQ(view(), "TopView");
        startTurn();
        cameras().setCamMode(mode);
        engine->gameState()->cueBallInHand = false;
        engine->gameState()->setInBreak(isBreak);
        engine->setRelaventCamera().done();
        headless.run(1);
    }
    // The elevation is set first because the impulse is built from the slider's direction, which
    // it tilts.
    void strike(float power, float elevation = 0) {
        cue().setCueAngle(elevation, false);
        cue().playShot(cue().getPlayerImpulse(cue().cueSlider->forward(), cue().cueStickShotPoint(), power));
    }

    static PoolCameraManager& cameras() { return *PoolCameraManager::instance(); }
    static NewCueStickController& cue() { return *RuzuDuzuPlayer::currentPlayer()->cueStickController; }
    static std::string view() { return cameras().CurrentCameraSequence()->object().name; }
};

// Upright windows from narrow to wide: 450 x 975 has an aspect of 0.46, 540 x 960 of 0.56 and 720
// x 960 of 0.75.
constexpr std::pair<int, int> screens[] = {{540, 960}, {450, 975}, {720, 960}};

bool isSeen(Vec3 place) { return PoolCameraUtils::isInView(*PoolCameraManager::instance()->gameCamera(), place); }

}  // namespace

TEST_F(ViewsTest, EveryPhaseHasItsView) {
    struct Case {
        CamMode mode;
        std::string aiming, breaking, watching;
    };
    // Hybrid is the mixed row: it aims from above as TwoD does, but watches the shot as ThreeD
    // does. Whether it is the break makes no difference while aiming, only after the strike.
    const Case cases[] = {{CamMode::TwoD, "TopView", "TopView", "TopView"},
                          {CamMode::ThreeD, "CueBallView", "BreakView", "WatchView"},
                          {CamMode::Hybrid, "TopView", "BreakView", "WatchView"}};
    for (const Case& each : cases) {
        SCOPED_TRACE(static_cast<int>(each.mode));
        for (const bool isBreak : {true, false}) {
            startMatch(each.mode, isBreak);
            EXPECT_EQ(view(), each.aiming);
            strike(0.4f);
            headless.run(0.8f);
            EXPECT_EQ(view(), isBreak ? each.breaking : each.watching);
            tearDown();
        }
        startMatch(each.mode);
        // Full power with the cue raised by 60 degrees makes a jump shot, which has its own view
        // in each mode, even in TwoD. The view is there directly after the strike, before a frame
        // has run.
        strike(1, 60);
        EXPECT_EQ(view(), "JumpView");
        headless.run(0.3f);
        EXPECT_EQ(view(), "JumpView") << "the playback has started";
        tearDown();
    }
}

TEST_F(ViewsTest, WhoeverLeavesTheJumpViewLetsTheBallsRoll) {
    // Leaves the view at once, after about a frame, and at 0.5 s, when the playback is already
    // running.
    for (const float after : {0.f, 0.02f, 0.5f}) {
        SCOPED_TRACE(after);
        startMatch(CamMode::ThreeD);
        strike(1, 60);
        if (after > 0) headless.run(after);
        cameras().setActiveCameraSequence(true).done();
        // The jump view holds the playback back by this flag. If it stayed set after an early
        // exit, the balls would never come to rest and the wait below would run out.
        EXPECT_FALSE(cue().currentSimConfig->pausePlayingSim());
        EXPECT_TRUE(headless.runUntil([&] { return driver->isResting; }, 6000));
        tearDown();
    }
}

TEST_F(ViewsTest, TheFineAimEndsWhereItBegan) {
    startMatch(CamMode::ThreeD);
    cue().hideCueStick(false, true).forget();
    headless.run(0.5f);
    ASSERT_TRUE(cameras().toggleAimView(Pivot::TargetBall));
    EXPECT_EQ(view(), "TargetBallView");
    EXPECT_TRUE(cameras().camUsageInfo.usedZoom);
    // Changing to the pivot in use is refused, whereas toggling it a second time is accepted and
    // leads back to the cue ball.
    EXPECT_FALSE(cameras().changeTargetCamPivot(Pivot::TargetBall)) << "it is there already";
    headless.run(1);
    ASSERT_TRUE(cameras().toggleAimView(Pivot::TargetBall));
    EXPECT_EQ(view(), "CueBallView");
    // The lock refuses the same call that succeeded twice above.
    cameras().lockAimMode = true;
    EXPECT_FALSE(cameras().toggleAimView(Pivot::TargetBall));
}

TEST_F(ViewsTest, TheFlightLastsThreeSecondsOrUntilATap) {
    setUp("table/Engine8Ball", "match-1");
    for (const bool isTapped : {false, true}) {
        cameras().playFlyBy(find("/Flyby").getComponent<FlybyCoordinator>()).done();
        // Fetched after playFlyBy in each round, so that it belongs to the flight that has just
        // begun.
        const Promise<> over = cameras().getCameraSequence<FlybyCameraSequence>()->onCompletingPath();
        headless.run(1);
        EXPECT_TRUE(over.isPending());
        if (isTapped) {
            gameInput().touch(1, Screen::size() / 2);
            frames(2);
        } else {
            // Together with the second above this makes 2.9 s, just short of the end; the 0.2 s
            // below carry it past three seconds. The tapped flight has to be over two frames after
            // the touch.
            headless.run(1.9f);
        }
        EXPECT_EQ(over.isPending(), !isTapped);
        headless.run(0.2f);
        EXPECT_FALSE(over.isPending());
        // Leaves the flyby, so that the second round starts from an ordinary view again.
        cameras().setActiveCameraSequence(true).done();
        headless.run(1);
    }
}

TEST_F(ViewsTest, AnOrdinaryPotIsAimedWithBallAndPocketInThePicture) {
    struct Pot {
        float toBall, cut, toPocket;
    };
    startMatch(CamMode::ThreeD);
    // Points from the pocket into the table. Each pot is laid out backwards along it: first the
    // ball, then the cue ball.
    const Vec3 pocket = engine->getPocket(2)->pocketCenter(), back = normalize(Vec3{-1, 0, -0.6f});
    for (const auto& [width, height] : screens)
        for (const Pot pot : {Pot{1, 0, 0.8f}, {0.4f, 30, 1.2f}, {0.5f, -45, 0.6f}, {0.2f, 60, 0.4f}}) {
            Screen::setResolution(width, height, false);
            const Vec3 ball = Vec3{pocket.x, 0.035f, pocket.z} + back * pot.toPocket;
            // The cut turns the cue ball's way about the vertical. With Pot{1, 0, 0.8f} the ball
            // lies 0.8 from the pocket and the cue ball 1 further back on the same line; with a
            // cut of 30 the cue ball stands 30 degrees off that line.
            const Vec3 way = angleAxis(pot.cut, Vec3::up()) * -back;
            engine->cueBall()->setPosition(ball - way * pot.toBall);
            // The cue ball was moved directly, so the cue's pivot has to be brought to it before
            // aiming.
            cue().updateCuePivotPosition();
            cue().aimTowardsDir(way).forget();
            // The aim comes from code and not from a finger, so the sequence is told of the change
            // here and then given time to swing round.
            cameras().getCameraSequence<CueBallCameraSequence>()->onChangingAimDirection();
            headless.run(1.5f);
            EXPECT_TRUE(isSeen(engine->cueBall()->position()) && isSeen(ball) && isSeen(pocket))
                << "cut by " << pot.cut << " at " << width << " x " << height;
        }
}

TEST_F(ViewsTest, AWatchedShotKeepsItsBallsInViewAlsoWhenTheWindowChanges) {
    for (const bool isBreak : {true, false})
        for (const auto& [width, height] : screens) {
            // The shot starts in a wide window and gets its upright one 1.2 s later, so the view
            // has to fit the balls anew while they roll.
            Screen::setResolution(1280, 720, false);
            startMatch(CamMode::ThreeD, isBreak);
            strike(1);
            headless.run(1.2f);
            Screen::setResolution(width, height, false);
            int lost = 0;
            // The condition doubles as the check: each call runs a frame and adds one for every
            // ball outside the picture, so lost counts balls times frames. Pocketed balls are left
            // out.
            headless.runUntil(
                [&] {
                    frames();
                    for (const auto& ball : engine->poolBalls) lost += !ball->inPocket() && !isSeen(ball->position());
                    return driver->isResting;
                },
                6000);
            EXPECT_EQ(lost, 0) << width << " x " << height << (isBreak ? ", the break" : "");
            tearDown();
        }
}

TEST_F(ViewsTest, TheTutorialsFlightGoesOnWithTheTableInView) {
    setUp("table/Engine8Ball", "match-1");
    cameras().cutToCamera<TutorialFlybyCameraSequence>().done();
    // Long enough to show that the flight doesn't stop by itself; the camera must still be moving
    // two seconds later, with the table's centre in view.
    headless.run(20);
    const Vec3 before = cameras().getCameraTransform()->position();
    headless.run(2);
    EXPECT_NE(cameras().getCameraTransform()->position(), before);
    EXPECT_TRUE(isSeen({}));
}

TEST_F(ViewsTest, TheOpponentsTableIsWatchedFromAboveWithoutTheOwnBalls) {
    startMatch(CamMode::ThreeD);
    cameras().enableWatchModeCamera(true);
    frames(4);
    const Camera& camera = *cameras().opponentCamera();
    // The watching camera has to be the last of all cameras.
    EXPECT_EQ(Camera::all().back(), &camera);
    for (int id = 0; id < 6; ++id)
        EXPECT_TRUE(PoolCameraUtils::isInView(camera, engine->getPocket(id)->pocketCenter()));
    EXPECT_TRUE(camera.cullingMask & GameLayers::Hidden_Balls_Layer_Mask);
    // The own balls are left out by their layer, read from the cue ball's renderer, while the
    // layer of hidden balls is included.
    EXPECT_FALSE(camera.cullingMask & maskOf(engine->cueBall()->getComponentInChildren<Renderer>()->object().layer));
}
