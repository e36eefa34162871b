// One cushion face: the upright rectangle below a piece of the cushion line.
#pragma once
#include <optional>

#include "game/table/physics/numbers/FBounds.h"
#include "game/table/physics/numbers/FLineSegment.h"
#include "game/table/physics/numbers/FPlane.h"

// One straight piece of the cushion line. Rail i runs from pocket i to the next one.
struct PoolTableEdge {
    FVector3 start, end;
    int railId = 0;
};

struct BallContact {
    FVector3 ballPosition, contactPoint;
};

class PoolTableEdgeRect {
public:
    PoolTableEdgeRect(const PoolTableEdge& edge, Fix64 edgeHeight, Fix64 pocketRadius);

    const int railId;
    const FPlane plane;  // its normal points to the table's middle
    const FLineSegment top, side1, side2;

    // Whether a box between these corners meets that of the cushion behind the face, which is a little larger than it.
    bool boundsMeet(const FVector3& lowest, const FVector3& highest) const {
        return boundsLow.x <= highest.x && boundsHigh.x >= lowest.x && boundsLow.z <= highest.z &&
               boundsHigh.z >= lowest.z && boundsLow.y <= highest.y && boundsHigh.y >= lowest.y;
    }
    bool contains(const FVector3& point) const;
    FVector3 closestPoint(const FVector3& position) const;
    // The bottom edge never counts: the cloth is in the way.
    FVector3 closestPointOnEdges(const FVector3& point) const;
    // Where a ball that moves along the ray touches one of the edges first; `later` is a further point of its path.
    std::optional<BallContact> contactWithEdges(const FRay& ray, const FVector3& later, Fix64 radius) const;

private:
    FVector3 closestPointOnEdges(const FVector3& point, const FVector3& pointOnPlane) const;
    FBounds boundsOfCushion(Fix64 height, Fix64 width) const;

    const FVector3 low, high;  // opposite corners of the face
    FVector3 boundsLow, boundsHigh;
};
