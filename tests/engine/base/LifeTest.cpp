// References, events and tokens as their owners come and go.
#include <gtest/gtest.h>

#include "engine/base/Cancellation.h"
#include "engine/base/EventBus.h"
#include "engine/base/Exception.h"
#include "engine/base/Log.h"
#include "engine/base/Ref.h"
#include "engine/base/StopToken.h"

namespace {

struct Chalk {
    virtual ~Chalk() = default;
    virtual int color() const { return 7; }
};

// An Owner whose life the tests can end by hand while its memory stays. Chalk is the second base,
// so a Ref to it points to another address than a Ref to the Player.
class Player : public Owner, public Chalk {
public:
    void leave() { endLife(); }
};

}  // namespace

TEST(Life, AReferenceTurnsFalseAtTheEndOfLifeAndThenThrows) {
    const auto player = makeOwner<Player>();
    const Ref<Player> ref = player.get();
    const Ref<Chalk> chalk = ref;
    EXPECT_EQ(chalk->color(), 7);
    const ObjectId id = ref.id();
    player->leave();
    // The shared pointer still holds the object here: a Ref goes by the end of life, not by the
    // freeing of memory. It then equals an empty one but keeps its id.
    EXPECT_FALSE(ref);
    EXPECT_EQ(chalk, nullptr);
    EXPECT_EQ(ref, Ref<Player>());
    EXPECT_EQ(ref.id(), id);
    EXPECT_THROW(chalk->color(), Exception);
    EXPECT_THROW(Player(), Exception) << "only makeOwner and scenes make owners";
}

TEST(Life, TheLifeTokenFiresOnceAndItsCallbacksDieWithTheirOwners) {
    const auto player = makeOwner<Player>();
    const auto watcher = makeOwner<Player>();
    auto gone = makeOwner<Player>();
    int calls = 0;
    // The default token never fires, so only the player's end can cancel the linked source.
    const CancellationSource both = CancellationSource::linked({CancellationToken(), player->lifeToken()});
    both.token().onCancel(*watcher, [&] { ++calls; });
    both.token().onCancel(*gone, [&] { calls += 100; });
    // The owner goes before the token fires, so its callback, which would add 100, must stay out.
    gone.reset();
    player->leave();
    player->leave();
    EXPECT_EQ(calls, 1);
    EXPECT_TRUE(both.token().stopToken().stop_requested());
    player->lifeToken().onCancel(*watcher, [&] { ++calls; });
    // The player's own life is over, so this callback is dropped, while the watcher's just before
    // it has run at once.
    player->lifeToken().onCancel(*player, [&] { ++calls; });
    EXPECT_EQ(calls, 2) << "on a token that has fired the callback runs at once, if its owner lives";
}

TEST(Event, ChangesDuringARaiseCountFromTheNextOne) {
    Event<int> onPot;
    const auto owner = makeOwner<Player>();
    const auto leaving = makeOwner<Player>();
    std::string heard;
    // Declared ahead of the first listener, which captures it by reference, and filled below
    // before the first raise.
    EventToken second;
    onPot.add(*owner, [&](int ball) {
        heard += "a" + std::to_string(ball);
        onPot.remove(second);
        if (ball == 1) onPot.add(*owner, [&](int) { heard += "new"; });
        leaving->leave();
    });
    second = onPot.add(*owner, [&](int) { heard += "b"; });
    onPot.add(*leaving, [&](int) { heard += "dead"; });
    onPot.addOnce(*owner, [&](int) { heard += "c "; });
    onPot.raise(1);
    onPot.raise(2);
    // In the first raise the removed b is still called and the added listener is not yet; only the
    // end of an owner counts at once, so "dead" is missing. In the second, b and the single c are
    // gone and "new" has joined.
    EXPECT_EQ(heard, "a1bc a2new");
    EXPECT_EQ(onPot.raisedCount(), 2);
    onPot.removeCodeListeners();
    EXPECT_FALSE(onPot.hasListeners());
}

TEST(Event, WhatIsAddedOnceIsCalledOnceEvenByARaiseInsideARaise) {
    Event<int> onPot;
    const auto owner = makeOwner<Player>();
    int calls = 0;
    onPot.add(*owner, [&](int ball) {
        // The inner raise reaches the single-use listener first; when the outer one gets to it, it
        // must be skipped. The condition keeps the raises from nesting without end.
        if (ball == 1) onPot.raise(2);
    });
    onPot.addOnce(*owner, [&](int) { ++calls; });
    onPot.raise(1);
    EXPECT_EQ(calls, 1);
}

TEST(EventBus, AFailingHandlerIsReportedAndTheNextOneServed) {
    struct Potted {
        int ball;
    };
    const LogSink quiet([](LogLevel, const std::string&) {});
    EventBus bus;
    const auto owner = makeOwner<Player>();
    int sum = 0;
    bus.subscribe<Potted>(*owner, [](const Potted&) { throw Exception("no"); });
    const EventToken token = bus.subscribe<Potted>(*owner, [&](const Potted& event) { sum += event.ball; });
    bus.publish(Potted{3});
    // An int is another event type and reaches no Potted handler; with it the sum would be 6.
    bus.publish(3);
    bus.unsubscribe(token);
    bus.publish(Potted{5});
    EXPECT_EQ(sum, 3);
}
