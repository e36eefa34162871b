/*
 * Pins down the conventions of vectors, quaternions and matrices: which way a positive angle
 * turns, in what order Euler angles apply, and where clip space begins and ends. It also feeds in
 * degenerate input such as zero lengths, opposite directions and singular matrices, which must
 * give a defined result instead of NaN. Results that pass through trigonometry are compared with a
 * tolerance, those promised exactly with EXPECT_EQ.
 */
#include <cmath>
#include <gtest/gtest.h>
#include <ostream>

#include "engine/math/Matrix4.h"
#include "engine/math/Quat.h"

// GoogleTest looks for PrintTo in the namespace of the printed type, so these two stand outside
// the unnamed namespace below.
void PrintTo(const Vec3& v, std::ostream* out) { *out << "(" << v.x << ", " << v.y << ", " << v.z << ")"; }
void PrintTo(const Quat& q, std::ostream* out) {
    *out << "(" << q.x << ", " << q.y << ", " << q.z << ", " << q.w << ")";
}

namespace {

// The expected value is variadic because the preprocessor splits Vec3{1, 2, 3} at its commas. The
// tolerance in isNear grows with the length of the expected vector, since float errors do too.
#define EXPECT_NEAR_TO(actual, ...) EXPECT_PRED2(isNear, (actual), (__VA_ARGS__))
bool isNear(Vec3 a, Vec3 b) { return length(a - b) < 2e-6f * (1 + length(b)); }

TEST(Vec, NormalizeNeverGivesNaN) {
    EXPECT_EQ(normalize(Vec3{0, 3, -4}), (Vec3{0, 0.6f, -0.8f}));
    // A vector this short counts as having no direction and gives zero.
    EXPECT_EQ(normalize(Vec3{0, 0.00001f, 0}), Vec3());
    EXPECT_EQ(normalize(Vec3()), Vec3());
}

TEST(Vec, AnglesHaveTheSignOfTheAxis) {
    EXPECT_FLOAT_EQ(angle(Vec3::forward(), Vec3::right()), 90);
    EXPECT_FLOAT_EQ(signedAngle(Vec3::forward(), Vec3::right(), Vec3::up()), 90);
    EXPECT_FLOAT_EQ(signedAngle(Vec3::right(), Vec3::forward(), Vec3::up()), -90);
    EXPECT_EQ(angle(Vec3::forward(), Vec3{1e-9f, 0, 0} * 1e-7f), 0);
}

TEST(Vec, TurningStepsStopAtTheTarget) {
    const Vec3 forward = Vec3::forward(), right = Vec3::right() * 3;
    // The last argument limits the change of length. With 0 the result keeps length 1 although the
    // target has length 3, and only turns by 0.5 radians.
    EXPECT_NEAR_TO(rotateTowards(forward, right, 0.5f, 0), Vec3{std::sin(0.5f), 0, std::cos(0.5f)});
    EXPECT_EQ(rotateTowards(forward, right, 4, 9), right);
    // Between opposite directions there is no single axis to turn about; one has to be chosen
    // without losing the length.
    EXPECT_FLOAT_EQ(length(rotateTowards(forward, -forward, 1, 0)), 1);
    // Direction and length are interpolated separately: 45 degrees, and (1 + 3) / 2 = 2.
    EXPECT_NEAR_TO(slerpUnclamped(forward, right, 0.5f), normalize(Vec3{1, 0, 1}) * 2);
    EXPECT_EQ(moveTowards(forward, right, 100), right);
}

TEST(Quat, YawTurnsForwardToRight) {
    EXPECT_NEAR_TO(angleAxis(90, Vec3::up()) * Vec3::forward(), Vec3::right());
    // A positive x angle tips forward downwards.
    EXPECT_NEAR_TO(euler(90, 0, 0) * Vec3::forward(), -Vec3::up());
    EXPECT_NEAR_TO(euler(0, 0, 90) * Vec3::right(), Vec3::up());
}

TEST(Quat, EulerAnglesTurnAboutZThenXThenYAndReadBack) {
    const Vec3 cases[] = {{10, 20, 30}, {350, 181, 270}, {-20, -40, 500}, {0, 359, 0}, {90, 45, 0}, {-90, 300, 0}};
    for (const Vec3 angles : cases) {
        const Quat q = euler(angles);
        // The rightmost factor acts first, so this turns about z, then x, then y.
        const Quat steps =
            angleAxis(angles.y, Vec3::up()) * angleAxis(angles.x, Vec3::right()) * angleAxis(angles.z, Vec3::forward());
        EXPECT_TRUE(equal(q, steps)) << ::testing::PrintToString(angles);
        const Vec3 read = eulerAngles(q);
        for (const float angle : {read.x, read.y, read.z}) EXPECT_TRUE(angle >= 0 && angle < 360) << angle;
        // q and -q are the same rotation, hence the absolute value. The angles read back may
        // differ from those put in, so the rotations are compared.
        EXPECT_NEAR(std::fabs(dot(euler(read), q)), 1, 1e-6) << ::testing::PrintToString(read);
    }
    EXPECT_NEAR_TO(eulerAngles(euler(350, 20, 30)), Vec3{350, 20, 30});
    // At x = 90 the y and z angles turn about the same line, and only their combination is
    // determined. Reading back puts it into y and leaves z at 0.
    EXPECT_NEAR_TO(eulerAngles(euler(90, 45, 0)), Vec3{90, 45, 0});  // a camera that looks straight down
    EXPECT_NEAR_TO(eulerAngles(euler(90, 270, 0)), Vec3{90, 270, 0});
}

TEST(Quat, LookRotationAlwaysGivesARotation) {
    const Vec3 way = normalize(Vec3{1, -2, 3});
    EXPECT_NEAR_TO(lookRotation(way) * Vec3::forward(), way);
    EXPECT_NEAR((lookRotation(way) * Vec3::right()).y, 0, 1e-6);
    EXPECT_EQ(lookRotation(Vec3()), Quat());
    // Looking straight up runs along the default up vector, which then cannot tell where right is.
    // The result still has to be a proper rotation.
    EXPECT_TRUE(equal(lookRotation(Vec3::up()), euler(-90, 0, 0)));
    EXPECT_EQ(angle(lookRotation(-Vec3::forward(), Vec3::forward()), euler(0, 180, 0)), 0);
    // each of the ways to take the largest component
    for (const Vec3 angles : {Vec3{0, 179, 0}, Vec3{179, 0, 0}, Vec3{0, 0, 179}, Vec3{10, 10, 10}}) {
        const Quat q = euler(angles);
        EXPECT_NEAR(std::fabs(dot(lookRotation(q * Vec3::forward(), q * Vec3::up()), q)), 1, 1e-6);
    }
}

TEST(Quat, InterpolationGoesTheShortWayRound) {
    const Quat from = euler(0, 350, 0), to = euler(0, 30, 0);
    // From 350 to 30 the way through 0 is 40 degrees, not 320, so a quarter of it is 10 and the
    // middle lies at 10.
    EXPECT_NEAR(angle(from, to), 40, 1e-4);
    EXPECT_EQ(angle(from, from), 0);
    EXPECT_NEAR(angle(slerp(from, to, 0.25f), from), 10, 1e-3);
    EXPECT_EQ(slerp(from, to, 7), to);
    EXPECT_NEAR(angle(lerp(from, to, 0.5f), euler(0, 10, 0)), 0, 1e-4);
    EXPECT_NEAR(angle(rotateTowards(from, to, 15), from), 15, 1e-3);
    EXPECT_EQ(rotateTowards(from, to, 100), to);
}

TEST(Quat, NormalizeLeavesAUnitRotationUntouched) {
    // The squared length is about 1.0000004. Something this close to 1 is returned bit for bit, so
    // normalizing again and again does not make a rotation drift.
    const Quat almost = {0.0000003f, 0.6f, 0, 0.80000025f};
    EXPECT_EQ(normalize(almost), almost);
    const Quat once = normalize(Quat{1, 2, 3, 4});
    EXPECT_EQ(normalize(once), once);
    EXPECT_NEAR(dot(once, once), 1, 1e-6);
    EXPECT_EQ(normalize(Quat{0, 0, 0, 0}), Quat());
}

TEST(Matrix4, PosesInvertAndProject) {
    const Matrix4 world = pose({1, 2, 3}, euler(20, 40, 60), {2, 3, -4});
    // Scale acts first, then rotation, then translation: (0, 1, 0) becomes (0, 3, 0) before it is
    // turned and moved.
    EXPECT_NEAR_TO(world.transformPoint({0, 1, 0}), Vec3{1, 2, 3} + euler(20, 40, 60) * Vec3{0, 3, 0});
    EXPECT_NEAR_TO(inverse(world).transformPoint(world.transformPoint({5, 6, 7})), Vec3{5, 6, 7});
    EXPECT_FLOAT_EQ(determinant(world), -24);
    // A matrix that flattens an axis has no inverse; the result is all zeros.
    EXPECT_EQ(inverse(scaling({1, 0, 1})), (Matrix4{{{}, {}, {}, {}}}));

    const Vec3 eye = {0, 5, 0};
    // The camera hangs at height 5 and looks down, so y = 4 lies on the near plane at distance 1
    // and y = -5 on the far plane at 10. There the view reaches 10 up and, with an aspect of 2, 20
    // sideways.
    const Matrix4 clip = perspective(90, 2, 1, 10) * viewMatrix(eye, euler(90, 0, 0));
    EXPECT_NEAR_TO(clip.projectPoint({0, 4, 0}), Vec3{0, 0, -1});
    EXPECT_NEAR_TO(clip.projectPoint({0, -5, 10}), Vec3{0, 1, 1});
    EXPECT_NEAR_TO(clip.projectPoint({20, -5, 0}), Vec3{1, 0, 1});
    const Matrix4 flat = orthographic(-2, 2, 0, 1, 1, 3) * viewMatrix({}, {});
    EXPECT_NEAR_TO(flat.projectPoint({2, 0, 3}), Vec3{1, -1, 1});
    EXPECT_NEAR_TO(inverse(clip).projectPoint(clip.projectPoint({1, 2, 3})), Vec3{1, 2, 3});
}

}  // namespace
