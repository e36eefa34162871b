// Whole pictures at once: copies, post effects, reading back.
#pragma once
#include "engine/graphics/Drawing.h"

// Targets for a moment, kept for the next who asks for the same description.
std::shared_ptr<RenderTarget> temporaryTarget(const TargetDescription& description);
void releaseTemporary(std::shared_ptr<RenderTarget> target);
void dropSpareTargets();  // nobody will ask for them soon; frees what finished drawings still hold, too

// Draws `from` over all of `to`, or of the screen, with a pass of the material, which finds it as "_MainTex". Without a
// material it is copied.
void blit(const Texture& from, RenderTarget* to, const Material* material = nullptr, int pass = 0);
// Into one face and mip, with texture coordinates of its own for the lower left and the upper right corner.
struct BlitPlace {
    int face = 0, mip = 0;
    Vec2 uvMin = {0, 0}, uvMax = {1, 1};
};
void blit(const Texture& from, RenderTarget* to, const Material* material, int pass, const BlitPlace& place);

// A part of the active target, in pixels from the lower left corner.
std::shared_ptr<Texture> readPixels(Rect area);
std::shared_ptr<Texture> readPixels(RenderTarget& target, int face = 0, int mip = 0);
std::shared_ptr<Texture> captureScreen();
Color averageColor(const Texture& texture);
