// What the client asks before and beside its login: configurations, the global game data, layouts; and its log.
#pragma once
#include "engine/data/Instant.h"

namespace server {

class Catalogue;

// What the remote configuration promises for the day, by Greenwich time.
struct DayRules {
    int coinMultiplier = 0;
    bool losesNoTrophies = false;
};
DayRules rulesOfDay(const Catalogue& catalogue, Instant time);

}  // namespace server
