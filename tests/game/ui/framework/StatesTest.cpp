/*
 * Covers the plain logic beneath the interface: a history of states, a transition that waits for
 * an exit to finish, and queues that can be changed in their middle. No view is opened. The tests
 * call the classes directly and compare the recorded order of events.
 */
#include "game/core/collections/Queues.h"
#include "game/ui/framework/states/StateHistory.h"
#include "game/ui/framework/states/UIStateTransition.h"
#include "tests/support/HeadlessTest.h"

using testing::ElementsAre;

namespace {

enum class Panel { A, B, C };
char letterOf(Panel panel) { return "ABC"[static_cast<int>(panel)]; }

using StatesTest = HeadlessTest;

TEST_F(StatesTest, TheWayBackPassesOverStatesThatLeftNoHistory) {
    StateHistoryManager<Panel> panels;
    std::string seen;
    panels.OnStateChanged.add(application(), [&](Panel panel) { seen += letterOf(panel); });
    panels.gotoState(Panel::A, true);
    panels.gotoState(Panel::B, true);
    panels.gotoState(Panel::B, true);
    // B is left without an entry in the history, so the way back from C leads to A and ends there.
    // Entering B twice raises the event twice but adds no second stop.
    panels.gotoState(Panel::C, false);
    EXPECT_TRUE(panels.gotoPreviousStateIfPossible());
    EXPECT_FALSE(panels.gotoPreviousStateIfPossible());
    EXPECT_EQ(seen, "ABBCA");
}

// Keeps the promise handed to exitState, so that a test decides when the exit is over.
struct Slot : Owner, IUIStateTransition<Panel> {
    void exitState(Panel from, Panel to, Promise<> done) override {
        calls.push_back({letterOf(from), '>', letterOf(to)});
        exit = done;
    }
    void enterState(Panel panel) override { calls.push_back({letterOf(panel)}); }
    void cleanupStateTransition() override { calls.push_back("cleanup"); }

    std::vector<std::string> calls;
    Promise<> exit;
    UIStateTransition<Panel> transition{*this};
};

TEST_F(StatesTest, ANewerRequestCutsTheRunningExitShort) {
    const auto slot = makeOwner<Slot>();
    // Setting A, and B for the second time, causes no call. C arrives while A>B is still running:
    // that exit is cleaned up, B is entered, and B>C starts. C is entered once the test resolves
    // the exit.
    for (const Panel panel : {Panel::A, Panel::B, Panel::B, Panel::C}) slot->transition.setState(panel);
    EXPECT_TRUE(slot->transition.stateDirty);
    slot->exit.resolve();
    EXPECT_THAT(slot->calls, ElementsAre("A>B", "cleanup", "B", "B>C", "C"));
    EXPECT_FALSE(slot->transition.stateDirty);
}

TEST_F(StatesTest, QueuesGiveUpElementsFromTheirMiddle) {
    SortableQueue<int> queue;
    for (const int number : {3, 9, 1, 9, 2}) queue.Enqueue(number);
    EXPECT_TRUE(queue.Remove(9));
    EXPECT_FALSE(queue.Remove(4));
    // After one 9 is removed the queue is 3, 1, 9, 2. Sorting three elements from index 1 leaves
    // the 3 in front although it is not the smallest.
    queue.Sort(1, 3);
    EXPECT_THAT(std::vector(queue.begin(), queue.end()), ElementsAre(3, 1, 2, 9));
    EXPECT_EQ(queue.Dequeue(), 3);
    EXPECT_THROW(SpecialQueue<int>().PeekLast(), Exception);
}

}  // namespace
