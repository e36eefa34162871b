// Colours along a line from 0 to 1. Colour and alpha have keys of their own; outside them the end values hold.
#pragma once
#include <vector>

#include "engine/math/Color.h"

struct GradientColorKey {
    Color color;  // its alpha is not used
    float time = 0;
    bool operator==(const GradientColorKey&) const = default;
};

struct GradientAlphaKey {
    float alpha = 1;
    float time = 0;
    bool operator==(const GradientAlphaKey&) const = default;
};

class Gradient {
public:
    Gradient() = default;  // white throughout
    Gradient(std::vector<GradientColorKey> colors, std::vector<GradientAlphaKey> alphas);

    Color evaluate(float time) const;
    const std::vector<GradientColorKey>& colorKeys() const { return colors; }
    const std::vector<GradientAlphaKey>& alphaKeys() const { return alphas; }
    bool operator==(const Gradient&) const = default;

private:
    std::vector<GradientColorKey> colors;
    std::vector<GradientAlphaKey> alphas;
};
