// Tie-breaks, and the mending of layouts that were drawn by hand.
#include "engine/types/Json.h"
#include "game/table/layouts/LayoutAutoCorrector.h"
#include "game/table/layouts/TieBreakLayouts.h"
#include "tests/game/table/physics/TableTest.h"

using namespace PoolUtils;

class DrawnLayoutsTest : public TableTest {
protected:
    // Sets nothing but the positions; the other fields of the balls keep their defaults.
    static GameLayout layout(const std::vector<Vec3>& balls) {
        GameLayout layout;
        for (const Vec3 position : balls) layout.mPoolBalls.emplace_back().position = position;
        return layout;
    }
};

TEST_F(DrawnLayoutsTest, BothPlayersGetTheSameTieBreakSideBySide) {
    const GameLayout drawn = getFastPlayTieBreakLayout(table->tableSize());
    const float width = table->clothBounds().size().z;
    std::set<float> ways;
    for (std::int32_t seed = 1; seed <= 20; ++seed) {
        // The seed moves the ring and leaves the ball where it was drawn. Calling it twice with
        // the same seed must give the same text, since both players' layouts depend on it.
        const GameLayout mine = alterFastPlayLayout(drawn, table->clothSpace(), Vec3::right(), seed);
        EXPECT_EQ(toJson(mine), toJson(alterFastPlayLayout(drawn, table->clothSpace(), Vec3::right(), seed)));
        const Vec3 ball = mine.mPoolBalls[0].position, ring = mine.mTargetRings[0].position;
        EXPECT_NEAR(distance(ball, drawn.mPoolBalls[0].position), 0, 1e-6f);
        // How far the ring lies ahead of the ball along x. The checks after the loop want 20
        // different values for 20 seeds, and none below 0.1.
        ways.insert(ring.x - ball.x);

        // The other player's copy is moved by a third of the cloth's width towards negative z.
        // Ball and ring move together, so their distance stays the same and both must still lie on
        // the cloth.
        const GameLayout theirs = getShiftedFastPlayLayout(mine, width);
        for (const GameLayout* const one : {&mine, &theirs}) {
            EXPECT_TRUE(table->clothBounds().contains(one->mPoolBalls[0].position));
            EXPECT_TRUE(table->clothBounds().contains(one->mTargetRings[0].position));
        }
        EXPECT_NEAR(theirs.mPoolBalls[0].position.z, ball.z - 0.3333f * width, 1e-6f);
        EXPECT_NEAR(distance(theirs.mTargetRings[0].position, theirs.mPoolBalls[0].position), distance(ring, ball),
                    1e-6f);
    }
    EXPECT_EQ(ways.size(), 20u);
    EXPECT_GE(*ways.begin(), 0.1f) << "towards the far rail";
}

TEST_F(DrawnLayoutsTest, FromTheMiddleOfTheTableTheRingLiesOnEitherSide) {
    GameLayout drawn = getFastPlayTieBreakLayout(8);
    drawn.mPoolBalls[0].position = onCloth(0, 0);
    int ahead = 0;
    // Adds 1 whenever the ring lies on the positive side of x. Between 3 and 17 of 20 seeds must
    // do so, which shows that both directions occur without fixing an exact share.
    for (std::int32_t seed = 1; seed <= 20; ++seed)
        ahead += alterFastPlayLayout(drawn, table->clothSpace(), Vec3::right(), seed).mTargetRings[0].position.x > 0;
    EXPECT_GT(ahead, 2);
    EXPECT_LT(ahead, 18);
}

TEST_F(DrawnLayoutsTest, OnlyTieBreaksOnTheClothAreMoved) {
    // One layout has a ring too many, the other a ball at z = 3, off the cloth. Both must come
    // back unchanged.
    GameLayout twoRings = getFastPlayTieBreakLayout(8), outside = getFastPlayTieBreakLayout(8);
    twoRings.mTargetRings.emplace_back();
    outside.mPoolBalls[0].position.z = 3;
    for (const GameLayout& layout : {twoRings, outside})
        EXPECT_EQ(toJson(alterFastPlayLayout(layout, table->clothSpace(), Vec3::right(), 5)), toJson(layout));
    EXPECT_EQ(toJson(getShiftedFastPlayLayout(twoRings, 1)), toJson(twoRings));
}

TEST_F(DrawnLayoutsTest, FaultyPlacesAreMended) {
    // Half the cloth's extent, which is the distance from its middle to the rails, as positions
    // are counted from the middle.
    const Vec3 corner = table->clothSpace().worldScale() * 0.5f;
    const float x = corner.x, z = corner.z;
    // Balls touch at 0.07, twice their radius of 0.035, so 0.0699 is just too close. The outer
    // balls "between two" are about 0.1 apart, too little for the middle one to fit in between
    // unless they give way. Balls at one place have no direction in which to be pushed apart, so
    // those cases need a way out of their own.
    const struct {
        const char* name;
        std::vector<Vec3> drawn;
        bool isFaulty = true;
    } layouts[] = {
        {"touching", {onCloth(0, 0), onCloth(0.07f, 0)}, false},
        {"overlapping", {onCloth(0, 0), onCloth(0.0699f, 0)}},
        {"between two", {onCloth(-0.05f, 0), onCloth(0, 0), onCloth(0.05f, 0.01f)}},
        {"a heap", {onCloth(0, 0), onCloth(0.03f, 0), onCloth(0, 0.03f), onCloth(0.03f, 0.03f), onCloth(0.05f, 0)}},
        {"in a corner", {onCloth(x - 0.01f, z - 0.02f), onCloth(0, 0)}},
        {"a rack at the rail", {onCloth(0, z - 0.01f), onCloth(0, z - 0.08f), onCloth(0.07f, z - 0.08f)}},
        {"at one place", {onCloth(0, 0), onCloth(0, 0)}},
        {"all at one place", std::vector(16, onCloth(0, 0))},
    };
    for (const auto& [name, drawn, isFaulty] : layouts) {
        SCOPED_TRACE(name);
        LayoutAutoCorrector corrector(layout(drawn), *table);
        EXPECT_EQ(corrector.isValid(), !isFaulty);
        const GameLayout& mended = corrector.autoCorrect();
        EXPECT_TRUE(corrector.isValid());
        // A sound layout must come back exactly as drawn, and a faulty one has to differ.
        EXPECT_EQ(toJson(mended) == toJson(layout(drawn)), !isFaulty);
    }
}

TEST_F(DrawnLayoutsTest, ARackKeepsItsShape) {
    const float z = table->clothSpace().worldScale().z * 0.5f;
    LayoutAutoCorrector corrector(layout({onCloth(0, z - 0.01f), onCloth(0, z - 0.08f), onCloth(0.07f, z - 0.08f)}),
                                  *table);
    const auto& balls = corrector.autoCorrect().mPoolBalls;
    // The first ball is 0.01 from the rail line and needs its radius of 0.035, so it moves by
    // 0.025. Moved alone it would overlap the second, which starts 0.07 away, so the distances
    // below show that the neighbours moved along.
    EXPECT_NEAR(balls[0].position.z, z - 0.035f, 1e-5f);
    EXPECT_NEAR(distance(balls[0].position, balls[1].position), 0.07f, 1e-6f);
    EXPECT_NEAR(distance(balls[1].position, balls[2].position), 0.07f, 1e-6f);
}
