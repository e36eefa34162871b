// An upright rectangle: its lower left corner and its size.
#pragma once
#include "engine/math/Vec.h"

struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    static constexpr Rect fromMinMax(Vec2 min, Vec2 max) { return {min.x, min.y, max.x - min.x, max.y - min.y}; }

    constexpr Vec2 min() const { return {x, y}; }
    constexpr Vec2 max() const { return {x + width, y + height}; }
    constexpr Vec2 size() const { return {width, height}; }
    constexpr Vec2 center() const { return {x + width / 2, y + height / 2}; }
    // From (0, 0) at the lower left corner to (1, 1) at the upper right one.
    constexpr Vec2 pointAt(Vec2 share) const { return {x + width * share.x, y + height * share.y}; }

    // The left and lower edges belong to it, the others to its neighbours.
    constexpr bool contains(Vec2 p) const { return p.x >= x && p.x < x + width && p.y >= y && p.y < y + height; }
    constexpr bool overlaps(const Rect& o) const {
        return o.x < x + width && x < o.x + o.width && o.y < y + height && y < o.y + o.height;
    }
    constexpr bool operator==(const Rect&) const = default;
};

// Without size where they have none in common.
constexpr Rect overlapOf(Rect a, Rect b) {
    const Vec2 low = max(a.min(), b.min());
    return Rect::fromMinMax(low, max(low, min(a.max(), b.max())));
}
constexpr Rect aroundBoth(Rect a, Rect b) { return Rect::fromMinMax(min(a.min(), b.min()), max(a.max(), b.max())); }
