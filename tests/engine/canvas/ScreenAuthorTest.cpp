// What the authors of screens rely on: wires, texts by key, shared animators, and tests that fail where a player would.
#include "engine/async/Clock.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/motion/Animator.h"
#include "engine/scene/Template.h"
#include "engine/scene/TemplateText.h"
#include "engine/types/TypeDescription.h"
#include "tests/engine/canvas/CanvasFixture.h"

namespace {

using testing::HasSubstr;

struct NeedsTitle : Component {
    static void describe(TypeDescription<NeedsTitle>& type) {
        // A template that leaves out a required field fails to load, which one of the slips below
        // counts on.
        type.name("NeedsTitle").base<Component>().field("title", &NeedsTitle::title, required);
    }
    Ref<Text> title;
};

// show() builds the objects of a template under root and runs a frame before it returns the top
// one. speak() changes the language: a key then reads as the given words followed by the key
// itself. The words are copied into the lookup, since it is used after speak() has returned.
class ScreenAuthor : public CanvasFixture {
protected:
    Object& show(std::string_view text) {
        Object& made = *instantiate(Template::fromText(text), &root);
        frames();
        return made;
    }
    static void speak(std::string words) {
        setTemplateTexts([words](std::string_view key) { return words + ' ' + std::string(key); });
        Text::translateAll();
    }
};

TEST_F(ScreenAuthor, WiresSetFieldsAndFlags) {
    show(R"(object Page  size=(600, 400)
  CanvasGroup
  Animator  controller=ui/ShowHide
  object Title  anchor=topStrip  size=(0, 120)
    Text
  object Show  anchor=bottom  size=(300, 120)
    Graphic
    Button
      onClick -> /:Animator.setOn(on)
      onClick -> Title.color = danger
      onClick -> Title.text = @store.sold
  object Volume
    Slider  onValueChanged -> Title.fontSize)");
    speak("French");
    press("Show");
    // This wire names no value, so the event's own 0.5 becomes the font size.
    find<Slider>("Volume").setValue(0.5f);
    // The press set off three wires, one of which starts the page's animator, so the text is
    // waited for and not expected at once.
    EXPECT_TRUE(waitToSee("French store.sold"));
    EXPECT_EQ(find<Text>("Title").color(), parseColor("danger"));
    EXPECT_EQ(find<Text>("Title").fontSize(), 0.5f);
}

TEST_F(ScreenAuthor, ATextFollowsTheLanguageUntilItIsSet) {
    Text& text = *show("object Label  size=(900, 100)\n  Text  text=@store.buy").getComponent<Text>();
    speak("French");
    EXPECT_TRUE(sees("French store.buy"));
    // A text set by code no longer follows its key, so the next change of language passes it by.
    text.setText("Sold");
    speak("German");
    EXPECT_EQ(text.text(), "Sold");
}

TEST_F(ScreenAuthor, CommonSlipsFailTheLoad) {
    // The loader has to know the type by its name before a template can use it.
    registerType<NeedsTitle>();
    const std::pair<const char*, const char*> slips[] = {
        {"Text  style=sotf", "no text style sotf"},
        {"NeedsTitle", "t:1: NeedsTitle can't do without title"},
        {"Button  onClick -> /:Animator.setTrigger(nope)\n  CanvasGroup\n  Animator  controller=ui/ShowHide",
         "no parameter nope"},
        {"Text\n  Button\n    onClick -> Text.fontSize = large", "expected a number"},
    };
    // A slip is put inside an object and has to fail in fromText(), before anything is
    // instantiated. The name t given to the template comes back in the complaint, as in t:1.
    for (const auto& [lines, complaint] : slips)
        EXPECT_THAT([&] { Template::fromText(std::string("object A  size=(1, 1)\n  ") + lines, "t"); },
                    testing::Throws<TemplateError>(testing::Property(&TemplateError::what, HasSubstr(complaint))));
}

TEST_F(ScreenAuthor, AControllerAddsToTheOneItUsesAndRunsInRealTime) {
    Object& modal = show("object Modal  size=(100, 100)\n  CanvasGroup\n  Animator\n  object Mark  active=false");
    Animator& animator = *modal.getComponent<Animator>();
    // This text has no state On and says nothing of alpha: both come from ui/ShowHide, to which it
    // adds the step that shows the mark.
    animator.setController(AnimatorController::fromText(
        "controller\n  use ui/ShowHide\n  state Showing\n    at 0.2 -> Mark.setActive(true)"));
    // With game time standing still, the animator can reach On just because it doesn't run on that
    // clock.
    gameClock().timeScale = 0;
    animator.setOn("on");
    ASSERT_TRUE(headless.runUntil(animator.reached("On")));
    EXPECT_EQ(modal.getComponent<CanvasGroup>()->alpha, 1);
    EXPECT_TRUE(modal.findChild("Mark")->isActive());
}

TEST_F(ScreenAuthor, ANameDoesNotTurnTheSentenceAroundIt) {
    Text& text = *show("object Line  size=(1000, 100)\n  Text").getComponent<Text>();
    // One name is written from right to left, the other ends in a mark that turns around what
    // follows. Escaped, either must stay left of the w, and the w left of the exclamation mark.
    // shownText() must not show the escape.
    for (const std::string name : {"\u0645\u062d\u0645\u062f", "Bob\u202e"}) {
        text.setText(Text::escape(name) + " won!");
        const auto letters = text.characters();
        // The letter has to be in the text, as the place found is used without a check.
        const auto placeOf = [&](char32_t code) {
            return std::ranges::find(letters, code, &TextCharacter::code)->bottomLeft.x;
        };
        EXPECT_LT(placeOf(name[0] == 'B' ? U'B' : U'\u062d'), placeOf(U'w'));
        EXPECT_LT(placeOf(U'w'), placeOf(U'!'));
        EXPECT_EQ(text.shownText(), name + " won!");
    }
}

TEST_F(ScreenAuthor, TestsSeeAndPressOnlyWhatAPlayerCan) {
    show(R"(object Page  anchor=fill
  object Far  at=(9000, 0)
    Text  text=far
  object Tiny  scale=(0, 0, 0)
    Text  text=tiny
  object Window  size=(200, 200)
    RectMask
    object Row  at=(0, -500)
      Text  text=scrolled
  object Buy  size=(300, 100)
    Graphic
    Button
    object Label
      Text  text="Buy now"
  object Cover  anchor=fill
    Graphic)");
    // Far lies off the screen, Tiny is scaled to nothing, and Row sits 500 below the middle of a
    // window that reaches down 100. Cover doesn't stop a text from counting as visible, but it
    // takes the press, and the error names it.
    EXPECT_THAT(visibleTexts(), testing::ElementsAre("Buy now"));
    EXPECT_THAT([&] { press("Buy now"); },
                testing::Throws<Exception>(testing::Property(&Exception::what, HasSubstr("Cover"))));
    find("Cover").setActive(false);
    EXPECT_TRUE(tryPress("Buy now"));
}

}  // namespace
