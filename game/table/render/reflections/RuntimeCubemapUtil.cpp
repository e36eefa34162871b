/*
 * Fills a cube texture with the view from one place and makes blurred copies of such a texture.
 * The surroundings are drawn side by side through a temporary camera and a flat target, then
 * copied to the faces. The blur works on one mip level at a time and goes over the six faces with
 * the given material, whose properties it changes.
 */
#include "game/table/render/reflections/RuntimeCubemapUtil.h"

#include "engine/graphics/Camera.h"
#include "engine/graphics/Passes.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"

namespace RuntimeCubemapUtil {

void renderSurroundings(Vec3 place, LayerMask layers, RenderTarget& cube) {
    // +X -X +Y -Y +Z -Z. Cube faces are stored upside down.
    struct Side {
        Vec3 forward, up;
    };
    // The sides facing up and down need another up vector, since one parallel to the view
    // direction would leave the rotation undefined.
    const Side sides[] = {{Vec3::right(), Vec3::up()},    {-Vec3::right(), Vec3::up()},
                          {Vec3::up(), -Vec3::forward()}, {-Vec3::up(), Vec3::forward()},
                          {Vec3::forward(), Vec3::up()},  {-Vec3::forward(), Vec3::up()}};
    Object& eye = *createObject("Surroundings");
    auto& camera = eye.addComponent<Camera>();
    camera.setEnabled(false);
    // Six square views of 90 degrees meet at their edges without gap or overlap.
    camera.fieldOfView = 90;
    camera.nearClip = 0.05f;
    camera.farClip = 50;
    camera.cullingMask = layers;
    camera.background = Color::black();
    camera.target = temporaryTarget({.width = cube.width(), .height = cube.height(), .depthBits = 16});
    for (int face = 0; face < 6; ++face) {
        eye.transform().setPosition(place);
        eye.transform().setRotation(lookRotation(sides[face].forward, sides[face].up));
        camera.renderOnce();
        // The swapped v range, from 1 to 0, turns the picture over for the cube.
        blit(*camera.target, &cube, nullptr, 0, {.face = face, .uvMin = {0, 1}, .uvMax = {1, 0}});
    }
    releaseTemporary(std::move(camera.target));
    destroy(&eye);
}

void applySpecularBlurToSingleMip(const RenderTarget& input, RenderTarget& output, Material& blur, int mipLevel) {
    static const PropertyId face = propertyId("_Face"), level = propertyId("_Level"), spread = propertyId("_Spread");
    const auto mips = static_cast<float>(output.mipCount()), mip = static_cast<float>(mipLevel);
    if (mipLevel >= output.mipCount()) return;
    // Reads coarser copies the wider the blur, so that few samples do.
    blur.setFloat(level, mipLevel == 0 ? 0 : std::max(0.0f, mip - 1));
    // With 8 mips, mip 4 gets 4 / 8 * 0.9 = 0.45 and reads level 3. Mip 0 gets no spread, and the
    // last stays below 0.9.
    blur.setFloat(spread, mip / mips * 0.9f);
    for (int i = 0; i < 6; ++i) {
        blur.setInt(face, i);
        blit(input, &output, &blur, 0, {.face = i, .mip = mipLevel});
    }
}

void applySpecularBlurToAllMips(const RenderTarget& input, RenderTarget& output, Material& blur) {
    for (int mip = 0; mip < output.mipCount(); ++mip) applySpecularBlurToSingleMip(input, output, blur, mip);
}

}  // namespace RuntimeCubemapUtil
