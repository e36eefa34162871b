#include <gmock/gmock.h>

#include "game/core/collections/Collections.h"
#include "game/core/collections/Quadtree.h"
#include "game/core/maths/EasingUtil.h"
#include "game/core/maths/MathUtil.h"

namespace {

using testing::ElementsAre;

TEST(MathUtil, Combinations) {
    EXPECT_EQ(MathUtil::nChooseK(5, 3), 10);
    EXPECT_EQ(MathUtil::nChooseK(3, 5), 0);
    EXPECT_EQ(MathUtil::nChooseK(4, 0), 1);
    EXPECT_EQ(MathUtil::nChooseK(15, 7), 6435);
    const std::vector<char> items{'a', 'b', 'c', 'd'};
    std::string all;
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
    EXPECT_EQ(MathUtil::ProjectPointOnLineSegment(a, a, {9, 1, 0}), a);
}

TEST(EasingUtil, NumbersOfCurves) {
    EXPECT_EQ(EasingUtil::getEaseValue(10, 20, 0.5, 7, false), 12.5);
    const float outCubic = 1 - 0.75f * 0.75f * 0.75f;
    for (const int option : {11, 23, 99, -1})
        EXPECT_FLOAT_EQ(EasingUtil::getClampedEaseValue(0.25, option, true), outCubic) << option;
    EXPECT_NE(EasingUtil::getClampedEaseValue(0.25, 23, false), outCubic);
    EXPECT_EQ(EasingUtil::getClampedEaseValue(7, 3, true), 1);
}

TEST(Quadtree, FindsByRangeAndTheReallyNearest) {
    Quadtree<int> tree({-100, -100, 200, 200}, 1);
    EXPECT_FALSE(tree.nearestNeighbor({0, 0}));
    int number = 0;
    std::vector<Vec2> points;
    for (int x = -90; x < 100; x += 30)
        for (int y = -95; y < 100; y += 30) {
            points.push_back({static_cast<float>(x), static_cast<float>(y)});
            tree.insert(number++, points.back());
        }
    for (const Vec2 from : {Vec2{-97, -97}, Vec2{14, 9}, Vec2{99, 12}, Vec2{-44, 76}}) {
        const auto nearest = std::ranges::min_element(points, {}, [&](Vec2 p) { return distance(p, from); });
        EXPECT_EQ(tree.nearestNeighbor(from)->data, nearest - points.begin());
    }
    tree.insert(-1, {0, 0}, 10);
    std::vector<int> found;
    for (const auto& item : tree.queryRange({-5, -5, 10, 10})) found.push_back(item.data);
    EXPECT_THAT(found, ElementsAre(-1));
    EXPECT_TRUE(tree.queryRange({10, -5, 5, 5}).empty()) << "only touched";
}

TEST(Shuffle, DrawsAreFixed) {
    struct Scripted {
        int next(int end) {
            ends.push_back(end);
            return 0;
        }
        std::vector<int> ends;
    } random;
    std::vector<int> items{1, 2, 3, 4};
    shuffle(random, items);
    EXPECT_THAT(items, ElementsAre(2, 3, 4, 1));
    EXPECT_THAT(random.ends, ElementsAre(4, 3, 2));
}

}  // namespace
