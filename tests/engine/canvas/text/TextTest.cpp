/*
 * Takes text through its stages and checks each one: markup becomes characters with style spans,
 * layoutText() shapes these into glyphs and breaks them into lines, and glyphs become distance
 * fields kept in an atlas. Expected widths are mostly measured with measureText() instead of being
 * written down, so that the line tests do not depend on the exact metrics of a font. Indexes into
 * lines and cells count characters after the markup is removed, not bytes of the source text.
 */
#include <algorithm>
#include <ft2build.h>
#include <gmock/gmock.h>

#include "engine/base/Log.h"
#include "engine/canvas/text/DistanceField.h"
#include "engine/canvas/text/Emojis.h"
#include "engine/canvas/text/Fonts.h"
#include "engine/canvas/text/GlyphAtlas.h"
#include "engine/canvas/text/TextLayout.h"
#include "engine/data/Utf.h"
#include FT_FREETYPE_H

namespace {

std::string repeated(std::string_view text, int times) {
    std::string result;
    for (int i = 0; i < times; ++i) result += text;
    return result;
}

// Cuts the lines out of the characters before turning them into UTF-8, as begin and end would be
// wrong for bytes. The spaces at which a line was broken are not part of it.
std::vector<std::string> linesOf(const TextLayout& layout) {
    std::vector<std::string> result;
    const std::u32string_view characters = layout.text->marked.characters;
    for (const TextLine& line : layout.lines)
        result.push_back(toUtf8(characters.substr(line.begin, line.end - line.begin)));
    return result;
}

TEST(Text, ShowsEveryScript) {
    const char* const texts[] = {
        "Chalk Dust",    "Кий",        "Στέκα",    "عصا البلياردو", "מקל ביליארד", "क्या आप तैयार हैं", "আপনার পালা",
        "输家开球",      "ビリヤード", "당구",     "ไม้คิว",          "ბილიარდი",    "Բիլիարդ",       "உங்கள் முறை",
        "★ ♥ → € ₹ ½ ♛", "ປີ້",          "ភាសាខ្មែរ", "မြန်မာ"};
    for (const char* text : texts) {
        const TextLayout layout = layoutText(text, {}, {});
        // Glyph 0 is what a font gives for a character it lacks, so a single one means that no
        // font was found for part of the text.
        EXPECT_THAT(layout.text->glyphs, testing::Each(testing::Field(&ShapedGlyph::glyph, testing::Ne(0u)))) << text;
        EXPECT_FALSE(layout.quads.empty()) << text;
    }
}

struct MarkupCase {
    std::string text, shown;
    SpanStyle last;  // of the last character
};

TEST(Text, MarkupStylesItsTextAndUnknownTagsAreShown) {
    const Color32 red{255, 0, 0, 255};
    // Tags nest, so closing the inner color brings back the red one, and one </b> of two leaves
    // the text bold. Sprites take the place of one character each, U+FFFC. Tags that are not known
    // or have a senseless value stay as text. Each broken byte becomes U+FFFD, a carriage return
    // before a line feed is dropped, and so is the control character.
    const MarkupCase cases[] = {
        {"<B>a</b>b", "ab", {}},
        {"<b><b>a</b>b", "ab", {.bold = true}},
        {"<color=#FF0000>a", "a", {.color = red}},
        {"<color=\"red\">a<#00ff00>b</color>c", "abc", {.color = red}},
        {"<size=80%><i>a", "a", {.italic = true, .sizeFactor = 0.8f}},
        {"<size=20>a</size><sup>b", "ab", {.raised = true}},
        {"<font=\"Noto Serif\">a", "a", {.font = 1}},
        {"one<br>two<pos=90%>", "one\ntwo", {}},
        {"<s>coins <sprite name=\"coins\"><sprite=5>", "coins \uFFFC\uFFFC", {.struck = true}},
        {"</b></color>a", "a", {}},
        {"1 < 2 > 0 <u>x</u> <color=nonsense> <size=nan> <", "1 < 2 > 0 <u>x</u> <color=nonsense> <size=nan> <", {}},
        {"a\xFF\xC3(\r\nb\x01", "a\uFFFD\uFFFD(\nb", {}},
    };
    for (const MarkupCase& c : cases) {
        const MarkedText marked = parseMarkup(c.text);
        EXPECT_EQ(toUtf8(marked.characters), c.shown);
        // Searches from the back and skips spans that start at the end of the text. A tag after
        // the last character can open such a span, and it styles nothing.
        const auto span = std::find_if(marked.spans.rbegin(), marked.spans.rend(),
                                       [&](const StyleSpan& s) { return s.begin < marked.characters.size(); });
        EXPECT_EQ(span->style, c.last) << c.text;
    }
}

TEST(Text, EscapedWordsOfOtherPlayersAreNeverMarkup) {
    // The name stands between real tags, so it must neither close them nor join with what follows,
    // as the lone "<" at the end of "a<" could do with "</i>".
    for (const char* name : {"<b>x", "<lt>", "<<size=900>>", "a<", "</noparse><sprite=1>"})
        EXPECT_EQ(toUtf8(parseMarkup("<i>" + escapeMarkup(name) + "</i>").characters), name);
}

TEST(Text, RightToLeftWordsRunFromTheRightAndTheirNumbersFromTheLeft) {
    const TextLayout layout = layoutText("كرة 25 نقطة", {}, {600, 50});
    // Cells keep the order in which the text is read, while x tells where each one is placed.
    // Characters 0 to 2 are the first word, 4 and 5 the digits, and 7 begins the second word.
    const auto x = [&](std::size_t character) { return layout.cells[character].box.x; };
    EXPECT_GT(x(0), x(1));
    EXPECT_GT(x(3), x(5));  // the word stands to the right of the number
    EXPECT_LT(x(4), x(5));  // 2 before 5
    EXPECT_GT(x(4), x(7));
}

TEST(Text, EmojisCanBeLeftOut) {
    // Skin tones, joined families, flags and the heart's variation selector have to go along with
    // their emoji, or invisible remains would be left. Digits, the arrow and © stay as ordinary
    // text, and so does the zero-width mark inside the Persian word.
    const std::pair<const char*, const char*> cases[] = {{"Good game 👍🏽!", "Good game !"},
                                                         {"👨‍👩‍👧🇫🇷❤️", ""},
                                                         {"Ça va ? 9-ball → 3:1 ©", "Ça va ? 9-ball → 3:1 ©"},
                                                         {"می‌خواهم", "می‌خواهم"}};
    for (const auto& [text, rest] : cases) EXPECT_EQ(withoutEmojis(text), rest);
}

TEST(Text, BreaksLinesBetweenWordsAndLongWordsWhereTheyMust) {
    TextFormat format{.fontSize = 20};
    const float width = measureText("the black ball", format).size.x;
    // Both spaces vanish at the break, and the empty line between the line feeds is kept. The word
    // "wins" may stand alone, because it does not end the whole text.
    EXPECT_THAT(linesOf(layoutText("the black ball  wins\n\nthe frame", format, {width, 0})),
                testing::ElementsAre("the black ball", "wins", "", "the frame"));
    // Two characters of 20 fit into 45 and a third would need 60. No space is needed to break
    // here.
    EXPECT_THAT(linesOf(layoutText("输家开球", format, {45, 0})), testing::ElementsAre("输家", "开球"));
    EXPECT_GT(measureText("Donaudampfschifffahrt", format, 60).lineCount, 3);
    format.wrap = false;
    EXPECT_EQ(measureText("the black ball wins", format, 10).lineCount, 1);
    format.wrap = true;
    // Text without markup is broken plainly. Otherwise "of" would be moved down to keep "8-ball"
    // company.
    format.markup = false;
    // The width has room for "a game of 8-", so a break after the hyphen would be possible, yet
    // "8-ball" stays whole.
    EXPECT_THAT(linesOf(layoutText("a game of 8-ball", format, {measureText("a game of 8-", format).size.x, 0})),
                testing::ElementsAre("a game of", "8-ball"));
}

TEST(Text, LeavesNoSingleWordForTheLastLine) {
    TextFormat format{.fontSize = 20};
    const float width = measureText("the black ball", format).size.x;
    const auto lines = [&](const char* text) { return linesOf(layoutText(text, format, {width, 0})); };
    EXPECT_THAT(lines("the black ball wins"), testing::ElementsAre("the black", "ball wins"));
    EXPECT_THAT(lines("the black ball wins it"), testing::ElementsAre("the black ball", "wins it"));
    // Seven letters fit into the first line, but just one is moved down, which is enough to give
    // "h" a neighbour.
    EXPECT_THAT(lines("a b c d e f g h"), testing::ElementsAre("a b c d e f", "g h")) << "no narrower than it must";
    format.horizontal = HorizontalAlignment::Center;
    // Centered lines are evened out, so a word moves down even though the last line already has
    // two.
    EXPECT_THAT(lines("the black ball wins it"), testing::ElementsAre("the black", "ball wins it"));
    format.horizontal = HorizontalAlignment::Left;
    format.markup = false;
    EXPECT_THAT(lines("the black ball wins"), testing::ElementsAre("the black ball", "wins")) << "typed by a player";
}

TEST(Text, FitsItsBoxByItsSizeOrByAnEllipsis) {
    const std::string text = "The loser of the last frame breaks";
    TextFormat format{.autoSize = true, .minSize = 8, .maxSize = 90};
    const Vec2 box{300, 80};
    const TextLayout sized = layoutText(text, format, box);
    format.autoSize = false;
    // One unit more must overflow the box, which shows that the size found is the largest to
    // within one unit and not merely one that fits.
    format.fontSize = sized.fontSize + 1;
    EXPECT_LE(sized.bounds.height, box.y * 1.01f);
    EXPECT_GT(measureText(text, format, box.x).size.y, box.y) << "a larger size would have fitted";

    TextFormat cut{.fontSize = 30, .overflow = TextOverflow::Ellipsis};
    const TextLayout two = layoutText(text, cut, {200, 90});
    EXPECT_EQ(two.lines.size(), 2u);
    EXPECT_LE(two.bounds.width, 201);
    // The ellipsis stands for no character of the text, so its quad carries noCharacter. Text that
    // fits must not end with such a quad.
    EXPECT_EQ(two.quads.back().character, noCharacter);
    EXPECT_NE(layoutText("Short", cut, {200, 90}).quads.back().character, noCharacter);
}

TEST(Text, AlignsInItsBox) {
    TextFormat format{.fontSize = 20, .horizontal = HorizontalAlignment::Right, .vertical = VerticalAlignment::Bottom};
    const Rect lowerRight = layoutText("8 ball", format, {300, 100}).bounds;
    EXPECT_NEAR(lowerRight.max().x, 300, 0.01f);
    // Height counts upwards from the lower edge of the box, so text at the bottom starts at 0.
    EXPECT_NEAR(lowerRight.y, 0, 0.01f);
    format.horizontal = HorizontalAlignment::Center;
    format.vertical = VerticalAlignment::Middle;
    EXPECT_NEAR(layoutText("8 ball", format, {300, 100}).bounds.center().x, 150, 0.01f);
    EXPECT_NEAR(layoutText("8 ball", format, {300, 100}).bounds.center().y, 50, 0.01f);
    const TextLayout jumped = layoutText("a<pos=50%>b", {}, {300, 100});
    // The tag places what follows at half of the box's width, 300 / 2 = 150.
    EXPECT_NEAR(jumped.cells[1].box.x, 150, 0.01f);
}

// Each of these takes minutes when a step needs the square of the length.
TEST(Text, HostileTextsTakeLinearTime) {
    // Each text strains a different step: tags that never close, marks piled on one letter, nested
    // directions, broken bytes, huge sizes, and letters that change direction at every step.
    const std::string texts[] = {repeated("<", 200'000),         repeated("<b><color=red>x", 20'000),
                                 repeated("\u0301", 200'000),    repeated("\u202E(", 100'000),
                                 repeated("\xF0\xFF", 100'000),  repeated("<pos=10%>", 50'000) + "x",
                                 repeated("<sprite=1>", 50'000), repeated("<size=1e30%>W\n", 20'000),
                                 repeated("a\u05D0", 100'000),   repeated("\n", 200'000)};
    for (const std::string& text : texts) {
        // With both on, the search for a size and the cutting to fit also run over the long text.
        TextFormat format{.autoSize = true, .overflow = TextOverflow::Ellipsis};
        for (const float width : {0.f, 1.f, 500.f}) {
            const TextLayout layout = layoutText(text, format, {width, 300});
            // A character keeps its cell even when the ellipsis cuts it off, so cells can be
            // indexed by character in any layout.
            EXPECT_EQ(layout.cells.size(), layout.text->marked.characters.size());
        }
    }
}

TEST(Fonts, WithoutAnyFontBoxesStandForTheCharacters) {
    std::vector<std::string> lines;
    // Stands before the fonts so that their messages are caught, and after the vector so that the
    // vector outlives it.
    const LogSink sink([&](LogLevel, const std::string& line) { lines.push_back(line); });
    Fonts fonts({"/no/such/folder"});
    Font& font = fonts.fontFor('a', fonts.find("Antonio"), false);
    EXPECT_THAT(lines, testing::ElementsAre("There is no font \"Antonio\"", testing::HasSubstr("boxes stand")));
    GlyphAtlas atlas;
    // A box must get its place in the atlas like a real glyph, hence a valid page.
    EXPECT_GE(atlas.find(font, 1).page, 0);
}

TEST(DistanceField, HoldsTheDistanceToTheOutlineAndNoSeamWherePartsOverlap) {
    // Two squares of 20 texels that overlap by half.
    FT_Vector points[] = {{0, 0}, {0, 1280}, {1280, 1280}, {1280, 0}, {640, 0}, {640, 1280}, {1920, 1280}, {1920, 0}};
    // The element types come from FT_Outline itself, as FreeType releases differ in them. A tag of
    // 1 marks a point on the outline, not a control point of a curve.
    std::remove_pointer_t<decltype(FT_Outline::tags)> tags[8] = {1, 1, 1, 1, 1, 1, 1, 1};
    // Each entry is the index of a contour's last point.
    std::remove_pointer_t<decltype(FT_Outline::contours)> ends[] = {3, 7};
    FT_Outline outline{2, 8, points, tags, ends, 0};
    const DistanceField field = makeDistanceField(outline, 8);
    // The field starts at left and bottom, which may be negative, so outline coordinates are
    // shifted before indexing.
    const auto at = [&](int x, int y) { return field.texels[(y - field.bottom) * field.width + x - field.left]; };
    EXPECT_EQ(at(10, 10), 255);
    // The texel's middle is at 19.5, half a unit from the first square's edge at 20. That edge
    // lies inside the second square and must not count; the nearest true edge is more than 8 away,
    // hence the full value.
    EXPECT_EQ(at(19, 10), 255);
    // The middle of this texel is 2.5 inside the left edge. The edge itself is 127.5 and a
    // distance of 8 reaches the end of the range, so this gives about 167, and the same distance
    // outside gives about 88.
    EXPECT_NEAR(at(2, 10), 127.5 + 127.5 * 2.5 / 8, 1);
    EXPECT_NEAR(at(-3, 10), 127.5 - 127.5 * 2.5 / 8, 1);
}

}  // namespace
