// Tasks: where and when they go on, what they keep alive, and how they end.
#include "engine/async/AsyncSemaphore.h"
#include "engine/async/Task.h"
#include "tests/engine/async/AsyncTest.h"

namespace {

// Writes a text when its scope is left, which shows when a coroutine's frame is freed and in what
// order. The tests start tasks that write to the shared trace and then settle, cancel or drop what
// they wait for. Time passes through frames() and pool jobs come back through finishWorkers(), so
// each check says what has happened by then.
struct ScopeExit {
    std::string& trace;
    std::string text;
    ~ScopeExit() { trace += text; }
};

}  // namespace

class TaskTest : public AsyncTest {
protected:
    // Takes the function over along with its captures, which the coroutine reads after every wait;
    // someone owns the task.
    template<class F>
    auto start(F function) {
        return startTask(*someone, std::move(function));
    }
};

TEST_F(TaskTest, RunsInsideTheCallUpToItsFirstWaitAndGoesOnInOrder) {
    const auto waitAndWrite = [&](Wait wait, std::string name) {
        start([this, wait = std::move(wait), name]() -> Task<> {
            trace += name + " ";
            co_await wait;
            trace += name + std::to_string(gameClock().frameCount()) + " ";
        }).forget();
    };
    // One frame beforehand, so the waits below begin after frame 1 and the next is number 2.
    frames();
    int looks = 0;
    waitAndWrite(nextFrame(), "frame");
    waitAndWrite(seconds(0), "zero");
    // First looked at in frame 2, not in the call itself, so the second look comes in frame 3.
    waitAndWrite(until([&] { return ++looks == 2; }), "until");
    waitAndWrite(seconds(2.f / 60), "two");
    waitAndWrite(endOfFrame(), "end");
    waitAndWrite(nextFixedStep(), "step");
    EXPECT_EQ(trace, "frame zero until two end step ");
    trace.clear();
    frames(4);
    // Within a frame the kind of wait decides: the fixed step comes first though it was started
    // last, and the end of the frame comes last. Waits of one kind keep the order of their start.
    EXPECT_EQ(trace, "step2 frame2 zero2 end2 until3 two3 ");
}

TEST_F(TaskTest, WhatFollowsFromAWaitHappensBeforeTheNextIsLookedAt) {
    const CompletionSource<int> source;
    start([&, source]() -> Task<> { trace += std::to_string(co_await source.task()); }).forget();
    start([&, source]() -> Task<> {
        co_await nextFrame();
        trace += "[";
        // The awaiter goes on inside this call, so its 4 lands between the brackets, and all of it
        // before the third task, which waited for the same frame.
        source.trySet(4);
        trace += "]";
    }).forget();
    start([&]() -> Task<> {
        co_await nextFrame();
        trace += "next";
    }).forget();
    frames();
    EXPECT_EQ(trace, "[4]next");
}

TEST_F(TaskTest, FailuresReachEachAwaiterOrAreReportedOnce) {
    const auto failing = [&] {
        return start([]() -> Task<int> {
            co_await nextFrame();
            throw Exception("miss");
        });
    };
    // Awaited twice below: both awaiters catch the failure, and as they did it isn't reported.
    const Task<int> shared = failing();
    for (int i = 0; i < 2; ++i)
        start([&]() -> Task<> {
            try {
                co_await shared;
            } catch (const Exception& problem) {
                trace += problem.message() + " ";
            }
        }).forget();
    failing().forget();
    {
        // Let go of while it still runs. It fails a frame later with nobody to tell, which makes
        // the second report.
        const Task<int> dropped = failing();
    }
    const CompletionSource<int> quiet;
    // No task was ever taken from this source, and its failure goes unreported.
    quiet.tryFail(failure("nobody listens"));
    // The comma waits first and throws afterwards. A cancelled task isn't reported either.
    start([]() -> Task<> { co_await nextFrame(), throw CancelledException(); }).forget();
    frames(2);
    EXPECT_EQ(trace, "miss miss ");
    EXPECT_EQ(reported, (std::vector<std::string>{"task: miss", "task: miss"}));
    EXPECT_EQ(shared.status(), TaskStatus::failed);
}

TEST_F(TaskTest, AMemberTaskKeepsItsObjectsMemoryAndMaySeeItsDeath) {
    struct Screen : Owner {
        explicit Screen(std::string& trace) : trace(trace) {}
        ~Screen() override { trace += "freed"; }
        Task<> show(std::string text) {
            // Screen's life ends and its last outside pointer goes during this wait, yet the
            // running member task still holds the memory. That is why isAlive() can be asked
            // below.
            co_await nextFrame();
            trace += text + (isAlive() ? " alive " : " dead ");
            // The token has fired already, so the nine seconds are not waited. The frame is freed,
            // and the object after it.
            co_await seconds(9, TimeKind::scaled, lifeToken());
            trace += "never";
        }
        void destroy() { endLife(); }
        std::string& trace;
    };
    auto screen = makeOwner<Screen>(trace);
    screen->show("home").forget();
    screen->destroy();
    screen.reset();
    EXPECT_EQ(trace, "");
    frames();
    EXPECT_EQ(trace, "home dead freed") << "a wait whose token has fired ends at once";
    EXPECT_EQ(reported.size(), 0u);
}

TEST_F(TaskTest, ATaskThatWaitsForSomethingDroppedIsFreedWithItsScopeExits) {
    {
        const CompletionSource<> never;
        // Holds the task but not its source. When never goes at the end of the block nobody can
        // settle it, so the waiting frames are freed, the inner before the outer.
        start([&, waited = never.task()]() -> Task<> {
            const ScopeExit outer{trace, "outer "};
            co_await startTask(*someone, [&, waited]() -> Task<> {
                const ScopeExit inner{trace, "inner "};
                co_await waited;
            });
        }).forget();
    }
    EXPECT_EQ(trace, "inner outer ");
    trace.clear();
    {
        const CompletionSource<> never;
        const auto waitFor = [&](const char* name, const Promise<>& promise) {  // and holds it meanwhile
            start([&trace = trace, name, promise]() -> Task<> {
                const ScopeExit exit{trace, name};
                co_await promise;
            }).forget();
        };
        // The waiting task holds a promise derived from the source, not the source itself, and
        // derived promises are given up along with it.
        waitFor("next ", never.task().toPromise().then(*someone, [] {}));
        waitFor("all ", all(never.task(), never.task()));
    }
    EXPECT_EQ(trace, "next all ");
    trace.clear();

    start([&]() -> Task<> {
        const ScopeExit exit{trace, "local "};
        // The source lives in the frame that waits for it, so nothing outside can drop it; that
        // takes endAsync().
        const CompletionSource<> own;
        co_await own.task();
    }).forget();
    start([&]() -> Task<> {
        const ScopeExit exit{trace, "long "};
        co_await seconds(100);
    }).forget();
    endAsync();
    EXPECT_EQ(trace, "long local ") << "at the latest with the application";
}

TEST_F(TaskTest, AMemberPromiseCountsAsDroppedAfterItsObjectsEnd) {
    struct Popup : Owner {
        explicit Popup(std::string& trace) : trace(trace) {}
        ~Popup() override { trace += "freed"; }
        Task<> ask() {
            const ScopeExit exit{trace, "unlocked "};
            trace += std::to_string(co_await closed);
        }
        void destroy() { endLife(); }
        // Tied to its object: ask() keeps the object's memory while it waits for this promise,
        // which lives in that same object. The end of the object's life breaks the ring, and the
        // next frame frees the task and then the popup.
        Promise<int> closed{*this};
        std::string& trace;
    };
    auto popup = makeOwner<Popup>(trace);
    popup->ask().forget();
    popup->destroy();
    popup.reset();
    EXPECT_EQ(trace, "");
    frames();
    EXPECT_EQ(trace, "unlocked freed");
}

TEST_F(TaskTest, CancellationEndsWaitsAtTheirNextLook) {
    CancellationSource source;
    const auto wait = [&](Wait wait) {
        return start([this, wait = std::move(wait)]() -> Task<> {
            // True for a cancelled wait, where a plain co_await would end the task before it could
            // write.
            const bool cancelled = co_await orCancelled(wait);
            trace += cancelled ? "cancelled " : "over ";
        });
    };
    wait(seconds(5, TimeKind::unscaled, source.token())).forget();
    wait(nextFixedStep(source.token())).forget();
    // With game time standing still no fixed step comes, so just the token can end that wait.
    gameClock().timeScale = 0;
    frames();
    // Runs none of the waiting tasks by itself; they find out in the next frame.
    source.cancel();
    EXPECT_EQ(trace, "");
    frames();
    EXPECT_EQ(trace, "cancelled cancelled ");
    wait(nextFrame(source.token())).forget();
    EXPECT_EQ(trace, "cancelled cancelled cancelled ") << "at once";
    EXPECT_EQ(Task<>(nextFrame(source.token())).status(), TaskStatus::cancelled);
}

TEST_F(TaskTest, SeveralTogether) {
    const CompletionSource<int> a, b;
    // b is set first, so this gives 2, while whenAll below keeps the order of its parts and gives
    // 1 and 2.
    const Task<int> first = whenAny(seconds(9), a.task(), b.task());
    const Task<std::vector<int>> both = whenAll(std::vector{a.task(), b.task()});
    // A task, a promise and a wait together. The last to end is the wait, so this needs a frame
    // although a and b are set.
    const Task<> failing = whenAll(a.task(), b.task().toPromise(), nextFrame());
    b.trySet(2);
    a.trySet(1);
    // Already settled with 1, so the 3 is ignored.
    a.trySet(3);
    start([&]() -> Task<> {
        EXPECT_EQ(co_await first, 2);
        EXPECT_EQ(co_await both, (std::vector{1, 2}));
        trace += "now ";
        co_await failing;
        trace += "later";
    }).forget();
    EXPECT_EQ(trace, "now ");
    frames();
    EXPECT_EQ(trace, "now later");
}

TEST_F(TaskTest, PoolJobsReturnThroughTheQueueInEveryMode) {
    for (const WorkerMode mode : {WorkerMode::threads, WorkerMode::immediate, WorkerMode::held}) {
        setWorkerMode(mode);
        trace.clear();
        // Reports made on a worker are handed to someone on the main thread, ahead of the job's
        // own result: "1 2 3".
        const Progress<int> progress(*someone, [&](int value) { trace += std::to_string(value) + " "; });
        start([&, progress]() -> Task<> {
            // A unique_ptr can't be copied, so the result has to be moved all the way from the job
            // to here.
            const auto moveOnly = co_await runOnPool([progress] {
                EXPECT_FALSE(isMainThread());
                progress.report(1);
                progress.report(2);
                return std::make_unique<int>(3);
            });
            EXPECT_TRUE(isMainThread());
            trace += std::to_string(*moveOnly);
            try {
                // What a job throws is carried over and thrown again where it is awaited.
                co_await runOnPool([] { throw Exception(" failed"); });
            } catch (const Exception& problem) {
                trace += problem.message();
            }
            co_await toWorker();
            EXPECT_FALSE(isMainThread());
            co_await toMain();
            EXPECT_TRUE(isMainThread());
            co_await toWorker();
            // Leads back to the main thread by itself, without toMain().
            co_await nextFrame();
            EXPECT_TRUE(isMainThread());
            trace += " end";
            co_await toWorker();
        }).forget();
        // Holds for the immediate mode too: results come through the queue, which is emptied
        // later.
        EXPECT_EQ(trace, "") << "never inside the starting call";
        finishWorkers();
        EXPECT_EQ(trace, "1 2 3 failed");
        frames(3);
        EXPECT_EQ(trace, "1 2 3 failed end");
        // The task has ended on a worker once more; this lets it finish before the mode changes.
        finishWorkers();
    }
}

TEST_F(TaskTest, AJobWhoseTokenFiredBeforeControlCameBackIsCancelled) {
    CancellationSource source;
    const Task<int> job = runOnPool([] { return 1; }, source.token());
    // Cancelled before finishWorkers() hands over the answer, so the 1 is dropped even if the job
    // has already run.
    source.cancel();
    finishWorkers();
    EXPECT_EQ(job.status(), TaskStatus::cancelled);
}

TEST_F(TaskTest, ALambdaThatNobodyKeepsIsRefusedInsteadOfReadingFreedMemory) {
    const std::string text(100, 'x');
    // The closure dies at the end of this statement, while the coroutine would read text from it
    // after its wait. The task is therefore refused and has failed from the start.
    const Task<> task = [text]() -> Task<> { co_await nextFrame(); }();
    EXPECT_EQ(task.status(), TaskStatus::failed);
    // Deals with the failure, which would otherwise be reported.
    task.toPromise().fail(*someone, [] {});
}

TEST_F(TaskTest, ASemaphoreServesInOrderAndSkipsThoseWhoAreGone) {
    AsyncSemaphore semaphore(1);
    const Promise<> done;
    const auto enter = [&](std::string name, Wait wait) {
        return start([&, name, wait]() -> Task<> {
            // Held until the task's frame ends, so the next in line enters after the second letter
            // and the space are written.
            const auto permit = co_await semaphore.enter();
            trace += name;
            co_await wait;
            trace += name + " ";
        });
    };
    enter("a", done).forget();
    enter("b", nextFrame()).forget();
    {
        // Queued between b and c and dropped at once; it must not take the permit when its turn
        // comes.
        const auto waiting = semaphore.enter();
    }
    enter("c", nextFrame()).forget();
    EXPECT_EQ(trace, "a");
    // a ends, gives its permit back, and b enters, all inside this call: "aa b".
    done.resolve();
    EXPECT_EQ(trace, "aa b");
    frames(2);
    EXPECT_EQ(trace, "aa bb cc ");
    // All permits are back, so entering needs no wait.
    EXPECT_FALSE(semaphore.enter().isRunning());
}

TEST_F(TaskTest, WhatAConditionHoldsMayBeginWaitsAsItEnds) {
    constexpr int count = 100;  // more than the list has room for
    int arrived = 0;
    struct Last {
        // Acts when the last holder of the condition lets go, that is while the engine is still
        // busy with its waits.
        ~Last() { act(); }
        std::function<void()> act;
    };
    const auto last = [&] {
        for (int i = 0; i < count; ++i)
            startTask(*someone, [&]() -> Task<> { co_await nextFrame(), ++arrived; }).forget();
    };
    // Shared, so that copies of the condition have one Last between them and it acts once. The
    // condition is true at its first look; freeing it then begins 100 new waits, and none may be
    // lost.
    const Task<> over = until([held = std::make_shared<Last>(last)] { return true; });
    frames(4);
    EXPECT_EQ(arrived, count);
}
