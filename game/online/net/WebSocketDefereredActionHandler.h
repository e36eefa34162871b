// Runs what the socket has to tell at one place of the frame, in order. Without it nothing connects, and with its end
// all waits of the connection end.
#pragma once
#include <functional>
#include <vector>

#include "game/core/startup/ComponentSingleton.h"

class WebSocketDefereredActionHandler : public ComponentSingleton<WebSocketDefereredActionHandler> {
public:
    // Dropped while there is no handler.
    static void queueDeferredAction(std::function<void()> action) {
        if (instanceValid()) instance()->pendingWebSocketActions.push_back(std::move(action));
    }

protected:
    void onFrame() override {
        while (!pendingWebSocketActions.empty()) {
            for (const auto& action : std::exchange(pendingWebSocketActions, {})) action();
        }
    }

private:
    std::vector<std::function<void()>> pendingWebSocketActions;
};
