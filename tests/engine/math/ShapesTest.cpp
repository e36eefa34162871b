/*
 * Checks planes, boxes and view frustums with rays and points placed just on either side of a
 * surface, so that a wrong sign or a swapped plane shows up.
 */
#include <gtest/gtest.h>

#include "engine/math/Bounds.h"
#include "engine/math/Matrix4.h"
#include "engine/math/Plane.h"
#include "engine/math/Quat.h"

namespace {

TEST(Plane, TellsInFrontFromBehind) {
    // First a point, then a normal of any length. The normal is made a unit vector, so the
    // distance is -2 and not a multiple of it.
    const Plane cloth = Plane::through(Vec3{0, 2, 0}, Vec3{0, 5, 0});
    EXPECT_EQ(cloth.distance, -2);
    EXPECT_EQ(cloth.signedDistance({7, 5, 1}), 3);
    struct Case {
        Ray ray;
        bool hit;
        float distance;
    };
    // Distances are in world units although the first direction has length 2. A plane behind the
    // ray is no hit but still reports its negative distance; a parallel ray reports 0.
    const Case cases[] = {
        {{{0, 5, 0}, {0, -2, 0}}, true, 3},
        {{{0, 5, 0}, {0, 1, 0}}, false, -3},
        {{{0, 5, 0}, {1, 0, 0}}, false, 0},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(cloth.rayCast(c.ray).hit, c.hit);
        EXPECT_EQ(cloth.rayCast(c.ray).distance, c.distance);
    }
    EXPECT_EQ(Plane::through({0, 0, 0}, {0, 0, 1}, {1, 0, 0}).normal, Vec3::up());
}

TEST(Bounds, RaysEnterWhereTheLastAxisIsReached) {
    // A centre and half sizes: the box runs from -1 to 1, -2 to 2 and -3 to 3.
    const Bounds box = {{0, 0, 0}, {1, 2, 3}};
    struct Case {
        const char* name;
        Ray ray;
        bool hit;
        float distance;
    };
    // From inside, the entry lies behind the ray's origin: -1 - 0.5 = -1.5. The ray past the
    // corner leaves the y range at x = -2, before it reaches the x range at -1.
    const Case cases[] = {
        {"ahead", {{-5, 0, 0}, {1, 0, 0}}, true, 4},        {"from inside", {{0.5f, 0, 0}, {1, 0, 0}}, true, -1.5f},
        {"behind", {{5, 0, 0}, {1, 0, 0}}, false, 0},       {"beside", {{-5, 2.5f, 0}, {1, 0, 0}}, false, 0},
        {"along a face", {{-5, 2, 0}, {1, 0, 0}}, true, 4}, {"past a corner", {{-3, 0, 0}, {1, 2, 0}}, false, 0},
        {"no direction", {{0, 0, 0}, {}}, false, 0},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(box.rayCast(c.ray).hit, c.hit) << c.name;
        EXPECT_FLOAT_EQ(box.rayCast(c.ray).distance, c.distance) << c.name;
    }
    EXPECT_TRUE(box.contains({1, -2, 3}));
    EXPECT_FALSE(box.contains({1.001f, 0, 0}));
    EXPECT_EQ(box.closestPoint({9, 1, -9}), (Vec3{1, 1, -3}));
}

TEST(Plane, FrustumPlanesLookInward) {
    // The camera stands at z = -1, so the near plane is at z = 0 and the far one at 9. At z = 3 it
    // is 4 away and sees 4 to each side, which 3.9 and 4.1 straddle. The points follow the order
    // left, right, bottom, top, near, far.
    const FrustumPlanes planes = frustumPlanes(perspective(90, 1, 1, 10) * viewMatrix({0, 0, -1}, {}));
    const Vec3 insideEach[] = {{-3.9f, 0, 3}, {3.9f, 0, 3}, {0, -3.9f, 3}, {0, 3.9f, 3}, {0, 0, 0.1f}, {0, 0, 8.9f}};
    const Vec3 outsideEach[] = {{-4.1f, 0, 3}, {4.1f, 0, 3}, {0, -4.1f, 3}, {0, 4.1f, 3}, {0, 0, -0.1f}, {0, 0, 9.1f}};
    for (int i = 0; i < 6; ++i) {
        EXPECT_GT(planes[i].signedDistance(insideEach[i]), 0) << i;
        EXPECT_LT(planes[i].signedDistance(outsideEach[i]), 0) << i;
        EXPECT_FALSE(overlaps(planes, {outsideEach[i], {0.01f, 0.01f, 0.01f}})) << i;
        // The centre is still outside, but a half size of 1 reaches across the plane.
        EXPECT_TRUE(overlaps(planes, {outsideEach[i], {1, 1, 1}})) << i;
    }
}

}  // namespace
