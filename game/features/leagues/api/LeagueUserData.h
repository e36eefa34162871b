// The league that the player is in, and those before it.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Instant.h"
#include "engine/data/LocalDateTime.h"
#include "engine/types/Described.h"
#include "game/online/models/ModelEnums.h"

// Keeps the player's leagues: at most one current entry, a list of earlier ones, and the highest
// division id he has reached. The current one is optional, so test it before reading it.
struct LeagueUserData {
    static void describe(TypeDescription<LeagueUserData>& type);
    struct Entry {
        static void describe(TypeDescription<Entry>& type);
        std::string leagueId;
        LocalDateTime startDate;
        Instant endTime;
        int divisionId = 0;
        LeagueProgression progression{};
    };

    std::optional<Entry> currentLeague;
    std::vector<Entry> previousLeagues;
    int maxDivisionIdReached = 0;
};
