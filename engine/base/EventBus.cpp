/*
 * Keeps one listener list per event type, made at the first subscription, and leaves the listeners
 * themselves to that list. Handlers travel as untyped pointers, so the type key is what makes the
 * cast in `publish` right.
 */
#include "engine/base/EventBus.h"

#include "engine/base/Log.h"

EventToken EventBus::subscribe(std::type_index type, const Owner& owner, std::shared_ptr<void> handler) {
    auto& channel = channels[type];
    if (!channel) channel = std::make_unique<ListenerList>();
    return channel->add(owner, false, std::move(handler));
}

void EventBus::unsubscribe(EventToken token) {
    // The event type isn't given here, so each channel is asked.
    for (const auto& [type, channel] : channels) channel->remove(token);
}

void EventBus::publish(std::type_index type, const void* event) {
    const auto found = channels.find(type);
    if (found == channels.end()) return;
    found->second->each([&](void* handler) {
        try {
            (*static_cast<std::function<void(const void*)>*>(handler))(event);
        } catch (...) {
            reportFailure(FailureKind::callback, std::current_exception(), type.name());
        }
    });
}
