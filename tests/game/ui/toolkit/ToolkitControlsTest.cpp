/*
 * Puts buttons, a toggle and a gradient on a canvas, moves fingers over them through gameInput()
 * and checks scale, state, events and vertex colours. An event given to the input takes effect in
 * the next frame, so a touch is followed by frames() before anything is read. The events raised
 * are counted as well, because a control that looks right may still have clicked once too often.
 */
#include "engine/canvas/Image.h"
#include "game/app/GameTypes.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/toolkit/TavToggle.h"
#include "game/ui/toolkit/UIGradient.h"
#include "game/ui/toolkit/UIMaterialSwitcher.h"
#include "tests/engine/canvas/CanvasFixture.h"

using testing::ElementsAre;

namespace {

class ToolkitControlsTest : public CanvasFixture {
protected:
    ToolkitControlsTest() { registerGameTypes(); }
    template<class T>
    T& addControl(const char* name, Vec2 position = {}) {
        // The Image gives the control its 200 by 100 area for touches.
        return add<Image>(name, {200, 100}, position).object().addComponent<T>();
    }
    static float scaleOf(const Component& control) { return control.transform().localScale().x; }
    // Screen position of a control placed at the canvas origin, the default of addControl.
    static constexpr Vec2 middle{540, 960};
};

TEST_F(ToolkitControlsTest, AButtonShrinksUnderAFingerAndEasesBack) {
    auto& button = addControl<TavButton>("Button");
    frames();
    gameInput().touch(7, middle);
    frames();
    EXPECT_EQ(scaleOf(button), 0.95f);
    gameInput().releaseTouch(7);
    headless.run(0.1f);
    // Pressing takes effect within a frame, but the way back after a release takes time: 0.1
    // seconds lies inside it, and half a second more is past its end.
    EXPECT_GT(scaleOf(button), 0.95f);
    EXPECT_LT(scaleOf(button), 1);
    headless.run(0.5f);
    EXPECT_EQ(scaleOf(button), 1);
    EXPECT_EQ(button.onClick.raisedCount(), 1);

    gameInput().touch(7, middle);
    frames();
    // 300 is well outside the button, which ends 100 from its middle. Its size is back within one
    // frame, without the easing that follows a release.
    gameInput().moveTouch(7, middle + Vec2{300, 0});
    frames();
    EXPECT_EQ(scaleOf(button), 1);
    gameInput().releaseTouch(7);
    frames(2);

    gameInput().touch(7, middle);
    frames();
    button.object().setActive(false);  // its popup closes
    button.object().setActive(true);
    // No frame runs in between, so the reset has to happen in the switching itself; the finger is
    // still down.
    EXPECT_EQ(scaleOf(button), 1);
}

TEST_F(ToolkitControlsTest, OnlyTheFirstFingerReachesButtons) {
    auto &left = addControl<TavButton>("Left", {-300, 0}), &right = addControl<TavButton>("Right", {300, 0});
    frames();
    gameInput().touch(1, middle - Vec2{300, 0});
    frames();
    // The second finger gets no reaction from the button under it, and lifting it must not spoil
    // the press of the first, which still clicks.
    gameInput().touch(2, middle + Vec2{300, 0});
    frames();
    EXPECT_EQ(scaleOf(right), 1);
    gameInput().releaseTouch(2);
    frames();
    gameInput().releaseTouch(1);
    frames(2);
    EXPECT_EQ(left.onClick.raisedCount(), 1);
    EXPECT_EQ(right.onClick.raisedCount() + right.pointerDown.raisedCount(), 0);
}

TEST_F(ToolkitControlsTest, ADisabledButtonIsGreyAndSilent) {
    auto& button = addControl<TavButton>("Button");
    auto& switcher = button.object().addComponent<UIMaterialSwitcher>();
    button.uiMaterialSwitcher = &switcher;
    button.SetInteractableFalse();
    EXPECT_TRUE(switcher.isSwitched());
    press(button.object());
    EXPECT_EQ(button.onClick.raisedCount() + button.pointerDown.raisedCount(), 0);
    button.SetInteractableTrue();
    EXPECT_FALSE(switcher.isSwitched());

    gameInput().touch(1, middle);
    frames();
    // The release then reaches a button that can't react, so it raises neither a click nor
    // pointerUp. The scale has to recover all the same, and the press must not come back with
    // SetInteractableTrue.
    button.SetInteractableFalse();  // under the finger
    gameInput().releaseTouch(1);
    headless.run(1);
    EXPECT_EQ(scaleOf(button), 1);
    button.SetInteractableTrue();
    EXPECT_EQ(button.state(), ControlState::Normal);
    EXPECT_EQ(button.onClick.raisedCount() + button.pointerUp.raisedCount(), 0);
}

TEST_F(ToolkitControlsTest, AToggleTellsWhatTheClickAsksForAndWhatBecameOfIt) {
    auto& toggle = addControl<TavToggle>("Toggle");
    toggle.setGroup(&root.addComponent<ToggleGroup>());
    // Nothing is raised here; the toggle tells its state in its first frame, which is why the
    // recording starts before that.
    toggle.setIsOnWithoutNotify(true);
    headless.events().start();
    frames();
    EXPECT_THAT(headless.events().take(), ElementsAre("Toggle.onIsOnTrue"));
    press(toggle.object());  // its group keeps it on
    // The click asks for off and is reported as such, but the group's only toggle stays on, so no
    // change of isOn follows.
    EXPECT_THAT(headless.events().take(), ElementsAre("Toggle.onPointerDown", "Toggle.onPointerUp",
                                                      "Toggle.onPointerClick", "Toggle.onPointerClickIsOnFalse"));
}

TEST_F(ToolkitControlsTest, AGradientGetsVerticesWhereItsColoursAre) {
    auto& image = add<Graphic>("Bar", {100, 20});
    auto& gradient = image.object().addComponent<UIGradient>();
    gradient.setEffectGradient({{{Color::red(), 0}, {Color::green(), 0.5f}, {Color::blue(), 1}}, {}});
    gradient.setModifyVertices(true);
    // The place is relative to the pivot. A vertex that isn't there fails the test, so this also
    // proves that the gradient has cut the bar at x = 0, where the plain rectangle has no vertex.
    const auto colorAt = [&](Vec2 place) {
        for (const UiVertex& vertex : image.mesh().vertices)
            if (equal(xy(vertex.position), place)) return vertex.color;
        ADD_FAILURE() << "no vertex at " << place.x << ", " << place.y;
        return Color32();
    };
    EXPECT_EQ(colorAt({-50, 10}), toColor32(Color::red()));
    EXPECT_EQ(colorAt({0, -10}), toColor32(Color::green()));
    EXPECT_EQ(colorAt({50, 10}), toColor32(Color::blue()));

    // With the pivot at the lower edge, y runs from 0 to 20 instead of -10 to 10. Vertical starts
    // at the top, so red is at 20 and blue at 0.
    rect(image.object()).setPivot({0.5f, 0});  // the colours don't depend on it
    gradient.setGradientType(GradientDirection::Vertical);
    EXPECT_EQ(colorAt({50, 20}), toColor32(Color::red()));
    EXPECT_EQ(colorAt({50, 0}), toColor32(Color::blue()));
    gradient.setEnabled(false);
    EXPECT_EQ(colorAt({50, 0}), toColor32(Color::white()));
}

}  // namespace
