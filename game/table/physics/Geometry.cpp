/*
 * Converts points between the world and a box that may be turned, tests and clamps balls against
 * the box, and searches it for a free spot. The tests work in the box's own axes, where each axis
 * can be compared with half the size.
 */
#include "game/table/physics/Geometry.h"

#include <cmath>

#include "engine/queries/Queries.h"
#include "engine/scene/Transform.h"

// Projects onto the box's axes without dividing by its scale, so the result is in world units
// measured from the centre.
Vec3 Geometry::GetLocalPosition(Vec3 position, const Transform& cube) {
    const Vec3 d = position - cube.position();
    return {dot(d, cube.right()), dot(d, cube.up()), dot(d, cube.forward())};
}

Vec3 Geometry::GetWordPosition(Vec3 localPosition, const Transform& cube) {
    return cube.position() + cube.right() * localPosition.x + cube.up() * localPosition.y +
           cube.forward() * localPosition.z;
}

namespace {

bool isInside(Vec3 position, Vec3 radii, const Transform& cube) {
    const Vec3 local = Geometry::GetLocalPosition(position, cube), size = cube.worldScale();
    return std::abs(local.x) + radii.x - size.x * 0.5f <= 0 && std::abs(local.y) + radii.y - size.y * 0.5f <= 0 &&
           std::abs(local.z) + radii.z - size.z * 0.5f <= 0;
}

}  // namespace

bool Geometry::SphereInCube(Vec3 position, float radius, const Transform& cube) {
    return isInside(position, {radius, radius, radius}, cube);
}

bool Geometry::circleInCube(Vec3 position, float radius, const Transform& cube) {
    return isInside(position, {radius, 0, radius}, cube);
}

Vec3 Geometry::ClampPositionInCube(Vec3 position, float radius, const Transform& cube) {
    if (SphereInCube(position, radius, cube)) return position;
    const auto clamp = [&](float value, float size) {
        // With size 1 and radius 0.1 the centre may lie from -0.4 to 0.4. In a box too small for
        // the ball low exceeds high, which std::clamp does not allow.
        const float low = radius - size * 0.5f, high = size * 0.5f - radius;
        return value < low ? low : value > high ? high : value;  // the box may be smaller than the ball
    };
    const Vec3 local = GetLocalPosition(position, cube), size = cube.worldScale();
    return GetWordPosition({clamp(local.x, size.x), clamp(local.y, size.y), clamp(local.z, size.z)}, cube);
}

std::optional<Vec3> Geometry::ReactivateBallInCube(float ballRadius, const Transform& cube, LayerMask cloth,
                                                   LayerMask balls, std::optional<Vec3> desiredPosition) {
    const Vec3 size = cube.worldScale(), down = -cube.up();
    const Vec3 above = desiredPosition.value_or(cube.position()) - down * (size.y * 0.5f);
    const float step = ballRadius * 3;
    // The grid stops one step short of the edge: radius 0.03 in a box 1 wide gives a step of 0.09,
    // a limit of 0.41 and offsets 0 to 0.36.
    const float mostX = size.x * 0.5f - step, mostZ = size.z * 0.5f - step;
    if (mostX <= 0 || mostZ <= 0) return {};
    for (float x = 0; x < mostX; x += step) {
        for (float z = 0; z < mostZ; z += step) {
            for (const Vec2 way : {Vec2{x, z}, {x, -z}, {-x, z}, {-x, -z}}) {
                const Vec3 origin = above + cube.right() * way.x + cube.forward() * way.y;
                const Hit ground = rayCast({origin, down}, size.y, cloth);
                // The slightly smaller sphere lets a ball that merely touches the spot pass as no
                // obstacle.
                if (!ground || sphereCast(origin, ballRadius * 0.99f, down, size.y, balls)) continue;
                const Vec3 position = ground.point + ground.normal * ballRadius;
                // Offsets count from the desired place, which may be off centre, so a spot can
                // still fall outside the box.
                if (SphereInCube(position, ballRadius, cube)) return position;
            }
        }
    }
    return {};
}

Vec3 Geometry::positionOnTable(const FVector3& position, float ballRadius) {
    return {static_cast<float>(position.x), ballRadius, static_cast<float>(position.z)};
}
