// While canvases stand still their picture is kept and laid over the scene in one call, which spares the software
// renderer all their layers.
#pragma once
#include <cstddef>
#include <memory>
#include <optional>
#include <vector>

#include "engine/graphics/Drawing.h"

class StillPicture {
public:
    StillPicture();

    // Once a frame, with all that a view draws over its whole target. `signature` changes with whatever the items show;
    // there is none for items that may change unnoticed.
    void standInFor(std::vector<DrawItem>& items, const DrawView& view, std::optional<std::size_t> signature);

private:
    void keep(std::span<const DrawItem> items, DrawView view);

    Mesh wholeView;
    Material material;
    std::shared_ptr<RenderTarget> picture;
    std::optional<std::size_t> known;
    int stillFrames = 0;
};
