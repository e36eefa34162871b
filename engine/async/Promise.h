// A result that several parties may watch. A promise is a handle: its copies share one state. Handlers run inside the
// settlement in the order in which they were attached, on a settled promise at once.
//
// Every handler has an owner. When that one is gone, the handler doesn't run and the next promise is cancelled. Code
// that belongs to nobody passes the application. A handler returns a value, nothing, or a promise or task, which is
// awaited.
#pragma once
#include <vector>

#include "engine/async/Awaiter.h"
#include "engine/async/PromiseHandlers.h"

template<class T>
class Task;

template<class T = void>
class Promise {
public:
    using Value = T;
    using State = PromiseState;

    Promise() : shared(newCore<T>()) {}
    // For a promise that an object keeps as a member: it counts as dropped after the object's destroy callbacks.
    // Otherwise the object and its own task that waits for it would keep each other alive.
    explicit Promise(const Owner& keeper) : Promise() { shared->keepWith(keeper); }
    explicit Promise(CoreRef core) : shared(std::move(core)) {}
    Promise(const Task<T>& task) : shared(task.core()) {}

    static Promise resolved(ValueOrNothing<T> value)
        requires(!std::is_void_v<T>)
    {
        Promise promise;
        promise.resolve(std::move(value));
        return promise;
    }
    static Promise resolved()
        requires std::is_void_v<T>
    {
        return Promise(resolvedCore());
    }
    static Promise rejected(std::exception_ptr reason) {
        Promise promise;
        promise.reject(std::move(reason));
        return promise;
    }

    // The first settlement counts; a later one changes nothing and returns false. On another thread than the main one
    // both only send the settlement there.
    bool resolve(ValueOrNothing<T> value) const
        requires(!std::is_void_v<T>)
    {
        return ValueCore<T>::resolve(shared, std::move(value));
    }
    bool resolve() const
        requires std::is_void_v<T>
    {
        return PromiseCore::resolve(shared);
    }
    // An empty reason is legal.
    bool reject(std::exception_ptr reason = {}) const { return PromiseCore::reject(shared, std::move(reason)); }

    bool isPending() const { return shared->isPending(); }
    State state() const { return shared->state(); }
    // The value of a resolved promise.
    const ValueOrNothing<T>& value() const
        requires(!std::is_void_v<T>)
    {
        return *ValueCore<T>::of(*shared).value;
    }
    std::exception_ptr failure() const { return shared->failure(); }

    // `function` takes the value or nothing. A failure passes by.
    template<class F>
    auto then(const Owner& owner, F function) const {
        return handle<CallWithValue<T>>(owner, HandlerRuns::resolved, std::move(function));
    }
    // One of the two runs; a failure of the first doesn't reach the second.
    template<class F, class G>
    auto then(const Owner& owner, F function, G onFailure) const {
        return handle<CallEither<T>>(owner, HandlerRuns::always, Either{std::move(function), std::move(onFailure)});
    }
    // `function` takes the `std::exception_ptr` or nothing, and returns what a resolved chain goes on with.
    template<class F>
    auto fail(const Owner& owner, F function) const {
        return handle<CallWithFailure>(owner, HandlerRuns::rejected, std::move(function));
    }
    // Only for failures of type E or a subclass; others pass by.
    template<class E, class F>
    auto fail(const Owner& owner, F function) const {
        return handle<CallWithFailureOf<E>>(owner, HandlerRuns::rejected, std::move(function));
    }
    // Runs either way and hands the outcome on.
    template<class F>
    Promise finally(const Owner& owner, F function) const {
        Promise next;
        PromiseCore::attach(shared, *new FinalHandler<F>(owner, next.shared, std::move(function)));
        return next;
    }
    // Runs either way; what it returns is the new outcome.
    template<class F>
    auto continueWith(const Owner& owner, F function) const {
        return handle<CallPlain>(owner, HandlerRuns::always, std::move(function));
    }
    // Ends a chain: a failure that arrives here is reported.
    void done() const { reportFailureOf(shared); }
    // The same after a last handler, or one for each outcome.
    template<class... F>
    void done(const Owner& owner, F... functions) const {
        then(owner, std::move(functions)...).done();
    }

    // Any number is legal; it reaches the listeners of this very promise at once, while it is pending.
    void reportProgress(float value) const { shared->reportProgress(value); }
    const Promise& progress(const Owner& owner, std::function<void(float)> listener) const {
        shared->onProgress(owner, std::move(listener));
        return *this;
    }

    int id() const { return shared->id(); }  // unique in the process
    // The name appears in reports.
    const Promise& withName(std::string name) const {
        shared->setName(std::move(name));
        return *this;
    }

    Task<T> toTask() const { return Task<T>(shared); }
    Awaiter<T> operator co_await() const& { return Awaiter<T>(shared); }
    Awaiter<T> operator co_await() && { return Awaiter<T>(std::move(shared)); }
    const CoreRef& core() const { return shared; }

private:
    template<class Call, class F>
    auto handle(const Owner& owner, HandlerRuns runs, F function) const {
        using U = AnswerOf<Call, F>;
        static_assert(runsOnValue<Call> || std::is_void_v<U> || std::is_same_v<U, T>,
                      "a failure handler returns the promise's own type or nothing");
        Promise<U> next;
        PromiseCore::attach(shared, *new HandlerCall<U, Call, F>(owner, runs, next.core(), std::move(function)));
        return next;
    }

    CoreRef shared;
};

// Fails with the first rejection; nothing to wait for resolves at once.
template<class T>
Promise<std::vector<T>> all(const std::vector<Promise<T>>& promises) {
    return Promise<std::vector<T>>(joinAll(coresOf(promises), newCore<std::vector<T>>(), gatherValues<T>));
}
Promise<> all(const std::vector<Promise<>>& promises);
template<HasCore... P>
Promise<> all(const P&... promises) {
    return Promise<>(joinAll({promises.core()...}));
}

// Resolves when every one is settled, whatever the outcomes: ask the promises themselves.
template<class T>
Promise<> allSettled(const std::vector<Promise<T>>& promises) {
    return Promise<>(joinSettled(coresOf(promises)));
}

// The first settlement wins; the others are left alone.
template<class T>
Promise<T> race(const std::vector<Promise<T>>& promises) {
    return Promise<T>(joinFirst(coresOf(promises), newCore<T>()));
}

// Starts each function when the promise of the one before has resolved.
Promise<> sequence(const Owner& owner, std::vector<std::function<Promise<>()>> functions);
