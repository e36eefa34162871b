// Which camera is shown, and how the view gets there.
#include "engine/async/Clock.h"
#include "engine/graphics/Camera.h"
#include "engine/rig/CameraRig.h"
#include "engine/rig/PathCart.h"
#include "engine/rig/VirtualCamera.h"
#include "engine/scene/Transform.h"
#include "tests/support/HeadlessTest.h"

namespace {

// Holds one camera with its rig; the tests add views and step the frames by hand.
class Rig : public HeadlessTest {
protected:
    // Lets the long steps used here, up to 5 seconds, count in full.
    Rig() { gameClock().largestFrameStep = 10; }
    void frame(float seconds = 0.25f) { headless.longFrame(seconds); }
    VirtualCamera& view(Vec3 position, int priority) {
        Object* const object = createObject("view");
        object->transform().setPosition(position);
        VirtualCamera& camera = object->addComponent<VirtualCamera>();
        camera.setPriority(priority);
        return camera;
    }
    // Has to stand before camera and rig, which are initialised from it in order of declaration.
    Object* object = createObject("camera");
    Camera& camera = object->addComponent<Camera>();
    CameraRig& rig = object->addComponent<CameraRig>();
    Vec3 seen() const { return camera.transform().position(); }
};

TEST_F(Rig, TheHighestPriorityIsShownAndBlendedTo) {
    VirtualCamera& first = view({1, 0, 0}, 100);
    VirtualCamera& second = view({3, 0, 0}, 0);
    second.fieldOfView = 30;
    // An inactive rig picks no view, so the first choice falls in the frame after it is switched
    // on.
    object->setActive(false);
    frame();
    EXPECT_FALSE(rig.isLive(first));
    object->setActive(true);
    frame();
    EXPECT_EQ(seen(), Vec3(1, 0, 0)) << "the first one is a cut";
    EXPECT_FALSE(rig.isBlending());

    second.setPriority(100);
    frame();
    EXPECT_TRUE(rig.isLive(first)) << "at equal priority the present one stays";
    EXPECT_FALSE(rig.isLive(second));
    first.setPriority(0);
    frame();
    // The frame that starts a blend adds no time to it, so the picture has not moved yet.
    EXPECT_EQ(seen(), Vec3(1, 0, 0));
    EXPECT_TRUE(rig.isLive(first) && rig.isLive(second) && rig.isBlending());
    frame(0.5f);
    rig.manualUpdate();
    EXPECT_EQ(seen(), Vec3(2, 0, 0)) << "half-way; a second update in a frame takes no time";
    // The blend takes one second. Half-way, x is (1 + 3) / 2 = 2 and the field of view is midway
    // between the default 60 and 30.
    EXPECT_EQ(camera.fieldOfView, 45);
    // A blend heads for where the view is now, so it ends at 5 and not at the 3 it started
    // towards.
    second.transform().setPosition({5, 0, 0});
    frame(0.5f);
    EXPECT_EQ(seen(), Vec3(5, 0, 0));
    EXPECT_FALSE(rig.isLive(first) || rig.isBlending());

    CameraRig::blendOverride() = [&](const RigCamera* from, const RigCamera* to) {
        EXPECT_EQ(from, &second);
        EXPECT_EQ(to, &first);
        // A blend of no length is a cut: the next frame already shows the other view.
        return Blend{0};
    };
    // Disabling the shown view hands over to the best one left, even at priority 0.
    second.setEnabled(false);
    frame();
    EXPECT_EQ(seen(), Vec3(1, 0, 0));
}

TEST_F(Rig, ABlendGoesRoundWhatBothViewsShow) {
    VirtualCamera &first = view({-2, 1, 0}, 100), &second = view({2, 1, 0}, 0), &above = view({0, 4, 0}, 0);
    for (VirtualCamera* const each : {&first, &second, &above}) {
        each->transform().lookAt({}, Vec3::forward());
        // Names the origin as what each view shows; the blend turns around this point.
        each->onUpdated.add(*each, [](CameraState& state) { state.center = Vec3(); });
    }
    frame();
    int priority = 100;
    for (VirtualCamera* const next : {&second, &above}) {
        next->setPriority(++priority);
        // Starts the blend without moving. Nine steps of 0.1 then stay inside its second, and the
        // last frame, 0.25 long, completes it.
        frame();
        for (int i = 0; i < 9; ++i) {
            frame(0.1f);
            // Both low views are sqrt(5) = 2.236 from the centre. A straight way between them
            // would come as close as 1.
            EXPECT_GT(length(seen()), 2.2f);
            EXPECT_LT(angle(camera.transform().forward(), -seen()), 0.1f);
        }
        frame();
        EXPECT_TRUE(equal(seen(), next->transform().position()));
    }
}

TEST_F(Rig, CamerasFollowAndLook) {
    Transform& target = createObject("target")->transform();
    Transform& ball = createObject("ball")->transform();
    VirtualCamera& behind = view({}, 100);
    behind.follow = &target;
    behind.lookAt = &ball;
    target.setPosition({0, 1, -2});
    target.setEulerAngles({40, 90, 0});
    ball.setPosition({5, 1, -2});
    frame();
    EXPECT_TRUE(equal(seen(), {0, 1, -2}));
    EXPECT_TRUE(equal(camera.transform().forward(), {1, 0, 0}));
    // From its own place a camera has no direction to look in, so it keeps the one it had.
    behind.lookAt = &target;  // it sits there itself
    frame();
    EXPECT_TRUE(equal(camera.transform().forward(), {1, 0, 0}));

    // The target faces +x, so 3 behind and 1 above (0, 1, -2) is (-3, 2, -2). Its tilt of 40 is
    // left out, or the offset would tip over.
    behind.followOffset = FollowOffset{{0, 1, -3}, {0, 0, 1}, 1};
    frame();
    EXPECT_LT(distance(seen(), {-3, 2, -2}), 1e-5f) << "behind its heading, and up is up";
    target.setPosition({10, 5, -2});
    frame(0.5f);
    // Height arrives at once, 5 + 1 = 6, while along the heading the gap of 10 shrinks to 1.
    EXPECT_LT(distance(seen(), {-3 + 9, 6, -2}), 1e-4f) << "a tenth of the gap is left after half the time";
    // Takes precedence over lookAt, which is still set.
    behind.copyTargetRotation = true;
    frame(0.01f);
    EXPECT_TRUE(equal(camera.transform().rotation(), target.rotation()));

    // The callback has the last word on the state that the camera receives.
    behind.onUpdated.add(headless.application, [](CameraState& state) { state.fieldOfView = 20; });
    behind.noise = {0.1f, 13};
    frame(0.01f);
    EXPECT_EQ(camera.fieldOfView, 20);
    EXPECT_NE(seen(), behind.transform().position());
    // The noise shakes the picture and not the view's own transform. A shift of 0.1 on three axes
    // is at most 0.173 long.
    EXPECT_LT(distance(seen(), behind.transform().position()), 0.18f);
}

TEST_F(Rig, ACartStopsAtTheEndOfItsPath) {
    PathCart& cart = createObject("cart")->addComponent<PathCart>();
    // The points are 1, 4 and 5 apart, so even steps show that the cart goes by length and not
    // from point to point. The curve is longer than their sum of 10.
    cart.setPath(Path({{0, 0, 0}, {0, 0, 1}, {0, 0, 5}, {3, 0, 9}}));
    cart.speed = 2;
    const float length = cart.path().length();
    EXPECT_GT(length, 10);
    float last = 0;
    // Stops 0.6 before the end so that each measured step is a full 2 * 0.25 = 0.5.
    while (last < length - 0.6f) {
        const Vec3 before = cart.transform().position();
        frame();
        EXPECT_NEAR(distance(cart.transform().position(), before), 0.5f, 0.02f) << "evenly, at " << last;
        last = cart.position();
    }
    // Would carry the cart 10 further; it is held exactly at the end.
    frame(5);
    EXPECT_EQ(cart.position(), length);
    EXPECT_EQ(cart.transform().position(), Vec3(3, 0, 9));

    cart.setPath(Path({{0, 0, 0}, {0, 0, 1}, {1, 0, 1}, {1, 0, 0}}, true));
    // A closed path wraps round instead of stopping.
    cart.setPosition(cart.path().length() + 0.25f);
    EXPECT_NEAR(cart.position(), 0.25f, 1e-5f);
}

}  // namespace
