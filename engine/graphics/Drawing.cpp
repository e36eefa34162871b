/*
 * Makes a list of the items that lasts just for this one drawing into the chosen target.
 */
#include "engine/graphics/Drawing.h"

#include "engine/graphics/DrawList.h"

void draw(const DrawView& view, std::span<const DrawItem> items) {
    RenderTarget& target = view.target ? *view.target : activeTarget() ? *activeTarget() : screenTarget();
    DrawList(view, items).drawInto(target, view);
}
