/*
 * Builds planes, finds where rays meet them, and takes a clip matrix apart into six planes that
 * boxes are then tested against.
 */
#include "engine/math/Plane.h"

#include <cmath>

#include "engine/math/Bounds.h"
#include "engine/math/Matrix4.h"
#include "engine/math/Numbers.h"

Plane Plane::through(Vec3 point, Vec3 normal) {
    const Vec3 n = normalize(normal);
    return {n, -dot(n, point)};
}

Plane Plane::through(Vec3 a, Vec3 b, Vec3 c) { return through(a, cross(b - a, c - a)); }

RayHit Plane::rayCast(const Ray& ray) const {
    const float approach = dot(ray.direction, normal);
    if (approximately(approach, 0)) return {};
    // Solves normal . (origin + direction * way) + distance = 0. From 5 above the floor straight
    // down, way is -5 / -1 = 5.
    const float way = (-dot(ray.origin, normal) - distance) / approach;
    return {way > 0, way};
}

FrustumPlanes frustumPlanes(const Matrix4& worldToClip) {
    // The transpose makes rows readable as columns. A point is inside where -w <= x <= w, so w + x
    // and w - x are already planes.
    const auto& [x, y, z, w] = transpose(worldToClip).columns;
    const auto plane = [](Vec4 v) {
        const Vec3 normal{v.x, v.y, v.z};
        const float size = length(normal);
        return Plane{normal / size, v.w / size};
    };
    return {plane(w + x), plane(w - x), plane(w + y), plane(w - y), plane(w + z), plane(w - z)};
}

bool overlaps(const FrustumPlanes& planes, const Bounds& box) {
    for (const Plane& plane : planes) {
        const Vec3 n = plane.normal;
        // How far the box reaches from its centre along the normal. Only a box wholly behind one
        // plane is turned away.
        const float reach =
            std::fabs(n.x) * box.extents.x + std::fabs(n.y) * box.extents.y + std::fabs(n.z) * box.extents.z;
        if (plane.signedDistance(box.center) + reach < 0) return false;
    }
    return true;
}
