/*
 * Draws glyphs as distance fields and packs them into shared pages. `find` answers from its map or
 * calls `draw`, which gets the field from drawGlyph, has `reserve` find room and lets `write` copy
 * the texels and widen the page's changed area. When the last allowed page is full, `reserve`
 * empties the atlas and raises `emptied`, so whoever kept an AtlasGlyph has to ask again.
 */
#include "engine/canvas/text/GlyphAtlas.h"

#include <algorithm>
#include <ft2build.h>

#include "engine/canvas/text/DistanceField.h"
#include "engine/canvas/text/Fonts.h"
#include FT_FREETYPE_H
#include FT_OUTLINE_H

namespace {

constexpr std::size_t mostPages = 24;  // some 4,000 Chinese characters

// What stands for a character when no font could be loaded: a hollow box.
DistanceField drawBox() {
    // The two contours run in opposite directions, so their windings cancel to 0 in the middle and
    // leave it hollow, with walls 4 texels thick.
    FT_Vector points[] = {{4, 0}, {4, 44}, {32, 44}, {32, 0}, {8, 4}, {28, 4}, {28, 40}, {8, 40}};
    for (FT_Vector& p : points) p = {p.x * 64, p.y * 64};
    std::remove_pointer_t<decltype(FT_Outline::tags)> tags[8];  // whose type FreeType has changed
    std::fill(std::begin(tags), std::end(tags), FT_CURVE_TAG_ON);
    std::remove_pointer_t<decltype(FT_Outline::contours)> ends[] = {3, 7};
    FT_Outline outline{};
    outline.n_contours = 2;
    outline.n_points = 8;
    outline.points = points;
    outline.tags = tags;
    outline.contours = ends;
    return makeDistanceField(outline, GlyphAtlas::reach);
}

DistanceField drawGlyph(const Font& font, std::uint32_t glyph) {
    if (!font.isLoaded()) return drawBox();
    // Set each time, because the face is shared and pictureOf selects another size on it.
    FT_Set_Pixel_Sizes(font.face, 0, GlyphAtlas::emSize);
    // Hinting would fit the shape to this one size, yet the field serves many. A failure leaves a
    // width of 0, which `find` remembers as nothing to draw.
    if (FT_Load_Glyph(font.face, glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0) return {};
    if (font.face->glyph->format != FT_GLYPH_FORMAT_OUTLINE) return {};
    return makeDistanceField(font.face->glyph->outline, GlyphAtlas::reach);
}

}  // namespace

GlyphAtlas& GlyphAtlas::shared() {
    static GlyphAtlas& atlas = *new GlyphAtlas;  // never destroyed, like the fonts
    return atlas;
}

std::uint64_t GlyphAtlas::key(const Font& font, std::uint32_t glyph) {
    return static_cast<std::uint64_t>(font.id) << 32 | glyph;
}

const AtlasGlyph& GlyphAtlas::find(Font& font, std::uint32_t glyph) {
    const auto known = glyphs.find(key(font, glyph));
    if (known != glyphs.end()) return known->second;
    const AtlasGlyph drawn = draw(font, glyph);  // may empty the map
    return glyphs[key(font, glyph)] = drawn;
}

AtlasGlyph GlyphAtlas::draw(Font& font, std::uint32_t glyph) {
    const DistanceField field = drawGlyph(font, glyph);
    AtlasGlyph result;
    int left = 0, bottom = 0;
    if (field.width == 0 || !reserve(field.width, field.height, result.page, left, bottom)) return result;
    write(*allPages[result.page], left, bottom, field.width, field.height, field.texels.data());

    constexpr float em = 1.f / emSize, texel = 1.f / pageSize;
    const auto rect = [&](int x, int y, float scale) {
        return Rect{static_cast<float>(x) * scale, static_cast<float>(y) * scale,
                    static_cast<float>(field.width) * scale, static_cast<float>(field.height) * scale};
    };
    // One size in two measures: 32 texels are 32 / 64 = 0.5 of the font size and 32 / 1024 =
    // 0.03125 of the page.
    result.box = rect(field.left, field.bottom, em);
    result.uv = rect(left, bottom, texel);
    return result;
}

const AtlasGlyph& GlyphAtlas::solid() {
    if (solidGlyph.page >= 0) return solidGlyph;
    constexpr int side = 4;
    int left = 0, bottom = 0;
    // `reserve` may reset solidGlyph on the way but writes the page last, so the reference passed
    // in ends up right.
    if (!reserve(side, side, solidGlyph.page, left, bottom)) return solidGlyph;
    const std::vector<std::uint8_t> texels(side * side, 255);
    write(*allPages[solidGlyph.page], left, bottom, side, side, texels.data());
    // The rect is a point in the block's middle, where blending with neighbours still meets 255
    // alone.
    const float middle = side / 2.f;
    solidGlyph.uv =
        Rect{(static_cast<float>(left) + middle) / pageSize, (static_cast<float>(bottom) + middle) / pageSize, 0, 0};
    return solidGlyph;
}

void GlyphAtlas::write(Page& page, int left, int bottom, int width, int height, const std::uint8_t* texels) {
    for (int y = 0; y < height; ++y)
        std::copy_n(texels + y * width, width, &page.pixels[(bottom + y) * pageSize + left]);
    // An untouched Area starts inside out, so the first write sets it exactly.
    Area& area = page.changed;
    area = {std::min(area.left, left), std::min(area.bottom, bottom), std::max(area.right, left + width),
            std::max(area.top, bottom + height)};
}

// Glyphs stand side by side on shelves of about their height.
bool GlyphAtlas::reserve(int width, int height, int& page, int& left, int& bottom) {
    if (width > pageSize || height > pageSize) return false;
    for (std::size_t i = 0; i <= allPages.size(); ++i) {
        if (i == allPages.size()) {
            if (i == mostPages) {
                allPages.clear();
                glyphs.clear();
                solidGlyph = {};
                ++emptied;
                i = 0;
            }
            allPages.push_back(std::make_unique<Page>());
            allPages.back()->pixels.resize(pageSize * pageSize);
            allPages.back()->changed = {0, 0, pageSize, pageSize};
        }
        Page& candidate = *allPages[i];
        const auto fits = [&](const Page::Shelf& shelf) {
            return shelf.height >= height && shelf.height <= height + 12 && shelf.used + width <= pageSize;
        };
        auto shelf = std::find_if(candidate.shelves.begin(), candidate.shelves.end(), fits);
        if (shelf == candidate.shelves.end()) {
            // Rounded up to a multiple of 6, as 31 to 36, so that similar heights share a shelf,
            // but no further than the page's top. A fresh page has room for what passed the first
            // check, so the loop ends.
            const int rounded = std::min((height + 5) / 6 * 6, pageSize - candidate.top);
            if (rounded < height) continue;
            shelf = candidate.shelves.insert(shelf, {candidate.top, rounded, 0});
            candidate.top += rounded;
        }
        page = static_cast<int>(i);
        left = shelf->used;
        bottom = shelf->bottom;
        shelf->used += width;
        return true;
    }
    return false;
}
