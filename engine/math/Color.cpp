/*
 * Converts colours between float channels, 8-bit channels, hue with saturation and value, gamma
 * and linear light, and text. Text is read either as hex digits or as a name, and writing goes
 * through the 8-bit form, so it clamps and rounds. The one shared state is the list of added
 * names, which nameColor fills and parseColor searches before the built-in table. Nothing here
 * locks that list, so adding must not overlap with reading on another thread.
 */
#include "engine/math/Color.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <vector>

#include "engine/math/Numbers.h"

namespace {

struct NamedColor {
    std::string_view name;
    uint32_t rgb;
};

constexpr NamedColor namedColors[] = {
    {"aqua", 0x00FFFF},      {"black", 0x000000},   {"blue", 0x0000FF},    {"brown", 0xA52A2A},  {"cyan", 0x00FFFF},
    {"darkblue", 0x0000A0},  {"fuchsia", 0xFF00FF}, {"gray", 0x808080},    {"green", 0x008000},  {"grey", 0x808080},
    {"lightblue", 0xADD8E6}, {"lime", 0x00FF00},    {"magenta", 0xFF00FF}, {"maroon", 0x800000}, {"navy", 0x000080},
    {"olive", 0x808000},     {"orange", 0xFFA500},  {"purple", 0x800080},  {"red", 0xFF0000},    {"silver", 0xC0C0C0},
    {"teal", 0x008080},      {"white", 0xFFFFFF},   {"yellow", 0xFFFF00},
};

// The value of a hex digit, or -1. Setting bit 0x20 turns 'A' (0x41) into 'a' (0x61), so both
// cases share one range check.
int hexDigit(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    const char lower = static_cast<char>(c | 0x20);
    return lower >= 'a' && lower <= 'f' ? lower - 'a' + 10 : -1;
}

// Ignores case in `text` only, so the second argument must already be in lower case. Texts of
// different length are never equal.
bool sameLetters(std::string_view text, std::string_view lowerCase) {
    return std::equal(text.begin(), text.end(), lowerCase.begin(), lowerCase.end(),
                      [](char a, char b) { return (a >= 'A' && a <= 'Z' ? a + 32 : a) == b; });
}

uint8_t channel(float x) { return static_cast<uint8_t>(roundToInt(clamp01(x) * 255)); }

template<class Change>
Color changed(Color color, Change change) {
    return {change(color.r), change(color.g), change(color.b), color.a};
}

// Built on the first call, so it is ready even for callers that run while other statics are still
// being set up.
std::vector<std::pair<std::string, Color>>& ownNames() {
    static std::vector<std::pair<std::string, Color>> names;
    return names;
}

}  // namespace

Color32 toColor32(Color color) { return {channel(color.r), channel(color.g), channel(color.b), channel(color.a)}; }

Color toColor(Color32 color) {
    return {static_cast<float>(color.r) / 255, static_cast<float>(color.g) / 255, static_cast<float>(color.b) / 255,
            static_cast<float>(color.a) / 255};
}

Color lerp(Color a, Color b, float t) { return lerpUnclamped(a, b, clamp01(t)); }
Color lerpUnclamped(Color a, Color b, float t) { return a + (b - a) * t; }

Hsv toHsv(Color color) {
    const auto [r, g, b, a] = color;
    const float most = std::max({r, g, b}), range = most - std::min({r, g, b});
    // Black and greys have no hue, and both divisions below would be by zero.
    if (most <= 0 || range <= 0) return {0, 0, most};
    // Hue in sixths of the circle: red sits at 0, green at 2, blue at 4, and the difference of the
    // other two channels shifts it by up to 1 either way.
    float sixths = (r - g) / range + 4;
    if (r == most) {
        sixths = (g - b) / range;
    } else if (g == most) {
        sixths = (b - r) / range + 2;
    }
    // Reds that lean to blue come out negative and wrap: (1, 0, 0.5) gives -0.5, then 5.5 sixths,
    // a hue of about 0.917.
    return {(sixths < 0 ? sixths + 6 : sixths) / 6, range / most, most};
}

Color fromHsv(Hsv hsv, float alpha) {
    const float sixths = repeat(hsv.hue, 1) * 6;
    const float most = hsv.value;
    // How much of a channel is left at this hue. The clamped ramp is the share that saturation
    // takes away: at hue 0 red has x = 5 and loses nothing, while green (3) and blue (1) lose all
    // of it.
    const auto amount = [&](float shift) {
        const float x = repeat(sixths + shift, 6);
        return most - most * hsv.saturation * clamp01(std::min(x, 4 - x));
    };
    return {amount(5), amount(3), amount(1), alpha};
}

Color gammaToLinear(Color color) {
    return changed(color, [](float x) {
        // A straight piece near black, where the power curve doesn't apply. The limit here and the
        // one in linearToGamma mark the same point, so the two functions undo each other.
        if (x <= 0.04045f) return x / 12.92f;
        return std::pow((x + 0.055f) / 1.055f, 2.4f);
    });
}

Color linearToGamma(Color color) {
    return changed(color, [](float x) {
        if (x <= 0.0031308f) return x * 12.92f;
        return 1.055f * std::pow(x, 1 / 2.4f) - 0.055f;
    });
}

std::optional<Color> parseColor(std::string_view text) {
    if (!text.starts_with('#')) {
        // Added names come first, so they can replace a built-in one.
        for (const auto& [name, color] : ownNames())
            if (sameLetters(text, name)) return color;
        for (const NamedColor& named : namedColors) {
            if (!sameLetters(text, named.name)) continue;
            return toColor({static_cast<uint8_t>(named.rgb >> 16), static_cast<uint8_t>(named.rgb >> 8 & 255),
                            static_cast<uint8_t>(named.rgb & 255)});
        }
        return std::nullopt;
    }
    text.remove_prefix(1);
    const bool isShort = text.size() == 3 || text.size() == 4;
    if (!isShort && text.size() != 6 && text.size() != 8) return std::nullopt;
    // Alpha starts at 255, so forms without it are opaque.
    uint8_t channels[4] = {255, 255, 255, 255};
    const size_t digits = isShort ? 1 : 2;
    for (size_t i = 0; i * digits < text.size(); ++i) {
        // In the short forms both indexes meet on one digit, which doubles it: "8" becomes 0x88,
        // or 136.
        const int high = hexDigit(text[i * digits]), low = hexDigit(text[i * digits + digits - 1]);
        if (high < 0 || low < 0) return std::nullopt;
        channels[i] = static_cast<uint8_t>(high * 16 + low);
    }
    return toColor({channels[0], channels[1], channels[2], channels[3]});
}

void nameColor(std::string_view name, Color color) {
    // A known name gets the new colour in place, so the list holds no duplicates.
    for (auto& [known, value] : ownNames())
        if (sameLetters(name, known)) return void(value = color);
    std::string& added = ownNames().emplace_back(name, color).first;
    for (char& letter : added)
        if (letter >= 'A' && letter <= 'Z') letter = static_cast<char>(letter + 32);  // as `sameLetters` wants it
}

std::string rgbText(Color color) { return rgbaText(color).substr(0, 6); }

std::string rgbaText(Color color) {
    const Color32 c = toColor32(color);
    // Eight digits and the closing zero.
    char text[9];
    std::snprintf(text, sizeof text, "%02X%02X%02X%02X", c.r, c.g, c.b, c.a);
    return text;
}
