/*
 * Compares arithmetic helpers and easing curves with results worked out by hand. The checks lean
 * towards the borders: indexes outside the range, negative numbers, points beyond the ends of a
 * segment and unknown curve numbers.
 */
#include <gtest/gtest.h>

#include "game/core/maths/EasingUtil.h"
#include "game/core/maths/MathUtil.h"

namespace {

TEST(MathUtil, Combinations) {
    EXPECT_EQ(MathUtil::nChooseK(5, 3), 10);
    EXPECT_EQ(MathUtil::nChooseK(3, 5), 0);
    EXPECT_EQ(MathUtil::nChooseK(4, 0), 1);
    EXPECT_EQ(MathUtil::nChooseK(15, 7), 6435);
    const std::vector<char> items{'a', 'b', 'c', 'd'};
    std::string all;
    // There are six pairs, numbered 0 to 5. Both -1 and 6 give an empty list, which leaves the
    // blank in front and the second one at the end.
    for (int n = -1; n <= 6; ++n) {
        for (const char item : MathUtil::getNthCombinationOfSizeK(n, 2, items)) all += item;
        all += ' ';
    }
    EXPECT_EQ(all, " ab ac ad bc bd cd  ");
}

TEST(MathUtil, CutsTowardsZero) {
    EXPECT_EQ(MathUtil::roundToZero(2.789, 2), 2.78f);
    EXPECT_EQ(MathUtil::roundToZero(-2.789, 1), -2.7f);
}

TEST(MathUtil, NearestPointOfASegment) {
    const Vec3 a{1, 0, 0}, b{3, 0, 0};
    EXPECT_EQ(MathUtil::ProjectPointOnLineSegment(a, b, {2.5, 4, 1}), (Vec3{2.5, 0, 0}));
    EXPECT_EQ(MathUtil::ProjectPointOnLineSegment(a, b, {0, 1, 0}), a);
    EXPECT_EQ(MathUtil::ProjectPointOnLineSegment(a, b, {9, 1, 0}), b);
    // Both ends are the same, so there is no direction to project on, and the point itself comes
    // back.
    EXPECT_EQ(MathUtil::ProjectPointOnLineSegment(a, a, {9, 1, 0}), a);
}

TEST(EasingUtil, NumbersOfCurves) {
    // A quarter of the way at half time: 10 + 10 * 0.5 * 0.5 = 12.5.
    EXPECT_EQ(EasingUtil::getEaseValue(10, 20, 0.5, 7, false), 12.5);
    const float outCubic = 1 - 0.75f * 0.75f * 0.75f;
    for (const int option : {11, 23, 99, -1})
        EXPECT_FLOAT_EQ(EasingUtil::getClampedEaseValue(0.25, option, true), outCubic) << option;
    EXPECT_NE(EasingUtil::getClampedEaseValue(0.25, 23, false), outCubic);
    EXPECT_EQ(EasingUtil::getClampedEaseValue(7, 3, true), 1);
}

}  // namespace
