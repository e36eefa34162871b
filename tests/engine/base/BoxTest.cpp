/*
 * Stores values in a Box and asks for them back as their own class, as a base, and as types they
 * are not.
 */
#include <gtest/gtest.h>

#include "engine/base/Box.h"

TEST(Box, GivesItsValueAsItsOwnClassOrABaseAndNothingElse) {
    struct Chest {
        int coins = 0;
    };
    struct Named {
        int letters = 4;
    };
    // Chest is the second base, so its address differs from that of the GoldChest, and as must
    // shift the pointer.
    struct GoldChest : Named, Chest {};
    GoldChest gold;
    gold.coins = 7;
    const Box box = gold, copy = box;
    box.as<GoldChest>()->coins = 9;
    ASSERT_TRUE(copy.is<Chest>());
    EXPECT_EQ(copy.as<Chest>()->coins, 9) << "copies share the value; a base lies at its own place";
    EXPECT_FALSE(box.is<int>());
    EXPECT_FALSE(Box(Chest()).is<GoldChest>());
    EXPECT_EQ(*Box(5).as<int>(), 5);
    EXPECT_FALSE(Box(5).is<float>());
    EXPECT_FALSE(Box() || Box(nullptr).is<Chest>());
}
