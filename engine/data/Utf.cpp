/*
 * Steps through UTF-8 one character at a time, and measures, cuts and converts texts on top of
 * that. takeCharacter decodes and appendCharacter encodes; what is damaged comes out of either as
 * U+FFFD and stops nothing. Lengths and positions count UTF-16 units, two for a character above
 * 0xFFFF, though the text itself stays UTF-8.
 */
#include "engine/data/Utf.h"

#include <algorithm>

namespace {

constexpr char32_t unknown = 0xFFFD;

size_t unitsOf(char32_t character) { return character > 0xFFFF ? 2 : 1; }

}  // namespace

// Takes at least one byte, so that loops over it come to an end. `text` must not be empty.
char32_t takeCharacter(std::string_view& text) {
    const auto first = static_cast<unsigned char>(text.front());
    text.remove_prefix(1);
    if (first < 0x80) return first;
    // 80 to BF only continue a character, and C0, C1 and F5 upward occur in no valid text.
    const int more = first >= 0xC2 && first <= 0xDF   ? 1
                     : (first & 0xF0) == 0xE0         ? 2
                     : first >= 0xF0 && first <= 0xF4 ? 3
                                                      : 0;
    if (more == 0) return unknown;
    // Keeps the data bits of the first byte: 5, 4 or 3 of them when 1, 2 or 3 bytes follow.
    char32_t character = first & (0x3F >> more);
    for (int i = 0; i < more; ++i) {
        const auto next = static_cast<unsigned char>(text.empty() ? 0 : text.front());
        // The second byte also rules out long forms, halves of pairs and what lies beyond the last character.
        const bool isWrong = i == 0 && ((first == 0xE0 && next < 0xA0) || (first == 0xED && next > 0x9F) ||
                                        (first == 0xF0 && next < 0x90) || (first == 0xF4 && next > 0x8F));
        // The wrong byte stays in `text` and is read as a beginning next: E2 41 gives U+FFFD and
        // then A.
        if ((next & 0xC0) != 0x80 || isWrong) return unknown;
        character = character << 6 | (next & 0x3F);
        text.remove_prefix(1);
    }
    return character;
}

void appendCharacter(std::string& text, char32_t c) {
    const auto add = [&](char32_t byte) { text += static_cast<char>(byte); };
    if (c > 0x10FFFF || (c >= 0xD800 && c <= 0xDFFF)) c = unknown;
    if (c < 0x80) return add(c);
    if (c < 0x800) {
        add(0xC0 | c >> 6);
    } else if (c < 0x10000) {
        add(0xE0 | c >> 12);
        add(0x80 | (c >> 6 & 0x3F));
    } else {
        add(0xF0 | c >> 18);
        add(0x80 | (c >> 12 & 0x3F));
        add(0x80 | (c >> 6 & 0x3F));
    }
    add(0x80 | (c & 0x3F));
}

size_t utf16Length(std::string_view text) {
    size_t units = 0;
    while (!text.empty()) units += unitsOf(takeCharacter(text));
    return units;
}

std::string_view utf16Prefix(std::string_view text, size_t count) {
    std::string_view rest = text;
    while (!rest.empty()) {
        std::string_view after = rest;
        const size_t units = unitsOf(takeCharacter(after));
        // A pair that fits only by half is left out.
        if (units > count) break;
        count -= units;
        rest = after;
    }
    return text.substr(0, text.size() - rest.size());
}

std::string_view utf16Part(std::string_view text, size_t first, size_t count) {
    std::string_view rest = text;
    size_t unit = 0;
    while (!rest.empty() && unit < first) unit += unitsOf(takeCharacter(rest));
    // With `first` in the middle of a pair, `unit` ends one beyond it. The count then falls by 1,
    // so that the part still ends at first + count.
    const size_t skipped = unit - std::min(unit, first);  // half of a character that began before `first`
    return utf16Prefix(rest, count - std::min(count, skipped));
}

std::u16string toUtf16(std::string_view text) {
    std::u16string result;
    result.reserve(text.size());
    while (!text.empty()) {
        const char32_t c = takeCharacter(text);
        // 0xD7C0 is 0xD800 less 0x10000 >> 10, which saves a subtraction: U+1F600 gives D83D and
        // DE00.
        if (c > 0xFFFF) result += static_cast<char16_t>(0xD7C0 + (c >> 10));
        result += static_cast<char16_t>(c > 0xFFFF ? 0xDC00 | (c & 0x3FF) : c);
    }
    return result;
}

std::string toUtf8(std::u16string_view text) {
    std::string result;
    result.reserve(text.size());
    for (size_t i = 0; i < text.size(); ++i) {
        char32_t c = text[i];
        // A half without its partner stays single, and appendCharacter turns it into U+FFFD.
        const bool isPair = (c & 0xFC00) == 0xD800 && i + 1 < text.size() && (text[i + 1] & 0xFC00) == 0xDC00;
        if (isPair) c = 0x10000 + ((c & 0x3FF) << 10) + (text[++i] & 0x3FF);
        appendCharacter(result, c);
    }
    return result;
}

std::string toUtf8(std::u32string_view characters) {
    std::string result;
    result.reserve(characters.size());
    for (const char32_t c : characters) appendCharacter(result, c);
    return result;
}

std::string cleanUtf8(std::string_view text) {
    std::string result;
    result.reserve(text.size());
    while (!text.empty()) appendCharacter(result, takeCharacter(text));
    return result;
}

bool equalWithoutCase(std::string_view a, std::string_view b) {
    // Only A to Z are folded; other letters have to match byte for byte.
    const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? c + 32 : c; };
    return std::ranges::equal(a, b, {}, lower, lower);
}
