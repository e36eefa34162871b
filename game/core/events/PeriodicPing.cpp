/*
 * Publishes one ping at once and then one each second; the channel must be registered before the
 * routine uses it.
 */
#include "game/core/events/PeriodicPing.h"

#include "engine/async/Routine.h"

void PeriodicPing::onWake() {
    ComponentSingleton::onWake();
    pingChannel = EventHub::instance()->registerPublisher<PeriodicPingEvent>(*this);
    startRoutine(handleTimers());
}

Routine PeriodicPing::handleTimers() {
    while (true) {
        pingChannel->publishEvent({});
        co_yield seconds(1);
    }
}
