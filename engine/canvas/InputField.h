// A text that the player edits in place, with caret and selection. A press opens the keyboard for it; Enter submits,
// Escape restores the text, a press elsewhere just ends the edit. What is typed is never read as markup.
#pragma once
#include <memory>
#include <string>

#include "engine/canvas/Selectable.h"

class Text;
class TextEdit;
struct TextCharacter;
enum class KeyboardStatus;

enum class InputContent { Standard, Digits, IntegerNumber, DecimalNumber, Alphanumeric, Name, Password };

class InputField : public Selectable, public BeginDragHandler, public DragHandler {
public:
    static void describe(TypeDescription<InputField>& type);

    // It fills its parent, which clips it: a long text moves with the caret. One that wraps has several lines.
    Ref<Text> textComponent;
    Ref<Text> placeholder;   // shown while the text is empty
    Ref<Object> focusMark;   // active during the edit
    int characterLimit = 0;  // in UTF-16 units; 0 is none
    InputContent contentType = InputContent::Standard;
    bool readOnly = false;
    Color caretColor = Color::white(), selectionColor{0.24f, 0.53f, 0.81f, 0.6f};

    Event<std::string> onValueChanged;  // also for a text set by code, when it is another one
    Event<> onRefused;                  // a typed character that this kind of content doesn't take
    Event<std::string> onSubmit, onEndEdit;
    Event<> onSelect, onDeselect;

    const std::string& text() const { return content; }
    void setText(std::string text);
    void setTextWithoutNotify(std::string text);
    void setPlaceholderText(std::string text);

    bool isFocused() const { return edit != nullptr; }
    void activate();
    void deactivate();
    void submit();  // as Enter does
    void cancel();  // as Escape does
    // Shows an edit that somebody else has opened.
    void follow(std::shared_ptr<TextEdit> opened);

    void onPointerDown(PointerEvent& event) override;
    bool wantsDrag(const PointerEvent& event) const override;
    void onBeginDrag(PointerEvent&) override {}
    void onDrag(PointerEvent& event) override;

protected:
    void onEnabled() override;
    void onDisabled() override;
    void onFrame() override;
    void onLate() override;

private:
    class Marks;
    bool accepts(char32_t character);
    void closeEdit(KeyboardStatus status);
    void endEdit();
    void showText();
    int placeAt(const PointerEvent& event) const;
    Rect caretRect(int place) const;
    Rect caretAt(const TextCharacter& character, bool isBehind) const;
    void bringIntoView(Rect caret);
    void placeMarks();

    std::string content, contentBefore;
    std::shared_ptr<TextEdit> edit;
    bool ownsEdit = false;
    Ref<Marks> marks;
    Vec2 shift;  // of the text, to keep the caret in view
    double blinkStart = 0, lastPress = -1;
    int knownCaret = 0;
};

// Once a frame: shows the strip "device/KeyboardStrip" while the keyboard edits a text that no field shows.
void updateKeyboardStrip();
