// One thing that happened to the connection. The game's log has it too.
#pragma once
#include <string>

#include "engine/data/Instant.h"

struct ConnectionLogEntry {
    Instant timestamp;
    std::string eventData;
};
