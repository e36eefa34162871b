/*
 * Copies pictures between render targets by blitting, and builds shader passes, halving, reading
 * back and averaging on that. Targets from `temporaryTarget` are borrowed and must go back through
 * `releaseTemporary`, while those made by `copyInto` belong to whoever holds the pointer. The
 * plain average goes through a render target first; the HQ ones read the texture's pixels directly
 * and sum them in linear light.
 */
#include "game/table/render/utils/RenderTextureUtils.h"

#include <algorithm>

#include "engine/graphics/Passes.h"

namespace RenderTextureUtils {

namespace {

std::shared_ptr<RenderTarget> copyInto(const TargetDescription& description, const Texture& source) {
    auto copy = std::make_shared<RenderTarget>(description);
    blit(source, copy.get());
    return copy;
}

}  // namespace

void applyShaderPass(RenderTarget& buffer, const Material& material, int passIdx) {
    // A pass can't reliably read the target it is writing to, so the old content is set aside
    // first and the pass reads that.
    auto before = temporaryTarget(buffer.description());
    blit(buffer, before.get());
    blit(*before, &buffer, &material, passIdx);
    releaseTemporary(std::move(before));
}

std::shared_ptr<RenderTarget> createTemporaryRenderTexture(const Texture& texture, int bitdepth) {
    // The caller has to release this one, unlike the results of `getCopyOfRenderTexture`.
    auto copy = temporaryTarget({.width = texture.width(), .height = texture.height(), .depthBits = bitdepth});
    blit(texture, copy.get());
    return copy;
}

std::shared_ptr<RenderTarget> getCopyOfRenderTexture(const RenderTarget& src) {
    return copyInto(src.description(), src);
}

std::shared_ptr<RenderTarget> getCopyOfRenderTexture(const RenderTarget& src, int width, int height) {
    TargetDescription description = src.description();
    description.width = width;
    description.height = height;
    return copyInto(description, src);
}

std::shared_ptr<RenderTarget> getDownsampledRenderTexture(const RenderTarget& src, int downsampleIterations) {
    std::shared_ptr<RenderTarget> smaller;
    for (int i = 0; i < downsampleIterations; ++i) {
        const RenderTarget& larger = smaller ? *smaller : src;
        // A 300 by 100 source becomes 150 by 50, 75 by 25, then 37 by 12; no side falls below 1.
        // `larger` may refer to the old `smaller`, which lives until the assignment, after the
        // copy is done.
        smaller = getCopyOfRenderTexture(larger, std::max(1, larger.width() / 2), std::max(1, larger.height() / 2));
    }
    return smaller;
}

std::shared_ptr<Texture> renderTextureToTexture2D(RenderTarget& src) {
    auto picture = readPixels(src);
    picture->apply();
    return picture;
}

std::shared_ptr<Texture> createReadableTexture(const Texture& texture) {
    auto copy = createTemporaryRenderTexture(texture);
    auto readable = renderTextureToTexture2D(*copy);
    // Released only after the pixels have been read back from it.
    releaseTemporary(std::move(copy));
    return readable;
}

Color getAverageColorOfTexture(const Texture& texture) { return averageColor(*createReadableTexture(texture)); }

Color getAverageColorOfTexture_HQ(const Texture& texture) {
    const std::vector<Color32>& pixels = texture.pixels();
    Color sum = Color::clear();
    for (const Color32 pixel : pixels) sum = sum + gammaToLinear(toColor(pixel));
    // One black and one white pixel average 0.5 in linear light, which is brighter than 0.5 once
    // back in gamma. The divisor is at least 1, so a texture without pixels doesn't divide by
    // zero. The alpha of the pixels is ignored and the result is opaque.
    return linearToGamma(sum * (1 / static_cast<float>(std::max<std::size_t>(pixels.size(), 1)))).withAlpha(1);
}

Color getAverageHSVColorOfTexture_HQ(const Texture& texture) {
    const std::vector<Color32>& pixels = texture.pixels();
    Hsv sum = {};
    for (const Color32 pixel : pixels) {
        const Hsv hsv = toHsv(gammaToLinear(toColor(pixel)));
        sum = {sum.hue + hsv.hue, sum.saturation + hsv.saturation, sum.value + hsv.value};
    }
    const float share = 1 / static_cast<float>(std::max<std::size_t>(pixels.size(), 1));
    return linearToGamma(fromHsv({sum.hue * share, sum.saturation * share, sum.value * share}));
}

}  // namespace RenderTextureUtils
