// The server has changed something of the user: each service takes its part.
#pragma once
#include <memory>

#include "game/core/events/EventHubChannel.h"
#include "game/online/models/SidebandData.h"

struct SidebandDataUpdatedEvent : EventHubEvent {
    explicit SidebandDataUpdatedEvent(std::shared_ptr<SidebandData> sideband) : sideband(std::move(sideband)) {}
    std::shared_ptr<SidebandData> sideband;
};
