// Asking for a cup's standings, figures and prizes.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/types/Described.h"
#include "game/features/cup/api/CorvaneCupLeaderboard.h"
#include "game/features/cup/api/CorvaneCupRewardSummary.h"
#include "game/online/models/BagRewardPreview.h"
#include "game/online/net/ClientCommand.h"

// Names one player in one cup instance. The instance id is a different id from the corvaneCupId
// that the reward requests take; a CorvaneCupEntry holds both.
struct CupPlayerParams {
    static void describe(TypeDescription<CupPlayerParams>& type);
    std::string corvaneCupInstanceId;
    std::string userId;
};

// Each row comes once; the six lists are user ids.
struct GetCorvaneCupLeaderboardResult {
    static void describe(TypeDescription<GetCorvaneCupLeaderboardResult>& type);
    // The rows that the id lists refer to by userId. A player who leads two standings has one row
    // here and his id in two lists, so building a CorvaneCupLeaderboard means looking up the row
    // for each id.
    std::vector<CorvaneCupLeaderboard::Entry> entries;
    std::vector<std::string> topCorvaneCupPlayers;
    std::vector<std::string> userLocalCorvaneCupPlayers;
    std::vector<std::string> topTournamentPlayers;
    std::vector<std::string> userLocalTournamentPlayers;
    std::vector<std::string> topBattlePlayers;
    std::vector<std::string> userLocalBattlePlayers;
};
struct GetCorvaneCupLeaderboardCommand
    : ClientCommand<CupPlayerParams, GetCorvaneCupLeaderboardResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct GetCorvaneCupTournamentTrophiesResult {
    static void describe(TypeDescription<GetCorvaneCupTournamentTrophiesResult>& type);
    std::string corvaneCupId;
    // None is a state of its own: test it before use. A default result, which the content falls
    // back on when the request fails, has none here.
    std::optional<int> corvaneCupTournamentRank;
    // The braces give the enum its zero value, so a default result holds no indeterminate bracket.
    CorvaneCupBracket bracket{};
    std::optional<int> corvaneCupTournamentScore;
    // One element becomes one line under the opened row. An empty list turns on the content's
    // "empty" look.
    std::vector<CorvaneCupLeaderboard::Entry::TournamentEntry> tournamentEntries;
};
struct GetCorvaneCupTournamentTrophiesCommand
    : ClientCommand<CupPlayerParams, GetCorvaneCupTournamentTrophiesResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

// The content shows a default result when the request fails, so the figures need start values that
// can be displayed: with these the labels read as zeros.
struct GetCorvaneCupBattleTrophiesResult {
    static void describe(TypeDescription<GetCorvaneCupBattleTrophiesResult>& type);
    std::string corvaneCupId;
    std::optional<int> corvaneCupBattleRank;
    CorvaneCupBracket bracket{};
    std::optional<int> corvaneCupBattleScore;
    // The finishes and the tiebreaker are 64 bits wide, while totalBattles is an int; keep the
    // width when copying them.
    std::int64_t firstPlaceFinishes = 0;
    std::int64_t topTenFinishes = 0;
    double avgCCPoints = 0;
    std::int64_t tiebreakerScore = 0;
    double avgFinishPosition = 0;
    double avgBattlesPerDay = 0;
    double avgScore = 0;
    // Unlike the counts above this may be none, and showBattles turns none into 0 before
    // formatting it.
    std::optional<int> totalBattles;
};
struct GetCorvaneCupBattleTrophiesCommand
    : ClientCommand<CupPlayerParams, GetCorvaneCupBattleTrophiesResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

// Asks by cup and bracket. There is no user id, so the parameters do not say for which player the
// prizes are wanted.
struct GetCorvaneCupRewardsParams {
    static void describe(TypeDescription<GetCorvaneCupRewardsParams>& type);
    std::string corvaneCupId;
    CorvaneCupBracket bracket{};
};
struct GetCorvaneCupRewardsResult {
    static void describe(TypeDescription<GetCorvaneCupRewardsResult>& type);
    BagRewardPreview bagRewardPreview{};
    std::string rewardTableHash;
};
struct GetCorvaneCupRewardsCommand
    : ClientCommand<GetCorvaneCupRewardsParams, GetCorvaneCupRewardsResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

// Needs no bracket, because the maps in the answer are keyed by bracket.
struct GetCorvaneCupRewardSummaryParams {
    static void describe(TypeDescription<GetCorvaneCupRewardSummaryParams>& type);
    std::string corvaneCupId;
};
struct GetCorvaneCupRewardSummaryResult {
    static void describe(TypeDescription<GetCorvaneCupRewardSummaryResult>& type);
    CorvaneCupRewardSummary rewardSummary{};
};
struct GetCorvaneCupRewardSummaryCommand
    : ClientCommand<GetCorvaneCupRewardSummaryParams, GetCorvaneCupRewardSummaryResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

// These two are for developers.
struct EndCorvaneCupCommand : ClientCommand<Empty> {
    using ClientCommand::ClientCommand;
};

// Either rank may be none, so a request can carry one, both or neither. There is no member for the
// overall standing.
struct SetCorvaneCupRanksParams {
    static void describe(TypeDescription<SetCorvaneCupRanksParams>& type);
    std::optional<int> tourRank;
    std::optional<int> battleRank;
};
struct SetCorvaneCupRanksCommand : ClientCommand<SetCorvaneCupRanksParams, Empty, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};
