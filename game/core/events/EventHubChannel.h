// One type of event of the hub: its publisher, its subscribers and what is still to be delivered.
#pragma once
#include <deque>
#include <functional>
#include <mutex>
#include <vector>

#include "engine/async/Promise.h"
#include "engine/base/Ref.h"

// The base of all events of the hub: `struct WalletEvent : EventHubEvent { int coins = 0; };`
class EventHubEvent {
public:
    // Resolves when all subscribers have had the event.
    const Promise<>& dispatchCompleted() const { return completed; }
    void markDispatchCompleted() const { completed.resolve(); }

private:
    Promise<> completed;
};

template<class E>
class EventHubPublisher {
public:
    using Events = std::vector<E>;
    virtual ~EventHubPublisher() = default;
    // How things stand, for those who have just subscribed. The argument is null: it tells the functions apart where
    // one class publishes several types.
    virtual Events generateInitialStateEvents(const E*) = 0;
};

// The channel without its type.
class EventChannel {
public:
    virtual ~EventChannel() = default;

    void removeSubscriber(const Owner& subscriber);
    void resetSubscription(const Owner& subscriber);
    void resetSubscriptions();
    // Delivers what is queued, then tells new subscribers how things stand. Returns whether there was anything to do.
    bool update();

protected:
    using EventPointer = std::shared_ptr<const EventHubEvent>;
    using Handler = std::function<void(const EventHubEvent&)>;
    using Filter = std::function<bool(const EventHubEvent&)>;

    explicit EventChannel(const std::type_info& type) : type(type) {}
    void enqueue(EventPointer event);
    void addSubscriber(const Owner& subscriber, Handler handler, Filter filter);
    void updateFilter(const Owner& subscriber, Filter filter);
    void setPublisher(const std::shared_ptr<Life>& life);
    void clearPublisher(const std::shared_ptr<Life>& life);
    virtual std::vector<EventPointer> initialStateEvents() = 0;

private:
    struct Node {
        Ref<const Owner> subscriber;
        Handler handler;
        Filter filter;
    };
    using Nodes = std::vector<std::shared_ptr<Node>>;
    static Nodes::const_iterator find(const Nodes& nodes, const Owner& subscriber);
    bool hasPublisher() const { return publisher && publisher->isAlive(); }
    EventPointer takeEvent();
    void serveNewSubscribers();
    static void offer(const Node& node, const EventHubEvent& event);

    const std::type_info& type;
    std::mutex queueLock;  // all else belongs to the main thread
    std::deque<EventPointer> pendingEvents;
    std::shared_ptr<Life> publisher;
    Nodes pendingSubscribers, subscribers;
};

template<class E>
class EventHubChannel final : public EventChannel {
public:
    EventHubChannel() : EventChannel(typeid(E)) {}

    // From any thread. Delivered in a later part of the frame, or in the next one.
    void publishEvent(E event) { enqueue(std::make_shared<const E>(std::move(event))); }
    template<std::derived_from<E> Kind>
    void publishEvent(Kind event) {
        enqueue(std::make_shared<const Kind>(std::move(event)));
    }

    void registerPublisher(EventHubPublisher<E>& given) {
        setPublisher(Ref(&given).lifeRecord());
        source = &given;
    }
    void unregisterPublisher(EventHubPublisher<E>& given) { clearPublisher(Ref(&given).lifeRecord()); }

    void addSubscriber(const Owner& subscriber, std::function<void(const E&)> handler,
                       std::function<bool(const E&)> filter = {}) {
        EventChannel::addSubscriber(subscriber, untyped(std::move(handler)), untyped(std::move(filter)));
    }
    void updateFilter(const Owner& subscriber, std::function<bool(const E&)> filter) {
        EventChannel::updateFilter(subscriber, untyped(std::move(filter)));
    }

private:
    template<class R>
    static std::function<R(const EventHubEvent&)> untyped(std::function<R(const E&)> function) {
        if (!function) return {};
        return [function = std::move(function)](const EventHubEvent& event) {
            return function(static_cast<const E&>(event));
        };
    }
    std::vector<EventPointer> initialStateEvents() override {
        std::vector<EventPointer> events;
        for (E& event : source->generateInitialStateEvents(nullptr))
            events.push_back(std::make_shared<const E>(std::move(event)));
        return events;
    }

    EventHubPublisher<E>* source = nullptr;
};
