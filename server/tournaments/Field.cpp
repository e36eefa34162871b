#include "server/tournaments/Field.h"

#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/features/tournaments/api/TournamentCommands.h"
#include "game/online/models/RecordHelpers.h"
#include "server/catalogue/Sketch.h"
#include "server/core/Routes.h"

namespace server {

namespace {

using Card = TournamentField::Card;
using Row = TournamentLeaderboard::Entry;
using TableScore = TournamentScorecard::ChallengeScore;

constexpr std::size_t mostFieldsAtOnce = 64;
constexpr double easeOfBreak = 0.6, easeWithClosedPockets = 0.85;
constexpr int mineSprungPct = 40, forbiddenBallHitPct = 6;

Row rowOf(std::string userId, const Card& card) {
    Row row;
    row.userId = std::move(userId);
    row.scorecard = card;
    for (const TableScore& table : card.challengeScores) {
        if (!table.challengeCompleted) continue;
        row.score += table.score;
        row.tiebreaker += table.tiebreaker;
        ++row.thruChallenge;
    }
    row.roundFinal = row.thruChallenge == std::ssize(card.challengeScores);
    return row;
}

bool ranksBefore(const Tournament& tournament, const Row& one, const Row& other) {
    const int sign = tournament.series->forPoints ? 1 : -1;
    return std::tuple(one.thruChallenge, sign * one.score, one.tiebreaker) >
           std::tuple(other.thruChallenge, sign * other.score, other.tiebreaker);
}

// A computer player at one table, scored as a person would be.
class DiceTable {
public:
    DiceTable(const Rival& rival, const TournamentChallengeConfig& rules, Random& dice)
        : rival(rival), rules(rules), dice(dice) {}

    void clear(const GameLayout& layout) {
        using enum TournamentChallengeStyle;
        int balls = layout.targetBallCount();
        for (std::size_t mine = 0; mine < layout.mTargetRings.size(); ++mine) balls += hits(mineSprungPct);
        const double ease = rules.hasStyle(deadPockets) || rules.hasStyle(eliminator) ? easeWithClosedPockets : 1;
        for (bool isBreak = true; balls > 0; isBreak = false) {
            const Rival::Shot shot = rival.shoot(dice, isBreak ? ease * easeOfBreak : ease);
            takes = takes + shot.takes;
            balls -= shot.pots;
            count(shot);
            if (rules.hasStyle(blockerBalls) && hits(forbiddenBallHitPct))
                score.score += rules.getObstacleBallHitPoints();
            if (rules.hasStyle(explodingBalls) && hits(forbiddenBallHitPct))
                score.score += rules.getExplodingBallHitPoints();
        }
        score.challengeCompleted = true;
    }

    TableScore score;
    Duration takes;

private:
    bool hits(int percent) { return dice.range(0, 100) < percent; }

    void count(const Rival::Shot& shot) {
        const TournamentChallengePocketPointsConfig* const forPoints = rules.pocketPointsConfig();
        if (!forPoints) score.score += TournamentChallengeStandardConfig::POINTS_FOR_TAKING_A_SHOT;
        if (shot.scratches) score.score += rules.getScratchPoints();
        if (shot.pots) {
            score.score += rules.getPocketPoints(shot.pocketId, streak);
            if (!forPoints) score.tiebreaker += 2 * std::max(streak, 0);
            streak = std::max(streak, 0) + 1;
        } else {
            streak = streak > 0 || !forPoints ? 0 : std::max(streak - 1, -forPoints->beastModeStreak);
            if (forPoints) score.score -= forPoints->lostPointsForMissedShot * streak;
        }
    }

    const Rival& rival;
    const TournamentChallengeConfig& rules;
    Random& dice;
    int streak = 0;  // below zero: misses in a row
};

class Standings {
public:
    Standings(const Catalogue& catalogue, const TournamentField& field, Instant now)
        : catalogue(catalogue),
          field(field),
          tournament(Tournament::of(catalogue, field.tournamentId)),
          now(now),
          rivals(
              rivalsOf(catalogue, field.division, field.id,
                       tournament.division(field.division).maxParticipants - static_cast<int>(field.persons.size()))) {}

    std::vector<Row> ofStage(int stage) const {
        if (now < tournament.times(stage).startTime) return {};
        std::vector<Row> rows;
        for (const TournamentField::Person& person : field.persons) {
            if (const Card* const best = person.bestRounds.find(stage)) rows.push_back(rowOf(person.userId, *best));
            if (person.openRound && stage == field.stagesSettled)
                rows.push_back(rowOf(person.userId, *person.openRound));
        }
        const std::vector<Row> before = stage > 0 ? upTo(stage - 1) : std::vector<Row>();
        for (const Rival& rival : rivals) {
            const Row* const earlier = firstWhere(before, &Row::userId, rival.id);
            if (stage > 0 && (!earlier || earlier->eliminatedStageIndex)) continue;
            rows.push_back(rowOf(rival.id, roundOf(rival, stage)));
        }
        if (isOver(stage)) std::erase_if(rows, [](const Row& row) { return !row.roundFinal; });
        return ranked(std::move(rows));
    }

    // Each player's rounds added up, with the cut after that stage.
    std::vector<Row> upTo(int stage) const {
        std::vector<Row> rows = stage > 0 ? upTo(stage - 1) : std::vector<Row>();
        std::set<std::string> counted;
        for (Row& row : rows) row.scorecard.reset();
        for (const Row& round : ofStage(stage)) {
            if (!counted.insert(round.userId).second) continue;
            Row* const sum = firstWhere(rows, &Row::userId, round.userId);
            if (sum)
                add(round, *sum);
            else
                rows.push_back(round);
        }
        for (Row& row : rows) row.roundFinal &= counted.contains(row.userId);
        rows = ranked(std::move(rows));
        if (!isOver(stage) || stage + 1 == tournament.stageCount()) return rows;
        for (Row& row : rows) {
            const bool isThrough =
                counted.contains(row.userId) && row.rank <= tournament.stage(field.division, stage).cutLine;
            if (!isThrough && !row.eliminatedStageIndex) row.eliminatedStageIndex = stage;
        }
        return rows;
    }

    int lastStage() const { return tournament.config->getActiveStageIndex(now); }
    bool hasStage(int stage) const { return stage >= 0 && stage < tournament.stageCount(); }

private:
    bool isOver(int stage) const { return now >= tournament.times(stage).endTime; }

    static void add(const Row& round, Row& sum) {
        sum.baseScore = std::exchange(sum.score, sum.score + round.score);
        sum.baseTiebreaker = std::exchange(sum.tiebreaker, sum.tiebreaker + round.tiebreaker);
        sum.thruChallenge += round.thruChallenge;
        sum.roundFinal = round.roundFinal;
        sum.eliminatedStageIndex.reset();  // he has bought back in
    }

    std::vector<Row> ranked(std::vector<Row> rows) const {
        std::ranges::stable_sort(rows, [this](const Row& a, const Row& b) { return ranksBefore(tournament, a, b); });
        std::set<std::string> seen;
        for (Row& row : rows) {
            const bool counts = row.thruChallenge > 0 && seen.insert(row.userId).second;
            row.rank = counts ? std::optional(static_cast<int>(seen.size())) : std::nullopt;
        }
        return rows;
    }

    // As far as he has got by now.
    Card roundOf(const Rival& rival, int stage) const {
        Random dice(seedOf(field.id + rival.id + "/" + std::to_string(stage)));
        Card card;
        std::vector<Duration> doneAfter;
        for (const auto& challenge : tournament.stage(field.division, stage).challengeInfo) {
            DiceTable table(rival, *challenge, dice);
            table.clear(need(catalogue.findLayout(challenge->layoutId)));
            card.challengeScores.push_back(table.score);
            doneAfter.push_back(table.takes + (doneAfter.empty() ? Duration::zero() : doneAfter.back()));
        }
        const Instant start = startOf(stage, doneAfter.back(), dice);
        for (std::size_t table = 0; table < doneAfter.size(); ++table) {
            if (now < start + doneAfter[table]) card.challengeScores[table] = {};
        }
        return card;
    }

    // They gather around the field's opening, most of them early, so that it moves while a person plays. All finish
    // in time.
    Instant startOf(int stage, Duration takes, Random& dice) const {
        const TournamentsData& rules = catalogue.data<TournamentsData>();
        const auto [opens, closes] = tournament.times(stage);
        const Instant middle = std::max(field.opened, opens);
        const Instant latest = std::min(middle + rules.rivalsStartAfter.toDuration(), closes - takes);
        const Instant earliest = std::min(std::max(middle - rules.rivalsStartBefore.toDuration(), opens), latest);
        return earliest + (latest - earliest) * std::pow(dice.range(0.f, 1.f), 2);
    }

    const Catalogue& catalogue;
    const TournamentField& field;
    const Tournament tournament;
    const Instant now;
    const std::vector<Rival> rivals;
};

const TournamentField* fieldOfCaller(Transaction& tx, const std::string& id) {
    const TournamentField* const field = tx.find<TournamentField>(id);
    if (!field || !Tournament::isKnown(tx.catalogue(), field->tournamentId)) return nullptr;
    return firstWhere(field->persons, &TournamentField::Person::userId, tx.userId()) ? field : nullptr;
}

GetTournamentLeaderboardResult leaderboard(Transaction& tx, const GetTournamentLeaderboardParams& asked) {
    const TournamentField* const field = fieldOfCaller(tx, asked.tournamentInstanceId);
    if (!field) return {};
    return {std::make_shared<TournamentLeaderboard>(
        TournamentLeaderboard{standingsOf(tx.catalogue(), *field, asked.stageIndex, tx.now())})};
}

GetLatestTournamentEntriesResult latestEntries(Transaction& tx, const GetLatestTournamentEntriesParams& asked) {
    require(asked.tournamentInstanceIds.size() <= mostFieldsAtOnce, "TOO_LARGE");
    GetLatestTournamentEntriesResult result;
    for (const std::string& id : asked.tournamentInstanceIds) {
        const TournamentField* const field = fieldOfCaller(tx, id);
        if (!field) continue;
        const std::vector<Row> rows = standingsOf(tx.catalogue(), *field, std::nullopt, tx.now());
        if (const Row* const own = firstWhere(rows, &Row::userId, tx.userId())) result.tournamentEntries.set(id, *own);
    }
    return result;
}

}  // namespace

void TournamentField::describe(TypeDescription<TournamentField>& type) {
    using D = TournamentField;
    type.field("id", &D::id)
        .field("tournamentId", &D::tournamentId)
        .field("division", &D::division)
        .field("opened", &D::opened)
        .field("persons", &D::persons)
        .field("stagesSettled", &D::stagesSettled)
        .field("due", &D::due);
}

void TournamentField::Person::describe(TypeDescription<Person>& type) {
    type.field("userId", &Person::userId)
        .field("bestRounds", &Person::bestRounds)
        .field("openRound", &Person::openRound)
        .field("wantsBackIn", &Person::wantsBackIn)
        .field("lateFee", &Person::lateFee);
}

TournamentField::Person& TournamentField::person(const std::string& userId) {
    return need(firstWhere(persons, &Person::userId, userId));
}

TournamentField& joinField(Transaction& tx, const Tournament& tournament, DivisionType division,
                           const std::string& userId) {
    for (int number = 1;; ++number) {
        auto& field =
            tx.open<TournamentField>(tournament.id() + "." + enumName(division) + "." + std::to_string(number));
        if (std::ssize(field.persons) >= tx.catalogue().data<TournamentsData>().personsAField) continue;
        if (field.persons.empty()) {
            field.tournamentId = tournament.id();
            field.division = division;
            field.opened = tx.now();
            field.due = tournament.times(0).endTime;
        }
        field.persons.emplace_back().userId = userId;
        return field;
    }
}

bool isBetterRound(const Tournament& tournament, const Card& one, const Card& other) {
    return ranksBefore(tournament, rowOf("", one), rowOf("", other));
}

std::vector<Row> standingsOf(const Catalogue& catalogue, const TournamentField& field, std::optional<int> stage,
                             Instant now) {
    const Standings standings(catalogue, field, now);
    if (!stage) return standings.upTo(standings.lastStage());
    return standings.hasStage(*stage) ? standings.ofStage(*stage) : std::vector<Row>();
}

std::vector<Row> finalStandingsOf(const Catalogue& catalogue, const TournamentField& field, int stage) {
    return Standings(catalogue, field, Tournament::of(catalogue, field.tournamentId).times(stage).endTime).upTo(stage);
}

void addTournamentFields(Routes& routes) {
    routes.command<GetTournamentLeaderboardCommand>(leaderboard);
    routes.command<GetLatestTournamentEntriesCommand>(latestEntries);
}

}  // namespace server
