// A plane: the points p with dot(normal, p) + distance = 0.
#pragma once
#include "game/table/physics/numbers/FRay.h"

struct FPlane {
    FVector3 normal;
    Fix64 distance;

    FPlane() = default;
    FPlane(const FVector3& normal, const FVector3& point)
        : normal(normalize(normal)), distance(-dot(this->normal, point)) {}
    FPlane(const FVector3& a, const FVector3& b, const FVector3& c) : FPlane(cross(b - a, c - a), a) {}

    // Negative behind the plane.
    Fix64 distanceTo(const FVector3& p) const { return dot(normal, p) + distance; }
    bool isInFront(const FVector3& p) const { return distanceTo(p) > Fix64::zero; }
    FVector3 closestPoint(const FVector3& p) const { return p - normal * distanceTo(p); }

    // How far along the ray the plane lies: negative behind the origin, 0 for a parallel ray.
    Fix64 distanceAlong(const FRay& ray) const {
        const Fix64 approach = dot(ray.direction, normal);
        if (approach == Fix64::zero) return {};
        return (-dot(ray.origin, normal) - distance) / approach;
    }
};
