// The player's new row on a board.
#pragma once
#include <optional>
#include <string>

#include "engine/types/Described.h"
#include "engine/types/JsonValue.h"
#include "game/features/leaderboards/api/LeaderboardEntry.h"

struct LeaderboardSidebandData {
    static void describe(TypeDescription<LeaderboardSidebandData>& type);
    std::string leaderboardId;
    // Having no value means that there is no row for him, which a default entry with zeros could
    // not show.
    std::optional<LeaderboardEntry<RawJson>> userEntry;
    int totalEntries = 0;
};
