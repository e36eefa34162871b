// Layouts that both machines of a match vary alike, racks and spin points.
#include "engine/data/Culture.h"
#include "engine/types/Json.h"
#include "game/table/layouts/ArrayShuffler.h"
#include "game/table/layouts/PoolUtils.h"
#include "tests/game/table/physics/TableTest.h"

using namespace PoolUtils;
using ChallengeType = ChallengeBall::BallType;

TEST(Seeds, AreTheSameEverywhere) {
    // Both machines derive the seed from the match's id, so the values are pinned as numbers. The
    // empty id has a seed too, and one id holds letters beyond ASCII, which ties down how they are
    // counted.
    const std::pair<const char*, std::int32_t> seeds[] = {
        {"", 319274370}, {"m-1", 1615564091}, {"Köö · 12", 443580972}, {"match/2026-12-26/0042", 791281110}};
    for (const auto& [matchId, seed] : seeds) EXPECT_EQ(getSeed(matchId), seed) << matchId;
}

TEST(ArrayShuffler, EverySeedHasItsFixedOrder) {
    const std::vector<int> items{0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11};
    // Pinned orders, with zero, a negative seed and both ends of the range. The smallest is
    // written as a difference because 2147483648 doesn't fit an int. A change to the generator or
    // to the way the shuffle draws from it would show here.
    const std::pair<std::int32_t, std::vector<int>> orders[] = {
        {0, {0, 3, 5, 1, 8, 2, 6, 10, 4, 9, 7, 11}},
        {7, {10, 7, 3, 2, 6, 5, 4, 1, 8, 9, 0, 11}},
        {-5, {0, 8, 2, 5, 4, 3, 6, 7, 1, 9, 10, 11}},
        {2147483647, {10, 1, 9, 3, 4, 6, 5, 7, 8, 2, 0, 11}},
        {-2147483647 - 1, {1, 0, 8, 5, 4, 3, 6, 11, 2, 9, 10, 7}},
    };
    for (const auto& [seed, order] : orders) EXPECT_EQ(ArrayShuffler<int>(items, seed).shuffle(), order) << seed;
    EXPECT_EQ(ArrayShuffler<int>({5}, 3).shuffle(), std::vector<int>{5});
}

class LayoutsTest : public TableTest {
protected:
    // Balls 0, 3, 9 and 11 lie at x = -0.5, -0.2, 0.4 and 0.6. Ball 0 is the one without a
    // challenge configuration. The valid pockets 0, 4 and 5 are spread over both long rails.
    static GameLayout layout(RandomType randomType) {
        GameLayout layout;
        for (const int id : {0, 3, 9, 11}) {
            GameLayout::MPoolBall ball;
            ball.id = id;
            ball.position = onCloth(-0.5f + 0.1f * static_cast<float>(id), 0.2f);
            if (id) ball.challengeBallConfig.emplace();
            layout.mPoolBalls.push_back(ball);
        }
        layout.mTargetRings.resize(3);
        layout.mTargetRings[1].position = {0.4f, 0, -0.2f};
        layout.challengeMetaInfo = {.usePocketRule = true,
                                    .randomType = randomType,
                                    .cueballRadiusOfMovement = 0.3f,
                                    .validPocketIds = std::vector{0, 4, 5}};
        return layout;
    }
};

TEST_F(LayoutsTest, OneSeedGivesOneLayoutWithPocketsOnBothLongRails) {
    using enum RandomType;
    for (const RandomType type : {None, Default, FlipOverX, FlipOverY, FlipOverXAndY, NoRandomization}) {
        std::set<std::string> different;
        for (std::int32_t seed = 1; seed <= 20; ++seed) {
            SCOPED_TRACE(seed);
            const GameLayout varied = alterAndRandomizeLayout(layout(type), table->clothSpace(), seed);
            EXPECT_EQ(toJson(varied), toJson(alterAndRandomizeLayout(layout(type), table->clothSpace(), seed)));
            different.insert(toJson(varied));

            const std::vector<int>& pockets = *varied.challengeMetaInfo->validPocketIds;
            // As a set the list keeps its size only if no pocket occurs twice.
            EXPECT_EQ(std::set(pockets.begin(), pockets.end()).size(), pockets.size());
            // Pockets 0 to 2 belong to one long rail and 3 to 5 to the other. Neither side may be
            // left without a pocket.
            const auto onOneSide = std::ranges::count_if(pockets, [](int id) { return id < 3; });
            EXPECT_TRUE(onOneSide > 0 && onOneSide < std::ssize(pockets));
            for (const GameLayout::MPoolBall& ball : varied.mPoolBalls)
                EXPECT_TRUE(table->clothBounds().contains(ball.position));
        }
        // All 20 seeds must differ from one another for each type in the list, None and
        // NoRandomization included.
        EXPECT_EQ(different.size(), 20u);
    }
}

TEST(Pockets, AreChosenAlsoWhenNoTargetBallIsLeft) {
    const MetaInfo rules{
        .usePocketRule = true, .invalidatePocketOnSinkingBall = true, .validPocketIds = std::vector{1, 2}};
    // Two pockets are valid, but with a count of zero the answer is an empty list.
    EXPECT_TRUE(getNewRandomListOfPocketIds(rules, 0, 5).empty());
}

TEST(Pockets, VaryFromShotToShot) {
    using enum ChallengeMetaInfo::PocketVariation;
    // Turning moves each id by one around the six pockets, whatever the number of the shot:
    // clockwise 5 and 0 become 0 and 1, counterclockwise 0 and 3 become 5 and 2. The random result
    // is pinned for seed 77 and shot 0.
    const struct {
        ChallengeMetaInfo::PocketVariation variation;
        std::vector<int> before;
        int shot;
        std::vector<int> after;
    } cases[] = {{RotateClockwise, {5, 0}, 3, {0, 1}},
                 {RotateCounterclockwise, {0, 3}, 3, {5, 2}},
                 {Random, {3, 4}, 0, {0, 1}},
                 {None, {3, 4}, 7, {3, 4}}};
    for (const auto& [variation, before, shot, after] : cases) {
        MetaInfo rules{.usePocketRule = true, .pocketVariation = variation, .validPocketIds = before};
        applyPocketVariation(rules, 77, shot);
        EXPECT_EQ(*rules.validPocketIds, after);
    }
    // The old ids are all zero here, since only their number matters: a random choice has to
    // return as many pockets as there were, up to all six.
    for (int size = 1; size <= 6; ++size) {
        MetaInfo rules{.usePocketRule = true, .pocketVariation = Random, .validPocketIds = std::vector<int>(size)};
        applyPocketVariation(rules, 77, 4);
        EXPECT_EQ(std::ssize(*rules.validPocketIds), size);
    }
}

TEST(MetaInfo, ALayoutThatSaysNothingVaries) {
    // The text "None" is read as Default, whereas NoRandomization is kept as it is.
    EXPECT_EQ(fromJson<MetaInfo>(R"({"randomType":"None"})").randomType, RandomType::Default);
    EXPECT_EQ(fromJson<MetaInfo>(R"({"randomType":"NoRandomization"})").randomType, RandomType::NoRandomization);
}

TEST(MetaInfo, WaysToVaryCanBeCombined) {
    // Names joined by commas are combined, in either order, and the two flips together equal
    // FlipOverXAndY. Default with one flip is written out again as the same list.
    EXPECT_EQ(fromJson<MetaInfo>(R"({"randomType":"FlipOverY, FlipOverX"})").randomType, RandomType::FlipOverXAndY);
    const std::string layout = toJson(fromJson<MetaInfo>(R"({"randomType":"Default, FlipOverX"})"));
    EXPECT_THAT(layout, testing::HasSubstr(R"("randomType":"Default, FlipOverX")"));
}

TEST(Amounts, AreShortenedFromEightCharactersOn) {
    const Culture& before = Culture::current();
    Culture::setCurrent(Culture::find("fr-FR"));  // its separator takes three bytes
    // The result has seven characters but nine bytes, six digits and a separator of three.
    // Counting bytes would shorten it wrongly. The larger amount would take nine characters in
    // full, so it has to be shortened.
    EXPECT_EQ(formatCurrencyAmount(100000), "100\u202F000");
    EXPECT_LT(formatCurrencyAmount(1234567).size(), 8u);
    // The culture is shared by the whole program, so it is put back for the tests that follow.
    Culture::setCurrent(before);
}

TEST(Racks, TouchingBallsAreAGroup) {
    std::vector<Vec3> rack;
    // Builds a triangle of 15 balls. The rows are 0.06062 apart, 0.07 times half the root of
    // three, and each is shifted by half a ball, so neighbours touch within a row and across rows.
    for (int row = 0; row < 5; ++row)
        for (int place = 0; place <= row; ++place)
            rack.push_back(onCloth(0.06062f * static_cast<float>(row),
                                   0.07f * static_cast<float>(place) - 0.035f * static_cast<float>(row)));
    EXPECT_EQ(findRackedGroups(rack).size(), 1u);
    // A ball far from the rack forms a group of its own, and the layout still counts as racked.
    // The two balls below, with a gap of 0.008 between them, don't.
    rack.push_back(onCloth(-1, 0));
    EXPECT_EQ(findRackedGroups(rack).size(), 2u);
    EXPECT_TRUE(areBallsArrangedInRackedGroup(rack));
    EXPECT_FALSE(areBallsArrangedInRackedGroup(std::vector{onCloth(0, 0), onCloth(0.078f, 0)}));
}

TEST(SpinPoints, ComeBackFromTheBall) {
    const Vec3 ball = onCloth(0.3f, -0.2f);
    for (const Vec3 aim : {Vec3{1, 0, 0}, Vec3{0, 0, -1}, normalize(Vec3{-0.4f, 0, 0.7f})}) {
        // Without spin the cue meets the ball where the aiming line enters it, one radius before
        // its middle.
        EXPECT_TRUE(equal(getShotPointPosition({}, aim, ball, 0.035f), ball - aim * 0.035f));
        for (const Vec3 spin : {Vec3{}, Vec3{0.5f, 0, 0}, Vec3{0, 0.6f, 0}, Vec3{-0.3f, -0.4f, 0}}) {
            // Whatever the spin, the point must lie on the ball's surface and on the half that
            // faces the cue. Only then can get2DShotPosition lead back to the same spin.
            const Vec3 point = getShotPointPosition(spin, aim, ball, 0.035f);
            EXPECT_NEAR(distance(point, ball), 0.035f, 1e-6f);
            EXPECT_GE(dot(point - ball, -aim), 0) << "on the side of the cue";
            EXPECT_LT(distance(get2DShotPosition(point, aim, ball), spin), 1e-4f);
        }
        // Above the middle on the screen is above the middle of the ball.
        EXPECT_GT(getShotPointPosition({0, 0.5f, 0}, aim, ball, 0.035f).y, ball.y + 0.01f);
        // Right of it on the screen is right of it for the player behind the cue.
        const Vec3 right = getShotPointPosition({0.5f, 0, 0}, aim, ball, 0.035f) - ball;
        // The cross product points to the player's right: for an aim along positive x it is
        // negative z.
        EXPECT_GT(dot(right, cross(Vec3::up(), aim)), 0.01f);
    }
}
