// What the modal that shows the player's move among his friends is opened with.
#pragma once
#include <vector>

#include "game/features/leaderboards/api/LeaderboardDefinition.h"

struct FriendsModalLoadData {
    std::vector<LeaderboardEntry<TrophyRowData>> entries;
    int previousIndex = -1;  // none
    int trophiesEarned = 0;
};
