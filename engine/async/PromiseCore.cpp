/*
 * Keeps the state that promises and tasks share: an outcome that is set at most once, the
 * reactions that wait for it and a count of holders. Settlements, reactions and progress from
 * other threads go through the main queue, so reactions run and cores are deleted on the main
 * thread. Settling stores the value or reason first, then the state, then calls one reaction after
 * another. A core with reactions also stands in a global list, through which waiters are freed
 * when an owner dies or the application ends.
 */
#include "engine/async/PromiseCore.h"

#include <cstdlib>
#include <cxxabi.h>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Exception.h"
#include "engine/base/Log.h"

namespace {

struct Report {
    FailureKind kind;
    std::exception_ptr reason;
    std::string where;
};

// Never destroyed: static promises may die after everything else.
std::vector<Report>& reports() {
    static std::vector<Report>& all = *new std::vector<Report>;
    return all;
}

bool isEnding = false;

struct Follower final : Reaction {
    explicit Follower(CoreRef next) : next(std::move(next)) {}
    void settled(CoreRef from) override {
        const CoreRef target = std::move(next);
        delete this;
        PromiseCore::settleLike(target, *from);
    }
    void dropped() override {
        const CoreRef target = std::move(next);
        delete this;
        target->drop();
    }
    CoreRef next;
};

// A reaction on its way from another thread.
class Attachment {
public:
    Attachment(CoreRef core, Reaction& reaction) : core(std::move(core)), reaction(&reaction) {}
    Attachment(Attachment&& other) noexcept
        : core(std::move(other.core)), reaction(std::exchange(other.reaction, nullptr)) {}
    // A job that is thrown away unrun still owes its reaction a call; after a move or run() the
    // pointer is null and nothing is owed.
    ~Attachment() {
        if (reaction) reaction->dropped();
    }
    void run() { PromiseCore::attach(std::move(core), *std::exchange(reaction, nullptr)); }

private:
    CoreRef core;
    Reaction* reaction;
};

}  // namespace

// The cores that somebody waits for, in order; those that were made with an owner stand apart.
class WatchedCores {
public:
    // A core is listed exactly while it has reactions. Both calls choose the list by the keeper,
    // so keepWith() has to come before the first reaction; otherwise the core would be erased from
    // a list that it isn't in.
    static void add(PromiseCore& core) { listOf(core).insert(core); }
    static void remove(PromiseCore& core) { listOf(core).erase(core); }

    static bool freeAll() {
        bool any = false;
        for (List* list : {&common, &kept})
            for (; list->first; any = true) {
                // Freeing the last reaction takes the core off the list, which ends the loop. The
                // reference keeps the core while its reactions, perhaps its last holders, go.
                const CoreRef core(list->first);
                core->freeReactions();
            }
        return any;
    }
    static void dropDead();

private:
    struct List {
        PromiseCore *first = nullptr, *last = nullptr;
        void insert(PromiseCore& core) {
            core.before = last;
            (last ? last->after : first) = &core;
            last = &core;
        }
        void erase(PromiseCore& core) {
            (core.before ? core.before->after : first) = core.after;
            (core.after ? core.after->before : last) = core.before;
            core.before = core.after = nullptr;
        }
    };
    static List& listOf(const PromiseCore& core);
    static List common, kept;
};
WatchedCores::List WatchedCores::common, WatchedCores::kept;

struct PromiseCore::Details {
    std::string name;
    std::shared_ptr<const Life> keeper;
    Event<float> progress;
};

WatchedCores::List& WatchedCores::listOf(const PromiseCore& core) {
    return core.details && core.details->keeper ? kept : common;
}

void WatchedCores::dropDead() {
    // Collected first, because dropping a core unlinks it and may destroy or unlink others in the
    // same list.
    std::vector<CoreRef> dead;
    for (PromiseCore* core = kept.first; core; core = core->after)
        if (!core->details->keeper->isAlive()) dead.emplace_back(core);
    for (const CoreRef& core : dead) core->drop();
}

CoreRef::CoreRef(PromiseCore* core) : core(core) {
    if (core) core->holders.fetch_add(1, std::memory_order_relaxed);
}

void CoreRef::release() {
    PromiseCore* const last = std::exchange(core, nullptr);
    if (isMainThread()) {
        if (last->holders.fetch_sub(1, std::memory_order_acq_rel) == 1) delete last;
        return;
    }
    // the last holder lets go on the main thread, where the reactions belong
    int count = last->holders.load(std::memory_order_acquire);
    // With 2 holders the count goes to 1 and this thread is done. At 1 it isn't lowered: the
    // reference itself moves into the job. That is why `moved.core` is set directly; the counting
    // constructor would make it 2, and the core would never be freed.
    while (count > 1)
        if (last->holders.compare_exchange_weak(count, count - 1, std::memory_order_acq_rel)) return;
    CoreRef moved;
    moved.core = last;
    postToMain(makeJob([moved = std::move(moved)] {}));
}

void Reaction::leave() {
    if (core) core->remove(*this);
}

// A source counts as handled from the start, so its failure is never reported from here. The
// number is atomic since cores may be made on several threads.
PromiseCore::PromiseCore(Origin origin)
    : origin(origin), handled(origin == Origin::source), number([] {
          static std::atomic<int> last = 0;
          return ++last;
      }()) {}

PromiseCore::~PromiseCore() {
    // A reaction points to its core without holding it, so some may still wait when the last
    // holder goes. They are told, and the core leaves the watched list.
    freeReactions();
    if (state() == PromiseState::rejected && !handled && !isCancellation(reason))
        reports().push_back({origin == Origin::task ? FailureKind::task : FailureKind::rejection, reason, describe()});
}

bool PromiseCore::resolve(CoreRef core) {
    // Here true means only that the settlement was sent; another one may still arrive first and
    // win.
    if (!isMainThread()) {
        if (!core->isPending()) return false;
        postToMain(makeJob([core = std::move(core)]() mutable { resolve(std::move(core)); }));
        return true;
    }
    return settle(std::move(core), PromiseState::resolved);
}

bool PromiseCore::reject(CoreRef core, std::exception_ptr reason) {
    if (!isMainThread()) {
        if (!core->isPending()) return false;
        postToMain(makeJob([core = std::move(core), reason = std::move(reason)]() mutable {
            reject(std::move(core), std::move(reason));
        }));
        return true;
    }
    // Checked before the reason is written, or a late rejection would overwrite the failure of a
    // settled core.
    if (!core->canSettle()) return false;
    core->reason = std::move(reason);
    return settle(std::move(core), PromiseState::rejected);
}

bool PromiseCore::settle(CoreRef core, PromiseState state) {
    if (!core->canSettle()) return false;
    // Stored after the value and the reason, with release order, so a thread that reads the new
    // state sees them too.
    core->now.store(state, std::memory_order_release);
    if (core->isForgotten) core->reportNow();
    if (isEnding) core->freeReactions();
    // `first` is read anew each time, since a reaction may destroy others, which then leave the
    // list.
    while (Reaction* const reaction = core->first) {
        core->remove(*reaction);
        if (!core->first) {  // gives its reference away, so that the last one may take the value instead of copying it
            reaction->settled(std::move(core));
            return true;
        }
        reaction->settled(core);
    }
    return true;
}

void PromiseCore::settleLike(CoreRef core, PromiseCore& from) {
    if (!core->canSettle()) return;
    if (from.state() == PromiseState::rejected) {
        reject(std::move(core), from.reason);
    } else {
        core->copyValue(from);
        settle(std::move(core), PromiseState::resolved);
    }
}

void PromiseCore::follow(CoreRef core, CoreRef from) { attach(std::move(from), *new Follower(std::move(core))); }

void PromiseCore::attach(CoreRef core, Reaction& reaction) {
    if (!isMainThread()) {
        postToMain(makeJob([waiting = Attachment(std::move(core), reaction)]() mutable { waiting.run(); }));
        return;
    }
    // Whoever attaches takes over the duty for the failure. The reaction may have deleted itself
    // when this function returns, so callers must not touch it any more.
    core->handled = true;
    if (core->isDropped || isEnding)
        reaction.dropped();
    else if (core->isPending())
        core->add(reaction);
    else
        reaction.settled(std::move(core));
}

void PromiseCore::add(Reaction& reaction) {
    if (!first) WatchedCores::add(*this);
    reaction.core = this;
    reaction.before = last;
    (last ? last->after : first) = &reaction;
    last = &reaction;
}

void PromiseCore::remove(Reaction& reaction) {
    (reaction.before ? reaction.before->after : first) = reaction.after;
    (reaction.after ? reaction.after->before : last) = reaction.before;
    reaction.core = nullptr;
    reaction.before = reaction.after = nullptr;
    if (!first) WatchedCores::remove(*this);
}

void PromiseCore::freeReactions() {
    while (Reaction* const reaction = first) {
        remove(*reaction);
        reaction->dropped();
    }
}

void PromiseCore::drop() {
    if (!isPending()) return;
    // The state stays pending, but canSettle() is false from now on, and later reactions are
    // dropped inside attach.
    isDropped = true;
    freeReactions();
}

void PromiseCore::forget() {
    isForgotten = true;
    if (!isPending()) reportNow();
}

void PromiseCore::reportNow() {
    if (state() != PromiseState::rejected || handled) return;
    // Marked so that the destructor doesn't report it again.
    handled = true;
    reportFailure(origin == Origin::task ? FailureKind::task : FailureKind::rejection, reason, describe());
}

PromiseCore::Details& PromiseCore::moreDetails() {
    if (!details) details = std::make_unique<Details>();
    return *details;
}

void PromiseCore::setName(std::string name) { moreDetails().name = std::move(name); }

std::string PromiseCore::describe() const {
    if (details && !details->name.empty()) return details->name;
    if (!maker) return (origin == Origin::task ? "task " : "promise ") + std::to_string(number);
    // The demangled name comes from malloc and has to be freed; when demangling fails it is null
    // and the raw name is used.
    const std::unique_ptr<char, decltype(&std::free)> name(
        abi::__cxa_demangle(maker->name(), nullptr, nullptr, nullptr), &std::free);
    return std::string("task of ") + (name ? name.get() : maker->name());
}

void PromiseCore::keepWith(const Owner& owner) { moreDetails().keeper = owner.life(); }

void PromiseCore::onProgress(const Owner& owner, std::function<void(float)> listener) {
    if (isPending()) moreDetails().progress.add(owner, std::move(listener));
}

void PromiseCore::reportProgress(float value) {
    const CoreRef alive(this);  // a listener may let go of the promise
    if (!isMainThread()) return postToMain(makeJob([alive, value] { alive->reportProgress(value); }));
    if (!isPending() || !details) return;
    try {
        details->progress.raise(value);
    } catch (...) {
        reportFailure(FailureKind::callback, std::current_exception(), "progress of " + describe());
    }
}

CoreRef resolvedCore() {
    static const CoreRef& only = *new CoreRef([] {
        CoreRef core = newCore<void>();
        core->now = PromiseState::resolved;  // nobody waits yet, so any thread may do it
        return core;
    }());
    return only;
}

const std::exception_ptr& cancelledFailure() {
    static const std::exception_ptr& only = *new std::exception_ptr(std::make_exception_ptr(CancelledException()));
    return only;
}

bool isCancellation(const std::exception_ptr& failure) {
    return failure == cancelledFailure() || failureAs<CancelledException>(failure);
}

void throwFailure(const std::exception_ptr& failure) {
    // `std::rethrow_exception` must not be given a null pointer.
    if (!failure) throw Exception(describeFailure(failure));
    std::rethrow_exception(failure);
}

void reportUnhandled() {
    // The list is emptied first, so a rejection that is added during the reports waits for the
    // next call instead of changing the vector under the loop.
    for (const Report& report : std::exchange(reports(), {})) reportFailure(report.kind, report.reason, report.where);
}

void dropPromisesOfTheDead() { WatchedCores::dropDead(); }

// While this is set, attach drops new reactions and settle frees the waiting ones instead of
// calling settled().
void forbidReactions() { isEnding = true; }
void allowReactions() { isEnding = false; }
bool dropReactions() { return WatchedCores::freeAll(); }
