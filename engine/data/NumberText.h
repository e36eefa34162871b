// Numbers as texts, by patterns and in the way of a culture.
#pragma once
#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

#include "engine/data/Culture.h"

// The shortest text that reads back as the same number: "1.5", "2".
std::string toText(float number);
std::string toText(double number);
// The number that the whole text is, with a point and without groups. Returns whether it is one.
bool parseNumber(std::string_view text, float& number);
bool parseNumber(std::string_view text, double& number);
bool parseNumber(std::string_view text, int& number);
bool parseNumber(std::string_view text, int64_t& number);

// A value to be written into a text.
class FormatValue {
public:
    FormatValue(std::string_view text) : text(text) {}
    FormatValue(const std::string& text) : text(text) {}
    FormatValue(const char* text) : text(text) {}
    FormatValue(bool value) : text(value ? "True" : "False") {}
    FormatValue(float number) : kind(Kind::Float), real(number) {}
    FormatValue(double number) : kind(Kind::Double), real(number) {}
    template<std::integral T>
    FormatValue(T number) : kind(Kind::Integer), integer(static_cast<int64_t>(number)) {}

    // "N0" 1,234   "F1" 1234.5   "P0" 50% of 0.5   "D2" 07   "G3" three digits   "" the shortest text, or one of
    // 0 # , . and other characters: "#,##0.00", "00", "0.0 cm". Halves are rounded away from zero. Texts stay.
    std::string formatted(std::string_view pattern, const Culture& culture = Culture::current()) const;

private:
    enum class Kind { Text, Integer, Float, Double };
    Kind kind = Kind::Text;
    std::string_view text;
    int64_t integer = 0;
    double real = 0;
};

inline std::string formatNumber(FormatValue number, std::string_view pattern,
                                const Culture& culture = Culture::current()) {
    return number.formatted(pattern, culture);
}

// formatText("{0:N0} of {1}", 1500, name): places are numbered from 0, {{ is a brace. A place without a value stays as
// it is, so that a wrong translation shows and doesn't stop the screen.
std::string formatTextWith(const Culture& culture, std::string_view pattern, std::initializer_list<FormatValue> values);
template<class... Values>
std::string formatText(std::string_view pattern, const Values&... values) {
    return formatTextWith(Culture::current(), pattern, {FormatValue(values)...});
}
template<class... Values>
std::string formatText(const Culture& culture, std::string_view pattern, const Values&... values) {
    return formatTextWith(culture, pattern, {FormatValue(values)...});
}
