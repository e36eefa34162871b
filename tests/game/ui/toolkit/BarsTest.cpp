/*
 * These tests set values on sliders and ring-shaped bars and check what follows: colours, texts,
 * events and mesh. A value either applies at once or moves there over about a second, in which
 * case the test runs the clock a little past it. Several checks count events, so a listener
 * registered twice or an animation left running would show.
 */
#include "engine/canvas/Text.h"
#include "game/ui/toolkit/bars/ProgressBars.h"
#include "game/ui/toolkit/bars/SliderWatchers.h"
#include "game/ui/toolkit/bars/TavSlider.h"
#include "tests/game/ui/toolkit/ToolkitFixture.h"

namespace {

using BarsTest = ToolkitFixture;

TEST_F(BarsTest, WatchersFollowASliderOnceHoweverOftenTheyWereEnabled) {
    auto& slider = show<TavSlider>(R"(  TavSlider  maxValue=10
  Image
  Text
  SliderRangeColorSetter  slider=/  imagesToGetColors=[/:Image]  aboveRangeColor=#000000
  SliderValueToText  sliderLevel=/  quantityLevel=/:Text
  SliderValueChangedEvent)");
    // Each activation enables the watchers again. Had they subscribed anew without letting go, the
    // event counts below would be multiples.
    for (const bool active : {false, true, false, true}) slider.object().setActive(active);
    // Of a maximum of 10, up to 2.5 is red, up to 7.5 blue, and above that the black set in the
    // template. Halves round to the even number, so 2.5 reads 2 and 7.5 reads 8.
    const std::tuple<float, Color, const char*> cases[] = {
        {2.5, Color::red(), "2"}, {2.6, Color::blue(), "3"}, {7.6, Color::black(), "8"}, {7.5, Color::blue(), "8"}};
    for (const auto& [value, color, text] : cases) {
        slider.SetValue(value);
        EXPECT_EQ(slider.getComponent<Image>()->color(), color) << value;
        EXPECT_EQ(slider.getComponent<Text>()->text(), text);
    }
    // Raised for 2.6 and 7.5, the two blue values. The only decrease is from 7.6 to 7.5.
    EXPECT_EQ(slider.getComponent<SliderRangeColorSetter>()->onValueWithinRange.raisedCount(), 2);
    EXPECT_EQ(slider.getComponent<SliderValueChangedEvent>()->decreaseEvent.raisedCount(), 1);

    slider.SetSliderTargetValue(10);
    slider.TweenValue();
    headless.run(1.1f);
    EXPECT_EQ(slider.onValueHitMax.raisedCount(), 1);
    EXPECT_EQ(slider.getComponent<Image>()->color(), Color::green());
}

TEST_F(BarsTest, APressThatTurnsIntoAScrollGivesTheSliderItsValueBack) {
    auto& slider = show<TavSlider>("  use widgets/Slider");
    slider.SetValue(0.2f);
    PointerEvent finger;
    finger.position = screenPosition(rect(slider.object()));
    slider.onPointerDown(finger);
    // Pressing the middle of the slider moves it there at once, before it is known whether this is
    // a scroll.
    EXPECT_NEAR(slider.value(), 0.5f, 0.01f);
    finger.dragging = true;  // the list below has taken it
    slider.onPointerUp(finger);
    EXPECT_FLOAT_EQ(slider.value(), 0.2f);
}

TEST_F(BarsTest, ARingShowsItsLatestRequest) {
    auto& ring = show<RadialProgressBar>(
        "  Image\n  Text\n  RadialProgressBar  radialFillImage=/:Image  valueLabel=/:Text  showAsPercentage=false");
    // Forty-sevenths have no exact float. A label computed back from the fill and cut off could
    // read one too low.
    for (int value = 0; value < 47; ++value) {
        ring.UpdateProgress(static_cast<float>(value), 47, false);
        ASSERT_EQ(ring.valueLabel->text(), std::to_string(value));
    }
    ring.UpdateProgress(100, 100, true);
    frames(3);
    // Comes while the ring is still filling up. The earlier animation must stop, or it would reach
    // full within the next 1.1 seconds and raise onValueHitMax. A maximum of zero shows an empty
    // ring.
    ring.UpdateProgress(5, 0, false);
    headless.run(1.1f);
    EXPECT_EQ(ring.getComponent<Image>()->fillAmount(), 0);
    EXPECT_EQ(ring.onValueHitMax.raisedCount(), 0);
}

TEST_F(BarsTest, SegmentsStartAtTheTopAndOnlyWholeOnesAreFilled) {
    auto& ring = show<SegmentedRadialProgressBar>("  SegmentedRadialProgressBar  segments=4");
    // 0.49 of 4 segments is 1.96, so one is filled: the quarter right of the top.
    ring.SetFilledPercentage(0.49f);
    const auto& vertices = ring.mesh().vertices;
    ASSERT_EQ(vertices.size(), 4u * 85 * 4);
    for (const UiVertex& vertex : vertices)
        ASSERT_EQ(vertex.color.r == 255, vertex.position.x > -0.01f && vertex.position.y > 0.01f);
}

}  // namespace
