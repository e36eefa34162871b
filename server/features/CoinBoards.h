// Who has won the most coins in tournaments, or in battles: ever, or in this week.
#pragma once
#include <functional>

#include "game/features/leaderboards/api/LeaderboardSpan.h"
#include "server/catalogue/Population.h"
#include "server/features/Profiles.h"

namespace server {

std::int64_t weekOf(Instant time);  // weeks begin on Monday
DivisionType divisionOf(const Catalogue& catalogue, const ComputerPlayer& player);

// Serves one request: add the people and computer players first, then call answer(), which ranks
// whoever is there by then. It holds a reference to the transaction and mustn't outlive it.
class CoinBoard {
public:
    CoinBoard(Transaction& tx, LeaderboardSpan span) : tx(tx), isWeekly(span == LeaderboardSpan::WEEKLY) {}

    // The week says when coinsThatWeek was won; a weekly board ignores them if it isn't the
    // current one.
    void addPerson(const std::string& id, std::int64_t coinsEver, std::int64_t week, std::int64_t coinsThatWeek);
    void addComputerPlayers(const std::function<std::int64_t(const ComputerPlayer&)>& coinsEver);

    // The top, and those around the caller.
    template<class Result>
    Result answer() {
        // Must come first, since a rank is just the position after sorting.
        const int ownRank = sortAndFindCaller();
        Result result;
        for (int rank = 0; const auto& [id, coins] : winners) {
            // A row can be in both lists: for a caller at rank 51, ranks 49 to 53 are near, and 49
            // and 50 are leaders too. Without a rank he has no neighbours.
            const bool isLeader = ++rank <= leadersShown,
                       isNear = ownRank && std::abs(rank - ownRank) <= neighboursShown;
            if (!isLeader && !isNear) continue;
            typename decltype(result.topPlayers)::value_type row;
            std::tie(row.userId, row.rank, row.coinsEarned, row.socialInfo) =
                std::tuple(id, rank, coins, socialInfoOf(tx, id));
            if (isLeader) result.topPlayers.push_back(row);
            if (isNear) result.userLocalPlayers.push_back(row);
        }
        return result;
    }

private:
    static constexpr int leadersShown = 50, neighboursShown = 2;
    struct Winner {
        std::string id;
        std::int64_t coins;
    };
    void add(const std::string& id, std::int64_t coins);
    int sortAndFindCaller();  // 0 when he has won nothing

    Transaction& tx;
    const bool isWeekly;
    std::vector<Winner> winners;
};

}  // namespace server
