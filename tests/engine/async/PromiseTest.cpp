// Promises: order of handlers, the way of a failure down a chain, who has to report it, and owners that are gone.
#include <thread>

#include "engine/async/Promise.h"
#include "tests/engine/async/AsyncTest.h"

// Checks promises mostly through a trace that handlers write to: as handlers run inside the
// settlement on the main thread, the text shows the order of calls. Frames are run where something
// is put off, such as the report of a dropped failure or a settlement from another thread. Use
// counts of a shared int tell whether handlers have been freed.
class PromiseTest : public AsyncTest {};

TEST_F(PromiseTest, HandlersRunInsideTheSettlementInOrderAndOnASettledPromiseAtOnce) {
    const Promise<int> shot;
    shot.then(*someone, [&](int balls) {
        trace += "a" + std::to_string(balls);
        // The promise is already settled, so this runs inside then(), before the handler "b" that
        // was added earlier.
        shot.then(*someone, [&] { trace += "(late)"; });
        EXPECT_FALSE(shot.resolve(9)) << "the first settlement counts";
    });
    shot.then(*someone, [&] { trace += "b"; });
    EXPECT_TRUE(shot.resolve(3));
    EXPECT_EQ(trace, "a3(late)b");
}

TEST_F(PromiseTest, AnswersAndFailuresGoDownTheChain) {
    const Promise<std::string> inner;
    const Promise<int> start;
    std::string end;
    start.then(*someone, [&](int x) { return x + 1; })
        .then(*someone, [&](int x) { return x == 5 ? inner : Promise<std::string>(); })
        .then(*someone, [](const std::string&) -> int { throw Exception("scratch"); })
        .then(*someone, [](int) { ADD_FAILURE() << "after a failure"; })
        .fail<CancelledException>(*someone, [] { ADD_FAILURE() << "of another type"; })
        .finally(*someone, [&] { trace += "unlocked "; })
        .fail<Exception>(*someone, [&](const Exception& problem) { trace += problem.message(); })
        .then(
            *someone, [&] { return 7; }, [] { return 0; })
        .continueWith(*someone, [] { return std::string("over"); })
        .done(*someone, [&](const std::string& text) { end = text; });
    start.resolve(4);
    EXPECT_EQ(trace, "");
    inner.resolve("go");
    EXPECT_EQ(trace, "unlocked scratch");
    EXPECT_EQ(end, "over");
}

TEST_F(PromiseTest, AHandlerMayReturnAnythingThatCanBeAwaited) {
    // The handlers return a wait and then a task. The frame ends the wait and starts the pool job,
    // and finishWorkers() brings back its 5.
    Promise<>::resolved()
        .then(*someone, [] { return seconds(0); })
        .then(*someone, [&] { return runOnPool([] { return 5; }); })
        .done(*someone, [&](int x) { trace += std::to_string(x); });
    EXPECT_EQ(trace, "");
    frames();
    finishWorkers();
    EXPECT_EQ(trace, "5");
}

TEST_F(PromiseTest, AFailureIsReportedOnceByWhoeverLetsGoOfItLast) {
    const auto reports = [&](const char* expected) {
        // A dropped failure is given a frame to be reported in. The exchange below empties the
        // list, so that each call sees just what is new.
        frames();
        std::string all;
        for (const std::string& line : std::exchange(reported, {})) all += line + ";";
        EXPECT_EQ(all, expected);
    };
    Promise<int> kept = Promise<int>::rejected(failure("kept"));
    reports("");
    kept = {};
    reports("rejection: kept;");

    kept = Promise<int>::rejected(failure("handed out"));
    // With a handler for it the failure is dealt with, and letting go of the promise reports
    // nothing.
    kept.fail(*someone, [] {});
    kept = {};
    reports("");

    // Two links below the rejection, yet one report: the failure moves down and belongs to the end
    // of the chain.
    Promise<int>::rejected(failure("chain")).then(*someone, [] {}).then(*someone, [] {});
    reports("rejection: chain;");

    Promise<int>::rejected(failure("done")).withName("load").done();
    EXPECT_EQ(reported.size(), 1u) << "reported inside the settlement";
    reports("rejection: done;");

    // A null exception pointer still counts as a failure and gets a text of its own.
    Promise<>::rejected({}).done();
    reports("rejection: failed without a reason;");
    // Cancellation is no fault, so even done() keeps quiet about it.
    Promise<>::rejected(cancelledFailure()).done();
    reports("");
}

TEST_F(PromiseTest, AHandlerOfADeadOwnerIsCancelledAndALivingOneBelowStillUnlocks) {
    auto screen = makeOwner<Someone>();
    const Promise<> answer;
    // By the time this settles the screen is gone: its handler is skipped, the link becomes
    // cancelled, and finally still runs because its owner lives.
    answer.then(*screen, [&] { trace += "dead "; }).finally(*someone, [&] { trace += "unlocked"; }).done();
    answer.then(*someone, [&] { screen.reset(); });
    const Promise<> second;
    second.then(*screen, [&, &screen = screen] {
        // Fetched first, as reset() empties the pointer through which it would be read.
        const auto* address = screen.get();
        screen.reset();
        EXPECT_TRUE(address->isAlive()) << "its memory stays while its handler runs";
    });
    second.resolve();
    answer.resolve();
    frames();
    EXPECT_EQ(trace, "unlocked");
    EXPECT_EQ(reported.size(), 0u);
}

TEST_F(PromiseTest, ADroppedPromiseFreesItsHandlers) {
    const auto held = std::make_shared<int>(1);
    {
        const Promise<> never;
        never.then(*someone, [held] {}).then(*someone, [held] {});
        // The test's own reference and one in each handler. The second handler hangs on the
        // promise that the first then() returned, so both must go with never.
        EXPECT_EQ(held.use_count(), 3);
    }
    EXPECT_EQ(held.use_count(), 1);
    {
        const Promise<> cycle;
        // The handler holds the promise that holds the handler. No count can reach zero here, and
        // it takes endAsync() to break the ring.
        cycle.then(*someone, [held, cycle] {});
    }
    endAsync();
    EXPECT_EQ(held.use_count(), 1) << "at the latest with the application";
}

TEST_F(PromiseTest, WhoWaitsForSeveralIsFreedWithTheLastOfThem) {
    const auto held = std::make_shared<int>(1);
    {
        const std::vector<Promise<int>> never(2);
        // Each handler also holds the result it waits for, so that result can't go by itself; it
        // must be freed from the side of the promises in never.
        const auto waitFor = [&](auto result) { result.then(*someone, [held, result] {}); };
        waitFor(all(never));
        waitFor(whenAll(std::vector{never[0].toTask()}).toPromise());
        waitFor(race(never));
        waitFor(whenAny(never[0], never[1]).toPromise());
        waitFor(allSettled(never));
        waitFor(Promise<>::resolved().then(*someone, [&] { return never[0]; }));
        waitFor(Promise<>::resolved().finally(*someone, [&] { return never[1]; }));
        // One here and one in each of the seven handlers.
        EXPECT_EQ(held.use_count(), 8);
    }
    EXPECT_EQ(held.use_count(), 1);
}

TEST_F(PromiseTest, ManyTogether) {
    const std::vector<Promise<int>> three(3);
    std::vector<Promise<int>> parts(3);
    const Promise<std::vector<int>> sum = all(parts);
    const Promise<int> first = race(parts);
    const Promise<> every = allSettled(parts);
    // Resolved in the order 2, 0, 1: all() still answers in the order of its parts, race() keeps
    // the 30 that came first, and allSettled() waits for the last.
    parts[2].resolve(30);
    parts[0].resolve(10);
    EXPECT_TRUE(every.isPending());
    parts[1].resolve(20);
    EXPECT_EQ(sum.value(), (std::vector{10, 20, 30}));
    EXPECT_EQ(first.value(), 30);
    EXPECT_EQ(every.state(), PromiseState::resolved);
    EXPECT_FALSE(all(std::vector<Promise<int>>()).isPending()) << "nothing to wait for";

    const Promise<> a, b;
    const Promise<> both = all(a, b);
    // The first rejection settles both; the later one of a changes nothing and isn't reported
    // either.
    b.reject(failure("first"));
    a.reject(failure("late"));
    EXPECT_EQ(describeFailure(both.failure()), "first");

    const Promise<> gate;
    // Each step is a function, so it begins only when the one before has resolved. The comma
    // writes the digit and then returns the promise. The third rejects, so "4" is never written.
    const Promise<> steps =
        sequence(*someone, {[&] { return trace += "1", Promise<>::resolved(); }, [&] { return trace += "2", gate; },
                            [&] { return trace += "3", Promise<>::rejected(failure("no")); },
                            [&] { return trace += "4", gate; }});
    EXPECT_EQ(trace, "12");
    gate.resolve();
    EXPECT_EQ(trace, "123");
    EXPECT_EQ(describeFailure(steps.failure()), "no");
    both.done();
    steps.done();
    frames();
    EXPECT_EQ(reported, (std::vector<std::string>{"rejection: first", "rejection: no"}));
}

TEST_F(PromiseTest, ProgressAndOtherThreads) {
    Promise<int> load;
    float last = 0;
    load.progress(*someone, [&](float value) { last = value; });
    // On the main thread progress arrives inside the call, and a negative value isn't clamped.
    load.reportProgress(-1);
    EXPECT_EQ(last, -1);
    int result = 0;
    load.then(*someone, [&](int value) { result = value; });
    // Settled on another thread, the promise leaves its handlers to the next frame on the main
    // thread: after join() the result is still 0.
    std::thread([moved = std::move(load)] {
        moved.reportProgress(0.5f);
        EXPECT_TRUE(moved.resolve(5));
    }).join();
    EXPECT_EQ(result, 0);
    frames();
    EXPECT_EQ(last, 0.5f);
    EXPECT_EQ(result, 5);
}
