// The standings of a league, and the developer's way to climb them.
#pragma once
#include <memory>
#include <string>

#include "engine/types/Described.h"
#include "game/features/leagues/api/LeagueLeaderboard.h"
#include "game/online/net/ClientCommand.h"

// Defines two concurrent client commands with their parameters and results: one fetches the
// standings of a league, the other sends coins and games to add progress. The describe functions
// list the fields, so a new member needs an entry there too.
struct GetLeagueLeaderboardParams {
    static void describe(TypeDescription<GetLeagueLeaderboardParams>& type);
    std::string leagueId;
};
struct GetLeagueLeaderboardResult {
    static void describe(TypeDescription<GetLeagueLeaderboardResult>& type);
    // Null until an answer has filled it.
    std::shared_ptr<LeagueLeaderboard> leaderboard;
};
struct GetLeagueLeaderboardCommand
    : ClientCommand<GetLeagueLeaderboardParams, GetLeagueLeaderboardResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct SetLeagueProgressDebugParams {
    static void describe(TypeDescription<SetLeagueProgressDebugParams>& type);
    int coinsEarned = 0;
    int gamesPlayed = 0;
};
// The answer carries no standings, so they have to be fetched again to see the effect.
struct SetLeagueProgressDebugCommand : ClientCommand<SetLeagueProgressDebugParams, Empty, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};
