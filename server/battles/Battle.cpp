/*
 * Derives a battle from the catalogue's schedule and the clock, without storing anything: an id
 * leads to an occurrence, its start to the times of the stages, and these to the state. The topic
 * lists the battles around the present moment and says when the list next changes; the commands
 * answer for a single one. `addBattleSchedule` checks the data before it registers them, since the
 * calculation of times relies on that check.
 */
#include "server/battles/Battle.h"

#include "engine/data/Digest.h"
#include "engine/types/TypeDescription.h"
#include "game/features/battles/api/BattleCommands.h"
#include "game/features/battles/api/BattleTopic.h"
#include "server/core/Routes.h"
#include "server/core/Transaction.h"
#include "server/features/Features.h"
#include "server/features/RankedEvents.h"

namespace server {

namespace {

// Goes into the ids that the constructor makes and is needed again by `find` to recognize them, so
// both must use the same name.
constexpr std::string_view seriesName = "battle";

// In seconds.
constexpr int toCreateGroups = 3, firstIntroduction = 20, laterIntroduction = 12, toCountDown = 3;
constexpr int forRollingBalls = 8, toReadResults = 10;

// The edges are in order of time, so the first one after `now` is the next change of state. Past
// the end, what remains is the moment when `closeDuration` is over, which may itself have passed;
// the caller checks for that.
Instant nextChangeOf(const Battle& battle, Instant now) {
    for (const Instant edge : {battle.opens(), battle.start, battle.times(0).announced, battle.ends()})
        if (edge > now) return edge;
    return battle.ends() + battle.data.config.closeDuration.toDuration();
}

// From those that have just ended to the first that can't be entered yet. Whoever needs the configuration of an ended
// one has had it.
TopicState scheduleTopic(Transaction& tx) {
    // One interval beyond the joining time reaches a battle that isn't open yet. With a battle
    // every 30 minutes and 10 minutes to join, it looks 40 minutes ahead, and whatever starts in
    // more than 10 is still pending.
    const BattlesData& data = tx.catalogue().data<BattlesData>();
    const auto message = std::make_shared<BattleScheduleUpdatedMessage>();
    TopicState state{message};
    const Duration ahead = data.config.joinDuration.toDuration() + data.schedule.every.toDuration();
    for (const Occurrence& one : data.schedule.shownAt(tx.now(), ahead, data.config.closeDuration.toDuration())) {
        const Battle battle(tx.catalogue(), one);
        const auto info = std::make_shared<BattleInfo>(battle.infoAt(tx.now()));
        if (info->state != BattleState::COMPLETED) info->config = battle.config();
        message->scheduledBattles.push_back(info);
        // The soonest change among all listed battles decides when the topic is next out of date.
        if (const Instant change = nextChangeOf(battle, tx.now()); change > tx.now())
            state.nextEdge = std::min(state.nextEdge, change);
    }
    return state;
}

// An unknown id gives an empty result here, not a refusal as from `Battle::of`.
GetBattleInfoResult infoOfOne(Transaction& tx, const BattleIdParams& asked) {
    const auto battle = Battle::find(tx.catalogue(), asked.battleId);
    if (!battle) return {};
    const auto info = std::make_shared<BattleInfo>(battle->infoAt(tx.now()));
    info->config = battle->config();
    return {info};
}

GetBattleRewardsResult prizes(Transaction& tx, const BattleIdParams& asked) {
    const auto battle = Battle::find(tx.catalogue(), asked.battleId);
    return {battle ? battle->config() : nullptr};
}

void tellSettled(Transaction& tx, const UserLoggedIn& event) {
    BattleProcessingCompletedMessage message;
    tx.send(event.user.id, battleTopic, message);
}

}  // namespace

void BattlesData::describe(TypeDescription<BattlesData>& type) {
    type.field("schedule", &BattlesData::schedule)
        .field("config", &BattlesData::config)
        .field("stages", &BattlesData::stages)
        .field("smallTalk", &BattlesData::smallTalk);
}

// Catalogue and data are kept as references, so a battle must not outlive the catalogue it was
// made from.
Battle::Battle(const Catalogue& catalogue, const Occurrence& occurrence)
    : catalogue(catalogue),
      data(catalogue.data<BattlesData>()),
      id(occurrence.id(seriesName)),
      start(occurrence.start) {}

std::optional<Battle> Battle::find(const Catalogue& catalogue, const std::string& id) {
    const auto occurrence = catalogue.data<BattlesData>().schedule.find(seriesName, id);
    return occurrence ? std::optional(Battle(catalogue, *occurrence)) : std::nullopt;
}

Battle Battle::of(const Catalogue& catalogue, const std::string& id) {
    const auto battle = find(catalogue, id);
    return need(battle, "UNKNOWN_BATTLE");
}

// Each edge belongs to the state that it begins: at exactly `start` a battle no longer fills but
// creates its groups. The comparisons rely on going from the earliest edge to the latest.
BattleState Battle::stateAt(Instant time) const {
    if (time < opens()) return BattleState::PENDING;
    if (time < start) return BattleState::FILLING;
    if (time < times(0).announced) return BattleState::CREATING_GROUPS;
    return time < ends() ? BattleState::ACTIVE : BattleState::COMPLETED;
}

// A later stage is announced when the one before it is complete, hence the recursion down to stage
// 0. With 30 seconds per round, stage 0 is announced 3 seconds after the start, counts down at 20,
// takes input from 23 to 53, is ranked at 61 and complete at 71. Stage 1 is then announced at 71
// and takes input from 83.
Battle::StageTimes Battle::times(int stage) const {
    StageTimes at;
    at.announced = stage == 0 ? start + Duration::fromSeconds(toCreateGroups) : times(stage - 1).complete;
    at.inputStart = at.announced + Duration::fromSeconds(stage == 0 ? firstIntroduction : laterIntroduction);
    at.countdown = at.inputStart - Duration::fromSeconds(toCountDown);
    at.inputEnd = at.inputStart + Duration::fromSeconds(data.config.stages.at(stage).secondsPerRound);
    at.ranked = at.inputEnd + Duration::fromSeconds(forRollingBalls);
    at.complete = at.ranked + Duration::fromSeconds(toReadResults);
    return at;
}

std::shared_ptr<BattleConfig> Battle::config() const {
    const EventsData& events = catalogue.data<EventsData>();
    // A copy, because the start, the divisions and the layouts are filled in for this battle while
    // the catalogue's own configuration stays without them.
    const auto config = std::make_shared<BattleConfig>(data.config);
    config->startTime = start;
    for (const EventsData::Division& division : events.divisions) {
        config->divisions.push_back(std::make_shared<BattleConfig::DivisionConfig>(
            BattleConfig::DivisionConfig{division.type,
                                         events.maxParticipants,
                                         division.fee,
                                         data.stages,
                                         prizePreview(catalogue, division.type),
                                         {}}));
    }
    for (const auto& stage : data.stages) {
        for (const std::string& layoutId : stage->ballGroups) {
            const GameLayout& layout = need(catalogue.findLayout(layoutId));
            // The digest is taken of the layout's JSON text, so it changes with whatever that text
            // contains. A layout that several stages use is set again under the same id with the
            // same content.
            config->gameLayouts.set(layoutId, {layout, hexText(sha256(bytesOf(toJson(layout))))});
        }
    }
    return config;
}

BattleInfo Battle::infoAt(Instant time) const { return {id, nullptr, stateAt(time), chatChannelId(), 0}; }

void addBattleSchedule(Routes& routes, const Catalogue& catalogue) {
    const BattlesData& data = catalogue.data<BattlesData>();
    // `stageCount` counts `stages`, but `times` reads the seconds from `config.stages`. With fewer
    // entries there, `at` would throw in the middle of a request.
    if (data.config.stages.size() != data.stages.size())
        catalogue.fail(BattlesData::file, "\"config\" needs the seconds of each stage");
    catalogue.data<EventsData>();
    routes.topic(battleTopic, scheduleTopic);
    routes.command<GetBattleInfoCommand>(infoOfOne);
    routes.command<GetBattleRewardsCommand>(prizes);
    routes.on<UserLoggedIn>(tellSettled);
}

}  // namespace server
