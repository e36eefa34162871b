/*
 * Ties the text names of fields to the members of the records that the cup's commands send and
 * receive. Each describe hands its pairs of name and member pointer to the TypeDescription it is
 * given and touches no record itself. The compiler checks the member pointers but not the spelling
 * of the names, and it accepts a chain that leaves a member out. A new member therefore needs a
 * line here as well as in its struct.
 */
#include "game/features/cup/api/CupCommands.h"

#include "engine/types/TypeDescription.h"

// The leaderboard command and both trophy commands take this record, so a change of a name here
// changes three requests at once.
void CupPlayerParams::describe(TypeDescription<CupPlayerParams>& type) {
    type.field("corvaneCupInstanceId", &CupPlayerParams::corvaneCupInstanceId)
        .field("userId", &CupPlayerParams::userId);
}

// The lists carry ids alone, so they depend on entries: without its rows no rank or score could be
// found for an id.
void GetCorvaneCupLeaderboardResult::describe(TypeDescription<GetCorvaneCupLeaderboardResult>& type) {
    type.field("entries", &GetCorvaneCupLeaderboardResult::entries)
        .field("topCorvaneCupPlayers", &GetCorvaneCupLeaderboardResult::topCorvaneCupPlayers)
        .field("userLocalCorvaneCupPlayers", &GetCorvaneCupLeaderboardResult::userLocalCorvaneCupPlayers)
        .field("topTournamentPlayers", &GetCorvaneCupLeaderboardResult::topTournamentPlayers)
        .field("userLocalTournamentPlayers", &GetCorvaneCupLeaderboardResult::userLocalTournamentPlayers)
        .field("topBattlePlayers", &GetCorvaneCupLeaderboardResult::topBattlePlayers)
        .field("userLocalBattlePlayers", &GetCorvaneCupLeaderboardResult::userLocalBattlePlayers);
}

// Rank and score are bound as optionals, so having none stays different from having zero.
void GetCorvaneCupTournamentTrophiesResult::describe(TypeDescription<GetCorvaneCupTournamentTrophiesResult>& type) {
    type.field("corvaneCupId", &GetCorvaneCupTournamentTrophiesResult::corvaneCupId)
        .field("corvaneCupTournamentRank", &GetCorvaneCupTournamentTrophiesResult::corvaneCupTournamentRank)
        .field("bracket", &GetCorvaneCupTournamentTrophiesResult::bracket)
        .field("corvaneCupTournamentScore", &GetCorvaneCupTournamentTrophiesResult::corvaneCupTournamentScore)
        .field("tournamentEntries", &GetCorvaneCupTournamentTrophiesResult::tournamentEntries);
}

// Counts are integers and averages doubles. totalBattles is an optional like rank and score, so
// whoever reads it must choose what to show for none.
void GetCorvaneCupBattleTrophiesResult::describe(TypeDescription<GetCorvaneCupBattleTrophiesResult>& type) {
    type.field("corvaneCupId", &GetCorvaneCupBattleTrophiesResult::corvaneCupId)
        .field("corvaneCupBattleRank", &GetCorvaneCupBattleTrophiesResult::corvaneCupBattleRank)
        .field("bracket", &GetCorvaneCupBattleTrophiesResult::bracket)
        .field("corvaneCupBattleScore", &GetCorvaneCupBattleTrophiesResult::corvaneCupBattleScore)
        .field("firstPlaceFinishes", &GetCorvaneCupBattleTrophiesResult::firstPlaceFinishes)
        .field("topTenFinishes", &GetCorvaneCupBattleTrophiesResult::topTenFinishes)
        .field("avgCCPoints", &GetCorvaneCupBattleTrophiesResult::avgCCPoints)
        .field("tiebreakerScore", &GetCorvaneCupBattleTrophiesResult::tiebreakerScore)
        .field("avgFinishPosition", &GetCorvaneCupBattleTrophiesResult::avgFinishPosition)
        .field("avgBattlesPerDay", &GetCorvaneCupBattleTrophiesResult::avgBattlesPerDay)
        .field("avgScore", &GetCorvaneCupBattleTrophiesResult::avgScore)
        .field("totalBattles", &GetCorvaneCupBattleTrophiesResult::totalBattles);
}

void GetCorvaneCupRewardsParams::describe(TypeDescription<GetCorvaneCupRewardsParams>& type) {
    type.field("corvaneCupId", &GetCorvaneCupRewardsParams::corvaneCupId)
        .field("bracket", &GetCorvaneCupRewardsParams::bracket);
}

void GetCorvaneCupRewardsResult::describe(TypeDescription<GetCorvaneCupRewardsResult>& type) {
    type.field("bagRewardPreview", &GetCorvaneCupRewardsResult::bagRewardPreview)
        .field("rewardTableHash", &GetCorvaneCupRewardsResult::rewardTableHash);
}

void GetCorvaneCupRewardSummaryParams::describe(TypeDescription<GetCorvaneCupRewardSummaryParams>& type) {
    type.field("corvaneCupId", &GetCorvaneCupRewardSummaryParams::corvaneCupId);
}

// The summary sits in a field of its own, so its three maps lie one level below the result and not
// directly in it.
void GetCorvaneCupRewardSummaryResult::describe(TypeDescription<GetCorvaneCupRewardSummaryResult>& type) {
    type.field("rewardSummary", &GetCorvaneCupRewardSummaryResult::rewardSummary);
}

// Both members are optionals, so a request can hold one rank without the other.
void SetCorvaneCupRanksParams::describe(TypeDescription<SetCorvaneCupRanksParams>& type) {
    type.field("tourRank", &SetCorvaneCupRanksParams::tourRank)
        .field("battleRank", &SetCorvaneCupRanksParams::battleRank);
}
