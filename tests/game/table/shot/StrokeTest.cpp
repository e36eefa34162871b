// From the finger on the power slider to the ball that rolls.
#include "engine/canvas/EventSystem.h"
#include "engine/canvas/Slider.h"
#include "game/table/shot/CueStickAnimator.h"
#include "game/table/shot/DraggableShotSlider.h"
#include "tests/game/table/shot/HandTest.h"

namespace {

// Follows a stroke from the numbers of the cue, through the pull on the power slider, to the ball
// that rolls and the result that is published. The first test reckons strikes directly, without
// playing them. PowerTest then adds the slider, and its tests pull it with a finger and either let
// go or lose the finger in some other way. A shot begins with the release, while the ball moves
// some frames later, so the tests ask separately whether the cue is in a shot and whether the
// table is.
TEST_F(HandTest, CueSpinElevationAndPowerMakeTheStrike) {
    struct Case {
        const char* what;
        float cuePower;
        bool isBreak;
        float elevation;
        Vec2 spin;
        float pull;
        // The speed that the impulse gives the cue ball, its length divided by the ball's mass.
        float speed, spinPower;
    };
    // A full pull gives 4.1 with cue power 0 and 6.2 with 100; half a pull halves it to 3.1, and
    // the break multiplies it by 1.4 to 8.68. Lifting the cue to 30 degrees leaves about 5.52,
    // while one degree more drops it to about 5.04 and the spin power from 0.45 to 0.25.
    const Case cases[] = {
        {"weakest cue", 0, false, 0, {}, 1, 4.1f, 0.45f},
        {"strongest cue", 100, false, 0, {}, 1, 6.2f, 0.45f},
        {"half the power", 100, false, 0, {}, 0.5f, 3.1f, 0.45f},
        {"break", 100, true, 0, {}, 1, 8.679999f, 0.45f},
        {"lifted to 30 degrees", 100, false, 30, {}, 1, 6.2f * (1 - 0.3286f / 3), 0.45f},
        {"a little more", 100, false, 31, {}, 1, 6.2f * 0.81262f, 0.25f},
        {"upright", 100, false, 90, {}, 1, 6.2f * 0.6714f, 0.55f},
        {"on top of the ball", 100, false, 0, {0, 1}, 1, 6.2f, 0.225f},
        {"below the middle", 100, false, 0, {0, -0.5f}, 1, 6.2f, 0.45f},
    };
    start({onCloth(-0.5f, 0), onCloth(0.3f, 0)});
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        // Each case sets the break, the cue, the spin and the elevation anew, so nothing is left
        // over from the one before.
        state().setInBreak(each.isBreak);
        cue().applyCueStickParameters(each.cuePower, 100, 100);
        cue().setShotPointPosition(each.spin, false);
        cue().setCueAngle(each.elevation, false);
        const FImpulse strike =
            cue().getPlayerImpulse(cue().cueSlider->forward(), cue().cueStickShotPoint(), each.pull);
        const Vec3 impulse = strike.impulse.to<Vec3>();
        EXPECT_NEAR(length(impulse) / PhysicsManager::cueBallMass(), each.speed, 1e-3f);
        // The angle is in degrees and measured from +x, the direction of the aim. It must equal
        // the elevation.
        EXPECT_NEAR(angle(impulse, {1, 0, 0}), each.elevation, 0.05f);
        EXPECT_LE(impulse.y, 1e-6f) << "a lifted cue strikes downwards";
        EXPECT_NEAR(static_cast<float>(strike.shotSpinPower), each.spinPower, 1e-3f);
        // The strike has to touch the surface of the ball, one radius from its centre, whatever
        // the spin and elevation.
        EXPECT_NEAR(distance(strike.shotPoint(), engine->cueBall()->position()), 0.035f, 1e-5f);
    }
}

class PowerTest : public HandTest {
protected:
    // The slider is made after start, because it is bound to the cue of the player at the turn.
    void startWithSlider() {
        start({onCloth(-0.5f, 0), onCloth(0.3f, 0)});
        slider = &control<DraggableShotSlider>("PowerSlider");
        cue().setUIForceSlider(*slider);
        cue().enableUISlider(true);
    }
    // In shares of a full pull.
    void pull(float way) {
        // Turns the height of the slider into pixels of the screen, then moves down by the wanted
        // share of it. The finger stays down, so the caller decides how the pull ends.
        const auto& full = static_cast<const RectTransform&>(slider->slider->transform());
        const Vec2 from = screenPosition(full);
        const float pixels = full.rect().height * canvas->getComponent<Canvas>()->scaleFactor();
        gameInput().touch(1, from);
        frames(2);
        gameInput().moveTouch(1, from - Vec2{0, pixels * way});
        frames(2);
    }
    Ref<DraggableShotSlider> slider;
};

TEST_F(PowerTest, AFullPullIsAsLongAsTheSliderAndTheCueFollows) {
    startWithSlider();
    const Vec3 atRest = cue().cueSlider->position();
    pull(0.5f);
    EXPECT_NEAR(slider->slider->value(), 0.5f, 0.01f);
    // Half a pull draws the cue back by 0.15, against the aim along +x.
    EXPECT_NEAR(atRest.x - cue().cueSlider->position().x, 0.15f, 0.005f);
}

TEST_F(PowerTest, AReleaseNearTheStartDoesNotShoot) {
    startWithSlider();
    // The value that shoots comes last, as it leaves a shot under way.
    for (const auto& [value, shoots] : {std::pair(0.02f, false), std::pair(0.03f, true)}) {
        pull(0.5f);
        // Sets the value directly with the finger still down, so the limit between 0.02 and 0.03
        // is met without rounding from pixels.
        slider->slider->setValue(value);
        gameInput().releaseTouch(1);
        frames(2);
        EXPECT_EQ(cue().inShot(), shoots) << value;
    }
    ASSERT_TRUE(headless.runUntil([&] { return table->anyShotInProgress(); }));
}

TEST_F(PowerTest, OnlyAMeantReleaseOfThePullingFingerShoots) {
    startWithSlider();
    const Vec2 middle = screenPosition(static_cast<const RectTransform&>(slider->slider->transform()));
    pull(0.5f);
    // A second finger touches and leaves the slider while the first still pulls. Neither the shot
    // nor the value may answer to it.
    gameInput().touch(2, middle);
    frames(2);
    gameInput().releaseTouch(2);
    frames(2);
    EXPECT_FALSE(cue().inShot()) << "another finger";
    EXPECT_NEAR(slider->slider->value(), 0.5f, 0.01f);
    // The pull ends without a release: no shot, and the slider goes back to 0.
    gameInput().cancelTouch(1);
    frames(2);
    EXPECT_FALSE(cue().inShot()) << "the system took the finger";
    EXPECT_EQ(slider->slider->value(), 0);

    gameInput().moveMouse(middle);
    gameInput().pressMouse();
    frames(2);
    gameInput().moveMouse(middle - Vec2{0, 100});
    frames(2);
    EXPECT_GT(slider->slider->value(), 0.1f);
    // The mouse button is still pressed when the focus goes, so this has to count as a pull given
    // up and not as a release.
    gameInput().loseFocus();
    frames(2);
    EXPECT_FALSE(cue().inShot()) << "another window came up";
}

TEST_F(PowerTest, TheBallRollsATenthOfASecondAfterTheRelease) {
    startWithSlider();
    pull(0.6f);
    const Vec3 before = engine->cueBall()->position();
    gameInput().releaseTouch(1);
    // Counts frames until the ball first moves and gives up at 60. Seven frames, give or take two,
    // are about a tenth of a second at 60 frames a second.
    int untilItRolls = 0;
    while (engine->cueBall()->position() == before && ++untilItRolls < 60) frames();
    EXPECT_NEAR(untilItRolls, 7, 2);
    EXPECT_FALSE(cue().inShot());
    frames(2);
    EXPECT_EQ(driver->results, 1);
    EXPECT_GT(cue().aimStateBeforeShot->forceApplied, 0.55f);
    ASSERT_TRUE(headless.runUntil([&] { return !cue().isCueStickVisible(); })) << "the cue leaves the table";
    ASSERT_TRUE(headless.runUntil([&] { return !table->anyShotInProgress(); }, 2000));
}

TEST_F(PowerTest, AShotCountsThoughTheProgramStandsStillDuringTheStroke) {
    startWithSlider();
    pull(0.6f);
    gameInput().releaseTouch(1);
    frames(2);
    ASSERT_TRUE(cue().inShot());
    // Comes two frames after the release, when the cue is on its way but has not met the ball. The
    // jump in time must neither swallow the stroke nor publish it twice.
    headless.longFrame(3);  // as when a laptop is shut
    ASSERT_TRUE(headless.runUntil([&] { return table->anyShotInProgress(); }));
    frames(2);
    EXPECT_EQ(driver->results, 1);
}

TEST_F(HandTest, AStoppedAnimationEndsForItsWaiterAndAReplacedOneIsCancelled) {
    start({onCloth(-0.5f, 0), onCloth(0.3f, 0)});
    CueStickAnimator& animator = *cue().cueStickAnimator;
    // The animation takes long enough to be still running after two frames, when it is stopped.
    const Task<> stopped = animator.aimTowards({0, 0, 1}, false, 1, false);
    frames(2);
    animator.stopAnyAnimation(false);
    EXPECT_EQ(stopped.status(), TaskStatus::finished);

    // Stopping ends the task as finished, but an animation that a new one pushes aside is
    // cancelled, so a waiter can tell the two apart.
    const Task<> replaced = animator.aimTowards({0, 0, 1}, false, 1, false);
    frames(2);
    const Task<> last = animator.aimTowards({0, 0, -1}, false, 0.1f, false);
    EXPECT_EQ(replaced.status(), TaskStatus::cancelled);
    // The replaced animation must not clear the mark of the one that took its place.
    EXPECT_TRUE(animator.isAnyAnimationInProgress());
    ASSERT_TRUE(headless.runUntil(last));
    EXPECT_EQ(last.status(), TaskStatus::finished);
    EXPECT_FALSE(animator.isAnyAnimationInProgress());
    EXPECT_NEAR(angle(cue().cuePivot->forward(), {0, 0, -1}), 0, 0.01f);
}

}  // namespace
