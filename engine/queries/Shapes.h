// The geometry behind ray casts, sphere casts and overlap tests.
#pragma once
#include "engine/math/Quat.h"
#include "engine/math/Ray.h"

struct Sphere {
    Vec3 center;
    float radius = 0;
};

struct Capsule {
    Vec3 a, b;  // the middles of its round ends
    float radius = 0;
};

struct OrientedBox {
    Vec3 center;
    Quat rotation;
    Vec3 extents;  // half its size
};

// Where a moving sphere first touches a shape. All zero when it doesn't.
struct Contact {
    bool hit = false;
    Vec3 point;          // on the shape's surface
    Vec3 normal;         // out of the shape; the sphere's middle is then at point + normal * radius
    float distance = 0;  // the way of the sphere's middle
    explicit operator bool() const { return hit; }
};

// Sweeps a sphere along the ray; radius 0 is a ray cast. A shape that it touches or overlaps at its start is not
// reported: balls at rest beside each other don't hold each other up.
Contact cast(const Ray& ray, float radius, float maxDistance, const Sphere& shape);
Contact cast(const Ray& ray, float radius, float maxDistance, const Capsule& shape);
Contact cast(const Ray& ray, float radius, float maxDistance, const OrientedBox& shape);

// Touching is no overlap.
bool overlaps(const Sphere& a, const Sphere& b);
bool overlaps(const Sphere& a, const Capsule& b);
bool overlaps(const Sphere& a, const OrientedBox& b);
bool overlaps(const Capsule& a, const Sphere& b);
bool overlaps(const Capsule& a, const Capsule& b);
bool overlaps(const Capsule& a, const OrientedBox& b);
