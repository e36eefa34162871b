// Views on their way through a layer: the usual road, and requests that overlap or fail.
#include "engine/types/TypeDescription.h"
#include "game/ui/framework/BackKey.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/locks/InputLockManager.h"
#include "game/ui/framework/views/UIScreen.h"
#include "tests/support/UITest.h"

using testing::ElementsAre;
using testing::HasSubstr;
using enum UIView::LoadState;

namespace {

// Kept outside the fixture because the screens that write to it are created from templates and
// hold no reference to the test. The fixture's constructor clears it for each test.
std::vector<std::string> story;

// Travels as load data and tells a TellingScreen how to behave while it loads. The defaults
// describe a screen that loads without trouble.
struct Plan {
    int number = 0;
    std::optional<Promise<>> waitsFor = {};
    bool throwsAfterLoad = false, closesAtOnce = false;
};

struct CoinsEvent : EventHubEvent {};

// Writes each hook it receives to the story and misbehaves as its Plan asks. Except in didHide,
// the base class hook is called too, so the normal work of a screen still takes place.
class TellingScreen : public UIScreen {
public:
    static void describe(TypeDescription<TellingScreen>& type) { type.name("TellingScreen").base<UIScreen>(); }

    // Screens opened without data, such as the child inside "Parent", get the default Plan.
    Plan plan() const { return optionalLoadData<Plan>() ? loadData<Plan>() : Plan(); }
    int scrolledTo = 0, eventsHeard = 0;

    void beginLoad(ViewPromise promise, Box data, Box restoreState) override {
        tell("beginLoad");
        // The box holds the int that saveState() returned when this path was left. It is empty on
        // a first visit, and the position then stays 0.
        if (restoreState) scrolledTo = *restoreState.as<int>();
        // The dependency is registered before the base class begins the load. A pending promise
        // thus holds the load open, and a rejected one makes it fail.
        if (plan().waitsFor) addLoadDependency(*plan().waitsFor);
        UIScreen::beginLoad(promise, data, restoreState);
    }
    void afterLoad() override {
        tell("afterLoad");
        UIScreen::afterLoad();
        subscribe(&TellingScreen::hear);
        // Thrown after the subscription, so a failing load has already taken something that must
        // be given back.
        if (plan().throwsAfterLoad) throw Exception("no such club");
        if (plan().closesAtOnce) dismiss();
    }
    void beginShow() override { tell("beginShow"), UIScreen::beginShow(); }
    void didShow() override { tell("didShow"), UIScreen::didShow(); }
    void beginUnload(ViewPromise promise) override { tell("beginUnload"), UIScreen::beginUnload(promise); }
    void beginHide() override { tell("beginHide"), UIScreen::beginHide(); }
    void didHide() override { tell("didHide"); }
    void afterUnload() override { tell("afterUnload"), UIScreen::afterUnload(); }
    Box saveState() override { return scrolledTo; }

private:
    void hear(const CoinsEvent&) { ++eventsHeard; }
    // Adds the first four letters of each lock held at that moment, so "A beginHide +LOAD +HIDE"
    // records both the order of the hooks and the locks around them.
    void tell(const std::string& hook) const {
        std::string line = object().name + ' ' + hook;
        for (const std::string& key : InputLockManager::locks()) line += " +" + key.substr(0, 4);
        story.push_back(line);
    }
};

class LayerTest : public UITest {
protected:
    LayerTest() {
        registerType<TellingScreen>();
        for (const std::string name : {"A", "B", "C"})
            addTemplate(name, "object " + name + "\n  RectTransform\n  TellingScreen\n  CanvasGroup");
        addTemplate("Kept", "object Kept\n  RectTransform\n  TellingScreen  cache=true");
        // Parent holds a second view inside itself, which shows how the hooks of nested views
        // interleave.
        addTemplate("Parent", "object Parent\n  RectTransform\n  TellingScreen\n  object Child\n    TellingScreen");
        story.clear();
    }
    TellingScreen& show(const std::string& path, Box data = {}) {
        return static_cast<TellingScreen&>(openScreen(path, data));
    }
    // Only starts the load, so that a test can interfere before it has finished. The empty failure
    // handler is there because several cases reject on purpose; the caller looks at the state of
    // the returned promise instead.
    ViewPromise load(const std::string& path, Box data = {}, LayerType into = LayerType::Screen) {
        const ViewPromise loaded = ui().loadViewIntoLayer(path, into, data);
        loaded.fail(ui(), [] {}).done();
        return loaded;
    }
    UILayer& screens() const { return layer(LayerType::Screen); }
    // All that hangs below the layer; a star marks what is loaded and showing.
    std::string objectsIn(LayerType type) {
        // Lets loads and transitions come to rest first, so the string describes an end state.
        // Inactive views are listed too, which reveals leftovers that are hidden but not
        // destroyed.
        settle();
        std::string names;
        for (const UIView* const view : layer(type).object().getComponentsInChildren<UIView>(true))
            names += view->object().name + (view->doneShowing() && view->loadState() == DONE_LOADING ? "*" : "");
        return names;
    }
};

TEST_F(LayerTest, AScreenStaysOnDisplayUntilItsSuccessorHasLoaded) {
    show("A");
    story.clear();
    show("Parent");
    // A is told at once that it will be unloaded, but its beginHide comes only after Parent and
    // Child have both had afterLoad, so there is no empty moment between the screens. Hiding and
    // showing then overlap, with a lock for each. The child receives no didShow, which is why it
    // has no star below.
    EXPECT_THAT(story, ElementsAre("A beginUnload", "Parent beginLoad +LOAD", "Child beginLoad +LOAD",
                                   "Parent afterLoad +LOAD", "Child afterLoad +LOAD", "Child beginShow +LOAD",
                                   "A beginHide +LOAD +HIDE", "Parent beginShow +HIDE +SHOW", "A didHide +HIDE +SHOW",
                                   "A afterUnload +SHOW", "Parent didShow"));
    EXPECT_EQ(objectsIn(LayerType::Screen), "Parent*Child");
}

TEST_F(LayerTest, OverlappingRequestsLeaveNoViewLockOrPromiseBehind) {
    const Promise<> refused = Promise<>::rejected(std::make_exception_ptr(Exception("refused")));
    // Each row gives an action on top of screen A, the expected state of the promise it returns,
    // and the views that remain. A failed load leaves A on display, while closing the layer takes
    // A away as well.
    const struct {
        const char* name;
        std::function<ViewPromise()> act;
        PromiseState outcome;
        const char* left;
    } cases[] = {
        {"the same path twice", [&] { return load("B"), load("B"); }, PromiseState::resolved, "B*"},
        {"two paths in one frame", [&] { return load("B"), load("C"); }, PromiseState::resolved, "C*"},
        {"a dependency fails", [&] { return load("B", Plan{.waitsFor = refused}); }, PromiseState::rejected, "A*"},
        {"a hook throws", [&] { return load("B", Plan{.throwsAfterLoad = true}); }, PromiseState::rejected, "A*"},
        {"no such template", [&] { return load("Nowhere"); }, PromiseState::rejected, "A*"},
        {"it closes itself", [&] { return load("B", Plan{.closesAtOnce = true}); }, PromiseState::resolved, ""},
        {"closed before it begins",
         [&] {
             const ViewPromise loaded = load("B");
             // Called in the same frame as the load, before the view exists. The request is given
             // up, so its promise rejects, and A is closed.
             screens().unloadAndHideCurrentView().done();
             return loaded;
         },
         PromiseState::rejected, ""},
        {"closed while it loads",
         [&] {
             const Promise<> slow;
             const ViewPromise loaded = load("B", Plan{.waitsFor = slow});
             frames(3);
             const Promise<> closed = screens().unloadAndHideCurrentView();
             // Closing cannot overtake a running load. It waits for the dependency and is complete
             // as soon as that resolves, before resolve() returns. The load itself still counts as
             // successful.
             EXPECT_TRUE(closed.isPending());
             slow.resolve();
             EXPECT_FALSE(closed.isPending());
             return loaded;
         },
         PromiseState::resolved, ""},
        {"destroyed while it loads",
         [&] {
             // Nobody ever resolves this promise, so only the destruction of the object can end
             // the load.
             const ViewPromise loaded = load("B", Plan{.waitsFor = Promise<>()});
             frames(3);
             destroy(&find("B"));
             return loaded;
         },
         PromiseState::rejected, "A*"},
    };
    for (const auto& one : cases) {
        // Runs again for every row on the same layer, so a lock or view left over from one case
        // would disturb the next.
        show("A");
        const ViewPromise loaded = one.act();
        EXPECT_EQ(objectsIn(LayerType::Screen), one.left) << one.name;
        EXPECT_EQ(loaded.state(), one.outcome) << one.name;
    }
}

TEST_F(LayerTest, TheWayBackBringsDataAndStateAlsoAfterAFailedLoad) {
    show("A", Plan{.number = 7}).scrolledTo = 120;
    show("B", Plan{.number = 8}).scrolledTo = 55;
    // The failed load must neither replace B nor leave an entry in the history, or the first press
    // of the back key would not lead to A.
    load("C", Plan{.throwsAfterLoad = true});
    settle();
    EXPECT_EQ(find<TellingScreen>("/UI/Canvas/Screen/B").plan().number, 8);

    int timesLeft = 0;
    // Called when the history offers no screen to return to. The first press is used up by going
    // from B to A, so the counter is 0 until the second one.
    BackKey::instance()->leaveLastScreen = [&] { return ++timesLeft, Promise<>::resolved(); };
    pressBack();
    settle();
    const TellingScreen& first = *screens().getView<TellingScreen>();
    // The number comes back through the load data and the position through saveState() and the
    // restore box of beginLoad.
    EXPECT_EQ(std::tuple(first.path, first.plan().number, first.scrolledTo), std::tuple("A", 7, 120));
    EXPECT_EQ(screens().getHistoryCount(), 1);
    EXPECT_EQ(timesLeft, 0);
    pressBack();
    EXPECT_EQ(timesLeft, 1);
}

TEST_F(LayerTest, TheBackKeyClosesTheTopPopupUnlessInputIsLocked) {
    show("A");
    openModal("B");
    openModal("C");
    {
        // Held only for this block. The press inside it is lost, not postponed: both popups are
        // still there afterwards.
        const InputLock lock("PURCHASE_LOCK");
        pressBack();
    }
    EXPECT_EQ(objectsIn(LayerType::Popups), "B*C*");
    pressBack();
    EXPECT_EQ(objectsIn(LayerType::Popups), "B*");
    // B refuses the key from here on, and the key does not go on to anything that would change the
    // popups.
    static_cast<UIScreen*>(layer(LayerType::Popups).getCurrentView())->ignoreBackButton = true;
    pressBack();
    EXPECT_EQ(objectsIn(LayerType::Popups), "B*");
}

TEST_F(LayerTest, TheBackKeyReachesNothingUnderAFatalMessage) {
    openModal("B");
    // The popup may not close, since the message lies above it, and the message does not close by
    // the back key either.
    layer(LayerType::FatalMessage).addView("C").done();
    settle();
    pressBack();
    settle();
    EXPECT_EQ(objectsIn(LayerType::Popups), "B*");
    EXPECT_EQ(objectsIn(LayerType::FatalMessage), "C*");
}

TEST_F(LayerTest, AllViewsOfALayerUnloadOnce) {
    openModal("A");
    static_cast<UIScreen&>(openModal("B")).dismiss();
    openModal("C");
    const auto unloaded = layer(LayerType::Popups).unloadAllViews();
    ASSERT_EQ(unloaded.state(), PromiseState::resolved);
    // B was dismissed before the call, so the result holds A and C, not three views.
    EXPECT_EQ(unloaded.value().size(), 2);
}

// Offers no initial events, so a new subscriber hears only what a test publishes itself.
class CoinsPublisher : public Owner, public EventHubPublisher<CoinsEvent> {
    Events generateInitialStateEvents(const CoinsEvent*) override { return {}; }
};

TEST_F(LayerTest, ACachedViewLeavesItsLocksAndSubscriptionsBehindAndComesBack) {
    const auto publisher = makeOwner<CoinsPublisher>();
    const auto channel = EventHub::instance()->registerPublisher<CoinsEvent>(*publisher);
    // The reference stays usable after the screen has left, because the template has cache=true
    // and the object is kept.
    TellingScreen& kept = show("Kept");
    // Lives until the end of the test, so its destructor cannot be what frees the input. The lock
    // has to go when the view that took it leaves.
    const InputLock forgotten = kept.lockInput("JOIN_LOCK");
    show("A");  // it would throw under a lock
    channel->publishEvent({});
    frames(2);
    EXPECT_EQ(kept.eventsHeard, 0);

    screens().addView("Kept").done();
    settle();
    load("B");
    // Ten frames are enough for B to push Kept on its way out but not to finish, so the new
    // request meets a view that is leaving.
    frames(10);
    screens().addView("Kept").done();
    EXPECT_EQ(objectsIn(LayerType::Screen), "Kept*") << "asked for again while it was leaving";
    channel->publishEvent({});
    frames(2);
    // One event, heard once: returning subscribes the cached view again, and subscriptions from
    // its earlier visits must not add to the count.
    EXPECT_EQ(kept.eventsHeard, 1);
}

TEST_F(LayerTest, WhoeverWaitsForAModalHearsOfEveryWayOut) {
    // Opens a modal, closes it in the given way and turns the answer into a number: -1 while the
    // promise is pending, 0 for a close without an answer, otherwise the value itself.
    const auto answerAfter = [&](const std::function<void(UIScreen&)>& wayOut) {
        const Promise<Box> answer = runModal("A");
        settle();
        wayOut(*layer(LayerType::Popups).getView<UIScreen>());
        settle();
        return answer.isPending() ? -1 : answer.value() ? *answer.value().as<int>() : 0;
    };
    // The first answer counts, and the second call finds the modal already answered.
    EXPECT_EQ(answerAfter([](UIScreen& modal) { modal.dismissWith(5), modal.dismissWith(6); }), 5);
    EXPECT_EQ(answerAfter([&](UIScreen&) { pressBack(); }), 0);
    EXPECT_EQ(answerAfter([](UIScreen& modal) { modal.layer->unloadAndDestroyAllViews().done(); }), 0);
    EXPECT_EQ(answerAfter([](UIScreen& modal) { destroy(&modal.object()); }), 0);
}

TEST_F(LayerTest, AViewThatCannotOpenIsNamedInTheLog) {
    load("Prefabs/Screens/nowhere");
    EXPECT_THAT(headless.log().back().text, HasSubstr("Prefabs/Screens/nowhere"));
}

}  // namespace
