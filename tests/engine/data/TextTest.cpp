/*
 * Pins down how numbers, dates and letters turn into text and back, for the invariant culture and
 * for several countries, and how UTF-8 is measured, cut and repaired. Tables of inputs are
 * compared with exact text, and a failing row is named by its pattern or tag where it has one. The
 * tests share nothing but the invariant culture, which they merely read.
 */
#include <gtest/gtest.h>
#include <limits>

#include "engine/data/LocalDate.h"
#include "engine/data/NumberText.h"
#include "engine/data/Search.h"
#include "engine/data/Utf.h"

namespace {

const Culture& invariant = Culture::invariant();

TEST(NumberText, Patterns) {
    struct Case {
        FormatValue number;
        const char *pattern, *text;
    };
    // Halves round away from zero, and a carry may open a new group: 999.5 gives 1,000. What
    // rounds to zero loses its minus sign. The double 1.005 lies slightly below that value, yet
    // gives 1.01, so rounding goes by the decimal digits. The last row can't be negated within
    // int64_t.
    const Case cases[] = {
        {1234567, "N0", "1,234,567"},
        {-1234.5, "N2", "-1,234.50"},
        {999.5, "N0", "1,000"},
        {-0.4, "N0", "0"},
        {1.005, "F2", "1.01"},
        {66.666664f, "F1", "66.7"},
        {16777216.f, "N0", "16,777,216"},
        {7, "D2", "07"},
        {-7, "D2", "-07"},
        {0.5, "P0", "50 %"},
        {0.1234f, "P1", "12.3 %"},
        {5, "00", "05"},
        {123, "00", "123"},
        {1234.5, "#,###.##", "1,234.5"},
        {0, "#,##0.00", "0.00"},
        {1234567.891, "#,##0.00", "1,234,567.89"},
        {0.5f, "0 cm", "1 cm"},
        {0.25, "0%", "25%"},
        {12.0, "", "12"},
        {0.1f, "", "0.1"},
        {1e20, "", "1E+20"},
        {0.00001, "", "0.00001"},
        {0.000001, "", "1E-06"},
        {0.1 + 0.2, "G15", "0.3"},
        {std::numeric_limits<int64_t>::min(), "N0", "-9,223,372,036,854,775,808"},
    };
    for (const Case& c : cases) EXPECT_EQ(c.number.formatted(c.pattern, invariant), c.text) << c.pattern;
    EXPECT_EQ(toText(1.5f), "1.5");
    EXPECT_EQ(toText(2.0), "2");
    // The shortest digits that still identify the float; written as a double, the same value would
    // need 3.4028234663852886E+38.
    EXPECT_EQ(toText(std::numeric_limits<float>::max()), "3.4028235E+38");
}

TEST(NumberText, FillsPlaces) {
    // Doubled braces stand for one literal brace, so {{{0}}} is a brace, place 0 and a brace. The
    // same argument appears once with N0 and once plain.
    EXPECT_EQ(formatText(invariant, "{0:N0} of {1} {{{0}}}", 1500, "Ann"), "1,500 of Ann {1500}");
    EXPECT_EQ(formatText(invariant, "{0:00}:{1:00}", 7, 5.0), "07:05");
    // With one argument, place 1 has no value, {x} has no number and {0 isn't closed; such places
    // are left as written.
    EXPECT_EQ(formatText(invariant, "{1} {x} {0", 1), "{1} {x} {0") << "a wrong translation stays readable";
}

TEST(NumberText, ReadsOnlyWholeNumbers) {
    float number = 7;
    EXPECT_TRUE(parseNumber("-1.5e3", number));
    EXPECT_EQ(number, -1500);
    // A failed read must leave the variable alone, so number still holds -1500 after these four.
    // Even a trailing space counts as a mistake.
    for (const char* wrong : {"", "1,5", "1.5 ", "x"}) EXPECT_FALSE(parseNumber(wrong, number)) << wrong;
    EXPECT_EQ(number, -1500);
    int count = 0;
    // Beyond the 2,147,483,647 that an int holds, so it is refused and not wrapped.
    EXPECT_FALSE(parseNumber("3000000000", count));
}

TEST(Culture, WritesAsItsCountryDoes) {
    struct Case {
        const char *tag, *number, *percent, *date;
    };
    // India groups the last three digits and then pairs, Turkish puts the percent sign in front,
    // and German has a no-break space before it. The empty tag is expected to give the invariant
    // forms.
    const Case cases[] = {
        {"", "1,234,567.5", "50 %", "3/5/2024"},           {"en-US", "1,234,567.5", "50%", "3/5/2024"},
        {"de-DE", "1.234.567,5", "50\u00A0%", "5.3.2024"}, {"en-IN", "12,34,567.5", "50%", "5/3/2024"},
        {"tr", "1.234.567,5", "%50", "05.03.2024"},        {"ja-JP", "1,234,567.5", "50%", "2024/3/5"},
    };
    for (const Case& c : cases) {
        const Culture& culture = Culture::find(c.tag);
        EXPECT_EQ(formatNumber(1234567.5, "N1", culture), c.number) << c.tag;
        EXPECT_EQ(formatNumber(0.5, "P0", culture), c.percent) << c.tag;
        EXPECT_EQ(culture.shortDate({2024, 3, 5}), c.date) << c.tag;
    }
    EXPECT_EQ(formatNumber(12, "N0", Culture::find("ar-EG")), "12") << "western digits everywhere";
    EXPECT_EQ(formatNumber(1234, "N0", Culture::find("en-US-u-va-posix")), "1,234") << "a language without groups";
    // In UTF-8 the first byte of Ä is greater than Z, so comparing bytes would give the opposite
    // order.
    EXPECT_LT(Culture::find("de").compare("Ärger", "Zebra"), 0);
    // A second search gives the same object, not an equal copy.
    EXPECT_EQ(&Culture::find("de"), &Culture::find("de"));
}

TEST(Culture, LetterCaseBeyondAscii) {
    // One letter may become two, as ß does, so upper case can't be made by swapping letters one
    // for one.
    EXPECT_EQ(toUpper("straße ñandú ijs"), "STRASSE ÑANDÚ IJS");
    EXPECT_EQ(toLower("ÀÉ ПОЛ"), "àé пол");
    EXPECT_EQ(Culture::find("tr").toUpper("ip"), "İP");
    EXPECT_TRUE(equalIgnoringCase("Prefabs/ÉCRAN", "prefabs/écran"));
    EXPECT_FALSE(equalIgnoringCase("a", "ab"));
    EXPECT_TRUE(containsLoosely("Étoile du Nord", "etoile DU"));
    EXPECT_FALSE(containsLoosely("Étoile", "étoiles"));
    EXPECT_TRUE(containsLoosely("Étoile", "")) << "an empty search field hides nothing";
}

TEST(Utf, CountsAndCutsInUtf16Units) {
    const std::string text = "a\u00E9\u4E2D\U0001F3B1z";  // 1, 1, 1, 2 and 1 units
    EXPECT_EQ(utf16Length(text), 6);
    EXPECT_EQ(utf16Prefix(text, 3), "a\u00E9\u4E2D");
    // The fourth unit is the first half of the pair for U+1F3B1, so the cut falls back to three
    // units.
    EXPECT_EQ(utf16Prefix(text, 4), "a\u00E9\u4E2D") << "half a character is none";
    EXPECT_EQ(utf16Prefix(text, 99), text);
    EXPECT_EQ(utf16Part(text, 2, 3), "\u4E2D\U0001F3B1");
    // Unit 4 is the second half of the pair and unit 5 is z; the half is dropped.
    EXPECT_EQ(utf16Part(text, 4, 2), "z");
    EXPECT_EQ(utf16Part(text, 9), "");
    EXPECT_EQ(toUtf8(toUtf16(text)), text);
}

TEST(Utf, WhatIsNoCharacterIsReplaced) {
    struct Case {
        std::string bytes, clean;
    };
    // A sequence that begins well but breaks off gives one replacement, however many bytes it had:
    // E4 B8 gives one. Bytes that can't belong to a valid sequence are replaced singly, which is
    // why the four bytes of a value above U+10FFFF give four.
    const Case cases[] = {
        {"a\xFFz", "a\uFFFDz"},
        {"\xC3", "\uFFFD"},
        {"\xE4\xB8z", "\uFFFDz"},
        {"\xC0\x80", "\uFFFD\uFFFD"},            // a long form of zero
        {"\xED\xA0\x80", "\uFFFD\uFFFD\uFFFD"},  // half of a pair
        {"\xF4\x90\x80\x80", "\uFFFD\uFFFD\uFFFD\uFFFD"},
        {"\xF0\x9F\x8E\xB1", "\U0001F3B1"},
    };
    for (const Case& c : cases) EXPECT_EQ(cleanUtf8(c.bytes), c.clean);
    EXPECT_EQ(toUtf8(u"a\xD800z"), "a\uFFFDz");
}

}  // namespace
