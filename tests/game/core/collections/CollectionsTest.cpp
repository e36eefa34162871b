/*
 * Checks small containers and helpers, each test on its own and without a scene. The quadtree is
 * measured against a plain search through all points, and the shuffle against a scripted source of
 * numbers. The map helpers run the same checks on a hashed and an ordered map, and the state
 * machine writes down the states it enters and leaves.
 */
#include <gmock/gmock.h>

#include "engine/base/OrderedMap.h"
#include "game/core/collections/Collections.h"
#include "game/core/collections/FSM.h"
#include "game/core/collections/Quadtree.h"

namespace {

using testing::ElementsAre;

TEST(Quadtree, FindsByRangeAndTheReallyNearest) {
    Quadtree<int> tree({-100, -100, 200, 200}, 1);
    EXPECT_FALSE(tree.nearestNeighbor({0, 0}));
    int number = 0;
    std::vector<Vec2> points;
    // Seven columns of seven points. Numbers are given in the order of the vector, so an item's
    // number is also its index there, which the comparison below relies on.
    for (int x = -90; x < 100; x += 30)
        for (int y = -95; y < 100; y += 30) {
            points.push_back({static_cast<float>(x), static_cast<float>(y)});
            tree.insert(number++, points.back());
        }
    for (const Vec2 from : {Vec2{-97, -97}, Vec2{14, 9}, Vec2{99, 12}, Vec2{-44, 76}}) {
        const auto nearest = std::ranges::min_element(points, {}, [&](Vec2 p) { return distance(p, from); });
        EXPECT_EQ(tree.nearestNeighbor(from)->data, nearest - points.begin());
    }
    // The grid point (0, -5) lies exactly on the edge of the rectangle asked for next and is not
    // found; the new item, which has a size, reaches inside.
    tree.insert(-1, {0, 0}, 10);
    std::vector<int> found;
    for (const auto& item : tree.queryRange({-5, -5, 10, 10})) found.push_back(item.data);
    EXPECT_THAT(found, ElementsAre(-1));
    EXPECT_TRUE(tree.queryRange({10, -5, 5, 5}).empty()) << "only touched";
}

TEST(Shuffle, DrawsAreFixed) {
    struct Scripted {
        // Answers 0 every time and records the bound it was given, which is itself excluded. With
        // swaps from the back, 1 2 3 4 becomes 4 2 3 1, then 3 2 4 1, then 2 3 4 1.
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

template<class Map>
void checkDefaults() {
    Map map;
    map["a"] = "1";
    EXPECT_EQ(getOrDefault(map, "a", "x"), "1");
    EXPECT_EQ(getOrDefault(map, "b", "x"), "x");
    // Asking with a default must not add the key.
    EXPECT_FALSE(map.contains("b"));
    EXPECT_EQ(getOrCreate(map, "a", "y"), "1");
    // The result is a reference into the map, so the appended mark is stored, and the later "z" is
    // ignored because the key exists.
    getOrCreate(map, "b", "y") += "!";
    EXPECT_EQ(getOrCreate(map, "b", "z"), "y!");
}
TEST(Maps, Defaults) {
    checkDefaults<std::unordered_map<std::string, std::string>>();
    checkDefaults<OrderedMap<std::string, std::string>>();
}

TEST(FSM, GoesOnWhileThereIsSomethingToDo) {
    struct Door : Stateful<int> {
        std::optional<int> getState() const override { return state; }
        void setState(int next) override { state = next; }
        std::optional<int> state;
    };
    struct Machine : FSM<int, Door> {
        using FSM::FSM;
        int getInitialState() override { return 1; }
        // Climbs by one until last and then names the same state again, which ends the call unless
        // isRestless asks for more.
        Next updateState(int state) override { return {state < last ? state + 1 : state, isRestless}; }
        void onEnter(int state) override { trace += "+" + std::to_string(state); }
        void onExit(int state) override { trace += "-" + std::to_string(state); }
        int last = 3;
        bool isRestless = false;
        std::string trace;
    };
    Door door;
    Machine machine(door);
    EXPECT_TRUE(machine.process());
    EXPECT_EQ(machine.trace, "+1-1+2-2+3");
    EXPECT_FALSE(machine.process());
    machine.last = 1000;
    EXPECT_TRUE(machine.process());
    // Starting from 3, a hundred steps lead to 103, far short of last, so the limit is what ended
    // the call.
    EXPECT_EQ(door.state, 103) << "a hundred steps a call";
    machine.last = 0;
    machine.isRestless = true;
    EXPECT_TRUE(machine.process()) << "ends all the same";
}

}  // namespace
