// A half-line from a point.
#pragma once
#include "game/table/physics/numbers/FVector3.h"

// Brings the direction to unit length, so that point(distance) lies just that far from the origin.
struct FRay {
    FVector3 origin, direction;

    FRay(const FVector3& origin, const FVector3& direction) : origin(origin), direction(normalize(direction)) {}
    FVector3 point(Fix64 distance) const { return origin + direction * distance; }
};
