/*
 * Runs single tween components on a canvas and compares what they do to their objects with known
 * numbers at chosen moments. The views are built from template lines through the fixture's show(),
 * which places them under the canvas root. The first test drives its members through a
 * TavTweenManager, the others call the components directly. Time moves in frames or seconds of the
 * headless engine, with 30 frames making half a second, so the expected values follow from
 * durations and not from the real clock.
 */
#include "engine/canvas/Image.h"
#include "engine/canvas/Text.h"
#include "engine/data/Culture.h"
#include "game/ui/toolkit/TavTweenManager.h"
#include "game/ui/toolkit/tweens/OnEnableTweens.h"
#include "game/ui/toolkit/tweens/SpawnedObjects.h"
#include "game/ui/toolkit/tweens/TavDoTextCharacterEffects.h"
#include "tests/game/ui/toolkit/ToolkitFixture.h"

namespace {

using TweenMembersTest = ToolkitFixture;

// The manager and the member sit on the same object, and no row sets a duration: half a second is
// the middle of the default one.
TEST_F(TweenMembersTest, EachMemberLeadsItsValueBetweenItsStates) {
    const auto height = [](Object& view) { return rect(view).sizeDelta().y; };
    // Two rows turn to 450 degrees, which looks like 90 at the end. TavDoRotate makes the whole
    // turn and is at 225 half way, where up().x is 0.707; TavDoRotateWorldSpace takes the short
    // way and is at 45, where it is -0.707. In the row with heightItems, the inactive B adds
    // nothing: 1 + 0.4 = 1.4.
    const struct {
        const char* lines;
        std::function<float(Object&)> value;
        // The value before the first show and the one after a hide are separate columns, because a
        // hide may end elsewhere: the scale begins at 0 but leaves to 3.
        float setOff, halfWay, on, off;  // half way: after 0.5 s
    } cases[] = {
        {"TavDoScale onParameters={easeMethod: Linear} offParameters={endScale: (3, 3, 3)}",
         [](Object& view) { return view.transform().localScale().x; }, 0, 0.5, 1, 3},
        {"TavDoMoveTransform isLocal=true onParameters={startPosition: (0, 2, 0), endPosition: (0, 4, 0), easeMethod: "
         "Linear}",
         [](Object& view) { return view.transform().localPosition().y; }, 2, 3, 4, 0},
        {"TavDoRotate onParameters={endRotation: (0, 0, 450), easeMethod: Linear}",
         [](Object& view) { return view.transform().up().x; }, 0, 0.707, -1, 0},
        {"TavDoRotateWorldSpace onParameters={endRotation: (0, 0, 450), easeMethod: Linear}",
         [](Object& view) { return view.transform().up().x; }, 0, -0.707, -1, 0},
        {"TavDoPivot onParameters={startPivot: (0, 0), endPivot: (1, 1), easeMethod: Linear}",
         [](Object& view) { return rect(view).pivot().x; }, 0, 0.5, 1, 0.5},
        {"TavDoRectTransform onParameters={start: {sizeDelta: (1, 1)}, end: {sizeDelta: (3, 3)}, easeMethod: Linear} "
         "offParameters={end: {anchoredPosition: (5, 5)}}",
         height, 1, 2, 3, 3},
        {"LayoutElement\n  TavDoLayoutElement onParameters={initialMinSize: (1, 1), toggledMinSize: (3, 3)}",
         [](Object& view) { return view.getComponent<LayoutElement>()->minHeight(); }, 1, 3, 3, 1},
        {"TavDoVariableExpandCollapse collapsedHeight=1 heightItems=[A, B]\n  object A size=(1, 0.4)\n  object B "
         "active=false",
         height, 1, 1.2, 1.4, 1},
        {"CanvasGroup\n  TavDoFade onParameters={startAlpha: 0.4} offParameters={endAlpha: 0.2}",
         [](Object& view) { return view.getComponent<CanvasGroup>()->alpha; }, 0.2, 0.7, 1, 0.2},
        {"Image\n  TavDoImageColor onParameters={startColor: #000000, easeMethod: Linear} offParameters={endColor: "
         "#333333}",
         [](Object& view) { return view.getComponent<Image>()->color().g; }, 0, 0.5, 1, 0.2},
        {"TavDoRawImageUV onParameters={startValues: (1, 0, 1, 1), endValues: (2, 0, 1, 1)}",
         [](Object& view) { return view.getComponent<RawImage>()->uvRect().x; }, 1, 1.5, 2, 0},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.lines);
        Object& view = show(std::string("  TavTweenManager  tweens=[/]\n  ") + row.lines);
        auto& manager = *view.getComponent<TavTweenManager>();
        // Nothing has been called yet, so this is the state the view takes on by itself when it is
        // created.
        EXPECT_NEAR(row.value(view), row.setOff, 1e-3);
        manager.On();
        frames(30);
        EXPECT_NEAR(row.value(view), row.halfWay, 0.1);
        // Together with the 30 frames this makes 1.1 s, a little more than the tween needs.
        headless.run(0.6f);
        EXPECT_NEAR(row.value(view), row.on, 1e-3);
        EXPECT_EQ(manager.Phase(), PhaseState::On);
        manager.Off();
        headless.run(1.1f);
        EXPECT_NEAR(row.value(view), row.off, 1e-3);
        EXPECT_EQ(manager.Phase(), PhaseState::Off);
    }
}

// The figures below fit a fade of 0.5 s per character with 0.1 s between turns. The c has the
// third turn and starts at 0.2 s, so the whole ends at 0.7 s, or 42 frames. Had the blank taken a
// turn, the c would be nearly invisible at the first check.
TEST_F(TweenMembersTest, CharactersComeOneAfterTheOtherAndBlanksTakeNoTurn) {
    auto& effects = show<TavDoTextCharacterEffects>(R"(  Text  text="ab c"
  TavDoTextCharacterEffects  onEffects={fade: {active: true}, offset: {active: true, value: (10, -20, 0)}}
    offEffects={fade: {active: true}})");
    Text& text = *effects.getComponent<Text>();
    std::vector<float> places;
    effects.onFadeONBegin.add(effects, [&](Vec2 middle) { places.push_back(middle.x); });
    // The characters can be read after a frame, once the text has been laid out.
    frames();
    EXPECT_EQ(text.characters()[0].alpha, 0);
    EXPECT_EQ(text.characters()[3].offset, (Vec2{15, -20}));

    effects.TweenOn();
    frames(18);
    rect(effects.object()).setSizeDelta({500, 400});  // a new layout doesn't lose the effect
    frames();
    // 19 frames are 0.32 s: the first character has come 0.32 / 0.5, about 0.6, and the last one
    // 0.12 / 0.5, about 0.2.
    EXPECT_NEAR(text.characters()[0].alpha, 0.6, 0.05);
    EXPECT_NEAR(text.characters()[3].alpha, 0.2, 0.05);
    frames(21);
    EXPECT_EQ(effects.OnONTweenComplete.raisedCount(), 0);
    frames(4);
    EXPECT_EQ(effects.OnONTweenComplete.raisedCount(), 1);
    // One call each for a, b and c; the blank has no beginning of its own.
    EXPECT_EQ(places.size(), 3u);

    effects.TweenOff();
    frames(46);
    EXPECT_EQ(effects.OnOFFTweenComplete.raisedCount(), 0);
    frames(4);
    EXPECT_EQ(effects.OnOFFTweenComplete.raisedCount(), 1);
}

// The numbers fit a period of 2 s, so 3 s are one and a half. The rotation adds up, 1.5 * 60 = 90
// degrees, while the position goes up by 10 and is half way back at 5.
TEST_F(TweenMembersTest, AnEndlessSpinGoesOnFromPeriodToPeriodAndPausesWithoutItsDrift) {
    auto& loop =
        show<LoopTweenOnEnable>("  LoopTweenOnEnable  tweenTarget=/  position=(0, 10, 0)  rotation=(0, 0, 60)");
    const float start = loop.transform().position().y;
    headless.run(3);
    EXPECT_NEAR(loop.transform().eulerAngles().z, 90, 1);
    EXPECT_NEAR(loop.transform().position().y - start, 5, 0.3);
    // A pause keeps the angle that was reached but takes the drift back to where the object
    // started.
    loop.pause();
    headless.run(1);
    EXPECT_NEAR(loop.transform().eulerAngles().z, 90, 1);
    EXPECT_NEAR(loop.transform().position().y - start, 0, 0.3);
}

// The start is parsed from the shown text, with the dots that German uses between groups of
// digits. Both numbers exceed 32 bits.
TEST_F(TweenMembersTest, ANumberCountsOnFromWhatIsShownAndOtherTweensSurviveAFollower) {
    Culture::setCurrent(Culture::find("de-DE"));
    auto& counter = show<TweenTextNumericalValue>(
        "  Text  text=\"3.000.000.000\"\n  TweenTextNumericalValue  textComponent=/  TargetValue=3000000101\n  "
        "TweenTransformOnUpdate");
    counter.OnTweenValue();
    // Sets a second tween going on the same object, which must not end the count.
    counter.getComponent<TweenTransformOnUpdate>()->position = {5, 5, 0};
    frames(10);
    // Still less than 100 above the start; a count from zero wouldn't have these digits.
    EXPECT_THAT(counter.textComponent->text(), testing::StartsWith("3.000.000.0"));
    headless.run(1);
    EXPECT_EQ(counter.textComponent->text(), "3.000.000.101");
    // The culture is shared by the whole process, so later tests need it put back.
    Culture::setCurrent(Culture::find("en-US"));
}

TEST_F(TweenMembersTest, ClonesFlyToTheirDestinationAndGoWithTheirOrigin) {
    auto& origin = show<UISpawnedObjectOrigin>(R"(  object Origin
    UISpawnedObjectOrigin  Clones=3  spawnInterval=0.6  cloneTemplate=Coin  cloneDestination=Purse  spawnCompleteDelay=0.1
  object Purse  at=(300, 500)
    UISpawnedObjectDestination
  object Coin  active=false)");
    Ref<Object> latest;
    // The event doesn't say which clone has ended, so this looks at the last one spawned. That
    // works as long as a clone arrives before the next one appears. The purse's (300, 500) is
    // counted from the middle of the canvas, here (540, 960), which gives (840, 1460).
    origin.deathEvents.add(origin, [&] { EXPECT_LT(distance(screenPosition(rect(*latest)), {840, 1460}), 1); });
    origin.OnSpawnClones([&](Object& clone) { latest = &clone; });
    headless.run(origin.DurationOfAnim() + 0.3f);
    EXPECT_EQ(origin.cloneDestination->hitEvents.raisedCount(), 3);
    EXPECT_EQ(origin.spawnCompleteEvents.raisedCount(), 1);

    origin.OnSpawnClones();
    frames(5);
    // Switched off after 5 frames, with the spawning under way. The clones have to go too: Origin,
    // Purse and Coin are the three children left, and the completion isn't raised a second time.
    origin.setEnabled(false);
    headless.run(3);
    EXPECT_EQ(find("View").childCount(), 3);
    EXPECT_EQ(origin.spawnCompleteEvents.raisedCount(), 1);
}

}  // namespace
