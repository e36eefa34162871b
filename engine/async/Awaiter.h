// Lets a coroutine wait for a promise or a task. While it waits, the coroutine belongs to what it waits for: if that is
// dropped unsettled, the coroutine is freed with all its scope exits.
#pragma once
#include "engine/async/CoroutineFrame.h"
#include "engine/async/PromiseCore.h"

class AwaiterBase : private Reaction {
public:
    explicit AwaiterBase(CoreRef core);
    bool await_ready() const noexcept;
    void await_suspend(std::coroutine_handle<> coroutine);

protected:
    ~AwaiterBase();
    // The settled core; throws its failure.
    PromiseCore& result();
    CoreRef core;

private:
    void settled(CoreRef from) override;
    void dropped() override { destroyCoroutine(waiting); }
    std::coroutine_handle<> waiting;
};

template<class T>
class Awaiter : public AwaiterBase {
public:
    using AwaiterBase::AwaiterBase;
    T await_resume() {
        std::optional<T>& value = ValueCore<T>::of(result()).value;
        if constexpr (std::copy_constructible<T>)
            if (!core->isUnique()) return *value;
        return std::move(*value);
    }
};

template<>
class Awaiter<void> : public AwaiterBase {
public:
    using AwaiterBase::AwaiterBase;
    void await_resume() { result(); }
};
