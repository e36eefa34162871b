// Delivers events by their exact type, inside `publish`.
#pragma once
#include <typeindex>
#include <unordered_map>

#include "engine/base/Event.h"

class EventBus {
public:
    template<class E>
    EventToken subscribe(const Owner& owner, std::function<void(const E&)> handler) {
        using Function = std::function<void(const void*)>;
        return subscribe(typeid(E), owner,
                         std::make_shared<Function>([handler = std::move(handler)](const void* event) {
                             handler(*static_cast<const E*>(event));
                         }));
    }
    // An old token does nothing.
    void unsubscribe(EventToken token);

    // In order of subscription. A handler's exception is reported and the next one is served.
    template<class E>
    void publish(const E& event) {
        publish(typeid(E), &event);
    }

private:
    EventToken subscribe(std::type_index type, const Owner& owner, std::shared_ptr<void> handler);
    void publish(std::type_index type, const void* event);

    std::unordered_map<std::type_index, std::unique_ptr<ListenerList>> channels;
};
