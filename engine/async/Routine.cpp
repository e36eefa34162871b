/*
 * Drives routines from one `co_yield` to the next and lets them yield one another.
 * `Routine::advance` resumes a single coroutine and passes failures in and out through its frame.
 * `RoutineRun` keeps a stack of routines, advances the last one, and attaches itself to a pending
 * wait, whose settlement calls `goOn` again. `RoutineRunner` keeps its runs in two lists, so that
 * routines and delayed calls can be stopped separately.
 */
#include "engine/async/Routine.h"

#include <algorithm>
#include <vector>

#include "engine/async/Clock.h"
#include "engine/base/Exception.h"
#include "engine/base/Log.h"

RoutineFrame::RoutineFrame(PinnedObject object) : object(std::move(object)) {
    // Nothing is thrown here: the failure waits in the frame, and the first `advance` throws it
    // without having run the body.
    if (!this->object)
        failure = std::make_exception_ptr(Exception(
            "A routine can't start while its object is constructed or destroyed, nor in a lambda with captures "
            "that wasn't handed to makeRoutine"));
}

void RoutineFrame::Yield::await_resume() const {
    // Taken out before it is thrown; if it stayed, a routine that catches it and yields again
    // would look failed to `advance`.
    if (frame.failure) std::rethrow_exception(std::exchange(frame.failure, {}));
}

Routine::Routine(Routine&& other) noexcept
    : coroutine(std::exchange(other.coroutine, {})), frame(std::exchange(other.frame, nullptr)) {}

Routine& Routine::operator=(Routine&& other) noexcept {
    std::swap(coroutine, other.coroutine);
    std::swap(frame, other.frame);
    return *this;
}

Routine::~Routine() { end(); }

void Routine::end() {
    frame = nullptr;
    if (coroutine) destroyCoroutine(std::exchange(coroutine, {}));
}

bool Routine::advance(std::exception_ptr failure) {
    if (!coroutine) return false;
    // A failure that is already there comes from the constructor, so the body must not start.
    if (!frame->failure) {
        frame->failure = std::move(failure);
        coroutine.resume();
    }
    if (!coroutine.done() && !frame->failure) return true;
    // Saved first, since the frame dies with the coroutine in `end`.
    failure = std::exchange(frame->failure, {});
    end();
    if (failure) std::rethrow_exception(failure);
    return false;
}

// A started routine with those that it yielded, the running one last.
class RoutineRun final : public Reaction, public std::enable_shared_from_this<RoutineRun> {
public:
    RoutineRun(std::shared_ptr<Routine> routine, RoutineRunner::Runs* runs) : runs(runs) {
        stack.push_back(std::move(routine));
    }

    static CoreRef startAlone(const std::shared_ptr<Routine>& routine) {
        const auto run = std::make_shared<RoutineRun>(routine, nullptr);
        // A run without a runner is in no list, so it keeps itself alive until `end` clears this.
        run->self = run;
        run->goOn({});
        return run->ended;
    }

    void goOn(std::exception_ptr failure) {
        // `end` can release the last other reference to this run while its members are still in
        // use.
        const auto alive = shared_from_this();
        while (!isStopped) {
            // Null means that the routine has ended, with `failure` set if it threw.
            const Wait* const wait = advance(failure);
            if (isStopped) break;
            if (!wait) {
                stack.pop_back();
                if (!stack.empty()) continue;  // whoever yielded it goes on, with its failure if it had one
                end(failure);
                return;
            }
            if (wait->routine()) {
                stack.push_back(wait->routine());
                continue;
            }
            CoreRef result = wait->core();
            // Only a pending wait leaves the loop, and `settled` comes back through `goOn`. A
            // settled one is handled by the next turn, so a row of them doesn't deepen the call
            // stack.
            if (result->isPending()) return PromiseCore::attach(std::move(result), *this);
            failure = failureOf(*result);
        }
        end(failure);
    }

    void stop() {
        if (std::exchange(isStopped, true)) return;
        leave();
        const auto alive = shared_from_this();
        if (!isRunning) end({});  // else when it yields: its frame is in use
    }

    // A run that is stopped during its own step ends only later, when the runner and its list may
    // be gone.
    void forgetRunner() { runs = nullptr; }

    const CoreRef ended = newCore<void>(PromiseCore::Origin::source);

private:
    const Wait* advance(std::exception_ptr& failure) {
        Routine& last = *stack.back();
        isRunning = true;
        const Wait* wait = nullptr;
        try {
            if (last.advance(std::exchange(failure, {}))) wait = &last.current();
        } catch (...) {
            failure = std::current_exception();
        }
        isRunning = false;
        return wait;
    }

    static std::exception_ptr failureOf(PromiseCore& core) {
        core.setHandled();
        if (core.state() != PromiseState::rejected) return {};
        // An empty pointer means success to `goOn`, so a rejection without a reason needs an
        // exception made for it.
        return core.failure() ? core.failure() : std::make_exception_ptr(Exception(describeFailure({})));
    }

    void end(const std::exception_ptr& failure) {
        isStopped = true;
        // From the innermost outwards. Each is ended explicitly, because others may share the
        // pointer and keep the `Routine` alive.
        for (; !stack.empty(); stack.pop_back()) stack.back()->end();
        if (runs) std::erase_if(*runs, [this](const auto& run) { return run.get() == this; });
        const bool isAlone = std::exchange(self, {}) != nullptr;
        if (failure && isAlone) {
            PromiseCore::reject(ended, failure);
            return;
        }
        // With a runner the failure is reported and `ended` still resolves, so whoever waits for
        // the handle goes on either way.
        if (failure) reportFailure(FailureKind::task, failure, "routine");
        PromiseCore::resolve(ended);
    }

    void settled(CoreRef from) override { goOn(failureOf(*from)); }
    void dropped() override { stop(); }

    std::vector<std::shared_ptr<Routine>> stack;
    RoutineRunner::Runs* runs;
    std::shared_ptr<RoutineRun> self;  // of one without a runner
    bool isRunning = false, isStopped = false;
};

CoreRef runRoutineAlone(const std::shared_ptr<Routine>& routine) { return RoutineRun::startAlone(routine); }

RoutineHandle::RoutineHandle() : ended(resolvedCore()) {}

RoutineRunner::~RoutineRunner() {
    stopAll();
    cancelInvokes();
}

RoutineHandle RoutineRunner::start(Routine routine) { return start(std::move(routine), routines); }

RoutineHandle RoutineRunner::start(Routine routine, Runs& among) {
    const auto run = std::make_shared<RoutineRun>(std::make_shared<Routine>(std::move(routine)), &among);
    // Listed before the first step, because a routine that ends within it removes itself from the
    // list.
    among.push_back(run);
    run->goOn({});
    return {run, run->ended};
}

void RoutineRunner::stop(const RoutineHandle& handle) {
    if (const auto run = handle.run.lock()) run->stop();
}

void RoutineRunner::stopAll(Runs& runs) {
    // The list is emptied first, so code that runs while a routine is torn down can't change the
    // vector being walked.
    for (const auto& run : std::exchange(runs, {})) {
        run->forgetRunner();
        run->stop();
    }
}

void RoutineRunner::stopAll() { stopAll(routines); }
void RoutineRunner::cancelInvokes() { stopAll(invokes); }

namespace {

Routine callOnce(HandlerOwner owner, float delay, std::function<void()> function) {
    co_yield seconds(delay);
    if (owner.isAlive()) function();
}

Routine callRepeatedly(HandlerOwner owner, float first, float interval, std::function<void()> function) {
    double due = gameClock().time() + first;
    co_yield seconds(first);
    while (owner.isAlive()) {
        try {
            function();
        } catch (...) {
            reportFailure(FailureKind::callback, std::current_exception(), "repeated call");
        }
        // With an interval of 1, a call due at 10 but finished at 10.3 makes 11 due, a wait of
        // 0.7. Finished at 12.5, it makes 12.5 due: missed calls aren't made up for, and the
        // rhythm starts anew from there.
        due = std::max(due + interval, gameClock().time());
        co_yield seconds(static_cast<float>(due - gameClock().time()));
    }
}

}  // namespace

void RoutineRunner::invokeAfter(float delay, std::function<void()> function) {
    start(callOnce(HandlerOwner(owner), delay, std::move(function)), invokes);
}

void RoutineRunner::invokeRepeating(float first, float interval, std::function<void()> function) {
    start(callRepeatedly(HandlerOwner(owner), first, interval, std::move(function)), invokes);
}
