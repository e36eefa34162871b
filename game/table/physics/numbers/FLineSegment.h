// The straight line between two points.
#pragma once
#include "game/table/physics/numbers/FVector3.h"

// Finds the point of a segment nearest to a given one by projecting onto its line, and takes an
// end when the foot lies outside.
struct FLineSegment {
    FVector3 pointA, pointB, directionAB;

    FLineSegment(const FVector3& a, const FVector3& b) : pointA(a), pointB(b), directionAB(normalize(b - a)) {}

    FVector3 closestPoint(const FVector3& point) const {
        return closestPoint(pointA, pointB, directionAB, directionAB, point);
    }
    static FVector3 closestPoint(const FVector3& a, const FVector3& b, const FVector3& point) {
        return closestPoint(a, b, normalize(b - a), b - a, point);
    }

private:
    static FVector3 closestPoint(const FVector3& a, const FVector3& b, const FVector3& direction, const FVector3& ahead,
                                 const FVector3& point) {
        // With ends (0,0,0) and (2,0,0), the point (3,1,0) has its foot at (3,0,0): 9 exceeds 4,
        // so b is nearest. Equal ends give a zero direction and end at a.
        const FVector3 foot = a + project(point - a, direction), fromA = foot - a;
        if (dot(fromA, ahead) <= Fix64::zero) return a;
        return lengthSquared(fromA) <= lengthSquared(b - a) ? foot : b;
    }
};
