/*
 * Turns the tournament data of the catalogue into complete configs and serves them to clients. An
 * id leads through the schedules to a series and one of its occurrences; from these and the shared
 * rules the constructor builds stage times, the entry rule, and prices and tables for each
 * division. A topic lists the tournaments that are shown now, together with the user's
 * eligibility, and two commands answer for a single id. addTournamentSchedule() registers all
 * three after it has tried the data of each series, so later code can count on series that have
 * layouts.
 */
#include "server/tournaments/Tournament.h"

#include "engine/types/TypeDescription.h"
#include "game/features/tournaments/api/TournamentCommands.h"
#include "game/features/tournaments/api/TournamentTopic.h"
#include "game/online/models/RecordHelpers.h"
#include "server/core/Routes.h"
#include "server/core/Transaction.h"
#include "server/tournaments/Career.h"

namespace server {

namespace {

using Series = TournamentsData::Series;
using Stages = std::vector<std::shared_ptr<TournamentConfigItem::DivisionStageConfig>>;

// The result is dereferenced right after the check, so this relies on catalogue.fail() not
// returning.
const Series& seriesOf(const Catalogue& catalogue, const std::string& id) {
    const std::vector<Series>& all = catalogue.data<TournamentsData>().tournaments;
    const auto found = std::ranges::find(all, id, &Series::id);
    if (found == all.end()) catalogue.fail(TournamentsData::file, '"' + id + "\" is no series");
    return *found;
}

// A layout can have several styles, listed in the fixed order of these checks: obstacle balls and
// target rings together give blockerBalls, then mineFields. The pocket rule adds either eliminator
// or deadPockets, not both. `standard` appears only when nothing else applies.
std::vector<TournamentChallengeStyle> stylesOf(const GameLayout& layout) {
    using enum TournamentChallengeStyle;
    const auto hasBall = [&](ChallengeBall::BallType type) {
        return std::ranges::any_of(layout.mPoolBalls, [type](const GameLayout::MPoolBall& ball) {
            return ball.challengeBallConfig && ball.challengeBallConfig->ballType == type;
        });
    };
    std::vector<TournamentChallengeStyle> styles;
    if (hasBall(ChallengeBall::BallType::ObstacleBall)) styles.push_back(blockerBalls);
    if (const auto& rules = layout.challengeMetaInfo; rules && rules->usePocketRule)
        styles.push_back(rules->invalidatePocketOnSinkingBall ? eliminator : deadPockets);
    if (!layout.mTargetRings.empty()) styles.push_back(mineFields);
    if (hasBall(ChallengeBall::BallType::ExplodingBall)) styles.push_back(explodingBalls);
    if (styles.empty()) styles.push_back(standard);
    return styles;
}

// The class of the config tells the two ways of scoring apart. A series for points gets its own
// copy of the shared point rules, so a change to one challenge doesn't reach the catalogue.
std::shared_ptr<TournamentChallengeConfig> challengeOf(const Catalogue& catalogue, const Series& series,
                                                       const std::string& layoutId) {
    const TournamentsData& rules = catalogue.data<TournamentsData>();
    std::shared_ptr<TournamentChallengeConfig> challenge = std::make_shared<TournamentChallengeStandardConfig>();
    if (series.forPoints) challenge = std::make_shared<TournamentChallengePocketPointsConfig>(rules.points);
    challenge->layoutId = layoutId;
    challenge->styles = stylesOf(need(catalogue.findLayout(layoutId)));
    // The chain gives all five fouls the same loss, counted in points or in strokes according to
    // the series.
    challenge->pointsLostForScratch = challenge->pointsLostForHittingCueballOutOfTable =
        challenge->pointsLostForExplosion = challenge->pointsLostForSinkingInDeadPocket =
            challenge->pointsLostForHittingObstacleBall = series.forPoints ? rules.pointsLost : rules.strokesLost;
    return challenge;
}

// Lists the tournaments of the other series in which a finish counts. The window opens `since`
// before the start and closes with this tournament: for one from day 10 to day 12 and seven days
// of `since`, it runs from day 3 to day 12.
std::shared_ptr<TournamentConfigItem::TournamentFinishesRule> finishesRule(const Catalogue& catalogue,
                                                                           const TournamentsData::Qualifier& qualifier,
                                                                           const Occurrence& occurrence) {
    const Series& series = seriesOf(catalogue, qualifier.series);
    const auto rule = std::make_shared<TournamentConfigItem::TournamentFinishesRule>();
    rule->quantity = 1;
    rule->maxFinalRank = qualifier.maxRank;
    rule->startTime = occurrence.start - qualifier.since.toDuration();
    rule->endTime = occurrence.end;
    // Walks the occurrences by number until one ends after the window. One that ends exactly at
    // the window's end still counts; one that ends exactly at its start doesn't, which the test in
    // the body sees to.
    for (Occurrence each = series.schedule.at(rule->startTime); each.end <= rule->endTime;
         each = series.schedule.numbered(each.number + 1))
        if (each.end > rule->startTime) rule->tournamentIds.push_back(each.id(series.id));
    return rule;
}

// Prices are whole coins, rounded down: half of a fee of 25 is 12.5 and becomes 12.
CurrencyPrice coins(double amount) { return {std::floor(static_cast<float>(amount)), CurrencyType::Virtual}; }

// The client looks for the price of a buy-back at the stage into which it leads.
Stages stagesOf(const Catalogue& catalogue, const Series& series, std::int64_t number, int fee) {
    std::int64_t turn = 0;
    // Skips the tables that all earlier tournaments of the series have used. With stages of 3 and
    // 5 tables, number 2 starts at turn 16; of 10 layouts its first stage takes 6, 7 and 8, its
    // second 9 and then 0 to 3. The division plays no part, so all divisions get the same tables.
    for (const TournamentsData::Stage& stage : series.stages) turn += number * stage.challenges;
    Stages stages;
    std::optional<double> rebuyFees;
    for (const TournamentsData::Stage& planned : series.stages) {
        auto& stage = *stages.emplace_back(std::make_shared<TournamentConfigItem::DivisionStageConfig>());
        stage.cutLine = planned.cutLine;
        if (planned.rebuyFees) rebuyFees = planned.rebuyFees;
        if (rebuyFees) stage.rebuyPrice = coins(*rebuyFees * fee);
        // `turn` runs on from stage to stage, so the second stage continues where the first one
        // stopped.
        while (stage.numChallenges() < planned.challenges) {
            const std::string& layoutId = series.layoutIds.at(turn++ % std::ssize(series.layoutIds));
            stage.challengeInfo.push_back(challengeOf(catalogue, series, layoutId));
        }
    }
    return stages;
}

// The config is shared, not copied, so it outlives the Tournament passed in, which may be a
// temporary. Eligibility is worked out for this user at the time of the call.
std::shared_ptr<TournamentInfo> infoOf(Transaction& tx, const User& user, const Tournament& tournament) {
    const auto info = std::make_shared<TournamentInfo>();
    info->id = tournament.id();
    info->config = tournament.config;
    info->userEligible = isQualified(tx, user, *tournament.series, tournament.held);
    return info;
}

// Visits each occurrence that is shown now and returns the next moment at which that set can
// change. A shown tournament that ends at 12:00 with a closeDuration of two hours gives 14:00; the
// schedule adds its own next edge, moved forward by openDuration. Without any series the result is
// Instant::latest().
template<class F>
Instant forEachShown(Transaction& tx, F visit) {
    const TournamentsData& rules = tx.catalogue().data<TournamentsData>();
    const Duration before = rules.openDuration.toDuration(), after = rules.closeDuration.toDuration();
    Instant nextEdge = Instant::latest();
    for (const Series& series : rules.tournaments) {
        for (const Occurrence& shown : series.schedule.shownAt(tx.now(), before, after)) {
            visit(series, shown);
            nextEdge = std::min(nextEdge, shown.end + after);
        }
        nextEdge = std::min(nextEdge, series.schedule.nextEdge(tx.now(), Duration::zero() - before));
    }
    return nextEdge;
}

// The moment returned beside the message is when the list goes out of date.
TopicState scheduleTopic(Transaction& tx, const User& user) {
    const auto message = std::make_shared<TournamentScheduleUpdatedMessage>();
    const Instant nextEdge = forEachShown(tx, [&](const Series& series, const Occurrence& shown) {
        message->scheduledTournaments.push_back(infoOf(tx, user, {tx.catalogue(), series, shown}));
    });
    return {message, nextEdge};
}

// Which of those with a qualifier are open to him.
std::string openTo(Transaction& tx, const User& user) {
    std::string open;
    // The ids are joined in the order of the data, so users with the same rights get the same
    // string. The returned moment isn't needed here.
    forEachShown(tx, [&](const Series& series, const Occurrence& shown) {
        if (series.qualifier && isQualified(tx, user, series, shown)) open += shown.id(series.id);
    });
    return open;
}

// An id that names no tournament gives a null info, not an error.
GetTournamentInfoResult tournamentInfo(Transaction& tx, const TournamentIdParams& asked) {
    const auto tournament = Tournament::find(tx.catalogue(), asked.tournamentId);
    return {tournament ? infoOf(tx, tx.user(), *tournament) : nullptr};
}

// The constructor leaves prizes out, so the previews are added here. That changes only the config
// just built by find(), which no one else holds. An unknown id gives an empty result.
GetTournamentRewardsResult tournamentRewards(Transaction& tx, const TournamentIdParams& asked) {
    const auto tournament = Tournament::find(tx.catalogue(), asked.tournamentId);
    if (!tournament) return {};
    for (const auto& division : tournament->config->divisions)
        division->rewardPreview = prizePreview(tx.catalogue(), division->divisionType, tournament->prizeTerms());
    return {tournament->config};
}

}  // namespace

// These descriptions tie the names used in the data to the members. A new member needs an entry
// here as well, and a changed name has to change in the data too.
void TournamentsData::describe(TypeDescription<TournamentsData>& type) {
    using D = TournamentsData;
    type.field("openDuration", &D::openDuration)
        .field("closeDuration", &D::closeDuration)
        .field("replayFees", &D::replayFees)
        .field("maxReplays", &D::maxReplays)
        .field("usualTimePerTable", &D::usualTimePerTable)
        .field("sponsorshipCost", &D::sponsorshipCost)
        .field("strokesLost", &D::strokesLost)
        .field("pointsLost", &D::pointsLost)
        .field("points", &D::points)
        .field("tiebreakerPoints", &D::tiebreakerPoints)
        .field("personsAField", &D::personsAField)
        .field("rivalsStartBefore", &D::rivalsStartBefore)
        .field("rivalsStartAfter", &D::rivalsStartAfter)
        .field("topBadges", &D::topBadges)
        .field("recentBadges", &D::recentBadges)
        .field("tournaments", &D::tournaments);
}

void TournamentsData::Stage::describe(TypeDescription<Stage>& type) {
    type.field("challenges", &Stage::challenges)
        .field("lasts", &Stage::lasts)
        .field("cutLine", &Stage::cutLine)
        .field("rebuyFees", &Stage::rebuyFees);
}

void TournamentsData::Qualifier::describe(TypeDescription<Qualifier>& type) {
    type.field("series", &Qualifier::series).field("maxRank", &Qualifier::maxRank).field("since", &Qualifier::since);
}

void TournamentsData::Series::describe(TypeDescription<Series>& type) {
    type.field("id", &Series::id)
        .field("name", &Series::name)
        .field("rules", &Series::rules)
        .field("featured", &Series::featured)
        .field("forPoints", &Series::forPoints)
        .field("schedule", &Series::schedule)
        .field("qualifier", &Series::qualifier)
        .field("tableSize", &Series::tableSize)
        .field("stages", &Series::stages)
        .field("layoutIds", &Series::layoutIds)
        .field("lockedCueId", &Series::lockedCueId)
        .field("requiredCueId", &Series::requiredCueId)
        .field("cueLevel", &Series::cueLevel)
        .field("coinFactor", &Series::coinFactor)
        .field("prizeCueBallId", &Series::prizeCueBallId);
}

// Keeps a pointer to the series, so the catalogue has to outlive the Tournament. Copies share one
// config: a change made through one copy shows in the others.
Tournament::Tournament(const Catalogue& catalogue, const Series& series, const Occurrence& occurrence)
    : series(&series), held(occurrence), config(std::make_shared<TournamentConfigItem>()) {
    const TournamentsData& rules = catalogue.data<TournamentsData>();
    const EventsData& events = catalogue.data<EventsData>();
    config->id = occurrence.id(series.id);
    config->name = config->displayName = series.name;
    config->rules = series.rules;
    config->imageUrl = series.imageUrl();
    config->metadata.featured = series.featured;
    config->openDuration = rules.openDuration;
    config->closeDuration = rules.closeDuration;
    config->crvcPointsEnabled = config->guildPointsEnabled = true;
    config->tiebreakerPoints = std::make_shared<TiebreakerPoints>(rules.tiebreakerPoints);
    config->rewardTableHash = series.id;
    config->lockedCueId = series.lockedCueId;
    config->requiredCueId = series.requiredCueId;
    config->cueLevel = series.cueLevel;
    // Each stage starts where the one before it ended. If the first lasts two days and the second
    // has no length, they run from the start to day 2 and from day 2 to the tournament's end. A
    // stage placed after one without a length would only start at that end.
    for (Instant start = occurrence.start; const TournamentsData::Stage& stage : series.stages) {
        config->stages.push_back({start, stage.lasts ? start + stage.lasts->toDuration() : occurrence.end});
        start = config->stages.back().endTime;
    }
    if (series.qualifier) {
        // The rule needs the occurrence, as its window moves with the tournament. The flag keeps
        // the tournament on display for those who don't meet the rule.
        config->entryRequirements.push_back(finishesRule(catalogue, *series.qualifier, occurrence));
        config->metadata.displayWhenIneligible = true;
    }
    // The divisions come from the events data, so a series can't leave one out. Fees differ by
    // division, and the prices of replays and the stages are derived from them.
    for (const EventsData::Division& usual : events.divisions) {
        Division& division = *config->divisions.emplace_back(std::make_shared<Division>());
        division.divisionType = usual.type;
        division.maxParticipants = events.maxParticipants;
        division.cost = coins(usual.fee);
        division.replayCost = coins(usual.fee * rules.replayFees);
        division.sponsorshipCost = rules.sponsorshipCost;
        division.maxReplays = rules.maxReplays;
        division.tableSize = series.tableSize;
        division.stages = stagesOf(catalogue, series, occurrence.number, usual.fee);
    }
}

// Asks only the schedules and builds no config, which makes it cheaper than find().
bool Tournament::isKnown(const Catalogue& catalogue, const std::string& id) {
    return std::ranges::any_of(catalogue.data<TournamentsData>().tournaments,
                               [&](const Series& series) { return series.schedule.find(series.id, id).has_value(); });
}

// The first series whose schedule recognises the id wins. Each hit builds a whole config, so a
// caller with several questions should keep the result.
std::optional<Tournament> Tournament::find(const Catalogue& catalogue, const std::string& id) {
    for (const Series& series : catalogue.data<TournamentsData>().tournaments) {
        if (const auto occurrence = series.schedule.find(series.id, id))
            return Tournament(catalogue, series, *occurrence);
    }
    return std::nullopt;
}

// Returns a copy, since `found` ends with this function.
Tournament Tournament::of(const Catalogue& catalogue, const std::string& id) {
    const auto found = find(catalogue, id);
    return need(found, "UNKNOWN_TOURNAMENT");
}

// The reference points into the config, so it must not be used after the last Tournament that
// shares this config is gone.
const Tournament::Division& Tournament::division(DivisionType type) const {
    return need(firstWhere(config->divisions, &Division::divisionType, type), "UNKNOWN_DIVISION");
}

void addTournamentSchedule(Routes& routes, const Catalogue& catalogue) {
    for (const Series& series : catalogue.data<TournamentsData>().tournaments) {
        // Has to come before the trial build below: stagesOf() takes the remainder by the number
        // of layouts, which an empty list would make a division by zero.
        if (series.layoutIds.empty()) catalogue.fail(TournamentsData::file, '"' + series.id + "\" needs layouts");
        Tournament(catalogue, series, series.schedule.numbered(0));  // so that a fault in the data shows at the start
    }
    routes.topic("tournament", scheduleTopic, openTo);
    routes.command<GetTournamentInfoCommand>(tournamentInfo);
    routes.command<GetTournamentRewardsCommand>(tournamentRewards);
}

}  // namespace server
