// Geometry of the table cameras. Viewport points run from (0, 0) at the lower left to (1, 1).
#pragma once
#include <array>
#include <limits>
#include <vector>

#include "engine/base/Ref.h"
#include "engine/math/Bounds.h"
#include "engine/math/Plane.h"

class Camera;
class PoolBall;
class VirtualCamera;

enum class FrustumSide { Left, Right, Down, Up, Near, Far };  // in the order of FrustumPlanes

// Where the table ends for a camera, with margins.
struct TableBoundsInfo {
    TableBoundsInfo(const Bounds& outerBounds, const Bounds& clothBounds);
    Bounds TableBounds, TablePlaneBounds;
    std::array<Vec3, 4> TableBoundaryPoints;  // corners of the latter, at height 0
};

// A ball, or the middle of the pocket that holds it.
struct VertexInfo {
    Vec3 position;
    Ref<PoolBall> ball;
};

struct InterpolationInfo {
    float parameter = 0;  // 1 when a ball is about to leave the view
    bool isAnyBallOutOfView = false;
    float time = 10;  // seconds until it does
};

namespace PoolCameraUtils {

constexpr float MIN_SMOOTH_ANGLE_TIME = 0.16f, MAX_SMOOTH_ANGLE_TIME = 10;
constexpr float MAX_VIEW_PORT_LENGTH = 1.42f;  // longer than its diagonal
constexpr float PROXIMITY_MARGIN = 0.01f;
constexpr int MAX_ITER = 10;

// By how much the camera has to move back along its view until all points are between its four side planes.
float getDistanceToPullBack(const std::vector<Vec3>& boundingPositions, const Camera& cam);
// Where the ray enters the bounds, or leaves them when it starts inside.
Vec3 getIntersectPointWithBounds(Vec3 origin, Vec3 direction, const Bounds& bounds);
std::array<Vec3, 4> getBoundaryPoints(const Bounds& bounds);
float getHFOV(const Camera& cam);

bool isInView(Vec2 viewportPoint);
bool isInView(const Camera& camera, Vec3 worldPoint);
bool isAtEdgeOfViewport(Vec2 viewportPoint);
bool isOutside(Vec2 viewportPoint, FrustumSide side);
Vec2 getPointOnViewportRectEdge(Vec2 towards);  // as seen from the middle
Vec2 getPointOnViewportRectEdge(Vec2 from, Vec2 to);
Ray getRayAlongTheEdge(const Camera& dummyCamera, Vec3 newForward);

// How far the view may turn from one direction to the other before the point reaches the edge of the picture.
float getMinAngleToRotateTokeepPointInView(Camera& dummyCamera, Vec3 fromForward, Vec3 toForward,
                                           Vec3 pointToKeepAtEdge, FrustumSide side);
InterpolationInfo isGoingOut(const Camera& gameCamera, const VertexInfo& vertex, const Bounds& tablePlaneBounds);
InterpolationInfo getInterpolationInfo(const Camera& gameCamera, const std::vector<VertexInfo>& vertices,
                                       const Bounds& tablePlaneBounds);

}  // namespace PoolCameraUtils

namespace PoolCameraExtensions {

void setFromCamera(VirtualCamera& me, const Camera& other);
float cosEase(float norm);

}  // namespace PoolCameraExtensions
