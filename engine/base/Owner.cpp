/*
 * Guards the making of owners and ends their lives. `Birth` sets a flag for its thread, and the
 * next `Owner` constructor uses it up, so an owner made inside another's constructor needs its own
 * `Birth`.
 */
#include "engine/base/Owner.h"

#include <utility>

#include "engine/base/Cancellation.h"
#include "engine/base/Exception.h"

namespace {
thread_local bool birthAllowed = false;
std::atomic<ObjectId> lastId = 0;
}  // namespace

Owner::Birth::Birth() : before(std::exchange(birthAllowed, true)) {}
Owner::Birth::~Birth() { birthAllowed = before; }

Owner::Owner() : ownLife(new Life(++lastId)) {
    if (!std::exchange(birthAllowed, false)) throw Exception("An owner can only be made by makeOwner or by a scene");
}

Owner::~Owner() { endLife(); }

void Owner::endLife() {
    // Only the first call passes. The life is already false when the token fires.
    if (!ownLife->alive.exchange(false)) return;
    if (lifeSource) lifeSource->cancel();
}

CancellationToken Owner::lifeToken() {
    if (!lifeSource) {
        lifeSource = std::make_unique<CancellationSource>();
        // A token first asked for after the end is cancelled from the start.
        if (!isAlive()) lifeSource->cancel();
    }
    return lifeSource->token();
}
