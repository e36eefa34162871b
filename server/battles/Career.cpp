// What a player's battles add up to: his figures, and the boards of coins won.
#include "engine/types/TypeDescription.h"
#include "game/features/battles/api/BattleCommands.h"
#include "game/features/battles/api/BattleUserData.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/UserSummary.h"
#include "server/battles/Field.h"
#include "server/core/Routes.h"
#include "server/features/Accounts.h"
#include "server/features/CoinBoards.h"
#include "server/features/Features.h"
#include "server/features/RankedEvents.h"

namespace server {

namespace {

using Stats = BattleUserData::BattleDivisionStats;
using HighScore = UserSummary::BattleChallengeHighScoreTypes;

// The length of the lists of high scores, which are indexed by the values of `HighScore`. A
// further kind of stage needs a higher number here.
constexpr std::size_t kindsOfStage = 3;
constexpr int battlesOfVeteran = 9;

// One record for each user, under his id. `coinsThatWeek` counts for the week in `week` alone and
// isn't cleared when that week is over, so whoever reads it must compare the week too.
struct BattleWinnings {
    static constexpr const char* kind = "battleWinnings";
    std::string id;
    std::int64_t coins = 0, week = 0, coinsThatWeek = 0;

    static void describe(TypeDescription<BattleWinnings>& type) {
        type.field("id", &BattleWinnings::id)
            .field("coins", &BattleWinnings::coins)
            .field("week", &BattleWinnings::week)
            .field("coinsThatWeek", &BattleWinnings::coinsThatWeek);
    }
};

void addFinish(Stats& stats, int rank, bool wasInFinal, std::int64_t coinsWon) {
    ++stats.attempts;
    ++stats.finalRankCounts[rank];
    stats.finalRoundCount += wasInFinal;
    stats.coinsWon += coinsWon;
}

void noteScore(Stats& stats, const PoolBattleStageConfig& stage, int points) {
    // A stage that is neither of the first two kinds counts as the six-ball challenge.
    const HighScore kind = stage.isSixBallManiaConfig() ? HighScore::sixBallMania
                           : stage.isTargetRingConfig() ? HighScore::targetChallenge
                                                        : HighScore::sixBallChallenge;
    // Fresh figures may have a shorter list. Resizing adds zeros and keeps the scores that are
    // there, so the index below is within range.
    stats.challengeHighScores.resize(kindsOfStage);
    int& best = stats.challengeHighScores[static_cast<std::size_t>(kind)];
    best = std::max(best, points);
}

// Invents the figures of a number of battles from the dice alone, so the same seed and catalogue
// give the same past. The order of the draws is part of that: one more draw in between changes all
// that follow.
Stats madeUpPast(const Catalogue& catalogue, Random& dice, DivisionType division, int battles) {
    const EventsData& events = catalogue.data<EventsData>();
    const auto& stages = catalogue.data<BattlesData>().stages;
    Stats stats;
    for (int played = 0; played < battles; ++played) {
        const int rank = 1 + dice.range(0, events.maxParticipants);
        // Finds the first prize whose `maxRank` isn't below the rank, which needs the prizes
        // sorted by it. With prizes up to ranks 1, 3 and 10, rank 2 gets the second, and rank 11
        // gets none and wins 0.
        const auto prize = std::ranges::lower_bound(events.prizes, rank, {}, &EventsData::RankPrize::maxRank);
        const double fees = prize == events.prizes.end() ? 0 : prize->prize.fees;
        int reached = 0;
        for (const auto& stage : stages) {
            const int pots = dice.range(3, 10);
            // The factor brings the pots to the scale of the stage's kind: 5 pots make 5, 100 or
            // 700 points.
            noteScore(stats, *stage, pots * (stage->isSixBallConfig() ? 1 : stage->isTargetRingConfig() ? 20 : 140));
            // Counted before the cut, as the stage in which a player drops out was played as well.
            // With cut lines of 25 and 10, rank 12 reaches two stages.
            ++reached;
            if (rank > stage->cutLine) break;
        }
        addFinish(stats, rank, reached == std::ssize(stages),
                  static_cast<int>(fees * eventDivision(catalogue, division).fee));
    }
    return stats;
}

// Seeded by the player's id, so nothing has to be stored, and his summary and the leaderboard show
// the same past. The number of battles is the first draw, made before the function runs.
Stats pastOf(const Catalogue& catalogue, const ComputerPlayer& player) {
    Random dice(seedOf(player.id + " battles"));
    return madeUpPast(catalogue, dice, divisionOf(catalogue, player), dice.range(0, 4 * player.tour));
}

void givePast(Transaction& tx, const PresetApplied& event) {
    if (event.name != "veteran") return;
    Random dice(seedOf("a veteran's battles"));
    const Stats& past = event.user.battleUserData->stats[DivisionType::Rookie] =
        madeUpPast(tx.catalogue(), dice, DivisionType::Rookie, battlesOfVeteran);
    // Just the total is set. The week's coins stay untouched, so an invented past doesn't lift a
    // veteran on the weekly board.
    tx.open<BattleWinnings>(event.user.id).coins = past.coinsWon;
}

void summarize(Transaction& tx, const SummaryAsked& asked) {
    // A copy, so that a computer player's invented figures don't get into the user's record.
    BattleUserData own = *asked.user.battleUserData;
    if (const ComputerPlayer* const player = tx.catalogue().population().find(asked.user.id))
        own.stats.set(divisionOf(tx.catalogue(), *player), pastOf(tx.catalogue(), *player));
    UserSummary& summary = asked.summary;
    summary.battleAttempts = own.getCompletedCount();
    summary.battleFinalRoundsReached = own.getFinalRoundsReached();
    summary.battleWins = own.getTotalWins();
    summary.battleWinsAbove25 = own.getTotalWinsAbove25();
    summary.battleChallengeHighScores.assign(kindsOfStage, 0);
    // Takes the best score of each kind over all divisions. The transformation ends with the
    // shorter list, so a division without scores changes nothing.
    for (const auto& [division, stats] : own.stats)
        std::ranges::transform(stats.challengeHighScores, summary.battleChallengeHighScores,
                               summary.battleChallengeHighScores.begin(), std::ranges::max);
}

GetBattleLeaderboardResult leaders(Transaction& tx, const GetBattleLeaderboardParams& asked) {
    CoinBoard board(tx, asked.leaderboardSpan);
    // Persons come from their stored records, together with the week that their weekly coins
    // belong to; computer players are worked out anew for each request.
    for (const std::string& id : tx.idsOf(BattleWinnings::kind)) {
        const BattleWinnings& won = need(tx.find<BattleWinnings>(id));
        board.addPerson(id, won.coins, won.week, won.coinsThatWeek);
    }
    board.addComputerPlayers([&](const ComputerPlayer& player) { return pastOf(tx.catalogue(), player).coinsWon; });
    return board.answer<GetBattleLeaderboardResult>();
}

}  // namespace

void addToBattleCareer(Transaction& tx, User& user, const Battle& battle, const BattleField& field, int rank,
                       std::int64_t coinsWon) {
    Stats& stats = user.battleUserData->stats[field.division];
    addFinish(stats, rank, field.stage + 1 == battle.stageCount(), coinsWon);
    // One result for each stage that the field has played. The user must have a row in all of
    // them, or `need` fails.
    for (std::size_t stage = 0; stage < field.results.size(); ++stage)
        noteScore(stats, *battle.data.stages.at(stage),
                  need(firstWhere(field.results[stage].rows, &BattleStageLeaderboard::Row::userId, user.id)).points);
    BattleWinnings& won = tx.open<BattleWinnings>(user.id);
    // `exchange` stores the battle's week and returns the one before, so a new week starts from
    // zero before the coins are added: 500 coins of last week and 50 won now leave 50 for the
    // week. The week is that of the battle's start, also when it ends in the next.
    if (std::exchange(won.week, weekOf(battle.start)) != weekOf(battle.start)) won.coinsThatWeek = 0;
    won.coins += coinsWon;
    won.coinsThatWeek += coinsWon;
}

void addBattleCareers(Routes& routes) {
    routes.on<PresetApplied>(givePast);
    routes.on<SummaryAsked>(summarize);
    routes.command<GetBattleLeaderboardCommand>(leaders);
}

}  // namespace server
