// Runs what the socket has to tell at one place of the frame, in order. Without it nothing connects, and with its end
// all waits of the connection end.
#pragma once
#include <deque>
#include <functional>

#include "game/core/startup/ComponentSingleton.h"

class WebSocketDefereredActionHandler : public ComponentSingleton<WebSocketDefereredActionHandler> {
public:
    // Dropped while there is no handler.
    static void queueDeferredAction(std::function<void()> action) {
        if (instanceValid()) instance()->pendingWebSocketActions.push_back(std::move(action));
    }

protected:
    // An action that fails ends the frame's run; the rest follow in the next one.
    void onFrame() override {
        while (!pendingWebSocketActions.empty()) {
            const auto next = std::move(pendingWebSocketActions.front());
            pendingWebSocketActions.pop_front();
            next();
        }
    }

private:
    std::deque<std::function<void()>> pendingWebSocketActions;
};
