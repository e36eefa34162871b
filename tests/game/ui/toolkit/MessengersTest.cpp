/*
 * Builds views from template text, drives their messengers, state managers and animator helpers,
 * and compares the outcome with a short string or a flag. A view from makeView has a child, Log,
 * whose triggers are gathered in `said`, so the order of its letters is the order in which
 * messages went out. The tests move time on themselves with frames() or headless.run(), which lets
 * them act between two messages that are due. The animator tests reuse such a view and give it a
 * controller with an Off and an On state.
 */
#include "engine/canvas/Image.h"
#include "engine/canvas/Text.h"
#include "game/ui/toolkit/AnimatorHelpers.h"
#include "game/ui/toolkit/Messengers.h"
#include "game/ui/toolkit/StateManagers.h"
#include "game/ui/toolkit/UIComponentDisabler.h"
#include "game/ui/toolkit/VisibilityManager.h"
#include "tests/game/ui/toolkit/ToolkitFixture.h"

namespace {

// `Log.SetTrigger(x)` in a template writes x into `said`.
class MessengersTest : public ToolkitFixture {
protected:
    Object& makeView(const std::string& lines) {
        Object& view = make("object View\n" + lines + "\n  object Log\n    AnimatorParameterSetter\n");
        // The listener belongs to the view but writes to the fixture, so views made in one test
        // add to the same string.
        view.findChild("Log")->getComponent<AnimatorParameterSetter>()->OnTriggerSet.add(
            view, [this](const std::string& word) { said += word; });
        return view;
    }
    std::string said;
};

TEST_F(MessengersTest, GroupsAreSentWhenDueUnlessSomethingCancelsThem) {
    // Groups go out by the time they are due, not by their place in the list: b has no delay, a
    // has 0.2, c and d share 1 and e has 1.1, so a full run reads bacde.
    const std::string abc = R"x([{delayTime: 0.2, send: "Log.SetTrigger(a)"}, {send: "Log.SetTrigger(b)"},
        {delayTime: 1, send: ["Log.SetTrigger(c)", "Log.SetTrigger(d)"]}, {delayTime: 1.1, send: "Log.SetTrigger(e)"}])x";
    const std::string z = R"x([{send: "Log.SetTrigger(z)"}])x";
    using Step = std::function<void(Object&)>;
    const auto off = [](Object& view) { view.setActive(false); };
    // A row starts its component, acts on it after half a second, when b and a are out but c is
    // not, and then waits one more second, which takes it past e at 1.1. Switching the view off
    // leaves the groups of EventMessenger running; the other three components that are given abc
    // drop what is left and send z.
    const struct {
        std::string component;
        Step start, atHalfASecond;
        // In the cascade a and c are out by half a second and d is not; the element without a
        // guideObject sends nothing, and onDisable adds the z. The looped row ends with two
        // although 1.5 seconds have room for at least three rounds of 0.4, so it is the count that
        // stops it and not the time.
        std::string expected;
    } cases[] = {
        {"EventMessenger events=" + abc, [](Object& view) { view.getComponent<EventMessenger>()->SendMessages(); }, off,
         "bacde"},
        {"EnableDisableMessenger enabled=false enableMessages=" + abc + " disableMessages=" + z,
         [](Object& view) { view.getComponent<EnableDisableMessenger>()->setEnabled(true); }, off, "baz"},
        {"BooleanEventMessenger trueEvents=" + abc + " falseEvents=" + z,
         [](Object& view) {
             // A repeated call must not start a second run beside the first: b and a are expected
             // once.
             for (int i = 0; i < 2; ++i) view.getComponent<BooleanEventMessenger>()->InvokeTrueEvents();
         },
         [](Object& view) { view.getComponent<BooleanEventMessenger>()->InvokeFalseEvents(); }, "baz"},
        {"StateEnteredMessenger activeStates=[A] stateEnteredMessages=" + abc + " stateExitedMessages=" + z,
         [](Object& view) {
             // Hearing of A again while in A is no new entry. C, which is not among activeStates,
             // then counts as leaving.
             for (int i = 0; i < 2; ++i) view.getComponent<StateEnteredMessenger>()->StateChanged("A");
         },
         [](Object& view) { view.getComponent<StateEnteredMessenger>()->StateChanged("C"); }, "baz"},
        {R"x(CascadeEventMessenger elements=[{guideObject: Log, onGuideObjectActive: "Log.SetTrigger(a)"},
              {onGuideObjectActive: "Log.SetTrigger(b)"}, {guideObject: Log, onGuideObjectActive: "Log.SetTrigger(c)"},
              {guideObject: Log, onGuideObjectActive: "Log.SetTrigger(d)"}]
    onDisable -> Log.SetTrigger(z))x",
         [](Object&) {}, off, "acz"},
        {"LoopedEventMessenger mode=fixedLoopCount minLoopDuration=0.2 maxLoopDuration=0.4\n    events -> "
         "Log.SetTrigger(a)",
         [](Object& view) { view.getComponent<LoopedEventMessenger>()->On(); }, [](Object&) {}, "aa"},
        {"RateLimitedEventMessenger\n    eventMessage -> Log.SetTrigger(a)",
         [](Object& view) {
             // Three calls in one burst come to one message, and the call half a second later to
             // another.
             for (int i = 0; i < 3; ++i) view.getComponent<RateLimitedEventMessenger>()->SendMessages();
         },
         [](Object& view) { view.getComponent<RateLimitedEventMessenger>()->SendMessages(); }, "aa"},
    };
    for (const auto& row : cases) {
        said.clear();
        Object& view = makeView("  " + row.component);
        row.start(view);
        headless.run(0.5f);
        row.atHalfASecond(view);
        headless.run(1);
        EXPECT_EQ(said, row.expected) << row.component;
    }
}

TEST_F(MessengersTest, ClicksAreCountedInOrder) {
    auto& clicks = *makeView(R"(  ClicksRequiredEventMessenger  clicksRequired=3
    onFirstClick -> Log.SetTrigger(1)
    onSubsequentClick -> Log.SetTrigger(2)
    onRequiredClicks -> Log.SetTrigger(3)
    onReset -> Log.SetTrigger(r)
    onOrderedClickFail -> Log.SetTrigger(x))")
                        .getComponent<ClicksRequiredEventMessenger>();
    // 1 is the first click, 3 is out of turn and gives x without losing the progress, so 2 and 3
    // are still accepted. The third good click raises onRequiredClicks alone, not
    // onSubsequentClick as well, and the 4 after it adds nothing.
    for (const int number : {1, 3, 2, 3, 4}) clicks.OnOrderedClick(number);
    clicks.autoReset = true;
    clicks.ResetClicks();
    // With autoReset the third click is followed by r at once, so the fourth is a first click
    // again: 123r1.
    for (int i = 0; i < 4; ++i) clicks.OnClick();
    EXPECT_EQ(said, "1x23r123r1");
}

TEST_F(MessengersTest, AStateSwitchesItsObjectsAndIsEnteredOnceUnlessItAllowsARefresh) {
    Object& view = makeView(R"x(  object Looks
    SceneObjectStateManager  objectsInAllStates=[./C]
      states = [{enableObjects: [./A], onStateActive: "Log.SetTrigger(a)"},
                {enableObjects: [./B], onStateActive: "Log.SetTrigger(b)", allowRefresh: true}]
    object A
    object B
    object C)x");
    auto& looks = *view.getComponentInChildren<SceneObjectStateManager>();
    // An index past the end, 5, still shows C, which belongs to all states, while -1 switches off
    // C too. Neither sends a message.
    const std::pair<int, std::string> steps[] = {{0, "AC"}, {0, "AC"}, {1, "BC"}, {1, "BC"}, {5, "C"}, {-1, ""}};
    for (const auto& [index, expected] : steps) {
        looks.GoToState(index);
        std::string shown;
        for (int i = 0; i < 3; ++i)
            if (looks.object().child(i)->isActive()) shown += looks.object().child(i)->name;
        EXPECT_EQ(shown, expected) << index;
    }
    // From -1 the next state is 0, the one before 0 wraps round to 1, and the random choice leaves
    // 1 for 0. That adds aba to the abb of the steps, where the second b comes from allowRefresh.
    looks.GoToNextState();
    looks.GoToPreviousState();
    looks.GoToRandomState();
    EXPECT_EQ(said, "abbaba");
    // With a single state left there is no other to choose, and the random choice has to settle
    // for 0.
    looks.states.pop_back();
    looks.GoToRandomState();
    EXPECT_EQ(looks.activeState(), 0);
}

TEST_F(MessengersTest, AColourStopsWhereItIsWhenDisabledAndSnapsWhenEnabled) {
    Object& view = makeView(R"(  Image
  ColorStateManager  states=[{graphics: [{graphic: /, color: #000000}]},
                             {graphics: [{graphic: /, color: #ff0000, tweenDuration: 1}]}])");
    const Image& image = *view.getComponent<Image>();
    // The red part can only be seen rising if state 0 has made the image black first. The tween is
    // eased: 0.3 of its second brings about half the change.
    view.getComponent<ColorStateManager>()->TweenToState(1);
    headless.run(0.3f);
    view.setActive(false);
    headless.run(1);
    EXPECT_NEAR(image.color().r, 0.5, 0.1);
    // Enabling doesn't take the tween up again but puts the final colour in place before another
    // frame runs.
    view.setActive(true);
    EXPECT_EQ(image.color(), Color::red());
}

class AnimatorHelpersTest : public MessengersTest {
protected:
    // The members below are set by the time this body runs, so the controller goes to an animator
    // that already sits in its view.
    AnimatorHelpersTest() {
        animator.setController(AnimatorController::fromText(R"(controller
  bool on
  state Off
    behaviour OffStateBehaviour
    behaviour AnimatorDisablerBehaviour
    -> On  if on
  state On
    -> Off  if !on
)"));
    }
    // Has to stay above animator and setter, which are initialised from it in the order of
    // declaration.
    Object& view = makeView(
        "  Image\n  Text  enabled=false\n  Animator\n  VisibilityManager\n  UIComponentDisabler\n"
        "  AnimatorParameterSetter");
    Animator& animator = *view.getComponent<Animator>();
    AnimatorParameterSetter& setter = *view.getComponent<AnimatorParameterSetter>();
};

TEST_F(AnimatorHelpersTest, ARestingAnimatorIsSwitchedOffAndARequestWakesIt) {
    // The switch-off falls somewhere between frame 18 and frame 23 in the Off state.
    frames(18);
    EXPECT_TRUE(animator.enabled());
    frames(5);
    EXPECT_FALSE(animator.enabled());

    // The request wakes the animator first and sets the bool later, so after one frame it is
    // enabled and still reads false.
    setter.SetBoolTrue("on");
    frames();
    EXPECT_TRUE(animator.enabled());
    EXPECT_FALSE(animator.getBool("on"));
    frames(30);
    EXPECT_EQ(animator.stateName(), "On");

    // A request made while the view is inactive doesn't reach the animator, even after the view is
    // back, but its event is still raised.
    view.setActive(false);
    setter.SetBoolFalse("on");
    view.setActive(true);
    frames(5);
    EXPECT_TRUE(animator.getBool("on"));
    EXPECT_EQ(setter.OnBoolFalse.raisedCount(), 1);
}

TEST_F(AnimatorHelpersTest, AViewThatIsShownInItsFirstFrameKeepsItsAnimator) {
    setter.SetBoolTrue("on");
    // Well past the 23 frames after which a resting animator is off; a switch-off begun in Off
    // must not strike once On is reached.
    frames(40);
    EXPECT_TRUE(animator.enabled());
}

TEST_F(AnimatorHelpersTest, TheOffStateSwitchesComponentsAndKeepsTheCountBalanced) {
    auto& disabler = *view.getComponent<UIComponentDisabler>();
    disabler.populateComponents();
    // It begins with false although the animator is in Off already, so a state that is asked for
    // again must not move the count below 0.
    for (const bool on : {false, true, false, true}) {
        setter.SetBool("on", on);
        frames(6);
        // Collecting again while Image is switched off must not make the disabler forget to switch
        // it on later. Text was disabled from the start and has to stay so.
        disabler.populateComponents();
        EXPECT_EQ(view.getComponent<VisibilityManager>()->visible(), on ? 1 : 0);
        EXPECT_EQ(view.getComponent<Image>()->enabled(), on);
        EXPECT_FALSE(view.getComponent<Text>()->enabled());
    }
}

}  // namespace
