/*
 * Writes numbers for players, shortened, as ordinals or in words, and converts to and from a form
 * that is the same in every culture. Ordinal suffixes follow the current culture, while the words
 * are always English. The functions for files and servers pass the invariant culture when they
 * write.
 */
#include "game/core/text/NumberExtensions.h"

#include "engine/base/Exception.h"
#include "engine/data/Culture.h"
#include "engine/data/NumberText.h"

std::string toBigRounded(int64_t num, std::string_view format) {
    struct Range {
        int64_t end, unit;
        int parts;  // of the unit that are shown
        char letter;
    };
    constexpr int64_t thousand = 1'000, million = 1'000'000, billion = 1'000'000'000;
    // The ends rise without gaps, so the first one above the number gives its range. The parts
    // shrink as the number grows, which keeps three digits at most: 1.99M, 12.3M, 123M.
    constexpr Range ranges[] = {
        {100 * thousand, thousand, 10, 'K'}, {million, thousand, 1, 'K'},       {10 * million, million, 100, 'M'},
        {100 * million, million, 10, 'M'},   {billion, million, 1, 'M'},        {10 * billion, billion, 100, 'B'},
        {100 * billion, billion, 10, 'B'},   {1000 * billion, billion, 1, 'B'},
    };
    if (num < thousand || num >= 1000 * billion) return formatNumber(num, format);
    if (num < 10 * thousand) return formatNumber(num, "N0");
    // Ends within the table, because numbers from the last end on have already returned.
    const Range* range = ranges;
    while (num >= range->end) ++range;
    // Whole division does the cutting: 1,999,999 / (1,000,000 / 100) is 199, which is shown as
    // 1.99M. Formatting then has no further digits to round up.
    const int64_t shown = num / (range->unit / range->parts);
    return formatNumber(static_cast<double>(shown) / range->parts, "0.##") + range->letter;
}

std::string toBigRoundedF(float num, std::string_view format) {
    if (num < 1000) return formatNumber(num, format);
    if (num < 10000) return formatNumber(num, "#,###.##");
    return toBigRounded(static_cast<int64_t>(num), format);
}

std::string toOrdinal(int num, std::string_view format) {
    // For 0 and less the suffix would be the number once more, so it is left out.
    return formatNumber(num, format) + (num > 0 ? toOrdinalSuffix(num, format) : "");
}

std::string toOrdinalSuffix(int num, std::string_view format) {
    if (num <= 0) return formatNumber(num, format);
    const std::string language = Culture::current().tag().substr(0, 2);
    if (language == "de") return ".";
    if (language == "fr") return num == 1 ? "er" : "e";
    if (language == "it" || language == "es" || language == "pt") return "º";
    // 11 to 19 take "th" in every hundred: for 112 the tens digit is 1, so the 2 doesn't lead to
    // "nd".
    const bool isTeen = num / 10 % 10 == 1;
    switch (isTeen ? 0 : num % 10) {
        case 1:
            return "st";
        case 2:
            return "nd";
        case 3:
            return "rd";
        default:
            return "th";
    }
}

std::string NumberToWords(int number) {
    constexpr const char* units[] = {"zero",     "one",     "two",     "three",     "four",     "five",    "six",
                                     "seven",    "eight",   "nine",    "ten",       "eleven",   "twelve",  "thirteen",
                                     "fourteen", "fifteen", "sixteen", "seventeen", "eighteen", "nineteen"};
    constexpr const char* tens[] = {"",      "",      "twenty",  "thirty", "forty",
                                    "fifty", "sixty", "seventy", "eighty", "ninety"};
    if (number == 0) return units[0];
    std::string words = number < 0 ? "minus " : "";
    const size_t start = words.size();
    // Negated as unsigned, since the smallest int has no positive counterpart in int.
    unsigned rest = number < 0 ? -static_cast<unsigned>(number) : number;
    for (const auto& [size, name] : {std::pair(1'000'000u, " million "), {1'000u, " thousand "}, {100u, " hundred "}}) {
        // The count of each size is itself put into words by the same function: 15,000 asks for 15
        // first and gives "fifteen thousand ".
        if (rest >= size) words += NumberToWords(static_cast<int>(rest / size)) + name;
        rest %= size;
    }
    if (rest == 0) return words;
    // The start lies behind "minus ", so "and" follows only a larger part: -5 gives "minus five",
    // 105 "one hundred and five".
    if (words.size() > start) words += "and ";
    if (rest < 20) return words + units[rest];
    return words + tens[rest / 10] + (rest % 10 ? std::string("-") + units[rest % 10] : "");
}

std::string toCulturalInvariantString(float num) { return formatNumber(num, "G7", Culture::invariant()); }
std::string toCulturalInvariantString(double num) { return formatNumber(num, "G15", Culture::invariant()); }

double toCulturalInvariantDouble(float value) {
    double result = value;
    // Goes through the short text: the float 0.1 is written with seven digits as "0.1" and read
    // back as the double nearest to that.
    parseNumber(toCulturalInvariantString(value), result);
    return result;
}

float parseWithCulturalInvariance(std::string_view text) {
    float result;
    if (!parseNumber(text, result)) throw Exception("\"" + std::string(text) + "\" is no number");
    return result;
}
