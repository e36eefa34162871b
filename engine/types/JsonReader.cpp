/*
 * Reads JSON straight into described types, without a tree in between. value() hands over to a
 * ValueType, which calls back the readers here for numbers, text and brackets; they share the
 * pointer `at` and move it forward. Text comes back as a view into the source, or into `scratch`
 * where something had to be decoded, and then lasts until `scratch` is next used. With
 * TemplateValues the syntax is looser: words without quotes, = for : and @ before a key for text.
 * Line and path are worked out when something fails.
 */
#include "engine/types/JsonReader.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <limits>
#include <optional>
#include <vector>

#include "engine/data/Utf.h"
#include "engine/types/JsonException.h"
#include "engine/types/JsonText.h"
#include "engine/types/TemplateValues.h"
#include "engine/types/ValueType.h"

namespace {

constexpr int deepest = 200;  // levels; each costs some hundred bytes of the stack

bool isDigit(char c) { return c >= '0' && c <= '9'; }
bool isBlank(char c) { return c == ' ' || c == '\n' || c == '\r' || c == '\t'; }
// The colon is missing on purpose: a word such as Panel/Title:Text stays whole. Keys test for it
// themselves.
bool endsWord(char c) { return isBlank(c) || std::string_view(",()[]{}=\"").find(c) != std::string_view::npos; }

// The way to a place in the text, found by walking there: only failures need it.
std::string pathTo(std::string_view text, std::size_t place) {
    struct Level {
        bool isList;
        int index;
        std::string_view key;
    };
    std::vector<Level> levels;
    // Tells names of members from text values, as both are in quotes. For {"items":[{},{"mode":7
    // the comma sets the index of the list to 1, and the result is items[1].mode.
    bool keyFollows = false;
    for (std::size_t i = 0; i < place; ++i) {
        const char c = text[i];
        if (c == '{' || c == '[') {
            levels.push_back({c == '[', 0, {}});
            keyFollows = c == '{';
        } else if ((c == '}' || c == ']') && !levels.empty()) {
            levels.pop_back();
            keyFollows = false;
        } else if (c == ',' && !levels.empty()) {
            ++levels.back().index;
            keyFollows = !levels.back().isList;
        } else if (c == '"') {
            const std::size_t start = ++i;
            while (i < place && text[i] != '"') i += text[i] == '\\' ? 2 : 1;
            // The place may lie inside the key, which is then cut off there.
            if (keyFollows) levels.back().key = text.substr(start, std::min(i, place) - start);
            keyFollows = false;
        }
    }
    std::string path;
    for (const Level& level : levels) {
        if (level.isList) {
            path += '[' + std::to_string(level.index) + ']';
        } else if (!level.key.empty()) {
            if (!path.empty()) path += '.';
            path += level.key;
        }
    }
    return path;
}

// The powers of ten that a T holds exactly.
template<class T>
constexpr auto powersOfTen = [] {
    // 10^10 is 2^10 times 5^10, and 5^10 = 9765625 fits the 24 bits of a float, while 5^11
    // doesn't. For a double 10^22 is the last.
    std::array<T, std::is_same_v<T, float> ? 11 : 23> powers = {1};
    for (std::size_t i = 1; i < powers.size(); ++i) powers[i] = powers[i - 1] * 10;
    return powers;
}();

// Empty when the number is too large.
template<std::floating_point T>
std::optional<T> toFloating(const JsonNumber& given) {
    // Up to here, 2^24 for float and 2^53 for double, whole numbers have no gaps.
    constexpr std::uint64_t largest = std::uint64_t{1} << std::numeric_limits<T>::digits;
    const int power = std::abs(given.exponent);
    if (given.isExact && given.digits <= largest && power < std::ssize(powersOfTen<T>)) {
        // Both numbers are exact, so one division or multiplication rounds correctly.
        const T digits = static_cast<T>(given.digits);
        // 0.25 comes as digits 25 and exponent -2, so this is 25 / 100.
        const T size = given.exponent < 0 ? digits / powersOfTen<T>[power] : digits * powersOfTen<T>[power];
        return given.isNegative ? -size : size;
    }
    T result = 0;
    const auto [stop, error] = std::from_chars(given.text.data(), given.text.data() + given.text.size(), result);
    if (error != std::errc::result_out_of_range) return result;
    if (given.digits != 0 && given.exponent >= 0) return std::nullopt;
    return given.isNegative ? -T(0) : T(0);
}

double roughly(const JsonNumber& given) {
    double value = INFINITY;  // and remains so where a double doesn't reach
    std::from_chars(given.text.data(), given.text.data() + given.text.size(), value);
    return value;
}

// 5.0 and 5e3 have none.
bool hasFraction(const JsonNumber& given) { return !given.isWhole && roughly(given) != std::trunc(roughly(given)); }

// Empty when a T can't hold the number.
template<std::integral T>
std::optional<T> toWhole(const JsonNumber& given) {
    std::uint64_t size = given.digits;
    if (!given.isWhole) {
        // 2^53: beyond it a double skips whole numbers, so larger ones written with a point or an
        // exponent are refused. 5e3 passes as 5000.
        constexpr double mostExact = 9007199254740992.0;
        const double value = std::abs(roughly(given));
        if (value > mostExact) return std::nullopt;
        size = static_cast<std::uint64_t>(value);
    } else if (!given.isExact) {
        const std::string_view text = given.text.substr(given.isNegative);
        if (std::from_chars(text.data(), text.data() + text.size(), size).ec != std::errc{}) return std::nullopt;
    }
    constexpr std::uint64_t largest = std::numeric_limits<T>::max();
    // Below zero a signed type reaches one further: a signed char takes 128 with a minus, but 127
    // without. An unsigned type takes -0 and nothing else below zero.
    if (size > (!given.isNegative ? largest : std::is_signed_v<T> ? largest + 1 : 0)) return std::nullopt;
    // Subtracting wraps around in 64 bits, and the cast keeps the low ones: right for the smallest
    // value too, which has no positive counterpart.
    return static_cast<T>(given.isNegative ? 0 - size : size);
}

}  // namespace

// The text isn't copied: it has to outlive the reader and the views it returns.
JsonReader::JsonReader(std::string_view text, const JsonSettings& settings, std::string_view source,
                       const TemplateValues* templates)
    : begin(text.data()),
      end(begin + text.size()),
      at(begin),
      options(&settings),
      templateValues(templates),
      source(source) {
    if (text.starts_with("\xEF\xBB\xBF")) at += 3;  // files from some editors begin with this mark
}

void JsonReader::value(const ValueType& type, void* target) {
    // null leaves the target as it was.
    if (peek() == 'n' && null()) return;
    const ValueType* reader = &type;
    // No break, so the last converter for a type wins. Its read() is called directly, not through
    // value(), so the converter itself isn't looked up again.
    for (const auto& [original, converted] : options->converters) {
        if (original == &type) reader = converted;
    }
    reader->read(target, *this);
}

void JsonReader::finish() {
    peek();
    if (at != end) fail("the text should end here, but there is " + found());
}

bool JsonReader::literal(std::string_view word) {
    if (!std::string_view(at, end - at).starts_with(word)) return false;
    const char* after = at + word.size();
    // Takes whole words only: "nullable" doesn't begin with null. On false nothing has been
    // consumed.
    if (after != end && !endsWord(*after)) return false;
    at = after;
    return true;
}

bool JsonReader::null() { return peek() == 'n' && literal("null"); }

bool JsonReader::boolean() {
    const char first = peek();
    if (first == 't' && literal("true")) return true;
    if (first == 'f' && literal("false")) return false;
    if (first == '"') {
        const std::size_t start = position();
        const std::string_view word = quoted();
        if (word == "true" || word == "True") return true;
        if (word == "false" || word == "False") return false;
        // Back to the quote, so that the message shows the whole text and its place.
        goBackTo(start);
    }
    fail("expected true or false, found " + found());
}

// Splits a number into parts whose value is digits times 10^exponent. -12.50e3 gives digits 1250,
// exponent -2 + 3 = 1 and the negative sign. `at` moves at the very end, so failures show the
// number from its start.
JsonNumber JsonReader::anyNumber() {
    peek();
    const char* const start = at;
    const char* p = at;
    JsonNumber result;
    if (p != end && *p == '-') {
        result.isNegative = true;
        ++p;
    }
    if (p == end || !isDigit(*p)) fail("expected a number, found " + found());
    const char* const firstDigit = p;
    std::uint64_t digits = 0;
    while (p != end && isDigit(*p)) digits = digits * 10 + static_cast<unsigned char>(*p++ - '0');
    std::ptrdiff_t count = p - firstDigit;
    if (count > 1 && *firstDigit == '0') fail("a number may not begin with 0: " + found());
    if (p != end && *p == '.') {
        const char* const firstDecimal = ++p;
        while (p != end && isDigit(*p)) digits = digits * 10 + static_cast<unsigned char>(*p++ - '0');
        if (p == firstDecimal) fail("a digit is missing after the point: " + found());
        // Minus the count of decimals.
        result.exponent = static_cast<int>(firstDecimal - p);
        result.isWhole = false;
        count += p - firstDecimal;
    }
    if (p != end && (*p == 'e' || *p == 'E')) {
        ++p;
        const bool isNegative = p != end && *p == '-';
        if (p != end && (*p == '-' || *p == '+')) ++p;
        if (p == end || !isDigit(*p)) fail("the exponent is missing: " + found());
        int exponent = 0;
        for (; p != end && isDigit(*p); ++p) {
            // Stops growing once it has six digits, so that a long exponent can't overflow the
            // int.
            if (exponent < 100000) exponent = exponent * 10 + (*p - '0');
        }
        result.exponent += isNegative ? -exponent : exponent;
        result.isWhole = false;
    }
    result.digits = digits;
    // 19 nines are still below 2^64; with 20 digits `digits` may have wrapped around.
    result.isExact = count <= 19;
    result.text = {start, static_cast<std::size_t>(p - start)};
    at = p;
    return result;
}

// Whole numbers try a short way first. What it doesn't take goes the full way from the same place:
// quotes, then the special values, then anyNumber with a conversion that checks the range.
template<class T>
T JsonReader::number() {
    const std::size_t start = (peek(), position());
    if constexpr (!std::is_floating_point_v<T>) {  // nearly all whole numbers: a few digits and nothing special
        // Nine digits at most, so 32 bits can't overflow.
        std::uint32_t digits = 0;
        const char* p = at;
        while (p != end && p - at < 9 && isDigit(*p)) digits = digits * 10 + static_cast<unsigned char>(*p++ - '0');
        // The number must be followed directly by one of these marks. A leading zero or a value
        // too large for T is left to the full way, which has the messages for them.
        if (p != at && p != end && (*p == ',' || *p == '}' || *p == ']') && (*at != '0' || p - at == 1) &&
            digits <= static_cast<std::uint64_t>(std::numeric_limits<T>::max())) {
            at = p;
            return static_cast<T>(digits);
        }
    }
    const bool inQuotes = at != end && *at == '"';
    if (inQuotes) ++at;
    if constexpr (std::is_floating_point_v<T>) {
        const bool isNegative = at != end && *at == '-';
        const std::string_view rest = std::string_view(at, end - at).substr(isNegative);
        if (inQuotes && rest.starts_with("Infinity\"")) {
            // Eight letters and the closing quote; the opening one is already behind.
            at += isNegative + 9;
            return isNegative ? -std::numeric_limits<T>::infinity() : std::numeric_limits<T>::infinity();
        }
        if (inQuotes && rest.starts_with("NaN\"")) {
            at += 4;
            return std::numeric_limits<T>::quiet_NaN();
        }
    }
    // Checked before anyNumber, which would skip blanks after the quote and accept " 12".
    if (inQuotes && (at == end || (*at != '-' && !isDigit(*at)))) {
        goBackTo(start);
        fail("expected a number, found " + found());
    }
    const JsonNumber given = anyNumber();
    if (inQuotes) {
        if (at == end || *at != '"') {
            goBackTo(start);
            fail("expected a number, found " + found());
        }
        ++at;
    }
    if constexpr (std::is_floating_point_v<T>) {
        if (const std::optional<T> value = toFloating<T>(given)) return *value;
        fail(std::string(given.text) + " is too large");
    } else {
        // Must come before toWhole, which would cut 2.5 down to 2.
        if (hasFraction(given)) fail("expected a whole number, found " + std::string(given.text));
        if (const std::optional<T> value = toWhole<T>(given)) return *value;
        fail(std::string(given.text) + " doesn't fit: it must be from " +
             std::to_string(std::numeric_limits<T>::min()) + " to " + std::to_string(std::numeric_limits<T>::max()));
    }
}
// The template is defined in this source alone, so a type needs its line here before other sources
// can use it.
template signed char JsonReader::number();
template char JsonReader::number();
template unsigned char JsonReader::number();
template short JsonReader::number();
template unsigned short JsonReader::number();
template int JsonReader::number();
template unsigned JsonReader::number();
template long JsonReader::number();
template unsigned long JsonReader::number();
template long long JsonReader::number();
template unsigned long long JsonReader::number();
template float JsonReader::number();
template double JsonReader::number();

std::string_view JsonReader::text() {
    const char first = peek();
    if (first == '"') return quoted();
    if (templateValues) {
        if (first == '@') {
            ++at;
            // The words are kept in `scratch`, because the returned view needs something that
            // outlives this call.
            return scratch = templateValues->text(word());
        }
        return word();
    }
    if (first != '-' && !isDigit(first)) fail("expected text, found " + found());
    // A bare number counts as text and keeps its spelling: 1.50 stays 1.50.
    return anyNumber().text;
}

std::string_view JsonReader::word() {
    const char* const start = at;
    while (at != end && !endsWord(*at) && !(isInKey && *at == ':')) ++at;
    if (at == start) fail("expected text, found " + found());
    return {start, static_cast<std::size_t>(at - start)};
}

// Expects `at` on the opening quote. Without escapes the result is a view into the source and
// nothing is copied; the first backslash hands over to unescaped, which copies what was passed so
// far.
std::string_view JsonReader::quoted() {
    const char* const start = ++at;
    while (true) {
        while (end - at >= 8 && isPlainText8(at)) at += 8;
        while (at != end && isPlainText(*at)) ++at;
        if (at == end) fail("the text ends inside quotes");
        if (*at == '"') return {start, static_cast<std::size_t>(at++ - start)};
        if (*at == '\\') return unescaped(start);
        if (static_cast<unsigned char>(*at) < ' ') fail("a line break or control character inside quotes");
        const int length = utf8Length(at, end);
        if (!length) fail("a broken character: this is not UTF-8");
        at += length;
    }
}

std::string_view JsonReader::unescaped(const char* start) {
    scratch.assign(start, at);
    // The end pointer is compared because from_chars is content with fewer digits: from 12G4 it
    // would take 12.
    const auto unit = [&] {
        std::uint32_t code = 0;
        if (end - at < 4 || std::from_chars(at, at + 4, code, 16).ptr != at + 4)
            fail("\\u must be followed by four hexadecimal digits");
        at += 4;
        return code;
    };
    const auto escapedCharacter = [&] {
        const std::uint32_t first = unit();
        if (first < 0xD800 || first >= 0xE000) return first;
        if (first < 0xDC00 && end - at >= 6 && at[0] == '\\' && at[1] == 'u') {
            const char* const before = at;
            at += 2;
            const std::uint32_t low = unit();
            if (low >= 0xDC00 && low < 0xE000) return 0x10000 + ((first - 0xD800) << 10) + (low - 0xDC00);
            // The second escape was no lower half, so it is read again as a character of its own.
            at = before;
        }
        return std::uint32_t{0xFFFD};  // names that were cut in the middle of a character come with half of it
    };
    while (true) {
        const char* const plain = at;
        while (at != end && isPlainText(*at)) ++at;
        scratch.append(plain, at);
        if (at == end) fail("the text ends inside quotes");
        const char c = *at;
        if (c == '"') {
            ++at;
            return scratch;
        }
        if (c != '\\') {
            if (static_cast<unsigned char>(c) < ' ') fail("a line break or control character inside quotes");
            const int length = utf8Length(at, end);
            if (!length) fail("a broken character: this is not UTF-8");
            scratch.append(at, length);
            at += length;
            continue;
        }
        if (++at == end) fail("the text ends inside quotes");
        const char escaped = *at++;
        // Matched by position: n is at index 5 in the first, the line break at index 5 in the
        // second. Both have to change together.
        constexpr std::string_view names = "\"\\/bfnrt", characters = "\"\\/\b\f\n\r\t";
        if (const std::size_t found = names.find(escaped); found != names.npos)
            scratch += characters[found];
        else if (escaped == 'u')
            appendCharacter(scratch, escapedCharacter());
        else
            fail(std::string("there is no escape \\") + escaped);
    }
}

// Uses the same readers as real values, so mistakes in skipped members are reported too, and
// open() limits how deep this can recurse.
void JsonReader::skip() {
    switch (peek()) {
        case '{':
            for (bool more = open('{'); more; more = another('}')) {
                key();
                skip();
            }
            return;
        case '[':
            for (bool more = open('['); more; more = another(']')) skip();
            return;
        case '"':
            quoted();
            return;
        case 't':
        case 'f':
            boolean();
            return;
        case 'n':
            if (null()) return;
            [[fallthrough]];
        default:
            anyNumber();
    }
}

std::string_view JsonReader::raw() {
    peek();
    const char* const start = at;
    skip();
    return {start, static_cast<std::size_t>(at - start)};
}

// True if a first element follows. For an empty pair the closing bracket is consumed and the level
// given back, so the caller's loop doesn't start.
bool JsonReader::open(char bracket) {
    if (peek() != bracket) {
        fail((bracket == '{' ? "expected an object, found " : "expected a list, found ") + found());
    }
    if (++depth > deepest) fail("there are more than " + std::to_string(deepest) + " levels");
    ++at;
    const char closing = bracket == '{' ? '}' : bracket == '[' ? ']' : ')';
    if (peek() != closing) return true;
    ++at;
    --depth;
    return false;
}

void JsonReader::failBetween(char closing) { fail(std::string("expected , or ") + closing + ", found " + found()); }

void JsonReader::key(const ValueType& type, void* target) {
    // Makes word() stop at a colon, which in a value belongs to the word.
    isInKey = true;
    type.read(target, *this);
    isInKey = false;
    colon();
}

void JsonReader::colon() {
    const char next = peek();
    if (next != ':' && !(templateValues && next == '=')) fail("expected :, found " + found());
    ++at;
}

std::string_view JsonReader::key() {
    std::string_view result;
    if (peek() == '"') {
        result = quoted();
    } else if (templateValues) {
        const char* const start = at;
        while (at != end && *at != ':' && !endsWord(*at)) ++at;
        result = {start, static_cast<std::size_t>(at - start)};
    } else {
        fail("expected the name of a member in quotes, found " + found());
    }
    colon();
    return result;
}

// The text of one member of the object that comes next, without consuming anything. Empty if there
// is no object, no such member or its value isn't in quotes. Members before it are skipped, so one
// near the front is found fastest.
std::string_view JsonReader::lookAhead(std::string_view member) {
    if (peek() != '{') return {};
    const char* const start = at;
    const int level = depth;
    std::string_view result;
    for (bool more = open('{'); more; more = another('}')) {
        if (key() == member) {
            if (peek() == '"') result = quoted();
            break;
        }
        skip();
    }
    at = start;
    // The loop may be left with brackets open, so the depth is put back along with the place.
    depth = level;
    return result;
}

// What comes next, for messages: a quoted text up to its end or the line's, a word, or a single
// mark. `at` doesn't move.
std::string JsonReader::found() {
    const char* start = at;
    while (start != end && isBlank(*start)) ++start;
    if (start == end) return "the end of the text";
    const char* stop = start + 1;
    if (*start == '"') {
        while (stop != end && *stop != '"' && *stop != '\n') ++stop;
        if (stop != end && *stop == '"') ++stop;
    } else if (!endsWord(*start)) {
        while (stop != end && !endsWord(*stop)) ++stop;
    }
    constexpr std::ptrdiff_t most = 40;
    if (stop - start <= most) return {start, stop};
    stop = start + most;
    while (stop != start && (static_cast<unsigned char>(*stop) & 0xC0) == 0x80) --stop;  // not inside a character
    return std::string(start, stop) + "...";
}

void JsonReader::fail(const std::string& problem) { failAt(position(), problem); }

void JsonReader::failAt(std::size_t position, const std::string& problem, std::exception_ptr inner) {
    const std::string_view text(begin, end - begin);
    // Lines count from the start of the text this reader was given.
    const int line = 1 + static_cast<int>(std::count(begin, begin + position, '\n'));
    // No path for templates: pathTo recognises names of members by their quotes, which may be
    // missing there.
    throw JsonException(std::string(source), line, templateValues ? "" : pathTo(text, position), problem,
                        std::move(inner));
}
