/*
 * Keeps for each user a record of tournament counts, winnings and badges, and answers summaries,
 * the coin leaderboard and qualification from it. `addToCareer` feeds it when a tournament is
 * over, through the same `addFinish` that builds made-up pasts. Computer players' pasts aren't
 * stored here but worked out anew from a seed whenever they are asked for. `addTournamentCareers`
 * ties the handlers to their events and command.
 */
#include "server/tournaments/Career.h"

#include "engine/types/TypeDescription.h"
#include "game/features/tournaments/api/TournamentCommands.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/UserSummary.h"
#include "server/core/Routes.h"
#include "server/features/Accounts.h"
#include "server/features/CoinBoards.h"

namespace server {

namespace {

using Badge = UserSummary::TournamentBadge;
using Stats = UserSummary::TournamentStats;

constexpr int topTen = 10;

struct Career {
    static constexpr const char* kind = "tournamentCareer";
    std::string id;
    Stats stats;
    // The coins belong to the week of the last finish. They aren't cleared when a new week begins
    // but with the next finish, so they mean nothing without `week`.
    std::int64_t week = 0, coinsThatWeek = 0;

    static void describe(TypeDescription<Career>& type) {
        type.field("id", &Career::id)
            .field("stats", &Career::stats)
            .field("week", &Career::week)
            .field("coinsThatWeek", &Career::coinsThatWeek);
    }
};

// A shorter list stays as it is; `resize` never makes it longer here.
void keepFirst(std::vector<Badge>& badges, int count) { badges.resize(std::min<std::size_t>(badges.size(), count)); }

// Must be called from the oldest finish to the newest, since each badge goes to the front of the
// recent ones. A win counts among the top ten too.
void addFinish(Stats& stats, const TournamentsData& rules, const TournamentsData::Series& series, const Badge& badge,
               int coinsWon) {
    ++(series.stages.size() > 1 ? stats.multiRoundTournamentsCompleted : stats.singleRoundTournamentsCompleted);
    stats.top10finishes += badge.rank <= topTen;
    stats.tournamentsWon += badge.rank == 1;
    stats.coinsWon += coinsWon;
    std::vector<Badge>&recent = stats.recentBadges[badge.division], &top = stats.topBadges[badge.division];
    recent.insert(recent.begin(), badge);
    keepFirst(recent, rules.recentBadges);
    // Keeps the best rank first, and of equal ranks the newest: a new 3 goes into 1, 3, 7 before
    // the old 3. If the list is full, the 7 drops out.
    top.insert(std::ranges::lower_bound(top, badge.rank, {}, &Badge::rank), badge);
    keepFirst(top, rules.topBadges);
}

// ---- made-up pasts ----

// One tournament a day up to yesterday, with the prizes of their ranks.
void makeUpPast(Stats& stats, const Catalogue& catalogue, Random& dice, DivisionType division, int tournaments,
                Instant now) {
    const TournamentsData& rules = catalogue.data<TournamentsData>();
    const EventsData& events = catalogue.data<EventsData>();
    // Cuts to midnight UTC: 200,000 seconds become 172,800.
    const Instant today = Instant::fromUnixSeconds(now.unixSeconds() / 86'400 * 86'400);
    // The entries are added up first, then both round counts are set to that total, so each
    // tournament counts as one finished round. This overwrites round counts from elsewhere.
    stats.roundsStarted = stats.roundsCompleted = stats.tournamentsEntered += tournaments;
    for (int daysAgo = tournaments; daysAgo > 0; --daysAgo) {
        // The order of the draws is part of the result: one more or one moved changes all made-up
        // pasts.
        const TournamentsData::Series& series = pickOne(dice, rules.tournaments);
        const int rank = 1 + dice.range(0, events.maxParticipants);
        // In a series for points the score falls as the rank number grows: rank 10 has 2150.
        // Otherwise it rises: with 9 challenges rank 10 has 63 + 5 = 68.
        const int score = series.forPoints ? 2600 - 45 * rank : 7 * series.stages.front().challenges + rank / 2;
        // Finds the first prize whose `maxRank` reaches the rank, so prizes must be sorted by it.
        // With 1, 3 and 10, rank 4 gets the third prize; rank 11 gets none.
        const auto prize = std::ranges::lower_bound(events.prizes, rank, {}, &EventsData::RankPrize::maxRank);
        const double fees = prize == events.prizes.end() ? 0 : prize->prize.fees * series.coinFactor;
        addFinish(stats, rules, series, {rank, score, series.imageUrl(), today - Duration::fromDays(daysAgo), division},
                  static_cast<int>(fees * eventDivision(catalogue, division).fee));
    }
}

Stats pastOf(const Catalogue& catalogue, const ComputerPlayer& player, Instant now) {
    // The seed hangs on the id alone, so the summary and the leaderboard find the same winnings
    // for a player.
    Random dice(seedOf(player.id + " tournaments"));
    Stats stats;
    makeUpPast(stats, catalogue, dice, divisionOf(catalogue, player), dice.range(0, 3 * player.tour), now);
    return stats;
}

void giveVeteranHisPast(Transaction& tx, const PresetApplied& event) {
    constexpr int tournamentsADivision = 12, daysADivision = 30;
    if (event.name != "veteran") return;
    // Starts from empty stats, so applying the preset twice doesn't count the past twice.
    Stats& stats = tx.open<Career>(event.user.id).stats = {};
    Random dice(seedOf(event.name));
    // Counts down 2, 1, 0: the Veteran tournaments end 60 days ago, the Pro ones 30, and the
    // TourPro ones yesterday.
    for (int divisionsAgo = 2;
         const auto division : {DivisionType::Veteran, DivisionType::Pro, DivisionType::TourPro}) {
        makeUpPast(stats, tx.catalogue(), dice, division, tournamentsADivision,
                   tx.now() - Duration::fromDays(daysADivision * divisionsAgo--));
    }
    event.user.tournamentUserData->historyStats = {stats.tournamentsEntered, stats.top10finishes, stats.tournamentsWon};
}

// ---- what others see ----

void addRounds(Stats& stats, const TournamentUserData::TournamentEntry& entry) {
    ++stats.tournamentsEntered;
    stats.roundsStarted += sumOf(entry.stages, &TournamentUserData::StageData::roundsStarted);
    stats.roundsCompleted += sumOf(entry.stages, &TournamentUserData::StageData::roundsCompleted);
}

// With those in which he is playing.
Stats statsUntilNow(Transaction& tx, const User& user) {
    const Career* const career = tx.find<Career>(user.id);
    // A copy: the rounds of active entries must not reach the record here, as `addToCareer` adds
    // an entry's rounds itself.
    Stats stats = career ? career->stats : Stats();
    for (const auto& [id, entry] : user.tournamentUserData->activeEntries) addRounds(stats, entry);
    return stats;
}

void summarize(Transaction& tx, const SummaryAsked& asked) {
    if (const ComputerPlayer* const player = tx.catalogue().population().find(asked.user.id))
        asked.summary.tournamentStats = pastOf(tx.catalogue(), *player, tx.now());
    else
        asked.summary.tournamentStats = statsUntilNow(tx, asked.user);
}

GetGlobalTournamentLeaderboardResult leaders(Transaction& tx, const GetGlobalTournamentLeaderboardParams& asked) {
    CoinBoard board(tx, asked.leaderboardSpan);
    for (const std::string& id : tx.idsOf(Career::kind)) {
        // The ids come from the same transaction, so each is expected to have its record.
        const Career& career = need(tx.find<Career>(id));
        board.addPerson(id, career.stats.coinsWon, career.week, career.coinsThatWeek);
    }
    board.addComputerPlayers(
        [&](const ComputerPlayer& player) { return pastOf(tx.catalogue(), player, tx.now()).coinsWon; });
    return board.answer<GetGlobalTournamentLeaderboardResult>();
}

}  // namespace

// His badges tell the rank and the end of each tournament, and by their picture its series.
bool isQualified(Transaction& tx, const User& user, const TournamentsData::Series& series, const Occurrence& held) {
    if (!series.qualifier) return true;
    const Career* const career = tx.find<Career>(user.id);
    const std::string imageUrl = TournamentsData::imageUrlOf(series.qualifier->series);
    // The window leaves out its first moment but includes the end: with 7 days before a start on
    // day 20, a badge of exactly day 13 doesn't count.
    const Instant since = held.start - series.qualifier->since.toDuration();
    const auto counts = [&](const Badge& badge) {
        return badge.imageUrl == imageUrl && badge.rank <= series.qualifier->maxRank && badge.dateAwarded > since &&
               badge.dateAwarded <= held.end;
    };
    // Looks through all divisions, but only at badges still among the recent ones, so a lower
    // `recentBadges` limit can cost players their qualification. Without a record nobody
    // qualifies.
    return career && std::ranges::any_of(career->stats.recentBadges, [&](const auto& division) {
               return std::ranges::any_of(division.second, counts);
           });
}

void addToCareer(Transaction& tx, User& user, const Tournament& tournament,
                 const TournamentUserData::TournamentEntry& entry, const TournamentLeaderboard::Entry* place,
                 int coinsWon) {
    Career& career = tx.open<Career>(user.id);
    addRounds(career.stats, entry);
    // Without a place the rounds still count, but there is no finish, badge or coins. With one,
    // its rank must be set.
    if (!place) return;
    const Instant end = tournament.config->getEndTime(tx.now());
    addFinish(career.stats, tx.catalogue().data<TournamentsData>(), *tournament.series,
              {*place->rank, place->score, tournament.config->imageUrl, end, entry.division}, coinsWon);
    // `exchange` stores the new week and gives back the old: going from week 10 to 11 clears the
    // coins before the new ones are added.
    if (std::exchange(career.week, weekOf(end)) != weekOf(end)) career.coinsThatWeek = 0;
    career.coinsThatWeek += coinsWon;
    TournamentUserData::HistoryStats& history = user.tournamentUserData->historyStats;
    history.top10finishes = career.stats.top10finishes;
    history.tournamentsWon = career.stats.tournamentsWon;
}

void addTournamentCareers(Routes& routes) {
    routes.on<PresetApplied>(giveVeteranHisPast);
    routes.on<SummaryAsked>(summarize);
    routes.command<GetGlobalTournamentLeaderboardCommand>(leaders);
}

}  // namespace server
