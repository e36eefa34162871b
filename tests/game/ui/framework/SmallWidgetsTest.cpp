/*
 * Exercises small parts of the interface one by one: the text editor, hints, the spotlight,
 * loading visuals, a slider with a number field, palettes and the frame rate meter. Most tests put
 * the part on a page made from template text, drive it through its own methods or through typed
 * input, and compare the visible result. Where time matters they advance the headless clock in
 * steps placed on either side of a limit.
 */
#include "engine/canvas/Canvas.h"
#include "engine/canvas/InputField.h"
#include "engine/canvas/Text.h"
#include "engine/device/Device.h"
#include "game/core/scene/AssetUtils.h"
#include "game/ui/framework/locks/InputLockManager.h"
#include "game/ui/framework/widgets/ColorPaletteSetter.h"
#include "game/ui/framework/widgets/FrameRate.h"
#include "game/ui/framework/widgets/Hints.h"
#include "game/ui/framework/widgets/SmallWidgets.h"
#include "tests/support/UITest.h"

using testing::ElementsAre;

namespace {

class SmallWidgetsTest : public UITest {
protected:
    // The parts are pasted under the page as they are, so they need two spaces of indentation to
    // belong to it.
    void show(const std::string& parts) {
        addTemplate("Page", "object Page\n  RectTransform  anchor=fill\n  UIScreen\n" + parts);
        openScreen("Page");
    }
    // Takes the first match below the screen layer, also when it is inactive. It suits pages that
    // hold one part of the type.
    template<class T>
    T& part() {
        return *layer(LayerType::Screen).getComponentInChildren<T>(true);
    }
    // Records the outcome as a sign and a text, "+" for confirmed and "-" for cancelled. The last
    // argument limits the text to 8 characters.
    void edit(const std::string& text) {
        ui().openGenericKeyboard(
            text, [this](bool success, const std::string& result) { edits.push_back((success ? "+" : "-") + result); },
            {}, 8);
    }

    std::vector<std::string> edits;
};

TEST_F(SmallWidgetsTest, AnEditEndsOnceWithWhatWasTyped) {
    edit("Hi");
    // An edit is already running, so this one is turned away with an empty "-" and the first goes
    // on.
    edit("second");
    frames();
    EXPECT_TRUE(InputLockManager::hasLock("GENERIC_KEYBOARD_LOCK"));
    // "Hi all of you" is cut at the limit of 8 characters and ends as "Hi all o".
    type(" all of you");
    type("\n");
    settle();
    edit("A");
    frames();
    pressBack();
    settle();
    edit("B");
    ui().forceCancelAnyOpenGenericKeyboard();
    settle();
    // Without a device keyboard the game shows its own editor, which is confirmed by its OK button
    // instead of a line break.
    device().keyboard.available = false;
    edit("C");
    type("ue");
    frames(2);
    picture("text-editor");
    press("OK");
    settle();
    EXPECT_THAT(edits, ElementsAre("-", "+Hi all o", "-A", "-B", "+Cue"));
    EXPECT_FALSE(sees("CANCEL"));
}

TEST_F(SmallWidgetsTest, AHintsShowAndHideCutEachOtherShort) {
    show("  use views/TutorialBox\n  use views/WaitForServer  at=(0, -300)");
    auto& box = part<TutorialBox>();
    box.setHintText("Take aim");
    box.setBodyText("Drag anywhere on the table to turn the cue.");
    const Promise<> cutShort = box.show();
    // Long enough for the box to be on its way but not fully shown. Each opposite call must then
    // settle the promise of the one it interrupts at once, or its caller would wait forever.
    frames(25);
    const Promise<> hidden = box.hide();
    EXPECT_FALSE(cutShort.isPending());
    const Promise<> shown = box.show();
    EXPECT_FALSE(hidden.isPending());
    part<WaitForServerWidget>().setData("Waiting for the server");
    part<WaitForServerWidget>().show();
    ASSERT_TRUE(headless.runUntil(shown));
    picture("hints");
    EXPECT_TRUE(sees("Take aim"));
    EXPECT_TRUE(sees("Waiting for the server"));
    // An interrupted animation must not leave the box at a scale in between.
    EXPECT_EQ(box.transform().localScale().x, 1);
}

TEST_F(SmallWidgetsTest, ASpotlightSurroundsItsTarget) {
    show(R"(  object Target  anchor=bottomLeft  at=(200, 300)  size=(100, 50)
  object Overlay  anchor=fill
    SpotlightController  center=Overlay/Hole  left=Overlay/Left  bottom=Overlay/Low  padding={left: 10, right: 10, top: 5, bottom: 5}
    object Hole
    object Left
    object Low)");
    part<SpotlightController>().spotlightOnRect(&find<RectTransform>("Target"));
    frames();
    const auto sizeOf = [&](const char* name) { return find<RectTransform>(name).rect().size(); };
    // The hole is the target plus its padding: 100 + 10 + 10 wide and 50 + 5 + 5 high. The left
    // part fills the 200 - 10 = 190 beside it at the same height, and the lower one the 300 - 5 =
    // 295 beneath.
    EXPECT_NEAR(length(sizeOf("Hole") - Vec2{120, 60}), 0, 0.05f);
    EXPECT_NEAR(length(sizeOf("Left") - Vec2{190, 60}), 0, 0.05f);
    EXPECT_NEAR(sizeOf("Low").y, 295, 0.05f);
}

TEST_F(SmallWidgetsTest, OnlyALongWaitGetsItsAnimation) {
    show("  object List\n    CanvasGroup\n  LoadingVisualHelperController  componentsToHide=[List]");
    auto& helper = part<LoadingVisualHelperController>();
    const CanvasGroup& list = find<CanvasGroup>("List");
    const Promise<> older, newer;
    helper.setData(older, 2);
    helper.setData(newer, 2);
    // The older promise was replaced by the newer, so its end must not reveal the list.
    older.resolve();
    headless.run(1.5f);
    // After 1.5 s the delay of 2 s has not passed: the list is hidden, but no animation runs yet.
    // At 2.5 s it does.
    EXPECT_EQ(helper.loadingOn.raisedCount(), 0);
    EXPECT_EQ(list.alpha, 0);
    headless.run(1);
    EXPECT_GT(helper.loadingOn.raisedCount(), 0);
    newer.resolve();
    headless.run(0.4f);
    EXPECT_EQ(list.alpha, 1);
}

TEST_F(SmallWidgetsTest, ATypedNumberMovesTheSliderWhenTheEditEnds) {
    show("  SliderWithInput\n  use widgets/Slider  maxValue=20  at=(0, 300)\n  use widgets/InputField");
    auto& both = part<SliderWithInput>();
    both.setValue(1);
    press(part<InputField>().object());
    part<InputField>().setText("12");
    frames();
    // Half-typed numbers must not move the slider. The 12 counts only when the line break ends the
    // edit.
    EXPECT_EQ(both.value(), 1);
    type("\n");
    EXPECT_EQ(both.value(), 12);
}

TEST_F(SmallWidgetsTest, APaletteKeepsAlphaAndACopyKeepsWhatItIgnores) {
    show("  Text  text=Nine  color=#FFFFFF80\n  ColorPaletteSetter  groups=[{graphics: [/]}]");
    part<ColorPaletteSetter>().SetTeam(2);
    // The team's colour replaces the white, while the alpha of 80 comes from the text itself.
    EXPECT_EQ(rgbaText(part<Text>().color()), "00000080");
    Text& copy = *make("object Copy\n  RectTransform\n  Text  text=Eight").getComponent<Text>();
    // The names in the list are left out of the copy, so the colour is taken over and "Eight"
    // stays.
    ASSERT_TRUE(AssetUtils::GetCopyOf(copy, part<Text>(), {"text"}));
    EXPECT_EQ(rgbaText(copy.color()) + copy.text(), "00000080Eight");
}

TEST_F(SmallWidgetsTest, LongFramesAreCountedAsHitches) {
    auto& meter = managers().addComponent<FPSManager>();
    headless.longFrame(0.134f);
    meter.setNumHitchesForShotMeter(true);
    headless.longFrame(0.133f);
    headless.longFrame(0.733f);
    // The three frames last 134 + 133 + 733 = 1000 ms, on average 333.3 ms or 3 frames per second.
    // A hitch must be longer than the 133 ms threshold, so the middle frame is not one. The shot
    // meter was switched on after the first hitch and counts only the last.
    EXPECT_EQ(meter.getFPSData(true).ToString(),
              "FPSData: interval=1s avgFrameTime=333.3ms averageFPS=3.0 longestFrame=733.0ms numHitches=2 "
              "numHitchesShotMeter=1 hitchThreshold=133ms");
    // Read straight after the call with true, the average is 0: that call began a new measurement.
    EXPECT_EQ(meter.getFPSData(false).averageFPS, 0);
}

}  // namespace
