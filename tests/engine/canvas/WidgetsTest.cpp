// The shared widgets, used as a screen uses them.
#include "engine/canvas/Button.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/canvas/Toggle.h"
#include "engine/scene/Template.h"
#include "tests/engine/canvas/CanvasFixture.h"

namespace {

using WidgetsTest = CanvasFixture;

TEST_F(WidgetsTest, AScreenOfWidgetsAnswersTheThumb) {
    Object& screen = *instantiate(Template::fromText(R"(
object Screen
  RectTransform  anchorMin=(0, 0)  anchorMax=(1, 1)  size=(0, 0)
  use widgets/Panel as Card  size=(960, 1000)
    use widgets/Title as Title  text="Table <color=accent>settings</color>"
    object Rows  size=(840, 700)
      VerticalLayoutGroup
      use widgets/Toggle as Sound  text=Sound  isOn=true
      use widgets/Slider as Volume
      use widgets/PlainButton as Later  text=Later
      use widgets/Button as Save  text=Save
)"),
                                  &root);
    frames();
    const auto at = [&](const char* path) -> Object& { return *screen.findChild(std::string("Card/") + path); };
    EXPECT_TRUE(sees("Table settings"));
    for (const char* name : {"Rows/Sound", "Rows/Volume", "Rows/Later", "Rows/Save"})
        EXPECT_GE(rect(at(name)).rect().height, 144) << name;

    press(at("Rows/Sound"));
    EXPECT_FALSE(at("Rows/Sound").getComponent<Toggle>()->isOn());
    press(at("Rows/Volume"));
    EXPECT_NEAR(at("Rows/Volume").getComponent<Slider>()->value(), 0.5f, 0.001f);
    press(at("Rows/Save/Label"));
    EXPECT_EQ(at("Rows/Save").getComponent<Button>()->onClick.raisedCount(), 1);
}

}  // namespace
