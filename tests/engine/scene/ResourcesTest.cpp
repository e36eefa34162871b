// Finding and sharing what stands in the content folder.
#include <map>

#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "tests/support/HeadlessTest.h"

namespace {

// An ordinary struct becomes loadable by describing its fields; the names given there are those
// the file uses.
struct Prices {
    static void describe(TypeDescription<Prices>& type) {
        type.name("Prices").field("currency", &Prices::currency).field("cues", &Prices::cues);
    }
    std::string currency;
    std::map<std::string, int> cues;
};

class ResourcesTest : public HeadlessTest {
protected:
    ResourcesTest() : HeadlessTest({.contentFolder = "tests/data/content"}) {}
};

TEST_F(ResourcesTest, PathsComeInAnyCaseAndNeverLeaveTheFolder) {
    EXPECT_EQ(resources().load<TextFile>("DATA/notes")->text, "just text\n");
    EXPECT_EQ(resources().load<Prices>("Data/Prices")->cues["oak"], 250);
    EXPECT_TRUE(resources().exists<Template>("widgets/BUTTON"));
    // None of these throws. A folder, a name with its ending and a way through ".." are simply not
    // found, even where that way would lead back to an existing file.
    for (const char* path : {"", "/", "Data", "Data/None", "Data/notes.txt", "./Data/notes", "Data/../Data/notes",
                             "../../support/HeadlessTest", "/etc/hostname", "C:/notes", "Data\\notes"})
        EXPECT_EQ(resources().load<TextFile>(path), nullptr) << path;
    EXPECT_THROW(resources().load<Prices>("Data/Notes"), Exception) << "a broken file is no missing one";
}

TEST_F(ResourcesTest, WhatIsHeldIsShared) {
    // The pointer is kept so that the later loads can return this very object.
    const auto first = resources().load<TextFile>("Data/Notes");
    EXPECT_EQ(resources().load<TextFile>("data/notes"), first);
    const auto later = resources().loadAsync<TextFile>("data/NOTES");
    // Even a file already in memory is not delivered inside the call, so callers see one order of
    // events in both cases.
    EXPECT_TRUE(later.isRunning());
    std::shared_ptr<TextFile> found;
    later.toPromise().then(headless.application, [&](const auto& file) { found = file; }).done();
    EXPECT_TRUE(headless.runUntil(later));
    EXPECT_EQ(found, first);
}

TEST_F(ResourcesTest, TestsDecideInWhichOrderLoadsEnd) {
    std::string order;
    // The callback runs long after this returns, so it takes its own copy of path.
    const auto load = [&](const std::string& path) {
        resources()
            .loadAsync<TextFile>(path)
            .toPromise()
            .then(headless.application, [&, path](const auto& file) { order += path + (file ? " " : " none "); })
            .done();
    };
    // From here on loads wait until they are released, the one of a missing file included.
    resources().hold(true);
    load("Data/Notes");
    load("Data/None");
    load("Data/Prices");
    frames(3);
    EXPECT_EQ(order, "");
    EXPECT_EQ(resources().heldLoads().size(), 3u);
    resources().release("Data/Prices");
    // Lets the released load arrive before the next is let go; this is what fixes the order.
    headless.finishWorkers();
    resources().release("Data/None");
    // Ends the holding and frees whatever still waits, here Data/Notes.
    resources().hold(false);
    headless.finishWorkers();
    EXPECT_EQ(order, "Data/Prices Data/None none Data/Notes ");
}

}  // namespace
