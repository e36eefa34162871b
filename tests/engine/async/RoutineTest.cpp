// Routines: their steps over the frames, and the ways in which they end.
#include "engine/async/Routine.h"
#include "tests/engine/async/AsyncTest.h"

// Starts routines on a runner that belongs to someone and follows them through the trace. A
// routine runs up to its first co_yield inside start() and goes on when what it yielded is over.
// The tests then end routines by failure, by stop() and stopAll(), and by the end of the runner
// itself, with ScopeExit showing when their locals are freed.
class RoutineTest : public AsyncTest {
protected:
    struct ScopeExit {
        std::string& trace;
        std::string text;
        ~ScopeExit() { trace += text; }
    };
    // Empties the trace too, so each check covers what was written since the last.
    void expectTrace(const char* expected) { EXPECT_EQ(std::exchange(trace, {}), expected); }

    template<class F>
    RoutineHandle start(F function) {
        // The function is handed over with its captures, because a coroutine lambda reads them
        // from the closure, not from its own frame.
        return runner.start(makeRoutine(*someone, std::move(function)));
    }

    RoutineRunner runner{*someone};
};

TEST_F(RoutineTest, GoesOnWhenWhatItYieldedIsOver) {
    const Promise<> ready;
    const RoutineHandle handle = start([&]() -> Routine {
        trace += "start ";
        co_yield nextFrame();
        trace += std::to_string(gameClock().frameCount()) + " ";
        // A task can be yielded as well; its answer is dropped, and the routine just waits for its
        // end.
        co_yield startTask(*someone, []() -> Task<int> {
            co_await nextFrame();
            co_return 1;
        });
        trace += std::to_string(gameClock().frameCount()) + " ";
        co_yield ready;
        trace += "ready";
    });
    startTask(*someone, [&, handle]() -> Task<> {
        co_await handle;
        trace += " ended";
    }).forget();
    expectTrace("start ");
    frames(3);
    expectTrace("1 2 ");
    // No frame follows: the routine's last step and the task that awaits its handle both run
    // inside resolve().
    ready.resolve();
    expectTrace("ready ended");
}

TEST_F(RoutineTest, ARoutineThatYieldsAnotherGetsItsFailure) {
    struct Steps : Owner {
        Routine inner() {
            co_yield nextFrame();
            throw Exception("inner");
        }
        Routine outer() {
            try {
                // The failure of inner() comes out of this co_yield, where it can be caught like
                // that of a plain call.
                co_yield inner();
            } catch (const Exception& problem) {
                text = problem.message();
            }
            // Nothing catches this one, so it ends the routine and is reported, and " never" isn't
            // added.
            co_yield Promise<>::rejected(failure("unhandled"));
            text += " never";
        }
        std::string text;
    };
    const auto steps = makeOwner<Steps>();
    const RoutineHandle handle = runner.start(steps->outer());
    frames();
    EXPECT_EQ(steps->text, "inner");
    EXPECT_FALSE(handle.isRunning());
    EXPECT_EQ(reported, std::vector<std::string>{"task: unhandled"});

    Routine byHand = steps->inner();
    // True as long as it has yielded something; the next step throws its failure, and after that
    // there is nothing left to advance.
    EXPECT_TRUE(byHand.advance());
    EXPECT_THROW(byHand.advance(), Exception);
    EXPECT_FALSE(byHand.advance());
}

TEST_F(RoutineTest, AStoppedRoutineNeverGoesOnAndFreesItsScopesFromTheInside) {
    const Promise<> never;
    const auto inner = [&](std::string name) {
        return [this, name, &never]() -> Routine {
            const ScopeExit exit{trace, name + " "};
            co_yield never;
            trace += "never";
        };
    };
    const RoutineHandle first = start([&, inner]() -> Routine {
        const ScopeExit exit{trace, "outer "};
        // Yields the handle of a routine that runs by itself, not the routine. Stopping the outer
        // one therefore leaves the inner one running until stopAll().
        co_yield start(inner("inner"));
    });
    startTask(*someone, [&, first]() -> Task<> {
        co_await first;
        trace += "told ";
    }).forget();
    runner.stop(first);
    // Stopping it a second time does nothing.
    runner.stop(first);
    expectTrace("outer told ");
    start(inner("second"));
    runner.stopAll();
    expectTrace("inner second ");
    never.resolve();
    expectTrace("");
}

TEST_F(RoutineTest, ARoutineMayStopAllAndStartANewOneOrEndItsRunner) {
    auto own = std::make_unique<RoutineRunner>(*someone);
    own->start(makeRoutine(*someone, [&]() -> Routine {
        const ScopeExit exit{trace, "freed "};
        co_yield nextFrame();
        // Stops the routine that is running right now: it finishes this step, hence "last step ",
        // and is freed at its next co_yield. The one started below comes after the stop and isn't
        // touched.
        own->stopAll();
        own->start(makeRoutine(*someone, [&]() -> Routine {
            co_yield nextFrame();
            // The runner goes while its routine runs. The step is still completed, but no other
            // follows.
            own.reset();
            trace += "still here ";
            co_yield nextFrame();
            trace += "never";
        }));
        trace += "last step ";
        co_yield nextFrame();
        trace += "never";
    }));
    frames();
    expectTrace("last step freed ");
    frames(3);
    expectTrace("still here ");
}

TEST_F(RoutineTest, DelayedCallsKeepTheirIntervalsAndSurviveAFailure) {
    runner.invokeAfter(0, [&] { trace += "once "; });
    // Due at 1, 3.5, 6 and 8.5 frames, so called in frames 1, 4, 6 and 9. Counting from each
    // actual call would give 1, 4, 7 and 10.
    runner.invokeRepeating(1.f / 60, 2.5f / 60, [&] {
        trace += std::to_string(gameClock().frameCount()) + " ";
        // The failure is reported and the repetition goes on with frame 6.
        if (gameClock().frameCount() == 4) throw Exception("one of them");
        if (gameClock().frameCount() > 8) runner.cancelInvokes();
    });
    // Ends routines only; the delayed calls above stay.
    runner.stopAll();
    frames(30);
    expectTrace("once 1 4 6 9 ");
    EXPECT_EQ(reported, std::vector<std::string>{"callback: one of them"});
}
