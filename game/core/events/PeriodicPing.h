// The common tick of countdowns and periodic refreshes: an event a second of game time.
#pragma once
#include "game/core/events/EventHub.h"

class Routine;

struct PeriodicPingEvent : EventHubEvent {};

class PeriodicPing : public ComponentSingleton<PeriodicPing>, public EventHubPublisher<PeriodicPingEvent> {
public:
    Events generateInitialStateEvents(const PeriodicPingEvent*) override { return {}; }

protected:
    void onWake() override;

private:
    Routine handleTimers();
    std::shared_ptr<EventHubChannel<PeriodicPingEvent>> pingChannel;
};
