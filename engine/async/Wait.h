// Waits for the frame loop: a task awaits them, a routine yields them. One list holds those of all tasks and routines,
// so they go on in the order in which they began; each with all that follows from it, before the next is looked at.
#pragma once
#include "engine/async/Awaiter.h"
#include "engine/async/Clock.h"
#include "engine/base/Cancellation.h"

class Routine;

class [[nodiscard("a wait begins when it is awaited or yielded")]] Wait {
public:
    enum class Kind : unsigned char {
        frame,
        fixedStep,
        endOfFrame,
        scaledTime,
        unscaledTime,
        condition,
        result,
        routine
    };
    using Condition = std::function<bool()>;

    // For the end of a promise or task.
    template<HasCore R>
    Wait(const R& result) : kind(Kind::result), result(result.core()) {}
    // For the end of another routine, which runs as a part of the one that yields it.
    Wait(Routine routine);

    // A promise that settles when the wait is over.
    CoreRef begin() const;
    Awaiter<void> operator co_await() const { return Awaiter<void>(begin()); }

private:
    friend class WaitList;
    friend class RoutineRun;
    friend Wait nextFrame(CancellationToken);
    friend Wait nextFixedStep(CancellationToken);
    friend Wait endOfFrame(CancellationToken);
    friend Wait seconds(float, TimeKind, CancellationToken);
    friend Wait until(Condition, CancellationToken);
    Wait(Kind kind, CancellationToken token) : kind(kind), token(std::move(token)) {}

    Kind kind;
    float duration = 0;
    CancellationToken token;
    std::shared_ptr<const Condition> condition;
    CoreRef result;
    std::shared_ptr<Routine> routine;
};

// All of them end one frame later at the earliest: zero seconds means the next frame, never "now". A wait whose token
// has fired ends at once, one that is running at its next look, with a `CancelledException`.
Wait nextFrame(CancellationToken token = {});
Wait seconds(float duration, TimeKind kind = TimeKind::scaled, CancellationToken token = {});
Wait until(Wait::Condition condition, CancellationToken token = {});
Wait nextFixedStep(CancellationToken token = {});
// Ends in the same frame, after drawing.
Wait endOfFrame(CancellationToken token = {});

// For the frame and for the end of the application.
void runWaits();
void runFixedStepWaits();
void runEndOfFrameWaits();
bool dropWaits();  // false when there was none
