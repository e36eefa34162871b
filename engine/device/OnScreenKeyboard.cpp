/*
 * Edits one text with the real keyboard: keystrokes become insertions, caret moves, deletions and
 * clipboard use. OnScreenKeyboard holds the edit weakly, so the caller who opened it owns it, and
 * update feeds it the frame's keystrokes until it closes. Deletion works through the selection:
 * the caret moves away from the anchor, then what lies between them goes. The text is kept as
 * UTF-32, so that a place is an index, while the character limit counts UTF-16 units.
 */
#include "engine/device/OnScreenKeyboard.h"

#include <algorithm>
#include <unicode/uchar.h>

#include "engine/data/Utf.h"
#include "engine/device/Device.h"
#include "engine/input/Input.h"

namespace {

int unitsOf(char32_t character) { return character > 0xFFFF ? 2 : 1; }
bool isLineOrTab(char32_t character) { return character == '\n' || character == '\t'; }
bool isInWord(char32_t character) { return u_isalnum(static_cast<UChar32>(character)) || character == '_'; }

// Accents, skin tones, the later parts of a joined emoji and the second letter of a flag go with the character before.
bool joinsPrevious(std::u32string_view text, int place) {
    constexpr char32_t joiner = 0x200D;
    if (place <= 0 || place >= std::ssize(text)) return false;
    const auto kindOf = [](char32_t character) {
        return u_getIntPropertyValue(static_cast<UChar32>(character), UCHAR_GRAPHEME_CLUSTER_BREAK);
    };
    int flagLetters = 0;  // in a row, up to this one
    while (flagLetters <= place && kindOf(text[place - flagLetters]) == U_GCB_REGIONAL_INDICATOR) ++flagLetters;
    // Regional indicators pair up from the start of their row. In a row of four, the one at place
    // 2 is the third and begins a new flag, while the one at place 3 is the fourth and joins it.
    return text[place] == joiner || text[place - 1] == joiner || kindOf(text[place]) == U_GCB_EXTEND ||
           (flagLetters > 0 && flagLetters % 2 == 0);
}

}  // namespace

TextEdit::TextEdit(std::string_view text, KeyboardOptions options) : options(std::move(options)) { setText(text); }

std::string TextEdit::text() const { return toUtf8(characters); }

void TextEdit::setText(std::string_view text) {
    // Measured before the characters change. With "abcd" and the caret at 3, one character lies
    // behind it; after setting "xy" the caret is at 1. If the new text is too short for that
    // distance, select clamps the caret to 0.
    const int behindCaret = length() - head;
    if (options.characterLimit > 0) text = utf16Prefix(text, static_cast<std::size_t>(options.characterLimit));
    characters.clear();
    while (!text.empty()) characters += takeCharacter(text);
    moveCaret(length() - behindCaret, false);
}

void TextEdit::close(KeyboardStatus status) {
    if (status == KeyboardStatus::LostFocus && options.endsAsDone) status = KeyboardStatus::Done;
    if (isOpen()) state = status;
}

void TextEdit::select(int anchor, int caret) {
    tail = std::clamp(anchor, 0, length());
    head = std::clamp(caret, 0, length());
}

void TextEdit::selectWordAt(int place) {
    select(place, place);
    while (tail > 0 && isInWord(characters[tail - 1])) --tail;
    while (head < length() && isInWord(characters[head])) ++head;
}

void TextEdit::insert(std::string_view text) {
    if (options.readOnly) return;
    std::u32string accepted;
    while (!text.empty()) {
        char32_t character = takeCharacter(text);
        // Line breaks and tabs are control characters too, so they must become blanks before the
        // next test, which would drop them.
        if (isLineOrTab(character)) character = ' ';
        if (u_charType(static_cast<UChar32>(character)) == U_CONTROL_CHAR) continue;
        if (!options.accepts || options.accepts(character)) accepted += character;
    }
    if (accepted.empty()) return;
    // Comes before the room is counted, so that the units of the replaced text are free again.
    // When nothing was accepted, the selection has been left alone above.
    eraseSelection();
    if (options.characterLimit > 0) {
        int room = options.characterLimit - static_cast<int>(utf16Length(this->text()));
        // The predicate uses up the room as it walks, so the text is cut at the first character
        // that doesn't fit, even if a later one would. With room for 2 units, "x", an emoji of 2
        // units and "y" leave only "x".
        accepted.erase(std::ranges::find_if(accepted, [&](char32_t next) { return (room -= unitsOf(next)) < 0; }),
                       accepted.end());
    }
    characters.insert(head, accepted);
    moveCaret(head + static_cast<int>(accepted.size()), false);
}

// By word it first passes what is no word, then the word itself: in "one two" going left from 7
// gives 4, and going right from 3 gives 7. The last loop moves on in the same direction until the
// place no longer splits a joined character; it ends at either end of the text, where
// joinsPrevious is false.
int TextEdit::neighbour(int direction, bool byWord) const {
    const auto canGoOn = [&](int place) { return direction < 0 ? place > 0 : place < length(); };
    const auto facesWord = [&](int place) { return isInWord(characters[direction < 0 ? place - 1 : place]); };
    int place = head;
    if (byWord) {
        while (canGoOn(place) && !facesWord(place)) place += direction;
        while (canGoOn(place) && facesWord(place)) place += direction;
    } else if (canGoOn(place)) {
        place += direction;
    }
    while (joinsPrevious(characters, place)) place += direction;
    return place;
}

// Without shift, a selection collapses to its edge on that side, and the caret goes no further.
void TextEdit::step(int direction, const Keystroke& stroke) {
    if (head != tail && !stroke.shift)
        moveCaret(direction < 0 ? std::min(head, tail) : std::max(head, tail), false);
    else
        moveCaret(neighbour(direction, stroke.control), stroke.shift);
}

void TextEdit::erase(int direction, bool byWord) {
    if (options.readOnly) return;
    // Only the caret moves, so the selection now spans what is to be erased. At the end of the
    // text it stays empty, and nothing goes.
    if (head == tail) head = neighbour(direction, byWord);
    eraseSelection();
}

void TextEdit::eraseSelection() {
    const auto [first, end] = std::minmax({head, tail});
    characters.erase(first, end - first);
    moveCaret(first, false);
}

void TextEdit::copySelection() const {
    const auto [first, end] = std::minmax({head, tail});
    if (first != end && !options.secret) device().clipboard.setText(toUtf8(characters.substr(first, end - first)));
}

void TextEdit::command(const Keystroke& stroke) {
    if (stroke.key == Key::A) selectAll();
    if (stroke.key == Key::C || stroke.key == Key::X) copySelection();
    if (stroke.key == Key::X && !options.readOnly) eraseSelection();
    if (stroke.key != Key::V) return;
    std::string pasted = device().clipboard.text();
    // A copied line often ends in a line break, which insert would turn into a trailing blank. If
    // there is nothing but line breaks, npos + 1 is 0 and the whole text goes.
    pasted.erase(pasted.find_last_not_of("\r\n") + 1);
    insert(pasted);
}

void TextEdit::strike(const Keystroke& stroke) {
    if (!stroke.key) return insert(stroke.text);
    switch (*stroke.key) {
        case Key::Enter:
            return close(KeyboardStatus::Done);
        case Key::Backspace:
            return erase(-1, stroke.control);
        case Key::Delete:
            return erase(1, stroke.control);
        case Key::Left:
            return step(-1, stroke);
        case Key::Right:
            return step(1, stroke);
        case Key::Home:
        case Key::Up:
            return moveCaret(0, stroke.shift);
        case Key::End:
        case Key::Down:
            return moveCaret(length(), stroke.shift);
        default:
            if (stroke.control) command(stroke);
    }
}

std::shared_ptr<TextEdit> OnScreenKeyboard::open(std::string_view text, KeyboardOptions options) {
    // The old edit gets its status before the new one takes its place, so code that waits for it
    // sees it end.
    if (const auto before = current()) before->close(KeyboardStatus::LostFocus);
    const auto opened = std::make_shared<TextEdit>(text, std::move(options));
    edit = opened;
    return opened;
}

std::shared_ptr<TextEdit> OnScreenKeyboard::current() const {
    const auto held = edit.lock();
    return held && held->isOpen() ? held : nullptr;
}

void OnScreenKeyboard::update(Input& input) {
    // This shared pointer keeps the edit alive through the loop, even if its owner lets go
    // meanwhile.
    const auto open = current();
    if (!open) return;
    for (const Keystroke& stroke : input.keystrokes())
        if (open->isOpen()) open->strike(stroke);
    // After Enter in the same frame this changes nothing, because close keeps the first status.
    if (input.takeBack()) open->close(KeyboardStatus::Canceled);
}
