// A texture that is drawn into: the screen, views in panels, reflections, post effects. Without a graphics context it
// has its size and plain pixels.
#pragma once
#include <optional>
#include <vector>

#include "engine/graphics/Texture.h"
#include "engine/math/Rect.h"

enum class TargetFormat { color, highRange };  // 8 bits or half floats a channel

struct TargetDescription {
    int width = 512, height = 512;
    int depthBits = 0;  // 0, 16 or 24
    TargetFormat format = TargetFormat::color;
    bool mips = false;
    bool automaticMips = true;  // made anew after each drawing; else by `makeMips` or by drawing into each
    int samples = 1;
    bool cube = false;
    TextureFilter filter = TextureFilter::linear;
    TextureWrap wrap = TextureWrap::clamp;
    bool operator==(const TargetDescription&) const = default;
};

class RenderTarget : public Texture {
public:
    explicit RenderTarget(TargetDescription description);

    const TargetDescription& description() const { return wanted; }
    int mipCount() const;
    // Drawing creates a target when needed, also after its release.
    void create();
    void release() override;
    bool isReleased() const override { return !created; }
    void makeMips();

    unsigned prepare() override;
    bool isCube() const override { return wanted.cube; }

    // For the drawing code: binds one face and mip for drawing, or the picture with one sample a pixel for reading.
    void bindForDrawing(int face = 0, int mip = 0);
    void bindForReading(int face = 0, int mip = 0);
    // Binds the picture with one sample a pixel, for drawing without depth. The samples know nothing of it then, until
    // something covers them.
    void bindPicture();
    bool isAheadOfSamples() const { return ahead; }
    void takePicture(RenderTarget& from);  // of the same size
    // Until the next call all of this leaves the rest as it is; none limits nothing. Parts that don't overlap, in
    // pixels from the lower left corner.
    void limitTo(std::vector<Rect> parts);
    const std::vector<Rect>& limits() const { return changeable; }

private:
    void createObjects();
    void attach(int face, int mip);
    // Joins the samples and makes the mips, once somebody wants to read.
    void finish();
    void copyPicture() const;

    const TargetDescription wanted;
    GpuObject frameBuffer, sampledFrameBuffer, sampledColor, depth;
    std::vector<Rect> changeable;
    bool created = false, unfinished = false;
    bool ahead = false, aheadBeyondLimit = false;
};

// Cuts off what is drawn beyond it; none draws everywhere.
void setScissor(const std::optional<Rect>& part);

// The target that `readPixels` and drawing without a target of its own use; none is the screen.
RenderTarget* activeTarget();
void setActiveTarget(RenderTarget* target);

// The picture that the window shows, or that nobody sees when there is no window.
RenderTarget& screenTarget();
void setScreenTarget(int width, int height, int samples);
