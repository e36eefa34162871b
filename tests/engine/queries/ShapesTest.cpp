/*
 * Checks moving-ball casts and overlap tests on spheres, capsules and turned boxes, first on cases
 * worked out by hand and then on random ones. For the random ones a search along the ray finds the
 * nearest approach from plain distance functions, and each contact must agree with it in distance,
 * normal and point. One rule runs through both kinds: mere touching is no overlap, and a cast that
 * starts in touch is no hit.
 */
#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>

#include "engine/base/Random.h"
#include "engine/math/Bounds.h"
#include "engine/queries/Shapes.h"

namespace {

constexpr float ball = 0.02875f;
constexpr float far = 10;

TEST(Casts, ABallRollsIntoABall) {
    const Contact contact = cast(Ray({-1, 0, 0}, {5, 0, 0}), ball, far, Sphere{{0, 0, 0}, ball});
    ASSERT_TRUE(contact);
    // The distance is a length, not a multiple of the given direction (5, 0, 0): the centres start
    // 1 apart and touch at 0.0575, which leaves 0.9425.
    EXPECT_FLOAT_EQ(contact.distance, 1 - 2 * ball);
    EXPECT_TRUE(equal(contact.normal, {-1, 0, 0}));
    EXPECT_TRUE(equal(contact.point, {-ball, 0, 0}));
}

// Balls of a tight rack touch within rounding. None of them may hold up or overlap its neighbours.
TEST(Casts, NeighboursInATightRackAreFree) {
    // Rows lie ball * sqrt(3) apart and shift sideways by ball, so neighbours are sqrt(3 + 1) *
    // ball = 2 * ball apart, just as within a row.
    std::vector<Sphere> rack;
    for (int row = 0; row < 5; ++row)
        for (int i = 0; i <= row; ++i)
            rack.push_back({{0.635f + static_cast<float>(row) * ball * std::sqrt(3.0f), 0.8f,
                             static_cast<float>(2 * i - row) * ball},
                            ball});
    for (const Sphere& one : rack) {
        for (const Sphere& other : rack) {
            if (&one == &other) continue;
            EXPECT_FALSE(overlaps(one, other));
            const Vec3 way = other.center - one.center;
            // The next nearest centres are 2 * sqrt(3) = 3.46 radii apart, so 2.5 parts them
            // clearly from the neighbours at 2.
            const bool areNeighbours = length(way) < 2.5f * ball;
            EXPECT_EQ(cast(Ray(one.center, way), ball, far, other).hit, !areNeighbours);
        }
    }
    // The tolerance for touching balls has to stay below this depth of 0.00001.
    EXPECT_TRUE(overlaps(Sphere{{0, 0, 0}, ball}, Sphere{{2 * ball - 0.00001f, 0, 0}, ball}));
}

TEST(Casts, WhatIsNoHitHasDistanceZero) {
    const OrientedBox box = {{0, 0, 0}, {}, {1, 1, 1}};
    const Capsule capsule = {{-1, 0, 0}, {1, 0, 0}, 0.5f};
    struct Case {
        const char* name;
        Ray ray;
        float radius, maxDistance;
    };
    // Each case has to miss both shapes. For "too far" the box begins 4 below the start and the
    // capsule 4.5, both beyond 3.9.
    const Case misses[] = {
        {"starts inside", {{0.1f, 0.2f, 0}, {1, 0, 0}}, 0, far},
        {"no direction", {{0, 5, 0}, {}}, 0.1f, far},
        {"too far", {{0, 5, 0}, {0, -1, 0}}, 0, 3.9f},
        {"behind", {{0, 5, 0}, {0, 1, 0}}, 0.1f, far},
        {"away from the round end", {{1.7f, 0, 0}, {1, 0.3f, 0}}, 0, far},
        {"beside", {{3, 5, 0}, {0, -1, 0}}, 0.1f, far},
    };
    for (const Case& c : misses) {
        for (const Contact& contact :
             {cast(c.ray, c.radius, c.maxDistance, box), cast(c.ray, c.radius, c.maxDistance, capsule)}) {
            EXPECT_FALSE(contact.hit) << c.name;
            EXPECT_EQ(contact.distance, 0) << c.name;
        }
    }
    // The ball rests on the top face, 1 + 0.1, and moves into the box, yet this counts as a start
    // in touch.
    EXPECT_FALSE(cast(Ray({0, 1.1f, 0}, {1, -1, 0}), 0.1f, far, box)) << "touches at its start";
}

float distanceTo(const Capsule& c, Vec3 p) {
    const Vec3 way = c.b - c.a;
    // The lower bound keeps a capsule whose ends coincide from dividing by zero; the share is then
    // 0 and the capsule acts as a sphere.
    const float share = std::clamp(dot(p - c.a, way) / std::max(squaredLength(way), 1e-12f), 0.0f, 1.0f);
    return distance(p, c.a + way * share) - c.radius;
}
float distanceTo(const OrientedBox& box, Vec3 p) {
    const Vec3 inside = inverse(box.rotation) * (p - box.center);
    // A root is never negative, so unlike the capsule's distance this one does not tell how deep a
    // point lies inside.
    return std::sqrt(Bounds{{}, box.extents}.squaredDistance(inside));
}

// Holds every answer against the plain distance between path and shape.
template<class Shape>
void checkAgainstDistances(const Shape& shape, Random& random, int& hits) {
    const float radius = random.range(0, 3) == 0 ? 0 : random.range(0.01f, 0.5f);
    const Vec3 origin = random.pointInUnitSphere() * 4;
    const Ray ray(origin, random.pointInUnitSphere() * 1.5f - origin);
    // A start in touch gives no hit by rule, which the search below would contradict.
    if (distanceTo(shape, ray.origin) < radius + 0.001f) return;
    const Contact contact = cast(ray, radius, far, shape);

    // Both shapes are convex, so there is a single valley to find. Each step drops a third, and 60
    // steps shrink 10 to about 3e-10.
    float low = 0, high = far;  // the distance falls, then rises
    for (int i = 0; i < 60; ++i) {
        const float third = (high - low) / 3;
        // On a tie, as between two points inside a box, the far end comes in, so the search
        // settles where the ray enters.
        const bool falls = distanceTo(shape, ray.at(low + third)) > distanceTo(shape, ray.at(high - third));
        (falls ? low : high) += falls ? third : -third;
    }
    const float nearest = distanceTo(shape, ray.at(low)) - radius;
    if (!contact) {
        EXPECT_GT(nearest, -1e-4f);
        return;
    }
    ++hits;
    EXPECT_LT(nearest, 1e-4f);
    EXPECT_LE(contact.distance, low + 0.01f) << "the first touch, not the last one";
    EXPECT_NEAR(distanceTo(shape, ray.at(contact.distance)), radius, 1e-5f);
    EXPECT_NEAR(length(contact.normal), 1, 1e-5f);
    EXPECT_LT(dot(contact.normal, ray.direction), 1e-3f);
    EXPECT_LT(distance(contact.point + contact.normal * radius, ray.at(contact.distance)), 1e-5f);
    EXPECT_NEAR(distanceTo(shape, contact.point), 0, 1e-5f);
    // A step of 0.1 along the normal must gain the full 0.1 of distance, which a slanted normal
    // would not.
    EXPECT_NEAR(distanceTo(shape, contact.point + contact.normal * 0.1f), 0.1f, 1e-4f);
}

TEST(Casts, EveryContactIsTheFirstTouch) {
    Random random(3);
    int hits = 0;
    for (int i = 0; i < 50000; ++i) {
        const Vec3 a = random.pointInUnitSphere(), b = random.pointInUnitSphere();
        const Quat turn = angleAxis(random.range(0.0f, 360.0f), random.pointInUnitSphere());
        // Some capsules get the same point twice, to cover those without length.
        checkAgainstDistances(Capsule{a, random.range(0, 4) == 0 ? a : b, random.range(0.1f, 0.5f)}, random, hits);
        checkAgainstDistances(OrientedBox{a, turn, {std::fabs(b.x), std::fabs(b.y), std::fabs(b.z)}}, random, hits);
    }
    // Without this, a cast that hardly ever hits could pass, since a miss skips the contact
    // checks.
    EXPECT_GT(hits, 1000);
}

TEST(Overlaps, CapsulesAgainstEveryShape) {
    const Capsule lying = {{-1, 0, 0}, {1, 0, 0}, 0.5f};
    EXPECT_TRUE(overlaps(lying, Capsule{{0, 0.9f, -1}, {0, 0.9f, 1}, 0.5f})) << "crossing";
    EXPECT_FALSE(overlaps(lying, Capsule{{0, 1, -1}, {0, 1, 1}, 0.5f})) << "touching";
    EXPECT_TRUE(overlaps(lying, Capsule{{0.5f, 0.9f, 0}, {3, 0.9f, 0}, 0.5f})) << "parallel";
    // The centre is 0.8 past the end and 0.8 above it, 1.13 away, more than the radii's sum of 1.
    EXPECT_FALSE(overlaps(lying, Sphere{{1.8f, 0.8f, 0}, 0.5f})) << "past the round end";
    const OrientedBox turned = {{0, 1.9f, 0}, angleAxis(45, Vec3::forward()), {1, 1, 1}};
    // Half the diagonal of the turned square is 1.414, and 1.9 - 1.414 = 0.486 lies below the
    // capsule's top at 0.5.
    EXPECT_TRUE(overlaps(lying, turned)) << "the corner points down to 0.486";
    EXPECT_FALSE(overlaps(Capsule{{-1, -0.1f, 0}, {1, -0.1f, 0}, 0.5f}, OrientedBox{{0, 2, 0}, {}, {1, 1, 1}}));
    EXPECT_TRUE(overlaps(Sphere{{0, 2, 0}, 0.1f}, turned)) << "wholly inside";
}

}  // namespace
