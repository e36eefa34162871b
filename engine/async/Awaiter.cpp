#include "engine/async/Awaiter.h"

AwaiterBase::AwaiterBase(CoreRef core) : core(std::move(core)) {}
AwaiterBase::~AwaiterBase() = default;

bool AwaiterBase::await_ready() const noexcept { return isMainThread() && !core->isPending(); }

void AwaiterBase::await_suspend(std::coroutine_handle<> coroutine) {
    waiting = coroutine;
    // from here on the coroutine may be gone at any moment, and this object with it
    PromiseCore::attach(std::move(core), *this);
}

void AwaiterBase::settled(CoreRef from) {
    core = std::move(from);
    waiting.resume();
}

PromiseCore& AwaiterBase::result() {
    core->setHandled();
    if (core->state() == PromiseState::rejected) throwFailure(core->failure());
    return *core;
}
