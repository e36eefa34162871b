// Where a ball on its way first touches a cushion, the cloth or a pocket's circle.
#pragma once
#include <vector>

#include "game/table/physics/simulation/PoolBallPhysicsBody.h"
#include "game/table/physics/simulation/PoolTableEdgeRect.h"

struct SphereHit {
    FVector3 ballPosition, contactPoint;
    FVector3 normal;  // from the contact point to the ball
};

// The bounds of a ball that moves from `start` to `end`.
FBounds boundsOfSweep(const FVector3& start, const FVector3& end, Fix64 radius);
// The caller has seen that the bounds of the sweep and of the cushion meet.
std::optional<SphereHit> sweepAgainstRect(const PoolTableEdgeRect& rect, Fix64 radius, const FVector3& start,
                                          const FVector3& end);
// The ball's centre when it first touched the cloth during the last `stepSize` seconds.
FVector3 positionOnReachingCloth(const PoolBallPhysicsBody& ball, Fix64 stepSize);
// Where the line enters the circle, seen from above; it may lie before `start` or beyond `end`.
std::optional<FVector3> entryIntoCircle(const FVector3& start, const FVector3& end, const FVector3& center,
                                        Fix64 radius);
// Seen from above. The last point isn't joined to the first.
bool isInPolygon(const FVector3& point, const std::vector<FVector3>& polygon);
