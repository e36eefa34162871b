// Two ways of moving the picture of a `RawImage` over its rectangle.
#pragma once
#include "game/ui/toolkit/ShaderAnimationPool.h"

class RawImage;

// Follows values that animations change.
class RawImageUVScroller : public BasePooledUIShaderAnimationController {
public:
    static void describe(TypeDescription<RawImageUVScroller>& type);
    Ref<RawImage> rawImage;
    float xScrollAmount = 0, yScrollAmount = 0, tileWidth = 1, tileHeight = 1;
    Vec4 getPoolValue(PooledShaderValueType) const override {
        return {xScrollAmount, yScrollAmount, tileWidth, tileHeight};
    }

protected:
    void onFrame() override;

private:
    Vec4 applied;
};

// Moves on evenly.
class RawImageUVAnimator : public BasePooledUIShaderAnimationController {
public:
    static void describe(TypeDescription<RawImageUVAnimator>& type);
    Vec2 uvAnimationRate{1, 0};  // widths and heights a second
    Vec4 getPoolValue(PooledShaderValueType type) const override;

protected:
    void onWake() override;
    void onLate() override;

private:
    Ref<RawImage> image;
    Vec2 uvOffset;
};
