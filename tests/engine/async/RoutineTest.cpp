// Routines: their steps over the frames, and the ways in which they end.
#include "engine/async/Routine.h"
#include "tests/engine/async/AsyncTest.h"

class RoutineTest : public AsyncTest {
protected:
    struct Write {
        std::string& trace;
        std::string text;
        ~Write() { trace += text; }
    };
    RoutineRunner runner{*someone};
};

TEST_F(RoutineTest, StepsFollowWhatWasYielded) {
    const Promise<> ready;
    const RoutineHandle handle = runner.start([&]() -> Routine {
        trace += "start ";
        co_yield nextFrame();
        trace += std::to_string(gameClock().frameCount()) + " ";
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
    EXPECT_EQ(trace, "start ");
    frames(3);
    EXPECT_EQ(trace, "start 1 2 ");
    ready.resolve();
    EXPECT_EQ(trace, "start 1 2 ready ended");
}
