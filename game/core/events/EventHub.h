// How services tell the rest of the game how things stand. Each type of event has a channel with one publisher. Whoever
// subscribes is first told the present state, then hears of every change, so a screen that opens late sees the same as
// one that was always open. What only happens, and is over with the moment, goes over the bus of `EventBusRef`.
//
//     EventHub::instance()->subscribe<WalletEvent>(*this, [this](const WalletEvent& event) { show(event.coins); });
#pragma once
#include <typeindex>

#include "engine/base/OrderedMap.h"
#include "game/core/events/EventHubChannel.h"
#include "game/core/startup/ComponentSingleton.h"

class EventHub : public ComponentSingleton<EventHub> {
public:
    // The channel is for publishing, and for `unregisterPublisher` at the end.
    template<class E>
    std::shared_ptr<EventHubChannel<E>> registerPublisher(EventHubPublisher<E>& publisher) {
        const auto own = channel<E>();
        own->registerPublisher(publisher);
        return own;
    }
    template<class E>
    void unregisterPublisher(EventHubPublisher<E>& publisher) {
        channel<E>()->unregisterPublisher(publisher);
    }

    // One subscription for each type of event. Without a filter, or where it says true, the handler gets the event.
    template<class E>
    void subscribe(const Owner& subscriber, std::function<void(const E&)> handler,
                   std::function<bool(const E&)> filter = {}) {
        channel<E>()->addSubscriber(subscriber, std::move(handler), std::move(filter));
    }
    // A subscription ends with its subscriber too. To end one that isn't there is harmless.
    void unsubscribe(const Owner& subscriber);
    template<class E>
    void unsubscribe(const Owner& subscriber) {
        channel<E>()->removeSubscriber(subscriber);
    }
    // After both the subscriber is told anew how things stand.
    template<class E>
    void updateFilter(const Owner& subscriber, std::function<bool(const E&)> filter) {
        channel<E>()->updateFilter(subscriber, std::move(filter));
    }
    template<class E>
    void resetSubscription(const Owner& subscriber) {
        channel<E>()->resetSubscription(subscriber);
    }

protected:
    void onFrame() override;

private:
    template<class E>
    std::shared_ptr<EventHubChannel<E>> channel() {
        std::shared_ptr<EventChannel>& found = channels[typeid(E)];
        if (!found) found = std::make_shared<EventHubChannel<E>>();
        return std::static_pointer_cast<EventHubChannel<E>>(found);
    }
    bool updateChannels();

    OrderedMap<std::type_index, std::shared_ptr<EventChannel>> channels;
};
