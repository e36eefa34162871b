// How long a match still waits for a player who is away.
#pragma once
#include <optional>
#include <string>

#include "engine/data/Instant.h"

// The text, and what comes of it as one more line, as long as there is time until then.
std::string withCountdown(std::string text, const char* outcomeKey, std::optional<Instant> end);
// That of the player himself, if he is cut off from a match.
std::string withTimeToReturn(std::string text);
