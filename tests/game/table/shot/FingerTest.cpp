// What fingers do to the table.
#include "engine/canvas/EventSystem.h"
#include "engine/canvas/Slider.h"
#include "engine/graphics/Screen.h"
#include "engine/scene/RectTransform.h"
#include "game/table/shot/DraggableShotSlider.h"
#include "game/table/shot/InputPanZoomRotate.h"
#include "game/table/shot/OpponentsPanel.h"
#include "tests/game/table/shot/HandTest.h"

namespace {

// Plays touches against a real table scene and checks what cue, cue ball, camera and side panels
// make of them. Places on the cloth become pixels through onScreen, go in through gameInput, and
// take effect only once frames have run, which is why the helpers here run two after sending their
// event. A test calls start first, since it lays the balls, gives the turn to player 0 and shows
// the cue. After that cueBallInHand decides what a finger on the cue ball does: with it set the
// ball is carried, otherwise the cue is aimed.
class FingerTest : public HandTest {
protected:
    // Runs two frames after the touch, so that a drag or release that follows arrives in a later
    // frame than the touch itself.
    void press(Vec2 place, int finger = 1) {
        gameInput().touch(finger, place);
        frames(2);
    }
    // Jumps to the place in one move with nothing in between; a test that needs a gradual path has
    // to loop.
    void drag(Vec2 place, int finger = 1) {
        gameInput().moveTouch(finger, place);
        frames(2);
    }
    void release(int finger = 1) {
        gameInput().releaseTouch(finger);
        frames(2);
    }
    PoolBall& ball(std::size_t id) const { return *engine->poolBalls[id]; }
};

TEST_F(FingerTest, TheFingerThatBeganOwnsTheGesture) {
    start({onCloth(-0.5f, 0), onCloth(0.3f, 0)});
    std::vector<MouseState> events;
    InputOutput::OnMouseState().add(*hand, [&](MouseState state) {
        // Press is left out because it says only that the pointer is still held; the list keeps
        // the changes, which the last expectation compares in order.
        if (state != MouseState::Press) events.push_back(state);
    });
    press(onScreen({0, 0, 0.2f}));
    press(onScreen({0, 0, -0.4f}), 2);
    drag(onScreen({0.5f, 0, -0.4f}), 2);
    // Finger 2 has landed and moved by now, yet the pointer must still be where finger 1 lies.
    EXPECT_EQ(InputOutput::mouseScreenPosition(), onScreen({0, 0, 0.2f}));
    // Finger 2 is still down here. The gesture must end all the same, with one Up and no second
    // Down for the finger that remains.
    release(1);
    EXPECT_THAT(events, testing::ElementsAre(MouseState::Down, MouseState::Up));
}

TEST_F(FingerTest, TheCueFollowsTheWayAroundTheBallHoweverSlowTheFinger) {
    start({onCloth(-0.5f, 0), onCloth(0.3f, 0)});
    // Turns the cue back to +x, leads the finger along the way in equal steps of one frame, lets
    // the cue settle for 30 frames and returns by how many degrees it has left +x.
    const auto turnAfter = [&](Vec2 from, Vec2 way, int steps) {
        cue().rotateCueStickTowards({1, 0, 0});
        cue().refreshShot();
        press(from);
        for (int i = 1; i <= steps; ++i) {
            // Reckoned from the start and not added up, so rounding does not gather and the last
            // step lands exactly on from + way, however many steps there are.
            gameInput().moveTouch(1, from + way * (static_cast<float>(i) / static_cast<float>(steps)));
            frames();
        }
        frames(30);
        release();
        return angle(cue().cuePivot->forward(), {1, 0, 0});
    };
    // Both places lie on the line through the two balls, so a finger going from far to near keeps
    // its direction as seen from the cue ball at x = -0.5.
    const Vec2 far = onScreen({0.2f, 0, 0}), near = onScreen({-0.3f, 0, 0});
    // One pixel long and across that line, so that multiples of it are pixels.
    const Vec2 aside = normalize(onScreen({0.2f, 0, 0.1f}) - far);
    // A long way towards the ball with a single pixel of sideways drift has to turn the cue by
    // less than one degree.
    EXPECT_LT(turnAfter(far, near - far + aside, 40), 1) << "towards the ball";
    // The same 6 pixels twice: at one pixel a frame, then at 6 / 240 = 0.025 pixels a frame.
    // Movement that is rounded or dropped per frame would lose the slow one.
    const float quick = turnAfter(far, aside * 6, 6), slow = turnAfter(far, aside * 6, 240);
    EXPECT_GT(quick, 0.3f);
    EXPECT_GT(slow, quick * 0.8f);
}

TEST_F(FingerTest, AFingerThatLiesThereBeforeTheTurnAimsFromItsPlace) {
    start({onCloth(-0.5f, 0), onCloth(0.3f, 0)});
    press(onScreen({0, 0, 0.4f}));
    // Control is taken away with the finger still down, and the gesture must end at once, without
    // waiting for the release.
    hand->disableShotControl();
    EXPECT_EQ(cue().getMouseState(), MouseState::Up);
    release();

    // This finger lands while control is off and stays down while the balls are laid and control
    // comes back.
    press(onScreen({0, 0, -0.4f}));
    engine->clearBalls(true);
    layBalls({onCloth(-0.5f, 0), onCloth(0.3f, 0)});
    hand->OnEnableControl(true);
    ASSERT_TRUE(headless.runUntil(cue().hideCueStick(false, true)));
    frames(20);
    EXPECT_NEAR(angle(cue().cuePivot->forward(), {1, 0, 0}), 0, 0.1f) << "no jump to the finger";
    // The finger goes from z = -0.4 to -0.2 and so stays on the negative side, yet the cue must
    // turn to positive z. That happens only if it follows the change since control began and not
    // the place of the finger.
    drag(onScreen({0, 0, -0.2f}));
    frames(20);
    EXPECT_GT(cue().cuePivot->forward().z, 0.05f);
    release();

    hand->disableShotControl();
    // The same order for a ball in hand: the finger is on the ball before control is given, and
    // the ball must still follow once the finger moves.
    press(onScreen(ball(0).position()));
    state().cueBallInHand = true;
    // During the break the ball would be held in the break space, which would spoil the place
    // expected below.
    state().setInBreak(false);
    hand->OnEnableControl(true);
    frames(2);
    drag(onScreen({-0.5f, 0, 0.3f}));
    EXPECT_NEAR(ball(0).position().z, 0.3f, 0.02f) << "the ball comes along";
    release();
}

TEST_F(FingerTest, TheBallInHandEntersNoOtherBall) {
    start({onCloth(-0.5f, 0), onCloth(0, 0)});
    state().cueBallInHand = true;
    state().setInBreak(false);
    press(onScreen(ball(0).position()));
    ASSERT_TRUE(hand->ballActiveInHand());
    EXPECT_FALSE(cue().isCueStickVisible());
    // Leads the finger in steps of 0.01 straight through the ball at x = 0. The centres may come
    // no nearer than two radii, 2 * 0.035 = 0.07; the 1e-5 allows for rounding.
    for (float x = -0.5f; x < 0.3f; x += 0.01f) {
        drag(onScreen({x, 0, 0}));
        ASSERT_GE(distance(ball(0).position(), ball(1).position()), 0.07f - 1e-5f) << x;
    }
    EXPECT_GT(ball(0).position().x, 0.05f) << "beyond the other ball it goes on";
    // The finger is now inside the other ball, left of its middle. The nearest free place on that
    // side is one ball's width from the centre, x = -0.07.
    drag(onScreen({-0.03f, 0, 0}));
    EXPECT_NEAR(ball(0).position().x, -0.07f, 0.001f) << "dropped onto the other ball it leans against it";
    // Far outside the table. The ball must be on the cloth after the release, and the cue must be
    // back with its pivot on the ball's new place.
    drag(onScreen({0.3f, 0, 5}));
    release();
    EXPECT_FALSE(hand->ballActiveInHand());
    EXPECT_TRUE(table->clothBounds().contains(ball(0).position()));
    EXPECT_TRUE(cue().isCueStickVisible());
    EXPECT_TRUE(equal(cue().cuePivot->position(), ball(0).position()));
}

TEST_F(FingerTest, InTheBreakTheBallStaysBehindTheLine) {
    start({onCloth(-0.6f, 0), onCloth(0.5f, 0)});
    state().cueBallInHand = true;
    // Unlike the other tests with a ball in hand, this one leaves the break state as start made
    // it, because the limit belongs to the break.
    press(onScreen(ball(0).position()));
    drag(onScreen({0.2f, 0, 0.1f}));
    release();
    const Transform& space = table->breakSpace();
    // The right edge of the break space is its centre plus half its width. The finger went to x =
    // 0.2, and the ball has to stop at that edge or before it.
    EXPECT_LE(ball(0).position().x, space.position().x + space.worldScale().x / 2);
    EXPECT_EQ(cue().shotPreviewer->targetPoolBall(), &ball(1)) << "the cue follows the ball it was aimed at";
}

TEST_F(FingerTest, ATouchThatTheSystemTookGoesOnWithTheNextOne) {
    start({onCloth(-0.5f, 0), onCloth(0.3f, 0)});
    state().cueBallInHand = true;
    state().setInBreak(false);
    press(onScreen(ball(0).position()));
    // A cancelled touch is no release: the player has not put the ball down, so the next finger
    // takes up the placing.
    gameInput().cancelTouch(1);
    frames(2);
    const Vec3 before = ball(0).position();
    // Lands far from the ball, which must lie still because only movement after the landing
    // carries it. The release of this finger ends the placing and brings the cue back.
    press(onScreen({0.6f, 0, 0.3f}));
    EXPECT_TRUE(equal(ball(0).position(), before)) << "no jump to the new finger";
    release();
    EXPECT_TRUE(cue().isCueStickVisible());
}

TEST_F(FingerTest, OnlyAShortAndStillTouchIsATapOnABall) {
    start({onCloth(-0.5f, 0), onCloth(0.3f, 0.3f)});
    const Vec2 place = onScreen(ball(1).position());
    // Less than a tenth of a degree off the line from the cue ball to ball 1.
    const auto isAimedAt = [&] {
        return angle(cue().cuePivot->forward(), ball(1).position() - ball(0).position()) < 0.1f;
    };
    // Brackets both limits: 6 pixels still count as a tap and 7 do not, while a still finger may
    // rest for 20 frames but not for 35.
    for (const auto& [pixels, heldFrames, isTap] :
         {std::tuple(0.f, 35, false), {7.f, 2, false}, {6.f, 2, true}, {0.f, 20, true}}) {
        // Turns the cue well away from ball 1 before each case, so that an aim left by the case
        // before cannot pass for a tap.
        cue().rotateCueStickTowards({0, 0, -1});
        gameInput().touch(1, place);
        frames(heldFrames);
        gameInput().moveTouch(1, place + Vec2{pixels, 0});
        frames(2);
        release();
        frames(2);
        EXPECT_EQ(isAimedAt(), isTap) << pixels << " pixels, " << heldFrames << " frames";
    }
}

TEST_F(FingerTest, ATapOnTheClothLooksCloserAndTheNextOneAnywhereBack) {
    start({onCloth(-0.5f, 0), onCloth(0.3f, 0)});
    const PoolCameraManager& cameras = *PoolCameraManager::instance();
    const Vec2 cloth{270, 500}, besideTheTable{270, Screen::size().y - 5};
    // The state carries over from one tap to the next: closer, back, closer, back from beside the
    // table, and a last tap beside the table that must change nothing.
    for (const auto& [place, isClose] :
         {std::pair(cloth, true), {cloth, false}, {cloth, true}, {besideTheTable, false}, {besideTheTable, false}}) {
        press(place);
        release();
        // Asked right after the release and before the 60 frames, so the choice of camera must
        // already be made then.
        EXPECT_EQ(cameras.isInTargetCam(), isClose);
        frames(60);
    }
    press(cloth);
    // 20 pixels are more than the 6 that a tap allows, so this is aiming and the camera stays.
    drag(cloth + Vec2{20, 0});
    release();
    EXPECT_FALSE(cameras.isInTargetCam()) << "a finger that aims";
}

TEST_F(FingerTest, FromAboveATapBesideABallIsEnoughAlsoOnceItIsLaidAnew) {
    start({onCloth(-0.5f, 0), onCloth(0.3f, 0.3f)});
    // The first balls go and others take their places, so the tap must find those that lie there
    // now and not the ones known from start.
    engine->clearBalls(true);
    layBalls({onCloth(-0.5f, 0), onCloth(0.3f, 0.3f)});
    hand->OnEnableControl(true);
    // 0.1 from the centre, while the ball's radius is 0.035: the finger misses the ball by nearly
    // two radii and must still choose it.
    press(onScreen(ball(1).position() + Vec3{0.1f, 0, 0}));
    release();
    frames(2);
    EXPECT_NEAR(angle(cue().cuePivot->forward(), ball(1).position() - ball(0).position()), 0, 0.1f);
}

TEST_F(FingerTest, WithoutACueBallNoShotBeginsAndAStrokeMeetsNothing) {
    start({onCloth(-0.5f, 0), onCloth(0.3f, 0)});
    // Has to be reckoned while the cue ball is there; the same strike then serves for both strokes
    // below.
    const FImpulse strike = cue().getPlayerImpulse(cue().cueSlider->forward(), cue().cueStickShotPoint(), 0.5f);
    cue().cueSlider->setPosition(cue().cueStickShotPoint() - cue().cueSlider->forward() * 0.2f);  // pulled back
    cue().playShot(strike);
    // The balls vanish after the stroke has begun, so the cue arrives where nothing lies. The
    // stroke must end without a shot in progress.
    engine->clearBalls(false);
    headless.run(2);
    EXPECT_FALSE(cue().anyShotInProgress());
    // Here the cue ball is missing from the start. The shot must not begin, and this is the one
    // failure that gets reported; the stroke that lost its ball on the way adds none.
    cue().playShot(strike);
    EXPECT_FALSE(cue().anyShotInProgress());
    EXPECT_EQ(headless.takeFailures().size(), 1u) << "of the shot that can't be played";
}

TEST_F(FingerTest, AShortTapLeavesThePanelOpenForASecondTouch) {
    start({onCloth(-0.5f, 0), onCloth(0.3f, 0)});
    auto& spin = control<H2HSpinButtonController>("SpinButton");
    const Vec2 place = screenPosition(static_cast<const RectTransform&>(spin.transform()));
    press(place);
    EXPECT_TRUE(spin.IsShowing());
    // Held for 15 frames more than in the tap below. That alone decides whether the release closes
    // the panel or leaves it open.
    frames(15);
    release();
    EXPECT_FALSE(spin.IsShowing()) << "held";

    press(place);
    release();
    EXPECT_TRUE(spin.IsShowing()) << "tapped";
    // The second value limits the spin: 50 of 100 lets the point go half way out, so the 400
    // pixels below end at 0.5.
    cue().applyCueStickParameters(100, 50, 100);
    press(place);
    drag(place + Vec2{400, 0});
    EXPECT_NEAR(cue().get2DShotPosition().x, 0.5f, 0.01f) << "as far as this cue can";
    release();
    EXPECT_FALSE(spin.IsShowing());

    // With the computer playing and player 1 at the turn, the same touch that opened the panel
    // before must do nothing.
    RuzuDuzuGameLogic::setPlayMode(PlayMode::PlayerAI);
    RuzuDuzuPlayer::SetTurn(1);
    press(place);
    EXPECT_FALSE(spin.IsShowing()) << "the computer's turn";
    release();
}

TEST_F(FingerTest, ThePanelThatTheOpponentLeftOpenIsMineInMyTurn) {
    start({onCloth(-0.5f, 0), onCloth(0.3f, 0)}, PlayMode::OnLine);
    auto& spin = control<H2HSpinButtonController>("SpinButton");
    const Vec2 place = screenPosition(static_cast<const RectTransform&>(spin.transform()));
    RuzuDuzuPlayer::SetTurn(1);
    // Opens the panel from received data, without a touch. It is still open when the turn passes
    // to player 0, and the press below must take it over instead of closing it.
    spin.setSpinOrAngleData({true});
    EXPECT_TRUE(spin.IsShowing());
    spin.disable();
    RuzuDuzuPlayer::SetTurn(0);
    spin.enable();
    press(place);
    EXPECT_TRUE(spin.IsShowing());
    release();
}

TEST_F(FingerTest, AnOpponentElsewhereMovesBallAndCueHere) {
    start({onCloth(-0.5f, 0), onCloth(0.3f, 0)}, PlayMode::OnLine);
    RuzuDuzuPlayer::SetTurn(1);
    const auto opponent = RuzuDuzuPlayer::currentPlayer();
    ASSERT_TRUE(headless.runUntil(cue().hideCueStick(false, true)));
    // The hand nears the received state a little with each update, so it needs one call per frame.
    const auto follow = [&](int count) {
        for (int i = 0; i < count; ++i) {
            hand->UpdateFromNetwork(opponent);
            frames();
        }
    };
    hand->SelectBallPositionFromNetwork(FVector3::from(onCloth(-0.5f, 0)));
    EXPECT_FALSE(cue().isCueStickVisible());
    hand->MoveBallFromNetwork(FVector3::from(onCloth(-0.5f, 0.4f)));
    // Six frames into a way of 0.4 the ball must be under way but not there, hence the bounds 0.1
    // and 0.3.
    follow(6);
    EXPECT_GT(ball(0).position().z, 0.1f) << "glides";
    EXPECT_LT(ball(0).position().z, 0.3f);
    const FVector3 end = FVector3::from(onCloth(-0.4f, 0.4f));
    // The final place counts exactly, without gliding, and is compared in fixed-point numbers so
    // that both sides of the network agree. It also brings back the cue that the selection hid.
    hand->SetBallPositionFromNetwork(end);
    EXPECT_EQ(ball(0).fPosition(), end);
    EXPECT_TRUE(cue().isCueStickVisible());

    // The tip touches the ball one radius, 0.035, behind its centre as seen along the aim.
    const Vec3 aim = normalize(Vec3{1, 0, -0.5f}), tip = ball(0).position() - aim * 0.035f;
    hand->CueControlFromNetwork(lookRotation(aim), tip, 0, 20);
    follow(120);
    EXPECT_NEAR(angle(cue().cuePivot->forward(), aim), 0, 0.2f);
    EXPECT_NEAR(cue().cueAngle(), 20, 0.1f);

    // A local finger during the opponent's turn; the received aim must survive it.
    press(onScreen({0, 0, -0.4f}));
    drag(onScreen({0.4f, 0, 0.4f}));
    release();
    EXPECT_NEAR(angle(cue().cuePivot->forward(), aim), 0, 0.2f) << "nobody here turns it";
}

TEST_F(FingerTest, AFreeCameraKeepsTheGrabbedPlaceUnderTheFinger) {
    Camera& camera = createObject("Eye")->addComponent<Camera>();
    camera.transform().setPosition({0, 2, -2});
    camera.transform().lookAt({});
    auto& free = camera.object().addComponent<InputPanZoomRotate>();
    free.cameraContext = &camera;
    const Vec3 place{0.2f, 0, 0.1f};
    press(xy(camera.worldToScreen(place)));
    drag({500, 300});
    // The component only proposes a position. The test moves the camera there itself and then
    // checks that the grabbed point of the cloth appears under the finger again.
    ASSERT_TRUE(free.panPosition);
    camera.transform().setPosition(*free.panPosition);
    EXPECT_LT(distance(xy(camera.worldToScreen(place)), Vec2(500, 300)), 0.1f);

    gameInput().touch(2, {600, 300});
    // Finger 1 rests at x = 500, so the gap grows from 100 to 150 pixels. Two fingers zoom, and
    // the pan of the single finger has to be gone.
    gameInput().moveTouch(2, {650, 300});
    frames();
    frames();
    EXPECT_GT(free.zoomDelta, 0) << "fingers apart: nearer";
    EXPECT_FALSE(free.panPosition);
}

// Everything that a hand may do at the table, by the player whose turn it is.
TEST_F(FingerTest, InAHotSeatTheSecondPlayerDoesAllOfIt) {
    start({onCloth(-0.5f, 0), onCloth(0.3f, 0), onCloth(-0.2f, -0.4f)});
    auto& slider = control<DraggableShotSlider>("PowerSlider");
    auto& spin = control<H2HSpinButtonController>("SpinButton");
    auto& elevation = control<H2HAngleButtonController>("AngleButton");
    RuzuDuzuPlayer::SetTurn(1);
    // Taken after the change of turn, since cue() answers for the player at the turn; before it,
    // this would be the first player's cue.
    NewCueStickController& second = cue();
    second.setUIForceSlider(slider);
    hand->OnEnableControl(true);
    second.rotateCueStickTowards({1, 0, 0});
    ASSERT_TRUE(headless.runUntil(second.hideCueStick(false, true)));

    press(onScreen({0.2f, 0, 0.1f}));
    drag(onScreen({0.2f, 0, 0.4f}));
    frames(20);
    release();
    EXPECT_GT(second.cuePivot->forward().z, 0.05f) << "aims";

    press(onScreen(ball(2).position()));
    release();
    frames(3);
    EXPECT_NEAR(angle(second.cuePivot->forward(), ball(2).position() - ball(0).position()), 0, 0.1f) << "taps a ball";

    // Waits 15 frames before it moves, so the release counts as held and closes a panel it opened,
    // leaving the next widget free to touch.
    const auto swipe = [&](const Component& control, Vec2 way) {
        const Vec2 from = screenPosition(static_cast<const RectTransform&>(control.transform()));
        press(from);
        frames(15);
        drag(from + way * 0.5f);
        drag(from + way);
        release();
    };
    swipe(spin, {0, 60});
    EXPECT_GT(second.get2DShotPosition().y, 0.1f) << "sets spin";
    swipe(elevation, {0, 60});
    EXPECT_GT(second.cueAngle(), 5) << "lifts the cue";

    state().cueBallInHand = true;
    state().setInBreak(false);
    press(onScreen(ball(0).position()));
    drag(onScreen(ball(0).position() + Vec3{0, 0, 0.2f}));
    release();
    EXPECT_NEAR(ball(0).position().z, 0.2f, 0.02f) << "places the cue ball";
    // The ball lies again, so the look and the stroke that follow begin from an ordinary turn.
    state().cueBallInHand = false;

    EXPECT_TRUE(PoolCameraManager::instance()->canToggleAimView()) << "may look closely";

    const Vec3 before = ball(0).position();
    // Downwards is the pull of the power slider; the release at the end of the swipe shoots.
    swipe(slider, {0, -150});
    ASSERT_TRUE(headless.runUntil([&] { return !equal(ball(0).position(), before); })) << "strikes";
}

}  // namespace
