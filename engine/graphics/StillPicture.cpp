/*
 * Counts for how many frames a view's number has stayed the same, and holds a render target of the
 * view's size.
 */
#include "engine/graphics/StillPicture.h"

#include <algorithm>
#include <utility>

bool StillPicture::isStill(std::size_t look) {
    constexpr int framesBeforeKeeping = 2;
    const bool isSame = std::exchange(lastLook, look) == look;
    isDrawn &= isSame;
    // The numbers 5, 7, 7, 7 count 0, 0, 1, 2: only the third 7 returns true.
    stillFrames = isSame ? std::min(stillFrames + 1, framesBeforeKeeping) : 0;
    return stillFrames == framesBeforeKeeping;
}

const std::shared_ptr<RenderTarget>& StillPicture::pictureFor(const RenderTarget& view) {
    const TargetDescription wanted{.width = view.width(), .height = view.height(), .filter = TextureFilter::nearest};
    if (!picture || picture->description() != wanted) picture = std::make_shared<RenderTarget>(wanted);
    return picture;
}
