/*
 * Checks whether a text has the form of an e-mail address. The bytes are first decoded to code
 * points; a scanner then takes the name and the @ off the front and tests what is left as the
 * domain, so the order of these calls matters. The name is either words joined by points or a
 * quoted text. Capital letters may stand in the name but not in the domain.
 */
#include "game/core/text/EmailAddressValidator.h"

#include <string>

#include "engine/data/Utf.h"

namespace {

bool isForeign(char32_t c) {
    // Nothing above 0xFFFF is accepted, neither in the name nor in the domain.
    return (c >= 0xA0 && c <= 0xD7FF) || (c >= 0xF900 && c <= 0xFDCF) || (c >= 0xFDF0 && c <= 0xFFEF);
}
bool isOneOf(char32_t c, std::string_view marks) {
    // The bound comes before the cast to char, which would cut a larger code point: 0x12E could
    // turn into 0x2E, the point.
    return c < 0x80 && c != 0 && marks.find(static_cast<char>(c)) != std::string_view::npos;
}
bool isSmallLetter(char32_t c) { return (c >= 'a' && c <= 'z') || isForeign(c); }
bool isSmallLetterOrDigit(char32_t c) { return isSmallLetter(c) || (c >= '0' && c <= '9'); }
bool isNamePart(char32_t c) {
    return isSmallLetterOrDigit(c) || (c >= 'A' && c <= 'Z') || isOneOf(c, "!#$%&'*+-/=?^_`{|}~");
}
bool isBlank(char32_t c) { return c == ' ' || c == '\t'; }

// Takes what it recognises off the text.
class Scanner {
public:
    explicit Scanner(std::u32string_view text) : text(text) {}

    // Words with single points between them.
    bool takeName() {
        do {
            // Each word needs at least one character, so ".a", "a." and "a..b" all fail.
            if (!takeWhile(isNamePart)) return false;
        } while (take('.'));
        return true;
    }

    bool takeQuotedText() {
        if (!take('"')) return false;
        while (true) {
            takeWhile(isBlank);
            // a line may end inside, when the next one begins with a blank
            if (take('\r') && !(take('\n') && takeWhile(isBlank))) return false;
            if (take('"')) return true;
            const bool isEscaped = take('\\');
            const char32_t c = next();
            // After a backslash any ASCII character but a line feed or zero will do, so a
            // quotation mark can stand inside the text. At the end of the input next gives 0,
            // which is neither plain nor foreign, so a missing closing mark ends the loop with
            // false.
            const bool isPlain = c != 0 && c < 0x80 && !isOneOf(c, isEscaped ? "\n" : "\t\n\r \"\\");
            if (!isPlain && !isForeign(c)) return false;
            text.remove_prefix(1);
        }
    }

    bool isDomain() {
        // One point at the very end is allowed, as in "example.com.".
        if (text.ends_with('.')) text.remove_suffix(1);
        const size_t point = text.rfind('.');
        if (point == std::u32string_view::npos || point == 0) return false;
        // Any point may be the one before the last part, as long as letters stand on both sides where they must.
        if (!isSmallLetterOrDigit(text.front()) || !isSmallLetter(text.back())) return false;
        bool hasTwoParts = false;
        for (size_t i = 0; i < text.size(); ++i) {
            if (!isSmallLetterOrDigit(text[i]) && !isOneOf(text[i], "-._~")) return false;
            // The checks above rule out a point at either end, so both neighbours lie inside the
            // text. One fitting point is enough: "a.b-.com" passes through its first point, while
            // "b-.com" has none that fits.
            hasTwoParts |= text[i] == '.' && isSmallLetterOrDigit(text[i - 1]) && isSmallLetter(text[i + 1]);
        }
        return hasTwoParts;
    }

    bool take(char32_t c) {
        if (next() != c) return false;
        text.remove_prefix(1);
        return true;
    }

private:
    char32_t next() const { return text.empty() ? 0 : text.front(); }
    bool takeWhile(bool (*belongs)(char32_t)) {
        size_t count = 0;
        while (count < text.size() && belongs(text[count])) ++count;
        text.remove_prefix(count);
        return count > 0;
    }

    std::u32string_view text;
};

}  // namespace

bool EmailAddressValidator::isValid(std::string_view emailAddress) {
    std::u32string characters;
    while (!emailAddress.empty()) characters += takeCharacter(emailAddress);
    Scanner scanner(characters);
    const bool hasName = characters.starts_with('"') ? scanner.takeQuotedText() : scanner.takeName();
    return hasName && scanner.take('@') && scanner.isDomain();
}
