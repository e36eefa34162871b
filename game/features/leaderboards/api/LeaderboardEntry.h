// A row of a leaderboard. On the wire its `rowData` is RawJson, since only the board knows what it holds.
#pragma once
#include <string>

#include "engine/types/Described.h"

template<class T>
struct LeaderboardEntry {
    static void describe(TypeDescription<LeaderboardEntry>& type) {
        type.field("rank", &LeaderboardEntry::rank)
            .field("userId", &LeaderboardEntry::userId)
            .field("rowData", &LeaderboardEntry::rowData);
    }

    int rank = 0;  // from 1
    std::string userId;
    T rowData{};
};
