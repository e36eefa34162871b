// What the link tells the rest of the game.
#pragma once
#include "engine/data/Duration.h"
#include "game/core/events/EventHubChannel.h"
#include "game/online/net/RequestException.h"

struct SidebandData;

// Of the hub: the session came up or went down.
struct ConnectionStatusEvent : EventHubEvent {
    bool connected = false;
};

// Of the hub: a failure of the connection or of a command, after which the game can't go on.
struct ServiceExceptionEvent : EventHubEvent {
    const RequestException& exception() const { return *RequestException::findIn(failure); }
    std::exception_ptr failure;  // a `RequestException`, or what it has caused
};

// Of the hub: the same record as in `SidebandDataUpdatedEvent`, once all who listen to that one have had it.
struct ISidebandDataUpdatedEvent : EventHubEvent {
    std::shared_ptr<SidebandData> sidebandData;
};

// Of the bus: one measurement of the server's clock.
struct ServerTimeOffsetUpdatedEvent {
    Duration serverTimeOffset;  // how far it is ahead of the device's
    Duration roundTripLatency;
};
