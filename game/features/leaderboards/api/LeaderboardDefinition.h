// Which boards there are: a board's name on the server, how many entries are asked for, and how its rows compare.
#pragma once
#include <compare>

#include "game/features/leaderboards/api/LeaderboardEntry.h"

template<class T>
struct LeaderboardDefinition {
    using Comparer = std::partial_ordering (*)(const T&, const T&);  // less: the first is the better row

    std::string id;
    int numTopEntries = 0, numEntriesAbove = 0, numEntriesBelow = 0;
    Comparer descendingComparer = nullptr;
};

// For sorting: better rows first, equal ones by user id.
template<class T>
struct LeaderboardEntryComparer {
    bool operator()(const LeaderboardEntry<T>& x, const LeaderboardEntry<T>& y) const {
        const std::partial_ordering order = leaderboardComparer(x.rowData, y.rowData);
        return order != 0 ? order < 0 : x.userId < y.userId;
    }

    typename LeaderboardDefinition<T>::Comparer leaderboardComparer;
};

struct TrophyRowData {
    static void describe(TypeDescription<TrophyRowData>& type);
    int trophies = 0, wins = 0, losses = 0;
    double tiebreaker = 0;
};

struct TrophyLeaderboardDefinition : LeaderboardDefinition<TrophyRowData> {
    using RowData = TrophyRowData;
    TrophyLeaderboardDefinition();
};
