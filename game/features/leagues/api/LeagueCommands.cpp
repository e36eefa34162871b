/*
 * Ties the members of the league commands' parameters and results to the field names under which
 * they are described.
 */
#include "game/features/leagues/api/LeagueCommands.h"

#include "engine/types/TypeDescription.h"

void GetLeagueLeaderboardParams::describe(TypeDescription<GetLeagueLeaderboardParams>& type) {
    type.field("leagueId", &GetLeagueLeaderboardParams::leagueId);
}

void GetLeagueLeaderboardResult::describe(TypeDescription<GetLeagueLeaderboardResult>& type) {
    type.field("leaderboard", &GetLeagueLeaderboardResult::leaderboard);
}

// Only the parameters are described here, as this command answers with Empty.
void SetLeagueProgressDebugParams::describe(TypeDescription<SetLeagueProgressDebugParams>& type) {
    type.field("coinsEarned", &SetLeagueProgressDebugParams::coinsEarned)
        .field("gamesPlayed", &SetLeagueProgressDebugParams::gamesPlayed);
}
