// PNG and JPEG files.
#pragma once
#include <optional>

#include "engine/data/Bytes.h"
#include "engine/math/Color.h"

// Row by row from the lower left corner.
struct DecodedPicture {
    int width = 0, height = 0;
    std::vector<Color32> pixels;
};

// None when the file is damaged, or the picture has a longer side. Without pixels where only the size is wanted.
// Photos come upright, however the camera was held.
std::optional<DecodedPicture> decodePicture(ByteView file, int longestSide, bool withPixels = true);

Bytes encodePng(int width, int height, const std::vector<Color32>& pixels);
