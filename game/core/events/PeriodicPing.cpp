#include "game/core/events/PeriodicPing.h"

#include "engine/async/Routine.h"

void PeriodicPing::onWake() {
    ComponentSingleton::onWake();
    pingChannel = EventHub::instance()->registerPublisher<PeriodicPingEvent>(*this);
    startRoutine(handleTimers());
}

Routine PeriodicPing::handleTimers() {
    const auto ping = std::make_shared<PeriodicPingEvent>();
    while (true) {
        pingChannel->publishEvent(ping);
        co_yield seconds(1);
    }
}
