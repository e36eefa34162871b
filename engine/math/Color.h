// Colours with channels from 0 to 1 (more for lights that outshine white), and their form with 8 bits a channel.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    constexpr Color operator+(Color o) const { return {r + o.r, g + o.g, b + o.b, a + o.a}; }
    constexpr Color operator-(Color o) const { return {r - o.r, g - o.g, b - o.b, a - o.a}; }
    constexpr Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr Color operator*(float s) const { return {r * s, g * s, b * s, a * s}; }
    constexpr bool operator==(const Color&) const = default;

    constexpr Color withAlpha(float alpha) const { return {r, g, b, alpha}; }

    static constexpr Color white() { return {1, 1, 1, 1}; }
    static constexpr Color black() { return {0, 0, 0, 1}; }
    static constexpr Color clear() { return {0, 0, 0, 0}; }
    static constexpr Color grey() { return {0.5f, 0.5f, 0.5f, 1}; }
    static constexpr Color red() { return {1, 0, 0, 1}; }
    static constexpr Color green() { return {0, 1, 0, 1}; }
    static constexpr Color blue() { return {0, 0, 1, 1}; }
    static constexpr Color yellow() { return {1, 0.921568632f, 0.0156862754f, 1}; }  // easier on the eye than (1, 1, 0)
    static constexpr Color cyan() { return {0, 1, 1, 1}; }
    static constexpr Color magenta() { return {1, 0, 1, 1}; }
};

struct Color32 {
    uint8_t r = 255, g = 255, b = 255, a = 255;
    constexpr bool operator==(const Color32&) const = default;
};

// Channels are clamped and rounded.
Color32 toColor32(Color color);
Color toColor(Color32 color);

Color lerp(Color a, Color b, float t);
Color lerpUnclamped(Color a, Color b, float t);

struct Hsv {
    float hue = 0, saturation = 0, value = 0;  // 0 to 1; the value may be more
};
Hsv toHsv(Color color);
Color fromHsv(Hsv hsv, float alpha = 1);

// Between the curve that screens show and amounts of light. Alpha stays.
Color gammaToLinear(Color color);
Color linearToGamma(Color color);

// "#RRGGBB", "#RRGGBBAA", their short forms "#RGB" and "#RGBA", or a name such as "orange"; none for anything else.
std::optional<Color> parseColor(std::string_view text);
// A further name, for the look of the game; known to all threads that start later.
void nameColor(std::string_view name, Color color);
std::string rgbText(Color color);   // "RRGGBB"
std::string rgbaText(Color color);  // "RRGGBBAA"
