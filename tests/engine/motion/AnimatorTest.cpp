// Animators and clip players on objects written as templates.
#include "engine/base/Exception.h"
#include "engine/math/Color.h"
#include "engine/motion/Animator.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "tests/support/HeadlessTest.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Collects what operations and state behaviours were called, in order, with a space after each
// entry. It is global because the engine creates the objects that write to it from text.
std::string trace;

// Target for the clips: tracks write to its fields and events call its operations, both found
// through the names registered in describe. The texts can say Lamp without the prefix Test.
class Lamp : public Component {
public:
    static void describe(TypeDescription<Lamp>& type) {
        type.name("Test.Lamp")
            .base<Component>()
            .field("light", &Lamp::light)
            .field("color", &Lamp::color)
            .field("text", &Lamp::text)
            .operation("say", &Lamp::say)
            .operation("press", &Lamp::press)
            .operation("hide", &Lamp::hide);
    }
    void say(std::string word) { trace += word + " "; }
    // Called from a clip's event, so it sets a trigger while the animator is in the middle of its
    // step.
    void press() { getComponent<Animator>()->setTrigger("press"); }
    void hide() { object().setActive(false); }
    float light = 0;
    Color color;
    std::string text;
};

// Notes when its state is entered and left. The name comes from the controller text and tells the
// states apart in the trace.
class Teller : public StateBehaviour {
public:
    static void describe(TypeDescription<Teller>& type) {
        type.name("Test.Teller").base<StateBehaviour>().field("name", &Teller::name);
    }
    void machineEntered(Animator&) override { trace += name + ".machine "; }
    void entered(Animator&) override { trace += name + ".in "; }
    void exited(Animator&) override { trace += name + ".out "; }
    std::string name;
};

class Animators : public HeadlessTest {
protected:
    Animators() : HeadlessTest({.contentFolder = "tests/data/content"}) {
        // Has to come before any template or controller is read, since their texts refer to these
        // types by name.
        registerTypes<Lamp, Teller>();
        trace.clear();
        // Raised so that a step of several seconds reaches the animators uncut.
        gameClock().largestFrameStep = 100;
    }
    void step(float seconds = 0.1f) { headless.longFrame(seconds); }
    // Empties the trace as it returns it, so an expectation sees only what happened since the one
    // before.
    std::string heard() { return std::exchange(trace, {}); }
    // Builds a lamp with an animator and a child called Shade for tracks to aim at, and leaves the
    // component in lamp. The controller is set directly, without a content file.
    Animator& animate(std::string_view controller) {
        Object& object = make("object Lamp\n  Lamp\n  Animator\n  object Shade");
        Animator& animator = *object.getComponent<Animator>();
        animator.setController(AnimatorController::fromText(controller));
        lamp = object.getComponent<Lamp>();
        return animator;
    }
    Lamp* lamp = nullptr;
};

TEST_F(Animators, StatesFollowTheirParameters) {
    Animator& animator = animate(R"(
controller
  bool on
  int count=2
  trigger press
  state Off
    behaviour Teller  name=off
    Lamp.light  0.2=0 ease=Linear
    -> On  if on count>1
  state On
    behaviour Teller  name=on
    Lamp.light  0=0  0.4=1 ease=Linear
    Lamp.text  0=dim  0.2=bright
    Shade.active  0.3=false
    at 0 -> say(start)
    at 0.4 -> say(end)
    -> Off  if !on
  any -> Flash  if press
  state Flash                     # a clip without length
    at 0 -> say(flash)
    -> On  if ended
)");
    lamp->light = 4;
    step();
    step();
    // The first step enters the state at time 0, and the second advances it by 0.1. The track has
    // no key at 0, so it starts from the 4 found there and is halfway to 0.
    EXPECT_FLOAT_EQ(lamp->light, 2) << "from the value that was there";
    // Both conditions must hold for the transition; count starts at 2, so on was the only one
    // lacking.
    animator.setBool("on", true);
    EXPECT_EQ(heard(), "off.machine off.in ") << "the first state is entered like any other";
    step();
    EXPECT_EQ(heard(), "off.out on.machine on.in start ");
    step(0.2f);
    EXPECT_FLOAT_EQ(lamp->light, 0.5f);
    EXPECT_EQ(lamp->text, "bright");
    // The key that hides Shade is at 0.3, and only 0.2 has passed.
    EXPECT_TRUE(lamp->object().findChild("Shade")->isActiveSelf());
    step(3);
    EXPECT_EQ(lamp->light, 1);
    EXPECT_EQ(heard(), "end ");
    lamp->light = 7;
    step();
    EXPECT_EQ(lamp->light, 7) << "an ended clip lets go";

    // The hash of a name works in place of the name.
    animator.setTrigger(parameterHash("press"));
    step();
    EXPECT_EQ(heard(), "on.out flash ");
    // Taking the transition used up the trigger.
    EXPECT_FALSE(animator.getBool("press"));
    step();
    // A clip without length has ended by the next step, so Flash moves on by itself. The machine
    // call comes again on this second entry, not just on the first.
    EXPECT_EQ(heard(), "on.machine on.in start ");
    EXPECT_EQ(animator.stateName(), "On");

    animator.setBool("", true);
    animator.setBool("unknown", true);
    animator.setBool("unknown", true);
    int warnings = 0;
    // Two calls with the same unknown name must leave a single line in the log.
    for (const auto& line : headless.log()) warnings += line.text.ends_with("no parameter unknown");
    EXPECT_EQ(warnings, 1);
}

TEST_F(Animators, ATurnThatBeginsAnywhereTakesTheShortWay) {
    animate("controller\n  state Turn\n    Shade.rotation  0.2=(0, -90, 0) ease=Linear\n");
    Transform& shade = lamp->object().findChild("Shade")->transform();
    shade.setEulerAngles({0, -70, 0});
    step();
    step();
    // From -70 to -90 is a turn of 20 degrees, and its middle, -80, reads as 280. Blending the
    // read angle 290 with -90 as plain numbers would give 100.
    EXPECT_NEAR(shade.eulerAngles().y, 280, 0.01f);
}

TEST_F(Animators, EventsComeOnceAPassHoweverLongTheFrame) {
    Animator& animator = animate(R"(
controller
  trigger press
  state Loop
    clip looped=true
    at 0 -> say(a)
    at 0.5 -> say(b)
    at 1 -> say(c)
    -> Hidden  if press
  state Hidden
    at 0 -> press
    at 0 -> say(d)
    at 0.1 -> hide
    at 0.1 -> say(never)
    -> Loop  if press
)");
    step();
    // The last event sets the length to 1, so this covers two whole passes and three quarters of a
    // third. The event at 1 still comes before the one at 0 of the next pass.
    step(2.75f);
    EXPECT_EQ(heard(), "a b c a b c a b ");
    animator.setTrigger("press");
    step();
    EXPECT_EQ(heard(), "d ");
    EXPECT_TRUE(animator.getBool("press")) << "set by the event: it counts in the next step";
    animator.resetTrigger("press");
    // The event at 0.1 deactivates the object, which also stops the second event of the same
    // moment. Without the reset before it, the trigger would have led back to Loop.
    step(9);
    EXPECT_EQ(heard(), "");
    animator.setTrigger("press");  // while it is inactive
    lamp->object().setActive(true);
    step();
    // Activating the object again begins at the first state. The trigger set in the meantime
    // survives and takes effect one step later.
    EXPECT_EQ(animator.stateName(), "Loop");
    step();
    EXPECT_EQ(animator.stateName(), "Hidden");
}

TEST_F(Animators, DisablingBeginsAnewUnlessTheStateIsKept) {
    Animator& animator = animate(R"(
controller
  bool on
  state Off
    -> On  if on
  state On
    Lamp.light  0=0  1=1 ease=Linear
)");
    for (const bool keeps : {false, true}) {
        animator.keepState = keeps;
        animator.setBool("on", true);
        step();
        step();
        step(0.25f);
        animator.setEnabled(false);
        // No time passes for a disabled animator. With the state kept, On has run 0.1 + 0.25
        // before and 0.25 after, which gives the 0.6 checked at the end.
        step();
        animator.setEnabled(true);
        step(0.25f);
        EXPECT_EQ(animator.stateName(), keeps ? "On" : "Off");
        // Without keepState the parameters fall back to their starting values too, not only the
        // state.
        EXPECT_EQ(animator.getBool("on"), keeps);
    }
    EXPECT_FLOAT_EQ(lamp->light, 0.6f);
}

TEST_F(Animators, LaterLayersWriteOverEarlierOnes) {
    Animator& animator = animate(R"(
controller
  state Normal
    Lamp.color  0=#ffffff
  layer Red  weight=0
    state Tint
      Lamp.color  0=#ff0000
)");
    step();
    step();
    // A layer of weight 0 writes nothing, although its state has been entered.
    EXPECT_EQ(lamp->color, Color::white());
    animator.setLayerWeight(animator.layerIndex("Red"), 1);
    step();
    EXPECT_EQ(lamp->color, Color::red());
    animator.setLayerWeight(1, 0);
    step();
    EXPECT_EQ(lamp->color, Color::white()) << "the layers below show again";

    const auto other = AnimationClip::fromText("clip\n  Lamp.light  0=3\n  at 0 -> say(other)");
    animator.overrideClip(*animator.controller()->clips().front(), other);
    // Disabling makes the animator begin anew, so the state is entered again, now with the
    // replacement clip.
    animator.setEnabled(false);
    animator.setEnabled(true);
    step();
    EXPECT_EQ(lamp->light, 3);
    animator.restartClip();
    animator.stopPlayback();
    step();
    // This one word is from the step before the restart. Stopping right after restartClip keeps
    // the restarted clip from firing its event at 0; a later restart plays it again.
    EXPECT_EQ(heard(), "other ");
    animator.restartClip();
    step();
    EXPECT_EQ(heard(), "other ");
}

TEST_F(Animators, MistakesFailTheLoadAndNameFileAndLine) {
    // Returns an empty text if nothing was thrown, so a load that wrongly succeeds fails the
    // comparison as well.
    const auto messageOf = [](const auto& load) -> std::string {
        try {
            load();
        } catch (const Exception& failure) {
            return failure.what();
        }
        return "";
    };
    const struct {
        std::string_view line, problem;
    } controllers[] = {
        {"-> On  if on", "c:3: there is no state On"},
        {"-> Off  if out", "c:3: there is no parameter out"},
        {"-> Off", "c:3: a transition says when"},
        {"Lamp.light 0", "c:3: a track is written like this"},
        {"Lamp.light x=1", "c:3: "},
        {"behaviour Teler", "c:3: there is no state behaviour Teler"},
    };
    for (const auto& c : controllers)
        EXPECT_THAT(messageOf([&] {
                        // The tested line is always the third, and c is the name given to the
                        // text, hence c:3 in the messages.
                        AnimatorController::fromText("controller\n  state Off\n    " + std::string(c.line), "c");
                    }),
                    HasSubstr(c.problem));

    // One exception reports several mistakes together. The missing object and operation can only
    // be noticed once the controller meets the object that uses it.
    EXPECT_THAT(messageOf([&] { Template::fromText("object A\n  Lamp\n  Animator  controller=Broken", "t"); }),
                AllOf(HasSubstr("Broken.txt:3: there is no object Lid in A"), HasSubstr("Broken.txt:4: "),
                      HasSubstr("Broken.txt:5: A has no operation sing")));
}

TEST_F(Animators, ClipPlayersPlayForwardsAndBackwards) {
    ClipPlayer& player = *make("object Lamp\n  Lamp\n  ClipPlayer").getComponent<ClipPlayer>();
    const Lamp& light = *player.getComponent<Lamp>();
    player.clip = AnimationClip::fromText(
        "clip\n  Lamp.light  0=0  1=1 ease=Linear\n  at 0.1 -> say(a)\n  at 0.9 -> say(b)", "toggle");
    player.play();
    step(0.6f);
    EXPECT_FLOAT_EQ(light.light, 0.6f);
    // Jumps from 0.6 to the end and plays backwards from there, so 0.25 later the light is at
    // 0.75.
    player.state("toggle").time = player.state("toggle").length;
    player.state("toggle").speed = -1;
    step(0.25f);
    EXPECT_FLOAT_EQ(light.light, 0.75f);
    EXPECT_TRUE(player.isPlaying());
    step(3);
    EXPECT_EQ(light.light, 0);
    // The jump passed over b without calling it. On the way back b is met at 0.9 and a at 0.1.
    EXPECT_EQ(heard(), "a b a ");
    EXPECT_FALSE(player.isPlaying());
    // A name without a clip is no error; nothing starts.
    player.play("other");
    EXPECT_FALSE(player.isPlaying());
}

}  // namespace
