// A text cut into runs of one font, direction and style, with its glyphs chosen and placed. Nothing in it depends on
// the font size or on the width of a line, so one shaping serves every layout of the text.
#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/text/Markup.h"
#include "engine/math/Vec.h"

class Font;

// What of a text's format decides about its glyphs.
struct ShapingFormat {
    std::string font;  // family name; empty for the usual one
    bool bold = false, italic = false;
    float characterSpacing = 0;  // in hundredths of the font size
    bool markup = true;
    bool capitals = false;
    bool tabular = false;  // all figures are equally wide, so that a running number stands still
};

struct ShapedGlyph {
    std::uint32_t glyph = 0, character = 0;
    float advance = 0;  // like all lengths here a share of the glyph's size
    Vec2 offset;
};

struct GlyphRun {
    std::uint32_t begin = 0, end = 0;             // characters, in reading order
    std::uint32_t firstGlyph = 0, lastGlyph = 0;  // from left to right; the last one is excluded
    std::uint32_t span = 0;                       // gives its style
    Font* font = nullptr;                         // none for a picture
    std::uint8_t level = 0;                       // odd: from right to left
    bool slanted = false;                         // the font has no italic form
};

struct CharacterInfo {
    float width = 0;           // as a share of the text's font size; a ligature's is its first character's
    float fixedWidth = 0;      // in units, where a tag sets the size
    bool mayBreak = false;     // a line may end before this character
    bool startsGlyph = false;  // false inside a ligature and after a base character
    bool inRightToLeftParagraph = false;
};

class ShapedText {
public:
    ShapedText(std::string_view text, const ShapingFormat& format);

    MarkedText marked;
    std::vector<GlyphRun> runs;
    std::vector<ShapedGlyph> glyphs;
    std::vector<CharacterInfo> characters;
    Font* font = nullptr;  // the text's own
    float spacing = 0;     // part of every character's advance, as a share of its size

private:
    void findLevels();
    void findBreaks();
    void findRuns(const ShapingFormat& format);
    void shape(GlyphRun& run, std::uint32_t script);
    void placePicture(GlyphRun& run, const InlinePicture& picture);
    void addWidth(std::uint32_t character, const SpanStyle& style, float share);

    std::vector<std::int8_t> levels;  // by character
    bool isTabular = false;
};

// The size of a picture inside a text, as shares of the font size. `base` is its lower edge, seen from the base line.
struct TextPicture {
    float width = 1, height = 1, base = -0.15f;
};
// Says which pictures texts may show; without one they show none.
using TextPictureFinder = std::function<std::optional<TextPicture>(const std::string& name)>;
void setTextPictureFinder(TextPictureFinder finder);
std::optional<TextPicture> findTextPicture(const std::string& name);

// Shapes a text, or finds it among those shaped lately.
std::shared_ptr<const ShapedText> shapeText(std::string_view text, const ShapingFormat& format);
