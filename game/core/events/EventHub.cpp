#include "game/core/events/EventHub.h"

#include "game/core/errors/CrashManager.h"

// Handlers publish events in their turn; the limit keeps a circle of them from stopping the frame.
void EventHub::onFrame() {
    for (int pass = 0; pass < 5 && updateChannels(); ++pass) {
    }
}

bool EventHub::updateChannels() {
    bool anyWork = false;
    for (size_t i = 0; i < channels.size(); ++i) {  // handlers may add channels
        const auto channel = channels.begin()[static_cast<std::ptrdiff_t>(i)].second;
        try {
            anyWork |= channel->update();
        } catch (...) {  // the publisher couldn't say how things stand: asked again in the next frame
            CrashManager::sendHandledCrashReport(std::current_exception());
        }
    }
    return anyWork;
}

void EventHub::unsubscribe(const Owner& subscriber) {
    for (const auto& [type, channel] : channels) channel->removeSubscriber(subscriber);
}
