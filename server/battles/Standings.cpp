// Who stands where in a stage. A computer player's shots follow from dice and the clock, so nothing of them is stored.
#include "engine/types/EnumName.h"
#include "game/core/collections/Collections.h"
#include "game/online/models/RecordHelpers.h"
#include "server/battles/Field.h"
#include "server/features/RankedEvents.h"

namespace server {

namespace {

using Row = BattleStageLeaderboard::Row;

constexpr double easeOfTargets = 0.7;

// The outer of two throws: the middle is the rarest.
int pointsOnTarget(const TargetChallengeStageConfig& targets, Random& dice) {
    const int rings = static_cast<int>(targets.ringPoints.size());
    const int first = dice.range(0, rings), second = dice.range(0, rings);
    return getOrDefault(targets.ringPoints, std::max(first, second));
}

// The streak is the number of pots in a row before this one, as rowOf raises it afterwards. A
// stage with neither config gives 1 point for a pot.
int pointsOfPot(const PoolBattleStageConfig& stage, const Rival::Shot& shot, int streak, Random& dice) {
    if (const auto* const targets = stage.targetRingConfig()) return pointsOnTarget(*targets, dice);
    const auto* const mania = stage.sixBallManiaConfig();
    return mania ? mania->pointsAt(shot.pocketId, streak) - mania->pocketPointsIncr.of(shot.pocketId) : 1;
}

// The dice come by value with the same seed at each call, so the same shots are played again from
// the start and a later time just adds to them. Shots taking 10, 12 and 9 seconds with 25 played
// give two: the third would leave -6. Another throw anywhere in between would change all that
// follow.
Row rowOf(const Rival& rival, const PoolBattleStageConfig& stage, Random dice, Duration played) {
    Row row{.userId = rival.id, .rank = {}};
    for (;;) {
        const Rival::Shot shot = rival.shoot(dice, stage.isTargetRingConfig() ? easeOfTargets : 1);
        played = played - shot.takes;
        // A shot that ends just now counts. Before the input starts, played is negative and the
        // row stays empty.
        if (played < Duration::zero()) return row;
        const int points = shot.pots        ? pointsOfPot(stage, shot, row.consecutiveStreak, dice)
                           : shot.scratches ? -stage.pointsLostForScratch
                                            : 0;
        ++row.attemptsCount;
        row.points += points;
        row.maxAttemptPoints = std::max(row.maxAttemptPoints, points);
        (stage.isTargetRingConfig() ? row.targetsHitCount : row.pocketedBallsCount) += shot.pots;
        row.consecutiveStreak = shot.pots ? row.consecutiveStreak + 1 : 0;
        row.maxConsecutiveStreak = std::max(row.maxConsecutiveStreak, row.consecutiveStreak);
    }
}

// Who hasn't shot stands last; of equal points those with fewer shots are better.
bool isAhead(const Row& one, const Row& other) {
    // One shot with -5 points stands before no shot at all. The count is negated because the
    // greater tuple is the better one.
    const auto merit = [](const Row& row) { return std::tuple(row.attemptsCount > 0, row.points, -row.attemptsCount); };
    return merit(one) > merit(other);
}

}  // namespace

bool BattleField::isStillIn(const std::string& userId) const {
    if (stage == 0) return true;
    // Being cut lasts: who isn't on the board of the stage before has no row to find, and so isn't
    // on this one either. That stage has to be ranked already, or at throws.
    const BattleStageLeaderboard& before = results.at(stage - 1);
    const Row* const row = firstWhere(before.rows, &Row::userId, userId);
    return row && row->rank <= before.maxAdvancingRank;
}

std::string rivalsIdOf(const Battle& battle, DivisionType division) { return battle.id + ' ' + enumName(division); }

BattleStageLeaderboard standingsOf(const Battle& battle, const BattleField& field, Instant time) {
    const PoolBattleStageConfig& stage = *battle.data.stages.at(field.stage);
    const Battle::StageTimes times = battle.times(field.stage);
    const Duration played = std::min(time, times.inputEnd) - times.inputStart;
    // With 8 places and 5 persons, 3 computer players fill up. Persons who are cut stay in the
    // list, which keeps this number the same from stage to stage.
    const int rivals = battle.catalogue.data<EventsData>().maxParticipants - static_cast<int>(field.persons.size());

    BattleStageLeaderboard board{{}, stage.cutLine};
    for (const Rival& rival : rivalsOf(battle.catalogue, field.division, rivalsIdOf(battle, field.division), rivals)) {
        if (field.isStillIn(rival.id))
            board.rows.push_back(
                rowOf(rival, stage, Random(seedOf(battle.id + rival.id + ' ' + std::to_string(field.stage))), played));
    }
    for (const BattleEntrant& person : field.persons)
        if (field.isStillIn(person.userId)) board.rows.emplace_back(person.row).userId = person.userId;
    // Ties keep the order in which they were put in, computer players before persons, so equal
    // rows don't change places between two calls.
    std::ranges::stable_sort(board.rows, isAhead);
    for (int rank = 0; Row & row : board.rows) row.rank = ++rank;
    return board;
}

}  // namespace server
