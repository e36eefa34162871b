// Objects and components as the frame sees them: waking, callbacks, destruction.
#include "engine/base/Cancellation.h"
#include "engine/base/Exception.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "tests/support/HeadlessTest.h"

namespace {

// Collects the callbacks in the order they come; each test starts with it empty.
std::string trace;

class Tracer : public Component {
public:
    std::string name() const { return object().name; }
    void onWake() override { trace += name() + ".wake "; }
    void onEnabled() override { trace += name() + ".on "; }
    void onFirstFrame() override { trace += name() + ".first "; }
    void onFrame() override { trace += name() + ".frame "; }
    void onDisabled() override { trace += name() + ".off "; }
    void onDestroy() override { trace += name() + ".gone "; }
};

class LifeCycle : public HeadlessTest {
protected:
    LifeCycle() { trace.clear(); }
    void frame() { frames(); }
    // Empties the trace as well, so an expectation covers only what happened since the last call.
    std::string taken() { return std::exchange(trace, {}); }
};

TEST_F(LifeCycle, ATreeWakesAsAWholeParentsFirst) {
    Object* const parent = createObject("a");
    // Comes before the components are added, as they would otherwise wake one by one.
    parent->setActive(false);
    Object* const child = createObject("b", parent);
    child->addComponent<Tracer>();
    parent->addComponent<Tracer>();
    frame();
    EXPECT_EQ(taken(), "") << "nothing wakes on an inactive object";
    parent->setActive(true);
    // All of it happens inside setActive, and the whole tree is awake before the first component
    // is enabled. A component may thus rely on its neighbours having woken.
    EXPECT_EQ(taken(), "a.wake b.wake a.on b.on ");
    frame();
    // The tracer of b was added first, so its onFrame runs first, although onFirstFrame goes from
    // parent to child.
    EXPECT_EQ(taken(), "a.first b.first b.frame a.frame ") << "frame callbacks in order of creation";
    child->getComponent<Tracer>()->setEnabled(false);
    frame();
    EXPECT_EQ(taken(), "b.off a.frame ");
    parent->setActive(false);
    // There is no second b.off, since b was disabled before.
    EXPECT_EQ(taken(), "a.off ");
}

TEST_F(LifeCycle, DestructionIsSeenAtOnceAndToldAtTheEndOfTheFrame) {
    Object* const parent = createObject("a");
    parent->addComponent<Tracer>();
    Object* const child = createObject("b", parent);
    Tracer& tracer = child->addComponent<Tracer>();
    const Ref<Tracer> ref = &tracer;
    frame();
    taken();
    destroy(parent);
    // Destroying twice is allowed and must not repeat any callback below.
    destroy(parent);
    // A Ref and a search by name lose the object at once, while plain pointers stay usable until
    // the frame ends.
    EXPECT_FALSE(ref);
    EXPECT_EQ(findObject("b"), nullptr);
    EXPECT_EQ(parent->getComponentInChildren<Tracer>(), parent->getComponent<Tracer>()) << "the dead tree is whole";
    EXPECT_EQ(tracer.object().parent(), parent);
    EXPECT_EQ(taken(), "");
    frame();
    // Every component is disabled before the first onDestroy, parents first in both rounds.
    EXPECT_EQ(taken(), "a.off b.off a.gone b.gone ");
}

TEST_F(LifeCycle, WhatIsAddedToADeadTreeEndsWithIt) {
    // Adds to the tree in the midst of its destruction. The newcomer carries a plain Tracer and
    // not another Late, so this comes to an end.
    class Late : public Tracer {
        void onDestroy() override {
            Tracer::onDestroy();
            createObject("late", &object())->addComponent<Tracer>();
        }
    };
    Object* const parent = createObject("a");
    parent->addComponent<Late>();
    destroy(parent);
    parent->addComponent<Tracer>();
    frames(3);
    // Gives the names of destroyed objects that somebody still holds; an empty list means the late
    // additions went too.
    EXPECT_EQ(headless.end().size(), 0u);
}

// A task may go on with an object that is dead, and hold its memory meanwhile.
TEST_F(LifeCycle, NothingWakesInADeadTreeOrOutlivesIt) {
    Object* const parent = createObject("parent");
    // Keeps the memory of parent beyond the frame that destroys it; without it the calls further
    // down would use a freed object.
    auto held = parent->shared_from_this();
    Object* const living = createObject("living");
    living->addComponent<Tracer>();
    destroy(parent);
    frame();
    taken();
    parent->addComponent<Tracer>();
    createObject("child", parent)->addComponent<Tracer>();
    // Moving a living object below a dead one condemns it, but its callbacks still wait for the
    // end of the frame.
    living->setParent(parent);
    EXPECT_EQ(taken(), "");
    frame();
    // The two tracers added to the dead tree never woke, so they are told nothing of their end
    // either.
    EXPECT_EQ(taken(), "living.off living.gone ");
    // Letting go of the last hold only frees memory and calls nothing back.
    held.reset();
    frames(2);
    EXPECT_EQ(taken(), "");
}

TEST_F(LifeCycle, NothingIsMovedOutOfADyingTree) {
    Object* const parent = createObject("parent");
    Object* const child = createObject("child", createObject("between", parent));
    // The token is cancelled by destroy, so this tries to pull child out while its tree is dying.
    // The attempt has no effect: child keeps its parent and goes with it.
    parent->lifeToken().onCancel(*createObject("living"), [child] { child->setParent(nullptr); });
    destroy(parent);
    EXPECT_NE(child->parent(), nullptr);
    EXPECT_EQ(headless.end().size(), 0u);
}

TEST_F(LifeCycle, WhoeverHoldsADestroyedObjectIsFoundAtTheEnd) {
    // This one is alive at the end and held by its scene, so it is not reported.
    createObject("kept by the scene");
    Object* const object = createObject("a");
    auto held = object->shared_from_this();
    destroy(object);
    frames();
    EXPECT_EQ(headless.end(), std::vector<std::string>{"a"});
}

TEST_F(LifeCycle, ARectangleTakesThePlaceOfAPlainTransform) {
    Object* const parent = createObject("a");
    parent->addComponent<RectTransform>().setSizeDelta({100, 100});
    Object* const child = createObject("b", parent);
    child->transform().setLocalPosition({7, 8, 9});
    // Adding a RectTransform replaces the transform the object had and takes over its position.
    RectTransform& place = child->addComponent<RectTransform>();
    EXPECT_EQ(place.localPosition(), (Vec3{7, 8, 9}));
    EXPECT_EQ(place.anchoredPosition(), (Vec2{7, 8}));
    place.setSizeDelta({20, 20});
    // Resizing grows the rectangle about its pivot and leaves the position alone.
    EXPECT_EQ(place.localPosition(), (Vec3{7, 8, 9}));
}

TEST_F(LifeCycle, AFailingCallbackIsReportedAndCalledAgain) {
    class Failing : public Component {
        // The exception ends neither the frame nor the component: b still gets its turn, and the
        // second frame fails anew, which makes two failures.
        void onFrame() override { throw Exception("no"); }
    };
    createObject("a")->addComponent<Failing>();
    createObject("b")->addComponent<Tracer>();
    frame();
    frame();
    EXPECT_EQ(headless.takeFailures().size(), 2u);
    EXPECT_EQ(taken(), "b.wake b.on b.first b.frame b.frame ");
}

// The flags come from the class and not from an instance. An override counts when it is private,
// as in Hidden, and when it is inherited, as in Heir.
TEST_F(LifeCycle, OnlyOverriddenFrameCallbacksAreCalled) {
    class Plain : public Component {};
    class Hidden : public Component {
        void onLate() override {}
    };
    class Heir : public Hidden {};
    EXPECT_FALSE(ComponentKind::of<Plain>().hasFrame);
    EXPECT_TRUE(ComponentKind::of<Tracer>().hasFrame);
    EXPECT_FALSE(ComponentKind::of<Tracer>().hasLate);
    EXPECT_TRUE(ComponentKind::of<Hidden>().hasLate);
    EXPECT_TRUE(ComponentKind::of<Heir>().hasLate);
}

// The comparisons are exact on purpose. Going through the parent's turn and scale and back would
// round, so the world values have to survive as they were given.
TEST_F(LifeCycle, AWorldPoseReadsBackBitForBitUnderAnyParent) {
    Object* const parent = createObject("a");
    parent->transform().setPosition({0.1f, 3.7f, -9.3f});
    parent->transform().setEulerAngles({13, 47, 101});
    parent->transform().setLocalScale({0.3f, 0.3f, 0.3f});
    Object* const child = createObject("b", parent);
    const Vec3 position{0.123456789f, 1.f / 3, -7.7777777f};
    const Quat rotation = normalize(Quat{0.1f, 0.2f, 0.3f, 0.9f});
    child->transform().setPosition(position);
    child->transform().setRotation(rotation);
    EXPECT_EQ(child->transform().position(), position);
    EXPECT_EQ(child->transform().rotation(), rotation);
    child->transform().setLocalScale({0.7f, 0.7f, 0.7f});
    EXPECT_EQ(child->transform().position(), position);
    EXPECT_EQ(child->transform().rotation(), rotation);
    child->transform().setLocalRotation({});
    // A new local rotation replaces only the kept rotation; the position must not be worked out
    // again.
    EXPECT_EQ(child->transform().position(), position) << "to turn is not to move";
    child->transform().setLocalScale(Vec3::one());
    child->transform().setRotation(rotation);
    // Leaving a parent keeps the world pose, so the parent's scale moves into the child: 0.3 * 1 =
    // 0.3.
    child->setParent(nullptr);
    EXPECT_EQ(child->transform().position(), position);
    EXPECT_TRUE(equal(child->transform().localScale(), {0.3f, 0.3f, 0.3f}));
    parent->transform().setPosition({});
    // With false the local values stay instead, and the object jumps along with its new parent.
    child->setParent(parent, false);
    EXPECT_NE(child->transform().position(), position);
    // Would close a circle of parents.
    EXPECT_THROW(parent->setParent(child), Exception);
}

}  // namespace
