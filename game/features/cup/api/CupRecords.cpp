// The standings, figures and prizes of the Corvane Cup.
#include "engine/types/TypeDescription.h"
#include "game/features/cup/api/CorvaneCupLeaderboard.h"
#include "game/features/cup/api/CorvaneCupRewardSummary.h"
#include "game/features/cup/api/TrophyStats.h"

// The lists go in pairs by standing, the leaders and then the rows around the player. Here they
// hold whole Entry rows, while GetCorvaneCupLeaderboardResult uses the same six names for lists of
// user ids, so the two descriptions cannot stand in for each other.
void CorvaneCupLeaderboard::describe(TypeDescription<CorvaneCupLeaderboard>& type) {
    using Record = CorvaneCupLeaderboard;
    type.field("topCorvaneCupPlayers", &Record::topCorvaneCupPlayers)
        .field("userLocalCorvaneCupPlayers", &Record::userLocalCorvaneCupPlayers)
        .field("topTournamentPlayers", &Record::topTournamentPlayers)
        .field("userLocalTournamentPlayers", &Record::userLocalTournamentPlayers)
        .field("topBattlePlayers", &Record::topBattlePlayers)
        .field("userLocalBattlePlayers", &Record::userLocalBattlePlayers);
}

// Ranks and scores stay optionals here. A CorvaneCupEntry, as placeIn reads it, has plain numbers
// instead, and there a rank of 0 means no place; convert between the two with care.
void CorvaneCupLeaderboard::Entry::describe(TypeDescription<Entry>& type) {
    type.field("userId", &Entry::userId)
        .field("corvaneCupRank", &Entry::corvaneCupRank)
        .field("tournamentRank", &Entry::tournamentRank)
        .field("battleRank", &Entry::battleRank)
        .field("corvaneCupScore", &Entry::corvaneCupScore)
        .field("tournamentScore", &Entry::tournamentScore)
        .field("battleScore", &Entry::battleScore);
}

// Entry has no member of this type and merely encloses its name. The records themselves come in
// the tournament trophies result, so a change here changes the answer to that command.
void CorvaneCupLeaderboard::Entry::TournamentEntry::describe(TypeDescription<TournamentEntry>& type) {
    using Record = TournamentEntry;
    // displayName is not plain text: showTournaments passes it through
    // LocManager::getStringFromJson before showing it.
    type.field("tournamentId", &Record::tournamentId)
        .field("stageIndex", &Record::stageIndex)
        .field("rank", &Record::rank)
        .field("tournamentScore", &Record::tournamentScore)
        .field("tiebreakerPoints", &Record::tiebreakerPoints)
        .field("name", &Record::name)
        .field("displayName", &Record::displayName)
        .field("imageUrl", &Record::imageUrl)
        .field("numStages", &Record::numStages)
        .field("tournamentCorvaneCupPoints", &Record::tournamentCorvaneCupPoints);
}

// Close to the battle trophies result but not the same: this has the appearances in rounds, lacks
// rank, score and bracket, and keeps totalBattles as a plain int that is 0 by default.
void BattleTrophyStats::describe(TypeDescription<BattleTrophyStats>& type) {
    using Record = BattleTrophyStats;
    type.field("firstPlaceFinishes", &Record::firstPlaceFinishes)
        .field("topTenFinishes", &Record::topTenFinishes)
        .field("finalRoundAppearances", &Record::finalRoundAppearances)
        .field("secondRoundAppearances", &Record::secondRoundAppearances)
        .field("avgFinishPosition", &Record::avgFinishPosition)
        .field("avgBattlesPerDay", &Record::avgBattlesPerDay)
        .field("avgScore", &Record::avgScore)
        .field("totalBattles", &Record::totalBattles);
}

// The ending screen reads firstPlaceFinishes, avgFinishPosition and avgScore through one generic
// lambda from this record and from BattleTrophyStats, so those members must keep the same names in
// both.
void TournamentTrophyStats::describe(TypeDescription<TournamentTrophyStats>& type) {
    using Record = TournamentTrophyStats;
    type.field("totalTournaments", &Record::totalTournaments)
        .field("firstPlaceFinishes", &Record::firstPlaceFinishes)
        .field("avgFinishPosition", &Record::avgFinishPosition)
        .field("avgScore", &Record::avgScore)
        .field("cupPointsEarned", &Record::cupPointsEarned);
}

// cueBallPackIds is a plain list of ids, while cueBalls maps a string to an int, so the two cannot
// be merged or swapped.
void CorvaneCupRewardItem::describe(TypeDescription<CorvaneCupRewardItem>& type) {
    using Record = CorvaneCupRewardItem;
    type.field("virtualCurrency", &Record::virtualCurrency)
        .field("premiumCurrency", &Record::premiumCurrency)
        .field("cueBagType", &Record::cueBagType)
        .field("cueTier", &Record::cueTier)
        .field("cueBallPackIds", &Record::cueBallPackIds)
        .field("cueBalls", &Record::cueBalls);
}

// The values of all three maps are CorvaneCupRewardItem, so a field added to that description
// reaches each standing's prizes at once.
void CorvaneCupRewardSummary::describe(TypeDescription<CorvaneCupRewardSummary>& type) {
    type.field("topCorvaneCupRewards", &CorvaneCupRewardSummary::topCorvaneCupRewards)
        .field("topTournamentCupRewards", &CorvaneCupRewardSummary::topTournamentCupRewards)
        .field("topBattleCupRewards", &CorvaneCupRewardSummary::topBattleCupRewards);
}
