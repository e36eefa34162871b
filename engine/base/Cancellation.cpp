/*
 * Passes a cancellation on from a source to its tokens, callbacks and linked sources. Sources and
 * tokens share one `State`; links are weak, so a token doesn't keep a source made from it alive.
 */
#include "engine/base/Cancellation.h"

#include <utility>

#include "engine/base/Log.h"
#include "engine/base/Owner.h"
#include "engine/base/StopToken.h"
#include "engine/base/Sweep.h"

// Only `stop` is built for use by several threads. The lists have no lock, so adding, linking,
// cancelling and disposing belong on one thread.
struct CancellationToken::State {
    struct Callback {
        std::shared_ptr<const Life> owner;
        std::function<void()> run;
        bool isAlive() const { return owner->isAlive(); }
    };
    std::stop_source stop;
    std::vector<Callback> callbacks;
    std::vector<std::weak_ptr<State>> linked;
    bool disposed = false;

    void add(Callback callback) {
        if (disposed) return;
        sweep(callbacks, [](const Callback& known) { return !known.isAlive(); });
        callbacks.push_back(std::move(callback));
    }

    void link(const std::shared_ptr<State>& other) {
        std::erase_if(linked, [](const std::weak_ptr<State>& known) { return known.expired(); });
        linked.push_back(other);
    }

    void cancel() {
        // `request_stop` is true only for the first call, which also ends the round when sources
        // are linked in a circle.
        if (disposed || !stop.request_stop()) return;
        // The list is taken out first, so a callback that calls `dispose` doesn't clear what is
        // being walked. One that calls `onCancel` finds the stop already requested and runs the
        // new callback at once.
        for (const Callback& callback : std::exchange(callbacks, {}))
            if (callback.isAlive()) try {
                    callback.run();
                } catch (...) {  // the others still hear of it, and whoever cancels may be a destructor
                    reportFailure(FailureKind::callback, std::current_exception(), "onCancel");
                }
        for (const std::weak_ptr<State>& other : std::exchange(linked, {}))
            if (const auto alive = other.lock()) alive->cancel();
    }
};

bool CancellationToken::isCancelled() const { return state && state->stop.stop_requested(); }

StopToken CancellationToken::stopToken() const { return {state ? state->stop.get_token() : std::stop_token()}; }

void CancellationToken::onCancel(Owner& owner, std::function<void()> callback) const {
    if (!state || !owner.isAlive()) return;
    if (isCancelled())
        callback();
    else
        state->add({owner.life(), std::move(callback)});
}

CancellationSource::CancellationSource() : state(std::make_shared<CancellationToken::State>()) {}

void CancellationSource::cancel() {
    // The copy keeps the state until its loops are done.
    const auto alive = state;  // a callback may destroy this source
    alive->cancel();
}

void CancellationSource::dispose() {
    // A token that was cancelled before stays cancelled.
    state->disposed = true;
    state->callbacks.clear();
    state->linked.clear();
}

CancellationSource CancellationSource::linked(const std::vector<CancellationToken>& tokens) {
    CancellationSource source;
    for (const CancellationToken& token : tokens) {
        if (!token.state) continue;
        // The new source may be cancelled before the caller gets it; the link made next is then
        // harmless.
        if (token.isCancelled()) source.cancel();
        token.state->link(source.state);
    }
    return source;
}
