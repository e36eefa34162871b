/*
 * Sets up the board of trophies: its fields, its sizes and its order.
 */
#include "game/features/leaderboards/api/LeaderboardDefinition.h"

#include <tuple>

#include "engine/types/TypeDescription.h"

namespace {

std::partial_ordering compareTrophies(const TrophyRowData& x, const TrophyRowData& y) {
    // The sides are swapped so that the better row compares as less: 120 trophies against 100
    // compares 100 with 120. The tiebreaker counts only between equal trophies, and wins and
    // losses never do.
    return std::tie(y.trophies, y.tiebreaker) <=> std::tie(x.trophies, x.tiebreaker);
}

}  // namespace

void TrophyRowData::describe(TypeDescription<TrophyRowData>& type) {
    type.field("trophies", &TrophyRowData::trophies)
        .field("wins", &TrophyRowData::wins)
        .field("losses", &TrophyRowData::losses)
        .field("tiebreaker", &TrophyRowData::tiebreaker);
}

TrophyLeaderboardDefinition::TrophyLeaderboardDefinition()
    : LeaderboardDefinition{.id = "TROPHY",
                            .numTopEntries = 100,
                            .numEntriesAbove = 50,
                            .numEntriesBelow = 50,
                            .descendingComparer = compareTrophies} {}
