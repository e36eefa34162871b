/*
 * Keeps an event's listeners in a list that is replaced, not changed. A delivery under way holds
 * the old list and walks it undisturbed.
 */
#include "engine/base/Event.h"

#include <algorithm>
#include <atomic>

EventToken ListenerList::add(const Owner& owner, bool once, std::shared_ptr<void> function) {
    // Shared by all events, so a token fits one listener only; counting starts at 1, as 0 means
    // none.
    static std::atomic<std::uint64_t> last = 0;
    const EventToken token{++last};
    auto next = std::make_shared<std::vector<Listener>>();
    // Listeners whose owner has died are dropped here, when the next one is added.
    if (listeners)
        std::ranges::copy_if(*listeners, std::back_inserter(*next),
                             [](const Listener& known) { return known.owner->isAlive(); });
    next->push_back({token, owner.life(), once ? std::make_shared<bool>(false) : nullptr, std::move(function)});
    listeners = std::move(next);
    return token;
}

EventToken ListenerList::add(const Owner& owner, bool once, void* function, void (*destroy)(void*)) {
    return add(owner, once, std::shared_ptr<void>(function, destroy));
}

void ListenerList::remove(EventToken token) {
    // An unknown token costs no copy.
    if (!listeners || std::ranges::find(*listeners, token, &Listener::token) == listeners->end()) return;
    auto next = std::make_shared<std::vector<Listener>>(*listeners);
    std::erase_if(*next, [&](const Listener& known) { return known.token == token; });
    listeners = std::move(next);
}

bool ListenerList::any() const {
    return listeners && std::ranges::any_of(*listeners, [](const Listener& known) { return known.owner->isAlive(); });
}
