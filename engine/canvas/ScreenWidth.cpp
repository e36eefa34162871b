/*
 * Holds a rectangle at the full width of the screen by asking for a new layout whenever the pixel
 * width differs from the one last laid out.
 */
#include "engine/canvas/ScreenWidth.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Role.h"
#include "engine/graphics/Screen.h"
#include "engine/types/TypeDescription.h"

void ScreenWidth::describe(TypeDescription<ScreenWidth>& type) { type.name("ScreenWidth").base<Component>(); }

void ScreenWidth::onFrame() {
    if (Screen::size().x != knownWidth) markLayoutDirty(object());
}

void ScreenWidth::setLayout(Axis axis) {
    auto* const place = roleOf<RectTransform>(transform());
    const Canvas* const canvas = getComponentInParent<Canvas>();
    if (!place || !canvas || axis != Axis::horizontal) return;
    knownWidth = Screen::size().x;
    // With both anchors at one point the size delta is the whole width: 1920 pixels at scale 1.5
    // give 1280.
    place->setAnchorMin({0.5f, place->anchorMin().y});
    place->setAnchorMax({0.5f, place->anchorMax().y});
    place->setSizeDelta({knownWidth / canvas->scaleFactor(), place->sizeDelta().y});
}
