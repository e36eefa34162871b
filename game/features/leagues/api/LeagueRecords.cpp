// Divisions, the player's leagues, and their standings.
#include <tuple>

#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/features/leagues/api/LeaderboardTrackingInfo.h"
#include "game/features/leagues/api/LeagueDivisionDefn.h"
#include "game/features/leagues/api/LeagueLeaderboard.h"
#include "game/features/leagues/api/LeagueUserData.h"

// Describes the league records field by field, builds the text keys for the names of divisions,
// and defines the order of the standings. Fields are described under the names of their members,
// so renaming a member doesn't by itself change the described name, which is a separate string.
void LeagueUserData::describe(TypeDescription<LeagueUserData>& type) {
    type.field("currentLeague", &LeagueUserData::currentLeague)
        .field("previousLeagues", &LeagueUserData::previousLeagues)
        .field("maxDivisionIdReached", &LeagueUserData::maxDivisionIdReached);
}

void LeagueUserData::Entry::describe(TypeDescription<Entry>& type) {
    type.field("leagueId", &Entry::leagueId)
        .field("startDate", &Entry::startDate)
        .field("endTime", &Entry::endTime)
        .field("divisionId", &Entry::divisionId)
        .field("progression", &Entry::progression);
}

void LeagueDivisionDefn::describe(TypeDescription<LeagueDivisionDefn>& type) {
    using Record = LeagueDivisionDefn;
    type.field("id", &Record::id)
        .field("divisionType", &Record::divisionType)
        .field("maxParticipants", &Record::maxParticipants)
        .field("promotionPercent", &Record::promotionPercent)
        .field("relegationPercent", &Record::relegationPercent)
        .field("bonusCardPrct", &Record::bonusCardPrct)
        .field("ticketCapacity", &Record::ticketCapacity)
        .field("rewards", &Record::rewards);
}

void LeagueDivisionDefn::RewardDefn::describe(TypeDescription<RewardDefn>& type) {
    type.field("max", &RewardDefn::max).field("bagType", &RewardDefn::bagType);
}

// The key depends on the type alone, so divisions of the same type share this name. A new
// enumerator needs a text under its own name.
std::string LeagueDivisionDefn::getDivisionTypeName() const { return localized("leagues." + enumName(divisionType)); }
std::string LeagueDivisionDefn::getDivisionName() const {
    // The id follows the type's name without a separator, so id 4 gives a key that ends in 4, and
    // each division needs its own text.
    return localized("leagues." + enumName(divisionType) + std::to_string(id));
}

void LeagueLeaderboardEntry::describe(TypeDescription<LeagueLeaderboardEntry>& type) {
    using Record = LeagueLeaderboardEntry;
    type.field("userId", &Record::userId)
        .field("coins", &Record::coins)
        .field("gamesPlayed", &Record::gamesPlayed, jsonName("games"))
        .field("tiebreaker", &Record::tiebreaker);
}

void LeagueLeaderboard::describe(TypeDescription<LeagueLeaderboard>& type) {
    using Record = LeagueLeaderboard;
    type.field("leagueId", &Record::leagueId)
        .field("divisionId", &Record::divisionId)
        .field("entries", &Record::entries)
        .field("maxPromotionIndex", &Record::maxPromotionIndex)
        .field("minRelegationIndex", &Record::minRelegationIndex);
}

bool LeagueLeaderboardEntry::DESCENDING_SORT(const LeagueLeaderboardEntry& a, const LeagueLeaderboardEntry& b) {
    // Coins and games stand on swapped sides, so the larger value comes first, while the
    // tiebreaker keeps its side and the smaller one wins. If both have 100 coins and 5 games, with
    // tiebreakers 1 for a and 2 for b, the first two are equal, 1 < 2 holds and a ranks first.
    // Entries equal in all three don't rank before each other, as sorting requires.
    return std::tie(b.coins, b.gamesPlayed, a.tiebreaker) < std::tie(a.coins, a.gamesPlayed, b.tiebreaker);
}
