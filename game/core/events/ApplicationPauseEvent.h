// The game was left or is back. Published on the bus of `EventBusRef`.
#pragma once
#include <optional>

#include "engine/data/Duration.h"

struct ApplicationPauseEvent {
    std::optional<Duration> durationPaused;  // none when the pause begins
    bool isPaused() const { return !durationPaused; }
};
