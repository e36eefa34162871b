/*
 * Drives buttons, toggles and sliders on a test canvas, by simulated touches and by direct calls,
 * and checks where the two differ. Touches go through the game's input and take effect as frames
 * run, while setters and click() act at once. Events are checked by how often they were raised, so
 * the order of steps matters: a later count includes the earlier ones.
 */
#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Toggle.h"
#include "tests/engine/canvas/CanvasFixture.h"

namespace {

using ControlsTest = CanvasFixture;

TEST_F(ControlsTest, AButtonObeysItsFlagAndTheGroupsAboveButNotWhenCodeClicks) {
    Object& panel = add("Panel", {500, 500});
    auto& group = panel.addComponent<CanvasGroup>();
    auto& button = add<Image>("Button", {200, 100}, {}, &panel).object().addComponent<Button>();
    press(button.object());
    EXPECT_EQ(button.onClick.raisedCount(), 1);
    group.interactable = false;
    press(button.object());
    // The group is switched back on before the button's own flag is cleared, so the third press
    // tests that flag alone. The count stays at 1 through both refused presses.
    group.interactable = true;
    button.setInteractable(false);
    press(button.object());
    EXPECT_EQ(button.onClick.raisedCount(), 1);
    button.click();
    EXPECT_EQ(button.onClick.raisedCount(), 2);
}

TEST_F(ControlsTest, AButtonLooksPressedOnlyWhereLettingGoPressesIt) {
    const auto& button = add<Image>("Button", {200, 100}).object().addComponent<Button>();
    const auto stateAt = [&](float y) {
        gameInput().moveTouch(0, {540, y});
        frames();
        return button.state();
    };
    // The button is 100 high around y 960, so it reaches from 910 to 1010: 961 is on it, 700 is
    // not. The finger stays down throughout.
    gameInput().touch(0, {540, 960});
    EXPECT_EQ(stateAt(961), ControlState::Pressed);
    EXPECT_EQ(stateAt(700), ControlState::Normal);
    EXPECT_EQ(stateAt(960), ControlState::Pressed);
}

TEST_F(ControlsTest, OneToggleOfAGroupIsOn) {
    auto& group = root.addComponent<ToggleGroup>();
    std::vector<Toggle*> toggles;
    for (int i = 0; i < 3; ++i) {
        toggles.push_back(&add<Image>("Toggle", {100, 100}, {i * 200.f, 0}).object().addComponent<Toggle>());
        toggles.back()->setGroup(&group);
    }
    EXPECT_FALSE(group.anyOn());
    press(toggles[0]->object());
    press(toggles[1]->object());
    EXPECT_EQ(group.activeToggles(), std::vector{toggles[1]});
    EXPECT_EQ(toggles[0]->onValueChanged.raisedCount(), 2);

    press(toggles[1]->object());  // the last one stays on
    toggles[1]->setIsOn(false);
    EXPECT_TRUE(toggles[1]->isOn());
    EXPECT_EQ(toggles[1]->onValueChanged.raisedCount(), 1);
    // Silent for both: toggle 2 goes on and the group puts toggle 1 off, yet the sum stays at the
    // 1 from the press.
    toggles[2]->setIsOnWithoutNotify(true);
    EXPECT_FALSE(toggles[1]->isOn());
    EXPECT_EQ(toggles[1]->onValueChanged.raisedCount() + toggles[2]->onValueChanged.raisedCount(), 1);
    group.allowSwitchOff = true;
    toggles[2]->setIsOn(false);
    EXPECT_FALSE(group.anyOn());
}

TEST_F(ControlsTest, ASliderFollowsTheFingerAndNotifiesOfChangesOnly) {
    auto& slider = add<Image>("Slider", {400, 60}).object().addComponent<Slider>();
    Object& handle = add("Handle", {40, 40}, {}, &slider.object());
    slider.handleRect = &rect(handle);
    slider.setMaxValue(10);
    slider.wholeNumbers = true;
    std::vector<float> values;
    slider.onValueChanged.add(slider, [&](float value) {
        values.push_back(value);
        // This equals the current value and so raises nothing; otherwise the handler would call
        // itself without end.
        slider.setValue(value);  // a handler may write back what it got
    });
    // The track runs from 340 to 740. At 640 the finger is at 0.75 of it, so 7.5 rounds to 8; 641
    // gives 8 again and raises nothing; 1040 is held at 10. So is 99 below, which is then no
    // change.
    swipe({{540 + 100, 960}, {540 + 101, 960}, {540 + 500, 960}});
    slider.setValue(99);
    slider.setValueWithoutNotify(0);
    EXPECT_EQ(values, (std::vector<float>{8, 10}));
    EXPECT_EQ(rect(handle).anchorMin().x, 0);
}

}  // namespace
