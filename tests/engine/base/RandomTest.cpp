/*
 * Pins down two generators. SubtractiveRandom must give fixed numbers for a seed, and its ranges
 * are derived from them. Random is checked for the ends of its ranges, for repeating by seed, and
 * for a script that answers in place of the sequence.
 */
#include <gtest/gtest.h>
#include <set>

#include "engine/base/Exception.h"
#include "engine/base/Random.h"
#include "engine/math/Vec.h"

namespace {

// Seeds 1 and -1 share a sequence, as the sign is dropped. INT32_MIN has no positive counterpart;
// it begins like 0 and departs from it at the third number.
TEST(SubtractiveRandom, EverySeedHasItsFixedSequence) {
    struct Case {
        int32_t seed;
        int32_t first, second, third, hundredAndThird;
    };
    const Case cases[] = {
        {0, 1559595546, 1755192844, 1649316166, 1353761627},
        {1, 534011718, 237820880, 1002897798, 1020019581},
        {-1, 534011718, 237820880, 1002897798, 1020019581},
        {42, 1434747710, 302596119, 269548474, 221497577},
        {1000000000, 1965755388, 874852998, 527432995, 1694250536},
        {INT32_MIN, 1559595546, 1755192844, 1649316172, 1353761647},
    };
    for (const Case& c : cases) {
        SubtractiveRandom random(c.seed);
        EXPECT_EQ(random.next(), c.first) << c.seed;
        EXPECT_EQ(random.next(), c.second) << c.seed;
        EXPECT_EQ(random.next(), c.third) << c.seed;
        // Three numbers are drawn already and 99 more here, so the next is number 103.
        for (int i = 3; i < 102; ++i) random.next();
        EXPECT_EQ(random.next(), c.hundredAndThird) << c.seed;
    }
}

TEST(SubtractiveRandom, Ranges) {
    SubtractiveRandom random(1);
    // The first number for seed 1 is 534011718, which is 0.2487 of INT32_MAX, hence 24 of 100.
    EXPECT_EQ(random.next(100), 24);
    EXPECT_EQ(random.next(100), 11);
    EXPECT_EQ(random.next(100), 46);
    EXPECT_EQ(random.next(7, 7), 7);
    for (int i = 0; i < 100; ++i) {
        // The width of 4000000000 does not fit into an int32_t.
        const int32_t x = random.next(-2000000000, 2000000000);
        EXPECT_TRUE(x >= -2000000000 && x < 2000000000);
    }
    EXPECT_THROW(random.next(-1), Exception);
    EXPECT_THROW(random.next(2, 1), Exception);
}

TEST(Random, RangesReachTheirEnds) {
    Random random(5);
    std::set<int> seen;
    for (int i = 0; i < 200; ++i) seen.insert(random.range(-1, 3));
    // Whole numbers leave out the upper end 3, while the float range below may reach both of its
    // ends.
    EXPECT_EQ(seen, (std::set<int>{-1, 0, 1, 2}));
    for (int i = 0; i < 200; ++i) {
        const float x = random.range(-0.5f, 0.25f);
        EXPECT_TRUE(x >= -0.5f && x <= 0.25f);
        EXPECT_LE(length(random.pointInUnitSphere()), 1);
    }
    EXPECT_EQ(random.range(4, 4), 4);
    EXPECT_NO_THROW(random.range(INT32_MIN, INT32_MAX));
    EXPECT_THROW(random.range(2, 1), Exception);
}

TEST(Random, ASeedRepeatsAndAScriptDecides) {
    Random one(9), other(1);
    other.seed(9);
    EXPECT_EQ(one.range(0, 1000000), other.range(0, 1000000));

    const uint64_t before = one.draws();
    one.script({3, 0.5, 5});
    EXPECT_EQ(one.range(0, 4), 3);
    EXPECT_EQ(one.range(0.0f, 1.0f), 0.5f);
    EXPECT_THROW(one.range(0, 5), Exception) << "the upper end is left out";
    // The refused 5 counts as a draw too.
    EXPECT_EQ(one.draws(), before + 3);
    EXPECT_EQ(one.range(0, 1000000), other.range(0, 1000000)) << "a script takes nothing from the sequence";
}

}  // namespace
