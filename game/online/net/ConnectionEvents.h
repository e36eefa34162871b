// What the link tells the rest of the game.
#pragma once
#include "engine/data/Duration.h"
#include "game/core/events/EventHubChannel.h"
#include "game/online/net/RequestException.h"

struct SidebandData;

// The session came up or went down. On the hub.
struct ConnectionStatusEvent : EventHubEvent {
    bool connected = false;
};

// The connection or a command has failed, and the game can't go on. On the hub.
struct ServiceExceptionEvent : EventHubEvent {
    const RequestException& exception() const { return *RequestException::findIn(failure); }
    std::exception_ptr failure;  // a `RequestException`, or what it has caused
};

// The same record as in `SidebandDataUpdatedEvent`, once all who listen to that one have had it. On the hub.
struct ISidebandDataUpdatedEvent : EventHubEvent {
    std::shared_ptr<SidebandData> sidebandData;
};

// One measurement of the server's clock. On the bus.
struct ServerTimeOffsetUpdatedEvent {
    Duration serverTimeOffset;  // how far it is ahead of the device's
    Duration roundTripLatency;
};
