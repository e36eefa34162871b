// The bus for what happens: a shot has been played, another cue is shown. Whoever listens at that moment hears of it,
// inside the publishing call. For how things stand, which a screen that opens later must know too, take `EventHub`.
#pragma once
#include "engine/base/EventBus.h"
#include "game/core/startup/ComponentSingleton.h"

class EventBusRef : public ComponentSingleton<EventBusRef> {
public:
    EventBus& eventBus() { return bus; }

private:
    EventBus bus;
};
