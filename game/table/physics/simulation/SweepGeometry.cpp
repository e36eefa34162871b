/*
 * Solves directly for the place where a moving ball first touches something, instead of stepping
 * along its path. The centre's line is cut with a plane and the ball is backed off from there. For
 * a cushion, the face is tried first, then its edges, and last an overlap at either end of the
 * path.
 */
#include "game/table/physics/simulation/SweepGeometry.h"

namespace {

bool isWithin(const FVector3& a, const FVector3& b, Fix64 squaredDistance) {
    return lengthSquared(a - b) <= squaredDistance;
}

// The centre on the ray at which a ball first touches the plane that the ray meets in `crossing`.
FVector3 positionOnTouchingPlane(const FVector3& crossing, const FRay& ray, const FPlane& plane, Fix64 radius) {
    // The flatter the ray meets the plane, the further the centre backs off: at 30 degrees the
    // sine is 0.5, so it stops two radii before the crossing. Head-on, foot and crossing coincide,
    // and the zero case backs off a single radius. The ray's direction must have length one.
    const FVector3 foot = plane.closestPoint(ray.origin);
    const Fix64 sine = clamp01(length(cross(normalize(foot - crossing), normalize(ray.origin - crossing))));
    return crossing - ray.direction * (sine == Fix64::zero ? radius : radius / sine);
}

std::optional<BallContact> contactBesideFace(const PoolTableEdgeRect& rect, const FVector3& end, Fix64 radius,
                                             const FRay& ray) {
    // Beside the face the end of the path decides: it must lie within one radius of an edge and
    // not behind the plane. Without a contact from the edges, the end itself is taken.
    const FVector3 onEdge = rect.closestPointOnEdges(end);
    if (radius * radius - lengthSquared(onEdge - end) < Fix64::zero) return {};
    if (rect.plane.distanceTo(end) < Fix64::zero) return {};
    if (const auto contact = rect.contactWithEdges(ray, end, radius)) return contact;
    return BallContact{end, onEdge};
}

// Positive when p lies left of the line from a to b, seen from above.
Fix64 leftOf(const FVector3& a, const FVector3& b, const FVector3& p) {
    return (b.x - a.x) * (p.z - a.z) - (p.x - a.x) * (b.z - a.z);
}

}  // namespace

FBounds boundsOfSweep(const FVector3& start, const FVector3& end, Fix64 radius) {
    const FVector3 size = FVector3::one * radius * Fix64::two;
    FBounds bounds(start, size);
    bounds.encapsulate(FBounds(end, size));
    return bounds;
}

std::optional<SphereHit> sweepAgainstRect(const PoolTableEdgeRect& rect, Fix64 radius, const FVector3& start,
                                          const FVector3& end) {
    const FRay ray(start, end - start);
    const Fix64 reach = rect.plane.distanceAlong(ray);
    if (reach <= Fix64::zero) return {};
    const FVector3 crossing = ray.point(reach);
    const Fix64 squaredRadius = radius * radius;
    const auto touches = [&](const FVector3& p) { return isWithin(rect.closestPoint(p), p, squaredRadius); };
    const bool touchesAtStart = touches(start), touchesAtEnd = touches(end);
    if (!touchesAtStart && !touchesAtEnd && !touches(crossing)) return {};

    const FVector3 onFace = positionOnTouchingPlane(crossing, ray, rect.plane, radius);
    std::optional<BallContact> contact = BallContact{onFace, rect.plane.closestPoint(onFace)};
    if (!rect.contains(contact->contactPoint)) contact = contactBesideFace(rect, end, radius, ray);
    if (!contact || !rect.plane.isInFront(contact->ballPosition)) return {};

    const FVector3 onPath = FLineSegment::closestPoint(start, end, contact->ballPosition);
    // A contact off the path is dropped: the ball would reach it only beyond `end`, or had passed
    // it before `start`.
    if (lengthSquared(onPath - contact->ballPosition) <= PoolPhysicsConstants::zeroRange)
        return SphereHit{contact->ballPosition, contact->contactPoint,
                         normalize(contact->ballPosition - contact->contactPoint)};
    if (!touchesAtStart && !touchesAtEnd) return {};
    // The ball touched all the way, so the contact is where it began.
    const FVector3 position = touchesAtStart ? start : end, touched = rect.closestPoint(position);
    const FVector3 normal = normalize(position - touched);
    return SphereHit{touched + normal * radius, touched, normal};
}

FVector3 positionOnReachingCloth(const PoolBallPhysicsBody& ball, Fix64 stepSize) {
    const FVector3 before = ball.position - ball.linearVelocity * stepSize;
    const FPlane cloth(FVector3::up, FVector3::zero);
    const FRay ray(before, ball.linearVelocity);
    // A ball moving almost level would meet the cloth far away, so it keeps its position.
    if (abs(dot(cloth.normal, ray.direction)) < PoolPhysicsConstants::almostOrthogonalDotProduct) return ball.position;
    const Fix64 reach = cloth.distanceAlong(ray);
    if (reach <= Fix64::zero) return {before.x, ball.radius, before.z};
    return positionOnTouchingPlane(ray.point(reach), ray, cloth, ball.radius);
}

std::optional<FVector3> entryIntoCircle(const FVector3& start, const FVector3& end, const FVector3& center,
                                        Fix64 radius) {
    const FVector3 direction = normalize(end - start);
    // The entry lies half a chord before the foot: with radius 5 and a centre 3 from the line,
    // sqrt(25 - 9) = 4. Lengths include y, so the points need a common height.
    const FVector3 foot = start + project(center - start, direction);
    const Fix64 square = radius * radius - lengthSquared(foot - center);
    if (square < Fix64::zero) return {};
    return foot - direction * sqrt(square);
}

bool isInPolygon(const FVector3& point, const std::vector<FVector3>& polygon) {
    // Counts how often the outline winds round the point, so its direction doesn't matter. An edge
    // includes its lower end but not its upper one, so a corner level with the point isn't counted
    // twice.
    int turns = 0;
    for (std::size_t i = 1; i < polygon.size(); i++) {
        const FVector3 &a = polygon[i - 1], &b = polygon[i];
        if (a.z <= point.z) {
            if (b.z > point.z && leftOf(a, b, point) > Fix64::zero) turns++;
        } else if (b.z <= point.z && leftOf(a, b, point) < Fix64::zero) {
            turns--;
        }
    }
    return turns != 0;
}
