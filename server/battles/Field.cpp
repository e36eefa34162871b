// The stages of a field on the server's clock, which waits for nobody; and the shots of its persons.
#include "server/battles/Field.h"

#include "engine/types/TypeDescription.h"
#include "game/features/battles/api/BattleActions.h"
#include "game/features/battles/api/BattleCommands.h"
#include "game/features/battles/api/BattleMatchEvents.h"
#include "game/features/battles/api/BattleUserData.h"
#include "server/core/Routes.h"
#include "server/features/Features.h"
#include "server/features/RankedEvents.h"
#include "server/features/Rewards.h"
#include "server/matches/Match.h"

namespace server {

namespace {

using Phase = BattleField::Phase;
using Row = BattleStageLeaderboard::Row;

// Limits for one shot and for one person's stage, checked by isBelievable before count adds
// anything up. Points are bounded in both directions, so a stage's sum stays within 500 times
// 20'000, which is 10'000'000 and far inside an int.
constexpr int mostPointsAShot = 20'000, mostBallsAShot = 15, mostShotsAStage = 500;
// An over or cancelled field stays this long, so that those who come back can still be told how it
// ended; the step after that removes it.
constexpr int daysKept = 7;

// A view of a field for the length of one call: it holds references, so what it changes is changed
// in the field itself. What has to last until the next step belongs in BattleField.
class Stage {
public:
    Stage(Transaction& tx, BattleField& field)
        : tx(tx), field(field), battle(Battle::of(tx.catalogue(), field.battleId)) {}

    // One step; where the server is behind, the next is due at once.
    void advance() {
        // Each step assumes that the field's due time has come, and leaves a new due time behind,
        // or no field at all. In the open phase the same step comes round again until the ranking
        // time.
        switch (field.phase) {
            case Phase::gathered:
                return announce(false);
            case Phase::announced:
                return countDown();
            case Phase::countdown:
                // If inputEnd is reached with the field still counting down, nobody could have
                // shot, as isPlaying wants the open phase. Otherwise the first standings are due
                // one tick after inputStart, reckoned from there and not from now.
                return tx.now() < times().inputEnd ? enter(Phase::open, times().inputStart + battleTick) : callOff();
            case Phase::open:
                return tx.now() < times().ranked ? tellStandings() : rank();
            case Phase::ranked:
                return field.stage + 1 < battle.stageCount() ? announceNext() : finish();
            case Phase::over:
            case Phase::cancelled:
                if (const Match* const match = tx.find<Match>(field.id)) tx.remove(*match);
                return tx.remove(field);
        }
    }

    // Puts into one batch the events he would have had by now. The comparisons rest on the order
    // of the Phase values, so a new phase has to be put in at its place in time.
    void tellHowItStands(const BattleEntrant& person) {
        Batch events = batch();
        // Takes just the stages before the present one. After rank has run, results has one more:
        // in stage 1 it holds two boards, of which this sends the first and addResults the second.
        events.add<BattleMatchStartedEvent>().completedStageLeaderboards = {field.results.begin(),
                                                                            field.results.begin() + field.stage};
        // Has to come before the comparisons, because cancelled is the last of the phases and
        // would pass them. A called-off stage has no board in results, so addResults would throw.
        if (field.phase == Phase::cancelled) {
            events.add<BattleMatchCompleteEvent>().cancelled = true;
            return events.sendTo(person.userId);
        }
        if (field.phase >= Phase::announced) addStart(events, person, standings());
        if (field.phase >= Phase::countdown) addInput(events);
        if (field.phase >= Phase::ranked) addResults(events);
        if (field.phase == Phase::over) addEnd(events);
        events.sendTo(person.userId);
    }

    // A refused shot changes nothing, and the answer becomes the event's isProcessed. An accepted
    // one is counted before the standings are made, so the rank he hears includes this shot. The
    // others see it with the next tellStandings.
    bool take(BattleEntrant& person, const PoolBattleUserShotAction& shot) {
        if (!isPlaying(person, shot) || !isBelievable(person, shot)) return false;
        count(person.row, shot);
        person.progress = std::make_shared<PoolBattleClientProgress>(shot.userClientState);
        if (shot.shotStats) tx.raise(RankedEventShot{tx.user(), GameType::BATTLE, *shot.shotStats});
        Batch events = batch();
        addRanking(events, person, standings());
        events.sendTo(person.userId);
        return true;
    }

    // A ball lasts a stage.
    bool take(const BattleEntrant& person, const PoolBattleAimOrCueBallUpdatedAction& action) {
        auto* const entry = tx.user().battleUserData->activeEntries.find(battle.id);
        if (!isPlaying(person, action) || !entry || !entry->activeMatch) return false;
        BattleUserData::ActiveMatchData& match = *entry->activeMatch;
        // Aiming again with the ball that is already used up costs nothing more. Just the latest
        // ball is remembered, so going from one to another and back within a stage takes three.
        if (match.consumedCueBallStageIndex == field.stage && match.consumedCueBallId == action.cueBallId) return true;
        if (!useUpCueBall(tx, tx.user(), action.cueBallId)) return false;
        match.consumedCueBallStageIndex = field.stage;
        match.consumedCueBallId = action.cueBallId;
        return true;
    }

private:
    Battle::StageTimes times() const { return battle.times(field.stage); }
    BattleStageLeaderboard standings() const { return standingsOf(battle, field, tx.now()); }
    Batch batch() const { return {tx, field.id, battleTopic}; }

    // ---- the steps ----

    // The end of a stage and the next one's beginning travel together, or the client would load the old one again.
    void announce(bool followsAnother) {
        enter(Phase::announced, times().countdown);
        const BattleStageLeaderboard board = standings();
        tellAll([&](Batch& events, const BattleEntrant& person) {
            if (followsAnother) events.add<BattleStageCompleteEvent>().stageIndex = field.stage - 1;
            addStart(events, person, board);
        });
    }

    void announceNext() {
        // The stage goes up first because times, the board and isStillIn go by it. Rows and
        // progress are emptied for the persons who are out as well; what they reached stays in
        // results.
        ++field.stage;
        for (BattleEntrant& person : field.persons) std::tie(person.row, person.progress) = std::tuple(Row(), nullptr);
        announce(true);
    }

    void countDown() {
        enter(Phase::countdown, times().inputStart);
        tellAll([&](Batch& events, const BattleEntrant&) { addInput(events); });
    }

    void tellStandings() {
        // The last tick is cut short at the ranking time, or the ranking could come up to a tick
        // late.
        field.due = std::min(tx.now() + battleTick, times().ranked);
        const BattleStageLeaderboard board = standings();
        tellAll([&](Batch& events, const BattleEntrant& person) {
            addRanking(events, person, board);
            addOfStage<BattleStageLeaderboardUpdatedEvent>(events).leaderboard = board;
        });
    }

    void rank() {
        enter(Phase::ranked, times().complete);
        // Put into results before anyone is told, as addResults reads it from there. The reference
        // holds while results doesn't grow, which is the case here, since settleBattleEntry gets
        // the field as const.
        const BattleStageLeaderboard& board = field.results.emplace_back(standings());
        const bool isLast = field.stage + 1 == battle.stageCount();
        // Computer players have rows too but are no persons of the field, so they are passed over.
        // With a maxAdvancingRank of 4, rank 4 plays on and rank 5 is settled; in the last stage
        // each person on the board is. Those cut earlier are not on it and so are not settled
        // twice.
        for (const Row& row : board.rows) {
            if (firstWhere(field.persons, &BattleEntrant::userId, row.userId) &&
                (isLast || row.rank > board.maxAdvancingRank))
                settleBattleEntry(tx, battle, field, row.userId);
        }
        tellAll([&](Batch& events, const BattleEntrant&) { addResults(events); });
    }

    void finish() {
        enter(Phase::over, tx.now() + Duration::fromDays(daysKept));
        tellAll([&](Batch& events, const BattleEntrant&) { addEnd(events); });
    }

    // The server has been away for a whole stage, so nobody could play it. Who isn't there to hear it finds a note.
    void callOff() {
        enter(Phase::cancelled, tx.now() + Duration::fromDays(daysKept));
        for (const BattleEntrant& person : field.persons) {
            const Session* const session = tx.sessionOf(person.userId);
            const bool hears = session && session->channels.contains(channelOfMatch(field.id));
            // The refund stands first so that it is tried for everybody, listening or not. It is
            // false for one whose entry has ended, such as a person cut in an earlier stage, and
            // he gets no note.
            if (refundBattleEntry(tx, battle, person) && !hears)
                leaveNote(tx.user(person.userId), "battle-called-off", battle.id, tx.now());
        }
        tellAll([](Batch& events, const BattleEntrant&) { events.add<BattleMatchCompleteEvent>().cancelled = true; });
    }

    // The second argument is when the next step is due, so a phase is entered with the time at
    // which it ends.
    void enter(Phase phase, Instant until) {
        field.phase = phase;
        field.due = until;
    }

    // ---- shots ----

    bool isPlaying(const BattleEntrant& person, const BattleUserInputAction& action) const {
        // The clock is asked as well as the phase, since the field may still be open when its
        // ranking is overdue. The limit is the ranking time and not inputEnd, so a shot arriving
        // between the two still counts.
        return field.phase == Phase::open && action.stageIndex == field.stage && tx.now() < times().ranked &&
               field.isStillIn(person.userId);
    }

    // The numbers come from the client. The time check includes the shot in hand: the first one
    // asks whether there was time for one since inputStart. Target hits and shot stats are checked
    // where the shot has them.
    bool isBelievable(const BattleEntrant& person, const PoolBattleUserShotAction& shot) const {
        const auto isCount = [](int balls) { return balls >= 0 && balls <= mostBallsAShot; };
        const auto* const onTarget = dynamic_cast<const TargetChallengeUserShotAction*>(&shot);
        return person.row.attemptsCount < mostShotsAStage &&
               isTimeFor(person.row.attemptsCount + 1, tx.now() - times().inputStart) &&
               shot.score >= -mostPointsAShot && shot.score <= mostPointsAShot && isCount(shot.pocketedBallsCount) &&
               (!onTarget || isCount(onTarget->targetsHitCount)) &&
               (!shot.shotStats || isCount(shot.shotStats->ballsPocketed));
    }

    static void count(Row& row, const PoolBattleUserShotAction& shot) {
        ++row.attemptsCount;
        row.points += shot.score;
        row.maxAttemptPoints = std::max(row.maxAttemptPoints, shot.score);
        row.pocketedBallsCount += shot.pocketedBallsCount;
        if (const auto* const onTarget = dynamic_cast<const TargetChallengeUserShotAction*>(&shot))
            row.targetsHitCount += onTarget->targetsHitCount;
        // A streak of 2 and three balls without a foul make 5. With a foul the streak falls to 0,
        // though the balls and the points still count.
        const bool runsOn = shot.pocketedBallsCount > 0 && !shot.fouled;
        row.consecutiveStreak = runsOn ? row.consecutiveStreak + shot.pocketedBallsCount : 0;
        row.maxConsecutiveStreak = std::max(row.maxConsecutiveStreak, row.consecutiveStreak);
    }

    // ---- events ----

    template<class Fill>
    void tellAll(Fill fill) const {
        for (const BattleEntrant& person : field.persons) {
            Batch events = batch();
            fill(events, person);
            events.sendTo(person.userId);
        }
    }

    template<class E>
    E& addOfStage(Batch& events) const {
        E& event = events.add<E>();
        event.stageIndex = field.stage;
        return event;
    }

    void addStart(Batch& events, const BattleEntrant& person, const BattleStageLeaderboard& board) const {
        auto& started = addOfStage<BattleStageStartedEvent>(events);
        started.inputReadyTime = times().inputStart;
        started.leaderboard = board;
        started.userClientState = person.progress;
        // One who is out has no row on the board, and one who hasn't shot has nothing to show; for
        // both the row is left unset.
        if (const Row* const own = firstWhere(board.rows, &Row::userId, person.userId); own && own->attemptsCount > 0)
            started.userLeaderboardRow = *own;
    }

    void addInput(Batch& events) const {
        auto& input = addOfStage<BattleStageInputStartedEvent>(events);
        input.inputStartTime = times().inputStart;
        input.inputEndTime = times().inputEnd;
    }

    void addRanking(Batch& events, const BattleEntrant& person, const BattleStageLeaderboard& board) const {
        const Row* const own = firstWhere(board.rows, &Row::userId, person.userId);
        if (!own) return;
        auto& ranking = addOfStage<BattleStageRankingUpdatedEvent>(events);
        ranking.rank = own->rank;
        ranking.points = own->points;
    }

    void addResults(Batch& events) const {
        addOfStage<BattleStageResultsEvent>(events).stageLeaderboard = field.results.at(field.stage);
    }

    void addEnd(Batch& events) const {
        addOfStage<BattleStageCompleteEvent>(events);
        events.add<BattleMatchCompleteEvent>();
    }

    Transaction& tx;
    BattleField& field;
    const Battle battle;
};

BattleEntrant* callerIn(Transaction& tx, BattleField& field) {
    const auto found = std::ranges::find(field.persons, tx.userId(), &BattleEntrant::userId);
    return found == field.persons.end() ? nullptr : &*found;
}

BattleRefusal subscribe(Transaction& tx, const MatchIdParams& asked) {
    BattleField& field = need(tx.find<BattleField>(asked.matchId));
    const BattleEntrant& person = need(callerIn(tx, field));
    tx.session().channels.insert(channelOfMatch(field.id));
    Stage(tx, field).tellHowItStands(person);
    return {};
}

BattleRefusal unsubscribe(Transaction& tx, const MatchIdParams& asked) {
    tx.session().channels.erase(channelOfMatch(asked.matchId));
    return {};
}

void takeAction(Transaction& tx, const MatchActionCame& event) {
    BattleField* const field = tx.find<BattleField>(event.match.id);
    // A match without a battle field is passed over, and isProcessed stays as it was.
    if (!field) return;
    BattleEntrant& person = need(callerIn(tx, *field));
    if (const auto* const shot = dynamic_cast<const PoolBattleUserShotAction*>(event.action.get()))
        event.isProcessed = Stage(tx, *field).take(person, *shot);
    if (const auto* const aim = dynamic_cast<const PoolBattleAimOrCueBallUpdatedAction*>(event.action.get()))
        event.isProcessed = Stage(tx, *field).take(person, *aim);
}

void advance(Transaction& tx, BattleField& field) { Stage(tx, field).advance(); }

}  // namespace

void BattleEntrant::describe(TypeDescription<BattleEntrant>& type) {
    type.field("userId", &BattleEntrant::userId)
        .field("division", &BattleEntrant::division)
        .field("paidIn", &BattleEntrant::paidIn)
        .field("paid", &BattleEntrant::paid)
        .field("row", &BattleEntrant::row)
        .field("progress", &BattleEntrant::progress);
}

void describe(EnumDescription<Phase>& type) {
    type.value("gathered", Phase::gathered)
        .value("announced", Phase::announced)
        .value("countdown", Phase::countdown)
        .value("open", Phase::open)
        .value("ranked", Phase::ranked)
        .value("over", Phase::over)
        .value("cancelled", Phase::cancelled);
}

void BattleField::describe(TypeDescription<BattleField>& type) {
    type.field("id", &BattleField::id)
        .field("battleId", &BattleField::battleId)
        .field("division", &BattleField::division)
        .field("persons", &BattleField::persons)
        .field("stage", &BattleField::stage)
        .field("phase", &BattleField::phase)
        .field("results", &BattleField::results)
        .field("due", &BattleField::due);
}

void openBattleField(Transaction& tx, const Battle& battle, std::vector<BattleEntrant> persons) {
    MatchInfo info;
    for (const BattleEntrant& person : persons) info.players.emplace_back().userId = person.userId;
    BattleField& field = tx.open<BattleField>(openMatch(tx, std::move(info)).id);
    field.battleId = battle.id;
    // The list must hold at least one person, and the first is read before the next line moves the
    // list away. One division stands for all of them.
    field.division = persons.front().division;
    field.persons = std::move(persons);
    field.due = battle.times(0).announced;
    for (const BattleEntrant& person : field.persons) {
        auto& entry = need(tx.user(person.userId).battleUserData->activeEntries.find(battle.id));
        entry.battleMatchId = field.id;
        // With no stage recorded for a cue ball, the first aim matches nothing in Stage::take and
        // uses one up.
        entry.activeMatch = {field.id, std::nullopt, ""};
        tx.raise(RankedEventEntered{tx.user(person.userId), GameType::BATTLE, battle.id});
    }
}

void addBattleFields(Routes& routes) {
    routes.command<SubscribeBattleEventsCommand>(subscribe, {.isRemembered = false});
    routes.command<UnsubscribeBattleEventsCommand>(unsubscribe);
    routes.on<MatchActionCame>(takeAction);
    // The commands and shots above don't change the phase; that happens through this route.
    routes.due<BattleField>(advance);
}

}  // namespace server
