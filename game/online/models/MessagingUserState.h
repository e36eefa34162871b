// How often the player has seen a message of the server, and when it is shown again.
#pragma once
#include <optional>
#include <string>

#include "engine/data/Instant.h"
#include "engine/types/Described.h"

struct MessagingUserState {
    static void describe(TypeDescription<MessagingUserState>& type);
    std::string id;
    std::optional<Instant> nextDisplayTime;
    int timesSeen = 0;
};
