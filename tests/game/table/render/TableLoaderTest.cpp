// From a descriptor to a table that stands there.
#include "game/table/render/loading/CustomizationLoadingUtil.h"
#include "game/table/render/loading/TableLoader.h"
#include "tests/game/table/render/RenderTest.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Drives a loader from a table's descriptor to the pieces that hang below its object. Templates
// are short texts kept in the asset source, and each test starts with the level 0 parts of one
// table. While the source is on hold, requests wait until their path is released, which lets a
// test choose the order of arrival; ending the hold lets new requests through but leaves the
// waiting ones waiting. A loader has to be initialized before parts are asked for, and
// initializing it again drops the table it had. The names of the living children then show what
// stands.
class TableLoaderTest : public RenderTest {
protected:
    TableLoaderTest() {
        Object& table = *createObject("Table");
        table.tag = "TableLoader";
        loader = &table.addComponent<TableLoader>();
        for (const char* const file : {"SidePocket_0 sidePocket", "SlateFull_0 felt", "SlateModified_0 felt",
                                       "Bumpers_0 bumper", "Frame_0 frame", "CornerPocket_0 cornerPocket"})
            write(file);
    }

    // "Frame_0 frame" and further fields
    void write(const std::string& fileAndType, const std::string& fields = "") {
        // The blank is required: without one, npos + 1 wraps round to 0 and the whole string
        // becomes both name and type. Writing a name again replaces its text.
        const std::size_t blank = fileAndType.find(' ');
        assets->texts["PoolTables/T8Foot/" + fileAndType.substr(0, blank)] =
            "object " + fileAndType.substr(0, blank) + "\n  TableComponent id={type: " + fileAndType.substr(blank + 1) +
            "} " + fields;
    }
    void initialize(TableLoadMethod method = TableLoadMethod::SetOfComponents) {
        loader->initializeTable({"T8Foot", method}).forget();
        // A failed assertion only leaves this function, and the calling test goes on.
        ASSERT_TRUE(headless.runUntil([&] { return loader->loadStage() == TableLoadStage::Initialized; }));
    }
    std::vector<std::string> pieces() const {
        std::vector<std::string> names;
        // Destroyed pieces may still hang below the table for a while and don't count. Sorting
        // makes the result independent of the order of arrival.
        for (int i = 0; i < loader->object().childCount(); ++i)
            if (loader->object().child(i)->isAlive()) names.push_back(loader->object().child(i)->name);
        std::ranges::sort(names);
        return names;
    }

    TableLoader* loader;
};

constexpr TablePartType allParts[] = {TablePartType::cornerPocket, TablePartType::sidePocket, TablePartType::felt,
                                      TablePartType::bumper, TablePartType::frame};

TEST_F(TableLoaderTest, PathsOfATable) {
    EXPECT_THAT(TableLoader::requiredResourcesFor({"T", TableLoadMethod::SetOfComponents}, true),
                ElementsAre("PoolTables/T/CornerPocket_0", "PoolTables/T/SidePocket_0", "PoolTables/T/SlateFull_0",
                            "PoolTables/T/Bumpers_0", "PoolTables/T/Frame_0"));
    // With false the whole table is named even though the descriptor asks for a set of components.
    EXPECT_THAT(TableLoader::requiredResourcesFor({"T", TableLoadMethod::SetOfComponents}, false),
                ElementsAre("PoolTables/T/EntireTable"));
    EXPECT_THAT(CustomizationLoadingUtil::requiredResourcesFor("T"),
                ElementsAre("PoolTables/T/Lighting/LightRigV2_T", "PoolTables/T/Lighting/Room Reflection Probe"));
    const TableDescriptor descriptor("id", "T", false, "9Foot");
    EXPECT_EQ(descriptor.tableFolder, "T9Foot");
    EXPECT_EQ(descriptor.loadMethod, TableLoadMethod::MainTableWithOptionalComponents);
}

// Larger pockets need a cloth that makes room for them, whichever of the two comes first.
TEST_F(TableLoaderTest, PartsMayArriveInAnyOrder) {
    write("CornerPocket_0 cornerPocket", "requireCutdownSlate=true");
    const std::string corner = "PoolTables/T8Foot/CornerPocket_0", felt = "PoolTables/T8Foot/SlateFull_0";
    for (const auto& [first, second] : {std::pair(corner, felt), std::pair(felt, corner)}) {
        assets->isHolding = false;
        initialize();
        // Initializing needs its own loads to pass, so the hold begins only afterwards.
        assets->isHolding = true;
        std::vector<Promise<>> loads;
        for (const TablePartType type : allParts) loads.push_back(loader->setTableComponentIfDifferent(type, 0));
        assets->release(first);
        assets->release(second);
        for (const char* const other : {"SidePocket_0", "Bumpers_0", "Frame_0"})
            assets->release("PoolTables/T8Foot/" + std::string(other));
        ASSERT_TRUE(headless.runUntil(all(loads)));
        // SlateModified_0 is never released by name, so the hold has to end before the table is
        // applied. Otherwise the cut cloth that these corners require could not arrive.
        assets->isHolding = false;
        ASSERT_TRUE(headless.runUntil(loader->applyTableIfChanged()));

        EXPECT_TRUE(loader->tableIsLoaded());
        EXPECT_THAT(pieces(),
                    ElementsAre("Bumpers_0", "CornerPockets_0", "Frame_0", "SidePockets_0", "SlateModified_0"));
        Object& corners = *loader->getComponentHandle(TablePartType::cornerPocket)->root;
        ASSERT_EQ(corners.childCount(), 4);
        const Transform& third = corners.child(2)->transform();
        // The corner is one template set up four times. Its third copy stands at pocket position 3
        // and not 2, so copies and pockets are numbered differently. An angle of 315 is a turn by
        // -45 degrees.
        EXPECT_EQ(third.localPosition(), TableSizeSettings().getPocketPosition(3));
        EXPECT_NEAR(third.localEulerAngles().y, 315, 1e-3f);
    }
}

TEST_F(TableLoaderTest, AMissingPartLeavesTheOldOne) {
    initialize();
    ASSERT_TRUE(headless.runUntil(loader->setTableComponentIfDifferent(TablePartType::cornerPocket, 0)));
    // There is no text for level 7. The promise is rejected, and the old corners may only go once
    // new ones are there, so level 0 still stands.
    const Promise<> load = loader->setTableComponentIfDifferent(TablePartType::cornerPocket, 7);
    load.fail(*loader, [](const std::exception_ptr&) {});
    ASSERT_TRUE(headless.runUntil(load));
    EXPECT_EQ(load.state(), PromiseState::rejected);
    EXPECT_THAT(pieces(), ElementsAre("CornerPockets_0"));
}

TEST_F(TableLoaderTest, WhatWasAskedForLastStandsWhateverComesLast) {
    write("Frame_1 frame");
    write("Frame_2 frame");
    initialize();
    const auto path = [](int level) { return "PoolTables/T8Foot/Frame_" + std::to_string(level); };
    const auto ask = [&](int level) { return loader->setTableComponentIfDifferent(TablePartType::frame, level); };
    ASSERT_TRUE(headless.runUntil(ask(0)));
    // The rows build on each other, each starting with the piece the last one left. In the second,
    // Frame_0 arrives first and the late Frame_1 must not replace it. In the third, Frame_0 still
    // stands and needs no load, so only Frame_1 is released. In the fourth, Frame_1 is requested
    // twice and released twice. Overtaken requests have to settle too, or the wait for all of them
    // would not end.
    const struct {
        std::vector<int> asked, arriving;
        std::string stands;
    } cases[] = {
        {{1, 2}, {1, 2}, "Frame_2"},
        {{1, 0}, {0, 1}, "Frame_0"},
        {{1, 0}, {1}, "Frame_0"},  // which is there already
        {{1, 0, 1}, {1, 1}, "Frame_1"},
    };
    for (const auto& row : cases) {
        assets->isHolding = true;
        std::vector<Promise<>> loads;
        for (const int level : row.asked) loads.push_back(ask(level));
        for (const int level : row.arriving) assets->release(path(level));
        ASSERT_TRUE(headless.runUntil(all(loads)));
        headless.frames();
        EXPECT_THAT(pieces(), ElementsAre(row.stands)) << testing::PrintToString(row.asked);
    }

    // This request is still waiting when the loader is initialized again, and its late arrival
    // must not put a frame into the new table.
    ask(2).done();
    assets->isHolding = false;
    initialize();
    assets->release(path(2));
    headless.frames();
    EXPECT_THAT(pieces(), testing::IsEmpty()) << "that was for the table before";
}

TEST_F(TableLoaderTest, TablesInOnePiece) {
    assets->texts["PoolTables/T8Foot/EntireTable"] =
        "object Whole\n  TableComponent childComponents=[{tableFolderName: T8Foot, type: frame}]";
    initialize(TableLoadMethod::MainTableWithOptionalComponents);
    assets->isHolding = true;
    const Promise<> load = loader->setSinglePartTableIfDifferent("T8Foot");
    EXPECT_EQ(loader->setSinglePartTableIfDifferent("t8fOOT").id(), load.id());  // shares the load
    // The whole table names a frame as its child, which is requested only after the table has
    // arrived. With the hold still on, that request would wait as well.
    assets->isHolding = false;
    assets->release("PoolTables/T8Foot/EntireTable");
    ASSERT_TRUE(headless.runUntil(load));
    EXPECT_THAT(pieces(), ElementsAre("Frame_0", "Whole"));

    // It is set up anew while it loads: the first load comes too late, and the second isn't taken for it.
    const std::string whole = "PoolTables/T8Foot/EntireTable";
    initialize(TableLoadMethod::MainTableWithOptionalComponents);
    assets->isHolding = true;
    loader->setSinglePartTableIfDifferent("T8Foot").done();
    assets->isHolding = false;
    initialize(TableLoadMethod::MainTableWithOptionalComponents);
    assets->isHolding = true;
    const Promise<> again = loader->setSinglePartTableIfDifferent("T8Foot");
    assets->isHolding = false;
    // Two requests for the same path are waiting, one from before the new start and one from after
    // it, so it takes two releases. Only one Whole may stand afterwards.
    assets->release(whole);
    assets->release(whole);
    ASSERT_TRUE(headless.runUntil(again));
    EXPECT_THAT(pieces(), ElementsAre("Frame_0", "Whole"));

    // Nobody waits in vain for a table that isn't there.
    const Promise<> missing = loader->setSinglePartTableIfDifferent("Nowhere");
    // Unlike a single part, which rejects its promise, a whole table that can't be found resolves
    // it and leaves the path in the log.
    ASSERT_TRUE(headless.runUntil(missing));
    EXPECT_EQ(missing.state(), PromiseState::resolved);
    EXPECT_THAT(headless.log().front().text, HasSubstr("AssetPath: PoolTables/Nowhere/EntireTable"));
}

}  // namespace
