/*
 * Shows one small component at a time in a view built from template text and checks the text,
 * size, place or colour that it leaves behind. Most tests follow the same path: show() builds the
 * view, frames() lets the components do their work, and find() or rect() reads the result.
 * Components that need no more than a template and some time share one table, with a reading soon
 * after the start and another a second later. Two tests use a half-size window, where a pixel is
 * two canvas units.
 */
#include "engine/canvas/Image.h"
#include "engine/canvas/Text.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Sprite.h"
#include "engine/graphics/Texture.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/scene/Scenes.h"
#include "game/ui/toolkit/AnimatorHelpers.h"
#include "game/ui/toolkit/components/ItemCards.h"
#include "game/ui/toolkit/components/Proximity.h"
#include "game/ui/toolkit/components/RectTrackers.h"
#include "game/ui/toolkit/components/SceneHelpers.h"
#include "game/ui/toolkit/components/Screenshots.h"
#include "game/ui/toolkit/components/TextHelpers.h"
#include "tests/game/ui/toolkit/ToolkitFixture.h"

namespace {

using SmallComponentsTest = ToolkitFixture;

TEST_F(SmallComponentsTest, ParagraphsAreBrokenIntoLinesOfLikeLength) {
    // In this raw string \n is a backslash and a letter, turned into a line break when the
    // template is read. A line holding just a space counts as blank, blank lines in a row end up
    // as one, and a single break inside a paragraph is dropped without a space: shortline.
    Text& text = show<Text>(R"(  Text  fontSize=40  text="one two three four five six seven ten\n \n\nshort\nline"
  TextBalancedWrap  text=/)",
                            {600, 400});
    EXPECT_EQ(text.text(), "one two three four \nfive six seven ten\n\nshortline");

    // The tag is meant to be seen as it is written. If wrapping put the text back as ordinary
    // text, it would be taken for markup.
    text.setLiteralText("<size=900>Ann");
    text.getComponent<TextBalancedWrap>()->WrapText();
    EXPECT_TRUE(text.isLiteral());
}

TEST_F(SmallComponentsTest, TheBlurSpreadsALineEvenlyToBothSides) {
    Texture picture(9, 1, {0, 0, 0, 255});
    // The red pixel is in the middle of nine. A radius of 1 spreads it over three pixels of 255 /
    // 3 = 85 each, so nothing is lost and both sides match.
    picture.pixels()[4].r = 255;
    ScreenshotToImage::BlurTexture(picture, 1);
    std::vector<int> reds;
    for (const Color32 pixel : picture.pixels()) reds.push_back(pixel.r);
    EXPECT_THAT(reds, testing::ElementsAre(0, 0, 0, 85, 85, 85, 0, 0, 0));
}

TEST_F(SmallComponentsTest, DistancesAndPlacesCountTheSameInASmallWindow) {
    // Item is 10 canvas units from the target but only 5 pixels in this window. Measured in
    // pixels, it would come out at a different scale and alpha.
    Screen::setResolution(540, 960, false);
    show(R"(  MatchRectPosition  leaderRect=Item  followerRects=[Frame/Spot]
  TransformProximityScaleTarget
  object Item  at=(10, 0)  size=(30, 40)
    CanvasGroup
    TransformProximityScale  canvasGroup=.
  object Frame  at=(-200, 100)
    object Spot)");
    frames(2);
    EXPECT_NEAR(find("Item").transform().localScale().x, 0.9, 1e-3);
    EXPECT_NEAR(find<CanvasGroup>("Item").alpha, 0.5, 1e-3);
    // Spot has a parent at (-200, 100) and Item has not, so copying the local position would miss;
    // the two must meet on the screen.
    EXPECT_LT(distance(screenPosition(rect(find("Spot"))), screenPosition(rect(find("Item")))), 0.1);
    EXPECT_EQ(rect(find("Spot")).rect().size(), (Vec2{30, 40}));
}

TEST_F(SmallComponentsTest, ACueCardShowsItsStateAndTellsItsMessengers) {
    auto& card = show<PoolInventoryItemCue>(R"x(  StateEnteredReporter
  PoolInventoryItemCue  greenFill=Fill  newObject=New  stateEnteredReporter=/  upgradeMessenger=Ready
  object Fill
  object New
  object Glow
  object Ready
    StateEnteredMessenger  activeStates=["UpgradeReady"]
      stateEnteredMessages=[{send: "Glow.setActive(true)"}]
      stateExitedMessages=[{send: "Glow.setActive(false)"}])x");
    const auto shown = [&] {
        const auto isOn = [&](const char* name) { return card.object().findChild(name)->isActive(); };
        return std::tuple(isOn("Fill"), isOn("New"), isOn("Glow"));
    };
    // The template leaves Fill, New and Glow active; it is the card's first update that hides
    // them.
    frames();
    EXPECT_EQ(shown(), std::tuple(false, false, false));
    // Glow isn't wired to the card. The state goes to the reporter, from there to the messenger on
    // Ready, and its message switches Glow on; leaving the state switches it off.
    card.ItemState = PoolInventoryItemCue::ItemStates::UpgradeReady;
    card.New = true;
    frames();
    EXPECT_EQ(shown(), std::tuple(true, true, true));
    card.ItemState = PoolInventoryItemCue::ItemStates::FullyUpgraded;
    frames();
    EXPECT_EQ(shown(), std::tuple(false, true, false));
    // Reaches the messenger on Ready directly, so Glow comes on without a frame and without a
    // change of state; Fill stays off.
    card.UpgradeNow();
    EXPECT_EQ(shown(), std::tuple(false, true, true));
}

TEST_F(SmallComponentsTest, ALoadedSceneStandsBesideTheViewAndGoesWithItEvenBeforeItHasCome) {
    Object& view = show("  UISceneLoader  sceneName=\"TableRenderScene\"");
    // Switched off before the load could finish. The scene must not turn up afterwards with no
    // view to own it.
    view.setActive(false);
    frames(4);
    EXPECT_EQ(scenes().find("TableRenderScene"), nullptr);
    // The load is asked for, given up and asked for again before a frame runs, and the last
    // request counts.
    for (const bool active : {true, false, true}) view.setActive(active);
    frames(4);
    EXPECT_NE(scenes().find("TableRenderScene"), nullptr);
    // The scene is added to the present one; had it taken its place, the view would be gone.
    ASSERT_TRUE(view.isAlive());
    destroy(&view);
    frames(4);
    EXPECT_EQ(scenes().find("TableRenderScene"), nullptr);
}

TEST_F(SmallComponentsTest, APointerStretchesToWhereTheFingerHasPutItsTarget) {
    // With half-size pixels, the touch at (320, 480) is 50 pixels right of the middle, which is
    // (100, 0) on the canvas.
    Screen::setResolution(540, 960, false);
    show(R"(  Graphic
  SnapToPointerLocation  targetTransform=Target
  object Target  size=(20, 20)
  object Goal  at=(110, 0)  size=(20, 20)
    RectOverlapEvent  targetRect=Target
  object Arrow  pivot=(0.5, 0)  size=(10, 10)
    RectLookAtWorldPosition  targetRect=Target  stretch=true  padding=10
  object Line  pivot=(0.5, 0)  size=(10, 10)
    RectLookAtTarget  targetRect=Target  stretch=true  padding=10)");
    frames(3);
    EXPECT_EQ(find<RectOverlapEvent>("Goal").onOverlapTrue.raisedCount(), 0);
    swipe({{320, 480}});
    frames(3);
    // At 100 the target reaches from 90 to 110 and Goal from 100 to 120, so they overlap; before
    // the touch the target ended at 10.
    EXPECT_GT(find<RectOverlapEvent>("Goal").onOverlapTrue.raisedCount(), 0);
    for (const char* const name : {"Arrow", "Line"}) {
        const RectTransform& pointer = rect(find(name));
        // Both pointers turn about their lower end and stop short of the target by the padding, so
        // their height plus 10, along their own y axis, must lead to its centre.
        const Vec3 tip = pointer.toWorldPoint({0, pointer.rect().height + 10, 0});
        EXPECT_LT(distance(xy(root.transform().toLocalPoint(tip)), Vec2{100, 0}), 0.5) << name;
    }
}

TEST_F(SmallComponentsTest, ARectangleFollowsTheSizeOfWordsThatAreRelayedToIt) {
    Text& source = show<Text>(R"(  Text  text="Hi"
  TextValueRelay  runConstantly=true  targetTexts=[Copy]
  object Copy  size=(900, 100)
    Text  fontSize=40
  object Plate
    TextValueSizeFitter  text=Copy  padding=(20, 10)  updateConstantly=true)");
    // Changed after the view is up: the words have to pass from the source to Copy, and the width
    // of Copy on to Plate, with no call from here.
    source.setText("A much longer line");
    frames(2);
    EXPECT_NEAR(rect(find("Plate")).rect().width, find<Text>("Copy").preferredSize().x + 20, 6);
    // Rules out a Plate that still fits the first, short word.
    EXPECT_GT(rect(find("Plate")).rect().width, 200);
}

TEST_F(SmallComponentsTest, CharactersStandOnTheirCircle) {
    Text& text = show<Text>("  Text  text=\"OOO\"  fontSize=20\n  CircularText");
    frames(2);
    // Without vertices the loop below would check nothing and pass.
    ASSERT_FALSE(text.mesh().vertices.empty());
    // The margin of 25 leaves room for the letters themselves, whose corners lie inside and
    // outside the circle of radius 100.
    for (const UiVertex& vertex : text.mesh().vertices) EXPECT_NEAR(length(xy(vertex.position)), 100, 25);
}

TEST_F(SmallComponentsTest, ComponentsThatOnlyTemplatesDriveReachTheirValues) {
    using Measure = float (*)(Object& part);
    const Measure isActive = [](Object& part) { return part.isActive() ? 1.f : 0.f; };
    const Measure width = [](Object& part) { return rect(part).rect().width; };
    const Measure minWidth = [](Object& part) { return part.getComponent<LayoutElement>()->minWidth(); };
    const Measure turn = [](Object& part) { return part.transform().eulerAngles().z; };
    // The delay of 0.1 keeps the call out of the first three frames, so the early reading shows
    // the state before it.
    const auto onEnable = [](std::string call) {
        return "\n  EnableDisableMessenger  enableMessages=[{delayTime: 0.1, send: \"" + call + "\"}]";
    };
    // Some numbers follow from the template. The aspect ratio row is 50 high and so 50 * 2 = 100
    // wide. In a view of 400, AnchorOnEnable takes right as an inset, 400 - 10 - 30 = 360, while
    // AnchorOnAwake moves the right edge outwards, 400 - 10 + 30 = 420. Page 1 of three is
    // halfway, which makes half of maxRotation, 45.
    const struct {
        std::string lines;
        // A plain function pointer, so the lambdas given here can't capture anything and work from
        // the part alone.
        Measure measure;
        // Where the two differ, early proves that the component waits or starts from the old
        // value; where they are equal, the value is there soon and stays.
        float early, late;  // after three frames, and after a second
    } cases[] = {
        {"  TweenTransformOnEnable  tweenTarget=/  positionDuration=0.5  chainTween=Part\n  object Part", isActive, 0,
         1},
        {"  TweenCameraFOVOnEnable  camera=Part  fov=30  startDelay=0.2  duration=0.5\n  object Part\n"
         "    Camera  fieldOfView=50",
         [](Object& part) { return part.getComponent<Camera>()->fieldOfView; }, 50, 30},
        {onEnable("Part.TweenNow(true)") + "\n  object Part\n    LayoutElement  minWidth=40\n"
                                           "    TweenLayoutElement  layoutElement=.  duration=0.5",
         minWidth, 0, 40},
        {"  object Part  size=(10, 50)\n    LayoutElement\n"
         "    LayoutElementAspectRatio  maintainDimension=width  aspectRatio=2",
         minWidth, 100, 100},
        {"  object Part\n    AnchorOnEnable  left=10  right=30", width, 360, 360},
        {"  object Part\n    AnchorOnAwake  left=10  right=30", width, 420, 420},
        {onEnable("Part.InstantiateTemplate") +
             "\n  object Part\n    TemplateInstantiator  template=\"widgets/PageDot\"  destroyAfterSeconds=5",
         [](Object& part) { return static_cast<float>(part.childCount()); }, 0, 1},
        {onEnable("Pages.ScrollToPage") + R"(
  object Pages  size=(400, 400)
    ScrollView  content=./Content  horizontal=true  vertical=false
    PageSnapper
    ScrollSnapScrollToPage  horizontalScrollSnap=.  scrollToPage=1
    ScrollPositionToTransformRotation  scrollRect=.  scrollDirection=horizontal  rotateTransform=Part  rotateAxis=z
      maxRotation=90
    object Content
      object First
      object Second
      object Third
  object Part)",
         turn, 0, 45},
        {"  TransformProximityAction  targetTransform=Part  canvasGroup=Part\n  object Part  at=(18, 0)\n    "
         "CanvasGroup",
         [](Object& part) { return part.getComponent<CanvasGroup>()->alpha; }, 0.2f, 0.2f},
        {"  object Part\n    Image  sprite=\"art/currency/coins\"\n    AspectRatioFitter  aspectRatio=3\n"
         "    SpriteAspectRatioSetter",
         [](Object& part) { return part.getComponent<AspectRatioFitter>()->aspectRatio(); }, 1, 1},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.lines);
        Object& view = show(row.lines);
        frames(3);
        EXPECT_NEAR(row.measure(*view.findChild("Part")), row.early, 0.01);
        headless.run(1);
        EXPECT_NEAR(row.measure(*view.findChild("Part")), row.late, 0.01);
        destroy(&view);
    }
}

TEST_F(SmallComponentsTest, AToggleClipPlaysBackwardsFromItsEndAndThenForwardsAgain) {
    auto& player = show<LegacyAnimationPlayer>("  CanvasGroup\n  ClipPlayer\n  LegacyAnimationPlayer");
    // Alpha runs evenly from 0 to 1 in one second, so it can be read as the place in the clip.
    player.toggle = AnimationClip::fromText("clip\n  CanvasGroup.alpha  0=0  1=1 ease=Linear", "toggle");
    // A reference, so the checks below see the present value.
    const float& alpha = player.getComponent<CanvasGroup>()->alpha;
    // Off starts at the end of the clip, so a quarter of a second leaves 1 - 0.25 = 0.75. The full
    // second after that runs past the beginning, and On must start from 0 again.
    player.PlayToggleOff();
    headless.run(0.25f);
    EXPECT_NEAR(alpha, 0.75, 0.04);
    headless.run(1);
    player.PlayToggleOn();
    headless.run(0.25f);
    EXPECT_NEAR(alpha, 0.25, 0.04);
}

}  // namespace
