/*
 * Queues events from any thread and delivers them on the main thread in update. A subscription is
 * a shared node that sits in one of two lists: pending until the publisher's present state has
 * been offered to it, then subscribed and offered each queued event. A reset, a new filter or a
 * change of publisher moves nodes back to pending, so they hear the state again.
 */
#include "game/core/events/EventHubChannel.h"

#include <algorithm>

#include "engine/base/Exception.h"
#include "engine/base/Sweep.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/text/ClassName.h"

void EventChannel::enqueue(EventPointer event) {
    const std::lock_guard lock(queueLock);
    pendingEvents.push_back(std::move(event));
}

// The lock is released before the event is delivered, so a handler may publish to this same
// channel without blocking itself.
EventChannel::EventPointer EventChannel::takeEvent() {
    const std::lock_guard lock(queueLock);
    if (pendingEvents.empty()) return nullptr;
    EventPointer event = std::move(pendingEvents.front());
    pendingEvents.pop_front();
    return event;
}

// A publisher that has died may be replaced without being unregistered; a live one may not.
void EventChannel::setPublisher(const std::shared_ptr<Life>& life) {
    if (hasPublisher()) throw Exception("Attempted to register multiple publishers");
    publisher = life;
    resetSubscriptions();  // for those who still listened to one that died
}

void EventChannel::clearPublisher(const std::shared_ptr<Life>& life) {
    if (publisher != life) throw Exception("Attempted to unregister inactive publisher");
    publisher.reset();
    // The subscribers wait as pending until another publisher comes. Events still queued are not
    // offered to them.
    resetSubscriptions();
}

EventChannel::Nodes::const_iterator EventChannel::find(const Nodes& nodes, const Owner& subscriber) {
    return std::ranges::find_if(nodes, [&](const auto& node) { return node->subscriber.id() == subscriber.id(); });
}

void EventChannel::addSubscriber(const Owner& subscriber, Handler handler, Filter filter) {
    if (!subscriber.isAlive())
        throw Exception("Attempted to register null subscriber for EventType=" + shortClassName(type));
    if (find(subscribers, subscriber) != subscribers.end() ||
        find(pendingSubscribers, subscriber) != pendingSubscribers.end())
        throw Exception("Attempted to register duplicate subscription: Subscriber=" +
                        shortClassName(typeid(subscriber)) + " for EventType=" + shortClassName(type));
    // Nodes of dead subscribers are dropped here, when somebody new arrives; until then offer
    // skips them.
    const auto isDead = [](const auto& node) { return !node->subscriber; };
    sweep(subscribers, isDead);
    sweep(pendingSubscribers, isDead);
    pendingSubscribers.emplace_back(new Node{&subscriber, std::move(handler), std::move(filter)});
}

void EventChannel::removeSubscriber(const Owner& subscriber) {
    for (Nodes* const nodes : {&subscribers, &pendingSubscribers})
        if (const auto found = find(*nodes, subscriber); found != nodes->end()) nodes->erase(found);
}

void EventChannel::updateFilter(const Owner& subscriber, Filter filter) {
    for (const Nodes* const nodes : {&subscribers, &pendingSubscribers}) {
        const auto found = find(*nodes, subscriber);
        if (found == nodes->end()) continue;
        (*found)->filter = std::move(filter);
        // Does nothing more for a node that is still pending, as it will get the state through the
        // new filter anyway.
        return resetSubscription(subscriber);
    }
    throw Exception("Attempted to update filter for unknown subscriber");
}

void EventChannel::resetSubscription(const Owner& subscriber) {
    if (find(pendingSubscribers, subscriber) != pendingSubscribers.end()) return;
    const auto found = find(subscribers, subscriber);
    if (found == subscribers.end()) throw Exception("Attempted to reset subscription for unknown subscriber");
    // The same node moves over, with its handler and filter, and is added before the erase makes
    // the iterator invalid.
    pendingSubscribers.push_back(*found);
    subscribers.erase(found);
}

void EventChannel::resetSubscriptions() {
    pendingSubscribers.insert(pendingSubscribers.end(), subscribers.begin(), subscribers.end());
    subscribers.clear();
}

bool EventChannel::update() {
    bool anyWork = false;
    // Runs until the queue is empty, including what handlers publish meanwhile.
    while (const EventPointer event = takeEvent()) {
        // Goes through a copy, because handlers may subscribe or unsubscribe and so change the
        // list.
        for (const auto& node : Nodes(subscribers)) offer(*node, *event);
        event->markDispatchCompleted();
        anyWork = true;
    }
    // The queue is emptied first, so a new subscriber starts from the present state and isn't
    // given older events after it. Without a live publisher the pending ones keep waiting.
    if (!hasPublisher() || pendingSubscribers.empty()) return anyWork;
    serveNewSubscribers();
    return true;
}

void EventChannel::serveNewSubscribers() {
    // Asked for before any node moves: if the publisher throws, all stay pending for a later
    // update.
    const std::vector<EventPointer> events = initialStateEvents();
    for (const auto& node : Nodes(pendingSubscribers)) {
        // Searched afresh each time, since a handler may change the list and invalidate iterators.
        // Comparing nodes, not subscribers, also tells an ended subscription from a new one by the
        // same subscriber.
        const auto place = [&] { return std::ranges::find(pendingSubscribers, node); };
        for (const EventPointer& event : events)
            if (place() != pendingSubscribers.end()) offer(*node, *event);
        if (place() == pendingSubscribers.end()) continue;  // a handler has ended the subscription
        pendingSubscribers.erase(place());
        subscribers.push_back(node);
    }
}

void EventChannel::offer(const Node& node, const EventHubEvent& event) {
    if (!node.subscriber) return;
    // Holds a subscriber that is owned by a shared_ptr, so it can't be destroyed in the middle of
    // its own handler.
    const auto alive = node.subscriber->weak_from_this().lock();
    try {
        const Filter filter = node.filter;  // either function may replace it
        if (!filter || filter(event)) node.handler(event);
    } catch (...) {
        // Caught for each node, so one failing handler doesn't keep the event from the others.
        CrashManager::sendHandledCrashReport(std::current_exception());
    }
}
