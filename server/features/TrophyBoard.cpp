// The board of trophies: all persons who have played, and all computer players.
#include "engine/types/TypeDescription.h"
#include "game/features/leaderboards/api/LeaderboardCommands.h"
#include "game/features/leaderboards/api/LeaderboardDefinition.h"
#include "game/online/models/H2HUserData.h"
#include "server/catalogue/Population.h"
#include "server/core/Events.h"
#include "server/core/Routes.h"
#include "server/matches/Settlement.h"

namespace server {

namespace {

using Row = LeaderboardEntry<TrophyRowData>;
using Rows = std::vector<Row>;

// Range answers stop at this many rows. Around the caller half of it, 125, bounds each side, so
// with his own row that answer has at most 251.
constexpr std::int64_t mostRowsAtOnce = 250;
constexpr std::size_t mostFriends = 1000;

// So that the board needn't load every user. Who hasn't played has none.
struct TrophyScore {
    // The clean-up in forgetBlankScores names this kind in its SQL text, so the two must change
    // together.
    static constexpr const char* kind = "trophyScore";
    std::string id;
    TrophyRowData score;

    static void describe(TypeDescription<TrophyScore>& type) {
        type.field("id", &TrophyScore::id).field("score", &TrophyScore::score);
    }
};

// Serves persons and computer players alike, so that both are ranked by the same sums.
TrophyRowData scoreOf(const H2HUserData& played) {
    return {played.getAllTourTrophies(), played.getAllTourWins(), played.getAllTourLosses(), 0};
}

template<class E>
void noteScore(Transaction& tx, const E& event) {
    // A total of 0 writes nothing, and also leaves a score that is already stored as it is.
    // Otherwise the new score replaces the stored one, which is thus as old as his last login or
    // ended match.
    const TrophyRowData score = scoreOf(*event.user.h2hUserData);
    if (score.trophies + score.wins + score.losses > 0) tx.open<TrophyScore>(event.user.id).score = score;
}

// An earlier server kept one of everybody who had signed in.
void forgetBlankScores(Transaction& tx, const ServerStarted&) {
    // Matches the stored text itself: the three fields must stand side by side in this order,
    // without blanks, and with another field behind them. A score of 10 trophies doesn't match, as
    // its 0 doesn't follow the colon.
    tx.database().run(
        "DELETE FROM documents WHERE kind = 'trophyScore' AND json LIKE '%\"trophies\":0,\"wins\":0,\"losses\":0,%'");
}

void requireBoard(const std::string& id) { require(id == TrophyLeaderboardDefinition().id, "UNKNOWN_LEADERBOARD"); }

// With the caller, as he stands now.
Rows rankedWithCaller(Transaction& tx, Rows rows) {
    // His stored row may be older than his record, and in a list of friends he may have named
    // himself, so it goes before the fresh one is added.
    std::erase_if(rows, [&](const Row& row) { return row.userId == tx.userId(); });
    rows.push_back({0, tx.userId(), scoreOf(*tx.user().h2hUserData)});
    std::ranges::sort(rows, LeaderboardEntryComparer<TrophyRowData>{TrophyLeaderboardDefinition().descendingComparer});
    // Ranks run from 1 without gaps; rows with equal scores still get different ranks.
    for (int rank = 0; Row & row : rows) row.rank = ++rank;
    return rows;
}

// Builds the whole board anew for each request: persons from their stored scores, computer players
// from the matches that the population gives them, tour by tour from 1.
Rows everybody(Transaction& tx, const std::string& boardId) {
    requireBoard(boardId);
    const Population& population = tx.catalogue().population();
    Rows rows;
    for (const std::string& id : tx.idsOf(TrophyScore::kind))
        rows.push_back({0, id, need(tx.find<TrophyScore>(id)).score});
    for (int tour = 1; tour <= tx.catalogue().tourCount(); ++tour) {
        for (const std::string& id : population.idsOfTour(tour))
            rows.push_back({0, id, scoreOf(population.matchesOf(*population.find(id)))});
    }
    return rankedWithCaller(tx, std::move(rows));
}

// Needs rows that rankedWithCaller has made for this same user: the search result is used
// unchecked, and he is sure to be in those. The reference points into rows.
const Row& ownRow(Transaction& tx, const Rows& rows) { return *std::ranges::find(rows, tx.userId(), &Row::userId); }

RawLeaderboardEntry onTheWire(const Row& row) { return {row.rank, row.userId, {toJson(row.rowData)}}; }

// Both ends count. Of 3 rows, 2 to 10 gives ranks 2 and 3, while the size in the result stays 3; a
// last below first gives no entries.
LeaderboardEntriesResult between(const std::string& boardId, const Rows& rows, std::int64_t first, std::int64_t last) {
    LeaderboardEntriesResult result{boardId, {}, static_cast<int>(rows.size())};
    for (const Row& row : rows)
        if (row.rank >= first && row.rank <= last) result.entries.push_back(onTheWire(row));
    return result;
}

GetUserLeaderboardEntryResult own(Transaction& tx, const GetUserLeaderboardEntryParams& asked) {
    const Rows rows = everybody(tx, asked.leaderboardId);
    return {asked.leaderboardId,
            LeaderboardEntryRecord{onTheWire(ownRow(tx, rows)), {toJson(std::to_string(rows.size()))}}};
}

LeaderboardEntriesResult range(Transaction& tx, const GetLeaderboardEntriesRangeParams& asked) {
    // Asked for ranks 1 to 1000, it stops at 1 + 250 - 1 = 250.
    return between(asked.leaderboardId, everybody(tx, asked.leaderboardId), asked.minRank,
                   std::min<std::int64_t>(asked.maxRank, asked.minRank + mostRowsAtOnce - 1));
}

LeaderboardEntriesResult around(Transaction& tx, const GetLocalLeaderboardEntriesParams& asked) {
    const Rows rows = everybody(tx, asked.leaderboardId);
    // A negative count becomes 0. Reaching past the top does no harm: rank 2 with 5 above starts
    // at -3, and between finds ranks from 1.
    const auto reach = [](int count) { return std::clamp<std::int64_t>(count, 0, mostRowsAtOnce / 2); };
    const int rank = ownRow(tx, rows).rank;
    return between(asked.leaderboardId, rows, rank - reach(asked.numEntriesAbove), rank + reach(asked.numEntriesBelow));
}

LeaderboardEntriesResult amongFriends(Transaction& tx, const GetFriendsLeaderboardEntriesParams& asked) {
    requireBoard(asked.leaderboardId);
    require(asked.uids.size() <= mostFriends, "TOO_LARGE");
    const Population& population = tx.catalogue().population();
    Rows rows;
    // An id is looked for among the computer players, then the stored scores, then the users. A
    // user without a score gets a row of zeros; an id that nobody has is left out.
    for (const std::string& id : asked.uids) {
        if (const ComputerPlayer* const player = population.find(id))
            rows.push_back({0, id, scoreOf(population.matchesOf(*player))});
        else if (const TrophyScore* const person = tx.find<TrophyScore>(id))
            rows.push_back({0, id, person->score});
        else if (tx.database().row("SELECT 1 FROM documents WHERE kind = 'user' AND id = ?", {id}))
            rows.push_back({0, id, {}});
    }
    // Ranks are those within this group, not on the whole board. An empty list still gives the
    // caller's own row.
    rows = rankedWithCaller(tx, std::move(rows));
    return between(asked.leaderboardId, rows, 1, std::ssize(rows));
}

}  // namespace

void addTrophyBoard(Routes& routes) {
    routes.on<ServerStarted>(forgetBlankScores);
    routes.on<UserLoggedIn>(noteScore<UserLoggedIn>);
    routes.on<MatchEnded>(noteScore<MatchEnded>);
    routes.command<GetUserLeaderboardEntryCommand>(own);
    routes.command<GetLeaderboardEntriesRangeCommand>(range);
    routes.command<GetLocalLeaderboardEntriesCommand>(around);
    routes.command<GetFriendsLeaderboardEntriesCommand>(amongFriends);
}

}  // namespace server
