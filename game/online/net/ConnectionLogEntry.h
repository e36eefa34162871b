// One thing that happened to the connection, for the developers' screen.
#pragma once
#include <string>

#include "engine/data/Instant.h"

struct ConnectionLogEntry {
    Instant timestamp;
    std::string eventData;
};
