// The handlers behind `Promise::then` and its relatives. A handler's template only calls the game's function;
// everything else stands in the source.
#pragma once
#include <vector>

#include "engine/async/PromiseCore.h"
#include "engine/base/Exception.h"

struct Nothing {};
// Lets `CompletionSource<void>` declare the `trySet` that its constraint rules out: a named
// parameter of type `void` wouldn't compile.
template<class T>
using ValueOrNothing = std::conditional_t<std::is_void_v<T>, Nothing, T>;

enum class HandlerRuns { resolved, rejected, always };

class PromiseHandler : public Reaction {
public:
    virtual ~PromiseHandler();

protected:
    PromiseHandler(const Owner& owner, HandlerRuns runs, CoreRef next);
    virtual void run(PromiseCore& from) = 0;
    CoreRef next;

private:
    void settled(CoreRef from) final;
    // The handler deletes itself, so it has to come from `new`, and nobody may touch it after
    // this.
    void dropped() final { delete this; }
    HandlerOwner owner;
    HandlerRuns runs;
};

// How a handler's function is called.
struct CallPlain {
    template<class F>
    decltype(auto) operator()(F& function, PromiseCore&) const {
        return function();
    }
};

template<class T>
struct CallWithValue {
    template<class F>
    decltype(auto) operator()(F& function, PromiseCore& from) const {
        // The value is lent as const and stays in the core, where other handlers can still read
        // it. The core must be resolved, since the value is dereferenced without a check.
        if constexpr (std::invocable<F&, const T&>)
            return function(std::as_const(*ValueCore<T>::of(from).value));
        else
            return function();
    }
};
template<>
struct CallWithValue<void> : CallPlain {};

struct CallWithFailure {
    template<class F>
    decltype(auto) operator()(F& function, PromiseCore& from) const {
        if constexpr (std::invocable<F&, const std::exception_ptr&>)
            return function(from.failure());
        else
            return function();
    }
};

template<class E>
struct CallWithFailureOf {
    // `HandlerCall::run` asks this before the call, and the dereference below relies on the answer
    // having been yes.
    static bool accepts(PromiseCore& from) { return failureAs<E>(from.failure()); }
    template<class F>
    decltype(auto) operator()(F& function, PromiseCore& from) const {
        if constexpr (std::invocable<F&, const E&>)
            return function(*failureAs<E>(from.failure()));
        else
            return function();
    }
};

// Packs both functions into one object, since `HandlerCall` stores a single function and passes it
// to its `Call`.
template<class F, class G>
struct Either {
    F function;
    G onFailure;
};
template<class T>
struct CallEither {
    // The return type is that of the value's function, so what `onFailure` returns must convert to
    // it: beside a function that returns `int`, a `short` becomes an `int`.
    template<class F, class G>
    auto operator()(Either<F, G>& functions, PromiseCore& from) const
        -> decltype(CallWithValue<T>()(functions.function, from)) {
        if (from.state() == PromiseState::rejected) return CallWithFailure()(functions.onFailure, from);
        return CallWithValue<T>()(functions.function, from);
    }
};

template<class Call>
constexpr bool runsOnValue = true;
template<>
inline constexpr bool runsOnValue<CallWithFailure> = false;
template<class E>
constexpr bool runsOnValue<CallWithFailureOf<E>> = false;

// What a handler's answer makes of the next promise: the value itself, or that of the promise that it returned.
template<class R>
struct Answer {
    using Value = std::decay_t<R>;
};
// `const int&` becomes `int` above and `Promise<int>` becomes `int` here, so promises don't nest.
template<class R>
    requires HasCore<std::decay_t<R>>
struct Answer<R> {
    using Value = typename std::decay_t<R>::Value;
};
template<class Call, class F>
using AnswerOf = typename Answer<decltype(Call()(std::declval<F&>(), std::declval<PromiseCore&>()))>::Value;

// `U` must be the value type of `next`, because `run` resolves that core as a `ValueCore<U>`.
template<class U, class Call, class F>
class HandlerCall final : public PromiseHandler {
public:
    HandlerCall(const Owner& owner, HandlerRuns runs, CoreRef next, F function)
        : PromiseHandler(owner, runs, std::move(next)), function(std::move(function)) {}

private:
    void run(PromiseCore& from) override {
        using R = decltype(Call()(function, from));
        // Only a `Call` that has `accepts` is asked. A failure that it refuses goes on to `next`
        // without the function being called.
        if constexpr (requires { Call::accepts(from); })
            if (!Call::accepts(from)) return PromiseCore::settleLike(next, from);
        // In each branch the function runs before `next` is touched, so when it throws, the
        // exception leaves `run` with `next` not yet settled here.
        if constexpr (std::is_void_v<R>) {
            Call()(function, from);
            PromiseCore::resolve(next);
        } else if constexpr (HasCore<std::decay_t<R>>) {
            PromiseCore::follow(next, Call()(function, from).core());
        } else {
            ValueCore<U>::resolve(next, Call()(function, from));
        }
    }
    F function;
};

// What the function returns never becomes the value: with `from` resolved to 5, `next` gets 5 even
// if the function returned 7. A returned promise delays that, or replaces it by its own failure.
template<class F>
class FinalHandler final : public PromiseHandler {
public:
    FinalHandler(const Owner& owner, CoreRef next, F function)
        : PromiseHandler(owner, HandlerRuns::always, std::move(next)), function(std::move(function)) {}

private:
    void run(PromiseCore& from) override {
        if constexpr (HasCore<std::decay_t<decltype(function())>>) {
            handOnAfter(function().core(), from, next);
        } else {
            function();
            PromiseCore::settleLike(next, from);
        }
    }
    F function;
};

// Settles `next` like `from` once `other` has resolved; a failure of `other` takes its place.
void handOnAfter(CoreRef other, PromiseCore& from, CoreRef next);
void reportFailureOf(const CoreRef& core);

// Settles `result` with what the parts have become.
using Gather = void (*)(const CoreRef& result, const std::vector<CoreRef>& parts);

// The parts may be none. Each function returns what it settles.
CoreRef joinAll(const std::vector<CoreRef>& parts);
CoreRef joinAll(const std::vector<CoreRef>& parts, CoreRef result, Gather gather);
CoreRef joinSettled(const std::vector<CoreRef>& parts);
CoreRef joinFirst(const std::vector<CoreRef>& parts, CoreRef result);  // of their type

// Keeps the order, so an index from `firstOf` also fits `results`.
template<class P>
std::vector<CoreRef> coresOf(const std::vector<P>& results) {
    std::vector<CoreRef> cores;
    for (const P& result : results) cores.push_back(result.core());
    return cores;
}

// Every part must be resolved, since the values are read without a check. They are copied in the
// order of the parts, so each part keeps its own for a later `co_await`.
template<class T>
void gatherValues(const CoreRef& result, const std::vector<CoreRef>& parts) {
    std::vector<T> values;
    for (const CoreRef& part : parts) values.push_back(*ValueCore<T>::of(*part).value);
    ValueCore<std::vector<T>>::resolve(result, std::move(values));
}
