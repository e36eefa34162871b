// What the modals that tell of a league's results are opened with.
#pragma once
#include <memory>

#include "game/features/leagues/api/LeagueLeaderboard.h"
#include "game/features/leagues/api/LeagueUserData.h"

// TemplatePaths::StandingsModal
struct StandingsModalLoadData {
    LeagueUserData::Entry leagueUserDataEntry;
    std::shared_ptr<LeagueLeaderboard> leagueLeaderboard = {};  // fetched when there is none
    int previousRank = -1;                                      // none
    int coinsEarned = 0;                                        // since that rank
};

// TemplatePaths::LeagueEndResultsModal and DivisionsModal
struct DivisionChangeLoadData {
    int previousDivisionId = 0, newDivisionId = 0;
};
