// A half-line, and what hitting something with it tells.
#pragma once
#include "engine/math/Vec.h"

struct Ray {
    Vec3 origin;
    Vec3 direction = Vec3::forward();  // of length 1, or zero

    Ray() = default;
    Ray(Vec3 from, Vec3 towards) : origin(from), direction(normalize(towards)) {}
    Vec3 at(float distance) const { return origin + direction * distance; }
};

struct RayHit {
    bool hit = false;
    float distance = 0;
    explicit operator bool() const { return hit; }
};
