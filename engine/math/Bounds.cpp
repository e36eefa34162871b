/*
 * Answers ray, containment and overlap questions about an axis-aligned box, and grows it, by
 * working out its low and high corners anew from middle and half size on each call.
 */
#include "engine/math/Bounds.h"

#include <limits>
#include <utility>

RayHit Bounds::rayCast(const Ray& ray) const {
    if (ray.direction == Vec3()) return {};
    // Corners relative to the ray's origin, so each division by the direction gives a distance
    // counted in lengths of the direction.
    const Vec3 low = min() - ray.origin, high = max() - ray.origin;
    float enter = -std::numeric_limits<float>::infinity(), leave = -enter;
    const auto cut = [&](float from, float to, float direction) {
        // Parallel to these two faces there is nothing to divide by: the ray misses unless it
        // starts between them.
        if (direction == 0) return from <= 0 && to >= 0;
        from /= direction;
        to /= direction;
        if (direction < 0) std::swap(from, to);
        if (from > enter) enter = from;
        if (to < leave) leave = to;
        return true;
    };
    // From x = -3 towards +x, a box from -1 to 1 gives enter 2 and leave 4. A negative leave means
    // the box lies behind.
    const bool hit = cut(low.x, high.x, ray.direction.x) && cut(low.y, high.y, ray.direction.y) &&
                     cut(low.z, high.z, ray.direction.z) && enter <= leave && leave >= 0;
    return hit ? RayHit{true, enter} : RayHit();
}

bool Bounds::contains(Vec3 p) const {
    const Vec3 low = min(), high = max();
    return p.x >= low.x && p.x <= high.x && p.y >= low.y && p.y <= high.y && p.z >= low.z && p.z <= high.z;
}

bool Bounds::overlaps(const Bounds& other) const {
    const Vec3 low = min(), high = max(), otherLow = other.min(), otherHigh = other.max();
    return low.x <= otherHigh.x && high.x >= otherLow.x && low.y <= otherHigh.y && high.y >= otherLow.y &&
           low.z <= otherHigh.z && high.z >= otherLow.z;
}

void Bounds::include(Vec3 p) { *this = fromMinMax(::min(min(), p), ::max(max(), p)); }
void Bounds::include(const Bounds& other) { *this = fromMinMax(::min(min(), other.min()), ::max(max(), other.max())); }
