// Draws the screen from several views that lie one over the other, each of them in every frame, and spares the work
// wherever nothing has changed since the last one.
#pragma once
#include <functional>
#include <vector>

#include "engine/graphics/Drawing.h"

class StillPicture;

// The next view, in front of the others. `still` belongs to it alone. `tellShaders` says anew what they must know of it
// and may have heard of another one since.
void addToScreen(const DrawView& view, std::vector<DrawItem> items, StillPicture& still,
                 std::function<void()> tellShaders = {});
void paintScreen();
// What the last call has drawn anew, in pixels from the lower left corner.
std::span<const Rect> screenChanges();
