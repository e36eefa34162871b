// The tiers of the cue school that the player has done.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/types/Described.h"

struct CueSchoolUserData {
    static void describe(TypeDescription<CueSchoolUserData>& type);
    int itemProgress = 0;  // the matches played towards the active tier
    std::vector<std::string> skippedItemIds, completedItemIds;
    std::string activeItemId;  // empty: none
    bool enabled = false;
    std::optional<std::string> group;  // which ladder is his

    // Completed or skipped.
    bool isDone(const std::string& itemId) const;
};
