// Casts and overlap tests over the colliders of a scene.
#include <gmock/gmock.h>

#include "engine/app/Application.h"
#include "engine/queries/BoxCollider.h"
#include "engine/queries/CapsuleCollider.h"
#include "engine/queries/Queries.h"
#include "engine/queries/SphereCollider.h"
#include "engine/scene/Transform.h"

using testing::ElementsAre;

namespace {

class Queries : public testing::Test {
protected:
    SphereCollider& ball(Vec3 position, float radius = 0.5f) {
        Object* const object = createObject("ball");
        object->transform().setPosition(position);
        SphereCollider& collider = object->addComponent<SphereCollider>();
        collider.setRadius(radius);
        return collider;
    }
    // Made anew with the fixture for each test, so no test meets the balls of another.
    std::shared_ptr<Application> app = makeOwner<Application>();
    const Ray forward{{}, Vec3::forward()};
};

TEST_F(Queries, TheNearestHitWinsAndAtEqualDistanceTheOlder) {
    ball({0, 0, 9});
    SphereCollider& near = ball({0, 0, 5});
    ball({0, 0, 5});
    // The direction's length must not matter, however small. The centre stops at 5 - 0.5 - 0.25 =
    // 4.25, while the point lies on the ball at 4.5.
    const Hit hit = sphereCast({}, 0.25f, {0, 0, 0.00000001f});
    EXPECT_EQ(hit.collider, &near);
    EXPECT_EQ(hit.distance, 4.25f);
    EXPECT_EQ(hit.point, Vec3(0, 0, 4.5f));
    EXPECT_EQ(hit.normal, Vec3(0, 0, -1));
    EXPECT_EQ(rayCastAll(forward).size(), 3u);
    // The surface is at 4.5, just out of reach; a miss is false and has distance 0.
    EXPECT_FALSE(rayCast(forward, 4.4f));
    EXPECT_EQ(rayCast(forward, 4.4f).distance, 0);
    // Without a direction there is nothing to cast along, so nothing is hit.
    EXPECT_FALSE(sphereCast({}, 0.25f, {}));
}

TEST_F(Queries, ReadWhatIsTrueAtThisMoment) {
    SphereCollider& target = ball({0, 0, 5});
    Object* const parent = createObject("parent");
    target.object().setParent(parent);
    const auto isHit = [&] { return static_cast<bool>(rayCast(forward, anyDistance, maskOf(3))); };
    EXPECT_FALSE(isHit());
    target.object().layer = 3;
    EXPECT_TRUE(isHit());
    // The ball follows its parent to x = 2, where a radius of 0.5 no longer reaches the ray but
    // 2.5 does.
    parent->transform().setPosition({2, 0, 0});
    EXPECT_FALSE(isHit());
    target.setRadius(2.5f);
    EXPECT_TRUE(isHit());
    target.setRadius(0.5f);
    // The scale of 5 on one axis turns the radius of 0.5 into 2.5, so the ray hits again.
    parent->transform().setLocalScale({1, 1, 5});  // the largest axis counts
    parent->transform().setPosition({2, 0, 0});
    EXPECT_TRUE(isHit());
    target.setEnabled(false);
    EXPECT_FALSE(isHit());
    EXPECT_FALSE(target.rayCast(forward));
    target.setEnabled(true);
    parent->setActive(false);
    EXPECT_FALSE(isHit());
    parent->setActive(true);
    EXPECT_TRUE(isHit());
    destroy(parent);
    EXPECT_FALSE(isHit());
}

// Balls at rest beside each other must leave each other free, however tight the rack.
TEST_F(Queries, TouchingBallsAreFree) {
    constexpr float radius = 0.028575f;
    std::vector<Collider*> rack;
    // Rows lie radius times the root of 3 apart, so neighbouring centres are two radii from each
    // other, up to rounding. Touching must not count as overlap, but 0.00001 more must find the
    // neighbours.
    for (int row = 0; row < 5; ++row)
        for (int i = 0; i <= row; ++i)
            rack.push_back(
                &ball({radius * static_cast<float>(2 * i - row), 0.8f, 0.6f + radius * 1.7320508f * row}, radius));
    for (Collider* const one : rack) {
        const Vec3 center = one->transform().position();
        EXPECT_THAT(overlapSphere(center, radius), ElementsAre(one));
        EXPECT_EQ(overlapSphere(center, radius + 0.00001f).size() > 2, true);
    }
    rack[0]->setEnabled(false);
    const Vec3 head = rack[0]->transform().position();
    EXPECT_FALSE(checkSphere(head, radius));
    EXPECT_FALSE(sphereCast(head, radius, {1, 0, 0.1f}, 0.01f)) << "it may leave the neighbours that it touches";
    EXPECT_TRUE(sphereCast(head - Vec3(0, 0, 0.1f), radius, Vec3::forward()));
}

TEST_F(Queries, BoxesAndCapsulesTurnAndScaleWithTheirObject) {
    Object* const object = createObject("cushion");
    object->transform().setPosition({0, 0, 10});
    object->transform().setEulerAngles({0, 90, 0});
    // Turned by 90 degrees, the local x axis lies along the ray: the box is 4 long there and
    // starts at 10 - 2 = 8. Across, the negative scale counts as 2, so its side is at x = 1,
    // between the reach of the two spheres, 0.9 and 1.1.
    object->transform().setLocalScale({4, 1, -2});
    BoxCollider& box = object->addComponent<BoxCollider>();
    EXPECT_NEAR(rayCast(forward).distance, 8, 1e-5f);
    EXPECT_TRUE(checkSphere({1.4f, 0, 10}, 0.5f));
    EXPECT_FALSE(checkSphere({1.6f, 0, 10}, 0.5f));
    // The box would otherwise answer the capsule checks below as well.
    box.setEnabled(false);

    CapsuleCollider& rod = object->addComponent<CapsuleCollider>();
    rod.setAxis(ColliderAxis::X);
    rod.setRadius(0.25f);
    // The height grows with x to 8, so the rod starts at 10 - 4 = 6. Its radius grows with the
    // larger of the other two scales, 2, to 0.5; with the 0.5 of the tested capsule, contact ends
    // at x = 1.
    rod.setHeight(2);
    EXPECT_NEAR(rayCast(forward).distance, 6, 1e-5f);
    EXPECT_TRUE(checkCapsule({0.9f, -1, 12}, {0.9f, 1, 12}, 0.5f));
    EXPECT_FALSE(checkCapsule({1.1f, -1, 12}, {1.1f, 1, 12}, 0.5f));
}

}  // namespace
