// Fast break: both play at once, each against a clock of his own. The server believes the points that a shot reports,
// adds them up, and judges after every input by the table's own rule.
#include <cmath>

#include "engine/base/OrderedMap.h"
#include "engine/types/TypeDescription.h"
#include "game/table/rules/fastbreak/FastBreakVerdict.h"
#include "server/core/Routes.h"
#include "server/features/Features.h"
#include "server/matches/Shots.h"

namespace server {

namespace {

constexpr int regularStage = H2HStageEvent::REGULAR_STAGE_INDEX, tieBreakStage = H2HStageEvent::TIE_BREAK_STAGE_INDEX;
// Checked in addsUp: a report with 100 penalties passes, one with 101 is refused.
constexpr std::size_t mostPenalties = 100;  // of one shot
// The first is the lead that both first timers of a stage get in beReady, the second bounds how
// long the tie-break waits for its readers.
const Duration commonStart = Duration::fromSeconds(3), timeToReadTieBreak = Duration::fromSeconds(60);

using Penalty = SimultaneousH2HPenalty;
using Shots = std::vector<FastBreakShotInfo>;

// It opens in startInput with no timer. Its deadline first bounds the wait for the client, and
// after startTimer the shot itself. Once closed it stays in its lane, since catchUp may have to
// replay it.
struct Input : ShotClock {
    int shotIndex = 0;
    bool isReady = false;  // for its timer
    // A missed shot closes the input with hasShot still false, and that is what the clients get as
    // receivedShot.
    bool isOpen = true, hasShot = false;

    static void describe(TypeDescription<Input>& type) {
        type.base<ShotClock>()
            .field("shotIndex", &Input::shotIndex)
            .field("isReady", &Input::isReady)
            .field("isOpen", &Input::isOpen)
            .field("hasShot", &Input::hasShot);
    }
};

// One player's own game.
struct Lane {
    std::string userId;
    Shots shots, tieBreakShots;
    bool hasCleared = false;
    // Empty before the first input, and again when the tie-break begins.
    std::optional<Input> input;  // the last that was started in this stage
    Instant restsAt;             // his balls; the next input would stop them
    // A missed shot doesn't replace it and a new stage doesn't clear it, so its stageIndex has to
    // be compared before its shotIndex is used.
    std::shared_ptr<H2HUserShotTakenAction> lastShot;
    OrderedSet<std::string> missedLastEnd;  // their snapshot is older than the end of his input
    int bonusesPaid = 0;

    bool isOpen() const { return input && input->isOpen; }
    // Missed shots count too: timeOut gives their records a total without listing a penalty.
    int points() const {
        int total = 0;
        for (const FastBreakShotInfo& shot : shots) total += shot.shotResult.totalPenaltyThisShot;
        return total;
    }
    // Empty until the tie-break shot is recorded, and also when its record carries no distance.
    // tieBreakResult then hands the default result to the rule.
    std::optional<float> distance() const {
        return tieBreakShots.empty() ? std::nullopt : tieBreakShots.front().tieBreakerDistance;
    }
    TieBreakShotResult tieBreakResult() const {
        return distance() ? TieBreakShotResult{TieBreakShotResult::ShotType::VALID, *distance()} : TieBreakShotResult();
    }

    static void describe(TypeDescription<Lane>& type) {
        type.field("userId", &Lane::userId)
            .field("shots", &Lane::shots)
            .field("tieBreakShots", &Lane::tieBreakShots)
            .field("hasCleared", &Lane::hasCleared)
            .field("input", &Lane::input)
            .field("restsAt", &Lane::restsAt)
            .field("lastShot", &Lane::lastShot)
            .field("missedLastEnd", &Lane::missedLastEnd)
            .field("bonusesPaid", &Lane::bonusesPaid);
    }
};

// It shares its id with the Duel and the Match, which is how each handler below finds it. A duel
// of another game has no such document, and the handlers then do nothing.
struct FastBreak {
    static constexpr const char* kind = "fastBreak";

    std::string id;
    // Set anew by finish. Null while the duel is settled, somebody is away or not everybody is
    // ready.
    std::optional<Instant> due;
    int stage = regularStage;
    // Exactly two, in the order of the duel's seats: restsAt and the verdict take them by index.
    std::vector<Lane> lanes;
    bool isTied = false;              // the tie-break begins when all balls rest
    // Only people get in here, as a bot counts as ready at once. While somebody is left, no input
    // starts.
    OrderedSet<std::string> reading;  // its instructions
    Instant readingEnds;
    // As long as there is one, neither an input nor the tie-break begins, and what he sends
    // himself is refused.
    OrderedSet<std::string> latecomers;  // they have loaded the table, and know nothing of the open inputs yet

    Instant restsAt() const { return std::max(lanes[0].restsAt, lanes[1].restsAt); }

    static void describe(TypeDescription<FastBreak>& type) {
        type.field("id", &FastBreak::id)
            .field("due", &FastBreak::due)
            .field("stage", &FastBreak::stage)
            .field("lanes", &FastBreak::lanes)
            .field("isTied", &FastBreak::isTied)
            .field("reading", &FastBreak::reading)
            .field("readingEnds", &FastBreak::readingEnds)
            .field("latecomers", &FastBreak::latecomers);
    }
};

// The points are those of its penalties, and a shot of the regular stage costs one at least.
bool addsUp(const std::optional<FastBreakShotInfo>& shot, int stage) {
    if (!shot) return false;
    // A distance that is absent counts as 0 and passes. NaN, infinity and negative values are
    // refused here, before the tie-break rule could compare them.
    if (const float distance = shot->tieBreakerDistance.value_or(0); !std::isfinite(distance) || distance < 0)
        return false;
    const auto& penalties = shot->shotResult.penalties;
    // The points are counted again from the penalty types, so a report can't claim another total:
    // penalties worth 1 and 2 pass only with a total of 3. With no penalties and a total of 0, a
    // tie-break shot passes and a regular one doesn't.
    int points = 0;
    for (const Penalty& penalty : penalties) points += Penalty::pointsFor(penalty.type);
    return penalties.size() <= mostPenalties && points == shot->shotResult.totalPenaltyThisShot &&
           (stage == tieBreakStage || points > 0);
}

// Both have an entry from the start: to that a missed first shot is reset.
void describeStage(const FastBreak& game, H2HStageStartedEvent& stage) {
    stage.stageIndex = game.stage;
    stage.playerStates.emplace();
    for (const Lane& lane : game.lanes) {
        PlayerState& state = (*stage.playerStates)[lane.userId];
        state.fastbreakShotInfo = lane.shots;
        // Only a shot that was really taken leaves an end state, so after nothing but missed ones
        // the entry has just the records.
        if (!lane.lastShot) continue;
        state.endState = lane.lastShot->endState;
        // Indexes begin at 0 again in the tie-break. Without this check the regular stage's last
        // shot, say 6, would pass for a shot of the new stage.
        if (lane.lastShot->stageIndex == game.stage) state.lastShotTakenActionIndex = lane.lastShot->shotIndex;
    }
}

// The stage asked for needn't be the current one, since fillResults asks for both.
FastbreakStageResults resultsOf(const FastBreak& game, const Lane& lane, int stage) {
    FastbreakStageResults results;
    results.stageIndex = stage;
    if (stage == regularStage) {
        results.score = static_cast<float>(lane.points());
        results.objectivesComplete = lane.hasCleared;
        results.fastbreakShots = lane.shots;
    } else {
        // Tells whether the match got as far as a tie-break. If it didn't, the row has false, no
        // shots and a distance of 0.
        results.tiebreaker = game.stage == tieBreakStage;
        results.objectivesComplete = lane.distance().has_value();
        results.fastbreakShots = lane.tieBreakShots;
        results.tieBreakerDistance = lane.distance().value_or(0);
    }
    return results;
}

void describeStageEnd(const FastBreak& game, H2HStageCompleteEvent& stage) {
    stage.stageIndex = game.stage;
    // The rows must be there already, and each must name a player with a lane: the lookup is
    // dereferenced unchecked.
    for (H2HMatchResultEntry& row : stage.results) {
        FastbreakStageResults results = resultsOf(game, *firstWhere(game.lanes, &Lane::userId, row.userId), game.stage);
        row.score = results.score;
        row.objectivesComplete = results.objectivesComplete;
        row.fastbreakShots = std::move(results.fastbreakShots);
    }
}

// One match within one transaction.
class Tables {
public:
    Tables(Transaction& tx, FastBreak& game)
        : tx(tx),
          game(game),
          duel(need(tx.find<Duel>(game.id))),
          match(need(tx.find<Match>(game.id))),
          events(tx, game.id) {}

    // The caller and the player of the action can differ, as a client also plays for a bot. So the
    // latecomers are checked by the caller, the reading and the lane by the action's player.
    bool act(const std::shared_ptr<UserMatchAction>& action) {
        const auto* const staged = dynamic_cast<UserMatchStageAction*>(action.get());
        if (!staged || staged->stageIndex != game.stage || game.latecomers.contains(tx.userId())) return false;
        // Being ready for the stage fits only while he is still reading, so a second such action
        // is refused.
        const bool fits = dynamic_cast<const H2HUserStageReadyAction*>(staged)
                              ? game.reading.erase(action->userId)
                              : actInInput(*firstWhere(game.lanes, &Lane::userId, action->userId), action);
        // A refused action has changed nothing, so there is nothing to send and no due to move.
        if (fits) finish();
        return fits;
    }

    // Stops each open input that this client plays, which can be a bot's too. The seat must be the
    // duel's own object, as addresses are compared, and must have its awaySince. The old due may
    // stay: if it falls meanwhile, onDue finds that nothing may go on, and finish clears it.
    void takeLeave(const Duel::Seat& seat) {
        for (Lane& lane : game.lanes)
            if (lane.isOpen() && &duel.playerFor(lane.userId) == &seat) lane.input->stop(*seat.awaySince);
    }

    void welcome(const PlayerArrived& arrival) {
        // Loading the table shows him the stage afresh, so he no longer counts as reading its
        // instructions.
        if (arrival.hasLoaded) {
            game.latecomers.insert(arrival.userId);
            game.reading.erase(arrival.userId);
        }
        game.readingEnds = std::max(game.readingEnds, arrival.caughtUp);
        for (Lane& lane : game.lanes) {
            // Pushes the next input back until he has seen what he missed; an earlier time changes
            // nothing.
            lane.restsAt = std::max(lane.restsAt, arrival.caughtUp);
            if (lane.isOpen() && lane.input->goOn(tx, match, duel, lane.userId, game.latecomers))
                addTimer(events, lane);
        }
        // Has to come before the latecomers are cleared: those who have followed get the new
        // events here, while a latecomer gets the open inputs from catchUp instead. With a
        // latecomer there, finish starts no input yet, but sets the due at which that happens.
        finish();
        // While the other is still loading, the latecomers stay as they are, and the arrival that
        // completes the table catches up all of them.
        if (!duel.areAllReady()) return;
        for (const std::string& late : std::exchange(game.latecomers, {})) catchUp(late);
    }

    void onDue() {
        for (Lane& lane : game.lanes) {
            // mayGoOn is asked again for each lane, because a time-out in the first can settle the
            // duel.
            if (!mayGoOn() || !lane.isOpen() || tx.now() < lane.input->deadline) continue;
            // With a timer running, the deadline means a missed shot. Without one, the client has
            // taken too long to get ready, and counts as ready.
            lane.input->start ? timeOut(lane) : beReady(lane);
        }
        // Whoever hasn't confirmed the instructions by then is waited for no longer.
        if (mayGoOn() && tx.now() >= game.readingEnds) game.reading = {};
        finish();
    }

private:
    bool mayGoOn() const { return !duel.isSettled() && duel.areAllReady() && !duel.isInterrupted(); }
    Shots& shotsOf(Lane& lane) const { return game.stage == regularStage ? lane.shots : lane.tieBreakShots; }
    // Missed shots use up the allowance as well: with 10 allowed, the tenth record of either sort
    // makes the last value true.
    FastBreakStanding standingOf(const Lane& lane) const {
        return {lane.points(), lane.hasCleared, std::ssize(lane.shots) >= match.info.maxAllowedShots};
    }
    // The tie-break is one shot each, and a missed one counts.
    bool isDone(const Lane& lane) const {
        return game.stage == regularStage ? standingOf(lane).isDone() : !lane.tieBreakShots.empty();
    }
    bool waitsForInput(const Lane& lane) const { return !lane.isOpen() && !isDone(lane); }

    // Closes each change except a leave. The order matters: a tie-break that starts here fills
    // reading, which holds back the inputs in the next step, and the events go out only when all
    // are added.
    void finish() {
        const bool mayBegin = mayGoOn() && game.latecomers.empty();
        if (mayBegin && game.isTied && tx.now() >= game.restsAt()) startTieBreak();
        for (Lane& lane : game.lanes)
            if (mayBegin && game.reading.empty() && waitsForInput(lane) && tx.now() >= lane.restsAt) startInput(lane);
        // Who isn't ready or is a latecomer gets nothing here; what he misses comes with his
        // snapshot or through catchUp.
        for (const Duel::Seat& seat : duel.seats)
            if (seat.isReady && !game.latecomers.contains(seat.userId)) events.sendTo(seat.userId);
        game.due = mayGoOn() ? std::optional(nextDue()) : std::nullopt;
    }

    Instant nextDue() const {
        if (game.isTied) return game.restsAt();
        if (!game.reading.empty()) return game.readingEnds;
        // A lane that is ready and waits for the other has the latest possible deadline, so the
        // other's deadline wins the minimum.
        Instant next = Instant::latest();
        for (const Lane& lane : game.lanes)
            if (!isDone(lane)) next = std::min(next, lane.isOpen() ? lane.input->deadline : lane.restsAt);
        return next;
    }

    // ---- events ----

    template<class E>
    E& add(Batch& to, const Lane& lane) const {
        // The lane must have an input, open or closed: it isn't checked here.
        E& event = to.add<E>();
        event.userId = lane.userId;
        event.stageIndex = game.stage;
        event.shotIndex = lane.input->shotIndex;
        return event;
    }
    void addStarted(Batch& to, const Lane& lane) const {
        // Before the timer runs there is no start time yet, and the present moment stands in.
        add<H2HInputStartedEvent>(to, lane).timerStartTime = lane.input->start.value_or(tx.now());
    }
    void addTimer(Batch& to, const Lane& lane) const {
        lane.input->tell(add<H2HInputTimerStartedEvent>(to, lane), tx.now());
    }
    // A shot goes to its sender too: a bot's is only computed until it comes back.
    void addEnd(Batch& to, const Lane& lane) const {
        // The shot goes ahead of the completion, which only says whether there was one.
        if (lane.input->hasShot) to.addAction(lane.lastShot);
        add<H2HInputCompleteEvent>(to, lane).receivedShot = lane.input->hasShot;
    }

    // After a restart the inputs are shown as they stand.
    void catchUp(const std::string& userId) {
        Batch missed(tx, duel.id);
        for (Lane& lane : game.lanes) {
            // The erase both asks and clears, so an end is replayed to him once.
            const bool hasMissedEnd = lane.missedLastEnd.erase(userId);
            // A closed input whose end is already in his snapshot needs no replay. One whose end
            // is missing there is replayed whole: start, timer, shot and completion.
            if (!lane.isOpen() && !hasMissedEnd) continue;
            addStarted(missed, lane);
            if (lane.input->start) addTimer(missed, lane);
            if (hasMissedEnd) addEnd(missed, lane);
        }
        missed.sendTo(userId);
    }

    // ---- an input ----

    void startInput(Lane& lane) {
        lane.input = Input();
        // The number of records in this stage, missed ones included: after three of them the next
        // index is 3.
        lane.input->shotIndex = static_cast<int>(shotsOf(lane).size());
        // Only the time to get ready. The time for the shot is set when the timer starts.
        lane.input->deadline = tx.now() + slack;
        addStarted(events, lane);
    }

    bool actInInput(Lane& lane, const std::shared_ptr<UserMatchAction>& action) {
        const auto* const own = dynamic_cast<UserShotAction*>(action.get());
        // The index keeps out repeats: a second copy of shot 2 finds its input closed, or input 3
        // open, and is refused.
        if (!own || !lane.isOpen() || own->shotIndex != lane.input->shotIndex) return false;
        if (dynamic_cast<const UserShotReadyAction*>(own)) {
            beReady(lane);
            return true;
        }
        const auto shot = std::dynamic_pointer_cast<H2HUserShotTakenAction>(action);
        // A shot without shotData is the client's word that none was played, and is recorded as
        // missed. A refused shot leaves the input open, with its deadline still to come.
        if (!shot ||
            (shot->shotData && !(isPlausible(duel, *shot, tx.now()) && addsUp(shot->fastbreakShotInfo, game.stage) &&
                                 (!clears(*shot) || areAllDown(lane, *shot->fastbreakShotInfo)))))
            return false;
        shot->shotData ? takeShot(lane, shot) : timeOut(lane);
        return true;
    }

    bool clears(const H2HUserShotTakenAction& shot) const {
        return game.stage == regularStage && shot.result == H2HShotResult::OBJECTIVE_COMPLETE;
    }
    // By the reports of this shot and of those before it.
    bool areAllDown(const Lane& lane, const FastBreakShotInfo& last) const {
        const auto potsOf = [](const FastBreakShotInfo& shot) {
            return std::ranges::count_if(shot.shotResult.penalties, [](const Penalty& penalty) {
                return penalty.type == Penalty::Type::SunkTargetBall || penalty.type == Penalty::Type::IllegalPocket;
            });
        };
        // The shot is checked before close records it, so it isn't among the lane's shots and is
        // counted apart. With 9 target balls and 7 down before, a clearing shot has to report 2
        // more.
        auto pots = potsOf(last);
        for (const FastBreakShotInfo& shot : lane.shots) pots += potsOf(shot);
        return pots >= match.info.gameLayouts.front().layout.targetBallCount();
    }

    // The first timers of a stage start together.
    void beReady(Lane& lane) {
        // Being ready twice changes nothing, so a repeated action or a later deadline can't start
        // the timer again.
        if (std::exchange(lane.input->isReady, true)) return;
        if (lane.input->shotIndex > 0) return startTimer(lane, {});
        // A lane whose first input has closed or hasn't opened isn't waited for.
        const auto isUnstarted = [](const Lane& each) {
            return each.isOpen() && each.input->shotIndex == 0 && !each.input->start;
        };
        if (std::ranges::any_of(game.lanes,
                                [&](const Lane& each) { return isUnstarted(each) && !each.input->isReady; })) {
            lane.input->deadline = Instant::latest();  // the other's deadline starts both
            return;
        }
        // Reached by the one who gets ready last, and it starts the other's timer along with his
        // own, with the same lead.
        for (Lane& each : game.lanes)
            if (isUnstarted(each)) startTimer(each, commonStart);
    }

    void startTimer(Lane& lane, Duration lead) {
        Input& input = *lane.input;
        // Lets close call this after beReady, whether or not beReady has started the timer.
        if (input.start) return;
        input.isReady = true;
        input.run(tx, match, lane.userId, lead);
        addTimer(events, lane);
    }

    // It uses a shot, and is recorded by its points alone.
    void timeOut(Lane& lane) {
        FastBreakShotInfo missed;
        // No penalty is listed, so areAllDown finds no ball in this record, while points still
        // counts the total.
        missed.shotResult.totalPenaltyThisShot = Penalty::pointsFor(Penalty::Type::NoShot);
        close(lane, missed, pauseAfterShot);
    }

    void takeShot(Lane& lane, const std::shared_ptr<H2HUserShotTakenAction>& shot) {
        creditShot(tx, duel, *shot, lane.bonusesPaid);
        // The shot, hasShot and hasCleared have to be set before close, which sends the first two
        // and judges by the third. The report was found present by addsUp.
        lane.lastShot = shot;
        lane.input->hasShot = true;
        lane.hasCleared = lane.hasCleared || clears(*shot);
        close(lane, *shot->fastbreakShotInfo, playOf(*shot));
    }

    void close(Lane& lane, FastBreakShotInfo record, Duration play) {
        // The input ends before its timer ran, but the clients still get a timer before the end.
        // beReady comes first, as it also starts an opponent who was waiting for this one. If the
        // opponent isn't ready, beReady starts nothing, and startTimer runs this lane alone.
        if (!lane.input->start) {
            beReady(lane);
            startTimer(lane, {});
        }
        lane.input->isOpen = false;
        lane.restsAt = tx.now() + play;
        // The server's own index replaces whatever the report said.
        record.shotResult.shotIndex = lane.input->shotIndex;
        shotsOf(lane).push_back(std::move(record));
        // Must follow the record: who isn't ready won't get this end from finish, and his name
        // here makes catchUp replay it, unless he asks for a snapshot first.
        for (const Duel::Seat& seat : duel.seats)
            if (!seat.isReady) lane.missedLastEnd.insert(seat.userId);
        addEnd(events, lane);
        // Comes last, since the verdict needs the new record and the delay needs the new restsAt.
        judge();
    }

    // ---- the end ----

    FastBreakVerdict verdict() const {
        const Lane &first = game.lanes[0], &second = game.lanes[1];
        // The regular stage is put to the rule after every input, while the tie-break stays open
        // until both have their one shot.
        if (game.stage == regularStage) return judgeFastBreak(standingOf(first), standingOf(second));
        return isDone(first) && isDone(second) ? judgeTieBreak(first.tieBreakResult(), second.tieBreakResult())
                                               : FastBreakVerdict::open;
    }

    void judge() {
        using enum FastBreakVerdict;
        const FastBreakVerdict outcome = verdict();
        // Until the last balls of both lanes rest: if they do so in 2 and in 5 seconds, the duel
        // is settled now and the players learn it in 5.
        const Duration play = game.restsAt() - tx.now();
        if (outcome == firstWins || outcome == secondWins)
            endDuel(tx, duel, game.lanes[outcome == firstWins ? 1 : 0].userId, Duel::Status::ELIMINATED, play);
        else if (outcome == tied && game.stage == tieBreakStage)
            drawDuel(tx, duel, play);
        else
            game.isTied = outcome == tied;
    }

    void startTieBreak() {
        // The old stage is described before game.stage changes, because describeStageEnd takes its
        // results from the current stage.
        auto& complete = events.add<H2HStageCompleteEvent>();
        for (const Duel::Seat& seat : duel.seats)
            static_cast<MatchResultRow&>(complete.results.emplace_back()) = {seat.userId, seat.status};
        describeStageEnd(game, complete);

        game.isTied = false;
        game.stage = tieBreakStage;
        // Clears the regular stage's closed inputs. The shots stay, as the final results show both
        // stages.
        for (Lane& lane : game.lanes) lane.input.reset();
        auto& started = events.add<H2HStageStartedEvent>();
        describeStage(game, started);
        started.activeUserId = match.info.hostPlayerId;
        started.clientReadyTimeout = game.readingEnds = tx.now() + timeToReadTieBreak;
        // Each person has to confirm, or readingEnds passes, before the first tie-break input
        // starts.
        for (const Duel::Seat& seat : duel.seats)
            (seat.isBot ? started.readyOrTimedOutUserIds : game.reading).insert(seat.userId);
    }

    Transaction& tx;
    FastBreak& game;
    Duel& duel;
    const Match& match;
    Batch events;  // for all who follow the tables
};

// Every duel raises this, so other games are left alone. No input starts here: that waits for the
// arrival that makes both ready.
void begin(Transaction& tx, const DuelBegan& event) {
    if (event.duel.tourType != TourType::fastbreak) return;
    FastBreak& game = tx.open<FastBreak>(event.duel.id);
    for (const Duel::Seat& seat : event.duel.seats) {
        Lane& lane = game.lanes.emplace_back();
        lane.userId = seat.userId;
        lane.restsAt = game.readingEnds = tx.now();
    }
}

void fillSnapshot(Transaction& tx, const DuelSnapshotAsked& event) {
    FastBreak* const game = tx.find<FastBreak>(event.duel.id);
    if (!game) return;
    // This snapshot already holds every recorded shot, so replaying an end to the caller would
    // show it twice.
    for (Lane& lane : game->lanes) lane.missedLastEnd.erase(tx.userId());
    describeStage(*game, event.stage);
}

// Each row has both stages, also the one that wasn't played.
void fillResults(Transaction& tx, const DuelResultsAsked& event) {
    const FastBreak* const game = tx.find<FastBreak>(event.duel.id);
    if (!game) return;
    describeStageEnd(*game, event.stage);
    for (MatchLeaderboardEntry& row : event.match.results)
        for (const int stage : {regularStage, tieBreakStage})
            row.fastbreakStageResults[stage] =
                resultsOf(*game, *firstWhere(game->lanes, &Lane::userId, row.userId), stage);
}

void onDeparture(Transaction& tx, const PlayerLeft& event) {
    if (FastBreak* game = tx.find<FastBreak>(event.duel.id)) Tables(tx, *game).takeLeave(event.seat);
}

void onArrival(Transaction& tx, const PlayerArrived& event) {
    if (FastBreak* game = tx.find<FastBreak>(event.duel.id)) Tables(tx, *game).welcome(event);
}

void onAction(Transaction& tx, const DuelActionCame& event) {
    // For a duel of another game isProcessed isn't touched, so an answer from that game's handler
    // stands.
    if (FastBreak* game = tx.find<FastBreak>(event.duel.id)) event.isProcessed = Tables(tx, *game).act(event.action);
}

void onDue(Transaction& tx, FastBreak& game) { Tables(tx, game).onDue(); }

void forget(Transaction& tx, const DuelForgotten& event) {
    if (const FastBreak* game = tx.find<FastBreak>(event.duel.id)) tx.remove(*game);
}

}  // namespace

void addFastBreak(Routes& routes) {
    routes.on<DuelBegan>(begin);
    routes.on<DuelSnapshotAsked>(fillSnapshot);
    routes.on<DuelResultsAsked>(fillResults);
    routes.on<PlayerLeft>(onDeparture);
    routes.on<PlayerArrived>(onArrival);
    routes.on<DuelActionCame>(onAction);
    routes.on<DuelForgotten>(forget);
    routes.due<FastBreak>(onDue);
}

}  // namespace server
