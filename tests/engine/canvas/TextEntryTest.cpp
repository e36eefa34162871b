/*
 * Types, presses and strikes keys at an input field and a dropdown built from template text, then
 * checks the text, the events raised and where the caret stands. A field takes input once it is
 * pressed or activated, and keeps it until Enter, Escape, deactivate() or a press elsewhere.
 * Positions are compared on the screen, where the field made by addField() reaches from 340 to
 * 740.
 */
#include "engine/canvas/Dropdown.h"
#include "engine/canvas/InputField.h"
#include "engine/canvas/Text.h"
#include "engine/device/Device.h"
#include "tests/engine/canvas/CanvasFixture.h"

namespace {

class TextEntryTest : public CanvasFixture {
protected:
    InputField& addField() {
        make(R"(object Field
  RectTransform
  Graphic
  InputField  textComponent=Area/Text
  object Area  anchor=fill
    object Text  anchor=fill
      Text  fontSize=40  wrap=false  alignment=Left
)")
            .setParent(&root, false);
        rect(find("Field")).setSizeDelta({400, 100});
        frames();
        return find<InputField>("Field");
    }
    // The modifier goes down before the key and comes up after it, so that it is held at the
    // moment the key is struck.
    void strike(Key key, std::optional<Key> modifier = {}) {
        if (modifier) gameInput().press(*modifier);
        gameInput().press(key);
        gameInput().release(key);
        if (modifier) gameInput().release(*modifier);
        frames(2);
    }
    void enter(std::string text) {
        gameInput().type(std::move(text));
        frames();
    }
    // On the screen, as what follows.
    Rect caret() { return onScreen(find<Graphic>("Caret"), find<Graphic>("Caret").mesh().bounds()); }
    // The index counts characters, not bytes, so callers that derive it from text().size() need
    // plain ASCII text.
    Rect placeOf(Text& text, int character) {
        const TextCharacter& shown = text.characters()[character];
        return onScreen(text, Rect::fromMinMax(shown.bottomLeft, shown.topRight));
    }
    // Converts two opposite corners, which is enough as long as the graphic is not rotated.
    static Rect onScreen(const Graphic& graphic, Rect box) {
        return Rect::fromMinMax(xy(graphic.transform().toWorldPoint(withZ(box.min(), 0))),
                                xy(graphic.transform().toWorldPoint(withZ(box.max(), 0))));
    }
};

TEST_F(TextEntryTest, KeysEditSelectCopyAndPaste) {
    InputField& field = addField();
    press("Field");
    enter("red <b>bäll");
    EXPECT_EQ(field.textComponent->shownText(), "red <b>bäll");
    // Moves back over the word "bäll", so the three Backspaces remove "<b>" and leave "red bäll"
    // with the caret after "red ". Shift and Home then select "red " for the cut.
    strike(Key::Left, Key::LeftControl);
    for (int i = 0; i < 3; ++i) strike(Key::Backspace);
    strike(Key::Home, Key::LeftShift);
    strike(Key::X, Key::RightControl);
    strike(Key::End);
    // The accent joins the last letter, though the two are typed apart.
    enter("\u0301 ");
    strike(Key::V, Key::LeftControl);
    EXPECT_EQ(field.text(), "bäll\u0301 red ");
    // From the end these take the space, d, e, r, the other space and then the l together with its
    // accent.
    for (int i = 0; i < 6; ++i) strike(Key::Backspace);
    EXPECT_EQ(field.text(), "bäl") << "an accent goes with its letter";
    enter("🇫🇷🇧🇷");
    strike(Key::Backspace);
    EXPECT_EQ(field.text(), "bäl🇫🇷") << "a flag is one character";
}

TEST_F(TextEntryTest, LimitAndKindOfContentHoldForWhatIsPasted) {
    InputField& field = addField();
    field.characterLimit = 5;
    field.activate();
    // The line break turns into a space in this field of one line, and the emoji would be the
    // sixth character, so the limit drops it.
    device().clipboard.setText("ab\ncd😀");
    strike(Key::V, Key::LeftControl);
    EXPECT_EQ(field.text(), "ab cd");
    field.deactivate();

    field.setText("");
    field.contentType = InputContent::Digits;
    field.activate();
    // The limit counts what is left after filtering: the digits are 15550123, and the first five
    // stay.
    enter("+1 (555) 0123");
    EXPECT_EQ(field.text(), "15550");
}

TEST_F(TextEntryTest, EnterSubmitsEscapeRestoresAndAPressElsewhereKeeps) {
    InputField& field = addField();
    // The handler sets the text while the change is being reported, so setText() must cope with
    // being called from there and must not set off an endless round.
    field.onValueChanged.add(field, [&](std::string text) { field.setText(text == "a" ? "A" : text); });
    press("Field");
    enter("a");
    enter("b");
    strike(Key::Enter);
    EXPECT_EQ(field.text(), "Ab");

    field.activate();
    enter("c");
    strike(Key::Escape);
    // The field uses up Escape itself, so the screen behind it does not also go back.
    EXPECT_FALSE(gameInput().backPressed());
    EXPECT_EQ(field.text(), "Ab");

    field.activate();
    enter("d");
    // A press outside ends the editing but keeps the "d". The "e" then has no field to go to.
    swipe({{10, 10}});
    enter("e");
    EXPECT_EQ(field.text(), "Abd");
    EXPECT_EQ(field.onSubmit.raisedCount(), 1);
    // Submitting, restoring and pressing elsewhere each end an edit, while just the first is a
    // submit.
    EXPECT_EQ(field.onEndEdit.raisedCount(), 3);
}

TEST_F(TextEntryTest, APressPlacesTheCaretAndALongTextFollowsIt) {
    InputField& field = addField();
    field.setText("mmmm");
    // Character positions are measured from the middle of the field, at 540. Three units into the
    // third letter is nearest to its left edge, so the caret goes before it.
    swipe({{540 + field.textComponent->characters()[2].bottomLeft.x + 3, 960}});
    enter("-");
    EXPECT_EQ(field.text(), "mm-mm");
    strike(Key::End);
    enter(std::string(40, 'w'));
    const auto end = [&] { return placeOf(*field.textComponent, static_cast<int>(field.text().size()) - 1); };
    // The text is far wider than the field, so it shifts until its end meets the right edge at 540
    // + 200. A trailing space must shift it too, or the caret would leave the field.
    EXPECT_NEAR(end().max().x, 740, 5);
    enter(" ");
    EXPECT_NEAR(end().max().x, 740, 5);
    EXPECT_NEAR(caret().x, 738, 3);
}

TEST_F(TextEntryTest, TheCaretStandsWhereTheNextLetterAppears) {
    struct Case {
        const char *typed, *next;
        TextAlignment alignment = TextAlignment::Left;
    };
    InputField& field = addField();
    for (const Case& c : {Case{"the", "m"}, Case{"the ", "m"}, Case{"the  ", "m"}, Case{" ", "m"},
                          Case{"של", "ו", TextAlignment::Right}, Case{"שלום ", "ע", TextAlignment::Right}}) {
        field.textComponent->setAlignment(c.alignment);
        field.setText("");
        press("Field");
        enter(c.typed);
        frames();
        // Noted before the next letter is typed, then compared with the edge where that letter
        // begins: its left edge in left-to-right text and its right edge in Hebrew.
        const float stood = caret().x;
        enter(c.next);
        const Rect letter = placeOf(*field.textComponent, field.textComponent->characters().size() - 1);
        EXPECT_NEAR(stood, c.alignment == TextAlignment::Left ? letter.x : letter.max().x, 2) << c.typed;
        field.deactivate();
    }
}

TEST_F(TextEntryTest, APressRightOfALineTypesAtItsEnd) {
    InputField& field = addField();
    field.textComponent->setWrap(true);
    field.textComponent->setAlignment(TextAlignment::TopLeft);
    for (const auto& [text, after] : {std::pair("the black ball has gone", "the black ball has- gone"),
                                      std::pair("输家开球输家开球输家开球", "输家开球输家开球输家-开球")}) {
        field.setText(text);
        const Rect first = placeOf(*field.textComponent, 0);
        // Presses close to the right edge at the height of the first line. The caret must stay on
        // that line, before the space where it broke; after the space it would belong to the next
        // line. The Chinese text has no space and breaks after ten characters of 40.
        swipe({{735, first.center().y}});
        enter("-");
        EXPECT_EQ(field.text(), after);
        field.deactivate();
    }
}

TEST_F(TextEntryTest, ADropdownOffersItsOptionsAndClosesOnAChoiceOrEscape) {
    make(R"(object Choice
  RectTransform
  Graphic
  Dropdown  captionText=Caption  listTemplate=List  options=[Open, Closed, Secret]
  object Caption
    Text
  object List  active=false  size=(100, 900)
    ScrollView  content=List/Content
    object Content  anchor=topStrip
      object Option  anchor=topStrip  size=(0, 120)
        Graphic
        Toggle
        object Name  anchor=fill
          Text
)")
        .setParent(&root, false);
    auto& dropdown = find<Dropdown>("Choice");
    press("Choice");
    frames(10);
    EXPECT_TRUE(sees("Secret"));
    // The 180 is one and a half rows of 120, which reaches the middle of the second option.
    // Options count from 0, so the value is 1.
    swipe({{540, 960 - 50 - 8 - 180}});
    EXPECT_EQ(dropdown.value(), 1);
    EXPECT_EQ(dropdown.captionText->text(), "Closed");

    press("Choice");
    strike(Key::Escape);
    EXPECT_FALSE(dropdown.isOpen());
    EXPECT_FALSE(gameInput().backPressed());
    // Closing with Escape chooses nothing and so raises no change.
    EXPECT_EQ(dropdown.onValueChanged.raisedCount(), 1);
}

}  // namespace
