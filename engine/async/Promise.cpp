/*
 * Holds the reactions behind chained handlers, joins and sequences. Such a reaction is attached to
 * a core, settles or drops the core of the next promise in turn, and deletes itself once it has
 * run. The parts of a join share one record that counts them down, while a sequence is a single
 * reaction that attaches itself to one step after the other. Attaching to a settled core reacts at
 * once, so any of these objects may be gone when attach returns.
 */
#include "engine/async/Promise.h"

#include "engine/async/Task.h"
#include "engine/base/Log.h"

PromiseHandler::PromiseHandler(const Owner& owner, HandlerRuns runs, CoreRef next)
    : next(std::move(next)), owner(owner), runs(runs) {}
// One that never ran leaves nobody to settle the next promise. Whoever waits for that one may hold it, too.
PromiseHandler::~PromiseHandler() {
    if (next) next->drop();
}

void PromiseHandler::settled(CoreRef from) {
    const std::unique_ptr<PromiseHandler> self(this);
    const bool isFailure = from->state() == PromiseState::rejected;
    // An outcome that this handler isn't meant for goes on to the next promise: with
    // `HandlerRuns::resolved` and a rejected core, true != false holds and the failure passes by.
    if (runs != HandlerRuns::always && isFailure != (runs == HandlerRuns::rejected))
        return PromiseCore::settleLike(next, *from);
    const auto pinned = owner.pin();
    if (!owner.isAlive()) {
        PromiseCore::reject(next, cancelledFailure());
        return;
    }
    try {
        run(*from);
    } catch (...) {
        PromiseCore::reject(next, std::current_exception());
    }
    next = {};  // it may be waiting for what the function has returned
}

namespace {

struct HandOn final : Reaction {
    HandOn(CoreRef outcome, CoreRef next) : outcome(std::move(outcome)), next(std::move(next)) {}
    ~HandOn() { next->drop(); }  // unless it is settled
    void settled(CoreRef from) override {
        const std::unique_ptr<HandOn> self(this);
        PromiseCore::settleLike(next, from->state() == PromiseState::rejected ? *from : *outcome);
    }
    void dropped() override { delete this; }
    CoreRef outcome, next;
};

struct Reporter final : Reaction {
    // Attaching has already marked the core as handled, so its destructor won't report the failure
    // a second time.
    void settled(CoreRef from) override {
        delete this;
        if (from->state() == PromiseState::rejected)
            reportFailure(FailureKind::rejection, from->failure(), from->describe());
    }
    void dropped() override { delete this; }
};

// `first` ends a join with whatever settles first, `firstFailure` with a rejection or else once
// all have resolved, `last` once all are settled.
enum class Until { first, firstFailure, last };

struct Join {
    Join(CoreRef result, std::size_t missing, Until end, Gather gather)
        : result(std::move(result)), missing(missing), end(end), gather(gather) {}
    ~Join() { result->drop(); }

    const CoreRef result;
    std::size_t missing;
    const Until end;
    const Gather gather;         // none where nobody asks for the values
    std::vector<CoreRef> parts;  // for it, each once it is settled: until then it holds this join
};

struct JoinedPart final : Reaction {
    JoinedPart(std::shared_ptr<Join> join, std::size_t index) : join(std::move(join)), index(index) {}
    void settled(CoreRef from) override {
        const std::unique_ptr<JoinedPart> self(this);
        const bool isFailure = from->state() == PromiseState::rejected;
        if (join->end == Until::first || (isFailure && join->end == Until::firstFailure))
            return PromiseCore::settleLike(join->result, *from);
        // A failure has returned above without counting down, so gather never meets an empty part:
        // of three parts with one failure, the two others bring `missing` from 3 to 1, not to 0.
        if (join->gather) join->parts[index] = std::move(from);
        if (--join->missing > 0) return;
        join->gather ? join->gather(join->result, join->parts) : void(PromiseCore::resolve(join->result));
    }
    void dropped() override { delete this; }
    std::shared_ptr<Join> join;
    std::size_t index;
};

// The count has its full size before anything is attached, since a settled part counts down inside
// attach. With no parts nothing keeps the join, and its end drops the result on return.
CoreRef join(const std::vector<CoreRef>& parts, Until end, CoreRef result, Gather gather = nullptr) {
    const auto join = std::make_shared<Join>(result, parts.size(), end, gather);
    if (gather) join->parts.resize(parts.size());
    for (std::size_t i = 0; i < parts.size(); ++i) PromiseCore::attach(parts[i], *new JoinedPart(join, i));
    return result;
}

struct Sequence final : Reaction {
    Sequence(const Owner& owner, std::vector<std::function<Promise<>()>> functions)
        : owner(owner), functions(std::move(functions)) {}

    void settled(CoreRef from) override {
        if (from->state() == PromiseState::resolved) return goOn();
        PromiseCore::settleLike(result, *from);
        delete this;
    }
    void dropped() override { delete this; }

    void goOn() {
        try {
            for (; next < functions.size(); ++next) {
                const auto pinned = owner.pin();
                if (!owner.isAlive()) throwFailure(cancelledFailure());
                const Promise<> step = functions[next]();
                if (step.state() == Promise<>::State::resolved) continue;
                // Counted before attaching: an already rejected step calls settled() inside attach
                // and deletes this sequence, so no member may be touched afterwards.
                ++next;
                return PromiseCore::attach(step.core(), *this);
            }
            PromiseCore::resolve(result);
        } catch (...) {
            PromiseCore::reject(result, std::current_exception());
        }
        delete this;
    }

    HandlerOwner owner;
    std::vector<std::function<Promise<>()>> functions;
    std::size_t next = 0;
    CoreRef result = newCore<void>();
};

}  // namespace

// `from` must be settled by now, because settleLike takes whatever isn't rejected as resolved. A
// failure of `other` replaces the outcome.
void handOnAfter(CoreRef other, PromiseCore& from, CoreRef next) {
    PromiseCore::attach(std::move(other), *new HandOn(CoreRef(&from), std::move(next)));
}

void reportFailureOf(const CoreRef& core) { PromiseCore::attach(core, *new Reporter); }

CoreRef joinAll(const std::vector<CoreRef>& parts) {
    return parts.empty() ? resolvedCore() : join(parts, Until::firstFailure, newCore<void>());
}
CoreRef joinAll(const std::vector<CoreRef>& parts, CoreRef result, Gather gather) {
    if (!parts.empty()) return join(parts, Until::firstFailure, std::move(result), gather);
    gather(result, parts);
    return result;
}
CoreRef joinSettled(const std::vector<CoreRef>& parts) {
    return parts.empty() ? resolvedCore() : join(parts, Until::last, newCore<void>());
}
CoreRef joinFirst(const std::vector<CoreRef>& parts, CoreRef result) {
    return join(parts, Until::first, std::move(result));
}

Promise<> all(const std::vector<Promise<>>& promises) { return Promise<>(joinAll(coresOf(promises))); }

Promise<> sequence(const Owner& owner, std::vector<std::function<Promise<>()>> functions) {
    auto* const steps = new Sequence(owner, std::move(functions));
    // Taken before the start, since goOn() may delete the sequence before it returns.
    const Promise<> result(steps->result);
    steps->goOn();
    return result;
}
