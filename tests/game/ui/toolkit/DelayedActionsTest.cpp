/*
 * These tests check a dispatcher that calls functions after a delay on behalf of an owner. Each
 * started call records its name, so the list shows which calls came and in what order. The
 * dispatcher is a component that must exist in the scene before a delayed call is started.
 */
#include "game/ui/toolkit/AnimationUtils.h"
#include "game/ui/toolkit/DelayedActionDispatcher.h"
#include "tests/support/HeadlessTest.h"

using testing::ElementsAre;
using testing::SizeIs;

namespace {

class DelayedActionsTest : public HeadlessTest {
protected:
    int start(const std::string& name, float seconds, const Owner* owner = nullptr) {
        // The name is copied into the call, which runs long after this function has returned.
        return DelayedActionDispatcher::start(owner ? *owner : scene, [this, name] { calls.push_back(name); }, seconds);
    }
    Object& scene = *createObject("Scene");
    std::vector<std::string> calls;
};

TEST_F(DelayedActionsTest, ComeInOrderOfTimeThenOfTheirStart) {
    start("lost", 0.1f);  // nobody is there to call it
    Object& first = *createObject("First");
    first.addComponent<DelayedActionDispatcher>();
    Object* const second = createObject("Second");
    second->addComponent<DelayedActionDispatcher>();
    // A second dispatcher comes and goes. The first must still serve the calls started afterwards.
    destroy(second);

    // Without a delay the call is made inside start, and -1 says that there is nothing left to
    // cancel.
    EXPECT_EQ(start("at once", 0), -1);
    start("last", 0.5f);
    start("a", 0.1f);
    start("b", 0.1f);
    headless.longFrame(0.05f);
    EXPECT_THAT(calls, ElementsAre("at once"));
    headless.run(1);
    // "a" and "b" are due together and keep the order of their start; "last" was started before
    // both but is due later.
    EXPECT_THAT(calls, ElementsAre("at once", "a", "b", "last"));
}

TEST_F(DelayedActionsTest, ACallMayCancelAndStartOthersAndOutliveAFailure) {
    scene.addComponent<DelayedActionDispatcher>();
    Object* const gone = createObject("Gone");
    int cancelled = 0;
    DelayedActionDispatcher::start(
        scene,
        [&] {
            // Captured by reference, because the number is known only once the later start has
            // returned. Both are due at the same time, and this call comes first.
            DelayedActionDispatcher::cancel(cancelled);
            start("next frame", 0.001f);
            throw std::runtime_error("broken");
        },
        0.1f);
    cancelled = start("cancelled", 0.1f);
    start("of a dead owner", 0.1f, gone);
    start("same frame", 0.1f);
    destroyNow(gone);
    // Stops just short of the due time and then goes frame by frame, so the check sees exactly the
    // frame of the calls. A call started within it waits for the next frame, however short its
    // delay.
    headless.run(0.09f);
    while (calls.empty()) frames();
    EXPECT_THAT(calls, ElementsAre("same frame"));
    frames();
    EXPECT_THAT(calls, ElementsAre("same frame", "next frame"));
    EXPECT_THAT(headless.takeFailures(), SizeIs(1));

    start("by owner", 0.1f);
    // Cancels by owner rather than by number; the count therefore stays at 2.
    DelayedActionDispatcher::cancel(scene);
    headless.run(0.2f);
    EXPECT_THAT(calls, SizeIs(2));
}

TEST_F(DelayedActionsTest, PathsOfOwnersNameFiftyObjectsAtMost) {
    EXPECT_EQ(AnimationUtils::getOwnerString(nullptr), "");
    Object* deepest = createObject("Child", &scene);
    EXPECT_THAT(AnimationUtils::getOwnerString(deepest), testing::EndsWith("</color> --> Scene::Child"));
    for (int i = 0; i < 60; ++i) deepest = createObject("x", deepest);
    // The chain is longer than 60 objects, and the path keeps the 50 nearest the owner: one x and
    // 49 more, with neither Scene nor Child.
    EXPECT_THAT(AnimationUtils::getOwnerString(deepest), testing::EndsWith("--> x" + [] {
                    std::string rest;
                    for (int i = 1; i < 50; ++i) rest += "::x";
                    return rest;
                }()));
}

}  // namespace
