// An endless plane: the points where normal . p + distance = 0.
#pragma once
#include <array>

#include "engine/math/Ray.h"

struct Bounds;
struct Matrix4;

struct Plane {
    Vec3 normal = Vec3::up();  // of length 1
    float distance = 0;

    static Plane through(Vec3 point, Vec3 normal);
    // The corners run clockwise for whoever looks against the normal.
    static Plane through(Vec3 a, Vec3 b, Vec3 c);

    // Parallel to the plane: no hit, distance 0. Away from it: no hit, the distance is negative.
    RayHit rayCast(const Ray& ray) const;
    float signedDistance(Vec3 p) const { return dot(normal, p) + distance; }  // positive on the normal's side
    Vec3 closestPoint(Vec3 p) const { return p - normal * signedDistance(p); }
    Plane flipped() const { return {-normal, -distance}; }
};

// Left, right, down, up, near, far, with their normals inward.
using FrustumPlanes = std::array<Plane, 6>;
FrustumPlanes frustumPlanes(const Matrix4& worldToClip);
// May also say yes for a box just outside an edge of the frustum.
bool overlaps(const FrustumPlanes& planes, const Bounds& box);
