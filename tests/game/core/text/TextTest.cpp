// Texts as the player reads them: one table a function.
#include <gtest/gtest.h>

#include "engine/base/Exception.h"
#include "engine/data/Culture.h"
#include "game/core/text/EmailAddressValidator.h"
#include "game/core/text/NameUtil.h"
#include "game/core/text/NumberExtensions.h"
#include "game/core/text/StringExtensions.h"
#include "game/core/text/UrlHelper.h"

namespace {

class TextTest : public testing::Test {
protected:
    // The expected texts have English separators, whatever the culture of the machine. A test may
    // change the culture freely, as the destructor puts the former one back.
    TextTest() { Culture::setCurrent(Culture::find("en-US")); }
    ~TextTest() override { Culture::setCurrent(before); }
    // Members are initialised before the body of the constructor runs, so this is still the
    // culture from before the test.
    const Culture& before = Culture::current();
};

// One row of a table: the argument, and the text that it must give.
template<class Argument>
struct Case {
    Argument given;
    std::string expected;
};

TEST_F(TextTest, BigNumbersAreCutAndNeverRoundedUp) {
    // Below 10,000 the number is written out. From there on three digits are kept and the rest is
    // cut, so 12,399 gives 12.3K and 999,999 stays at 999K instead of becoming 1M. A zero at the
    // end of the fraction goes too: 10,050 is 10.0 and so 10K. From a million millions on, the
    // number is written out again.
    const Case<int64_t> cases[] = {
        {-5000, "-5,000"},
        {0, "0"},
        {999, "999"},
        {1000, "1,000"},
        {9999, "9,999"},
        {10'000, "10K"},
        {10'050, "10K"},
        {12'399, "12.3K"},
        {99'999, "99.9K"},
        {100'000, "100K"},
        {999'999, "999K"},
        {1'000'000, "1M"},
        {1'150'000, "1.15M"},
        {2'030'000, "2.03M"},
        {1'999'999, "1.99M"},
        {12'345'678, "12.3M"},
        {999'999'999, "999M"},
        {4'350'000'000, "4.35B"},
        {98'700'000'000, "98.7B"},
        {999'999'999'999, "999B"},
        {1'000'000'000'000, "1,000,000,000,000"},
    };
    for (const auto& one : cases) EXPECT_EQ(toBigRounded(one.given), one.expected);
    EXPECT_EQ(toBigRounded(5, "N1"), "5.0");
    EXPECT_EQ(toBigRoundedF(9999.99f, "N1"), "9,999.99");
    EXPECT_EQ(toBigRoundedF(10000.9f, "N1"), "10K");
    Culture::setCurrent(Culture::find("de-DE"));
    // The comma follows the culture, the letter does not.
    EXPECT_EQ(toBigRounded(12'399), "12,3K");
}

TEST_F(TextTest, Ordinals) {
    // Zero and negative numbers get no ending. 11, 12 and 13 take th although they end in 1, 2 and
    // 3, and so do 111 and 112, while 122 goes by its last digit again.
    const Case<int> cases[] = {{0, "0"},       {-1, "-1"},     {1, "1st"},     {2, "2nd"},       {3, "3rd"},
                               {4, "4th"},     {11, "11th"},   {12, "12th"},   {13, "13th"},     {21, "21st"},
                               {111, "111th"}, {112, "112th"}, {122, "122nd"}, {1001, "1,001st"}};
    for (const auto& one : cases) EXPECT_EQ(toOrdinal(one.given), one.expected);
    // Having no ending, zero comes back as the number itself.
    EXPECT_EQ(toOrdinalSuffix(0), "0");
    EXPECT_EQ(toOrdinalSuffix(23), "rd");
    // The language alone is enough to find a culture, no country is needed.
    const std::pair<const char*, const char*> thirds[] = {{"de", "3."}, {"fr", "3e"}, {"es", "3º"}};
    for (const auto& [culture, expected] : thirds) {
        Culture::setCurrent(Culture::find(culture));
        EXPECT_EQ(toOrdinal(3), expected);
    }
}

TEST_F(TextTest, NumbersInWords) {
    // The space after "hundred" and "thousand" stays when nothing follows, and callers have to
    // reckon with it. "and" stands only before tens and units: 1001 has it, 1100 does not.
    const Case<int> cases[] = {
        {0, "zero"},
        {-5, "minus five"},
        {15, "fifteen"},
        {21, "twenty-one"},
        {40, "forty"},
        {100, "one hundred "},
        {115, "one hundred and fifteen"},
        {1000, "one thousand "},
        {1001, "one thousand and one"},
        {-1100, "minus one thousand one hundred "},
        {1'234'567, "one million two hundred and thirty-four thousand five hundred and sixty-seven"},
    };
    for (const auto& one : cases) EXPECT_EQ(NumberToWords(one.given), one.expected);
    EXPECT_EQ(ToUpperCaseFirstChar(NumberToWords(8)), "Eight");
    // The first letter takes two bytes in UTF-8, so changing just the first byte would damage it.
    EXPECT_EQ(ToUpperCaseFirstChar("élan"), "Élan");
    EXPECT_EQ(ToUpperCaseFirstChar(""), "");
}

TEST_F(TextTest, NamesOfThingsInsideASentence) {
    // Of these three only French writes the name with a small letter inside a sentence.
    const std::pair<const char*, const char*> names[] = {{"en", "Éclairs"}, {"de", "Éclairs"}, {"fr", "éclairs"}};
    for (const auto& [culture, expected] : names) {
        Culture::setCurrent(Culture::find(culture));
        EXPECT_EQ(insideSentence("Éclairs"), expected);
    }
}

TEST_F(TextTest, FilesAndServersSeeTheSameNumbersEverywhere) {
    // German writes a decimal comma, so a conversion that followed the current culture would show
    // here.
    Culture::setCurrent(Culture::find("de-DE"));
    EXPECT_EQ(toCulturalInvariantString(1234.5f), "1234.5");
    EXPECT_EQ(toCulturalInvariantString(0.1f + 0.2f), "0.3");
    // Widened directly, 0.1f would be 0.10000000149. The expected double is the one nearest to the
    // short decimal.
    EXPECT_EQ(toCulturalInvariantDouble(0.1f), 0.1);
    // In German the point separates thousands, so a reader that followed the culture would not get
    // 2.5.
    EXPECT_EQ(parseWithCulturalInvariance("2.5"), 2.5f);
    EXPECT_THROW(parseWithCulturalInvariance("two"), Exception);
}

TEST_F(TextTest, NamesAreCutToFit) {
    const Case<std::string> cases[] = {
        {"Christopher Ro", "Christopher Ro"},
        {"Christopher Rob", "Christopher Rob"},  // one more than fits: the dots would need more room
        {"Christopher Robin", "Christopher Ro..."},
        {"Christopher R. and more", "Christopher R. and more"},
        {"Ünsal Özgür Çelik", "Ünsal Özgür Çe..."},
    };
    // A name that is cut keeps 14 characters and gets three dots, 17 in all. Characters are
    // counted and not bytes, as the name with umlauts shows.
    for (const auto& one : cases) EXPECT_EQ(NameUtil::trimToLength(one.given), one.expected);

    const std::string name = "Ann Marie Lee";
    // With three words the formats differ in which one they take for the surname: the last, the
    // second, or all that follow the first.
    EXPECT_EQ(NameUtil::toAbbrLastNameFormat(name), "Ann L.");
    EXPECT_EQ(NameUtil::toAbbrSecondNameFormat(name), "Ann M.");
    EXPECT_EQ(NameUtil::toAbbrFirstNameFormat(name), "A. Marie Lee");
    EXPECT_EQ(NameUtil::toLastNameOnlyFormat(name), "Marie Lee");
    EXPECT_EQ(NameUtil::toFirstNameOnlyFormat(name), "Ann");
    // A single word has nothing to shorten. The 14 must be written out because default arguments
    // do not work through a function pointer.
    for (const auto format :
         {&NameUtil::toAbbrLastNameFormat, &NameUtil::toAbbrSecondNameFormat, &NameUtil::toAbbrFirstNameFormat,
          &NameUtil::toLastNameOnlyFormat, &NameUtil::toFirstNameOnlyFormat})
        EXPECT_EQ(format("Ann", 14), "Ann");
    // The space at the end is followed by no second name, so no initial may be made of it.
    EXPECT_EQ(NameUtil::toAbbrLastNameFormat("Ann "), "Ann");
}

TEST_F(TextTest, EmailAddresses) {
    for (const char* const good : {"ann@example.com", "Ann.M+pool@mail.example.co.uk", "a@b.c.", "\"a b\\\" c\"@x.org",
                                   "jörg@müller.de", "a@9-b.x", "\" \r\n x\"@x.org", "\"\"@x.org"})
        EXPECT_TRUE(EmailAddressValidator::isValid(good)) << good;
    for (const char* const bad :
         {"", "ann", "ann@", "@example.com", "ann@example", "ann@Example.com", "a..b@x.org", ".a@x.org", "a@x.org1",
          "a@-x.org", "a@x.", "a@.x.org", "a b@x.org", "\"a@x.org", "a@b@x.org", "\"\r\nx\"@x.org", "a@x-.-org"})
        EXPECT_FALSE(EmailAddressValidator::isValid(bad)) << bad;
    std::string longOne = "a@";  // takes a backtracking matcher for ever
    // Thousands of short labels can be split in very many ways, and only the last character spoils
    // the address.
    for (int i = 0; i < 10'000; ++i) longOne += "aa.";
    EXPECT_FALSE(EmailAddressValidator::isValid(longOne + "!"));
}

TEST_F(TextTest, ParametersOfLinks) {
    // Both & and ; separate parameters. Values of a repeated name are joined by a comma, %20 stays
    // encoded, a name without a value gets an empty one, and an entry without a name is left out.
    // The part after # does not belong to the query, so f is missing.
    const auto parameters = UrlHelper::decodeQueryParameters("game://open?a=1&b=%20;a=3&c&d=x=y&e==1&&=#f=1");
    const OrderedMap<std::string, std::string> expected{
        {"a", "1,3"}, {"b", "%20"}, {"c", ""}, {"d", "x=y"}, {"e", "1"}};
    EXPECT_EQ(parameters, expected);
    EXPECT_TRUE(UrlHelper::decodeQueryParameters("game://open").empty());
}

}  // namespace
