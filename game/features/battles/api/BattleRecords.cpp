// Scheduled battles, the player's entries, and their standings.
#include "engine/types/TypeDescription.h"
#include "game/core/collections/Collections.h"
#include "game/features/battles/api/BattleInfo.h"
#include "game/features/battles/api/BattleLeaderboardEntry.h"
#include "game/features/battles/api/BattleStageLeaderboard.h"
#include "game/features/battles/api/BattleUserData.h"
#include "game/online/models/RecordHelpers.h"

namespace {

using Stats = BattleUserData::BattleDivisionStats;

// Adds up how often he finished in places 1 to worstRank, both included. With counts of 2 for
// place 1, 1 for place 3 and 4 for place 30, a limit of 25 gives 3 and a limit of 1 gives 2.
int finishesWithin(const Stats& stats, int worstRank) {
    int count = 0;
    // Ranks below 1 are no places and are passed over here, though finishes below does count them.
    for (const auto& [rank, times] : stats.finalRankCounts)
        if (rank >= 1 && rank <= worstRank) count += times;
    return count;
}

// Sums the counts over all ranks; in the example above that is 7.
int finishes(const Stats& stats) { return sumOf(stats.finalRankCounts, std::identity()); }

}  // namespace

void BattleInfo::describe(TypeDescription<BattleInfo>& type) {
    type.field("id", &BattleInfo::id)
        .field("config", &BattleInfo::config)
        .field("state", &BattleInfo::state)
        .field("chatChannelId", &BattleInfo::chatChannelId)
        .field("playerCount", &BattleInfo::playerCount);
}

// Active and completed entries are kept apart from stats: the totals below read stats, and only
// the count for one division adds active entries to it.
void BattleUserData::describe(TypeDescription<BattleUserData>& type) {
    type.field("activeEntries", &BattleUserData::activeEntries)
        .field("completedEntries", &BattleUserData::completedEntries)
        .field("modeUnlocked", &BattleUserData::modeUnlocked)
        .field("realMoneyTokens", &BattleUserData::realMoneyTokens)
        .field("stats", &BattleUserData::stats);
}

// This record's presence in an entry is what marks the battle as running; see runningBattleId.
void BattleUserData::ActiveMatchData::describe(TypeDescription<ActiveMatchData>& type) {
    type.field("matchToken", &ActiveMatchData::matchToken)
        .field("consumedCueBallStageIndex", &ActiveMatchData::consumedCueBallStageIndex)
        .field("consumedCueBallId", &ActiveMatchData::consumedCueBallId);
}

// Analytics count reachedFinalRound over the completed entries, while getFinalRoundsReached reads
// the counter in the stats.
void BattleUserData::BattleEntry::describe(TypeDescription<BattleEntry>& type) {
    type.field("battleId", &BattleEntry::battleId)
        .field("battleMatchId", &BattleEntry::battleMatchId)
        .field("division", &BattleEntry::division)
        .field("startTime", &BattleEntry::startTime)
        .field("rewardDefnId", &BattleEntry::rewardDefnId)
        .field("activeMatch", &BattleEntry::activeMatch)
        .field("rank", &BattleEntry::rank)
        .field("reachedFinalRound", &BattleEntry::reachedFinalRound);
}

// One record for each division, and the totals below are sums over these records.
void BattleUserData::BattleDivisionStats::describe(TypeDescription<BattleDivisionStats>& type) {
    using Record = BattleDivisionStats;
    type.field("finalRankCounts", &Record::finalRankCounts)
        .field("finalRoundCount", &Record::finalRoundCount)
        .field("coinsWon", &Record::coinsWon)
        .field("attempts", &Record::attempts)
        .field("challengeHighScores", &Record::challengeHighScores);
}

// An entry can be active without a match, when he has joined but isn't playing, so the entry alone
// isn't enough. Should several have a match, the first in the map's order is returned; with none
// the result is empty.
std::optional<std::string> BattleUserData::runningBattleId() const {
    for (const auto& [id, entry] : activeEntries)
        if (entry.activeMatch) return id;
    return std::nullopt;
}

// Tokens are told apart by price alone, so the answer doesn't depend on a battle or division.
bool BattleUserData::hasRealMoneyToken(float price) const { return holds(realMoneyTokens, price); }

// A win is a finish in place 1, in whichever division.
int BattleUserData::getTotalWins() const {
    return sumOf(stats, [](const Stats& each) { return finishesWithin(each, 1); });
}

// Place 25 itself counts, and so do the wins of getTotalWins, so this is never the smaller of the
// two.
int BattleUserData::getTotalWinsAbove25() const {
    return sumOf(stats, [](const Stats& each) { return finishesWithin(each, 25); });
}

// Reads the attempts counters and not finalRankCounts, on which the totals of wins and
// eliminations rest.
int BattleUserData::getCompletedCount() const { return sumOf(stats, &Stats::attempts); }

// Finished battles and those still open are added, as an open entry has no final rank yet. With 7
// finishes and 2 active entries in the division the result is 9.
int BattleUserData::getTotalAttemptedForDivision(DivisionType division) const {
    // The comparison gives true or false, which adds 1 or 0 to the sum; entries of other divisions
    // thus add nothing.
    return finishes(getOrDefault(stats, division)) +
           sumOf(activeEntries, [&](const BattleEntry& entry) { return entry.division == division; });
}

int BattleUserData::getFinalRoundsReached() const { return sumOf(stats, &Stats::finalRoundCount); }
// A finish without the final round counts as an elimination: 7 finishes with 3 final rounds make
// 4. This holds as long as a battle that raises finalRoundCount is also entered in
// finalRankCounts; otherwise the result comes out too low.
int BattleUserData::getTotalEliminations() const { return sumOf(stats, finishes) - getFinalRoundsReached(); }

// The board carries its own advancing limit, so a reader can tell who goes on without the battle's
// config.
void BattleStageLeaderboard::describe(TypeDescription<BattleStageLeaderboard>& type) {
    type.field("rows", &BattleStageLeaderboard::rows)
        .field("maxAdvancingRank", &BattleStageLeaderboard::maxAdvancingRank);
}

// Rows are matched to the player by userId, and rank may be empty, which analytics report as -1.
void BattleStageLeaderboard::Row::describe(TypeDescription<Row>& type) {
    type.field("userId", &Row::userId)
        .field("rank", &Row::rank)
        .field("points", &Row::points)
        .field("maxAttemptPoints", &Row::maxAttemptPoints)
        .field("attemptsCount", &Row::attemptsCount)
        .field("consecutiveStreak", &Row::consecutiveStreak)
        .field("maxConsecutiveStreak", &Row::maxConsecutiveStreak)
        .field("pocketedBallsCount", &Row::pocketedBallsCount)
        .field("targetsHitCount", &Row::targetsHitCount);
}

// Coins and rank make up the entry; socialInfo is optional and may be missing for a player.
void BattleLeaderboardEntry::describe(TypeDescription<BattleLeaderboardEntry>& type) {
    using Record = BattleLeaderboardEntry;
    type.field("userId", &Record::userId)
        .field("rank", &Record::rank)
        .field("coinsEarned", &Record::coinsEarned)
        .field("socialInfo", &Record::socialInfo);
}

// The names differ from those in GetBattleLeaderboardResult, which calls its lists topPlayers and
// userLocalPlayers.
void BattleLeaderboardResult::describe(TypeDescription<BattleLeaderboardResult>& type) {
    type.field("topEntries", &BattleLeaderboardResult::topEntries)
        .field("userLocalEntries", &BattleLeaderboardResult::userLocalEntries);
}
