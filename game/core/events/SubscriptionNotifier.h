// Tells subscriptions of news in the next frame, never inside the publisher's own call.
#pragma once
#include <deque>
#include <functional>

#include "game/core/startup/ComponentSingleton.h"

class SubscriptionNotifier : public ComponentSingleton<SubscriptionNotifier> {
public:
    // Inside a notification: still in the same frame.
    void queueNotification(std::function<void()> notification) { pending.push_back(std::move(notification)); }

protected:
    // A notification that fails ends the frame's run; the rest follow in the next one.
    void onFrame() override {
        while (!pending.empty()) {
            const auto next = std::move(pending.front());
            pending.pop_front();
            next();
        }
    }

private:
    std::deque<std::function<void()>> pending;
};
