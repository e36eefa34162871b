// Writes the pictures of the table's surfaces to content/textures/table/: cloth, woods, leather and the balls' numbers.
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <ft2build.h>

#include "engine/canvas/text/Fonts.h"
#include "tools/Help.h"
#include "tools/Painting.h"
#include FT_FREETYPE_H

using namespace painting;

namespace {

// Worsted wool: two threads that go over and under each other.
Color weave(float u, float v) {
    // An even number, so that the change of over and under goes on without a seam where the
    // picture repeats.
    constexpr float threads = 32;
    const float x = u * threads, y = v * threads;
    const bool over = (static_cast<int>(x) + static_cast<int>(y)) % 2 == 0;
    const float across = over ? x - std::floor(x) : y - std::floor(y);
    // A sine's arch has a mean of about 0.64; taking it off keeps the weave at a middle grey on
    // average, so only the threads show.
    return grey(0.5f + (std::sin(across * pi) - 0.64f) * 0.4f + (layered(u, v, 64, 64, 2, 3) - 0.5f) * 0.6f);
}

// What years of play leave on the cloth, from end to end and from side to side: cloth that is rubbed smooth here and
// there, and dust that gathers towards the cushions.
Color clothShade(float u, float v) {
    // Turns the picture's 0 to 1 into places on the cloth, with the origin in the middle: x runs
    // to 1.12 and z to 0.56 either way. clothChalk() uses the same measures, so both pictures fit
    // on each other.
    const float x = (u - 0.5f) * 2.24f, z = (v - 0.5f) * 1.12f;
    const float border = std::min(1.12f - std::abs(x), 0.56f - std::abs(z));
    const float worn = layered(u, v, 10, 5, 5, 5);
    // Dust is strongest at the nearest edge, with 0.16, and falls to about 0.06 at a distance of 1
    // / 16. Only the alpha carries the shade; the colour stays black.
    const float dust = 0.16f * std::exp(-border * 16);
    return {0, 0, 0, clamp01(0.24f * worn + dust)};
}

// Chalk: a haze where players stand and break, the track of a thousand breaks, and fine dots where balls were struck.
Color clothChalk(float u, float v) {
    const float x = (u - 0.5f) * 2.24f, z = (v - 0.5f) * 1.12f;
    const auto haze = [&](float middle, float length, float width) {
        const float far = (x - middle) * (x - middle) / (length * length) + z * z / (width * width);
        return std::exp(-far);
    };
    // The track is very narrow: it has faded to about a third at 0.01 beside the middle line, and
    // it ends at 0.55 both ways.
    const float track = x > -0.55f && x < 0.55f ? std::exp(-z * z * 9000) * (0.4f + 0.6f * noise(u, v, 90, 8, 31)) : 0;
    float dots = 0;
    for (int i = 0; i < 120; ++i) {
        // Every third dot, 40 of the 120, goes to the rack's end around x = 0.62; the other 80
        // scatter more widely around -0.35.
        const bool isRack = i % 3 == 0;
        const float spread = isRack ? 0.16f : 0.5f;
        const Vec2 place = {(isRack ? 0.62f : -0.35f) + (random(i, 0, 33) - 0.5f) * spread * 2,
                            (random(i, 1, 33) - 0.5f) * spread * 1.6f};
        const float far = length(place - Vec2{x, z});
        dots += std::exp(-far * far * 60000) * random(i, 2, 33);
    }
    const float all =
        0.10f * haze(-0.56f, 0.3f, 0.2f) + 0.08f * haze(0.66f, 0.17f, 0.17f) + 0.10f * track + 0.28f * dots;
    return Color{0.75f, 0.88f, 1, 0}.withAlpha(clamp01(all * (0.6f + 0.8f * layered(u, v, 40, 20, 3, 32))));
}

// White stone with thin grey veins.
Color marble(float u, float v) {
    const auto vein = [&](int cells, unsigned seed, float width) {
        // A vein runs where the noise crosses 0.5, so it follows a winding line; `width` says how
        // far from 0.5 it still shows.
        return 1 - rise(0, width, std::abs(layered(u + v, v, cells, cells * 2, 5, seed) - 0.5f));
    };
    const Color stone = lerp(rgb(0xB4BAC4), rgb(0xDDE0E4), layered(u, v, 4, 4, 4, 110));
    return lerp(stone, rgb(0x667084), 0.5f * vein(2, 120, 0.018f) + 0.2f * vein(4, 130, 0.03f));
}

// Small cells with dark furrows between them.
Color leather(float u, float v) {
    constexpr int cells = 40;
    const float x = u * cells, y = v * cells;
    float nearest = 9, second = 9;
    // Each cell holds one point, and the nearest two may lie in a neighbouring cell, so the cells
    // around are searched too.
    for (int j = -1; j <= 1; ++j)
        for (int i = -1; i <= 1; ++i) {
            const int a = static_cast<int>(std::floor(x)) + i, b = static_cast<int>(std::floor(y)) + j;
            // The random place comes from the wrapped cell, while the point itself uses the
            // unwrapped one. So cell -1 looks like cell 39, and the picture repeats without a
            // seam. Adding `cells` first keeps the remainder from being negative.
            const int ca = (a + cells) % cells, cb = (b + cells) % cells;
            const Vec2 point = {static_cast<float>(a) + random(ca, cb, 1), static_cast<float>(b) + random(ca, cb, 2)};
            const float far = length(point - Vec2{x, y});
            // Must come before `nearest` changes. With 0.5 and 0.9 so far, a new distance of 0.3
            // moves 0.5 into `second`, and then 0.3 into `nearest`.
            second = std::min(std::max(nearest, far), second);
            nearest = std::min(nearest, far);
        }
    // Halfway between two points both distances are equal, so a difference near zero marks the
    // border of a cell, which is drawn as a dark furrow.
    return grey(0.55f + 0.35f * rise(0.02f, 0.3f, second - nearest) + 0.1f * noise(u, v, 6, 6, 8));
}

// Left the black spot under the rack's first ball, right chalk where the cue ball was struck again and again.
Color marks(float u, float v) {
    // Each half becomes a square of its own from -1 to 1: u = 0.25 and u = 0.75 are both the
    // middle of a mark.
    const Vec2 place = {u < 0.5f ? u * 4 - 1 : u * 4 - 3, v * 2 - 1};
    const float far = length(place);
    if (u < 0.5f) return Color{0.05f, 0.05f, 0.05f, 0.75f * (1 - rise(0.24f, 0.3f, far))};
    float chalk = 0;
    for (int i = 0; i < 46; ++i) {
        const float turn = random(i, 0, 101) * 2 * pi, reach = std::pow(random(i, 1, 101), 1.5f) * 0.85f;
        const Vec2 middle = {std::cos(turn) * reach, std::sin(turn) * reach * 0.8f};
        const float tilt = (random(i, 2, 101) - 0.5f) * 0.7f, size = 0.015f + 0.03f * random(i, 3, 101);
        const Vec2 way = place - middle;
        // Turns the place into the direction of the stroke and shrinks it along that direction,
        // which draws the dot out into a short smear.
        const Vec2 turned = {(way.x * std::cos(tilt) + way.y * std::sin(tilt)) / (1 + 3 * random(i, 4, 101)),
                             way.y * std::cos(tilt) - way.x * std::sin(tilt)};
        chalk += std::exp(-dot(turned, turned) / (size * size)) * (0.25f + 0.5f * random(i, 5, 101));
    }
    const float grainy = 0.55f + 0.9f * noise(u, v, 128, 64, 102);
    // The cap keeps overlapping smears from piling up into a solid patch, and the last factor lets
    // the chalk vanish before the border of its half.
    return {0.62f, 0.74f, 0.86f, std::min(0.13f, chalk * grainy * 0.13f) * (1 - rise(0.8f, 1, far))};
}

// Numbers 1 to 15 in cells of a 4 x 4 grid, dark on white, and the mark of an obstacle in place of 0.
void writeNumbers(const std::string& file) {
    constexpr int cell = 128, size = 4 * cell;
    const Font& font = Fonts::shared().find("Noto Sans Display", true);
    if (!font.isLoaded()) throw Exception("the font for the numbers is missing");
    // Each call overwrites the face's one glyph slot, so what is needed from a glyph must be used
    // before the next call. The size must have been requested first.
    const auto draw = [&](char character) -> const FT_GlyphSlotRec& {
        FT_Load_Char(font.face, static_cast<FT_ULong>(character), FT_LOAD_RENDER | FT_LOAD_NO_HINTING);
        return *font.face->glyph;
    };
    std::vector<float> ink(static_cast<std::size_t>(size * size), 0);
    for (int number = 0; number < 16; ++number) {
        const std::string text = number == 0 ? "!" : std::to_string(number);
        // The height is in 64ths of a pixel. Numbers with two digits are set smaller, 112 instead
        // of 128, to fit their cell.
        FT_Size_RequestRec height{FT_SIZE_REQUEST_TYPE_REAL_DIM, 0, (text.size() > 1 ? 112 : 128) * 64, 0, 0};
        FT_Request_Size(font.face, &height);
        const auto stepOf = [](const FT_GlyphSlotRec& glyph) {
            return static_cast<float>(glyph.linearHoriAdvance) / 65536 * 0.95f;
        };
        // A first pass only measures the text, so that the second can start half its width left of
        // the cell's middle.
        float width = 0;
        for (const char c : text) width += stepOf(draw(c));
        // The height of the 0 sets the baseline for all numbers, so they stand level. Number 5
        // lies in row 1 and column 1, with its middle at 192 both ways.
        const int base = number / 4 * cell + cell / 2 - static_cast<int>(draw('0').bitmap.rows) / 2;
        float x = static_cast<float>(number % 4 * cell + cell / 2) - width / 2;
        for (const char c : text) {
            const FT_GlyphSlotRec& glyph = draw(c);
            for (int j = 0; j < static_cast<int>(glyph.bitmap.rows); ++j)
                for (int i = 0; i < static_cast<int>(glyph.bitmap.width); ++i) {
                    // Rows run upwards.
                    const int py = base + glyph.bitmap_top - j, px = static_cast<int>(x) + glyph.bitmap_left + i;
                    float& value = ink[static_cast<std::size_t>(py * size + px)];
                    // Keeps the darker ink where the boxes of two digits overlap, so that the
                    // second doesn't wipe out the edge of the first.
                    value = std::max(value, static_cast<float>(glyph.bitmap.buffer[j * glyph.bitmap.pitch + i]) / 255);
                }
            x += stepOf(glyph);
        }
    }
    write(file, size, size, [&](float u, float v) {
        // Row 0 of `ink` belongs to v = 0, which is why the glyphs were stored upwards. Both u and
        // v must stay below 1 to hit the sheet.
        return grey(1 - ink[static_cast<std::size_t>(static_cast<int>(v * size) * size + static_cast<int>(u * size))]);
    });
}

}  // namespace

int main(int argc, char** argv) {
    offerHelp(argc, argv, "surfaces [FOLDER]");
    const std::string folder = argc > 1 ? argv[1] : "content/textures/table";
    const Wood walnut{
        {0.19f, 0.112f, 0.072f, 1}, {0.4f, 0.253f, 0.168f, 1}, {0.59f, 0.41f, 0.285f, 1}, 0.16f, 0.14f, 40};
    const Wood ash{{0.06f, 0.056f, 0.056f, 1}, {0.125f, 0.118f, 0.115f, 1}, {0.22f, 0.208f, 0.2f, 1}, 0.2f, 0.2f, 80};
    const Wood oak{rgb(0x7A5830), rgb(0xAE8650), rgb(0xCFAC72), 0.1f, 0.2f, 140};
    const Wood teak{rgb(0x54290F), rgb(0x8E5220), rgb(0xBC8038), 0.07f, 0.1f, 180};
    // The first failure ends the run with 1, and pictures written before it stay in the folder.
    try {
        write(folder + "/weave.png", 256, 256, weave);
        write(folder + "/cloth-shade.png", 512, 256, clothShade);
        write(folder + "/cloth-chalk.png", 1024, 512, clothChalk);
        write(folder + "/leather.png", 256, 256, leather);
        write(folder + "/walnut.png", 1024, 512, [&](float u, float v) { return grain(walnut, u, v); });
        write(folder + "/black-ash.png", 1024, 512, [&](float u, float v) { return grain(ash, u, v); });
        write(folder + "/oak.png", 1024, 512, [&](float u, float v) { return grain(oak, u, v); });
        write(folder + "/teak.png", 1024, 512, [&](float u, float v) { return grain(teak, u, v); });
        // One colour throughout, so a few pixels are enough.
        write(folder + "/lacquer.png", 4, 4, [](float, float) { return rgb(0x16131C); });
        write(folder + "/marble.png", 512, 256, marble);
        write(folder + "/marks.png", 512, 256, marks);
        writeNumbers(folder + "/numbers.png");
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "surfaces: %s\n", failure.what());
        return 1;
    }
    return 0;
}
