/*
 * Holds the geometry of one cushion face and answers where a ball is nearest to it or touches its
 * edges. The constructor derives the plane, the top and side edges, the corners of the face and a
 * larger box round the cushion behind it, and nothing changes afterwards. A closest point is first
 * sought on the plane; if that falls outside the face, the edges decide. Contact with an edge is
 * worked out from the path of the ball's centre, treating the edge as a line that the centre
 * approaches to within one radius.
 */
#include "game/table/physics/simulation/PoolTableEdgeRect.h"

#include "game/table/physics/simulation/PoolPhysicsConstants.h"

namespace {

// Whether the ray passes the line closely enough, and beside the segment rather than beyond its ends.
bool passesSegment(const FLineSegment& edge, const FRay& ray, Fix64 radius) {
    // This direction is square to both the edge and the ray, so the offset between the two lines
    // measured along it is their shortest distance.
    const FVector3 across = normalize(cross(edge.directionAB, ray.direction));
    if (lengthSquared(project(ray.origin - edge.pointA, across)) > radius * radius) return false;
    // The plane holds the edge and the direction across, so the ray cuts it just where it comes
    // closest to the line of the edge.
    const FPlane plane(edge.pointA, edge.pointB, edge.pointA + across);
    const FVector3 crossing = ray.point(plane.distanceAlong(ray));
    const FVector3 onLine = edge.pointA + project(crossing - edge.pointA, edge.directionAB);
    // A point between the ends is its own closest point. The tolerance is a squared length, so
    // 1e-6 lets the contact lie up to 1 mm beyond an end.
    return lengthSquared(edge.closestPoint(onLine) - onLine) < PoolPhysicsConstants::zeroRange;
}

std::optional<BallContact> contactWithEdge(const FLineSegment& edge, const FRay& ray, const FVector3& later,
                                           Fix64 radius) {
    if (!passesSegment(edge, ray, radius)) return {};
    const auto footOf = [&](const FVector3& p) { return edge.pointA + project(p - edge.pointA, edge.directionAB); };
    const FVector3 footBefore = footOf(ray.origin), footAfter = footOf(later);
    const Fix64 before = distance(ray.origin, footBefore), after = distance(later, footAfter);
    const bool sameSide = dot(ray.origin - footBefore, later - footAfter) >= Fix64::zero;
    // If the path crosses to the other side, the distance falls to zero and grows again, so both
    // parts add up: 0.10 before and 0.02 after make 0.08 on the same side, but 0.12 across.
    const Fix64 approach = sameSide ? before - after : before + after, travel = distance(ray.origin, later);
    // Without any travel the huge rate leaves the ball practically at the ray's origin and avoids
    // a division by zero.
    const Fix64 approachPerMetre = travel > Fix64::zero ? approach / travel : Fix64::maxValue;
    if (approachPerMetre == Fix64::zero) return {};  // the ball moves along the edge
    // The distance is taken to shrink evenly along the path. From 0.10 at a rate of 0.5 per metre,
    // a ball of radius 0.035 touches after (0.10 - 0.035) / 0.5 = 0.13 m.
    const FVector3 ballPosition = ray.origin + (before - radius) / approachPerMetre * ray.direction;
    return BallContact{ballPosition, footOf(ballPosition)};
}

}  // namespace

// Swapping start and end would turn the plane's normal round, and with it the side that counts as
// behind the face. The corners are computed from the side edges, so those must stay declared
// before them.
PoolTableEdgeRect::PoolTableEdgeRect(const PoolTableEdge& edge, Fix64 edgeHeight, Fix64 pocketRadius)
    : railId(edge.railId),
      plane(edge.start, edge.start + FVector3::up, edge.end),
      top(edge.start, edge.end),
      side1(edge.start, edge.start - FVector3::up * edgeHeight),
      side2(edge.end, edge.end - FVector3::up * edgeHeight),
      low(min(min(side1.pointA, side1.pointB), min(side2.pointA, side2.pointB))),
      high(max(max(side1.pointA, side1.pointB), max(side2.pointA, side2.pointB))) {
    const FBounds bounds = boundsOfCushion(edgeHeight, pocketRadius * Fix64::two);
    boundsLow = bounds.min();
    boundsHigh = bounds.max();
}

FBounds PoolTableEdgeRect::boundsOfCushion(Fix64 height, Fix64 width) const {
    const FVector3 &o = side1.pointA, &e = side2.pointA;
    // The cushion is taken as deep as the face is long, up to the given width: with 0.12 a face of
    // 0.05 gets 0.05, and one of 1 m gets 0.12.
    const Fix64 depth = lengthSquared(o - e) < width * width ? length(o - e) : width;
    const FVector3 back = plane.normal * depth;
    FVector3 lowest = o, highest = o;
    for (const FVector3& corner : {o, e, side1.pointB, side2.pointB}) {
        lowest = min(lowest, min(corner, corner - back));
        highest = max(highest, max(corner, corner - back));
    }
    const FVector3 center = (o + e) * Fix64::half - back * Fix64::half - FVector3::up * height * Fix64::half;
    // The centre lies half the depth behind the face and half the height below its top. The factor
    // adds 2.5 percent of the size on each side.
    return {center, (highest - lowest) * Fix64(1.05F)};
}

// Tests the box between the corners, which matches the face only for points on its plane, as
// closestPoint passes them. Beside a slanting face the box also holds points off it.
bool PoolTableEdgeRect::contains(const FVector3& p) const {
    return low.x <= p.x && p.x <= high.x && low.y <= p.y && p.y <= high.y && low.z <= p.z && p.z <= high.z;
}

FVector3 PoolTableEdgeRect::closestPoint(const FVector3& position) const {
    const FVector3 onPlane = plane.closestPoint(position);
    return contains(onPlane) ? onPlane : closestPointOnEdges(position, onPlane);
}

FVector3 PoolTableEdgeRect::closestPointOnEdges(const FVector3& point) const {
    return closestPointOnEdges(point, plane.closestPoint(point));
}

FVector3 PoolTableEdgeRect::closestPointOnEdges(const FVector3& point, const FVector3& pointOnPlane) const {
    FVector3 closest = top.closestPoint(pointOnPlane);
    for (const FLineSegment* side : {&side1, &side2}) {
        const FVector3 candidate = side->closestPoint(pointOnPlane);
        // Distances are measured from the real point, not from its foot on the plane. On a tie the
        // earlier edge stays, the top before the sides.
        if (lengthSquared(candidate - point) < lengthSquared(closest - point)) closest = candidate;
    }
    return closest;
}

std::optional<BallContact> PoolTableEdgeRect::contactWithEdges(const FRay& ray, const FVector3& later,
                                                               Fix64 radius) const {
    // The edges are asked in this fixed order, and the first one with a contact is taken.
    for (const FLineSegment* edge : {&top, &side1, &side2})
        if (const auto contact = contactWithEdge(*edge, ray, later, radius)) return contact;
    return {};
}
