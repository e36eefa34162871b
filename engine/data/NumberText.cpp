/*
 * Writes numbers as text, reads them back and fills them into templates. A finite number is first
 * turned into decimal digits with a movable point; rounding, percent and exponents then work on
 * those digits and not on binary fractions. FormatValue::formatted picks a standard letter or a
 * custom pattern, and both ways end in laidOut, which places digits and separators, and withSign.
 * Rounding has to come before these two, since it can lengthen a number or turn it into zero.
 */
#include "engine/data/NumberText.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

namespace {

// A number as people write it: 0.digits times ten to the power of `point`. Zero has no digits.
struct Decimal {
    bool isNegative = false;
    std::string digits;
    // 1250 is "125" with point 4, and 0.05 is "5" with point -1.
    int point = 0;

    bool isZero() const { return digits.empty(); }
    char digit(int place) const {  // 0 stands right behind the point, -1 before it
        const int index = point + place;
        return index >= 0 && index < static_cast<int>(digits.size()) ? digits[static_cast<size_t>(index)] : '0';
    }

    // Halves go away from zero.
    void roundTo(int decimals) {
        // How many digits stay. Below zero, even the digit that decides is a 0 in front of the
        // stored ones: 0.06 without decimals gives -1, doesn't go up and becomes zero.
        const int kept = point + decimals;
        if (kept >= static_cast<int>(digits.size())) return;
        const bool goesUp = kept >= 0 && digits[static_cast<size_t>(kept)] >= '5';
        digits.resize(static_cast<size_t>(std::max(kept, 0)));
        if (goesUp) {
            // Nines turn to 0 and carry to the left. If nothing else was kept, a new 1 goes in
            // front: 9.96 to one decimal goes from "99" over "00" to "100" with point 2, which is
            // 10.
            size_t i = digits.size();
            while (i > 0 && digits[i - 1] == '9') digits[--i] = '0';
            if (i > 0) {
                ++digits[i - 1];
            } else {
                digits.insert(digits.begin(), '1');
                ++point;
            }
        }
        dropZeros();
    }
    void dropZeros() {
        // For nothing but zeros the search gives npos, and npos + 1 is 0, so all digits are
        // erased.
        digits.erase(digits.find_last_not_of('0') + 1);
        if (digits.empty()) point = 0;
    }
};

// From "-1.25e+03", "-1250" and the like.
Decimal decimalOf(std::string_view text) {
    Decimal number;
    if (text.starts_with('-')) {
        number.isNegative = true;
        text.remove_prefix(1);
    }
    const size_t e = std::min(text.find('e'), text.size());
    int exponent = 0;
    if (e < text.size()) {
        // from_chars reads a minus but no plus.
        const size_t sign = text[e + 1] == '+' ? 2 : 1;
        std::from_chars(text.data() + e + sign, text.data() + text.size(), exponent);
    }
    const size_t point = std::min(text.find('.'), e);
    for (const char c : text.substr(0, e))
        if (c != '.') number.digits += c;
    // In "1.25e+03" the point stands at 1 and the exponent is 3, which makes "125" with point 4.
    number.point = static_cast<int>(point) + exponent;
    // Each leading zero taken away moves the point. The first digit is then never 0, which
    // general() needs to count significant digits.
    const size_t zeros = std::min(number.digits.find_first_not_of('0'), number.digits.size());
    number.digits.erase(0, zeros);
    number.point -= static_cast<int>(zeros);
    number.dropZeros();
    return number;
}

template<class Number>
Decimal decimalOf(Number number) {
    char text[32];
    // Without a precision, to_chars gives the shortest digits that read back as the same number.
    // So 1.005 is rounded to 1.01 as people expect, though the double lies slightly below it.
    const auto end = [&] {
        if constexpr (std::is_integral_v<Number>)
            return std::to_chars(text, text + sizeof text, number);
        else
            return std::to_chars(text, text + sizeof text, number, std::chars_format::scientific);
    }();
    return decimalOf(std::string_view(text, end.ptr));
}

struct Layout {
    int minWhole = 1;
    int minDecimals = 0, maxDecimals = 0;
    bool hasGroups = false;
};

// The rounded number without its sign.
std::string laidOut(const Decimal& number, const Layout& layout, const Culture::Numbers& forms) {
    std::string text;
    const int whole = std::max(number.isZero() ? 0 : number.point, layout.minWhole);
    for (int place = -whole; place < 0; ++place) {
        text += number.digit(place);
        const int left = -place - 1;  // digits before the point that are still to come
        // With a last group of 3 and others of 2, 1234567 gets separators where 5 and 3 digits are
        // left: 12,34,567.
        const bool endsGroup =
            left == forms.lastGroup || (left > forms.lastGroup && (left - forms.lastGroup) % forms.otherGroups == 0);
        if (layout.hasGroups && left > 0 && endsGroup) text += forms.groupSeparator;
    }
    const int present = static_cast<int>(number.digits.size()) - number.point;
    const int decimals = std::clamp(number.isZero() ? 0 : present, layout.minDecimals, layout.maxDecimals);
    if (decimals > 0) text += forms.decimalPoint;
    for (int place = 0; place < decimals; ++place) text += number.digit(place);
    return text;
}

// What was rounded to zero loses its minus: -0.4 without decimals is 0.
std::string withSign(const Decimal& number, const std::string& text, const Culture::Numbers& forms) {
    return number.isNegative && !number.isZero() ? forms.minus + text : text;
}

std::string fixed(Decimal number, int decimals, bool hasGroups, const Culture::Numbers& forms) {
    number.roundTo(decimals);
    return withSign(number, laidOut(number, {1, decimals, decimals, hasGroups}, forms), forms);
}

// Whole numbers of more than 15 digits and very small ones get an exponent.
std::string general(Decimal number, int digits, const Culture::Numbers& forms) {
    // The digits wanted less those before the point are the decimals, perhaps below zero: 1234.5
    // with 3 digits is rounded to -1 decimals, and since its point 4 exceeds 3, it becomes
    // 1.23E+03.
    if (digits > 0) number.roundTo(digits - number.point);
    constexpr int many = std::numeric_limits<int>::max();
    const int mostWhole = digits > 0 ? digits : 15;
    if (number.isZero() || (number.point > -5 && number.point <= mostWhole))
        return withSign(number, laidOut(number, {1, 0, many, false}, forms), forms);
    const int exponent = number.point - 1;
    number.point = 1;
    const std::string power = std::to_string(std::abs(exponent));
    return withSign(number, laidOut(number, {1, 0, many, false}, forms), forms) + (exponent < 0 ? "E-" : "E+") +
           (power.size() < 2 ? "0" : "") + power;
}

// A pattern of 0 # , . with other text around it.
std::string custom(Decimal number, std::string_view pattern, const Culture::Numbers& forms) {
    const auto isPlace = [](char c) { return c == '0' || c == '#'; };
    const size_t start = std::min(pattern.find_first_of("0#."), pattern.size());
    size_t end = start;
    Layout layout{.minWhole = 0};
    bool isBehindPoint = false;
    for (; end < pattern.size(); ++end) {
        const char c = pattern[end];
        if (c == '.' && !isBehindPoint) {
            isBehindPoint = true;
        } else if (c == ',' && !isBehindPoint) {
            layout.hasGroups = true;
        } else if (!isPlace(c)) {
            break;
        } else if (isBehindPoint) {
            ++layout.maxDecimals;
            // The last 0 decides: "0.0#" asks for one or two decimals, "0.#0" for two.
            if (c == '0') layout.minDecimals = layout.maxDecimals;
        } else if (c == '0' || layout.minWhole > 0) {
            ++layout.minWhole;
        }
    }
    const std::string_view before = pattern.substr(0, start), after = pattern.substr(end);
    const bool isPercent = pattern.find('%') != std::string_view::npos;
    // A percent sign anywhere in the pattern multiplies by 100, and does so before the rounding:
    // 0.256 with "0%" has its point moved from 0 to 2 and becomes 26%.
    if (isPercent && !number.isZero()) number.point += 2;
    number.roundTo(layout.maxDecimals);
    return withSign(number, std::string(before) + laidOut(number, layout, forms) + std::string(after), forms);
}

template<class Number>
bool parseWhole(std::string_view text, Number& number) {
    if (text.starts_with('+')) text.remove_prefix(1);
    const char* end = text.data() + text.size();
    Number result{};
    const auto [rest, error] = std::from_chars(text.data(), end, result);
    // from_chars stops at the first character it can't use, so "12x" fails by `rest`. On failure
    // `number` keeps its value, and the callers below preset -1 for that.
    if (error != std::errc() || rest != end) return false;
    number = result;
    return true;
}

}  // namespace

std::string toText(float number) { return FormatValue(number).formatted("", Culture::invariant()); }
std::string toText(double number) { return FormatValue(number).formatted("", Culture::invariant()); }

bool parseNumber(std::string_view text, float& number) { return parseWhole(text, number); }
bool parseNumber(std::string_view text, double& number) { return parseWhole(text, number); }
bool parseNumber(std::string_view text, int& number) { return parseWhole(text, number); }
bool parseNumber(std::string_view text, int64_t& number) { return parseWhole(text, number); }

std::string FormatValue::formatted(std::string_view pattern, const Culture& culture) const {
    if (kind == Kind::Text) return std::string(text);
    const bool isReal = kind != Kind::Integer;
    if (isReal && std::isnan(real)) return "NaN";
    if (isReal && std::isinf(real)) return real > 0 ? "Infinity" : "-Infinity";

    // A float goes back to its own type first: 0.1f has the single digit 1, but as a double it
    // would be 0.10000000149011612.
    Decimal number = kind == Kind::Integer ? decimalOf(integer)
                     : kind == Kind::Float ? decimalOf(static_cast<float>(real))
                                           : decimalOf(real);
    const Culture::Numbers& forms = culture.numbers();
    const char letter = pattern.empty() ? 'G' : static_cast<char>(pattern[0] & ~0x20);
    // -1 means that no count is given: N, F and P then take 2 decimals, G the shortest text and D
    // at least one digit.
    int digits = -1;
    // Only a whole number may follow a standard letter. "#,##0.00" goes to custom() here, while
    // "00" parses and gets there by the default case.
    if (pattern.size() > 1 && !parseNumber(pattern.substr(1), digits)) return custom(number, pattern, forms);
    digits = std::min(digits, 99);  // translations come from the server
    switch (letter) {
        case 'N':
            return fixed(number, digits < 0 ? 2 : digits, true, forms);
        case 'F':
            return fixed(number, digits < 0 ? 2 : digits, false, forms);
        case 'G':
            return general(number, digits, forms);
        case 'D':
            number.roundTo(0);
            return withSign(number, laidOut(number, {std::max(digits, 1), 0, 0, false}, forms), forms);
        case 'P':
            if (!number.isZero()) number.point += 2;
            return forms.percentPrefix + fixed(number, digits < 0 ? 2 : digits, true, forms) + forms.percentSuffix;
        default:
            return custom(number, pattern, forms);
    }
}

std::string formatTextWith(const Culture& culture, std::string_view pattern,
                           std::initializer_list<FormatValue> values) {
    std::string text;
    while (!pattern.empty()) {
        const size_t brace = std::min(pattern.find_first_of("{}"), pattern.size());
        text += pattern.substr(0, brace);
        pattern.remove_prefix(brace);
        if (pattern.empty()) break;
        if (pattern.size() > 1 && pattern[1] == pattern[0]) {
            text += pattern[0];
            pattern.remove_prefix(2);
            continue;
        }
        const size_t end = std::min(pattern.find('}'), pattern.size() - 1);
        // A lone } has its end at 0. The inner min then keeps the length at 0 instead of letting
        // it wrap around, and the brace is copied as it is.
        const std::string_view place = pattern.substr(1, end - std::min<size_t>(end, 1));
        const size_t colon = std::min(place.find(':'), place.size());
        int index = -1;
        if (parseNumber(place.substr(0, colon), index) && index >= 0 && index < static_cast<int>(values.size())) {
            text += values.begin()[index].formatted(place.substr(std::min(colon + 1, place.size())), culture);
        } else {
            text += pattern.substr(0, end + 1);
        }
        pattern.remove_prefix(end + 1);
    }
    return text;
}
