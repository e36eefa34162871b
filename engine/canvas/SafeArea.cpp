/*
 * Keeps an object within the screen's safe area and a column's width: onFrame asks for a new
 * layout when the area has changed, and setLayout sets both axes in the horizontal pass.
 */
#include "engine/canvas/SafeArea.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Role.h"
#include "engine/graphics/Screen.h"
#include "engine/types/TypeDescription.h"

void SafeArea::describe(TypeDescription<SafeArea>& type) {
    type.name("SafeArea").base<Component>().field("top", &SafeArea::top).field("bottom", &SafeArea::bottom);
}

void SafeArea::onFrame() {
    if (Screen::safeArea() != knownArea) markLayoutDirty(object());
}

void SafeArea::setLayout(Axis axis) {
    auto* const place = roleOf<RectTransform>(transform());
    const Canvas* const canvas = getComponentInParent<Canvas>();
    if (!place || !canvas || axis != Axis::horizontal) return;
    knownArea = Screen::safeArea();
    const float unit = canvas->scaleFactor();
    // Stretched over the whole parent first, so that rect() gives the parent's size below.
    place->setAnchorMin({0, 0});
    place->setAnchorMax({1, 1});
    place->setSizeDelta({});
    // One inside another finds its parent narrowed already.
    const Vec2 spared = (Screen::size() / unit - place->rect().size()) / 2;
    const bool isWhole = spared.y < 0.5f;
    const Vec2 low = knownArea.min() / unit, high = (Screen::size() - knownArea.max()) / unit;
    // The largest need of either side serves both, which keeps the content centred. If the parent
    // already spares 20, an inset of 30 adds 10.
    const float side = std::max({0.f, low.x - spared.x, high.x - spared.x, (place->rect().width - columnWidth) / 2});
    place->setOffsetMin({side, bottom && isWhole ? low.y : 0});
    place->setOffsetMax({-side, top && isWhole ? -high.y : 0});
}
