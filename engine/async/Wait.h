// Waits for the frame loop: a task awaits them, a routine yields them. One list holds those of all tasks and routines,
// so they go on in the order in which they began; each with all that follows from it, before the next is looked at.
#pragma once
#include "engine/async/Awaiter.h"
#include "engine/async/Clock.h"
#include "engine/base/Cancellation.h"

class Routine;

// A token that nobody cancels. As a default argument it costs a caller nothing.
extern const CancellationToken neverCancelled;

class [[nodiscard("a wait begins when it is awaited or yielded")]] Wait {
public:
    using Condition = std::function<bool()>;
    struct Plan;

    // For the end of a promise or task.
    template<HasCore R>
    Wait(const R& result) : Wait(result.core()) {}
    // For the end of another routine, which runs as a part of the one that yields it.
    Wait(Routine routine);
    Wait(const Wait& other);
    Wait(Wait&& other) noexcept;
    Wait& operator=(const Wait& other);
    ~Wait();

    using Value = void;
    // Begins to wait; settled when that is over.
    CoreRef core() const;
    Awaiter<void> operator co_await() const { return Awaiter<void>(core()); }

private:
    friend class WaitList;
    friend class RoutineRun;
    friend Wait nextFrame(const CancellationToken&);
    friend Wait nextFixedStep(const CancellationToken&);
    friend Wait endOfFrame(const CancellationToken&);
    friend Wait seconds(float, TimeKind, const CancellationToken&);
    friend Wait until(Condition, const CancellationToken&);
    explicit Wait(const CoreRef& result);
    explicit Wait(Plan plan);
    const std::shared_ptr<Routine>& routine() const;

    std::shared_ptr<const Plan> plan;
};

// All of them end one frame later at the earliest: zero seconds means the next frame, never "now". A wait whose token
// has fired ends at once, one that is running at its next look, with a `CancelledException`.
Wait nextFrame(const CancellationToken& token = neverCancelled);
Wait seconds(float duration, TimeKind kind = TimeKind::scaled, const CancellationToken& token = neverCancelled);
Wait until(Wait::Condition condition, const CancellationToken& token = neverCancelled);
Wait nextFixedStep(const CancellationToken& token = neverCancelled);
// Ends in the same frame, after drawing.
Wait endOfFrame(const CancellationToken& token = neverCancelled);

// For the frame and for the end of the application.
void runWaits();
void runFixedStepWaits();
void runEndOfFrameWaits();
bool dropWaits();  // false when there was none
