// The picture of a view in which nothing changes: it is kept and shown again, which spares a processor that draws most
// of its work.
#pragma once
#include <cstddef>
#include <memory>

#include "engine/graphics/RenderTarget.h"

class StillPicture {
public:
    // Once a frame, with a number that changes with whatever is seen. True once it has stayed the same for a while.
    bool isStill(std::size_t look);
    // One that has the view's size. It has to be drawn when `isDrawn` says no.
    const std::shared_ptr<RenderTarget>& pictureFor(const RenderTarget& view);
    bool isDrawn = false;

private:
    std::size_t lastLook = 0;
    int stillFrames = 0;
    std::shared_ptr<RenderTarget> picture;
};
