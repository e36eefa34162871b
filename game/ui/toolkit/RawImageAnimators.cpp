/*
 * Two controllers that move an image's UV rectangle, one by copying its fields when they change,
 * the other by adding up time. Both also offer values to a pool through `getPoolValue`, and write
 * to the image themselves only while `useOldAnimationMethod` holds.
 */
#include "game/ui/toolkit/RawImageAnimators.h"

#include "engine/async/Clock.h"
#include "engine/canvas/Image.h"
#include "engine/types/TypeDescription.h"

void RawImageUVScroller::describe(TypeDescription<RawImageUVScroller>& type) {
    type.name("RawImageUVScroller")
        .base<BasePooledUIShaderAnimationController>()
        .field("rawImage", &RawImageUVScroller::rawImage)
        .field("xScrollAmount", &RawImageUVScroller::xScrollAmount)
        .field("yScrollAmount", &RawImageUVScroller::yScrollAmount)
        .field("tileWidth", &RawImageUVScroller::tileWidth)
        .field("tileHeight", &RawImageUVScroller::tileHeight);
}

void RawImageUVScroller::onFrame() {
    const Vec4 wanted = getPoolValue(PooledShaderValueType::UV);
    // Leaves the image alone on frames in which none of the four fields has changed.
    if (wanted == applied) return;
    applied = wanted;
    if (rawImage && useOldAnimationMethod()) rawImage->setUvRect({wanted.x, wanted.y, wanted.z, wanted.w});
}

void RawImageUVAnimator::describe(TypeDescription<RawImageUVAnimator>& type) {
    type.name("RawImageUVAnimator")
        .base<BasePooledUIShaderAnimationController>()
        .field("uvAnimationRate", &RawImageUVAnimator::uvAnimationRate);
}

void RawImageUVAnimator::onWake() { image = getComponent<RawImage>(); }

Vec4 RawImageUVAnimator::getPoolValue(PooledShaderValueType) const {
    const Rect part = image ? image->uvRect() : Rect();
    return {part.width, part.height, uvOffset.x, uvOffset.y};
}

void RawImageUVAnimator::onLate() {
    // Counts on even while the image is disabled, so the pooled value keeps moving. A rate of 0.5
    // adds 0.01 in a frame of 0.02 seconds.
    uvOffset += uvAnimationRate * gameClock().deltaTime();
    if (!image || !image->enabled() || !useOldAnimationMethod()) return;
    const Rect part = image->uvRect();
    image->setUvRect({uvOffset.x, uvOffset.y, part.width, part.height});
}
