/*
 * Pure geometry for the table cameras: how far to move or turn so that points stay in the picture,
 * where rays and paths cross its edge, and how soon a rolling ball leaves it. Most of it works on
 * viewport points, obtained by projecting world points through a camera. getInterpolationInfo
 * reduces the answers of isGoingOut for several balls to the most urgent one. The angle search
 * turns the camera it is given while it measures, and puts the rotation back afterwards.
 */
#include "game/table/cameras/PoolCameraUtils.h"

#include <algorithm>
#include <cmath>

#include "engine/graphics/Camera.h"
#include "engine/math/Numbers.h"
#include "engine/rig/VirtualCamera.h"
#include "engine/scene/Transform.h"
#include "game/table/cameras/UprightLens.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PoolBall.h"

namespace PoolCameraUtils {

namespace {

constexpr Vec2 center{0.5f, 0.5f};

float edgeTowards(float difference) { return difference > 0 ? 1.f : 0.f; }

}  // namespace

// Moving back by d raises a point's signed distance to a side plane by d times `closing`, so a
// point outside needs d = -distance / closing. One that lies 1 unit outside a plane with closing
// 0.5 needs 2 units. Points already inside give negative values, which the start at 0 discards;
// the result never asks for a move forward, and without points it is 0.
float getDistanceToPullBack(const std::vector<Vec3>& boundingPositions, const Camera& cam) {
    const FrustumPlanes planes = cam.frustumPlanes();
    const Vec3 forward = cam.transform().forward();
    float furthest = 0;
    // The sides come first in FrustumPlanes; the near and far planes are left out.
    for (int side = 0; side < 4; ++side) {
        const Plane& plane = planes[static_cast<std::size_t>(side)];
        const float closing = dot(plane.normal, forward);
        // Moving along a plane parallel to the view changes no distance to it, and the division
        // would blow up.
        if (approximately(closing, 0)) continue;
        for (const Vec3 point : boundingPositions)
            furthest = std::max(furthest, -plane.signedDistance(point) / closing);
    }
    return furthest;
}

Vec3 getIntersectPointWithBounds(Vec3 origin, Vec3 direction, const Bounds& bounds) {
    direction = normalize(direction);
    if (bounds.contains(origin)) {
        // From inside, the ray starts 100 units ahead and is cast backwards, so that it hits the
        // face through which the original ray leaves. This needs bounds that end within those 100
        // units.
        origin += direction * 100;
        direction = -direction;
    }
    return origin + direction * bounds.rayCast({origin, direction}).distance;
}

std::array<Vec3, 4> getBoundaryPoints(const Bounds& bounds) {
    const Vec3 low = bounds.min(), high = bounds.max();
    return {Vec3{high.x, 0, high.z}, {low.x, 0, low.z}, {low.x, 0, high.z}, {high.x, 0, low.z}};
}

// fieldOfView is vertical and in degrees. With 90 degrees and an aspect of 2, the tangent 1
// becomes 2, which gives about 127 degrees.
float getHFOV(const Camera& cam) {
    return 2 * std::atan(std::tan(cam.fieldOfView / 2 * degreesToRadians) * cam.aspect()) * radiansToDegrees;
}

bool isInView(Vec2 p) { return p.x >= 0 && p.x <= 1 && p.y >= 0 && p.y <= 1; }

bool isInView(const Camera& camera, Vec3 worldPoint) {
    const Vec3 point = camera.worldToViewport(worldPoint);
    // A point behind the camera can still project into the unit square, hence the depth test.
    return point.z > 0 && isInView(xy(point));
}

bool isAtEdgeOfViewport(Vec2 p) {
    const auto isNear = [](float value, float edge) { return std::fabs(value - edge) < PROXIMITY_MARGIN; };
    return isNear(p.x, 0) || isNear(p.x, 1) || isNear(p.y, 0) || isNear(p.y, 1);
}

bool isOutside(Vec2 p, FrustumSide side) {
    switch (side) {
        case FrustumSide::Left:
            return p.x < 0;
        case FrustumSide::Right:
            return p.x > 1;
        case FrustumSide::Down:
            return p.y < 0;
        case FrustumSide::Up:
            return p.y > 1;
        default:
            return true;
    }
}

// Only the direction from the middle counts, not the length. Towards (1.5, 1) the slope is 0.5 and
// x dominates, so the result is (1, 0.75). Vertical and horizontal directions are handled first
// because the slope would be infinite or a divisor of zero.
Vec2 getPointOnViewportRectEdge(Vec2 towards) {
    const Vec2 way = towards - center;
    if (approximately(way.x, 0)) return {0.5f, edgeTowards(way.y)};
    const float slope = way.y / way.x;
    if (approximately(slope, 0)) return {edgeTowards(way.x), 0.5f};
    if (std::fabs(way.x) > std::fabs(way.y)) {
        const float x = edgeTowards(way.x);
        return {x, 0.5f + slope * (x - 0.5f)};
    }
    const float y = edgeTowards(way.y);
    return {0.5f + (y - 0.5f) / slope, y};
}

// Extends the path until the first edge in its direction; `from` should lie in the picture. From
// (0.2, 0.5) to (0.6, 0.6) the right edge is 2 steps away and the upper one 5, so the path ends at
// (1, 0.7).
Vec2 getPointOnViewportRectEdge(Vec2 from, Vec2 to) {
    const Vec2 way = to - from;
    float steps = std::numeric_limits<float>::max();  // as many times `way`
    const auto cross = [&](float start, float change) {
        if (change != 0) steps = std::min(steps, (edgeTowards(change) - start) / change);
    };
    cross(from.x, way.x);
    cross(from.y, way.y);
    return way == Vec2() ? from : from + way * steps;
}

Ray getRayAlongTheEdge(const Camera& dummyCamera, Vec3 newForward) {
    const Vec2 ahead = xy(dummyCamera.worldToViewport(dummyCamera.transform().position() + newForward));
    return dummyCamera.viewportRay(
        getPointOnViewportRectEdge(center + normalize(ahead - center) * MAX_VIEW_PORT_LENGTH));
}

// Bisects the turn for the angle at which the point sits on the edge. While it is still outside
// the given side the view must turn further, otherwise less. The search stops within
// PROXIMITY_MARGIN of an edge or after MAX_ITER tries, by which time a span of 40 has shrunk to
// about 0.04.
float getMinAngleToRotateTokeepPointInView(Camera& dummyCamera, Vec3 fromForward, Vec3 toForward,
                                           Vec3 pointToKeepAtEdge, FrustumSide side) {
    Transform& place = dummyCamera.transform();
    const Vec3 axis = normalize(cross(fromForward, toForward));
    const Vec3 towardsPoint = projectOnPlane(pointToKeepAtEdge - place.position(), axis);
    float most = signedAngle(fromForward, towardsPoint, axis), least = 0, tried = 0;
    // The point lies on the other side of the starting direction, so turning this way can't bring
    // it nearer.
    if (most < 0) return 0;
    most = std::min(most, signedAngle(fromForward, toForward, axis));

    const Quat before = place.rotation();
    for (int i = 0; i < MAX_ITER; ++i) {
        tried = (least + most) / 2;
        place.setForward(angleAxis(tried, axis) * fromForward);
        const Vec2 point = xy(dummyCamera.worldToViewport(pointToKeepAtEdge));
        if (isAtEdgeOfViewport(point)) break;
        (isOutside(point, side) ? least : most) = tried;
    }
    place.setRotation(before);
    return tried;
}

InterpolationInfo isGoingOut(const Camera& gameCamera, const VertexInfo& vertex, const Bounds& tablePlaneBounds) {
    if (!isInView(gameCamera, vertex.position)) return {1, true, MIN_SMOOTH_ANGLE_TIME};
    Vec3 velocity = vertex.ball->listener->ballPhysics->velocity();
    velocity.y = 0;
    const Vec3 exit = getIntersectPointWithBounds(vertex.position, velocity, tablePlaneBounds);
    // Both ends of the straight path are in view, so everything between them is too.
    if (isInView(gameCamera, exit)) return {};

    const Vec2 now = xy(gameCamera.worldToViewport(vertex.position));
    const Vec2 leaves = getPointOnViewportRectEdge(now, xy(gameCamera.worldToViewport(exit)));
    // The path extended backwards to the opposite edge gives the full crossing. A ball at x = 0.8
    // rolling level to the right has 0.2 of 1 left, hence parameter 0.8.
    const Vec2 entered = getPointOnViewportRectEdge(leaves, now);
    const float left = distance(now, leaves), speed = std::max(length(velocity), std::numeric_limits<float>::min());
    return {clamp01(1 - left / distance(leaves, entered)), false,
            std::clamp(left / speed, MIN_SMOOTH_ANGLE_TIME, MAX_SMOOTH_ANGLE_TIME)};
}

// A ball out of view ends the search at once; otherwise the largest parameter wins, and the later
// ball on a tie. Without vertices the defaults remain: parameter 0 and time 10.
InterpolationInfo getInterpolationInfo(const Camera& gameCamera, const std::vector<VertexInfo>& vertices,
                                       const Bounds& tablePlaneBounds) {
    InterpolationInfo worst;
    for (const VertexInfo& vertex : vertices) {
        const InterpolationInfo info = isGoingOut(gameCamera, vertex, tablePlaneBounds);
        if (info.isAnyBallOutOfView) return info;
        if (info.parameter >= worst.parameter) worst = info;
    }
    return worst;
}

}  // namespace PoolCameraUtils

// The corners are taken from TablePlaneBounds, so that member must stay declared before
// TableBoundaryPoints.
TableBoundsInfo::TableBoundsInfo(const Bounds& outerBounds, const Bounds& clothBounds)
    : TableBounds{outerBounds.center, {outerBounds.extents.x * 1.439f, 2, outerBounds.extents.z * 1.26f}},
      TablePlaneBounds{clothBounds.center, {clothBounds.extents.x * 1.06f, 0.05f, clothBounds.extents.z * 1.165f}},
      TableBoundaryPoints(PoolCameraUtils::getBoundaryPoints(TablePlaneBounds)) {}

namespace PoolCameraExtensions {

void setFromCamera(VirtualCamera& me, const Camera& other) {
    me.forcePose(other.transform().position(), other.transform().rotation());
    me.fieldOfView = UprightLens::composed(other.fieldOfView, other.aspect());
}

// Maps 0 to 0, 0.5 to 0.5 and 1 to 1, with a slow start and end. Beyond 1 the value falls again,
// so norm should stay between 0 and 1.
float cosEase(float norm) { return (std::cos((norm + 1) * pi) + 1) / 2; }

}  // namespace PoolCameraExtensions
