// The kit's widgets, used as a screen uses them.
#include "engine/canvas/Figures.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/RoundedRect.h"
#include "engine/canvas/Text.h"
#include "engine/graphics/Sprite.h"
#include "engine/motion/Animator.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"
#include "game/app/GameTypes.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/toolkit/TavToggle.h"
#include "tests/engine/canvas/CanvasFixture.h"

namespace {

// Builds kit widgets from their templates under the canvas root and reads their faces and labels.
// Anything that blends must be settled before its colour is compared.
class KitTest : public CanvasFixture {
protected:
    // Runs once before the first test, because the templates name component types that must be
    // registered before they can be loaded.
    static void SetUpTestSuite() { registerGameTypes(); }

    // The two frames let the new widget start and be laid out before a test touches or measures
    // it.
    Object& use(const std::string& widget, Object* parent = nullptr) {
        Object& made = *instantiate(resources().load<Template>("widgets/" + widget), parent ? parent : &root);
        frames(2);
        return made;
    }
    // Thirty frames, long enough for the blends between looks to end.
    void settle() { frames(30); }
    // The widget needs a RoundedRect on its own object, not on a child.
    static Color faceOf(const Object& widget) { return widget.getComponent<RoundedRect>()->color(); }
    static Text& textAt(Object& widget, const char* path) { return *widget.findChild(path)->getComponent<Text>(); }
};

TEST_F(KitTest, EveryLookOfEveryWidgetCanBeShownAndTakenBack) {
    // Describes each graphic by its colour, whether it is on and, if so, how many vertices it
    // draws. Inactive ones are included, so that a look which leaves a hidden part switched on is
    // noticed.
    const auto stateOf = [&](Object& widget) {
        settle();
        std::vector<std::string> state;
        for (Graphic* const graphic : widget.getComponentsInChildren<Graphic>(true))
            state.push_back(rgbaText(graphic->color()) + (graphic->isActiveAndEnabled() ? " on " : " off ") +
                            (graphic->isActiveAndEnabled() ? std::to_string(graphic->mesh().vertices.size()) : ""));
        return state;
    };
    int tried = 0;
    for (const std::string& path : resources().list<Template>()) {
        if (!path.starts_with("widgets/")) continue;
        // use() puts the "widgets/" in front again, so it is cut off here.
        Object& widget = use(path.substr(std::string_view("widgets/").size()));
        Looks* const looks = widget.getComponent<Looks>();
        const std::vector<std::string> before = stateOf(widget);
        for (const std::string& name : looks ? looks->names() : std::vector<std::string>()) {
            // A look that is already on belongs to the state before; adding and removing it would
            // rightly end in another state.
            if (looks->shows(name)) continue;
            looks->add(name);
            frames(2);  // in the middle of its blend
            // Taken back halfway, the look must return to the values from before it and not to the
            // half-blended ones on show.
            looks->remove(name);
            EXPECT_EQ(stateOf(widget), before) << path << ' ' << name;
            ++tried;
        }
        destroy(&widget);
    }
    // Keeps the test from passing with little or nothing tried, as it would if the listing came
    // back empty.
    EXPECT_GT(tried, 100);
}

TEST_F(KitTest, ACopyOfADisabledButtonGetsItsOwnColourBack) {
    Object& original = use("DangerButton");
    const Color red = faceOf(original);
    original.getComponent<TavButton>()->SetInteractable(false);
    settle();
    // If disabling changed no colour, the comparison at the end would prove nothing.
    ASSERT_NE(faceOf(original), red);
    // The copy is made while the original is grey. It must know the colour under the disabled
    // look, not take the grey it sees for its own.
    Object& copy = *instantiate(original, &root);
    copy.getComponent<TavButton>()->SetInteractable(true);
    settle();
    EXPECT_EQ(faceOf(copy), red);
    // A misspelt look is an error and isn't passed over in silence.
    EXPECT_THROW(copy.getComponent<Looks>()->setLook("smal"), Exception);
}

TEST_F(KitTest, ASmallButtonTakesTouchesBeyondItsFaceAndShowsTheHand) {
    Object& button = use("PlainButton");
    button.getComponent<Looks>()->setLook("small");
    settle();
    const Vec2 middle = screenPosition(rect(button));
    // The touch area ends between 69 and 75 units above the middle, so of these two touches only
    // the first clicks.
    swipe({middle + Vec2{0, 69}});
    swipe({middle + Vec2{0, 75}});
    EXPECT_EQ(button.getComponent<TavButton>()->onClick.raisedCount(), 1);

    gameInput().moveMouse(middle);
    frames();
    EXPECT_EQ(Screen::cursor(), Cursor::hand);
    // The mouse doesn't move here. The cursor must change back because the button under it has
    // gone.
    button.setActive(false);
    frames();
    EXPECT_EQ(Screen::cursor(), Cursor::arrow);
}

// A price that has just appeared or changed ignores taps for a moment, so that a tap meant for
// something else doesn't buy. Each change below must start that wait anew.
TEST_F(KitTest, APriceTakesTapsOnceItHasStoodForAMoment) {
    Object& button = use("PriceButton");
    auto& control = *button.getComponent<TavButton>();
    // Made after the price button and so lies on top of it while active.
    Object& cover = use("PlainButton");
    cover.setActive(false);
    Text& label = textAt(button, "Label");
    label.setText("20 <sprite name=\"gems\">");
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"it has come", [] {}},
        {"another price", [&] { label.setText("1,000 <sprite name=\"coins\">"); }},
        {"bought, and the next costs the same", [&] { tryPress(button); }},
        {"grey for a while", [&] { control.SetInteractable(false), frames(), control.SetInteractable(true); }},
        {"hidden for a while", [&] { button.setActive(false), frames(), button.setActive(true); }},
        {"what covered it has closed", [&] { cover.setActive(true), tryPress(cover), cover.setActive(false); }},
    };
    for (const auto& [change, happens] : changes) {
        happens();
        // Read after the change, because the change may itself be a purchase that counts.
        const auto before = control.onClick.raisedCount();
        tryPress(button);
        EXPECT_EQ(control.onClick.raisedCount(), before) << change;
        // Setting the same text every frame must not restart the wait, or a button with a
        // countdown could never be pressed.
        for (int i = 0; i < 45; ++i) label.setText(std::string(label.text())), frames();  // as a countdown does
        tryPress(button);
        EXPECT_EQ(control.onClick.raisedCount(), before + 1) << change;
        // Together 60 frames. The wait that the last purchase began is over by then, so the next
        // change starts from a button that is ready.
        settle();
        frames(30);
    }
    // No sprite, hence no price. Both taps count, though they follow the change and each other
    // directly.
    label.setText("Free");
    const auto before = control.onClick.raisedCount();
    tryPress(button);
    tryPress(button);
    EXPECT_EQ(control.onClick.raisedCount(), before + 2) << "without a price it is as quick as any button";
}

TEST_F(KitTest, OneTabIsOnAndLooksSo) {
    Object& tabs = use("Tabs");
    // Both are children of the group, which is what makes them exclude each other.
    Object &first = use("Tab", &tabs), &second = use("Tab", &tabs);
    press(first);
    press(second);
    settle();
    EXPECT_FALSE(first.getComponent<TavToggle>()->isOn());
    EXPECT_EQ(faceOf(first).a, 0);
    // Compared in 8 bits per channel, since a blended colour need not match the parsed one to the
    // last digit.
    EXPECT_EQ(toColor32(textAt(second, "Label").color()), toColor32(*parseColor("gold")));
}

TEST_F(KitTest, AModalIsAsHighAsItsWordsAndALongTitleShrinksBeforeItWraps) {
    Object& modal = use("ModalFrame");
    // The frame is shown by its animator, so this has to come before anything is measured.
    modal.getComponent<Animator>()->setBool("on", true);
    Text& title = textAt(modal, "Frame/Title");
    const auto heightWith = [&](const char* words) {
        title.setText(words);
        settle();
        return rect(*modal.findChild("Frame")).rect().height;
    };
    // The empty title is measured first. One line must add more than 76 to it.
    const float blank = heightWith(""), oneLine = heightWith("Verlassen?");
    EXPECT_GT(oneLine, blank + 76);
    // This title is too wide at full size. It shrinks and stays on one line, and the smaller
    // letters make the frame lower than the short title did.
    EXPECT_LT(heightWith("Den Club jetzt verlassen?"), oneLine);
    EXPECT_EQ(title.lineCount(), 1);
    EXPECT_GT(heightWith("Willst du den Club wirklich verlassen?"), oneLine);
    // Shrinking stops at 57 points. The longest title is still too wide there, so it wraps and the
    // frame grows past one line.
    EXPECT_EQ(title.characters()[0].pointSize, 57);
    EXPECT_EQ(modal.getComponent<CanvasGroup>()->alpha, 1);
}

TEST_F(KitTest, PairedButtonsStackWhenTheirWordsAreTooLong) {
    Object& row = use("Buttons");
    Object &later = use("PlainButton", &row), &accept = use("MainButton", &row);
    // Side by side, the buttons are 488 wide with 24 between them, 1000 in all. Stacked, each
    // takes the full 1000 and the one added last lies lower. Beside each other their heights are
    // equal, so the comparison is false.
    for (const auto& [words, stacks] :
         {std::pair("Weiter", false), {"Zum Shop wechseln", false}, {"Jetzt gleich zum Shop wechseln", true}}) {
        textAt(accept, "Label").setText(words);
        frames();
        EXPECT_EQ(screenPosition(rect(accept)).y < screenPosition(rect(later)).y, stacks) << words;
        EXPECT_EQ(rect(later).rect().width, stacks ? 1000 : 488) << words;
    }
}

TEST_F(KitTest, ASpotlightLetsTouchesThroughItsHoleAlone) {
    Object& button = use("MainButton");
    use("Spotlight");
    const Vec2 middle = screenPosition(rect(button));
    // The hole lies over the middle of the button. Of the two touches, only the one there may
    // arrive.
    swipe({middle});
    swipe({middle + Vec2{200, 0}});
    EXPECT_EQ(button.getComponent<TavButton>()->onClick.raisedCount(), 1);
}

TEST_F(KitTest, EveryDrawingLoadsUnderAllItsNames) {
    const std::vector<std::string> drawings = resources().list({"", {".svg"}, nullptr});
    // Paths are listed without their extension. Naming one known drawing also keeps the loops
    // below from passing over an empty list.
    EXPECT_THAT(drawings, testing::Contains("Images/chests/chest_gold"));
    for (const std::string& path : drawings) EXPECT_TRUE(resources().load<Sprite>(path)) << path;
    for (const auto& [name, path] : theme().sprites) EXPECT_THAT(drawings, testing::Contains(path)) << name;
}

}  // namespace
