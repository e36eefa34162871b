// Sets a text into a box: lines, sizes, alignment, and the rectangles that draw it. Anything can draw the result;
// nothing of it needs a window.
#pragma once
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/text/ShapedText.h"
#include "engine/math/Color.h"
#include "engine/math/Rect.h"

enum class HorizontalAlignment { Left, Center, Right, Justified };
enum class VerticalAlignment { Top, Middle, Bottom };
enum class TextOverflow { Visible, Ellipsis };  // what doesn't fit sticks out, or ends in "…"

struct TextFormat : ShapingFormat {
    float fontSize = 36;
    bool autoSize = false;  // the largest size between these two that fits the box
    float minSize = 12, maxSize = 72;
    float lineSpacing = 0;  // in hundredths of the font size
    float lineHeight = 0;   // by the font size; 0 is the font's own
    bool shrinks = false;   // to three quarters of its size before a line breaks or sticks out
    bool wrap = true;
    TextOverflow overflow = TextOverflow::Visible;
    HorizontalAlignment horizontal = HorizontalAlignment::Left;
    VerticalAlignment vertical = VerticalAlignment::Top;
};

inline constexpr float smallestTextShare = 0.75f;  // of the size of a text that shrinks
inline constexpr std::uint32_t noCharacter = 0xFFFFFFFF;

// Positions count from the lower left corner of the box, y upwards.
struct TextQuad {
    Rect box, uv;
    int page = 0;                  // of the glyph atlas; a picture has none (-1)
    std::uint32_t character = 0;   // `noCharacter` for the ellipsis
    std::optional<Color32> color;  // where a tag sets one
    float slant = 0;               // how far the upper edge leans to the right of the lower one
    std::uint32_t emoji = 0;       // the glyph, for a picture of the emoji font
};

struct TextCell {  // of one character
    Rect box;      // as wide as its advance, from the descent to the ascent
    float size = 0, baseLine = 0;
    std::uint32_t line = 0;
    bool visible = false, rightToLeft = false;
};

struct TextLine {
    std::uint32_t begin = 0, end = 0;  // characters; blanks and breaks at its end excluded
    float width = 0, baseLine = 0;
};

struct TextLayout {
    std::shared_ptr<const ShapedText> text;
    std::vector<TextQuad> quads;
    std::vector<TextCell> cells;
    std::vector<TextLine> lines;
    float fontSize = 0;
    Rect bounds;         // of the lines, blanks at their ends excluded
    int generation = 0;  // of the glyph atlas: when that has risen, lay the text out again
};

TextLayout layoutText(std::string_view text, const TextFormat& format, Vec2 box);

struct TextMeasure {
    Vec2 size;
    int lineCount = 0;
};
// What the text takes in lines of this width, at `format.fontSize`. Draws no glyphs.
TextMeasure measureText(std::string_view text, const TextFormat& format,
                        float width = std::numeric_limits<float>::infinity());
