// The low bits count: two clients that differ in one of them end the same shot differently.
#include <gtest/gtest.h>
#include <random>

#include "game/table/physics/numbers/FBounds.h"
#include "game/table/physics/numbers/FLineSegment.h"
#include "game/table/physics/numbers/FPlane.h"
#include "game/table/physics/numbers/FQuat.h"

namespace {

constexpr Fix64 one = Fix64::one, two = Fix64::two, half = Fix64::half, zero = Fix64::zero;
// A raw number has 32 fractional bits: one is raw 2^32, and smallest is 2^-32, a single step.
constexpr Fix64 largest = Fix64::maxValue, lowest = Fix64::minValue, smallest = Fix64::fromRaw(1);
constexpr std::int64_t upperLimit = largest.raw(), lowerLimit = lowest.raw();

Fix64 number(int whole) { return Fix64(whole); }

}  // namespace

// Each row fixes a rule by its raw bits. Division goes to the nearest step: 2 / 3 is
// 0xAAAAAAAA.AA… and ends in AB, and the tie of smallest / -2, at -0.5 steps, becomes -1. In a
// product half a step goes down, so -0.5 gives -1 but 0.5 gives 0. Results out of range stop at
// the limits instead of wrapping, round takes a tie to the even number, and clamp lets the lower
// bound win when the bounds are crossed.
TEST(Fix64, ComputesTheSameBitsEverywhere) {
    const struct {
        const char* formula;
        Fix64 result;
        std::int64_t raw;
    } cases[] = {
        {"1 / 3", one / number(3), 0x55555555},
        {"2 / 3", two / number(3), 0xAAAAAAAB},
        {"-1 / 3", -one / number(3), -0x55555555},
        {"smallest / -2", smallest / -two, -1},
        {"-smallest * half", -smallest * half, -1},
        {"smallest * half", smallest * half, 0},
        {"-3 * -4", number(-3) * number(-4), 12 * one.raw()},
        {"largest + 1", largest + one, upperLimit},
        {"lowest - 1", lowest - one, lowerLimit},
        {"-lowest", -lowest, upperLimit},
        {"abs(lowest)", abs(lowest), upperLimit},
        {"largest * 2", largest * two, upperLimit},
        {"lowest * 2", lowest * two, lowerLimit},
        {"lowest / -1", lowest / -one, upperLimit},
        {"largest / half", largest / half, upperLimit},
        {"round(2.5)", round(Fix64(2.5)), 2 * one.raw()},
        {"round(-1.5)", round(Fix64(-1.5)), -2 * one.raw()},
        {"clamp between crossed bounds", clamp(one, two, zero), two.raw()},
        {"0.1F", Fix64(0.1F), 0x199999A0},
        {"-0.1F", Fix64(-0.1F), -0x199999A0},
        {"a float out of range", Fix64(-1e30F), lowerLimit},
        {"sqrt(2)", sqrt(two), 0x16A09E668},
        {"sqrt(smallest)", sqrt(smallest), 0x10000},
        {"sqrt(largest)", sqrt(largest), 199032864766430},
        {"a large root below the nearest one", sqrt(Fix64::fromRaw(8197740730706032361)), 187640689455857},
        {"sin(1)", sin(one), 0xD76AA478},
        {"sin(-pi / 2)", sin(-Fix64::piOver2), -one.raw()},
        {"sin(pi)", sin(Fix64::pi), 0},
        {"cos(pi)", cos(Fix64::pi), -one.raw()},
        {"cos(0)", cos(zero), one.raw()},
        {"acos(-1)", acos(-one), Fix64::pi.raw()},
        {"acos(1)", acos(one), 0},
        {"pow(2, 10)", pow(two, number(10)), 1024 * one.raw()},
        {"pow(half, 2)", pow(half, two), one.raw() / 4},
        {"pow(0, 0)", pow(zero, zero), one.raw()},
        {"degrees to radians", Fix64::deg2Rad, 0x477D1A9},
        {"radians to degrees", Fix64::rad2Deg, 0x394BB82F67},
    };
    for (const auto& [formula, result, raw] : cases) EXPECT_EQ(result.raw(), raw) << formula;
    // The whole part is rounded down, not towards zero: -0.5 lies between -1 and 0 and gives -1.
    EXPECT_EQ(Fix64(-0.5).wholePart(), -1);
    EXPECT_EQ(Fix64(-1234.0625).toString(), "-1234.0625");
}

// A result that is merely too large is cut to the limit, but an operation without a result throws.
// The borders are exact: one step above 1 is already too much for acos, and pow refuses a negative
// base even with a whole exponent, though pow(0, 0) is 1.
TEST(Fix64, RefusesWhatHasNoResult) {
    EXPECT_THROW(one / zero, std::domain_error);
    EXPECT_THROW(sqrt(-smallest), std::domain_error);
    EXPECT_THROW(acos(one + smallest), std::domain_error);
    EXPECT_THROW(pow(zero, -one), std::domain_error);
    EXPECT_THROW(pow(-one, two), std::domain_error);
}

// The sines come from the C library, so a library that rounds otherwise shows here.
TEST(Fix64, SinesAgreeOverAWholeTurn) {
    std::uint64_t digest = 0;
    // Steps of 32,000 raw units give about 843,000 angles in a turn. Multiplying by 31 makes the
    // digest depend on the order as well as the values, and the unsigned type lets it wrap, also
    // for negative sines, without undefined behaviour.
    for (std::int64_t angle = 0; angle < Fix64::piTimes2.raw(); angle += 32'000)
        digest = digest * 31 + static_cast<std::uint64_t>(sin(Fix64::fromRaw(angle)).raw());
    EXPECT_EQ(digest, 7604178863109519075U);
}

// The root starts from a guess in floating point, which must never show.
TEST(Fix64, RootsAreTheNearestOnes) {
    std::mt19937_64 random(5);
    for (int i = 0; i < 100'000; i++) {
        // A shift of 1 to 63 bits clears the sign and spreads the numbers over all magnitudes;
        // random bits alone would hardly ever give a small one.
        const auto number = static_cast<std::int64_t>(random() >> (1 + random() % 63));
        // For a raw number n the exact root is sqrt(n * 2^32) in raw units. Being nearest means
        // lying within half a unit of it; doubled and squared, that is (2 * root - 1)^2 <= n *
        // 2^34 <= (2 * root + 1)^2. For n = 1 the root is 65536, and 131071^2 < 2^34 < 131073^2.
        // The products exceed 64 bits, hence __int128.
        const __int128 root = sqrt(Fix64::fromRaw(number)).raw(), fourTimes = static_cast<__int128>(number) << 34;
        // For a root of 0 the lower bound would be (-1)^2 = 1 and fail for the number 0, so the
        // last factor turns it into 0.
        ASSERT_LT((2 * root - 1) * (2 * root - 1) * (root > 0), fourTimes + 1) << number;
        ASSERT_GT((2 * root + 1) * (2 * root + 1), fourTimes) << number;
    }
}

TEST(FVector3, RoundsAsItsFormulasSay) {
    const FVector3 v{number(3), zero, number(4)};
    EXPECT_EQ(normalize(v), (FVector3{Fix64::fromRaw(0x9999999A), zero, Fix64::fromRaw(0xCCCCCCCD)}));
    // The same fractions as above, one step lower: 3 / 5 is 0x99999999.99…, which normalize rounds
    // up and the division of a vector leaves below. Swapping one for the other changes the low
    // bits.
    EXPECT_EQ(v / number(5), (FVector3{Fix64::fromRaw(0x99999999), zero, Fix64::fromRaw(0xCCCCCCCC)}));
    // Too short to have a direction.
    EXPECT_EQ(normalize({smallest, smallest, smallest}), FVector3::zero);
    // The square of smallest is 2^-64, far below one step, so the vector projected on has no
    // length to divide by.
    EXPECT_EQ(project(v, {smallest, zero, zero}), FVector3::zero);
    EXPECT_EQ(project({one, two, number(3)}, {zero, zero, two}), (FVector3{zero, zero, number(3)}));
}

TEST(FQuat, TurnsInTheOrderOfItsFactors) {
    // With w last and zero, each of these is a half turn about its axis. Swapping the factors
    // gives the negated quaternion, which is the same rotation but not the same bits.
    const FQuat aboutX{one, zero, zero, zero}, aboutY{zero, one, zero, zero}, aboutZ{zero, zero, one, zero};
    EXPECT_EQ(FQuat::identity * aboutX, aboutX);
    EXPECT_EQ(aboutX * aboutY, aboutZ);
    EXPECT_EQ(aboutY * aboutX, aboutZ * -one);
}

TEST(Geometry, EndsAndFacesBelongToTheirShapes) {
    // The second argument is the full size, so this box reaches from -1 to 1 on each axis. A box
    // of the same size centred at x = 2 begins at x = 1 and still touches it; one step further it
    // doesn't.
    const FBounds box(FVector3::zero, FVector3::one * two);
    EXPECT_TRUE(box.contains(FVector3::one));
    EXPECT_FALSE(box.contains({one + smallest, zero, zero}));
    EXPECT_TRUE(box.intersects({FVector3::right * two, FVector3::one * two}));
    EXPECT_FALSE(box.intersects({FVector3::right * (two + smallest), FVector3::one * two}));

    const FLineSegment line(FVector3::zero, FVector3::right);
    // Points beyond an end are answered with that end: x = 2 gives 1 and x = -2 gives 0.
    EXPECT_EQ(line.closestPoint({two, one, zero}), FVector3::right);
    EXPECT_EQ(line.closestPoint({-two, one, zero}), FVector3::zero);
    EXPECT_EQ(line.closestPoint({half, one, zero}), FVector3::right * half);

    const FPlane ground(FVector3::up, FVector3::zero);
    // The distance is signed. From a height of 1 the ground is 1 ahead looking down and 1 behind
    // looking up; a parallel ray gives 0, the same as a start on the plane would.
    EXPECT_EQ(ground.distanceAlong({FVector3::up, FVector3::down}), one);
    EXPECT_EQ(ground.distanceAlong({FVector3::up, FVector3::up}), -one);
    EXPECT_EQ(ground.distanceAlong({FVector3::up, FVector3::right}), zero);
    // This point lies in the plane itself, which doesn't count as in front.
    EXPECT_FALSE(ground.isInFront(FVector3::right));
}
