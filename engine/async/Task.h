// Tasks: coroutines on the frame loop.
//
//     Task<int> Finder::find(Query query) {
//         co_await seconds(0.5f, TimeKind::scaled, query.token);
//         co_return co_await runOnPool([query] { return search(query); });
//     }
//
// A task runs inside the call up to its first real wait, and goes on inside the settlement of what it waits for. It is
// not stopped when its object is destroyed, but keeps its memory: after a wait it asks `isAlive()`, or it waits with
// `lifeToken()`. Any wait that is begun on a worker comes back to the main thread.
#pragma once
#include "engine/async/CoroutineFrame.h"
#include "engine/async/Promise.h"
#include "engine/async/Wait.h"

enum class TaskStatus { running, finished, failed, cancelled };
TaskStatus taskStatus(const PromiseCore& core);

template<class T = void>
class [[nodiscard("co_await the task or forget() it")]] Task {
public:
    using Value = T;

    explicit Task(CoreRef core) : shared(std::move(core)) {}
    Task()
        requires std::is_void_v<T>
        : shared(resolvedCore()) {}
    Task(const Wait& wait)
        requires std::is_void_v<T>
        : shared(wait.core()) {}

    TaskStatus status() const { return taskStatus(*shared); }
    bool isRunning() const { return shared->isPending(); }
    // Lets the task run alone: a failure is reported, a cancellation is not.
    void forget() const { shared->forget(); }
    Promise<T> toPromise() const { return Promise<T>(shared); }

    // Several may wait; each gets the same result or the same exception object.
    Awaiter<T> operator co_await() const& { return Awaiter<T>(shared); }
    Awaiter<T> operator co_await() && { return Awaiter<T>(std::move(shared)); }
    const CoreRef& core() const { return shared; }

private:
    CoreRef shared;
};

// The coroutine's side of a task.
class TaskFrame {
public:
    struct Suspension {
        TaskFrame& frame;
        bool goesOn;
        bool await_ready() const noexcept { return goesOn; }
        void await_suspend(std::coroutine_handle<> self) const noexcept { frame.end(self); }
        void await_resume() const noexcept {}
    };
    Suspension initial_suspend() noexcept { return {*this, !isRefused}; }
    Suspension final_suspend() noexcept { return {*this, false}; }
    void unhandled_exception() noexcept;

protected:
    explicit TaskFrame(CoreRef core);
    TaskFrame(CoreRef core, PinnedObject object);
    ~TaskFrame();
    CoreRef core;

private:
    void end(std::coroutine_handle<> self);

    PinnedObject object;
    std::exception_ptr failure;
    bool isRefused = false;
};

template<class T>
class TaskFrameOf : public TaskFrame {
public:
    Task<T> get_return_object() { return Task<T>(core); }
    void return_value(T value) {
        if (core->isPending()) ValueCore<T>::of(*core).value.emplace(std::move(value));
    }

protected:
    TaskFrameOf() : TaskFrame(newCore<T>(PromiseCore::Origin::task)) {}
    explicit TaskFrameOf(PinnedObject object) : TaskFrame(newCore<T>(PromiseCore::Origin::task), std::move(object)) {}
};
template<>
class TaskFrameOf<void> : public TaskFrame {
public:
    Task<> get_return_object() { return Task<>(core); }
    void return_void() {}

protected:
    TaskFrameOf();
    explicit TaskFrameOf(PinnedObject object);
};

template<class T, class Of>
struct TaskPromise final : TaskFrameOf<T> {};
template<class T>
struct TaskPromise<T, OfObject> final : TaskFrameOf<T> {
    template<class X, class... A>
    explicit TaskPromise(const X& object, const A&...) : TaskFrameOf<T>(PinnedObject::of(object)) {}
};
template<class T, class L>
struct TaskPromise<T, OfLambda<L>> final : TaskFrameOf<T> {
    TaskPromise() : TaskFrameOf<T>(PinnedObject::ofLambda<L>()) {}
};

template<class T, class... A>
struct std::coroutine_traits<Task<T>, A...> {
    using promise_type = TaskPromise<T, decltype(coroutineOf<A...>())>;
};

// Starts a lambda that has captures, and keeps it and the owner's memory until its task has ended.
template<class F>
auto startTask(const Owner& owner, F function) {
    const auto lambda = std::make_shared<F>(std::move(function));
    const KeptLambda kept(owner, lambda);
    return (*lambda)();
}

// On a worker until the next wait, or until `toMain`. There the task touches no scene object and no event.
struct ToWorker {
    bool await_ready() const noexcept { return !isMainThread(); }
    void await_suspend(std::coroutine_handle<> coroutine) const;
    void await_resume() const noexcept {}
};
struct ToMain {
    bool await_ready() const noexcept { return isMainThread(); }
    void await_suspend(std::coroutine_handle<> coroutine) const;
    void await_resume() const noexcept {}
};
[[nodiscard]] inline ToWorker toWorker() { return {}; }
[[nodiscard]] inline ToMain toMain() { return {}; }

class PoolCall {
public:
    PoolCall(CoreRef core, CancellationToken token) : core(std::move(core)), token(std::move(token)) {}
    virtual ~PoolCall();
    static void start(std::unique_ptr<PoolCall> call);

protected:
    virtual void run() = 0;
    CoreRef core;

private:
    void finish();
    CancellationToken token;
    std::exception_ptr failure;
};

template<class T, class F>
class PoolCallOf final : public PoolCall {
public:
    PoolCallOf(CoreRef core, CancellationToken token, F function)
        : PoolCall(std::move(core), std::move(token)), function(std::move(function)) {}

private:
    void run() override {
        if constexpr (std::is_void_v<T>)
            function();
        else
            ValueCore<T>::of(*core).value.emplace(function());
    }
    F function;
};

// Runs `function` on a worker; control returns to the main thread whatever happened. It counts as cancelled when the
// token fired before that. What the function captured dies on the main thread.
template<class F>
auto runOnPool(F function, CancellationToken token = {}) {
    using T = std::decay_t<std::invoke_result_t<F&>>;
    Task<T> task(newCore<T>(PromiseCore::Origin::task));
    PoolCall::start(std::make_unique<PoolCallOf<T, F>>(task.core(), std::move(token), std::move(function)));
    return task;
}

// For results that come by callbacks. A failure that nobody waits for is not reported.
template<class T = void>
class CompletionSource {
public:
    CompletionSource() : end(newEnd(newCore<T>(PromiseCore::Origin::source))) {}
    // For a source that an object keeps as a member, or its task as a local; see `Promise`.
    explicit CompletionSource(const Owner& keeper) : CompletionSource() { end->core->keepWith(keeper); }

    Task<T> task() const { return Task<T>(end->core); }
    bool isPending() const { return end->core->isPending(); }

    // The first settlement counts; later ones return false. From any thread.
    bool trySet(ValueOrNothing<T> value) const
        requires(!std::is_void_v<T>)
    {
        return settle([value = std::move(value)](const CoreRef& core) mutable {
            return ValueCore<T>::resolve(core, std::move(value));
        });
    }
    bool trySet() const
        requires std::is_void_v<T>
    {
        return settle([](const CoreRef& core) { return PromiseCore::resolve(core); });
    }
    bool tryFail(std::exception_ptr reason) const {
        return settle([reason](const CoreRef& core) { return PromiseCore::reject(core, reason); });
    }
    bool tryCancel() const { return tryFail(cancelledFailure()); }

private:
    // When the last source is gone, whoever waits for its task is freed.
    struct End {
        ~End() { core->drop(); }
        CoreRef core;
    };
    static std::shared_ptr<End> newEnd(CoreRef core) { return {new End{std::move(core)}, DeleteOnMain<End>()}; }

    template<class F>
    bool settle(F function) const {
        if (isMainThread()) return function(CoreRef(end->core));
        if (!isPending()) return false;
        postToMain(makeJob([end = end, function = std::move(function)]() mutable { function(end->core); }));
        return true;
    }

    std::shared_ptr<End> end;
};

// Waits for several tasks, promises or waits. Fails with the first failure while the others go on. Afterwards each
// `co_await task` gives its value at once.
template<HasCore... R>
Task<> whenAll(const R&... results) {
    return Task<>(joinAll({results.core()...}));
}
template<class T>
Task<std::vector<T>> whenAll(const std::vector<Task<T>>& tasks) {
    return Task<std::vector<T>>(joinAll(coresOf(tasks), newCore<std::vector<T>>(), gatherValues<T>));
}
Task<> whenAll(const std::vector<Task<>>& tasks);

// The index of the first that ends, or its failure; the others go on.
CoreRef firstOf(const std::vector<CoreRef>& parts);
template<HasCore... R>
Task<int> whenAny(const R&... results) {
    return Task<int>(firstOf({results.core()...}));
}
template<class T>
Task<int> whenAny(const std::vector<Task<T>>& tasks) {
    return Task<int>(firstOf(coresOf(tasks)));
}

// Turns a cancellation into a value; other failures are still thrown.
Task<bool> orCancelled(Task<> task);  // true when it was cancelled
template<class T>
struct OrCancelled {
    bool isCancelled() const { return !value; }
    std::optional<T> value;
};
template<class T>
    requires(!std::is_void_v<T>)
Task<OrCancelled<T>> orCancelled(Task<T> task) {
    try {
        co_return OrCancelled<T>{co_await std::move(task)};
    } catch (const CancelledException&) {
        co_return OrCancelled<T>{};
    }
}
