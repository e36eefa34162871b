// Pictures of glyphs in which each texel holds its distance to the outline: they stay crisp at every size, and an
// outline or a shadow is the same picture with another threshold.
#pragma once
#include <cstdint>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/math/Rect.h"

class Font;

struct AtlasGlyph {
    int page = -1;  // below 0: nothing to draw, as for a blank
    Rect box;       // around the pen on the base line, as shares of the font size; with the margin for outlines
    Rect uv;        // from 0 to 1, y upwards like `box`
};

class GlyphAtlas {
public:
    static constexpr int pageSize = 1024;  // texels a side
    static constexpr int emSize = 64;      // texels of the font size
    static constexpr int reach = 8;        // texels from the outline to the values 0 (outside) and 255 (inside)

    struct Area {
        int left = pageSize, bottom = pageSize, right = 0, top = 0;
    };
    struct Page {
        std::vector<std::uint8_t> pixels;  // one byte a texel, the lowest row first
        Area changed;                      // since somebody last emptied it
        struct Shelf {
            int bottom, height, used;
        };
        std::vector<Shelf> shelves;
        int top = 0;
    };

    // One for the process.
    static GlyphAtlas& shared();

    // Draws the glyph when it is new. The answer is good until the next call.
    const AtlasGlyph& find(Font& font, std::uint32_t glyph);
    bool has(const Font& font, std::uint32_t glyph) const { return glyphs.contains(key(font, glyph)); }
    // A texel deep inside a shape: for lines through text.
    const AtlasGlyph& solid();

    const std::vector<std::unique_ptr<Page>>& pages() const { return allPages; }
    // Rises when a full atlas was emptied: glyphs found earlier are gone, and their texts must be laid out again.
    int generation() const { return emptied; }

private:
    static std::uint64_t key(const Font& font, std::uint32_t glyph);
    AtlasGlyph draw(Font& font, std::uint32_t glyph);
    void write(Page& page, int left, int bottom, int width, int height, const std::uint8_t* texels);
    bool reserve(int width, int height, int& page, int& left, int& bottom);

    std::unordered_map<std::uint64_t, AtlasGlyph> glyphs;  // by font and glyph
    std::vector<std::unique_ptr<Page>> allPages;
    AtlasGlyph solidGlyph;
    int emptied = 0;
};
