// The Corvane Cup: a player's best tournaments and battles earn points in three standings, among all people of his
// bracket and computer players, whose results follow from the cup's id and the clock.
#include <numeric>

#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/features/cup/api/CupCommands.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/UserSummary.h"
#include "server/catalogue/Population.h"
#include "server/core/Events.h"
#include "server/core/Routes.h"
#include "server/features/Accounts.h"
#include "server/features/Profiles.h"
#include "server/features/RankedEvents.h"
#include "server/features/Rewards.h"
#include "server/tournaments/Tournament.h"

namespace server {

namespace {

using enum CorvaneCupType;
using Row = CorvaneCupLeaderboard::Entry;

// Neighbours are counted on either side: a player ranked 12 sees ranks 7 to 17.
constexpr int topTen = 10, leadersShown = 10, neighboursShown = 5;
constexpr std::size_t pastCupsKept = 20;
const Duration boardKept = Duration::fromDays(30);
// Besides the running one, so a made-up list has five cups.
constexpr int madeUpCups = 4;

// The rules of the cup as the catalogue holds them, and beside them a cache that describe() leaves
// out because it is worked out while running.
struct CupData {
    static constexpr const char* file = "cup";
    Schedule schedule;
    // With 100 here, the schedule's cup 102 is shown to players as "corvaneCup.3".
    int firstCup = 0;  // the schedule's number of the one that players know as 1
    // The places in one cohort, the player's own included; computer players fill what people leave
    // free.
    int players = 0;
    OrderedMap<DivisionType, CorvaneCupBracket> brackets;
    int pointsBeforeRank = 0, bestResultsCounted = 0;
    // Both lists must run from the best rank down, by rising maxRank: grantPrize() searches them
    // by halves, and topPrizes() takes the first as the highest prize.
    std::vector<EventsData::RankPrize> overallPrizes, singlePrizes;

    // The scores of the computer players in a cup, at that minute. They are the same for every person in it.
    struct RivalScores {
        // The minute for which the rows were worked out. Once the clock has passed it, rivalsIn()
        // makes them anew.
        Instant minute;
        std::vector<Row> rows;
    };
    // Mutable because the catalogue is handed out as const. The key is the instance id, which
    // differs between brackets, so their rivals don't mix.
    mutable std::map<std::string, RivalScores> rivalScores;

    static void describe(TypeDescription<CupData>& type) {
        type.field("schedule", &CupData::schedule)
            .field("firstCup", &CupData::firstCup)
            .field("players", &CupData::players)
            .field("brackets", &CupData::brackets)
            .field("pointsBeforeRank", &CupData::pointsBeforeRank)
            .field("bestResultsCounted", &CupData::bestResultsCounted)
            .field("overallPrizes", &CupData::overallPrizes)
            .field("singlePrizes", &CupData::singlePrizes);
    }
};

// How a player has finished one tournament or battle.
struct Finish {
    CorvaneCupType type{};
    std::string eventId = {}, name = {}, imageUrl = {};
    int rank = 0, score = 0, points = 0;

    static void describe(TypeDescription<Finish>& type) {
        type.field("type", &Finish::type)
            .field("eventId", &Finish::eventId)
            .field("name", &Finish::name)
            .field("imageUrl", &Finish::imageUrl)
            .field("rank", &Finish::rank)
            .field("score", &Finish::score)
            .field("points", &Finish::points);
    }
};
using Finishes = std::vector<Finish>;

// One record for each person, under his user id. The scores are worked out again from these lists,
// so a finish must be stored here before ranks are updated.
struct CupFinishes {
    static constexpr const char* kind = "cupFinishes";
    std::string id;
    OrderedMap<std::string, Finishes> byInstance;

    static void describe(TypeDescription<CupFinishes>& type) {
        type.field("id", &CupFinishes::id).field("byInstance", &CupFinishes::byInstance);
    }
};

// The first people with points in one cup, as many as it has places, without their ranks.
struct CupPeople {
    // Kept under the cup's instance id and shared by the people of that bracket. It spares
    // cohortOf() from reading the finishes of each of them.
    static constexpr const char* kind = "cupPeople";
    std::string id;
    // When the board is removed: boardKept after the end of the cup, set anew with each row that
    // is written.
    std::optional<Instant> due;
    std::vector<Row> rows;

    static void describe(TypeDescription<CupPeople>& type) {
        type.field("id", &CupPeople::id).field("due", &CupPeople::due).field("rows", &CupPeople::rows);
    }
};

const CupData& rulesOf(const Transaction& tx) { return tx.catalogue().data<CupData>(); }

// Computer players have what they had by then.
Instant minuteOf(const Transaction& tx) { return Instant::fromUnixSeconds(tx.now().unixSeconds() / 60 * 60); }

// With pointsBeforeRank 101, rank 1 brings 100 points, rank 100 brings 1, and rank 150 still 1
// instead of -49. So any finish gives a score above zero, which catchUp() and rankBy() take as the
// sign that he has played.
int pointsOfRank(const CupData& rules, int rank) { return std::max(1, rules.pointsBeforeRank - rank); }

// An entry without scores or ranks. Its cup id is the same in every bracket, while its instance id
// contains the bracket and so names one cohort.
CorvaneCupEntry blankEntry(const CupData& rules, const Occurrence& cup, CorvaneCupBracket bracket) {
    CorvaneCupEntry entry;
    entry.corvaneCupId = "corvaneCup." + std::to_string(cup.number - rules.firstCup + 1);
    entry.corvaneCupInstanceId = cup.id("corvaneCup." + enumName(bracket));
    entry.startDate = entry.dateJoined = cup.start;
    entry.endTime = cup.end;
    entry.bracket = bracket;
    entry.cohortSize = rules.players;
    return entry;
}

// The lookup counts on a bracket for each division, which addCup() checks when the routes are set
// up.
CorvaneCupBracket bracketOf(const Transaction& tx, const User& user) {
    return rulesOf(tx).brackets.at(highestDivision(tx.catalogue(), user));
}

// The best of the divisions that play in it.
const LeagueDivisionDefn& topDivisionOf(const Transaction& tx, CorvaneCupBracket bracket) {
    const std::vector<LeagueDivisionDefn>& divisions = tx.catalogue().data<LeaguesData>().divisions;
    const auto playsInIt = [&](const auto& one) { return rulesOf(tx).brackets.at(one.divisionType) == bracket; };
    // Searched from the back, because the divisions are listed from the lowest to the highest and
    // several can share a bracket.
    const auto found = std::find_if(divisions.rbegin(), divisions.rend(), playsInIt);
    require(found != divisions.rend(), "UNKNOWN_BRACKET");
    return *found;
}

// ---- results and standings ----

Finishes madeUpFinishes(const Transaction& tx, const CorvaneCupEntry& cup, const std::string& userId) {
    // Nothing is stored for these results. The seed is made from the cup and the player, so each
    // call throws the same dice and gets the same finishes; as the clock moves on, more of them
    // become visible.
    const CupData& rules = rulesOf(tx);
    const int field = tx.catalogue().data<EventsData>().maxParticipants;
    Random dice(seedOf(cup.corvaneCupInstanceId + userId));
    Finishes finishes;
    for (const Instant time : rules.schedule.at(cup.startDate).scoringTimes(dice)) {
        const bool isBattle = dice.range(0, 2) == 0;
        const TournamentsData::Series& series = pickOne(dice, tx.catalogue().data<TournamentsData>().tournaments);
        // One rank is worth 80, while the dice differ by 60 at most, so a better rank has the
        // higher score in spite of chance.
        const int rank = 1 + dice.range(0, field), score = 80 * (field - rank) + dice.range(20, 80);
        // Checked after the dice are thrown, so that a result still to come uses up its throws and
        // the others keep their numbers whatever the time is.
        if (time > minuteOf(tx)) continue;
        finishes.push_back({isBattle ? BATTLE : TOURNAMENT, "", isBattle ? "" : series.name, "", rank, score,
                            pointsOfRank(rules, rank)});
    }
    return finishes;
}

// The one place where computer players and people part: the former are worked out, the latter
// read. A person without a record for this cup gets an empty list.
Finishes finishesOf(Transaction& tx, const CorvaneCupEntry& cup, const std::string& userId) {
    if (Population::isComputer(userId)) return madeUpFinishes(tx, cup, userId);
    const CupFinishes* const all = tx.find<CupFinishes>(userId);
    const Finishes* const stored = all ? all->byInstance.find(cup.corvaneCupInstanceId) : nullptr;
    return stored ? *stored : Finishes();
}

// The best first.
Finishes ofType(Finishes finishes, CorvaneCupType type) {
    // The list came by value, so the caller's own stays whole. Finishes with equal points keep the
    // order in which they were stored.
    std::erase_if(finishes, [&](const Finish& finish) { return finish.type != type; });
    std::ranges::stable_sort(finishes, std::greater(), &Finish::points);
    return finishes;
}

Finishes counted(const CupData& rules, const Finishes& finishes, CorvaneCupType type) {
    Finishes best = ofType(finishes, type);
    // The smaller of the two sizes is needed, since resize() would fill a short list with blank
    // finishes: with 5 counted and 3 played, 3 remain.
    best.resize(std::min<std::size_t>(best.size(), rules.bestResultsCounted));
    return best;
}

int total(const Finishes& finishes, int Finish::* figure) {
    return std::transform_reduce(finishes.begin(), finishes.end(), 0, std::plus(), std::mem_fn(figure));
}

double average(const Finishes& finishes, int Finish::* figure) {
    // Without finishes the average is 0, which also avoids a division by zero.
    return finishes.empty() ? 0 : static_cast<double>(total(finishes, figure)) / static_cast<double>(finishes.size());
}

std::int64_t countUpTo(const Finishes& finishes, int rank) {
    return std::ranges::count_if(finishes, [&](const Finish& finish) { return finish.rank <= rank; });
}

// Names the rank and the score that belong together in a row, so that one piece of code can serve
// all three standings.
struct Standing {
    std::optional<int> Row::*rank, Row::*score;
};
constexpr Standing overall{&Row::corvaneCupRank, &Row::corvaneCupScore},
    inTournaments{&Row::tournamentRank, &Row::tournamentScore}, inBattles{&Row::battleRank, &Row::battleScore};

// Without points he has no rank; of equals the one in the earlier row leads.
void rankBy(std::vector<Row>& rows, Standing standing) {
    // Pointers are sorted instead of rows, so the rows stay where they are and the next standing
    // starts from the same order. Scores of 40, 70 and 40 get the ranks 2, 1 and 3.
    std::vector<Row*> order;
    for (Row& row : rows)
        if (row.*standing.score > 0) order.push_back(&row);
    std::ranges::stable_sort(order, std::greater(), standing.score);
    for (int rank = 0; Row* const row : order) row->*standing.rank = ++rank;
}

// The best results are chosen for each type apart and then added. If two count, tournaments of 90,
// 80 and 10 points and one battle of 50 make 170 + 50 = 220. The ranks stay empty until rankBy()
// compares the row with others.
Row rowOf(Transaction& tx, const CorvaneCupEntry& cup, const std::string& userId) {
    const Finishes finishes = finishesOf(tx, cup, userId);
    const int tournaments = total(counted(rulesOf(tx), finishes, TOURNAMENT), &Finish::points),
              battles = total(counted(rulesOf(tx), finishes, BATTLE), &Finish::points);
    return {userId, {}, {}, {}, tournaments + battles, tournaments, battles};
}

const std::vector<Row>& rivalsIn(Transaction& tx, const CorvaneCupEntry& cup) {
    constexpr std::size_t mostKept = 64;  // many more than the summaries of computer players name
    const CupData& rules = rulesOf(tx);
    // Must come before the reference below is taken, since clearing would destroy what it refers
    // to. For the same reason a caller shouldn't hold the result over another call.
    if (rules.rivalScores.size() > mostKept) rules.rivalScores.clear();
    auto& [minute, rows] = rules.rivalScores[cup.corvaneCupInstanceId];
    // Stores the present minute and compares the one that stood there before. If they are equal,
    // the rows are still good; a new entry or an older minute goes on to fill them.
    if (std::exchange(minute, minuteOf(tx)) == minuteOf(tx)) return rows;
    rows.clear();
    const DivisionType division = topDivisionOf(tx, cup.bracket).divisionType;
    // One fewer than the places, because the player who asks takes one himself.
    for (const Rival& rival : rivalsOf(tx.catalogue(), division, cup.corvaneCupInstanceId, rules.players - 1))
        rows.push_back(rowOf(tx, cup, rival.id));
    return rows;
}

// His own row is the first.
std::vector<Row> cohortOf(Transaction& tx, const CorvaneCupEntry& cup, const std::string& userId) {
    // People come first, then he himself if the board doesn't have him, then computer players
    // while there is room. With 100 places and 30 people, 70 of the 99 rivals get in. Being
    // earlier in the list, people also win ties against computer players.
    const CupPeople* const people = tx.find<CupPeople>(cup.corvaneCupInstanceId);
    std::vector<Row> rows = people ? people->rows : std::vector<Row>();
    if (!firstWhere(rows, &Row::userId, userId)) rows.push_back(rowOf(tx, cup, userId));
    // A computer player who is asked about already has his row, and would otherwise appear twice.
    for (const Row& rival : rivalsIn(tx, cup))
        if (rival.userId != userId && std::ssize(rows) < rulesOf(tx).players) rows.push_back(rival);
    for (const Standing standing : {overall, inTournaments, inBattles}) rankBy(rows, standing);
    // Swapped after the ranking, because the order of the rows decides ties. The callers take his
    // row with front().
    std::iter_swap(rows.begin(), std::ranges::find(rows, userId, &Row::userId));
    return rows;
}

void showToOthers(Transaction& tx, const CorvaneCupEntry& cup, const std::string& userId) {
    CupPeople& people = tx.open<CupPeople>(cup.corvaneCupInstanceId);
    people.due = cup.endTime + boardKept;
    Row* const known = firstWhere(people.rows, &Row::userId, userId);
    // Whoever is on the board gets his row replaced; a newcomer is added while there are places.
    // The row is worked out from his stored finishes, so those must be written first.
    if (known || std::ssize(people.rows) < rulesOf(tx).players)
        (known ? *known : people.rows.emplace_back()) = rowOf(tx, cup, userId);
}

void updateRanks(Transaction& tx, CorvaneCupEntry& entry, const std::string& userId) {
    // Copies his row of the fresh cohort into the entry. An entry says 0 where a row has no rank,
    // and grantPrize() and countFinish() read it so. The scores can be taken without a check
    // because rowOf() fills them in.
    const Row own = cohortOf(tx, entry, userId).front();
    entry.corvaneCupRank = own.corvaneCupRank.value_or(0);
    entry.tournamentRank = own.tournamentRank.value_or(0);
    entry.battleRank = own.battleRank.value_or(0);
    entry.corvaneCupScore = *own.corvaneCupScore;
    entry.tournamentScore = *own.tournamentScore;
    entry.battleScore = *own.battleScore;
}

// The averages cover each tournament he played, not just those that count. The score comes from
// the entry, so updateRanks() must have run.
TournamentTrophyStats tournamentStats(const Finishes& all, const CorvaneCupEntry& entry) {
    const Finishes played = ofType(all, TOURNAMENT);
    return {static_cast<int>(played.size()), countUpTo(played, 1), average(played, &Finish::rank),
            average(played, &Finish::score), entry.tournamentScore};
}

BattleTrophyStats battleStats(const Finishes& all, const CorvaneCupEntry& entry, Instant now) {
    const Finishes played = ofType(all, BATTLE);
    // At least one day, so that three battles in the first six hours make 3 a day and not 12.
    // After the end of the cup the days no longer grow.
    const double days = std::max(1.0, (std::min(now, entry.endTime) - entry.startDate).totalDays());
    return {.firstPlaceFinishes = countUpTo(played, 1),
            .topTenFinishes = countUpTo(played, topTen),
            .avgFinishPosition = average(played, &Finish::rank),
            .avgBattlesPerDay = static_cast<double>(played.size()) / days,
            .avgScore = average(played, &Finish::score),
            .totalBattles = static_cast<int>(played.size())};
}

// ---- prizes ----

// The players of a bracket are at most of the tour with its best division's number.
int topTourOf(const Transaction& tx, CorvaneCupBracket bracket) {
    return std::min(topDivisionOf(tx, bracket).id, tx.catalogue().tourCount());
}

void grantPrize(Transaction& tx, User& user, CorvaneCupEntry& entry,
                const std::shared_ptr<CorvaneCupRewardGrant>& grant, const std::vector<EventsData::RankPrize>& prizes,
                int rank) {
    if (rank == 0) return;
    // Finds the first prize whose maxRank isn't below his rank. With prizes up to 1, 3 and 10,
    // rank 2 gets the second and rank 11 nothing.
    const auto won = std::ranges::lower_bound(prizes, rank, {}, &EventsData::RankPrize::maxRank);
    if (won == prizes.end()) return;
    // The lower of his own highest tour and the bracket's top, so the prize can be smaller than
    // the one topPrizes() shows.
    const int tour = std::min(highestTour(user), topTourOf(tx, entry.bracket));
    addGrant(tx, user, grant, GrantReason::corvaneCupComplete, tx.catalogue().rewardOf(won->prize, tour));
    grant->corvaneCupRewardDefn = {grant->grantId, entry.corvaneCupId, rank, won->prize.bag};
    entry.rewardDefnIds.push_back(grant->grantId);
}

GetCorvaneCupRewardSummaryResult topPrizes(Transaction& tx, const GetCorvaneCupRewardSummaryParams&) {
    const CupData& rules = rulesOf(tx);
    CorvaneCupRewardSummary summary;
    // Divisions that share a bracket write the same values again, which does no harm.
    for (const auto& [division, bracket] : rules.brackets) {
        const int tour = topTourOf(tx, bracket);
        const auto itemOf = [&](const Prize& prize) -> CorvaneCupRewardItem {
            const int coins = prize.coins + tx.catalogue().fees(prize.fees, tour);
            return {coins, prize.cash, prize.bag.value_or(BagType::bronze), tour, {}, prize.cueBalls};
        };
        summary.topCorvaneCupRewards[bracket] = itemOf(rules.overallPrizes.at(0).prize);
        summary.topTournamentCupRewards[bracket] = itemOf(rules.singlePrizes.at(0).prize);
    }
    // Battles and tournaments share one list of prizes, as they do in settleCup().
    summary.topBattleCupRewards = summary.topTournamentCupRewards;
    return {summary};
}

GetCorvaneCupRewardsResult prizesOf(Transaction& tx, const GetCorvaneCupRewardsParams& asked) {
    GetCorvaneCupRewardsResult result;
    for (const auto& [maxRank, prize] : rulesOf(tx).overallPrizes)
        result.bagRewardPreview.rewards.push_back(
            previewOf(tx.catalogue(), maxRank, prize, topTourOf(tx, asked.bracket)));
    result.rewardTableHash = enumName(asked.bracket);
    return result;
}

// ---- a person's cups ----

void remember(Transaction& tx, User& user, const CorvaneCupEntry& entry) {
    std::vector<CorvaneCupEntry>& past = user.corvaneCupUserData->completedEntries;
    past.push_back(entry);
    if (past.size() <= pastCupsKept) return;
    // Must happen while the oldest entry is still there to name its instance. Without it, the
    // finishes of forgotten cups would pile up in his record.
    tx.open<CupFinishes>(user.id).byInstance.erase(past.front().corvaneCupInstanceId);
    past.erase(past.begin());
}

// Works on a copy of the entry. The ranks are brought up to date first, since statistics and
// prizes depend on them, and the copy is remembered last, when it holds the ids of its grants. A
// player can get up to three prizes, one for each standing.
void settleCup(Transaction& tx, User& user, CorvaneCupEntry entry) {
    const CupData& rules = rulesOf(tx);
    const Finishes finishes = finishesOf(tx, entry, user.id);
    updateRanks(tx, entry, user.id);
    const auto forBattles = std::make_shared<CorvaneCupBattleRewardGrant>();
    forBattles->battleTrophyStats = battleStats(finishes, entry, tx.now());
    grantPrize(tx, user, entry, forBattles, rules.singlePrizes, entry.battleRank);
    const auto forTournaments = std::make_shared<CorvaneCupTournamentRewardGrant>();
    forTournaments->tournamentTrophyStats = tournamentStats(finishes, entry);
    grantPrize(tx, user, entry, forTournaments, rules.singlePrizes, entry.tournamentRank);
    grantPrize(tx, user, entry, std::make_shared<CorvaneCupRewardGrant>(), rules.overallPrizes, entry.corvaneCupRank);
    remember(tx, user, entry);
}

// Puts him into the cup of that time, unless he is in a later one. His bracket is fixed by his first points.
void catchUp(Transaction& tx, User& user, Instant time) {
    std::optional<CorvaneCupEntry>& active = user.corvaneCupUserData->activeEntry;
    // An entry with points stays if its cup still runs at that time, and is settled otherwise. One
    // without points is dropped below and made anew, so its bracket follows his division until he
    // scores. Cups that passed while he was away leave no entry.
    if (active && active->corvaneCupScore > 0) {
        if (active->endTime > time) return updateRanks(tx, *active, user.id);
        settleCup(tx, user, *active);
    }
    // The time asked for can lie before the cup he is in, when an event is ranked late. Then he
    // stays in that cup instead of going back.
    if (active) time = std::max(time, active->startDate);
    active.reset();
    if (isUnlocked(tx, user, CueSchoolUnlock::CorvaneCup))
        active = blankEntry(rulesOf(tx), rulesOf(tx).schedule.at(time), bracketOf(tx, user));
}

// The time used can lag behind the clock. If a cup ended at 12:00, the first event is due at 12:05
// and toRankEvents is ten minutes, it is 11:55, and the cup isn't settled yet.
void onLoaded(Transaction& tx, const UserLoaded& event) {
    // Whoever ranks an event loads its player first: his cup stays open until all that ended with it is ranked.
    const Instant ranked = std::min(tx.now(), firstDue(tx.database()) - toRankEvents);
    catchUp(tx, event.user, ranked);
    // While the ranking lags, the end of that cup may already be past. The later of the two times
    // keeps him from being woken again at once.
    tx.wakeAt(event.user.id, std::max(rulesOf(tx).schedule.at(ranked).end, tx.now() + toRankEvents));
}

// Enters one finish and tells the event through event.cup what it brought. The gain can be 0, when
// the finish isn't among his best that count.
void countFinish(Transaction& tx, const RankedEventFinished& event) {
    if (!event.cup) return;
    // Goes by the end of the event, not by the clock, so the finish falls into the cup in which it
    // was played.
    catchUp(tx, event.user, std::min(event.endTime - toRankEvents, tx.now()));
    std::optional<CorvaneCupEntry>& entry = event.user.corvaneCupUserData->activeEntry;
    if (!entry) return;
    const bool isBattle = event.gameType == GameType::BATTLE;
    // A copy from before the finish, as the entry itself is overwritten by updateRanks() below.
    const CorvaneCupEntry before = *entry;
    tx.open<CupFinishes>(event.user.id)
        .byInstance[entry->corvaneCupInstanceId]
        .push_back({isBattle ? BATTLE : TOURNAMENT, event.eventId, event.name, event.imageUrl, event.rank, event.score,
                    pointsOfRank(rulesOf(tx), event.rank)});
    // After the finish is stored and before the ranks are updated: the cohort takes his row from
    // the board if he is on it, and an old row would give the old score.
    showToOthers(tx, *entry, event.user.id);
    updateRanks(tx, *entry, event.user.id);
    const auto known = [](int rank) { return rank > 0 ? std::optional(rank) : std::nullopt; };
    *event.cup = {entry->corvaneCupScore - before.corvaneCupScore,
                  known(isBattle ? before.battleRank : before.tournamentRank), known(before.corvaneCupRank)};
}

void forget(Transaction& tx, const UserDeleted& event) {
    const auto& entry = event.user.corvaneCupUserData->activeEntry;
    if (CupPeople* const people = entry ? tx.find<CupPeople>(entry->corvaneCupInstanceId) : nullptr)
        std::erase_if(people->rows, [&](const Row& row) { return row.userId == event.user.id; });
}

// ---- for developers ----

Empty endCup(Transaction& tx, const Empty&) {
    const std::optional<CorvaneCupEntry>& active = tx.user().corvaneCupUserData->activeEntry;
    // At exactly its end a cup no longer counts as running, so an entry with points is settled
    // with its prizes, and he moves on to the cup of that moment.
    if (active) catchUp(tx, tx.user(), Instant(active->endTime));
    return {};
}

// In place of what he has done, one result that brings as much as the player has who holds that rank.
void takeRank(Transaction& tx, const CorvaneCupEntry& cup, CorvaneCupType type, std::optional<int> Row::* score,
              int rank) {
    // A copy, because it gets sorted, and the order of the cached rows decides ties in cohortOf().
    std::vector<Row> rivals = rivalsIn(tx, cup);
    require(rank >= 1 && rank <= std::ssize(rivals), "INVALID_REQUEST");
    std::ranges::sort(rivals, std::greater(), score);
    Finishes& finishes = tx.open<CupFinishes>(tx.userId()).byInstance[cup.corvaneCupInstanceId];
    std::erase_if(finishes, [&](const Finish& finish) { return finish.type == type; });
    // Equal points are enough, since his row stands before those of computer players. With rivals
    // at 300, 250 and 200, asking for rank 2 gives him 250 and puts him ahead of the one who has
    // as much.
    finishes.push_back({.type = type, .rank = rank, .points = std::max(1, *(rivals[rank - 1].*score))});
}

Empty setRanks(Transaction& tx, const SetCorvaneCupRanksParams& asked) {
    CorvaneCupEntry& cup = need(tx.user().corvaneCupUserData->activeEntry);
    if (asked.tourRank) takeRank(tx, cup, TOURNAMENT, &Row::tournamentScore, *asked.tourRank);
    if (asked.battleRank) takeRank(tx, cup, BATTLE, &Row::battleScore, *asked.battleRank);
    // Once for both changes, and in the same order as in countFinish(): finishes, board, ranks.
    showToOthers(tx, cup, tx.userId());
    updateRanks(tx, cup, tx.userId());
    return {};
}

// ---- made-up pasts ----

// The oldest first; the last is the running one.
std::vector<CorvaneCupEntry> recentCups(const Transaction& tx, const User& user) {
    const CupData& rules = rulesOf(tx);
    const std::int64_t running = rules.schedule.at(tx.now()).number;
    std::vector<CorvaneCupEntry> cups;
    for (std::int64_t number = running - madeUpCups; number <= running; ++number)
        cups.push_back(blankEntry(rules, rules.schedule.numbered(number), bracketOf(tx, user)));
    return cups;
}

// Gives a player made from a preset some finished cups, without prizes. Whoever has past cups
// already is left alone, so applying a preset twice doesn't add them again.
void givePast(Transaction& tx, const PresetApplied& event) {
    User& user = event.user;
    if (!isUnlocked(tx, user, CueSchoolUnlock::CorvaneCup) || !user.corvaneCupUserData->completedEntries.empty())
        return;
    for (CorvaneCupEntry& cup : recentCups(tx, user)) {
        // The running cup is left out here; catchUp() enters him into it at the end.
        if (cup.endTime > tx.now()) continue;
        // The seed is the preset's name instead of the user's id, so players of one preset and
        // bracket share the same finishes. They are stored under his id, where updateRanks() looks
        // for them.
        tx.open<CupFinishes>(user.id).byInstance[cup.corvaneCupInstanceId] = madeUpFinishes(tx, cup, event.name);
        updateRanks(tx, cup, user.id);
        remember(tx, user, cup);
    }
    catchUp(tx, user, tx.now());
}

void summarize(Transaction& tx, const SummaryAsked& asked) {
    std::vector<CorvaneCupEntry>& entries = asked.summary.corvaneCupEntries;
    entries = asked.user.corvaneCupUserData->combineActiveAndCompletedEntries(tx.now());
    // Computer players have no stored entries worth showing, so theirs are made from the schedule,
    // turned to put the newest first, and ranked on the spot.
    if (!Population::isComputer(asked.user.id)) return;
    entries = recentCups(tx, asked.user);
    std::ranges::reverse(entries);
    for (CorvaneCupEntry& entry : entries) updateRanks(tx, entry, asked.user.id);
}

// ---- what anybody may ask ----

CorvaneCupEntry cupOf(const Transaction& tx, const CupPlayerParams& asked) {
    // The instance id alone doesn't say which bracket it belongs to, so each is tried in turn. The
    // entry found has no scores; callers get those from the cohort.
    const CupData& rules = rulesOf(tx);
    for (const auto& [division, bracket] : rules.brackets) {
        if (const auto cup = rules.schedule.find("corvaneCup." + enumName(bracket), asked.corvaneCupInstanceId))
            return blankEntry(rules, *cup, bracket);
    }
    throw Refusal("UNKNOWN_CUP");
}

GetCorvaneCupLeaderboardResult leaders(Transaction& tx, const CupPlayerParams& asked) {
    const std::vector<Row> cohort = cohortOf(tx, cupOf(tx, asked), asked.userId);
    GetCorvaneCupLeaderboardResult result;
    // Fills the two lists of ids for one standing and adds the rows they need to the result. A
    // player who is in several lists gets one entry, and it carries his ranks in all three
    // standings.
    const auto list = [&](Standing standing, std::vector<std::string>& top, std::vector<std::string>& near) {
        const std::optional<int> own = cohort.front().*standing.rank;
        std::vector<Row> rows = cohort;
        // Rows without a rank sort to the front, and the checks below pass over them.
        std::ranges::sort(rows, {}, standing.rank);
        for (const Row& row : rows) {
            const std::optional<int> rank = row.*standing.rank;
            // For a player ranked 12, ranks 7 to 10 are both leaders and neighbours. If he has no
            // rank himself, he gets the leaders and no neighbours.
            const bool isLeader = rank && *rank <= leadersShown,
                       isNear = rank && own && std::abs(*rank - *own) <= neighboursShown;
            if (isLeader) top.push_back(row.userId);
            if (isNear) near.push_back(row.userId);
            if ((isLeader || isNear) && !firstWhere(result.entries, &Row::userId, row.userId))
                result.entries.push_back(row);
        }
    };
    list(overall, result.topCorvaneCupPlayers, result.userLocalCorvaneCupPlayers);
    list(inTournaments, result.topTournamentPlayers, result.userLocalTournamentPlayers);
    list(inBattles, result.topBattlePlayers, result.userLocalBattlePlayers);
    return result;
}

GetCorvaneCupTournamentTrophiesResult tournamentTrophies(Transaction& tx, const CupPlayerParams& asked) {
    const CorvaneCupEntry cup = cupOf(tx, asked);
    const Row own = cohortOf(tx, cup, asked.userId).front();
    GetCorvaneCupTournamentTrophiesResult result{
        cup.corvaneCupId, own.tournamentRank, cup.bracket, own.tournamentScore, {}};
    // Shows the finishes that make up his score, the best first, and not the rest that he played.
    for (const Finish& finish : counted(rulesOf(tx), finishesOf(tx, cup, asked.userId), TOURNAMENT)) {
        result.tournamentEntries.push_back({finish.eventId, 0, finish.rank, finish.score, finish.score, finish.name,
                                            finish.name, finish.imageUrl, 1, finish.points});
    }
    return result;
}

GetCorvaneCupBattleTrophiesResult battleTrophies(Transaction& tx, const CupPlayerParams& asked) {
    const CorvaneCupEntry cup = cupOf(tx, asked);
    const Row own = cohortOf(tx, cup, asked.userId).front();
    const Finishes finishes = finishesOf(tx, cup, asked.userId);
    const BattleTrophyStats stats = battleStats(finishes, cup, tx.now());
    // The averages and counts cover each battle he played, while the tiebreaker score adds up just
    // those that count towards his points.
    return {.corvaneCupId = cup.corvaneCupId,
            .corvaneCupBattleRank = own.battleRank,
            .bracket = cup.bracket,
            .corvaneCupBattleScore = own.battleScore,
            .firstPlaceFinishes = stats.firstPlaceFinishes,
            .topTenFinishes = stats.topTenFinishes,
            .avgCCPoints = average(ofType(finishes, BATTLE), &Finish::points),
            .tiebreakerScore = total(counted(rulesOf(tx), finishes, BATTLE), &Finish::score),
            .avgFinishPosition = stats.avgFinishPosition,
            .avgBattlesPerDay = stats.avgBattlesPerDay,
            .avgScore = stats.avgScore,
            .totalBattles = stats.totalBattles};
}

}  // namespace

void addCup(Routes& routes, const Catalogue& catalogue) {
    // Checked at the start so that a gap in the data shows up here, and not later as a failed
    // lookup when a player of that division is loaded.
    for (const LeagueDivisionDefn& division : catalogue.data<LeaguesData>().divisions)
        if (!catalogue.data<CupData>().brackets.contains(division.divisionType))
            catalogue.fail(CupData::file, "\"" + enumName(division.divisionType) + "\" has no bracket");
    routes.on<UserLoaded>(onLoaded);
    routes.on<RankedEventFinished>(countFinish);
    routes.on<UserDeleted>(forget);
    // Runs when a board's due time has come, and frees what showToOthers() has stored.
    routes.due<CupPeople>([](Transaction& tx, CupPeople& people) { tx.remove(people); });
    routes.on<PresetApplied>(givePast);
    routes.on<SummaryAsked>(summarize);
    routes.command<GetCorvaneCupLeaderboardCommand>(leaders);
    routes.command<GetCorvaneCupTournamentTrophiesCommand>(tournamentTrophies);
    routes.command<GetCorvaneCupBattleTrophiesCommand>(battleTrophies);
    routes.command<GetCorvaneCupRewardSummaryCommand>(topPrizes);
    routes.command<GetCorvaneCupRewardsCommand>(prizesOf);
    routes.command<EndCorvaneCupCommand>(endCup, {.isForDevelopers = true});
    routes.command<SetCorvaneCupRanksCommand>(setRanks, {.isForDevelopers = true});
}

}  // namespace server
