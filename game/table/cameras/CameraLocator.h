// A place for a camera at one end of the table.
#pragma once
#include <array>
#include <vector>

#include "engine/math/Plane.h"

class Camera;
struct VertexInfo;

class CameraLocator {
public:
    static constexpr float Max_Y_Movement = 0.8f, IdeaL_Elevation = 45;
    static constexpr Vec3 Bottom_Locator_Left_Plane_Normal{-0.2692564f, -0.1491266f, 0.9514526f};
    static constexpr Vec3 Bottom_Locator_Right_Plane_Normal{-0.2692566f, -0.1491267f, -0.9514526f};
    static constexpr Vec3 Top_Locator_Left_Plane_Normal{0.2692566f, -0.1491267f, -0.9514526f};
    static constexpr Vec3 Top_Locator_Right_Plane_Normal{0.2692564f, -0.1491266f, 0.9514526f};

    // The last two planes bound what can be seen from there.
    CameraLocator(Vec3 position, Vec3 normal, Vec3 cornerPlaneNormal1, Vec3 cornerPlaneNormal2);

    Vec3 position;
    Plane plane, leftCornerPlane, rightCornerPlane;
    Vec3 horizontalPlanePosition;
    float maxY;
    Vec3 fullViewPosition;  // from here the whole table is seen

    CameraLocator& setFullViewLocatorPosition(Camera& cam, const std::array<Vec3, 4>& tableBoundaryPoints);
    bool isNear(Vec3 location) const;
    bool isNearPlane(Vec3 point) const;
    float getDistanceFromEdgePlane(Vec3 fromPos) const { return plane.signedDistance(fromPos); }
    bool isInBlindSpot(Vec3 pos) const;
    bool isInBlindSpot(const std::vector<VertexInfo>& vertices) const;
};
