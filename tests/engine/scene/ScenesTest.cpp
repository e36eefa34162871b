// Scenes: when they load, what goes and what stays.
#include "engine/scene/Scenes.h"
#include "engine/types/TypeDescription.h"
#include "tests/support/HeadlessTest.h"

namespace {

std::string trace;

// Writes down its life, and on waking also the marker it refers to. This shows whether references
// are set by then.
class Marker : public Component {
public:
    static void describe(TypeDescription<Marker>& type) {
        type.name("Test.Marker").base<Component>().field("other", &Marker::other);
    }
    Ref<Marker> other;

protected:
    void onWake() override { trace += object().name + (other ? " with " + other->object().name : "") + ", "; }
    void onFirstFrame() override { trace += "first " + object().name + ", "; }
    void onDestroy() override { trace += object().name + " gone, "; }
};

class ScenesTest : public HeadlessTest {
protected:
    ScenesTest() : HeadlessTest({.contentFolder = "tests/data/content"}) {
        // Has to come before any load, since the scene files name this type.
        registerTypes<Marker>();
        trace.clear();
    }
    std::string taken() { return std::exchange(trace, {}); }
    void load(const std::string& name, SceneMode mode = SceneMode::single) {
        // Runs frames until the scene is there. A failed ASSERT leaves only this function, not the
        // calling test.
        ASSERT_TRUE(headless.runUntil(scenes().load(name, mode)));
    }
};

TEST_F(ScenesTest, OneReplacesTheOthersAndWakesAsAWhole) {
    scenes().onLoaded.add(headless.application, [](const std::string& name) { trace += name + " loaded, "; });
    const SceneOperation hall = scenes().load("hall");
    EXPECT_FALSE(hall.isDone());
    EXPECT_EQ(taken(), "") << "never inside the call";
    frames();
    EXPECT_TRUE(hall.isDone());
    // Desk wakes first and already knows Bulb, which wakes last: all objects are built and linked
    // before any wakes. The loaded event falls between waking and the first frame.
    EXPECT_EQ(taken(), "Desk with Bulb, Lamp, Bulb, hall loaded, first Desk, first Lamp, first Bulb, ");

    // Moves Desk to a scene of its own, so the next load takes only Lamp and Bulb.
    keepAcrossScenes(find("Desk"));
    load("Table");
    EXPECT_EQ(taken(), "Lamp gone, Bulb gone, Table, Table loaded, first Table, ");
    EXPECT_EQ(find("Desk").scene()->name, "kept across scenes");
    // Loading the present scene again is no shortcut: the old objects go before the new ones wake.
    load("Table");
    EXPECT_EQ(taken(), "Table gone, Table, Table loaded, first Table, ") << "the game starts over this way";
}

TEST_F(ScenesTest, SeveralStandSideBySide) {
    load("Table");
    load("Hall", SceneMode::additive);
    // A scene that already stands is not added twice; the operation comes back finished.
    EXPECT_TRUE(scenes().load("Hall", SceneMode::additive).isDone()) << "it is there";
    // A scene added beside another does not become the active one.
    EXPECT_EQ(&scenes().active(), scenes().find("Table"));
    EXPECT_TRUE(headless.runUntil(scenes().unload("Table")));
    EXPECT_EQ(findObject("Table"), nullptr);
    EXPECT_TRUE(findObject("Lamp"));
}

TEST_F(ScenesTest, WhatCannotBeLoadedLeavesTheSceneAsItIs) {
    load("Table");
    std::string outcome;
    startTask(headless.application, [&]() -> Task<> {
        // A torn file, a missing one and a path out of the folder all give false, whereas
        // unloading what is not there throws.
        for (const char* wrong : {"Torn", "Nowhere", "../scenes/Hall"})
            outcome += co_await scenes().load(wrong) ? "loaded " : "none ";
        try {
            co_await scenes().unload("Nowhere");
        } catch (const Exception& failure) {
            outcome += failure.message();
        }
    }).forget();
    frames(5);
    EXPECT_EQ(outcome, "none none none The scene Nowhere is not loaded");
    EXPECT_TRUE(findObject("Table"));
    // The reason for the first failure is found only in the log, with file and line.
    EXPECT_THAT(headless.log().front().text, testing::HasSubstr("Torn.txt:2: there is no component Markr"));
}

}  // namespace
