// When waits end, and how the results of other threads arrive.
#include "engine/async/Clock.h"
#include "engine/async/WorkerPool.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/tasks/AsyncTaskManager.h"
#include "game/core/tasks/AutoPromiseTimer.h"
#include "game/core/tasks/ScheduledAsyncEvent.h"
#include "game/core/tasks/TaskManager.h"
#include "game/core/tasks/WaitUtil.h"
#include "game/core/text/ZipUtils.h"
#include "game/core/time/TimeUtil.h"
#include "tests/game/core/CoreTest.h"

namespace {

// Time here passes only by stepping frames by hand. The tests count on 60 frames to a second, so
// 0.5 seconds are 30 frames.
class TasksTest : public CoreTest {
protected:
    // Makes the end of an owner's life callable from a test, while the object itself stays
    // allocated through the shared pointer.
    struct Someone : Owner {
        void leave() { endLife(); }
    };
    // Holds at the first look, so a wait for it costs only the frames that the timer itself needs.
    static constexpr auto yes = [](const TimeData&) { return true; };
    // The frame in which the promise settles, counted from now.
    int framesUntil(const Promise<>& promise, int most = 200) {
        // The frame runs before the promise is looked at, so the smallest answer is 1, even for a
        // promise that had settled earlier. 0 means that it was still pending after the last frame
        // allowed.
        for (int i = 1; i <= most; ++i) {
            frames();
            if (!promise.isPending()) return i;
        }
        return 0;
    }
    std::shared_ptr<Someone> someone = makeOwner<Someone>();
};

TEST_F(TasksTest, WaitsAreRegisteredInOneStepAndLookedAtInTheNext) {
    AutoPromiseTimer& timer = add<AutoPromiseTimer>();
    frames();
    // The first frame registers the wait, the second looks at it and finds nothing left to wait
    // for.
    EXPECT_EQ(framesUntil(timer.WaitFor(0)), 2);
    EXPECT_EQ(framesUntil(timer.WaitUntil(*someone, yes)), 2);
    gameClock().timeScale = 0.5;
    // At half speed a wait in game time would need 60 frames for 0.5 seconds. The 1 is the frame
    // of registration.
    EXPECT_EQ(framesUntil(timer.WaitFor(0.5f)), 1 + 30) << "real time";
    // After 30 frames exactly 0.5 seconds have gone by and the condition still holds, so it takes
    // the 31st look to end the wait.
    EXPECT_EQ(framesUntil(timer.WaitWhile(*someone, [](const TimeData& time) { return time.elapsedTime <= 0.5f; })),
              1 + 31);

    Promise<> second;
    timer.WaitFor(0).done(*someone, [&] { second = timer.WaitFor(0); });
    // The first frame registers the outer wait, the second ends it and runs the callback, which
    // begins the inner one.
    frames(2);
    EXPECT_EQ(framesUntil(second), 1) << "begun by a wait that ended: registered in the same step";
}

TEST_F(TasksTest, ACancelledWaitNeverSettles) {
    AutoPromiseTimer& timer = add<AutoPromiseTimer>();
    // One wait for each state in which a cancel can find it: not yet registered, registered and
    // running, already settled.
    const Promise<> fresh = timer.WaitFor(0), running = timer.WaitFor(1), ended = timer.WaitFor(0);
    EXPECT_TRUE(timer.Cancel(fresh));
    // Enough to register the long wait and to settle the one of zero seconds, which takes 2
    // frames.
    frames(3);
    EXPECT_TRUE(timer.Cancel(running));
    // The answer tells whether there was still something to cancel, so a second try, a settled
    // promise and an empty one all give false.
    EXPECT_FALSE(timer.Cancel(running));
    EXPECT_FALSE(timer.Cancel(ended));
    EXPECT_FALSE(timer.Cancel(Promise<>()));
    // More than the 60 frames that the long wait would have needed, had the cancel not taken
    // effect.
    frames(100);
    EXPECT_TRUE(fresh.isPending() && running.isPending() && !ended.isPending());
}

TEST_F(TasksTest, APredicateEndsWithItsOwnerAndMayFail) {
    AutoPromiseTimer& timer = add<AutoPromiseTimer>();
    int looks = 0;
    // Would settle at its third look. The owner leaves after the first, and the three frames that
    // follow would have been enough for the rest.
    const Promise<> left = timer.WaitUntil(*someone, [&](const TimeData&) { return ++looks > 2; });
    const Promise<> failed = timer.WaitUntil(timer, [](const TimeData&) -> bool { throw Exception("no such screen"); });
    // An exception thrown by the predicate must come out as the failure of its promise and not
    // break the frame that runs the timer.
    failed.fail(timer, [&](const std::exception_ptr& reason) { trace = describeFailure(reason); }).done();
    frames(2);
    EXPECT_EQ(takeTrace(), "no such screen");
    someone->leave();
    frames(3);
    EXPECT_EQ(looks, 1);
    EXPECT_TRUE(left.isPending());
}

TEST_F(TasksTest, WorkOnOtherThreadsSettlesOnTheMainThread) {
    TaskManager& manager = add<TaskManager>();
    // Made once, ahead of the work, so that the pointers can be compared below: a copy of the
    // exception would have another address.
    const std::exception_ptr thrown = std::make_exception_ptr(Exception("broken"));
    // The value tells where the work ran: 0 would mean the main thread.
    const auto good = manager.submitTask([] { return isMainThread() ? 0 : 42; });
    const Promise<> bad = manager.submitTask([=] { std::rethrow_exception(thrown); });
    bad.fail(*someone, [] {}).done();
    // Holds even if a worker is done by now, as the result is handed over on the main thread, and
    // that has not had its turn yet.
    EXPECT_TRUE(good.isPending());
    finishWorkers();
    EXPECT_EQ(good.value(), 42);
    EXPECT_EQ(bad.failure(), thrown) << "the very same object";
}

TEST_F(TasksTest, CallsForTheMainThreadRunInOneFrameUpToAFailure) {
    // Hides the member of the same name, which is why the text is reached through this->trace from
    // here on.
    const auto trace = [this](const char* text) { return [this, text] { this->trace += text; }; };
    // Without a manager there is no queue to keep the call, so it must not turn up once a manager
    // exists.
    TaskManager::invokeOnMainThread(trace("lost "));
    add<TaskManager>();
    frames();
    // The queue is first "a" and the throwing call. "a" adds "c" behind them while it runs, so the
    // failure stands between the two and puts "c" off to the next frame.
    TaskManager::invokeOnMainThread([&] {
        this->trace += "a ";
        TaskManager::invokeOnMainThread(trace("c "));
    });
    TaskManager::invokeOnMainThread([] { throw Exception("b"); });
    frames();
    EXPECT_EQ(takeTrace(), "a ");
    EXPECT_EQ(headless.takeFailures().size(), 1u);
    frames();
    EXPECT_EQ(takeTrace(), "c ");
    runOnPool([&] { TaskManager::invokeOnMainThread(trace("d ")); }).forget();
    // The call must have been queued by the worker before the frame that is to run it.
    finishWorkers();
    frames();
    EXPECT_EQ(takeTrace(), "d ");
}

TEST_F(TasksTest, FailedWorkOfTheAsyncManagerIsReportedAndGivesADefault) {
    // Throws on a worker and gives 1 on the main thread, so a result of 0 can only be the default
    // value of an int.
    const auto fails = [] {
        if (!isMainThread()) throw Exception("out of cheese");
        return 1;
    };
    EXPECT_EQ(AsyncTaskManager::SubmitTask(fails).toPromise().value(), 0) << "no manager, no work";
    add<AsyncTaskManager>();
    const auto result = AsyncTaskManager::SubmitTask(fails).toPromise();
    finishWorkers();
    EXPECT_EQ(result.value(), 0);
    EXPECT_TRUE(logged("out of cheese"));
}

TEST_F(TasksTest, AScheduledEventCanBeMovedAndCancelled) {
    const auto event = makeOwner<ScheduledAsyncEvent>();
    const auto in = [](double seconds) { return TimeUtil::now() + Duration::fromSeconds(seconds); };
    // Nothing has been scheduled yet, so there is no callback that could be moved and the event
    // stays idle.
    event->Reschedule(in(0));
    EXPECT_FALSE(event->IsScheduled());
    event->Schedule(in(0), [this] { trace += "replaced "; });
    // Takes the place of the callback above. Its time is already past, yet it waits for a frame
    // and is not called from within Schedule.
    event->Schedule(in(-5), [this] { trace += "called "; });
    EXPECT_EQ(trace, "");
    EXPECT_TRUE(event->IsScheduled());
    frames(2);
    EXPECT_EQ(takeTrace(), "called ");
    EXPECT_FALSE(event->IsScheduled());
    // The callback outlives its call, so the event can be set again by its time alone.
    event->Reschedule(in(1));
    // About half of the 60 frames needed. The 64 after the cancel go well beyond the rest.
    frames(32);
    event->Cancel();
    frames(64);
    EXPECT_EQ(takeTrace(), "");
    // A cancel drops the time but not the callback.
    event->Reschedule(in(0.5));
    frames(34);
    EXPECT_EQ(takeTrace(), "called ");
}

TEST_F(TasksTest, GameModesWaitInOrder) {
    H2HWaitUtil& waiter = add<H2HWaitUtil>();
    // With true as second argument the condition is looked at within the call, so no frame is
    // needed.
    const Promise<> at_once = waiter.waitUntil([] { return true; }, true);
    EXPECT_FALSE(at_once.isPending());
    bool ready[3] = {};
    for (int i = 0; i < 3; ++i)
        waiter.waitUntil([&ready, i] { return ready[i]; }, true).done(*someone, [this, i] {
            trace += std::to_string(i) + " ";
        });
    // The second condition comes true first and is not held up by the one asked before it. Those
    // that come true together end in the order in which they were asked.
    ready[1] = true;
    frames();
    EXPECT_EQ(takeTrace(), "1 ");
    ready[0] = ready[2] = true;
    frames();
    EXPECT_EQ(takeTrace(), "0 2 ");

    WaitUtil& plain = add<WaitUtil>();
    gameClock().timeScale = 0;
    // With the game's time standing still the wait goes on in real time. Unlike with
    // AutoPromiseTimer, no frame is spent on registration.
    EXPECT_EQ(framesUntil(plain.waitFor(0.5f)), 30);
    EXPECT_EQ(framesUntil(plain.waitUntil([] { return true; })), 1);
    const Promise<> never = plain.waitFor(0);
    destroy(&plain.object());
    // 0 stands for still pending: a wait ends with the object that carries it, without settling.
    EXPECT_EQ(framesUntil(never, 5), 0);
}

TEST_F(TasksTest, CompressedTextComesBackAndDamageIsNotFatal) {
    const auto zipped = ZipUtils::zipStringToBytesAsync("héllo 🎱");
    const auto damaged = ZipUtils::decodeStringToBytesAsync("?");
    bool isNonFatal = false;
    damaged
        .fail<NonFatalException>(*someone,
                                 [&] {
                                     isNonFatal = true;
                                     // The handler has to supply a value of the promise's type. It
                                     // goes to the promise that follows, while the damaged one
                                     // keeps its own failure, which is read below.
                                     return Bytes();
                                 })
        .done();
    finishWorkers();
    EXPECT_EQ(ZipUtils::unzipBytesToString(zipped.value()), "héllo 🎱");
    EXPECT_EQ(ZipUtils::decodeStringToBytes(ZipUtils::encodeBytesToString(zipped.value())), zipped.value());
    EXPECT_TRUE(isNonFatal);
    // Position 0 means that the text begins with these words; what follows them is left open.
    EXPECT_EQ(describeFailure(damaged.failure()).find("Failed to decode inputString: "), 0u);
}

}  // namespace
