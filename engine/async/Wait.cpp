/*
 * Carries out the waits of the frame loop: those that need a phase of the frame become entries in
 * one list, and each phase looks through it and settles what is over. A factory such as `seconds`
 * only fills in a plan; nothing begins before `core` is called. From there a wait passes on a
 * result, starts a routine, moves over to the main thread or enters the list, where `run` resolves
 * or rejects it. The list has no lock, so only the main thread may touch it.
 */
#include "engine/async/Wait.h"

#include <vector>

#include "engine/async/Clock.h"
#include "engine/async/Routine.h"
#include "engine/base/Sweep.h"

const CancellationToken neverCancelled;

// What to wait for. `duration` counts only for the two timed kinds, and `core` doesn't look at the
// token of a result or a routine.
struct Wait::Plan {
    enum class Kind { frame, fixedStep, endOfFrame, scaledTime, unscaledTime, condition, result, routine };
    Kind kind;
    CancellationToken token{};
    float duration = 0;
    Condition condition{};
    CoreRef result{};
    std::shared_ptr<Routine> routine{};
};
using Kind = Wait::Plan::Kind;

// Copies share the constant plan. A timed wait that is awaited twice therefore begins twice, each
// time counting from that moment.
Wait::Wait(Plan plan) : plan(std::make_shared<const Plan>(std::move(plan))) {}
Wait::Wait(const CoreRef& result) : Wait(Plan{.kind = Kind::result, .result = result}) {}
Wait::Wait(Routine routine)
    : Wait(Plan{.kind = Kind::routine, .routine = std::make_shared<Routine>(std::move(routine))}) {}
Wait::Wait(const Wait& other) = default;
Wait::Wait(Wait&& other) noexcept = default;
Wait& Wait::operator=(const Wait& other) = default;
Wait::~Wait() = default;

const std::shared_ptr<Routine>& Wait::routine() const { return plan->routine; }

Wait nextFrame(const CancellationToken& token) { return Wait({.kind = Kind::frame, .token = token}); }
Wait nextFixedStep(const CancellationToken& token) { return Wait({.kind = Kind::fixedStep, .token = token}); }
Wait endOfFrame(const CancellationToken& token) { return Wait({.kind = Kind::endOfFrame, .token = token}); }

Wait seconds(float duration, TimeKind time, const CancellationToken& token) {
    const Kind kind = time == TimeKind::scaled ? Kind::scaledTime : Kind::unscaledTime;
    return Wait({.kind = kind, .token = token, .duration = duration});
}

Wait until(Wait::Condition condition, const CancellationToken& token) {
    return Wait({.kind = Kind::condition, .token = token, .condition = std::move(condition)});
}

class WaitList {
public:
    static WaitList& all() {
        static WaitList& only = *new WaitList;  // never destroyed: tasks may still end while the process does
        return only;
    }

    CoreRef begin(const Wait& wait) {
        const Clock& clock = gameClock();
        // Only the timed kinds read `end`; for the others the duration is 0 and the sum is
        // ignored.
        const double now = wait.plan->kind == Kind::scaledTime ? clock.time() : clock.unscaledTime();
        entries.push_back({newCore<void>(), wait.plan, clock.frameCount(), now + wait.plan->duration});
        return entries.back().core;
    }

    // `kind` is `frame` for the phase that looks at everything.
    void run(Kind stage) {
        ++depth;
        const std::size_t count = entries.size();  // what begins meanwhile waits for the next look
        for (std::size_t i = 0; i < count; ++i) look(i, stage);
        // Settling an entry can lead to another `run` inside this one. Only the outermost may
        // sweep, since the others still go by index.
        if (--depth == 0) sweep(entries, [](const Entry& entry) { return !entry.core; });
    }

    bool drop() {
        bool any = false;
        // The size is read anew each time, so a wait that begins during a drop is dropped too.
        for (std::size_t i = 0; i < entries.size(); ++i) {
            const Entry entry = std::move(entries[i]);
            if (!entry.core) continue;
            any = true;
            entry.core->drop();
        }
        if (depth == 0) entries.clear();
        return any;
    }

private:
    struct Entry {
        CoreRef core;  // none once it is over
        std::shared_ptr<const Wait::Plan> plan;
        int beganInFrame;
        double end;
    };

    void look(std::size_t index, Kind stage) {
        Entry& entry = entries[index];  // invalid after a call into the game
        if (!entry.core) return;
        if (entry.core->isAbandoned()) {
            entry.core = {};
            return;
        }
        const bool looksAtAll = stage == Kind::frame;
        // A wait of zero seconds that begins in frame 7 is passed over by the frame phase of frame
        // 7 and ends in frame 8. The other phases take just their own kind, whenever it began.
        if (looksAtAll ? entry.beganInFrame == gameClock().frameCount() : entry.plan->kind != stage) return;
        if (entry.plan->token.isCancelled()) {
            PromiseCore::reject(std::move(entry.core), cancelledFailure());
            return;
        }
        try {
            // The entry is looked up again because a condition may begin new waits, which can move
            // the vector's contents.
            if (!looksAtAll || isOver(entry)) PromiseCore::resolve(std::move(entries[index].core));
        } catch (...) {
            PromiseCore::reject(std::move(entries[index].core), std::current_exception());
        }
    }

    static bool isOver(const Entry& entry) {
        // A wait that should end at 10.5 is over at 10.4999998 already, instead of a whole frame
        // later.
        constexpr double grace = 5e-7;  // sums of frame times differ from multiples of them
        switch (entry.plan->kind) {
            case Kind::frame:
                return true;
            case Kind::scaledTime:
                return gameClock().time() + grace >= entry.end;
            case Kind::unscaledTime:
                return gameClock().unscaledTime() + grace >= entry.end;
            case Kind::condition: {
                // This copy keeps the condition alive while it runs, whatever happens to the list
                // meanwhile.
                const auto plan = entry.plan;
                return plan->condition();
            }
            // Waits for a fixed step or the end of the frame are ended by their own phase; the
            // frame phase only notices that they were abandoned or cancelled.
            default:
                return false;
        }
    }

    std::vector<Entry> entries;
    int depth = 0;
};

CoreRef Wait::core() const {
    if (plan->kind == Kind::result) return plan->result;
    if (!isMainThread()) {
        CoreRef over = newCore<void>();
        // On another thread the caller gets a core at once, and the wait itself begins when the
        // main thread runs this job. The copy of the wait keeps the plan alive until then.
        postToMain(makeJob([wait = *this, over] { PromiseCore::follow(over, wait.core()); }));
        return over;
    }
    if (plan->kind == Kind::routine) return runRoutineAlone(plan->routine);
    if (!plan->token.isCancelled()) return WaitList::all().begin(*this);
    CoreRef cancelled = newCore<void>();
    PromiseCore::reject(cancelled, cancelledFailure());
    return cancelled;
}

void runWaits() { WaitList::all().run(Kind::frame); }
void runFixedStepWaits() { WaitList::all().run(Kind::fixedStep); }
void runEndOfFrameWaits() { WaitList::all().run(Kind::endOfFrame); }
bool dropWaits() { return WaitList::all().drop(); }
