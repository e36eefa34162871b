/*
 * Finds the rectangles of components, stretches them along an axis and measures them in an
 * ancestor's coordinates.
 */
#include "engine/canvas/Rects.h"

#include "engine/base/Exception.h"

RectTransform& rectOf(const Component& component) {
    if (RectTransform* const place = rectOf(component.object())) return *place;
    throw Exception(component.object().name + " is no rectangle");
}

void stretch(RectTransform& place, Axis axis, float start, float end) {
    const bool isRow = axis == Axis::horizontal;
    place.setAnchorMin(withAlong(place.anchorMin(), axis, 0));
    place.setAnchorMax(withAlong(place.anchorMax(), axis, 1));
    // y points up, so the end is the low side of a column: margins of 10 and 20 give offsets of 20
    // and -10.
    place.setOffsetMin(withAlong(place.offsetMin(), axis, isRow ? start : end));
    place.setOffsetMax(withAlong(place.offsetMax(), axis, isRow ? -end : -start));
}

Rect rectIn(const RectTransform& place, const RectTransform& ancestor) {
    Vec2 low = place.rect().min(), high = place.rect().max();
    // Multiplies upwards instead of inverting the ancestor, so a scale of zero does no harm.
    for (const Object* at = &place.object(); at && at != &ancestor.object(); at = at->parent()) {
        const Vec2 position = xy(at->transform().localPosition()), size = xy(at->transform().localScale());
        low = position + scale(low, size);
        high = position + scale(high, size);
    }
    return Rect::fromMinMax(low, high);
}
