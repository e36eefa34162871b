// Short ways to rectangles, for code that works along either axis.
#pragma once
#include "engine/canvas/Role.h"
#include "engine/scene/RectTransform.h"

// None for an object that is no rectangle.
inline RectTransform* rectOf(const Object& object) { return roleOf<RectTransform>(object.transform()); }
// Throws for one that isn't.
RectTransform& rectOf(const Component& component);
inline RectTransform* parentRectOf(const Object& object) {
    return object.parent() ? rectOf(*object.parent()) : nullptr;
}

void describe(EnumDescription<Axis>& type);

constexpr Axis across(Axis axis) { return axis == Axis::horizontal ? Axis::vertical : Axis::horizontal; }
constexpr float along(Vec2 vector, Axis axis) { return axis == Axis::horizontal ? vector.x : vector.y; }
constexpr Vec2 withAlong(Vec2 vector, Axis axis, float value) {
    return axis == Axis::horizontal ? Vec2{value, vector.y} : Vec2{vector.x, value};
}
inline float lengthOf(const RectTransform& place, Axis axis) { return along(place.rect().size(), axis); }
// Where rows and columns begin.
constexpr Edge startEdge(Axis axis) { return axis == Axis::horizontal ? Edge::left : Edge::top; }

// Makes it as long as its parent along the axis, less these margins at the left or top and at the right or bottom.
void stretch(RectTransform& place, Axis axis, float start = 0, float end = 0);
// Its rectangle in the coordinates of an ancestor, also while that is scaled to nothing. Turns don't count.
Rect rectIn(const RectTransform& place, const RectTransform& ancestor);
