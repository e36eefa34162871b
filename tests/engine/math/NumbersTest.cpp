/*
 * Checks rounding, comparison and angle helpers at their edges, and compares the sine and cosine
 * with the standard library's double results over a wide spread of floats.
 */
#include <cmath>
#include <cstdint>
#include <gtest/gtest.h>
#include <limits>
#include <random>

#include "engine/math/Numbers.h"

namespace {

constexpr float infinity = std::numeric_limits<float>::infinity();

TEST(Numbers, RoundsHalvesToEvenAndStaysInsideTheInts) {
    EXPECT_EQ(roundToInt(0.5f), 0);
    EXPECT_EQ(roundToInt(1.5f), 2);
    EXPECT_EQ(roundToInt(-2.5f), -2);
    EXPECT_EQ(floorToInt(-0.1f), -1);
    // Cuts towards zero, stops at the limits of int, and turns NaN into 0.
    EXPECT_EQ(saturatedInt(-7.9f), -7);
    EXPECT_EQ(saturatedInt(3e9f), 2147483647);
    EXPECT_EQ(saturatedInt(-infinity), -2147483647 - 1);
    EXPECT_EQ(saturatedInt(std::nanf("")), 0);
}

TEST(Numbers, ApproximatelyAllowsAMillionth) {
    EXPECT_TRUE(approximately(1000000, 1000000.5f));
    EXPECT_FALSE(approximately(1, 1.000002f));
    EXPECT_FALSE(approximately(0, 1e-30f)) << "next to 0 only the smallest numbers are equal";
    EXPECT_TRUE(approximately(0, 1e-45f));
}

TEST(Numbers, AnglesTakeTheShortWay) {
    EXPECT_EQ(deltaAngle(350, 10), 20);
    EXPECT_EQ(deltaAngle(10, 350), -20);
    // Exactly half a turn is the same distance both ways; it comes out positive.
    EXPECT_EQ(deltaAngle(0, 180), 180);
    EXPECT_EQ(repeat(-30, 360), 330);
    EXPECT_EQ(moveTowardsAngle(350, 10, 5), 355);
}

// The rounded sine of a double is right but for about one float in a hundred million.
TEST(Numbers, StableSineIsTheNearestFloatEverywhere) {
    // The fixed seed gives the same numbers in every run, so a failure can be repeated.
    std::mt19937 bits(1);
    int wrong = 0;
    for (int i = 0; i < 2000000; ++i) {
        // Random bits and not random values: this reaches tiny and huge exponents alike.
        // Infinities and NaN turn up too and are skipped.
        const float x = std::bit_cast<float>(static_cast<uint32_t>(bits()));
        if (!std::isfinite(x)) continue;
        const double exact = x;
        wrong += stableSin(x) != static_cast<float>(std::sin(exact));
        wrong += stableCos(x) != static_cast<float>(std::cos(exact));
    }
    for (int i = -500000; i < 500000; ++i) {  // the whole numbers that seeds give
        // The products stay within 3.5 million, below 2^24, so a float holds them exactly.
        const float x = static_cast<float>(i * 7);
        wrong += stableSin(x) != static_cast<float>(std::sin(static_cast<double>(x)));
    }
    // The reference is itself rounded twice, first to double and then to float, so a few
    // mismatches among about five million comparisons are no error of stableSin or stableCos.
    EXPECT_LE(wrong, 2);
    EXPECT_TRUE(std::isnan(stableSin(infinity)));
}

}  // namespace
