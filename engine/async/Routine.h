// Routines: steps over frames that belong to a component.
//
//     Routine Pips::play() { co_yield seconds(0.3f); co_yield fade(); co_yield until(ready); }
//
// What can be yielded: the waits of Wait.h, another routine, a routine's handle, a promise, a task. Their failures are
// thrown by the `co_yield`.
#pragma once
#include <vector>

#include "engine/async/CoroutineFrame.h"
#include "engine/async/Wait.h"

class RoutineRun;

class RoutineFrame {
public:
    std::suspend_always initial_suspend() const noexcept { return {}; }
    std::suspend_always final_suspend() const noexcept { return {}; }
    void return_void() const noexcept {}
    void unhandled_exception() noexcept { failure = std::current_exception(); }

    struct Yield {
        RoutineFrame& frame;
        bool await_ready() const noexcept { return false; }
        void await_suspend(std::coroutine_handle<>) const noexcept {}
        void await_resume() const;
    };
    Yield yield_value(Wait wait) {
        current.emplace(std::move(wait));
        return {*this};
    }

protected:
    RoutineFrame() = default;
    explicit RoutineFrame(PinnedObject object);
    ~RoutineFrame() { letGoAfterCoroutine(std::move(object)); }

private:
    friend class Routine;
    std::optional<Wait> current;
    std::exception_ptr failure;  // of the routine, or of what it waited for
    PinnedObject object;
};

template<class Of>
struct RoutinePromise;

// Does nothing until it is started or advanced. It keeps its object's memory, so an object that holds a routine of its
// own as a member has to end it.
class [[nodiscard("start the routine or yield it")]] Routine {
public:
    Routine(Routine&& other) noexcept;
    Routine& operator=(Routine&& other) noexcept;
    ~Routine();

    // Goes on to the next `co_yield`; false at the end. Throws the routine's failure. For those who drive one by hand
    // and yield `current()` in their turn.
    bool advance() { return advance({}); }
    const Wait& current() const { return *frame->current; }

private:
    template<class Of>
    friend struct RoutinePromise;
    friend class RoutineRun;
    Routine(std::coroutine_handle<> coroutine, RoutineFrame& frame) : coroutine(coroutine), frame(&frame) {}
    bool advance(std::exception_ptr failure);  // thrown inside the routine, by the wait that failed
    void end();

    std::coroutine_handle<> coroutine;
    RoutineFrame* frame;
};

template<>
struct RoutinePromise<OfNobody> final : RoutineFrame {
    Routine get_return_object() { return {std::coroutine_handle<RoutinePromise>::from_promise(*this), *this}; }
};
template<>
struct RoutinePromise<OfObject> final : RoutineFrame {
    template<class X, class... A>
    explicit RoutinePromise(const X& object, const A&...) : RoutineFrame(PinnedObject::of(object)) {}
    Routine get_return_object() { return {std::coroutine_handle<RoutinePromise>::from_promise(*this), *this}; }
};
template<class L>
struct RoutinePromise<OfLambda<L>> final : RoutineFrame {
    RoutinePromise() : RoutineFrame(PinnedObject::ofLambda<L>()) {}
    Routine get_return_object() { return {std::coroutine_handle<RoutinePromise>::from_promise(*this), *this}; }
};

template<class... A>
struct std::coroutine_traits<Routine, A...> {
    using promise_type = RoutinePromise<decltype(coroutineOf<A...>())>;
};

// A routine from a lambda that has captures. It keeps the lambda and the owner's memory.
template<class F>
Routine makeRoutine(const Owner& owner, F function) {
    const auto lambda = std::make_shared<F>(std::move(function));
    const KeptLambda kept(owner, lambda);
    return (*lambda)();
}

// A started routine. Whoever awaits or yields the handle goes on when the routine has ended, in whatever way.
class RoutineHandle {
public:
    using Value = void;
    RoutineHandle();  // of a routine that has ended
    bool isRunning() const { return ended->isPending(); }
    Awaiter<void> operator co_await() const { return Awaiter<void>(ended); }
    const CoreRef& core() const { return ended; }

private:
    friend class RoutineRunner;
    RoutineHandle(const std::shared_ptr<RoutineRun>& run, CoreRef ended) : run(run), ended(std::move(ended)) {}
    std::weak_ptr<RoutineRun> run;
    CoreRef ended;
};

// The routines and delayed calls of one component.
class RoutineRunner {
public:
    explicit RoutineRunner(const Owner& owner) : owner(owner) {}
    ~RoutineRunner();
    RoutineRunner(const RoutineRunner&) = delete;
    RoutineRunner& operator=(const RoutineRunner&) = delete;

    // Runs the first step inside the call. A failure ends the routine and is reported.
    RoutineHandle start(Routine routine);
    // A stopped routine never goes on. One that stops itself runs to its next `co_yield`.
    void stop(const RoutineHandle& handle);
    void stopAll();  // routines only; delayed calls stay

    void invokeAfter(float delay, std::function<void()> function);
    // Keeps to its interval: a late call doesn't shift the following ones.
    void invokeRepeating(float first, float interval, std::function<void()> function);
    void cancelInvokes();

private:
    friend class RoutineRun;
    using Runs = std::vector<std::shared_ptr<RoutineRun>>;
    RoutineHandle start(Routine routine, Runs& among);
    static void stopAll(Runs& runs);

    const Owner& owner;
    Runs routines, invokes;
};

// For a task that awaits a routine of nobody: settles with the routine's own outcome.
CoreRef runRoutineAlone(const std::shared_ptr<Routine>& routine);
