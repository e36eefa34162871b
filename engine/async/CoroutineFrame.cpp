/*
 * Keeps a coroutine's object or lambda alive through thread-local slots, one for its start and one
 * for its destruction. Both slots are restored afterwards, so such calls can nest.
 */
#include "engine/async/CoroutineFrame.h"

namespace {
thread_local KeptLambda* kept = nullptr;
thread_local PinnedObject* ending = nullptr;  // where the coroutine that is being destroyed leaves its object
}  // namespace

PinnedObject PinnedObject::ofKeptLambda() { return kept ? std::exchange(kept->object, {}) : PinnedObject(); }

PinnedObject::PinnedObject(const Owner* owner) {
    if (!owner) return;
    // Stays empty if no shared pointer owns the object any more.
    memory = owner->weak_from_this().lock();
    type = &typeid(*owner);
}

PinnedObject PinnedObject::ofNobody() {
    static constexpr char something = 0;
    PinnedObject object;
    // Points at something without owning it, so the pin counts as set but keeps nothing alive.
    object.memory = std::shared_ptr<const void>(std::shared_ptr<const void>(), &something);
    return object;
}

void destroyCoroutine(std::coroutine_handle<> coroutine) {
    // Declared outside the coroutine, so what it receives is freed after the arguments.
    PinnedObject object;
    PinnedObject* const before = std::exchange(ending, &object);
    coroutine.destroy();
    ending = before;
}

void letGoAfterCoroutine(PinnedObject object) {
    if (ending) *std::exchange(ending, nullptr) = std::move(object);
}

KeptLambda::KeptLambda(const Owner& owner, std::shared_ptr<const void> lambda)
    : object(&owner), before(std::exchange(kept, this)) {
    using Both = std::pair<std::shared_ptr<const void>, std::shared_ptr<const void>>;
    // One pointer now holds owner and lambda together.
    if (object) object.memory = std::make_shared<const Both>(std::move(object.memory), std::move(lambda));
}

KeptLambda::~KeptLambda() { kept = before; }
