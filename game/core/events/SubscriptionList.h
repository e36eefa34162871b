// For services that hand out subscriptions, such as one to a channel of the chat: the subscriber makes an object with
// its handler and gives it to the publisher, who keeps it in one of these lists.
#pragma once
#include <algorithm>
#include <memory>
#include <vector>

#include "engine/base/Exception.h"
#include "game/core/events/SubscriptionNotifier.h"

template<class Subscription>
class Publisher {
public:
    virtual ~Publisher() = default;
    virtual void registerSubscription(std::shared_ptr<Subscription> subscription) = 0;
    virtual void unregisterSubscription(const std::shared_ptr<Subscription>& subscription) = 0;
};

template<class Subscription>
class SubscriptionList {
public:
    using Notification = std::function<void(Subscription&)>;
    using SubscriptionFilter = std::function<bool(const Subscription&)>;

    void add(std::shared_ptr<Subscription> subscription) {
        if (find(subscription) != subscriptions->end())
            throw Exception("Attempted to reregister an existing subscription");
        subscriptions->push_back(std::move(subscription));
    }
    void remove(const std::shared_ptr<Subscription>& subscription) {
        const auto found = find(subscription);
        if (found == subscriptions->end())
            throw Exception("Attempted to unregister a subscription which was not registered");
        subscriptions->erase(found);
    }
    bool isEmpty() const { return subscriptions->empty(); }
    bool hasSubscriber(const SubscriptionFilter& filter) const {
        return std::ranges::any_of(*subscriptions, [&](const auto& subscription) { return filter(*subscription); });
    }

    // Reaches those that are in the list when the frame comes to it. Dropped when the list is gone by then.
    void notifySubscribers(Notification notification) const {
        queue([notification = std::move(notification)](const Subscriptions& all) {
            for (const auto& subscription : Subscriptions(all)) notification(*subscription);
        });
    }
    // Reaches this one even when it has left the list.
    void notifySubscriber(std::shared_ptr<Subscription> subscription, Notification notification) const {
        queue([subscription = std::move(subscription), notification = std::move(notification)](const Subscriptions&) {
            notification(*subscription);
        });
    }

private:
    using Subscriptions = std::vector<std::shared_ptr<Subscription>>;

    auto find(const std::shared_ptr<Subscription>& subscription) const {
        return std::ranges::find(*subscriptions, subscription);
    }
    template<class F>
    void queue(F notify) const {
        SubscriptionNotifier::instance()->queueNotification(
            [list = std::weak_ptr<Subscriptions>(subscriptions), notify = std::move(notify)] {
                if (const auto all = list.lock()) notify(*all);
            });
    }

    const std::shared_ptr<Subscriptions> subscriptions = std::make_shared<Subscriptions>();
};
