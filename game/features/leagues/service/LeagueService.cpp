/*
 * Answers questions about leagues and divisions from the user's data and the game data, and asks
 * the server for standings. Server updates replace the user's league data as a whole, so the
 * lookups read it afresh on each call. Divisions are looked up by id in the current game data, and
 * an unknown one yields null, -1 or an empty result instead of an exception. Former ranks are
 * worked out from a board, without the server.
 */
#include "game/features/leagues/service/LeagueService.h"

#include "engine/graphics/Sprite.h"
#include "engine/scene/Resources.h"
#include "game/features/leagues/api/LeagueCommands.h"
#include "game/features/leagues/api/LeagueTopic.h"
#include "game/features/leagues/api/LeagueUserData.h"
#include "game/online/CommandResults.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/SidebandData.h"
#include "game/online/models/User.h"

LeagueService::LeagueService() {
    onSideband(&SidebandData::leagueUserData, [](User& user, const auto& league) { user.leagueUserData = league; });
    onPush<LeagueTopic, LeagueProcessingCompletedMessage>([this](const auto&) { initialProcessing.resolve(); });
}

static std::string currentLeagueId() {
    const auto& league = currentUser()->leagueUserData->currentLeague;
    return league ? league->leagueId : "";
}

Promise<std::shared_ptr<LeagueLeaderboard>> LeagueService::getLeagueLeaderboard(const std::string& leagueId) {
    using Board = std::shared_ptr<LeagueLeaderboard>;
    // Noted before the request, because its answer may already have changed the current league by
    // the time it is handled.
    const bool wasCurrent = leagueId == currentLeagueId();
    return runCommand(GetLeagueLeaderboardCommand({leagueId}))
        .then(*this, [this, leagueId, wasCurrent](const GetLeagueLeaderboardResult& answer) {
            if (answer.leaderboard) return Promise<Board>::resolved(answer.leaderboard);
            // After a long absence the server tells of the new league only with this answer.
            if (wasCurrent && currentLeagueId() != leagueId) return getLeagueLeaderboard(currentLeagueId());
            throw Exception("The server has no standings of league " + leagueId);
        });
}

Promise<> LeagueService::initialLeagueProcessingCompletedPromise() const { return initialProcessing; }

// Returns a copy, which is empty while there is no game data.
std::vector<LeagueService::Division> LeagueService::getLeagueDivisions() const {
    const auto data = currentGameData();
    return data ? data->leagueDivisions : std::vector<Division>();
}

LeagueService::Division LeagueService::getDivisionById(int divisionId) const {
    const std::vector<Division> divisions = getLeagueDivisions();
    return firstWhere(divisions, &LeagueDivisionDefn::id, divisionId);
}

// Compares ids and not pointers, so a division object from earlier game data is still found. Null
// or unknown divisions give -1.
int LeagueService::getDivisionIndex(const Division& divisionDefn) const {
    const std::vector<Division> divisions = getLeagueDivisions();
    const auto found =
        divisionDefn ? std::ranges::find(divisions, divisionDefn->id, &LeagueDivisionDefn::id) : divisions.end();
    return found == divisions.end() ? -1 : static_cast<int>(found - divisions.begin());
}

DivisionType LeagueService::getMaxEligibleDivision() const {
    const Division division = getDivisionById(currentUser()->leagueUserData->maxDivisionIdReached);
    return division ? division->divisionType : DivisionType::Amateur;
}

std::shared_ptr<Sprite> LeagueService::getDivisionSprite(int division) const {
    return resources().load<Sprite>("Images/divisions/division_" + std::to_string(division));
}

// Each band's max is a number of places, not a last rank: bands of 1, 2 and 5 cover rank 1, ranks
// 2 to 3 and ranks 4 to 8. Ranks past the last band are absent from the map.
OrderedMap<int, BagType> LeagueService::getMysteryBagsForRanks(int divisionId) const {
    OrderedMap<int, BagType> bags;
    const Division division = getDivisionById(divisionId);
    if (!division) return bags;
    int rank = 0, limit = 0;
    for (const auto& band : division->rewards)
        for (limit += band.max; rank < limit;) bags.set(++rank, band.bagType);
    return bags;
}

// Takes the gains off a copy of the player's entry and counts who would have been ahead. With 300,
// 250 and 200 coins on the board, a player at 250 who gained 100 had 150, so two were ahead and he
// was third. The others are taken at their present scores.
int LeagueService::calculatePreviousRank(const LeagueLeaderboard& leagueLeaderboard, const std::string& userId,
                                         int coinsAdded, int gamesPlayed) const {
    const auto* const own = firstWhere(leagueLeaderboard.entries, &LeagueLeaderboardEntry::userId, userId);
    if (!own) throw Exception("userId not found in league leaderboard");
    LeagueLeaderboardEntry before = *own;
    before.coins -= coinsAdded;
    before.gamesPlayed -= gamesPlayed;
    const auto wasAhead = [&](const auto& other) {
        // His own entry is skipped by address, which is why the lambda must take its argument by
        // reference. On a full tie the other counts as ahead.
        return &other != own && !LeagueLeaderboardEntry::DESCENDING_SORT(before, other);
    };
    return 1 + static_cast<int>(std::ranges::count_if(leagueLeaderboard.entries, wasAhead));
}
