// For developers: tries out camera places at the ends of a table, and how far a view may turn away from it.
#pragma once
#include <array>
#include <optional>
#include <utility>

#include "engine/math/Plane.h"
#include "engine/scene/Component.h"
#include "game/table/cameras/CameraLocator.h"
#include "game/table/cameras/PoolCameraUtils.h"

class CameraTest : public Component {
public:
    static void describe(TypeDescription<CameraTest>& type);

    Ref<Camera> dummyCamera;  // measures
    Ref<Object> planeGO;

    static TableBoundsInfo getTableInfo();
    void positionAt(const CameraLocator& locator);
    // Turns the dummy to this direction, but only until the table reaches the edge of its view.
    void clampRotation(Vec3 forward);

protected:
    void onWake() override;
    void onFrame() override;

private:
    void lookAtTableFrom(Vec3 position);
    std::array<std::optional<FrustumSide>, 2> getClosestFrustumSideCameraIsLookingToward(Vec3 newForward) const;
    std::optional<Vec3> closestPointOfFullTable(FrustumSide side, const FrustumPlanes& planes) const;
    Vec3 getNormal(FrustumSide side) const;

    const TableBoundsInfo tableBoundsInfo = getTableInfo();
    Ref<Camera> mainCam;
    std::optional<std::pair<Vec3, Vec3>> turn;  // from one direction to another
    float turned = 0;
};
