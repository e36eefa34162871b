// Writes the pictures of the table's surfaces to content/textures/table/: cloth, woods, leather, the balls' numbers and
// the room, which is painted out of focus.
//   surfaces [FOLDER]
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iterator>

// Its own <math.h> would bring a second `lerp`.
#define STBTT_ifloor(x) static_cast<int>(std::floor(x))
#define STBTT_iceil(x) static_cast<int>(std::ceil(x))
#define STBTT_sqrt(x) std::sqrt(x)
#define STBTT_pow(x, y) std::pow(x, y)
#define STBTT_fmod(x, y) std::fmod(x, y)
#define STBTT_cos(x) std::cos(x)
#define STBTT_acos(x) std::acos(x)
#define STBTT_fabs(x) std::fabs(x)
#define STB_TRUETYPE_IMPLEMENTATION
#define STBTT_STATIC
#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Wunused-function"
#include <stb/stb_truetype.h>
#pragma clang diagnostic pop

#include "engine/base/Exception.h"
#include "engine/graphics/Texture.h"
#include "engine/math/Numbers.h"
#include "engine/math/Vec.h"

namespace {

// From 0 at `low` to 1 at `high`.
float rise(float low, float high, float x) { return smoothStep(0, 1, (x - low) / (high - low)); }

// The same on every machine, so that a second run changes nothing.
float random(int x, int y, unsigned seed) {
    unsigned h = static_cast<unsigned>(x) * 0x9E3779B1u ^ static_cast<unsigned>(y) * 0x85EBCA77u ^ seed * 0xC2B2AE3Du;
    h = (h ^ h >> 15) * 0x2C1B3C6Du;
    h = (h ^ h >> 12) * 0x297A2D39u;
    return static_cast<float>((h ^ h >> 15) & 0xFFFFFF) / 0xFFFFFF;
}

// Soft noise from 0 to 1 that repeats after 1 in both directions.
float noise(float u, float v, int cellsU, int cellsV, unsigned seed) {
    const float x = (u - std::floor(u)) * static_cast<float>(cellsU),
                y = (v - std::floor(v)) * static_cast<float>(cellsV);
    const int i = static_cast<int>(x), j = static_cast<int>(y);
    const float s = smoothStep(0, 1, x - static_cast<float>(i)), t = smoothStep(0, 1, y - static_cast<float>(j));
    const auto at = [&](int a, int b) { return random(a % cellsU, b % cellsV, seed); };
    return lerp(lerp(at(i, j), at(i + 1, j), s), lerp(at(i, j + 1), at(i + 1, j + 1), s), t);
}

float layered(float u, float v, int cellsU, int cellsV, int layers, unsigned seed) {
    float sum = 0, weight = 0.5f, all = 0;
    for (int layer = 0; layer < layers; ++layer, cellsU *= 2, cellsV *= 2, weight /= 2) {
        sum += noise(u, v, cellsU, cellsV, seed + static_cast<unsigned>(layer)) * weight;
        all += weight;
    }
    return sum / all;
}

using Paint = std::function<Color(float u, float v)>;

void write(const std::string& file, int width, int height, const Paint& paint) {
    Texture texture(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            texture.pixels()[static_cast<std::size_t>(y * width + x)] =
                toColor32(paint((static_cast<float>(x) + 0.5f) / static_cast<float>(width),
                                (static_cast<float>(y) + 0.5f) / static_cast<float>(height)));
    const std::vector<std::uint8_t> png = texture.encodePng();
    std::ofstream out(file, std::ios::binary);
    out.write(reinterpret_cast<const char*>(png.data()), static_cast<std::streamsize>(png.size()));
    if (!out) throw Exception(file + " can't be written");
    std::printf("%s: %zu kB\n", file.c_str(), png.size() / 1024);
}

Color grey(float value) { return {value, value, value, 1}; }

// Worsted wool: two threads that go over and under each other.
Color weave(float u, float v) {
    constexpr float threads = 32;
    const float x = u * threads, y = v * threads;
    const bool over = (static_cast<int>(x) + static_cast<int>(y)) % 2 == 0;
    const float across = over ? x - std::floor(x) : y - std::floor(y);
    return grey(0.5f + (std::sin(across * pi) - 0.64f) * 0.4f + (layered(u, v, 64, 64, 2, 3) - 0.5f) * 0.6f);
}

// What years of play leave on the cloth, from end to end and from side to side: cloth that is rubbed smooth here and
// there, and dust that gathers towards the cushions.
Color clothShade(float u, float v) {
    const float x = (u - 0.5f) * 2.24f, z = (v - 0.5f) * 1.12f;
    const float border = std::min(1.12f - std::abs(x), 0.56f - std::abs(z));
    const float worn = layered(u, v, 10, 5, 5, 5);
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
    const float track = x > -0.55f && x < 0.55f ? std::exp(-z * z * 9000) * (0.4f + 0.6f * noise(u, v, 90, 8, 31)) : 0;
    float dots = 0;
    for (int i = 0; i < 120; ++i) {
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

struct Wood {
    Color dark, middle, light;
    float figure;  // how much the grain wanders
    float pores;
    unsigned seed;
};

// The grain runs along u.
Color grain(const Wood& wood, float u, float v) {
    const float wander = (layered(u, v, 2, 3, 3, wood.seed) - 0.5f) * wood.figure;
    const float rings = layered(u, v + wander, 1, 12, 4, wood.seed + 10);
    const float late = std::pow(std::abs(std::sin((v + wander) * 9 * pi + rings * 7)), 3.0f);
    const float fibres = layered(u, v + wander * 0.5f, 10, 160, 2, wood.seed + 20);
    const float pore = rise(0.72f, 0.9f, noise(u, v + wander * 0.7f, 60, 220, wood.seed + 30));
    const float tone = clamp01(0.2f + rings * 0.62f + (fibres - 0.5f) * 0.42f - late * 0.22f);
    const Color color =
        tone < 0.5f ? lerp(wood.dark, wood.middle, tone * 2) : lerp(wood.middle, wood.light, tone * 2 - 1);
    return (color * (1 - pore * wood.pores)).withAlpha(1);
}

// Small cells with dark furrows between them.
Color leather(float u, float v) {
    constexpr int cells = 40;
    const float x = u * cells, y = v * cells;
    float nearest = 9, second = 9;
    for (int j = -1; j <= 1; ++j)
        for (int i = -1; i <= 1; ++i) {
            const int a = static_cast<int>(std::floor(x)) + i, b = static_cast<int>(std::floor(y)) + j;
            const int ca = (a + cells) % cells, cb = (b + cells) % cells;
            const Vec2 point = {static_cast<float>(a) + random(ca, cb, 1), static_cast<float>(b) + random(ca, cb, 2)};
            const float far = length(point - Vec2{x, y});
            second = std::min(std::max(nearest, far), second);
            nearest = std::min(nearest, far);
        }
    return grey(0.55f + 0.35f * rise(0.02f, 0.3f, second - nearest) + 0.1f * noise(u, v, 6, 6, 8));
}

// Left the black spot under the rack's first ball, right chalk where the cue ball was struck again and again.
Color marks(float u, float v) {
    const Vec2 place = {u < 0.5f ? u * 4 - 1 : u * 4 - 3, v * 2 - 1};
    const float far = length(place);
    if (u < 0.5f) return Color{0.05f, 0.05f, 0.05f, 0.75f * (1 - rise(0.24f, 0.3f, far))};
    float chalk = 0;
    for (int i = 0; i < 46; ++i) {
        const float turn = random(i, 0, 101) * 2 * pi, reach = std::pow(random(i, 1, 101), 1.5f) * 0.85f;
        const Vec2 middle = {std::cos(turn) * reach, std::sin(turn) * reach * 0.8f};
        const float tilt = (random(i, 2, 101) - 0.5f) * 0.7f, size = 0.015f + 0.03f * random(i, 3, 101);
        const Vec2 way = place - middle;
        const Vec2 turned = {(way.x * std::cos(tilt) + way.y * std::sin(tilt)) / (1 + 3 * random(i, 4, 101)),
                             way.y * std::cos(tilt) - way.x * std::sin(tilt)};
        chalk += std::exp(-dot(turned, turned) / (size * size)) * (0.25f + 0.5f * random(i, 5, 101));
    }
    const float grainy = 0.55f + 0.9f * noise(u, v, 128, 64, 102);
    return {0.62f, 0.74f, 0.86f, std::min(0.13f, chalk * grainy * 0.13f) * (1 - rise(0.8f, 1, far))};
}

struct CueDesign {
    Color forearm, points, wrap, sleeve, rings;
};

// From the tip to the butt along u, once round it along v.
Color cue(const CueDesign& design, float u, float v) {
    const float metres = u * 1.47f;
    const Wood maple{{0.66f, 0.53f, 0.37f, 1}, {0.86f, 0.75f, 0.57f, 1}, {0.94f, 0.85f, 0.69f, 1}, 0.05f, 0.05f, 90};
    const auto stained = [&](Color color) {
        return (color * (0.72f + 0.5f * layered(u, v, 12, 24, 3, 95))).withAlpha(1);
    };
    const auto isNear = [&](float place, float half) { return std::abs(metres - place) < half; };
    if (metres < 0.007f) return stained({0.2f, 0.44f, 0.78f, 1});
    if (metres < 0.0115f) return {0.3f, 0.2f, 0.13f, 1};
    if (metres < 0.036f) return {0.93f, 0.91f, 0.85f, 1};
    if (isNear(0.728f, 0.008f)) return {0.08f, 0.08f, 0.09f, 1};
    if (isNear(0.74f, 0.0035f) || isNear(1.02f, 0.003f) || isNear(1.3f, 0.003f) || isNear(1.325f, 0.0015f) ||
        isNear(1.415f, 0.0015f))
        return design.rings;
    if (metres < 0.72f) return grain(maple, u, v * 0.15f);
    if (metres < 1.02f) {
        // Four long points reach forward from the wrap, with a light edge.
        const float across = std::abs(v * 4 - std::floor(v * 4) - 0.5f) * 2;
        const float height = (metres - 0.79f) / 0.23f;
        if (across < height - 0.09f) return stained(design.points);
        return across < height ? design.rings : stained(design.forearm);
    }
    if (metres < 1.3f) {
        const float thread = std::sin(metres * 2 * pi / 0.0035f) * 0.12f;
        const float speck = rise(0.62f, 0.75f, noise(u, v, 400, 24, 97)) * 0.35f;
        return (design.wrap * (0.9f + thread) + Color{speck, speck, speck, 0}).withAlpha(1);
    }
    return metres < 1.44f ? stained(design.sleeve) : Color{0.05f, 0.05f, 0.05f, 1};
}

// 1 between two borders, each blurred by the same width.
float between(float x, float low, float high, float blur) {
    return rise(low - blur, low + blur, x) * (1 - rise(high - blur, high + blur, x));
}

// One wall, 3 m high: panelled up to a moulding, plain above it, with two lights. The eye is on the table, so all of it
// is painted out of focus.
Color wall(float u, float v) {
    constexpr float panels = 6, blur = 0.03f;
    const float height = v * 3, across = u * panels - std::floor(u * panels);
    const float frame = between(across, 0.13f, 0.87f, 0.06f) * between(height, 0.2f, 0.86f, 0.06f);
    const float field = between(across, 0.2f, 0.8f, 0.06f) * between(height, 0.27f, 0.79f, 0.06f);
    const float groove = frame - field, panelled = 1 - rise(1.06f - blur, 1.06f + blur, height);
    const float moulding = between(height, 1.0f, 1.08f, 0.02f) * 0.8f + between(height, 0, 0.12f, 0.02f) * 0.3f;
    const float soft = 0.85f + 0.3f * layered(u, v, 9, 5, 3, 60);
    Color paint = lerp(Color{0.030f, 0.036f, 0.046f, 1}, Color{0.068f, 0.04f, 0.026f, 1}, panelled);
    paint = paint * (soft * (1 - 0.4f * groove * panelled + moulding));

    // Framed pictures between the lights
    const float hung = u * 4 - std::floor(u * 4);
    const float frameOuter = between(hung, 0.3f, 0.7f, 0.012f) * between(height, 1.32f, 1.86f, 0.03f);
    const float frameInner = between(hung, 0.335f, 0.665f, 0.012f) * between(height, 1.4f, 1.78f, 0.03f);
    paint = lerp(paint, Color{0.07f, 0.052f, 0.034f, 1}, (frameOuter - frameInner) * 0.9f);
    paint = lerp(paint, Color{0.055f, 0.05f, 0.045f, 1} * (0.5f + layered(u, v, 30, 20, 2, 61)), frameInner);

    Color light = {0.15f, 0.17f, 0.22f, 1};
    Color glare = {0, 0, 0, 0};
    for (const float lamp : {0.25f, 0.75f}) {
        const float x = (u - lamp) * 6.5f, y = height - 1.5f;
        const float far = std::sqrt(x * x + y * y);
        const float cone = 1 / (1 + 14 * x * x / (0.12f + y * y * 0.9f)) / (0.5f + 3.2f * y * y);
        light = light + Color{1.5f, 0.82f, 0.36f, 0} * (cone * 0.62f);
        glare = glare + Color{0.2f, 0.105f, 0.042f, 0} * (1 - rise(0.035f, 0.085f, far)) +
                Color{0.018f, 0.009f, 0.0035f, 0} * std::exp(-far * far * 9);
    }
    const float darkAbove = 1 - 0.75f * rise(1.9f, 3, height);
    return linearToGamma((paint * light * darkAbove + glare).withAlpha(1));
}

// The floor, 8 m by 6 m around the table's middle: boards, the lamp's light that falls past the table, and its shadow.
Color floorboards(float u, float v) {
    const float x = (u - 0.5f) * 8, z = (v - 0.5f) * 6;
    constexpr float board = 0.16f;
    const int row = static_cast<int>(std::floor(z / board));
    const float seam = z / board - std::floor(z / board);
    const float tone = 0.8f + 0.4f * random(row, static_cast<int>(std::floor((x + random(row, 0, 4) * 2) / 1.7f)), 9);
    const float joint = 1 - 0.35f * (1 - between(seam, 0.06f, 0.94f, 0.05f));
    const float soft = 0.8f + 0.4f * layered(u, v, 10, 60, 2, 70);
    const Vec2 beyond = {std::max(std::abs(x) - 1.05f, 0.0f), std::max(std::abs(z) - 0.5f, 0.0f)};
    const float away = length(beyond);
    const float shade = 0.06f + 0.94f * rise(0.1f, 0.75f, away);
    const float lit = 1.5f / (1 + 1.6f * away * away);
    const Color wood = Color{0.02f, 0.0135f, 0.0105f, 1} * (tone * joint * soft);
    return linearToGamma((wood * Color{1, 0.92f, 0.85f, 1} * ((0.16f + lit) * shade)).withAlpha(1));
}

// Numbers 1 to 15 in cells of a 4 x 4 grid, dark on white.
void writeNumbers(const std::string& file) {
    constexpr int cell = 128, size = 4 * cell;
    std::ifstream in("/usr/share/fonts/truetype/noto/NotoSansDisplay-Bold.ttf", std::ios::binary);
    const std::vector<unsigned char> data(std::istreambuf_iterator<char>(in), {});
    stbtt_fontinfo font;
    if (data.empty() || !stbtt_InitFont(&font, data.data(), 0)) throw Exception("the font for the numbers is missing");
    std::vector<float> ink(static_cast<std::size_t>(size * size), 0);
    for (int number = 1; number < 16; ++number) {
        const std::string text = std::to_string(number);
        const float scale = stbtt_ScaleForPixelHeight(&font, text.size() > 1 ? 112 : 128);
        float width = 0;
        int left, low, right, high;
        for (const char c : text) {
            int advance, bearing;
            stbtt_GetCodepointHMetrics(&font, c, &advance, &bearing);
            width += static_cast<float>(advance) * scale * 0.95f;
        }
        stbtt_GetCodepointBitmapBox(&font, '0', scale, scale, &left, &low, &right, &high);
        float x = static_cast<float>(number % 4 * cell + cell / 2) - width / 2;
        for (const char c : text) {
            int w, h, glyphLeft, glyphTop, advance, bearing;
            unsigned char* glyph = stbtt_GetCodepointBitmap(&font, scale, scale, c, &w, &h, &glyphLeft, &glyphTop);
            stbtt_GetCodepointHMetrics(&font, c, &advance, &bearing);
            for (int j = 0; j < h; ++j)
                for (int i = 0; i < w; ++i) {
                    // Rows run upwards.
                    const int py = number / 4 * cell + cell / 2 - (high - low) / 2 - glyphTop - j;
                    const int px = static_cast<int>(x) + glyphLeft + i;
                    float& value = ink[static_cast<std::size_t>(py * size + px)];
                    value = std::max(value, static_cast<float>(glyph[j * w + i]) / 255);
                }
            stbtt_FreeBitmap(glyph, nullptr);
            x += static_cast<float>(advance) * scale * 0.95f;
        }
    }
    write(file, size, size, [&](float u, float v) {
        return grey(1 - ink[static_cast<std::size_t>(static_cast<int>(v * size) * size + static_cast<int>(u * size))]);
    });
}

}  // namespace

int main(int argc, char** argv) {
    const std::string folder = argc > 1 ? argv[1] : "content/textures/table";
    const Wood walnut{
        {0.19f, 0.112f, 0.072f, 1}, {0.4f, 0.253f, 0.168f, 1}, {0.59f, 0.41f, 0.285f, 1}, 0.16f, 0.14f, 40};
    const Wood ash{{0.06f, 0.056f, 0.056f, 1}, {0.125f, 0.118f, 0.115f, 1}, {0.22f, 0.208f, 0.2f, 1}, 0.2f, 0.2f, 80};
    try {
        std::filesystem::create_directories(folder);
        write(folder + "/weave.png", 256, 256, weave);
        write(folder + "/cloth-shade.png", 512, 256, clothShade);
        write(folder + "/cloth-chalk.png", 1024, 512, clothChalk);
        write(folder + "/leather.png", 256, 256, leather);
        write(folder + "/walnut.png", 1024, 512, [&](float u, float v) { return grain(walnut, u, v); });
        write(folder + "/black-ash.png", 1024, 512, [&](float u, float v) { return grain(ash, u, v); });
        write(folder + "/marks.png", 512, 256, marks);
        write(folder + "/wall.png", 1024, 256, wall);
        write(folder + "/floor.png", 1024, 512, floorboards);
        const CueDesign classic{{0.3f, 0.13f, 0.06f, 1},
                                {0.07f, 0.05f, 0.05f, 1},
                                {0.1f, 0.11f, 0.12f, 1},
                                {0.12f, 0.07f, 0.05f, 1},
                                {0.85f, 0.72f, 0.42f, 1}};
        const CueDesign blue{{0.05f, 0.05f, 0.06f, 1},
                             {0.06f, 0.2f, 0.42f, 1},
                             {0.16f, 0.05f, 0.06f, 1},
                             {0.05f, 0.14f, 0.3f, 1},
                             {0.85f, 0.86f, 0.88f, 1}};
        write(folder + "/cue-classic.png", 2048, 128, [&](float u, float v) { return cue(classic, u, v); });
        write(folder + "/cue-blue.png", 2048, 128, [&](float u, float v) { return cue(blue, u, v); });
        writeNumbers(folder + "/numbers.png");
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "surfaces: %s\n", failure.what());
        return 1;
    }
    return 0;
}
