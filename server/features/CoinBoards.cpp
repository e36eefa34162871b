/*
 * Ranks people and computer players by the coins they have won, ever or in the current week.
 * Callers feed a board with both, and players without coins are dropped on the way in. Sorting
 * then fixes the ranks and finds the caller's own. A computer player's week isn't stored but
 * worked out from his total, his id and the time.
 */
#include "server/features/CoinBoards.h"

#include "server/core/Calendar.h"

namespace server {

namespace {

// Unix time begins on a Thursday, so its first Monday is four days later.
constexpr std::int64_t secondsAWeek = 7 * 86'400, firstMonday = 4 * 86'400;

// A share of all that he has won, which arrives in the course of the week.
std::int64_t coinsThisWeek(const ComputerPlayer& player, std::int64_t coinsEver, Instant now) {
    constexpr int steps = 8, coinStep = 25;
    // The same seed all week repeats the same draws, so his coins don't jump between two requests.
    Random dice(seedOf(player.id + " week " + std::to_string(weekOf(now))));
    const std::int64_t done = (now.unixSeconds() - firstMonday) % secondsAWeek;
    std::int64_t coins = 0;
    for (int step = 0; step < steps; ++step) {
        // Drawn even if it doesn't count yet, to keep later draws in step. A win of 310 is rounded
        // down to 300.
        const auto won = static_cast<std::int64_t>(static_cast<double>(coinsEver) * dice.range(0.f, 0.06f));
        if (dice.range(0, static_cast<int>(secondsAWeek)) < done) coins += won / coinStep * coinStep;
    }
    return coins;
}

}  // namespace

std::int64_t weekOf(Instant time) { return (time.unixSeconds() - firstMonday) / secondsAWeek; }

DivisionType divisionOf(const Catalogue& catalogue, const ComputerPlayer& player) {
    return catalogue.data<LeaguesData>().divisions.at(player.division - 1).divisionType;
}

void CoinBoard::addPerson(const std::string& id, std::int64_t coinsEver, std::int64_t week,
                          std::int64_t coinsThatWeek) {
    // Coins from an earlier week count as 0, which keeps him off the weekly board.
    add(id, !isWeekly ? coinsEver : week == weekOf(tx.now()) ? coinsThatWeek : 0);
}

void CoinBoard::addComputerPlayers(const std::function<std::int64_t(const ComputerPlayer&)>& coinsEver) {
    const Population& population = tx.catalogue().population();
    for (int tour = 1; tour <= tx.catalogue().tourCount(); ++tour) {
        for (const std::string& id : population.idsOfTour(tour)) {
            const ComputerPlayer& player = *population.find(id);
            add(id, isWeekly ? coinsThisWeek(player, coinsEver(player), tx.now()) : coinsEver(player));
        }
    }
}

void CoinBoard::add(const std::string& id, std::int64_t coins) {
    if (coins > 0) winners.push_back({id, coins});
}

int CoinBoard::sortAndFindCaller() {
    // Stable, so equal sums stay in the order they were added.
    std::ranges::stable_sort(winners, std::greater(), &Winner::coins);
    const auto own = std::ranges::find(winners, tx.userId(), &Winner::id);
    return own == winners.end() ? 0 : static_cast<int>(own - winners.begin()) + 1;
}

}  // namespace server
