// An upright box around something: its middle and half its size.
#pragma once
#include "engine/math/Ray.h"

struct Bounds {
    Vec3 center, extents;

    static Bounds fromMinMax(Vec3 min, Vec3 max) { return {(min + max) * 0.5f, (max - min) * 0.5f}; }

    Vec3 min() const { return center - extents; }
    Vec3 max() const { return center + extents; }
    Vec3 size() const { return extents * 2; }

    // The distance to where the ray enters: negative, and a hit, from inside; 0 for a miss.
    RayHit rayCast(const Ray& ray) const;
    bool contains(Vec3 p) const;  // the faces belong to it
    bool overlaps(const Bounds& other) const;
    Vec3 closestPoint(Vec3 p) const { return ::max(min(), ::min(max(), p)); }
    float squaredDistance(Vec3 p) const { return squaredLength(p - closestPoint(p)); }

    void include(Vec3 p);
    void include(const Bounds& other);

    bool operator==(const Bounds&) const = default;
};
