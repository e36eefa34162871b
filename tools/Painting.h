// What the tools that paint textures share: noise, soft edges, wood, and the way to a file.
#pragma once
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <functional>

#include "engine/base/Exception.h"
#include "engine/graphics/Texture.h"
#include "engine/math/Numbers.h"
#include "engine/math/Vec.h"

namespace painting {

// From 0 at `low` to 1 at `high`.
inline float rise(float low, float high, float x) { return smoothStep(0, 1, (x - low) / (high - low)); }

// The same on every machine, so that a second run changes nothing.
inline float random(int x, int y, unsigned seed) {
    unsigned h = static_cast<unsigned>(x) * 0x9E3779B1u ^ static_cast<unsigned>(y) * 0x85EBCA77u ^ seed * 0xC2B2AE3Du;
    h = (h ^ h >> 15) * 0x2C1B3C6Du;
    h = (h ^ h >> 12) * 0x297A2D39u;
    return static_cast<float>((h ^ h >> 15) & 0xFFFFFF) / 0xFFFFFF;
}

// Soft noise from 0 to 1 that repeats after 1 in both directions.
inline float noise(float u, float v, int cellsU, int cellsV, unsigned seed) {
    const float x = (u - std::floor(u)) * static_cast<float>(cellsU),
                y = (v - std::floor(v)) * static_cast<float>(cellsV);
    const int i = static_cast<int>(x), j = static_cast<int>(y);
    const float s = smoothStep(0, 1, x - static_cast<float>(i)), t = smoothStep(0, 1, y - static_cast<float>(j));
    const auto at = [&](int a, int b) { return random(a % cellsU, b % cellsV, seed); };
    return lerp(lerp(at(i, j), at(i + 1, j), s), lerp(at(i, j + 1), at(i + 1, j + 1), s), t);
}

inline float layered(float u, float v, int cellsU, int cellsV, int layers, unsigned seed) {
    float sum = 0, weight = 0.5f, all = 0;
    for (int layer = 0; layer < layers; ++layer, cellsU *= 2, cellsV *= 2, weight /= 2) {
        sum += noise(u, v, cellsU, cellsV, seed + static_cast<unsigned>(layer)) * weight;
        all += weight;
    }
    return sum / all;
}

// 1 between two borders, each blurred by the same width.
inline float between(float x, float low, float high, float blur) {
    return rise(low - blur, low + blur, x) * (1 - rise(high - blur, high + blur, x));
}

inline float fraction(float x) { return x - std::floor(x); }
inline int whole(float x) { return static_cast<int>(std::floor(x)); }
// From 0 at whole numbers to 1 between them.
inline float zigzag(float x) { return 1 - std::abs(2 * fraction(x) - 1); }

inline Color grey(float value) { return {value, value, value, 1}; }

// As in 0xRRGGBB.
constexpr Color rgb(unsigned code) {
    return {static_cast<float>(code >> 16) / 255, static_cast<float>(code >> 8 & 255) / 255,
            static_cast<float>(code & 255) / 255, 1};
}

inline Color shaded(Color color, float light) { return (color * light).withAlpha(color.a); }

struct Wood {
    Color dark, middle, light;
    float figure;  // how much the grain wanders
    float pores;
    unsigned seed;
};

// The grain runs along u.
inline Color grain(const Wood& wood, float u, float v) {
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

inline void write(const std::filesystem::path& file, const Texture& texture) {
    const std::vector<std::uint8_t> png = texture.encodePng();
    std::filesystem::create_directories(file.parent_path());
    std::ofstream out(file, std::ios::binary);
    out.write(reinterpret_cast<const char*>(png.data()), static_cast<std::streamsize>(png.size()));
    if (!out) throw Exception(file.string() + " can't be written");
    std::printf("%s: %zu kB\n", file.c_str(), png.size() / 1024);
}

// u runs from left to right, v from the bottom to the top.
using Paint = std::function<Color(float u, float v)>;

// Each pixel is the mean of `samples` x `samples` points.
inline void write(const std::filesystem::path& file, int width, int height, const Paint& paint, int samples = 1) {
    Texture texture(width, height);
    const auto place = [&](int pixel, int sample, int size) {
        return (static_cast<float>(pixel * samples + sample) + 0.5f) / static_cast<float>(size * samples);
    };
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            Color sum{0, 0, 0, 0};
            for (int i = 0; i < samples * samples; ++i)
                sum = sum + paint(place(x, i % samples, width), place(y, i / samples, height));
            texture.pixels()[static_cast<std::size_t>(y * width + x)] =
                toColor32(sum * (1 / static_cast<float>(samples * samples)));
        }
    write(file, texture);
}

}  // namespace painting
