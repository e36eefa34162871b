/*
 * Fills maps of several sizes with falling keys, so that order of arrival and order of keys
 * differ, then replaces, erases and adds again.
 */
#include <gtest/gtest.h>

#include "engine/base/OrderedMap.h"

TEST(OrderedMap, KeepsTheOrderOfArrivalAtEverySize) {
    for (const int size : {3, 8, 9, 40}) {
        OrderedMap<int, int> map;
        for (int i = size; i > 0; --i) map[i] = i * 10;
        map[size] = 7;  // a replaced value keeps its place
        EXPECT_TRUE(map.erase(2));
        EXPECT_FALSE(map.erase(2));
        // An erased key comes back at the end: 3, 2, 1 becomes 3, 1, 2.
        map[2] = 20;
        std::vector<std::pair<int, int>> expected;
        for (int i = size; i > 0; --i) {
            if (i != 2) expected.emplace_back(i, i == size ? 7 : i * 10);
        }
        expected.emplace_back(2, 20);
        EXPECT_EQ(std::vector(map.begin(), map.end()), expected);
        for (const auto& [key, value] : expected) EXPECT_EQ(map.at(key), value);
        EXPECT_EQ(map.find(size + 1), nullptr);
    }
}
