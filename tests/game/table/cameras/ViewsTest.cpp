// Which view a match shows when, on the real table.
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "engine/rig/CameraRig.h"
#include "engine/scene/Transform.h"
#include "game/table/cameras/FlybyCameraSequence.h"
#include "game/table/cameras/FlybyCoordinator.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/cameras/SpecialEffectCameraSequence.h"
#include "game/table/cameras/TargetBallCameraSequence.h"
#include "game/table/physics/SimConfig.h"
#include "tests/game/table/driver/TableMatch.h"

namespace {

class ViewsTest : public TableMatch {
protected:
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
    void strike(float power, float elevation = 0) {
        cue().setCueAngle(elevation, false);
        cue().playShot(cue().getPlayerImpulse(cue().cueSlider->forward(), cue().cueStickShotPoint(), power));
    }

    static PoolCameraManager& cameras() { return *PoolCameraManager::instance(); }
    static NewCueStickController& cue() { return *RuzuDuzuPlayer::currentPlayer()->cueStickController; }
    static std::string view() { return cameras().CurrentCameraSequence()->object().name; }
};

}  // namespace

TEST_F(ViewsTest, EveryPhaseHasItsView) {
    struct Case {
        CamMode mode;
        std::string aiming, breaking, watching;
    };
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
        strike(1, 60);
        EXPECT_EQ(view(), "JumpView");
        headless.run(0.3f);
        EXPECT_EQ(view(), "JumpView") << "the playback has started";
        tearDown();
    }
}

TEST_F(ViewsTest, WhoeverLeavesTheJumpViewLetsTheBallsRoll) {
    for (const float after : {0.f, 0.02f, 0.5f}) {
        SCOPED_TRACE(after);
        startMatch(CamMode::ThreeD);
        strike(1, 60);
        if (after > 0) headless.run(after);
        cameras().setActiveCameraSequence(true).done();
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
    EXPECT_FALSE(cameras().changeTargetCamPivot(Pivot::TargetBall)) << "it is there already";
    headless.run(1);
    ASSERT_TRUE(cameras().toggleAimView(Pivot::TargetBall));
    EXPECT_EQ(view(), "CueBallView");
    cameras().lockAimMode = true;
    EXPECT_FALSE(cameras().toggleAimView(Pivot::TargetBall));
}

TEST_F(ViewsTest, TheFlightLastsThreeSecondsOrUntilATap) {
    setUp("table/Engine8Ball", "match-1");
    for (const bool isTapped : {false, true}) {
        cameras().playFlyBy(find("/Flyby").getComponent<FlybyCoordinator>()).done();
        const Promise<> over = cameras().getCameraSequence<FlybyCameraSequence>()->onCompletingPath();
        headless.run(1);
        EXPECT_TRUE(over.isPending());
        if (isTapped) {
            gameInput().touch(1, Screen::size() / 2);
            frames(2);
        } else {
            headless.run(1.9f);
        }
        EXPECT_EQ(over.isPending(), !isTapped);
        headless.run(0.2f);
        EXPECT_FALSE(over.isPending());
        cameras().setActiveCameraSequence(true).done();
        headless.run(1);
    }
}
