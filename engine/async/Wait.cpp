#include "engine/async/Wait.h"

#include <vector>

#include "engine/async/Clock.h"
#include "engine/async/Routine.h"

Wait nextFrame(CancellationToken token) { return Wait(Wait::Kind::frame, std::move(token)); }
Wait nextFixedStep(CancellationToken token) { return Wait(Wait::Kind::fixedStep, std::move(token)); }
Wait endOfFrame(CancellationToken token) { return Wait(Wait::Kind::endOfFrame, std::move(token)); }

Wait seconds(float duration, TimeKind kind, CancellationToken token) {
    Wait wait(kind == TimeKind::scaled ? Wait::Kind::scaledTime : Wait::Kind::unscaledTime, std::move(token));
    wait.duration = duration;
    return wait;
}

Wait until(Wait::Condition condition, CancellationToken token) {
    Wait wait(Wait::Kind::condition, std::move(token));
    wait.condition = std::make_shared<const Wait::Condition>(std::move(condition));
    return wait;
}

class WaitList {
public:
    static WaitList& all() {
        static WaitList& only = *new WaitList;  // never destroyed: tasks may still end while the process does
        return only;
    }

    CoreRef begin(const Wait& wait) {
        const Clock& clock = gameClock();
        const double now = wait.kind == Wait::Kind::scaledTime ? clock.time() : clock.unscaledTime();
        entries.push_back(
            {newCore<void>(), wait.kind, clock.frameCount(), now + wait.duration, wait.token, wait.condition});
        return entries.back().core;
    }

    // `kind` is `frame` for the phase that looks at everything.
    void run(Wait::Kind stage) {
        ++depth;
        const std::size_t count = entries.size();  // what begins meanwhile waits for the next look
        for (std::size_t i = 0; i < count; ++i) look(i, stage);
        if (--depth == 0) std::erase_if(entries, [](const Entry& entry) { return !entry.core; });
    }

    bool drop() {
        bool any = false;
        for (std::size_t i = 0; i < entries.size(); ++i) {
            const CoreRef core = std::move(entries[i].core);
            if (!core) continue;
            any = true;
            core->drop();
        }
        if (depth == 0) entries.clear();
        return any;
    }

private:
    struct Entry {
        CoreRef core;  // none once it is over
        Wait::Kind kind;
        int beganInFrame;
        double end;
        CancellationToken token;
        std::shared_ptr<const Wait::Condition> condition;
    };

    void look(std::size_t index, Wait::Kind stage) {
        Entry& entry = entries[index];  // invalid after a call into the game
        if (!entry.core) return;
        if (entry.core->isAbandoned()) {
            entry.core = {};
            return;
        }
        const bool looksAtAll = stage == Wait::Kind::frame;
        if (looksAtAll ? entry.beganInFrame == gameClock().frameCount() : entry.kind != stage) return;
        if (entry.token.isCancelled()) {
            PromiseCore::reject(std::move(entry.core), cancelledFailure());
            return;
        }
        try {
            if (!looksAtAll || isOver(entry)) PromiseCore::resolve(std::move(entries[index].core));
        } catch (...) {
            PromiseCore::reject(std::move(entries[index].core), std::current_exception());
        }
    }

    static bool isOver(const Entry& entry) {
        constexpr double grace = 5e-7;  // sums of frame times differ from multiples of them
        switch (entry.kind) {
            case Wait::Kind::frame:
                return true;
            case Wait::Kind::scaledTime:
                return gameClock().time() + grace >= entry.end;
            case Wait::Kind::unscaledTime:
                return gameClock().unscaledTime() + grace >= entry.end;
            case Wait::Kind::condition: {
                const auto condition = entry.condition;
                return (*condition)();
            }
            default:
                return false;
        }
    }

    std::vector<Entry> entries;
    int depth = 0;
};

CoreRef Wait::begin() const {
    if (kind == Kind::result) return result;
    if (!isMainThread()) {
        CoreRef over = newCore<void>();
        postToMain(makeJob([wait = *this, over] { PromiseCore::follow(over, wait.begin()); }));
        return over;
    }
    if (kind == Kind::routine) return runRoutineAlone(*this);
    if (!token.isCancelled()) return WaitList::all().begin(*this);
    CoreRef cancelled = newCore<void>();
    PromiseCore::reject(cancelled, cancelledFailure());
    return cancelled;
}

void runWaits() { WaitList::all().run(Wait::Kind::frame); }
void runFixedStepWaits() { WaitList::all().run(Wait::Kind::fixedStep); }
void runEndOfFrameWaits() { WaitList::all().run(Wait::Kind::endOfFrame); }
bool dropWaits() { return WaitList::all().drop(); }
