// The shared widgets, used as a screen uses them.
#include "engine/canvas/Button.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/canvas/Toggle.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"
#include "tests/engine/canvas/CanvasFixture.h"

namespace {

using WidgetsTest = CanvasFixture;

TEST_F(WidgetsTest, AScreenOfWidgetsAnswersTheThumb) {
    Object& screen = *instantiate(resources().load<Template>("developer/Widgets"), &root);
    frames();
    // Paths start below the card, which keeps the names in the checks short.
    const auto at = [&](const char* path) -> Object& { return *screen.findChild(std::string("Card/") + path); };
    EXPECT_TRUE(sees("Table settings"));
    for (const char* name : {"Rows/Sound", "Rows/Volume", "Rows/Buttons/Later", "Rows/Buttons/Save"})
        EXPECT_EQ(rect(at(name)).rect().height, 144) << name;

    // The template has the toggle switched on, so one press turns it off.
    press(at("Rows/Sound"));
    EXPECT_FALSE(at("Rows/Sound").getComponent<Toggle>()->isOn());
    // A press lands in the middle of the object, which is half of the slider's range.
    press(at("Rows/Volume"));
    EXPECT_NEAR(at("Rows/Volume").getComponent<Slider>()->value(), 0.5f, 0.001f);
    // The label is a child of the button, so the press has to find its way up to the button that
    // handles it.
    press(at("Rows/Buttons/Save/Label"));
    EXPECT_EQ(at("Rows/Buttons/Save").getComponent<Button>()->onClick.raisedCount(), 1);
}

}  // namespace
