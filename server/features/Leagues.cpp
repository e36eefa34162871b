// The leagues. All people of a division play in the same one, and computer players take the seats that are left: their
// coins follow from the league's id and the clock. A league that has ended is settled when he is next loaded.
#include <cmath>
#include <numbers>

#include "engine/data/LocalDateTime.h"
#include "engine/types/TypeDescription.h"
#include "game/features/leagues/api/LeagueCommands.h"
#include "game/features/leagues/api/LeagueTopic.h"
#include "game/features/leagues/api/LeagueUserData.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/RecordHelpers.h"
#include "server/catalogue/Population.h"
#include "server/core/Events.h"
#include "server/core/Routes.h"
#include "server/features/Rewards.h"
#include "server/matches/Settlement.h"

namespace server {

namespace {

using League = LeagueUserData::Entry;

// When a further league comes in, remember drops the oldest together with its score, and
// leaderboard then finds nothing for that id.
constexpr std::size_t pastLeaguesKept = 5;
// The coins of computer players are rounded up to a multiple of this.
constexpr int coinStep = 5;

// One record for each user, with his scores keyed by the league's id. peopleIn goes through the
// records of this kind to find who else has played in a league.
struct LeagueScores {
    static constexpr const char* kind = "leagueScores";
    std::string id;
    OrderedMap<std::string, LeagueLeaderboardEntry> byLeague;

    static void describe(TypeDescription<LeagueScores>& type) {
        type.field("id", &LeagueScores::id).field("byLeague", &LeagueScores::byLeague);
    }
};

// ---- the standings ----

double normal(Random& dice) {
    // The Box-Muller method: two even draws give one draw from the standard normal distribution.
    // The lower limit of 1e-4 keeps the logarithm finite, and so the result within about 4.3 of
    // zero. The draws stand in separate statements, which fixes their order.
    const double radius = std::sqrt(-2 * std::log(dice.range(1e-4f, 1.f)));
    return radius * std::cos(2 * std::numbers::pi * dice.range(0.f, 1.f));
}

// Divisions above the last tour use the last tour: with 6 tours, division 9 gives 6.
int tourOf(const Catalogue& catalogue, int division) { return std::clamp(division, 1, catalogue.tourCount()); }

// The dice are seeded with the league's id, so repeated calls draw the same rivals, final sums and
// win times, and the clock decides how much of that has happened. A smaller count gives the same
// list cut short, since seats are drawn one after the other: when one more person plays, the last
// rival drops out. Another draw, or another order of draws, would change the rivals of leagues
// that are running.
std::vector<LeagueLeaderboardEntry> rivalsIn(const Catalogue& catalogue, const League& league, Instant now, int count) {
    const LeaguesData& rules = catalogue.data<LeaguesData>();
    const int tour = tourOf(catalogue, league.divisionId);
    // Looked up by the league's own start and not by the clock, so that a league that is over
    // keeps its win times when it is settled later.
    const Occurrence period = rules.schedule.at(league.startDate.toInstant());
    std::vector<std::string> free = catalogue.population().idsOfTour(tour);
    Random dice(seedOf(league.leagueId));
    std::vector<LeagueLeaderboardEntry> rivals;
    for (int seat = 1; seat <= count && !free.empty(); ++seat, free.pop_back()) {
        // The chosen one goes to the end, where the loop's pop_back takes him off after his seat
        // is filled. So nobody is drawn twice.
        std::swap(free[dice.range(0, static_cast<int>(free.size()))], free.back());
        // A log-normal sum: a draw of 0 gives the median. With a sigma of 0.5, a draw of 1 gives
        // about 1.65 times the median and a draw of -1 about 0.61 times.
        const double atTheEnd = catalogue.fees(rules.rivalMedianFees, tour) * std::exp(rules.rivalSigma * normal(dice));
        const std::vector<Instant> wins = period.scoringTimes(dice);
        const auto soFar = static_cast<int>(std::ranges::count_if(wins, [&](Instant time) { return time <= now; }));
        // The final sum grows in equal parts with the wins. With 1000 at the end and 1 of 3 wins
        // so far, 333.3 / 5 is 66.7, rounded up to 67 steps, which makes 335 coins.
        const auto coins = static_cast<std::int64_t>(std::ceil(atTheEnd * soFar / std::ssize(wins) / coinStep));
        rivals.push_back({free.back(), coins * coinStep, soFar, seat});
    }
    return rivals;
}

LeagueLeaderboardEntry scoreOf(Transaction& tx, const std::string& userId, const League& league) {
    // Someone without a record, or without a score in this league, gets zeros, which the callers
    // read as not having played.
    const LeagueScores* const scores = tx.find<LeagueScores>(userId);
    const LeagueLeaderboardEntry* const stored = scores ? scores->byLeague.find(league.leagueId) : nullptr;
    return {userId, stored ? stored->coins : 0, stored ? stored->gamesPlayed : 0, 0};
}

// He, and the others who have played in it, in an order that doesn't depend on who asks.
std::vector<LeagueLeaderboardEntry> peopleIn(Transaction& tx, const std::string& userId, const League& league) {
    std::vector<std::string> ids = tx.idsOf(LeagueScores::kind);
    // He is listed even without a record, so settleLeague and the client find him in the
    // standings.
    if (std::ranges::find(ids, userId) == ids.end()) ids.push_back(userId);
    int seatsForOthers = tx.catalogue().data<LeaguesData>().players - 1;
    std::vector<LeagueLeaderboardEntry> people;
    for (const std::string& id : ids) {
        const LeagueLeaderboardEntry score = scoreOf(tx, id, league);
        // His own seat is set apart, so he is in even when more people have played than there are
        // seats. The games are tested before the seat is counted down, or people who haven't
        // played would use up seats.
        if (id == userId || (score.gamesPlayed > 0 && seatsForOthers-- > 0)) people.push_back(score);
    }
    return people;
}

LeagueLeaderboard standingsOf(Transaction& tx, const User& user, const League& league) {
    const LeaguesData& rules = tx.catalogue().data<LeaguesData>();
    LeagueLeaderboard board{league.leagueId, league.divisionId, peopleIn(tx, user.id, league), {}, {}};
    // This can't fall below zero, since peopleIn gives at most as many as there are seats.
    const int seatsLeft = rules.players - static_cast<int>(board.entries.size());
    std::ranges::copy(rivalsIn(tx.catalogue(), league, tx.now(), seatsLeft), std::back_inserter(board.entries));
    // The sort is stable and people were put in first, so they stay ahead of computer players that
    // the order holds equal.
    std::ranges::stable_sort(board.entries, LeagueLeaderboardEntry::DESCENDING_SORT);
    // Indexes count from 0: if 10 rise, the last of them has index 9. The highest division has no
    // such limit.
    if (league.divisionId < std::ssize(rules.divisions)) board.maxPromotionIndex = rules.rising - 1;
    // Counted from the real size, which is smaller than the number of seats when the tour has too
    // few computer players. With 50 entries and 10 falling, index 40 is the first that falls.
    if (league.divisionId > 1) board.minRelegationIndex = static_cast<int>(board.entries.size()) - rules.falling;
    return board;
}

// Without standings for a league that isn't his, or is too long ago.
GetLeagueLeaderboardResult leaderboard(Transaction& tx, const GetLeagueLeaderboardParams& asked) {
    const LeagueUserData& leagues = *tx.user().leagueUserData;
    // Standings of past leagues are worked out again from the scores, so a score has to live as
    // long as its league is in previousLeagues.
    const League* const league = leagues.currentLeague->leagueId == asked.leagueId
                                     ? &*leagues.currentLeague
                                     : firstWhere(leagues.previousLeagues, &League::leagueId, asked.leagueId);
    return {league ? std::make_shared<LeagueLeaderboard>(standingsOf(tx, tx.user(), *league)) : nullptr};
}

void countMatch(Transaction& tx, const MatchEnded& event) {
    const std::string& leagueId = event.user.leagueUserData->currentLeague->leagueId;
    LeagueLeaderboardEntry& score = tx.open<LeagueScores>(event.user.id).byLeague[leagueId];
    // A lost match counts too: one game is enough for settleLeague to rank him.
    ++score.gamesPlayed;
    if (event.outcome.placementType == h2HRewardsDefn::PlacementType::WON) score.coins += event.outcome.purse;
}

Empty setProgress(Transaction& tx, const SetLeagueProgressDebugParams& asked) {
    require(asked.coinsEarned >= 0 && asked.gamesPlayed >= 0, "INVALID_REQUEST");
    const std::string& leagueId = tx.user().leagueUserData->currentLeague->leagueId;
    LeagueLeaderboardEntry& score = tx.open<LeagueScores>(tx.userId()).byLeague[leagueId];
    // These replace the score and don't add to it. With 0 games he counts as not having played.
    score.coins = asked.coinsEarned;
    score.gamesPlayed = asked.gamesPlayed;
    return {};
}

// ---- the rollover ----

std::optional<BagType> caseOfRank(const LeaguesData& rules, int rank) {
    // Each band's max is the number of ranks in it, not its last rank. With bands of 1, 2 and 7,
    // rank 3 becomes 2 after the first and 0 after the second, so it gets the second band's case.
    // Rank 11 is past them all and gets none.
    for (const LeagueDivisionDefn::RewardDefn& band : rules.rewards)
        if ((rank -= band.max) <= 0) return band.bagType;
    return std::nullopt;
}

// Also for a rank without a case: it makes the client show how the league has ended.
void grantResult(Transaction& tx, User& user, const League& league, int rank) {
    const auto grant = std::make_shared<LeagueRewardGrant>();
    LeagueRewardDefn& result = grant->leagueRewardDefn;
    RewardItem prize;
    if (const auto bag = caseOfRank(tx.catalogue().data<LeaguesData>(), rank)) {
        result.rewardIds = {Catalogue::caseId({*bag, highestTour(user)})};
        prize = tx.catalogue().reward(result.rewardIds.front(), 0);
    }
    // The grant's id is read after this call, and result refers into the grant that was handed
    // over, so the fields below still belong to it.
    addGrant(tx, user, grant, GrantReason::leagueComplete, prize);
    result.id = grant->grantId;
    result.leagueId = league.leagueId;
    result.progression = league.progression;
}

void remember(Transaction& tx, User& user, const League& league) {
    std::vector<League>& past = user.leagueUserData->previousLeagues;
    past.push_back(league);
    if (past.size() <= pastLeaguesKept) return;
    // The score goes first, because its key is read from the entry that the next line removes.
    tx.open<LeagueScores>(user.id).byLeague.erase(past.front().leagueId);
    past.erase(past.begin());
}

// Gives his next division. Who hasn't played stays where he is.
int settleLeague(Transaction& tx, User& user, League league) {
    // Such a league brings no grant and isn't put among his previous leagues.
    if (scoreOf(tx, user.id, league).gamesPlayed == 0) return league.divisionId;
    const LeagueLeaderboard board = standingsOf(tx, user, league);
    const auto index = static_cast<int>(std::ranges::find(board.entries, user.id, &LeagueLeaderboardEntry::userId) -
                                        board.entries.begin());
    const bool rises = board.maxPromotionIndex && index <= *board.maxPromotionIndex,
               falls = board.minRelegationIndex && index >= *board.minRelegationIndex;
    // Set on this function's own copy, before the grant and the history take it over.
    league.progression = rises   ? LeagueProgression::PROMOTE
                         : falls ? LeagueProgression::RELEGATE
                                 : LeagueProgression::NO_CHANGE;
    grantResult(tx, user, league, index + 1);
    remember(tx, user, league);
    // The flags count as 0 or 1: from division 3 he goes to 4 when he rises and to 2 when he
    // falls.
    return league.divisionId + rises - falls;
}

void joinCurrentLeague(Transaction& tx, const UserLoaded& event) {
    const LeaguesData& rules = tx.catalogue().data<LeaguesData>();
    const Occurrence period = rules.schedule.at(tx.now());
    LeagueUserData& leagues = *event.user.leagueUserData;
    // Asked for before the early return, so that it also holds while his league is still running.
    tx.wakeAt(event.user.id, period.end);
    if (leagues.currentLeague && leagues.currentLeague->endTime > tx.now()) return;
    // A first league starts in the highest division he has reached. After a long absence one
    // league is settled, the one in his record, so he moves by one division at most.
    const int next =
        leagues.currentLeague ? settleLeague(tx, event.user, *leagues.currentLeague) : leagues.maxDivisionIdReached;
    const int highest = static_cast<int>(std::ssize(rules.divisions));  // newer content may have fewer
    const int division = std::min(next, highest);
    // The id holds both the period and the division, so all who are in the same division at the
    // same time share it, and with it the scores and the rivals.
    leagues.currentLeague = {period.id("league." + std::to_string(division)), LocalDateTime::at(period.start),
                             period.end, division, LeagueProgression::NO_CHANGE};
    // Rises with a promotion, stays after a relegation, and comes down when there are fewer
    // divisions: 12 becomes 10 if 10 is now the highest.
    leagues.maxDivisionIdReached = std::clamp(leagues.maxDivisionIdReached, division, highest);
    // Divisions count from 1 and the list from 0. The capacity follows the present division, so a
    // relegation can lower it.
    event.user.globalProgress->ticketMax = rules.divisions.at(division - 1).ticketCapacity;
}

void tellSettled(Transaction& tx, const UserLoggedIn& event) {
    // Sent at each login, whether or not a league was settled, and without naming one.
    LeagueProcessingCompletedMessage message;
    tx.send(event.user.id, "league", message);
}

}  // namespace

void addLeagues(Routes& routes) {
    // The other handlers read currentLeague without a check, so they depend on this one having run
    // for the user.
    routes.on<UserLoaded>(joinCurrentLeague);
    routes.on<UserLoggedIn>(tellSettled);
    routes.on<MatchEnded>(countMatch);
    routes.command<GetLeagueLeaderboardCommand>(leaderboard);
    routes.command<SetLeagueProgressDebugCommand>(setProgress, {.isForDevelopers = true});
}

}  // namespace server
