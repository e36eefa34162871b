// Who hears of what, and when, while handlers change the subscriptions.
#include <thread>

#include "game/core/events/EventHub.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/events/SubscriptionList.h"
#include "tests/game/core/CoreTest.h"

namespace {

struct Score : EventHubEvent {
    int points = 0;
};
struct Echo : EventHubEvent {
    int points = 0;
};

// Sets up a hub with one publisher of Score and three possible listeners. Subscribing and
// publishing take effect when frames run, so tests act first and then compare the trace of the
// next frame.
class EventHubTest : public CoreTest {
protected:
    struct Scores : Owner, EventHubPublisher<Score>, EventHubPublisher<Echo> {
        // The pointer serves to choose between the two overloads, one for each type published. The
        // total is read when the hub asks, so a test can change it after somebody has subscribed.
        EventHubPublisher<Score>::Events generateInitialStateEvents(const Score*) override {
            if (fails) throw Exception("no state");
            return {{.points = total}};
        }
        EventHubPublisher<Echo>::Events generateInitialStateEvents(const Echo*) override { return {}; }
        int total = 0;
        bool fails = false;
    };
    struct Listener : Owner {
        // Lets a test end the life of a listener while the object itself still exists.
        void leave() { endLife(); }
    };

    void listen(const std::shared_ptr<Listener>& listener, const std::string& name,
                std::function<void(int)> also = {}) {
        // Writes the trace before running the extra function, so the order heard stays right even
        // when that function changes subscriptions or publishes.
        hub.subscribe<Score>(*listener, [this, name, also](const Score& score) {
            trace += name + std::to_string(score.points) + " ";
            if (also) also(score.points);
        });
    }
    void publish(int points) { channel->publishEvent({.points = points}); }
    std::string frame() {
        frames();
        return takeTrace();
    }

    // These members are built from top to bottom: the channel needs both the hub and the publisher
    // above it.
    EventHub& hub = add<EventHub>();
    std::shared_ptr<Scores> scores = makeOwner<Scores>();
    std::shared_ptr<EventHubChannel<Score>> channel = hub.registerPublisher<Score>(*scores);
    const std::shared_ptr<Listener> a = makeOwner<Listener>(), b = makeOwner<Listener>(), c = makeOwner<Listener>();
};

TEST_F(EventHubTest, ALateSubscriberIsToldHowThingsStandAndThenHearsAll) {
    listen(a, "a");
    EXPECT_EQ(frame(), "a0 ");
    // Kept in a variable so that its promise can be watched: it is pending after publishing and
    // settled once the frame has handed the event out.
    const Score event{.points = 3};
    channel->publishEvent(event);
    listen(b, "b");
    // Set after b subscribed and still told to b, so the state is asked for when the frame runs
    // and not on subscribing.
    scores->total = 3;
    EXPECT_TRUE(event.dispatchCompleted().isPending());
    EXPECT_EQ(frame(), "a3 b3 ") << "b hears of the state, not of the event that was queued before";
    EXPECT_FALSE(event.dispatchCompleted().isPending());
    // Publishing from another thread only queues the event; the handlers hear of it when the test
    // runs its next frame.
    std::thread([&] { publish(5); }).join();
    EXPECT_EQ(frame(), "a5 b5 ");
}

TEST_F(EventHubTest, SubscribersWaitWhileThereIsNoPublisher) {
    listen(a, "a");
    frame();
    publish(1);
    // The event published just before is dropped along with its publisher, so the frame stays
    // silent.
    hub.unregisterPublisher<Score>(*scores);
    EXPECT_EQ(frame(), "");
    const auto next = makeOwner<Scores>();
    next->total = 7;
    const auto sameChannel = hub.registerPublisher<Score>(*next);
    // The channel outlives the change of publisher, and a, still subscribed, is told the new state
    // of 7 although it had heard one before.
    EXPECT_EQ(sameChannel, channel);
    EXPECT_EQ(frame(), "a7 ");
}

TEST_F(EventHubTest, HandlersMayChangeSubscriptions) {
    listen(a, "a", [&](int points) {
        // The first frame tells a state of 0, which must pass without setting this off.
        if (points == 1) {
            hub.unsubscribe(*a);
            listen(c, "c");
            publish(2);
        }
    });
    listen(b, "b");
    frame();
    scores->total = 9;
    publish(1);
    // b hears 2 in the same frame, in a further pass. By then a is gone, and c, who joined in
    // between, gets the state of 9 instead of the event.
    EXPECT_EQ(frame(), "a1 b1 b2 c9 ");
}

TEST_F(EventHubTest, WhoLeavesWhileTheStateIsToldStaysAway) {
    // Three ways of leaving at once: giving up all subscriptions, ending one's life, and giving up
    // a single type. All happen before b and c have had their turn, so neither may be told.
    listen(a, "a", [&](int) {
        hub.unsubscribe(*a);
        b->leave();
        hub.unsubscribe<Score>(*c);
    });
    listen(b, "b");
    listen(c, "c");
    EXPECT_EQ(frame(), "a0 ");
    publish(1);
    EXPECT_EQ(frame(), "");
}

TEST_F(EventHubTest, AFilterHidesEventsAndANewOneStartsAnew) {
    // The filter also applies to the state told at the start: 0 is not above 1, so the first frame
    // brings nothing.
    hub.subscribe<Score>(
        *a, [this](const Score& score) { trace += "a" + std::to_string(score.points) + " "; },
        [](const Score& score) { return score.points > 1; });
    publish(1);
    frame();
    publish(1);
    publish(2);
    EXPECT_EQ(frame(), "a2 ");
    // A new filter counts as a new beginning: the state of 0 is told once more, now that it
    // passes.
    hub.updateFilter<Score>(*a, [](const Score& score) { return score.points < 2; });
    EXPECT_EQ(frame(), "a0 ");
}

TEST_F(EventHubTest, AFailureKeepsNobodyElseFromHearing) {
    hub.subscribe<Score>(*a, [](const Score&) { throw Exception("bad handler"); });
    // The handler does nothing, since it is the filter that throws. Both failures end up in the
    // log, and c, who comes after them, still hears.
    hub.subscribe<Score>(*b, [](const Score&) {}, [](const Score&) -> bool { throw Exception("bad filter"); });
    listen(c, "c");
    EXPECT_EQ(frame(), "c0 ");
    EXPECT_TRUE(logged("bad handler"));
    EXPECT_TRUE(logged("bad filter"));
}

TEST_F(EventHubTest, ACircleOfEventsTakesFivePassesAFrame) {
    const auto echoes = hub.registerPublisher<Echo>(*scores);
    hub.subscribe<Echo>(*a, [&](const Echo& echo) { publish(echo.points + 1); });
    listen(b, "b", [&](int points) {
        // The test for points above 0 keeps the state told at the start from setting the circle in
        // motion.
        if (points > 0) echoes->publishEvent({.points = points});
    });
    frame();
    publish(1);
    // Each b comes one pass after the last: 1 is echoed, a publishes 2, and so on. After five the
    // frame ends, and the 6 waits in the queue for the next one.
    EXPECT_EQ(frame(), "b1 b2 b3 b4 b5 ");
    EXPECT_EQ(frame(), "b6 b7 b8 b9 b10 ");
}

TEST_F(EventHubTest, Misuse) {
    // Returns "accepted" when nothing is thrown, so a call that wrongly goes through shows up as a
    // plain mismatch.
    const auto refusal = [](const auto& call) -> std::string {
        try {
            call();
        } catch (const Exception& exception) {
            return exception.message();
        }
        return "accepted";
    };
    listen(a, "a");
    // A listener whose life has ended is refused like a null one, although the object is still
    // there.
    b->leave();
    const auto stranger = makeOwner<Scores>();
    EXPECT_EQ(refusal([&] { hub.registerPublisher<Score>(*stranger); }), "Attempted to register multiple publishers");
    EXPECT_EQ(refusal([&] { hub.unregisterPublisher<Score>(*stranger); }),
              "Attempted to unregister inactive publisher");
    EXPECT_EQ(refusal([&] { listen(a, "a"); }),
              "Attempted to register duplicate subscription: Subscriber=Listener for EventType=Score");
    EXPECT_EQ(refusal([&] { listen(b, "b"); }), "Attempted to register null subscriber for EventType=Score");
    EXPECT_EQ(refusal([&] { hub.resetSubscription<Score>(*c); }),
              "Attempted to reset subscription for unknown subscriber");
    EXPECT_EQ(refusal([&] { hub.updateFilter<Score>(*c, {}); }), "Attempted to update filter for unknown subscriber");
}

TEST_F(EventHubTest, ThePingFollowsGameTime) {
    add<PeriodicPing>();
    int pings = 0;
    hub.subscribe<PeriodicPingEvent>(*a, [&](const PeriodicPingEvent&) { ++pings; });
    frames(1);
    EXPECT_EQ(pings, 0) << "the first tick comes before anybody listens";
    // At 60 frames a second this is three seconds, one ping for each.
    frames(60 * 3);
    EXPECT_EQ(pings, 3);
    // At half speed four seconds of frames are two of game time, so 3 pings become 5. At a scale
    // of 0 none are added.
    gameClock().timeScale = 0.5;
    frames(60 * 4);
    EXPECT_EQ(pings, 5);
    gameClock().timeScale = 0;
    frames(60 * 2);
    EXPECT_EQ(pings, 5);
}

// A chat channel's list of subscriptions.
TEST_F(CoreTest, ListedSubscriptionsHearOfNewsInTheNextFrame) {
    struct Chat {
        std::string name;
    };
    add<SubscriptionNotifier>();
    SubscriptionList<Chat> list;
    const auto first = std::make_shared<Chat>("first "), second = std::make_shared<Chat>("second ");
    list.add(first);
    list.notifySubscribers([&](Chat& chat) {
        trace += chat.name;
        // Asks first, since removing a chat that is not listed throws: the handler runs again for
        // second, which is gone from the list by then.
        if (list.hasSubscriber([&](const Chat& one) { return &one == second.get(); })) list.remove(second);
    });
    // Added after the call and heard all the same, because the walk starts in the next frame and
    // takes the list as it stands then.
    list.add(second);
    EXPECT_EQ(takeTrace(), "");
    frames();
    EXPECT_EQ(takeTrace(), "first second ") << "the list as it was when the walk began";
    EXPECT_THROW(list.remove(second), Exception);
    EXPECT_THROW(list.add(first), Exception);
}

}  // namespace
