/*
 * Checks three pieces of camera mathematics without a table: how far a camera must retreat to fit
 * some points, where the aiming camera stands, and where a line leaves the viewport. The first is
 * measured on a live Camera from the fixture, whose aspect, angle and place are set before the
 * distance is asked for. The other two are static functions, tested with plain numbers.
 */
#include "engine/graphics/Camera.h"
#include "engine/scene/Transform.h"
#include "game/table/cameras/AimCameraSequence.h"
#include "game/table/cameras/PoolCameraUtils.h"
#include "tests/support/HeadlessTest.h"

namespace {

class CameraGeometry : public HeadlessTest {
protected:
    Camera& camera = createObject("Camera")->addComponent<Camera>();
};

}  // namespace

TEST_F(CameraGeometry, PulledBackItJustSeesAllCorners) {
    const auto corners = PoolCameraUtils::getBoundaryPoints({{}, {1.12f, 0, 0.56f}});
    const std::vector<Vec3> points(corners.begin(), corners.end());
    camera.setAspect(1.5f);
    camera.fieldOfView = 35;
    for (const Vec3 rotation : {Vec3{90, 0, 0}, {35, 90, 0}, {20, 130, 0}}) {
        camera.transform().setPosition({});
        camera.transform().setEulerAngles(rotation);
        const float way = PoolCameraUtils::getDistanceToPullBack(points, camera);
        // The distance was measured from the origin, so the new place is simply that far back
        // along the view axis. The extra 0.001 keeps rounding from pushing the outermost corner
        // out of view.
        camera.transform().setPosition(-camera.transform().forward() * (way + 0.001f));
        int atEdge = 0;
        for (const Vec3 point : points) {
            EXPECT_TRUE(PoolCameraUtils::isInView(camera, point));
            atEdge += PoolCameraUtils::isAtEdgeOfViewport(xy(camera.worldToViewport(point)));
        }
        // All corners in view shows that the way is long enough; one at the edge shows that it
        // isn't longer than needed.
        EXPECT_GT(atEdge, 0);
        EXPECT_EQ(PoolCameraUtils::getDistanceToPullBack(points, camera), 0);
    }
}

TEST_F(CameraGeometry, AnAimingCameraStandsBehindAndAbove) {
    // The height of the direction is dropped, so (0, 5, 1) counts as (0, 0, 1). At 30 degrees and
    // distance 1 the camera goes back by cos 30 = 0.866 and up by sin 30 = 0.5.
    EXPECT_TRUE(equal(AimCameraSequence::getCamPosition({1, 0, 0}, {0, 5, 1}, 30, 1), {1, 0.5f, -0.8660254f}));
    // Straight up leaves no horizontal direction to normalise; the answer is then the ball's own
    // place.
    EXPECT_TRUE(equal(AimCameraSequence::getCamPosition({1, 0, 0}, {0, 1, 0}, 30, 1), {1, 0, 0}));
}

TEST_F(CameraGeometry, APathLeavesThePictureWhereItMeetsItsBorder) {
    struct Case {
        Vec2 from, to, leaves;
    };
    // The line is prolonged beyond its second point: from (0.2, 0.5) by way of (0.1, 0.5) it meets
    // the left border at (0, 0.5). A second point already on the border is returned as it is.
    const Case cases[] = {{{0.5f, 0.5f}, {0.5f, 0.9f}, {0.5f, 1}},
                          {{0.2f, 0.5f}, {0.1f, 0.5f}, {0, 0.5f}},
                          {{0.5f, 0.5f}, {0.75f, 1}, {0.75f, 1}},  // steep: through the upper border, not the right one
                          {{0.5f, 0.5f}, {0, 0.25f}, {0, 0.25f}}};
    for (const Case& each : cases)
        EXPECT_TRUE(equal(PoolCameraUtils::getPointOnViewportRectEdge(each.from, each.to), each.leaves));
}
