// Edits one text at a time. On a desktop the real keyboard does it: Enter is done, Escape cancels and is no "back".
//
//     const auto edit = device().keyboard.open("", {.characterLimit = 140});
//     co_await until([edit] { return !edit->isOpen(); });
#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>

class Input;
struct Keystroke;

enum class KeyboardStatus { Visible, Done, Canceled, LostFocus };

struct KeyboardOptions {
    int characterLimit = 0;                           // in UTF-16 units; 0 is none
    std::function<bool(char32_t)> accepts = nullptr;  // none: all that can be printed
    bool readOnly = false;                            // the text can be selected and copied
    bool secret = false;                              // it can't be copied
    bool shownByCaller = false;                       // else a strip at the foot of the screen shows it
    bool endsAsDone = false;                          // also when the player taps elsewhere
};

// One text with its caret and selection. Places count characters.
class TextEdit {
public:
    TextEdit(std::string_view text, KeyboardOptions options);
    const KeyboardOptions options;

    std::string text() const;
    void setText(std::string_view text);  // the caret keeps its distance from the end
    KeyboardStatus status() const { return state; }
    bool isOpen() const { return state == KeyboardStatus::Visible; }
    void close(KeyboardStatus status = KeyboardStatus::Canceled);  // the first status stays

    int caret() const { return head; }
    int anchor() const { return tail; }  // the other end of the selection
    void select(int anchor, int caret);
    void selectAll() { select(0, length()); }
    void selectWordAt(int place);

    // In place of the selection: what is accepted, as far as the limit allows.
    void insert(std::string_view text);
    void strike(const Keystroke& stroke);

private:
    int length() const { return static_cast<int>(characters.size()); }
    int neighbour(int direction, bool byWord) const;
    void moveCaret(int to, bool selecting) { select(selecting ? tail : to, to); }
    void step(int direction, const Keystroke& stroke);
    void erase(int direction, bool byWord);
    void eraseSelection();
    void copySelection() const;
    void command(const Keystroke& stroke);

    std::u32string characters;
    int head = 0, tail = 0;
    KeyboardStatus state = KeyboardStatus::Visible;
};

class OnScreenKeyboard {
public:
    bool available = true;  // tests set what the device would say

    // An edit that is still open loses the focus. One that nobody holds any more ends.
    std::shared_ptr<TextEdit> open(std::string_view text, KeyboardOptions options = {});
    std::shared_ptr<TextEdit> current() const;  // none while it is closed
    bool isVisible() const { return current() != nullptr; }

    // Once a frame, before anything else reads the input.
    void update(Input& input);

private:
    std::weak_ptr<TextEdit> edit;
};
