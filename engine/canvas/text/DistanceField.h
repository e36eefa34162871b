// Turns an outline into a picture of distances to it.
#pragma once
#include <cstdint>
#include <vector>

#include "engine/math/Vec.h"

struct FT_Outline_;

struct DistanceField {
    int left = 0, bottom = 0;  // of the lowest left texel, in texels from the outline's origin
    int width = 0, height = 0;
    std::vector<std::uint8_t> texels;  // lowest row first; 128 on the outline, more inside
};

// The outline is in 64ths of a texel. `reach` texels around it are kept; an outline without area gives width 0.
DistanceField makeDistanceField(const FT_Outline_& outline, int reach);
