// Entering tournaments, and asking for their prizes and standings.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/types/Described.h"
#include "game/core/errors/ServiceException.h"
#include "game/features/leaderboards/api/LeaderboardSpan.h"
#include "game/features/match/api/MatchInfo.h"
#include "game/features/tournaments/api/TournamentInfo.h"
#include "game/features/tournaments/api/TournamentLeaderboard.h"
#include "game/online/net/ClientCommand.h"

// What a player enters with. The defaults stand for stage 0, replay 0 and no ticket, and
// `division{}` is the enum's zero value, so a caller has to set the division he means.
struct PlayTournamentParams {
    static void describe(TypeDescription<PlayTournamentParams>& type);
    std::string tournamentId;
    DivisionType division{};
    int stageIndex = 0;
    int replayNumber = 0;
    bool useTicket = false;
};
// `tournamentInstanceId` is a different key from the `tournamentId` that was sent; the standings
// are asked for by the instance. `matchInfo` is null until it is filled in, so look at `exception`
// before following it.
struct PlayTournamentAnswer {
    static void describe(TypeDescription<PlayTournamentAnswer>& type);
    std::string tournamentInstanceId;
    std::shared_ptr<MatchInfo> matchInfo;
    std::optional<ServiceException> exception;
};
// Names no `CommandKind` and so takes the default of `ClientCommand`, as rejoining does; the other
// six commands ask for `concurrent`. The inherited constructors let it be built just as its base
// is.
struct PlayTournamentCommand : ClientCommand<PlayTournamentParams, PlayTournamentAnswer> {
    using ClientCommand::ClientCommand;
};

struct TournamentIdParams {
    static void describe(TypeDescription<TournamentIdParams>& type);
    std::string tournamentId;
};

// Buys a player who was cut back in.
struct RejoinTournamentResult {
    static void describe(TypeDescription<RejoinTournamentResult>& type);
    // Empty when no error was reported, which is the only sign of success this result has.
    std::optional<ServiceException> exception;
};
struct RejoinTournamentCommand : ClientCommand<TournamentIdParams, RejoinTournamentResult> {
    using ClientCommand::ClientCommand;
};

// Starts as false, so a result that was never filled in reads as a failure. Unlike rejoining, it
// carries no exception to give the reason.
struct ForfeitTournamentMatchResult {
    static void describe(TypeDescription<ForfeitTournamentMatchResult>& type);
    bool success = false;
};
struct ForfeitTournamentMatchCommand
    : ClientCommand<TournamentIdParams, ForfeitTournamentMatchResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

// The pointer is null until an answer fills it, and there is no exception field beside it to say
// why.
struct GetTournamentInfoResult {
    static void describe(TypeDescription<GetTournamentInfoResult>& type);
    std::shared_ptr<TournamentInfo> tournamentInfo;
};
struct GetTournamentInfoCommand : ClientCommand<TournamentIdParams, GetTournamentInfoResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

// Brings the tournament's whole config item, not a list of prizes, so the caller picks the rewards
// out of it.
struct GetTournamentRewardsResult {
    static void describe(TypeDescription<GetTournamentRewardsResult>& type);
    std::shared_ptr<TournamentConfigItem> tournamentConfig;
};
struct GetTournamentRewardsCommand
    : ClientCommand<TournamentIdParams, GetTournamentRewardsResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct GetTournamentLeaderboardParams {
    static void describe(TypeDescription<GetTournamentLeaderboardParams>& type);
    std::string tournamentInstanceId;
    // Empty is not the same as 0, which is a stage index of its own.
    std::optional<int> stageIndex;
};
struct GetTournamentLeaderboardResult {
    static void describe(TypeDescription<GetTournamentLeaderboardResult>& type);
    std::shared_ptr<TournamentLeaderboard> leaderboard;
};
struct GetTournamentLeaderboardCommand
    : ClientCommand<GetTournamentLeaderboardParams, GetTournamentLeaderboardResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

// Asks about several instances in one command, in place of one command for each.
struct GetLatestTournamentEntriesParams {
    static void describe(TypeDescription<GetLatestTournamentEntriesParams>& type);
    std::vector<std::string> tournamentInstanceIds;
};
// An instance can be in the map with an empty entry, so finding the key does not yet mean there is
// an entry to read.
struct GetLatestTournamentEntriesResult {
    static void describe(TypeDescription<GetLatestTournamentEntriesResult>& type);
    std::optional<ServiceException> exception;
    OrderedMap<std::string, std::optional<TournamentLeaderboard::Entry>> tournamentEntries;  // by instance
};
struct GetLatestTournamentEntriesCommand
    : ClientCommand<GetLatestTournamentEntriesParams, GetLatestTournamentEntriesResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct GetGlobalTournamentLeaderboardParams {
    static void describe(TypeDescription<GetGlobalTournamentLeaderboardParams>& type);
    LeaderboardSpan leaderboardSpan{};
};
// Two separate lists of the same row type; each row carries its own rank, so the position in a
// list need not be taken for it.
struct GetGlobalTournamentLeaderboardResult {
    static void describe(TypeDescription<GetGlobalTournamentLeaderboardResult>& type);
    std::vector<TournamentLeaderboardEntry> topPlayers;
    std::vector<TournamentLeaderboardEntry> userLocalPlayers;
};
struct GetGlobalTournamentLeaderboardCommand
    : ClientCommand<GetGlobalTournamentLeaderboardParams, GetGlobalTournamentLeaderboardResult,
                    CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};
