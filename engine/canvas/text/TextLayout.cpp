/*
 * Sets a shaped text into a box: picks the font size, breaks the lines, and then places the kept
 * lines from the top down, with y growing upwards, as quads to draw and one cell per character.
 * Breaking goes by the widths, styles and jumps of characters, so it can be repeated at many
 * widths and sizes without touching a glyph; only Setter reads the glyphs and looks them up in the
 * atlas. Lines must be set in order, because Setter's places in the runs and jumps only move
 * forward. measureText stops after the breaking.
 */
#include "engine/canvas/text/TextLayout.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/text/Fonts.h"
#include "engine/canvas/text/GlyphAtlas.h"

namespace {

constexpr float endless = std::numeric_limits<float>::infinity();
constexpr float raise = 0.36f, lean = 0.2f;  // of raised and slanted characters, as shares of the size
constexpr Rect emojiBox{0, -0.23f, 1.245f, 1.172f};
// One text may add so many; the rest of a text made to fill the atlas shows nothing.
constexpr int mostNewGlyphs = 1500;

bool isBlank(char32_t c) { return c == ' ' || c == '\t' || c == 0x3000; }

// For "ab cd" broken at the blank, the first line has begin 0, end 2 and next 3. A cut line is one
// that ends in an ellipsis.
struct Line {
    std::uint32_t begin = 0, end = 0;  // without the blanks and the break at its end
    std::uint32_t next = 0;            // where these are over
    float width = 0, largestSize = 0;
    bool endsParagraph = false, isCut = false;
};

// Walks over characters from left to right in reading order and knows style, size and jumps at each.
class Ruler {
public:
    Ruler(const ShapedText& text, float fontSize, float lineWidth)
        : text(text), fontSize(fontSize), lineWidth(lineWidth) {}

    float widthOf(std::uint32_t character) const {
        const CharacterInfo& info = text.characters[character];
        return info.width * fontSize + info.fixedWidth;
    }

    // The place found last is kept and moved either way, so that a walk costs little and takeLine
    // may go back to an earlier break. The first span begins at 0, which stops the way back.
    float sizeAt(std::uint32_t character) {
        const auto& spans = text.marked.spans;
        while (spans[span].begin > character) --span;
        while (span + 1 < spans.size() && spans[span + 1].begin <= character) ++span;
        return spans[span].style.size(fontSize);
    }

    // The pen's place before this character, which a tag may set.
    float penBefore(std::uint32_t character, float pen) {
        // Of several jumps at one character the last one wins. Jumps at or behind the character
        // are gone back over first, so asking twice for it gives the same answer.
        const auto& jumps = text.marked.jumps;
        if (jumps.empty()) return pen;
        while (jump > 0 && jumps[jump - 1].character >= character) --jump;
        for (; jump < jumps.size() && jumps[jump].character <= character; ++jump)
            if (jumps[jump].character == character) pen = target(jumps[jump], pen);
        return pen;
    }

private:
    float target(const PenJump& to, float pen) const {
        if (!to.isShare) return to.offset;
        // A share needs a line of known width: 0.9 of 200 is 180, while without a limit the pen
        // stays where it is.
        return lineWidth < endless ? to.offset * lineWidth : pen;
    }

    const ShapedText& text;
    float fontSize, lineWidth;
    std::size_t span = 0, jump = 0;
};

struct Lines {
    std::vector<Line> lines;
    float width = 0, height = 0;
    bool breaksWords = false;
};

float lineHeight(const ShapedText& text, const TextFormat& format, float size) {
    const Font& font = *text.font;
    // Heights are shares of the size: 1.2 with a lineSpacing of 10 makes 1.3, or 26 at size 20.
    const float height = format.lineHeight > 0 ? format.lineHeight : font.ascent + font.descent + font.lineGap;
    return size * (height + format.lineSpacing / 100);
}

// From `at`, which goes on to where the next line begins; after the last one it is past the text's end.
Line takeLine(const ShapedText& text, Ruler& ruler, float limit, std::uint32_t& at, bool& breaksWords) {
    const std::u32string& characters = text.marked.characters;
    const auto count = static_cast<std::uint32_t>(characters.size());
    Line line{.begin = at, .end = at};
    // An empty line takes its height from the line break at its place, or from the text's last
    // character when nothing follows.
    line.largestSize = ruler.sizeAt(std::min(at, count ? count - 1 : 0));
    // The line as it was at the last place for a break; while breakAt equals line.begin there was
    // none.
    Line upToBreak = line;
    std::uint32_t breakAt = at;
    float pen = 0;
    for (; at < count && characters[at] != '\n'; ++at) {
        if (text.characters[at].mayBreak && at > line.begin) {
            breakAt = at;
            upToBreak = line;
        }
        pen = ruler.penBefore(at, pen);
        const float own = ruler.widthOf(at), size = ruler.sizeAt(at);
        const bool blank = isBlank(characters[at]);
        // Blanks may hang over the edge, a ligature isn't torn, and the first character stays
        // however wide it is, so that the walk gets on. The spacing behind the last character
        // doesn't count: with a limit of 100, a pen at 96, a width of 6 and a spacing of 2 just
        // fit.
        if (!blank && text.characters[at].startsGlyph && at > line.begin && pen + own - text.spacing * size > limit) {
            if (breakAt > line.begin) {
                at = breakAt;
                return upToBreak;
            }
            breaksWords = true;
            return line;
        }
        pen += own;
        line.largestSize = std::max(line.largestSize, size);
        // Blanks move the pen but not the end, so those within a line count and those behind its
        // last word don't.
        if (blank) continue;
        line.end = at + 1;
        line.width = pen - text.spacing * size;
    }
    // Past the line break, or past the end of the text, which stops breakLines. A text that ends
    // in a line break leaves `at` at the end itself, so an empty line follows.
    ++at;
    line.endsParagraph = true;
    return line;
}

Lines breakLines(const ShapedText& text, const TextFormat& format, float fontSize, float width) {
    const float limit = format.wrap ? width + 0.001f * std::min(width, 1e6f) : endless;  // rounding breaks no line
    Ruler ruler(text, fontSize, width);
    Lines result;
    // With <= even an empty text has one line, which endsInOneWord relies on when it takes the
    // last.
    for (std::uint32_t at = 0; at <= text.marked.characters.size();) {
        Line line = takeLine(text, ruler, limit, at, result.breaksWords);
        line.next = std::min(at, static_cast<std::uint32_t>(text.characters.size()));
        result.width = std::max(result.width, line.width);
        result.height += lineHeight(text, format, line.largestSize);
        result.lines.push_back(line);
    }
    return result;
}

bool endsInOneWord(const ShapedText& text, const Lines& lines) {
    const auto characters = text.marked.characters.begin();
    const Line& last = lines.lines.back();
    return std::none_of(characters + last.begin, characters + last.end, isBlank);
}

// `narrowed` breaks them anew at another width; it gives none if that is worse.
template<class Narrowed>
Lines narrowest(Lines lines, Narrowed narrowed) {
    constexpr int looks = 6;  // the last one is as fine as half a letter
    // `lines` fits wideEnough at each step, while tooNarrow is 0 or has failed. Six halvings leave
    // a 64th of the width in doubt: 5 units of 320.
    float tooNarrow = 0, wideEnough = lines.width;
    for (int look = 0; look < looks; ++look) {
        const float middle = (tooNarrow + wideEnough) / 2;
        std::optional<Lines> narrower = narrowed(middle);
        (narrower ? wideEnough : tooNarrow) = middle;
        if (narrower) lines = std::move(*narrower);
    }
    return lines;
}

// Each look asks for a little less than the longest line is wide, so that this line has to give
// its last word to the next, until the last line has company for its word. The slack in breakLines
// doesn't undo it: 0.998 times 1.001 is below 1. If the lines become more, or too many looks don't
// help, the widest lines stay.
template<class Narrowed>
Lines widestWithoutLoneWord(const ShapedText& text, const Lines& widest, Narrowed narrowed) {
    constexpr int mostWords = 40;
    constexpr float oneWordLess = 0.998f;  // in the longest line
    std::optional<Lines> lines = widest;
    for (int word = 0; endsInOneWord(text, *lines); ++word) {
        lines = narrowed(lines->width * oneWordLess);
        if (!lines || word == mostWords) return widest;
    }
    return *lines;
}

// Centred lines look best when they are about equally long: takes the narrowest that are as many. Elsewhere no text
// should leave a single word for its last line, and takes the widest lines that don't. What a player types is left
// alone, so that no line jumps under his hands.
Lines evenLines(const ShapedText& text, const TextFormat& format, float fontSize, float width) {
    constexpr std::size_t mostLines = 6;  // longer texts are read as a column
    const Lines widest = breakLines(text, format, fontSize, width);
    const bool isCentred = format.horizontal == HorizontalAlignment::Center;
    if (!isCentred && (format.horizontal != HorizontalAlignment::Left || !format.markup)) return widest;
    if (widest.lines.size() < 2 || widest.lines.size() > mostLines || widest.breaksWords || !text.marked.jumps.empty())
        return widest;
    const auto narrowed = [&](float to) -> std::optional<Lines> {
        Lines lines = breakLines(text, format, fontSize, to);
        // The height is compared too, since a large word that moves to another line can make that
        // one taller.
        if (lines.lines.size() != widest.lines.size() || lines.height > widest.height || lines.breaksWords) return {};
        return lines;
    };
    return isCentred ? narrowest(widest, narrowed) : widestWithoutLoneWord(text, widest, narrowed);
}

// A box without a width is one that has none yet: it breaks no lines.
float lineWidth(Vec2 box) { return box.x > 0 ? box.x : endless; }

float shrunkSize(const ShapedText& text, const TextFormat& format, float width) {
    if (!format.shrinks || width == endless) return format.fontSize;
    // Only line breaks in the text count at this width. When 200 are needed and 150 are there, the
    // size becomes three quarters, but no less than smallestTextShare of it.
    const float needed = breakLines(text, format, format.fontSize, endless).width;
    return format.fontSize * (needed > width ? std::max(width / needed, smallestTextShare) : 1);
}

float chooseSize(const ShapedText& text, const TextFormat& format, Vec2 box) {
    if (!format.autoSize) return shrunkSize(text, format, lineWidth(box));
    const auto fits = [&](float size) {
        const Lines lines = breakLines(text, format, size, lineWidth(box));
        return !lines.breaksWords && lines.width <= box.x * 1.001f && lines.height <= box.y * 1.001f;
    };
    float low = format.minSize, high = std::max(format.minSize, format.maxSize);
    if (fits(high)) return high;
    // Halves the gap until it is at most a quarter: from 10 to 40 that takes up to seven looks.
    // minSize is the answer even when it doesn't fit.
    while (high - low > 0.25f) {
        const float middle = (low + high) / 2;
        (fits(middle) ? low : high) = middle;
    }
    return low;
}

class Setter {
public:
    Setter(const std::shared_ptr<const ShapedText>& text, const TextFormat& format, Vec2 box)
        : text(*text), format(format), box(box), atlas(GlyphAtlas::shared()) {
        result.text = text;
        result.generation = atlas.generation();
        result.fontSize = chooseSize(*text, format, box);
        result.cells.resize(text->characters.size());
    }

    TextLayout set() {
        Lines lines = evenLines(text, format, result.fontSize, lineWidth(box));
        if (format.overflow == TextOverflow::Ellipsis && box.x > 0) cut(lines);
        // The box begins at 0. In the middle of one 100 high, 60 of text begin at 80 and leave 20
        // on both sides.
        float top = box.y;
        if (format.vertical == VerticalAlignment::Middle) top = (box.y + lines.height) / 2;
        if (format.vertical == VerticalAlignment::Bottom) top = lines.height;
        Vec2 low{endless, top - lines.height}, high{-endless, top};
        Ruler ruler(text, result.fontSize, lineWidth(box));
        for (const Line& line : lines.lines) {
            const float height = lineHeight(text, format, line.largestSize);
            // What the line has beyond the font's own height goes half above and half below: 26
            // high with 23 of letters puts 1.5 on either side.
            const float extra = height - line.largestSize * (text.font->ascent + text.font->descent);
            const float baseLine = top - extra / 2 - line.largestSize * text.font->ascent;
            // The line is added to result.lines only after this, as setLine takes the number of
            // lines so far for the line's index.
            const float left = setLine(line, baseLine, ruler);
            low.x = std::min(low.x, left);
            high.x = std::max(high.x, left + line.width);
            result.lines.push_back({line.begin, line.end, line.width, baseLine});
            top -= height;
        }
        result.bounds = Rect::fromMinMax(low, high);
        return std::move(result);
    }

private:
    struct Piece {  // of a run, within one line
        const GlyphRun* run;
        std::uint32_t begin, end;
        std::uint8_t level;
    };

    const ShapedText& ellipsis() {
        if (!dots) {
            ShapingFormat plain = format;
            plain.markup = false;
            dots = shapeText("…", plain);
        }
        return *dots;
    }
    float ellipsisWidth() { return ellipsis().characters[0].width * result.fontSize; }

    // Leaves what fits the box and marks the lines that must end in an ellipsis.
    void cut(Lines& all) {
        float height = 0;
        std::size_t kept = 0;
        while (kept < all.lines.size()) {
            height += lineHeight(text, format, all.lines[kept].largestSize);
            // The first line stays even if the box is too low for it.
            if (kept > 0 && height > box.y * 1.001f) break;
            ++kept;
        }
        if (kept < all.lines.size()) {
            all.lines.resize(kept);
            all.lines.back().isCut = true;
        }
        Ruler ruler(text, result.fontSize, lineWidth(box));
        all.height = all.width = 0;
        for (Line& line : all.lines) {
            // Without wrapping a line can be too wide by itself, and then ends in an ellipsis as
            // well.
            line.isCut |= line.width > box.x * 1.001f;
            if (line.isCut) {
                const float room = box.x - ellipsisWidth();
                // Characters go until the ellipsis has room, and blanks with them, so that it
                // touches the last word: in a box of 100 with 8 for the dots, 92 are left. The
                // line may end up with nothing but the dots.
                while (line.end > line.begin && (line.width > room || isBlank(text.marked.characters[line.end - 1])))
                    line.width -= ruler.widthOf(--line.end);
                while (line.end > line.begin && !text.characters[line.end].startsGlyph) --line.end;
                line.width += ellipsisWidth();
            }
            all.height += lineHeight(text, format, line.largestSize);
            all.width = std::max(all.width, line.width);
        }
    }

    // Returns where it begins.
    float setLine(const Line& line, float baseLine, Ruler& ruler) {
        float pen = 0;
        if (format.horizontal == HorizontalAlignment::Center) pen = (box.x - line.width) / 2;
        if (format.horizontal == HorizontalAlignment::Right) pen = box.x - line.width;
        blankExtra = 0;
        if (format.horizontal == HorizontalAlignment::Justified) {
            const auto& characters = text.marked.characters;
            // Only the blanks within the line are counted, as line.end leaves out those behind it.
            // A width of 180 in a box of 200 with 4 blanks gives each 5 more. A paragraph's last
            // line and a cut one aren't stretched.
            const auto blanks = std::count_if(characters.begin() + line.begin, characters.begin() + line.end, isBlank);
            const bool isFull = !line.endsParagraph && !line.isCut && blanks > 0;
            if (isFull && box.x > 0)
                blankExtra = (box.x - line.width) / static_cast<float>(blanks);
            else if (line.begin < line.end && text.characters[line.begin].inRightToLeftParagraph)
                pen = box.x - line.width;
        }
        const float left = pen;

        // A jump begins a stretch of its own: what stands before it isn't moved by it, whatever the direction.
        const auto& jumps = text.marked.jumps;
        std::uint32_t begin = line.begin;
        while (begin < line.end) {
            while (nextJump < jumps.size() && jumps[nextJump].character <= begin) ++nextJump;
            const std::uint32_t end =
                nextJump < jumps.size() ? std::min(jumps[nextJump].character, line.end) : line.end;
            // A jump counts from the box's left edge, not from where the alignment put the line.
            pen = ruler.penBefore(begin, pen);
            pen = setStretch(begin, end, line.isCut && end == line.end, pen, baseLine);
            begin = end;
        }
        // The loop above sets the dots with the last stretch, and a line cut down to nothing has
        // none.
        if (line.begin == line.end && line.isCut) setDots(pen, baseLine);
        for (std::uint32_t i = line.begin; i < line.end; ++i) {
            result.cells[i].line = static_cast<std::uint32_t>(result.lines.size());
            if (i > line.begin && !text.characters[i].startsGlyph) {
                // Characters without a glyph of their own share the cell before them, so this
                // waits until the glyphs have filled the cells. Going upwards carries it over
                // several in a row.
                result.cells[i] = result.cells[i - 1];
                result.cells[i].visible = false;
            }
        }
        if (!line.isCut) setBlanks(line, left, pen, baseLine, ruler);
        return left;
    }

    // What ends a line stands beyond it, so that it moves nothing and the caret behind it has a place.
    void setBlanks(const Line& line, float left, float right, float baseLine, Ruler& ruler) {
        // In a paragraph read from right to left the end of a line is its left side, so the blanks
        // go out that way. The line break gets a cell as well, with no width but the full height.
        const bool backwards = line.begin < line.next && text.characters[line.begin].inRightToLeftParagraph;
        for (std::uint32_t i = line.end; i < line.next; ++i) {
            const float size = ruler.sizeAt(i), width = ruler.widthOf(i), descent = text.font->descent * size;
            if (backwards) left -= width;
            result.cells[i] = {
                .box = {backwards ? left : right, baseLine - descent, width, descent + text.font->ascent * size},
                .size = size,
                .baseLine = baseLine,
                .line = static_cast<std::uint32_t>(result.lines.size()),
                .rightToLeft = backwards};
            right += width;
        }
    }

    float setStretch(std::uint32_t begin, std::uint32_t end, bool withDots, float pen, float baseLine) {
        while (nextRun < text.runs.size() && text.runs[nextRun].end <= begin) ++nextRun;
        pieces.clear();
        for (std::size_t i = nextRun; i < text.runs.size() && text.runs[i].begin < end; ++i) {
            const GlyphRun& run = text.runs[i];
            // A run may reach over several lines, so only its part within the stretch is taken: of
            // a run from 0 to 10, a line that begins at 6 takes 6 to 10.
            pieces.push_back({&run, std::max(run.begin, begin), std::min(run.end, end), run.level});
        }
        if (withDots) {
            // The dots follow the paragraph, not the last word: level 1 brings them to the left
            // end, level 0 leaves them at the right.
            const std::uint8_t level = text.characters[begin].inRightToLeftParagraph ? 1 : 0;
            pieces.push_back({nullptr, end, end, level});
        }
        orderPieces();
        for (const Piece& piece : pieces) pen = piece.run ? setPiece(piece, pen, baseLine) : setDots(pen, baseLine);
        return pen;
    }

    // From reading order to left-to-right order: stretches of a level are turned around, the highest level first.
    void orderPieces() {
        int highest = 0;
        for (const Piece& piece : pieces) highest = std::max<int>(highest, piece.level);
        // Arabic letters around a number have levels 1, 2, 1: the number is turned by itself,
        // which changes nothing, then all three, so that it stays in the middle and the letters
        // change sides.
        for (int level = highest; level > 0; --level) {
            const auto isInside = [level](const Piece& piece) { return piece.level >= level; };
            for (auto from = pieces.begin(); from != pieces.end();) {
                from = std::find_if(from, pieces.end(), isInside);
                const auto to = std::find_if_not(from, pieces.end(), isInside);
                std::reverse(from, to);
                from = to;
            }
        }
    }

    float setPiece(const Piece& piece, float pen, float baseLine) {
        const GlyphRun& run = *piece.run;
        const SpanStyle& style = text.marked.spans[run.span].style;
        const float size = style.size(result.fontSize), start = pen;
        // The size is already the smaller one, so it is divided back: 12 at a raisedSize of 0.6 is
        // 20, and the base line rises by 7.2.
        if (style.raised) baseLine += size / SpanStyle::raisedSize * raise;
        const bool backwards = run.level & 1;
        const auto first = text.glyphs.begin() + run.firstGlyph, last = text.glyphs.begin() + run.lastGlyph;
        // Within a run the glyphs' characters rise, or fall from right to left, so that a binary
        // search finds those of the piece.
        const auto from = std::partition_point(first, last, [&](const ShapedGlyph& glyph) {
            return backwards ? glyph.character >= piece.end : glyph.character < piece.begin;
        });
        const auto to = std::partition_point(from, last, [&](const ShapedGlyph& glyph) {
            return backwards ? glyph.character >= piece.begin : glyph.character < piece.end;
        });
        for (auto glyph = from; glyph != to; ++glyph) {
            const float advance =
                glyph->advance * size + (isBlank(text.marked.characters[glyph->character]) ? blankExtra : 0);
            TextCell& cell = result.cells[glyph->character];
            // A size above 0 shows that an earlier glyph of this character opened the cell, which
            // is then widened and not begun anew.
            const float left = cell.size > 0 ? cell.box.x : pen;
            const float descent = text.font->descent * size;
            cell.box = {left, baseLine - descent, pen + advance - left, descent + text.font->ascent * size};
            cell.size = size;
            cell.baseLine = baseLine;
            cell.rightToLeft = backwards;
            cell.visible |= run.font ? addGlyph(run, *glyph, {pen, baseLine}, size, style)
                                     : addPicture(*glyph, {pen, baseLine}, size, style);
            pen += advance;
        }
        if (style.struck && pen > start && run.font) addStrike(run, piece.begin, start, pen, baseLine, size);
        return pen;
    }

    float setDots(float pen, float baseLine) {
        const ShapedText& shaped = ellipsis();
        for (const GlyphRun& run : shaped.runs)
            for (std::uint32_t i = run.firstGlyph; i < run.lastGlyph; ++i) {
                ShapedGlyph glyph = shaped.glyphs[i];
                glyph.character = noCharacter;
                addGlyph(run, glyph, {pen, baseLine}, result.fontSize, {});
                pen += glyph.advance * result.fontSize;
            }
        return pen;
    }

    bool addGlyph(const GlyphRun& run, const ShapedGlyph& glyph, Vec2 pen, float size, const SpanStyle& style) {
        if (run.font->hasPictures()) return addEmoji(glyph, pen, size);
        // The drop goes by the size before scaling, so it comes first.
        pen.y -= run.font->drop * size;
        size *= run.font->scale;
        // Glyphs the atlas already has don't count, so they are still shown when the limit is
        // reached.
        if (!atlas.has(*run.font, glyph.glyph) && ++newGlyphs > mostNewGlyphs) return false;
        const AtlasGlyph& drawn = atlas.find(*run.font, glyph.glyph);
        if (drawn.page < 0) return false;
        const Vec2 at = pen + (glyph.offset + drawn.box.min()) * size;
        TextQuad quad{{at.x, at.y, drawn.box.width * size, drawn.box.height * size},
                      drawn.uv,
                      drawn.page,
                      glyph.character,
                      style.color,
                      0};
        if (run.slanted) {
            quad.slant = quad.box.height * lean;
            // The leaning starts from the base line: a box that begins 2 below it moves left by
            // 0.4, so that letters of different depth share one slope.
            quad.box.x += (at.y - pen.y) * lean;
        }
        result.quads.push_back(quad);
        return true;
    }

    bool addEmoji(const ShapedGlyph& glyph, Vec2 pen, float size) {
        // With an advance of no more than the spacing, the glyph itself has no width; glyph 0
        // means that the font has none for the character.
        if (glyph.advance <= text.spacing || glyph.glyph == 0) return false;
        const Rect place = Rect::fromMinMax(pen + emojiBox.min() * size, pen + emojiBox.max() * size);
        result.quads.push_back({place, {0, 0, 1, 1}, -1, glyph.character, {}, 0, glyph.glyph});
        return true;
    }

    bool addPicture(const ShapedGlyph& glyph, Vec2 pen, float size, const SpanStyle& style) {
        const auto& pictures = text.marked.pictures;
        // Only characters in this sorted list got a picture's glyph, so the search finds an entry.
        // The finder is asked anew and may no longer know the picture.
        const auto named = std::lower_bound(pictures.begin(), pictures.end(), glyph.character,
                                            [](const InlinePicture& p, std::uint32_t at) { return p.character < at; });
        const std::optional<TextPicture> picture = findTextPicture(named->name);
        if (!picture) return false;
        const Rect place{pen.x, pen.y + picture->base * size, picture->width * size, picture->height * size};
        result.quads.push_back({place, {0, 0, 1, 1}, -1, glyph.character, style.color, 0});
        return true;
    }

    void addStrike(const GlyphRun& run, std::uint32_t character, float from, float to, float baseLine, float size) {
        // The text's own font gives height and thickness, so that the line stays level where
        // another font fills in.
        const Font& font = *text.font;
        const float thickness = std::max(font.strikeThickness, 0.05f) * size;
        const AtlasGlyph& solid = atlas.solid();
        const Rect line{from, baseLine + font.strikeHeight * size - thickness / 2, to - from, thickness};
        result.quads.push_back({line, solid.uv, solid.page, character, text.marked.spans[run.span].style.color, 0});
    }

    const ShapedText& text;
    const TextFormat& format;
    const Vec2 box;
    GlyphAtlas& atlas;
    TextLayout result;
    std::shared_ptr<const ShapedText> dots;
    std::vector<Piece> pieces;
    std::size_t nextRun = 0, nextJump = 0;
    float blankExtra = 0;
    int newGlyphs = 0;
};

}  // namespace

TextLayout layoutText(std::string_view text, const TextFormat& format, Vec2 box) {
    // A box without a finite size is taken for an empty one, which breaks no lines.
    if (!std::isfinite(box.x) || !std::isfinite(box.y)) box = {};
    return Setter(shapeText(text, format), format, box).set();
}

TextMeasure measureText(std::string_view text, const TextFormat& format, float width) {
    const auto shaped = shapeText(text, format);
    // No autoSize, evening or ellipsis here. Evening keeps the number of lines and doesn't make
    // them higher, so the count and the height hold for it too.
    const Lines lines = breakLines(*shaped, format, shrunkSize(*shaped, format, width), width);
    return {{lines.width, lines.height}, static_cast<int>(lines.lines.size())};
}
