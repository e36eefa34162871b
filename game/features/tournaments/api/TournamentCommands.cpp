/*
 * Describes the params and results of the tournament commands field by field, so that generic code
 * can reach their members by name. Each name is a string of its own beside a member pointer:
 * renaming a member breaks the build here, but leaves the string as it was. A member added to a
 * struct stays undescribed until it gets a line here.
 */
#include "game/features/tournaments/api/TournamentCommands.h"

#include "engine/types/TypeDescription.h"

void PlayTournamentParams::describe(TypeDescription<PlayTournamentParams>& type) {
    type.field("tournamentId", &PlayTournamentParams::tournamentId)
        .field("division", &PlayTournamentParams::division)
        .field("stageIndex", &PlayTournamentParams::stageIndex)
        .field("replayNumber", &PlayTournamentParams::replayNumber)
        .field("useTicket", &PlayTournamentParams::useTicket);
}

// The exception is a field like the others, so a refusal can come back as part of the answer.
void PlayTournamentAnswer::describe(TypeDescription<PlayTournamentAnswer>& type) {
    type.field("tournamentInstanceId", &PlayTournamentAnswer::tournamentInstanceId)
        .field("matchInfo", &PlayTournamentAnswer::matchInfo)
        .field("exception", &PlayTournamentAnswer::exception);
}

// Serves four commands at once: rejoining, forfeiting, and asking for the info and the rewards. A
// field added here goes into all of them.
void TournamentIdParams::describe(TypeDescription<TournamentIdParams>& type) {
    type.field("tournamentId", &TournamentIdParams::tournamentId);
}

// The exception is the whole result; nothing else tells how rejoining went.
void RejoinTournamentResult::describe(TypeDescription<RejoinTournamentResult>& type) {
    type.field("exception", &RejoinTournamentResult::exception);
}

void ForfeitTournamentMatchResult::describe(TypeDescription<ForfeitTournamentMatchResult>& type) {
    type.field("success", &ForfeitTournamentMatchResult::success);
}

void GetTournamentInfoResult::describe(TypeDescription<GetTournamentInfoResult>& type) {
    type.field("tournamentInfo", &GetTournamentInfoResult::tournamentInfo);
}

void GetTournamentRewardsResult::describe(TypeDescription<GetTournamentRewardsResult>& type) {
    type.field("tournamentConfig", &GetTournamentRewardsResult::tournamentConfig);
}

// Takes the instance id, which `PlayTournamentAnswer` also carries, and not the `tournamentId`
// that the play command is sent with.
void GetTournamentLeaderboardParams::describe(TypeDescription<GetTournamentLeaderboardParams>& type) {
    type.field("tournamentInstanceId", &GetTournamentLeaderboardParams::tournamentInstanceId)
        .field("stageIndex", &GetTournamentLeaderboardParams::stageIndex);
}

void GetTournamentLeaderboardResult::describe(TypeDescription<GetTournamentLeaderboardResult>& type) {
    type.field("leaderboard", &GetTournamentLeaderboardResult::leaderboard);
}

void GetLatestTournamentEntriesParams::describe(TypeDescription<GetLatestTournamentEntriesParams>& type) {
    type.field("tournamentInstanceIds", &GetLatestTournamentEntriesParams::tournamentInstanceIds);
}

// Each struct has its own `describe`, so the exception has to be listed again here; no common base
// supplies it.
void GetLatestTournamentEntriesResult::describe(TypeDescription<GetLatestTournamentEntriesResult>& type) {
    type.field("exception", &GetLatestTournamentEntriesResult::exception)
        .field("tournamentEntries", &GetLatestTournamentEntriesResult::tournamentEntries);
}

void GetGlobalTournamentLeaderboardParams::describe(TypeDescription<GetGlobalTournamentLeaderboardParams>& type) {
    type.field("leaderboardSpan", &GetGlobalTournamentLeaderboardParams::leaderboardSpan);
}

// Both lists hold the same row type, so swapping the two member pointers would compile and go
// unnoticed.
void GetGlobalTournamentLeaderboardResult::describe(TypeDescription<GetGlobalTournamentLeaderboardResult>& type) {
    type.field("topPlayers", &GetGlobalTournamentLeaderboardResult::topPlayers)
        .field("userLocalPlayers", &GetGlobalTournamentLeaderboardResult::userLocalPlayers);
}
