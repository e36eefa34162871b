/*
 * Ends tasks and carries their work between the main thread and the workers. Whatever changes
 * threads travels inside a job, and results are settled back on the main thread: a coroutine
 * through `TaskFrame::end`, a function for the pool through `PoolCall::finish`. `firstOf` lets
 * several cores compete for one result by sharing a `Race` among their reactions.
 */
#include "engine/async/Task.h"

#include "engine/async/WorkerPool.h"

TaskStatus taskStatus(const PromiseCore& core) {
    switch (core.state()) {
        case PromiseState::pending:
            return TaskStatus::running;
        case PromiseState::resolved:
            return TaskStatus::finished;
        // A cancellation is a rejection too; only its reason tells it from a failure.
        default:
            return isCancellation(core.failure()) ? TaskStatus::cancelled : TaskStatus::failed;
    }
}

TaskFrame::TaskFrame(CoreRef core) : core(std::move(core)) {}

TaskFrame::TaskFrame(CoreRef core, PinnedObject object)
    : core(std::move(core)), object(std::move(object)), isRefused(!this->object) {
    // The parameters have been moved from, so the members are read here.
    this->core->setMaker(this->object.type);
}

TaskFrame::~TaskFrame() {
    // Still set only if the coroutine was destroyed before `end` took the core.
    if (core) core->drop();
    letGoAfterCoroutine(std::move(object));
}

TaskFrameOf<void>::TaskFrameOf() : TaskFrame(newCore<void>(PromiseCore::Origin::task)) {}
TaskFrameOf<void>::TaskFrameOf(PinnedObject object)
    : TaskFrame(newCore<void>(PromiseCore::Origin::task), std::move(object)) {}

void TaskFrame::unhandled_exception() noexcept { failure = std::current_exception(); }

void TaskFrame::end(std::coroutine_handle<> self) {
    // A task can finish on a worker; it then comes here a second time on the main thread.
    if (!isMainThread()) {
        postToMain(makeJob([this, frame = SuspendedCoroutine(self)]() mutable { end(frame.take()); }));
        return;
    }
    // A refused task gets here from its initial suspension, before any of its body has run.
    if (isRefused)
        failure = std::make_exception_ptr(
            Exception("A task can't start while its object is constructed or destroyed, nor in a lambda with captures "
                      "that wasn't handed to startTask"));
    // Core and failure are moved out because the frame dies below. A value needs no moving:
    // `return_value` has already put it into the core.
    CoreRef result = std::exchange(core, {});
    std::exception_ptr reason = std::move(failure);
    destroyCoroutine(self);  // the arguments die before anybody goes on with the result
    if (reason)
        PromiseCore::reject(std::move(result), std::move(reason));
    else
        PromiseCore::resolve(std::move(result));
}

void ToWorker::await_suspend(std::coroutine_handle<> coroutine) const {
    startOnPool(makeJob([frame = SuspendedCoroutine(coroutine)]() mutable { frame.take().resume(); }));
}

void ToMain::await_suspend(std::coroutine_handle<> coroutine) const {
    postToMain(makeJob([frame = SuspendedCoroutine(coroutine)]() mutable { frame.take().resume(); }));
}

PoolCall::~PoolCall() {
    if (core) core->drop();
}

void PoolCall::start(std::unique_ptr<PoolCall> call) {
    if (call->token.isCancelled()) return call->finish();
    startOnPool(makeJob([call = std::move(call)]() mutable {
        try {
            // Asked again, as the token may have fired while the job was queued.
            if (!call->token.isCancelled()) call->run();
        } catch (...) {
            call->failure = std::current_exception();
        }
        postToMain(makeJob([call = std::move(call)] { call->finish(); }));
    }));
}

void PoolCall::finish() {
    // A cancellation wins over a finished result and over the function's own failure.
    if (token.isCancelled()) failure = cancelledFailure();
    if (failure)
        PromiseCore::reject(std::exchange(core, {}), std::move(failure));
    else
        PromiseCore::resolve(std::exchange(core, {}));
}

namespace {

struct Race {
    // Runs when the last `Runner` has let go of the race. Without parts there is none, so the
    // result is dropped as `firstOf` returns.
    ~Race() { result->drop(); }  // unless somebody has won
    const CoreRef result = newCore<int>();
};

struct Runner final : Reaction {
    Runner(int index, std::shared_ptr<Race> race) : index(index), race(std::move(race)) {}
    void settled(CoreRef from) override {
        // Frees the reaction on every way out, as `dropped` won't be the one to do it.
        const std::unique_ptr<Runner> self(this);
        if (from->state() == PromiseState::rejected)
            PromiseCore::settleLike(race->result, *from);
        else
            ValueCore<int>::resolve(race->result, index);
    }
    void dropped() override { delete this; }
    int index;
    std::shared_ptr<Race> race;
};

}  // namespace

CoreRef firstOf(const std::vector<CoreRef>& parts) {
    const auto race = std::make_shared<Race>();
    for (std::size_t i = 0; i < parts.size(); ++i)
        PromiseCore::attach(parts[i], *new Runner(static_cast<int>(i), race));
    return race->result;
}

Task<> whenAll(const std::vector<Task<>>& tasks) { return Task<>(joinAll(coresOf(tasks))); }

Task<bool> orCancelled(Task<> task) {
    try {
        co_await std::move(task);
    } catch (const CancelledException&) {
        co_return true;
    }
    co_return false;
}
