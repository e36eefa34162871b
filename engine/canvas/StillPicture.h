// Draws the overlay canvases. While they stand still it keeps their picture and lays that over the scene in one call,
// which spares the software renderer all their layers.
#pragma once
#include <cstddef>
#include <memory>
#include <optional>

#include "engine/graphics/Drawing.h"

class StillPicture {
public:
    // `signature` changes with whatever the items show; there is none for items that may change unnoticed.
    void show(DrawView view, std::span<const DrawItem> items, std::optional<std::size_t> signature);

private:
    void keep(DrawView view, std::span<const DrawItem> items);

    std::shared_ptr<RenderTarget> picture;
    std::optional<std::size_t> known;
    int stillFrames = 0;
};
