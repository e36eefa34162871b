// Copies, smaller versions and averages of pictures on the graphics card. What is borrowed inside a call is given back
// there; a "temporary" result goes back by `releaseTemporary`.
#pragma once
#include <memory>

#include "engine/graphics/RenderTarget.h"

class Material;

namespace RenderTextureUtils {

// Changes the buffer in place by a pass that reads its former content.
void applyShaderPass(RenderTarget& buffer, const Material& material, int passIdx);

std::shared_ptr<RenderTarget> createTemporaryRenderTexture(const Texture& texture, int bitdepth = 0);
std::shared_ptr<RenderTarget> getCopyOfRenderTexture(const RenderTarget& src);
std::shared_ptr<RenderTarget> getCopyOfRenderTexture(const RenderTarget& src, int width, int height);
// Half the size once for each iteration; none for less than one.
std::shared_ptr<RenderTarget> getDownsampledRenderTexture(const RenderTarget& src, int downsampleIterations);

std::shared_ptr<Texture> renderTextureToTexture2D(RenderTarget& src);
std::shared_ptr<Texture> createReadableTexture(const Texture& texture);

Color getAverageColorOfTexture(const Texture& texture);  // as it is stored
// Averages of the light itself, which is what the eye sees from afar.
Color getAverageColorOfTexture_HQ(const Texture& texture);
Color getAverageHSVColorOfTexture_HQ(const Texture& texture);

}  // namespace RenderTextureUtils
