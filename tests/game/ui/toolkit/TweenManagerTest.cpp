// How a view comes and goes.
#include "engine/canvas/Canvas.h"
#include "engine/graphics/Camera.h"
#include "engine/types/TypeDescription.h"
#include "game/app/GameTypes.h"
#include "game/ui/toolkit/DelayedActionDispatcher.h"
#include "game/ui/toolkit/TavTweenComponent.h"
#include "game/ui/toolkit/TavTweenManager.h"
#include "game/ui/toolkit/VisibilityManager.h"
#include "tests/support/HeadlessTest.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The smallest member a manager can lead: one number that runs between 0 (off) and 1 (on). Its
// play and complete events are what the tests read to see in which order the manager starts its
// members and when it takes them for done.
class Slide : public TavTweenComponent {
public:
    static void describe(TypeDescription<Slide>& type) { type.name("Slide").base<TavTweenComponent>(); }

    // A's timing as it stands. The fixture doubles the duration for b, so the two members end at
    // different moments, 0.2 s and 0.4 s.
    TavTweenTiming way{.startDelay = 0, .duration = 0.2f, .easeMethod = Ease::Linear, .easeCurve = {}};
    float value = 0;
    void TweenOn() override { go(1); }
    void TweenOff() override { go(0); }
    void SetOn() override {
        // Running tweens go first, or they would keep writing over the value that is set here.
        KillTweens();
        value = 1;
    }
    void SetOff() override {
        KillTweens();
        value = 0;
    }

private:
    // The target also picks the direction: above 0 the base class and the options of the way on
    // are used, otherwise those of the way off. The tween starts from the current value, so a
    // change of direction in mid-course doesn't jump.
    void go(float to) {
        to > 0 ? TavTweenComponent::TweenOn() : TavTweenComponent::TweenOff();
        tweens.push_back(tween(*this, &Slide::value, to, way.duration, to > 0 ? onOptions(way) : offOptions(way)));
    }
};

class TweenManagerTest : public HeadlessTest {
protected:
    TweenManagerTest() {
        registerGameTypes();
        registerTypes<Slide>();
        createObject("Dispatcher")->addComponent<DelayedActionDispatcher>();
        manager.canvasGroup = &group;
        manager.visibilityManager = &visibility;
        // The members are entered by hand, a before b, and the play events below come in this
        // order.
        for (Slide* const member : {&a, &b}) manager.tweens.emplace_back(member);
        b.way.duration = 0.4f;
        // Recording starts last, so that the setup itself leaves no events in the lists that the
        // tests compare.
        headless.events().start();
    }
    // Taking the events also empties the record, so each list holds what has happened since the
    // last call.
    std::vector<std::string> events() { return headless.events().take(); }
    // Leaves the view fully on: 0.5 s outlast b's 0.4 s, and the events of the show are thrown
    // away.
    void show() {
        manager.On();
        headless.run(0.5f);
        events();
    }

    // The order of these fields matters: a, b, the group and the manager are made on or under the
    // view, so it has to be initialised first.
    Object& view = *createObject("View");
    Slide &a = createObject("A", &view)->addComponent<Slide>(), &b = createObject("B", &view)->addComponent<Slide>();
    CanvasGroup& group = view.addComponent<CanvasGroup>();
    VisibilityManager& visibility = createObject("Screen")->addComponent<VisibilityManager>();
    TavTweenManager& manager = view.addComponent<TavTweenManager>();
};

TEST_F(TweenManagerTest, OneShowAndOneHide) {
    manager.On();
    EXPECT_THAT(events(),
                ElementsAre("View.onTweenOn", "A.OnONTweenPlay", "View.onVisible", "Screen.onShow", "B.OnONTweenPlay"));
    EXPECT_EQ(manager.Phase(), PhaseState::Showing);
    // While members are moving, in either direction, the group lets touches through. It blocks
    // them again once the last member has arrived.
    EXPECT_FALSE(group.blocksRaycasts);
    // A second call while showing must neither restart the members nor raise events; the next list
    // would contain them.
    manager.On();  // is on its way already
    headless.run(0.5f);
    EXPECT_THAT(events(), ElementsAre("A.OnONTweenComplete", "B.OnONTweenComplete", "View.onONTweensComplete"));
    EXPECT_EQ(manager.Phase(), PhaseState::On);
    EXPECT_TRUE(group.blocksRaycasts);

    manager.Off();
    EXPECT_THAT(events(), ElementsAre("View.onTweenOff", "A.OnOFFTweenPlay", "B.OnOFFTweenPlay"));
    EXPECT_FALSE(group.blocksRaycasts);
    // A view that is going still counts as visible until its slowest member has ended.
    EXPECT_TRUE(manager.IsVisible());
    headless.run(0.5f);
    EXPECT_THAT(events(),
                ElementsAre("A.OnOFFTweenComplete", "B.OnOFFTweenComplete", "View.onInvisible", "Screen.onHidden"));
    EXPECT_EQ(manager.Phase(), PhaseState::Off);
    EXPECT_FALSE(manager.IsVisible());
}

TEST_F(TweenManagerTest, HiddenWhileItIsStillComing) {
    manager.On();
    headless.run(0.3f);  // a is there, b is on its way
    events();
    manager.Off();
    // B was at 0.3 / 0.4 = 0.75 when the hide began. It has to go back from there and not snap to
    // 0 first.
    EXPECT_GT(b.value, 0.5f);
    headless.run(0.5f);
    // The broken-off show leaves no trace: neither B's OnONTweenComplete nor the view's
    // onONTweensComplete turns up later.
    EXPECT_THAT(events(), ElementsAre("View.onTweenOff", "A.OnOFFTweenPlay", "B.OnOFFTweenPlay", "A.OnOFFTweenComplete",
                                      "B.OnOFFTweenComplete", "View.onInvisible", "Screen.onHidden"));
    EXPECT_EQ(manager.Phase(), PhaseState::Off);
}

// However a view was shown, one hide makes its screen count as gone.
TEST_F(TweenManagerTest, CountsOnceInItsScreen) {
    // Each way makes the view visible a second time without a completed hide between. If that
    // counted twice, the screen would stay at 1 after the single hide below.
    const std::vector<std::pair<const char*, std::function<void()>>> ways{
        {"shown again while it goes",
         [&] {
             manager.Off();
             // After 0.1 s both members are still on their way out, so the view hasn't been taken
             // off the count yet.
             headless.run(0.1f);
             manager.On();
         }},
        {"set on twice",
         [&] {
             manager.SetOn();
             manager.SetOn();
         }},
        {"disabled and enabled",
         [&] {
             view.setActive(false);
             view.setActive(true);
         }},
    };
    for (const auto& [name, way] : ways) {
        show();
        way();
        EXPECT_EQ(visibility.visible(), 1) << name;
        headless.run(0.5f);
        manager.Off();
        headless.run(0.5f);
        EXPECT_EQ(visibility.visible(), 0) << name;
        EXPECT_EQ(manager.Phase(), PhaseState::Off) << name;
    }
}

TEST_F(TweenManagerTest, LoopsAFixedNumberOfTimes) {
    manager.loops = 2;
    manager.delayBetweenLoops = 0.5f;
    // One pass takes b's 0.4 s and the pause 0.5 s, so the second pass runs from about 0.9 s to
    // 1.3 s. At 0.8 s the show isn't complete, at 1.8 s it is; onTweenOn is raised for both
    // passes, the completion once.
    for (int show = 1; show <= 2; ++show) {  // the second time without a hide
        manager.On();
        headless.run(0.8f);
        EXPECT_EQ(manager.onONTweensComplete.raisedCount(), show - 1);
        headless.run(1);
        EXPECT_EQ(manager.onONTweensComplete.raisedCount(), show);
        EXPECT_EQ(manager.onTweenOn.raisedCount(), 2 * show);
    }
}

TEST_F(TweenManagerTest, WaitsForPermissionAndDropsLateEventsWithTheView) {
    manager.permissionMode = PermissionModes::RequirePermission;
    manager.SetShowPermission(false);
    // Without permission both the animated and the immediate way are ignored.
    manager.On();
    manager.SetOn();
    EXPECT_THAT(events(), IsEmpty());
    manager.SetShowPermission(true);

    auto& hint = view.addComponent<TavTweenManagerDelayedEvent>();
    hint.delay = 1;
    manager.On();
    headless.run(0.9f);
    // The hide comes 0.1 s before the delayed event is due and has to cancel it, since the
    // following second would otherwise raise it.
    manager.Off();
    headless.run(1);
    EXPECT_EQ(hint.callback.raisedCount(), 0);
    manager.On();
    headless.run(1.1f);
    EXPECT_EQ(hint.callback.raisedCount(), 1);
}

TEST_F(TweenManagerTest, CamerasGoAtOnceAndCanvasesLater) {
    Object& screen = make(
        "object Panel\n  VisibilityManager disableCanvasesWhenOff=[Panel] disableCamerasWhenOff=[Eye]\n"
        "  object Panel\n    RectTransform\n    Canvas\n  object Eye\n    Camera");
    auto& shared = *screen.getComponent<VisibilityManager>();
    const auto& canvas = *screen.getComponentInChildren<Canvas>();
    const auto& camera = *screen.getComponentInChildren<Camera>();
    shared.IncrementVisible();
    shared.IncrementVisible();
    // One of two views is left, so the screen still needs its camera.
    shared.DecrementVisible();
    EXPECT_TRUE(camera.enabled());
    shared.DecrementVisible();
    EXPECT_FALSE(camera.enabled());
    // The canvas outlives the camera by about 2.5 s: it is still on after 2.4 s and off after 2.6
    // s.
    headless.run(2.4f);
    EXPECT_TRUE(canvas.enabled());
    headless.run(0.2f);
    EXPECT_FALSE(canvas.enabled());

    shared.IncrementVisible();
    shared.DecrementVisible();
    headless.run(1);
    // Shown again during the wait. The 2 s that follow reach past the moment at which the earlier
    // hide would have switched the canvas off, so that pending step must have been dropped.
    shared.IncrementVisible();
    headless.run(2);
    EXPECT_TRUE(canvas.enabled());
}

}  // namespace
