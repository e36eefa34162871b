/*
 * Describes a standing place for a camera by three planes through one point: one facing along the
 * normal and two that bound the view. From these it answers whether points are near or out of
 * sight, and it works out a spot from which given boundary points fit the picture.
 */
#include "game/table/cameras/CameraLocator.h"

#include <algorithm>
#include <cmath>

#include "engine/graphics/Camera.h"
#include "engine/scene/Transform.h"
#include "game/table/cameras/PoolCameraUtils.h"

namespace {

constexpr float Tiny_Value = 1e-5f;

}  // namespace

CameraLocator::CameraLocator(Vec3 position, Vec3 normal, Vec3 cornerPlaneNormal1, Vec3 cornerPlaneNormal2)
    : position(position),
      plane(Plane::through(position, normalize(normal))),
      leftCornerPlane(Plane::through(position, normalize(cornerPlaneNormal1))),
      rightCornerPlane(Plane::through(position, normalize(cornerPlaneNormal2))),
      horizontalPlanePosition{position.x, 0, position.z},
      maxY(position.y + Max_Y_Movement) {}

CameraLocator& CameraLocator::setFullViewLocatorPosition(Camera& cam, const std::array<Vec3, 4>& tableBoundaryPoints) {
    // The camera is put at the origin and tipped 45 degrees down before measuring, so the result
    // is an offset from the origin along its line of sight. The camera keeps this pose afterwards.
    cam.transform().setPosition({});
    cam.transform().setForward(angleAxis(IdeaL_Elevation, cross(Vec3::up(), plane.normal)) * plane.normal);
    const std::vector<Vec3> points(tableBoundaryPoints.begin(), tableBoundaryPoints.end());
    fullViewPosition = -cam.transform().forward() * PoolCameraUtils::getDistanceToPullBack(points, cam);
    return *this;
}

bool CameraLocator::isNear(Vec3 location) const {
    // The limit applies to a squared length, so it allows about 0.003. Height counts too: location
    // should have y = 0.
    return squaredLength(location - horizontalPlanePosition) < Tiny_Value;
}

bool CameraLocator::isNearPlane(Vec3 point) const { return std::fabs(plane.signedDistance(point)) < Tiny_Value; }

bool CameraLocator::isInBlindSpot(Vec3 pos) const {
    // A point exactly on a bounding plane already counts as hidden.
    return leftCornerPlane.signedDistance(pos) <= 0 || rightCornerPlane.signedDistance(pos) <= 0;
}

bool CameraLocator::isInBlindSpot(const std::vector<VertexInfo>& vertices) const {
    return std::any_of(vertices.begin(), vertices.end(),
                       [this](const VertexInfo& vertex) { return isInBlindSpot(vertex.position); });
}
