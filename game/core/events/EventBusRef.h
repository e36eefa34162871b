// Holds the bus for events of screens and game objects: they are delivered inside the publishing call, and nobody is
// told later what he missed.
#pragma once
#include "engine/base/EventBus.h"
#include "game/core/startup/ComponentSingleton.h"

class EventBusRef : public ComponentSingleton<EventBusRef> {
public:
    EventBus& eventBus() { return bus; }

private:
    EventBus bus;
};
