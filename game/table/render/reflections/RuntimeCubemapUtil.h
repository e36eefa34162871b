// Pictures of the surroundings in all directions, and their ever more blurred copies for satin surfaces.
#pragma once
#include "engine/graphics/Material.h"
#include "engine/graphics/RenderTarget.h"
#include "engine/scene/Layers.h"

namespace RuntimeCubemapUtil {

// What can be seen from a place, into mip 0.
void renderSurroundings(Vec3 place, LayerMask layers, RenderTarget& cube);

// The blurred copy of each mip, wider from one to the next. Mip 0 is copied as it is.
void applySpecularBlurToAllMips(const RenderTarget& input, RenderTarget& output, Material& blur);
void applySpecularBlurToSingleMip(const RenderTarget& input, RenderTarget& output, Material& blur, int mipLevel);

}  // namespace RuntimeCubemapUtil
