// The turns of 8-ball and 9-ball. The server orders them, keeps the clock and pays table bonuses. It doesn't referee,
// but refuses a result that the balls which it has counted contradict.
#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/types/JsonValue.h"
#include "engine/types/TypeDescription.h"
#include "game/features/h2h/api/H2HActions.h"
#include "game/features/h2h/api/H2HMatchEvents.h"
#include "game/features/h2h/api/H2HShotResult.h"
#include "game/features/match/api/UserMatchAction.h"
#include "game/online/models/ModelEnums.h"
#include "server/core/Refusal.h"
#include "server/core/Routes.h"
#include "server/core/Transaction.h"
#include "server/features/Features.h"
#include "server/matches/Duel.h"
#include "server/matches/Match.h"
#include "server/matches/Shots.h"

namespace server {

namespace {

const Duration timerLead = Duration::fromSeconds(1);
const Duration pauseAfterWin = Duration::fromSeconds(0.5);  // nothing is said over the table that has to be read
// Results are checked as a range, so one added to the enum after LOSE_GAME would be refused until
// lastResult follows.
constexpr int pockets = 6, lastResult = static_cast<int>(H2HShotResult::LOSE_GAME);
constexpr int ballsOfAGroup = 7, foulsThatLose = 3;

// What a match keeps between transactions. It goes round like this: next waits for its time,
// finish turns it into input, a shot or a time-out closes that input and sets the following next.
// A closed input stays in place, because latecomers may still have to be told how it ended.
struct Turns {
    static constexpr const char* kind = "turns";

    struct Input : ShotClock {
        std::string userId;
        int shotIndex = 0;
        bool ballInHand = false;
        // The start announced with the input. The clock itself gets its start later, from
        // startTimer.
        Instant timerStartTime;
        std::optional<int> calledPocket;
        bool isOpen = true;

        static void describe(TypeDescription<Input>& type) {
            type.base<ShotClock>()
                .field("userId", &Input::userId)
                .field("shotIndex", &Input::shotIndex)
                .field("ballInHand", &Input::ballInHand)
                .field("timerStartTime", &Input::timerStartTime)
                .field("calledPocket", &Input::calledPocket)
                .field("isOpen", &Input::isOpen);
        }
    };
    struct Next {
        std::string userId;
        bool ballInHand = false;
        Instant notBefore;
        // It doesn't hold the input back, but moves the timerStartTime that is announced with it.
        Duration play;  // of the shot before it

        static void describe(TypeDescription<Next>& type) {
            type.field("userId", &Next::userId)
                .field("ballInHand", &Next::ballInHand)
                .field("notBefore", &Next::notBefore)
                .field("play", &Next::play);
        }
    };

    std::string id;
    // When onDue should run next; empty while the match can't go on.
    std::optional<Instant> due;
    std::optional<Input> input;  // the last that was started
    std::optional<Next> next;    // the one that waits to be
    // Inputs started for a player, which is also the index of his next one. Those that time out
    // count too.
    OrderedMap<std::string, int> inputsOf;
    std::shared_ptr<H2HUserShotTakenAction> lastShot;
    OrderedSet<std::string> missedLastShot;  // their snapshot is older
    OrderedSet<std::string> missedInput;     // they have loaded the table since it began
    int bonusesPaid = 0;
    // Full groups are the starting value so that a win isn't refused for balls that weren't
    // counted; begin sets both to 0.
    int solidsDown = ballsOfAGroup, stripesDown = ballsOfAGroup;  // unless they were counted from the break

    static void describe(TypeDescription<Turns>& type) {
        type.field("id", &Turns::id)
            .field("due", &Turns::due)
            .field("input", &Turns::input)
            .field("next", &Turns::next)
            .field("inputsOf", &Turns::inputsOf)
            .field("lastShot", &Turns::lastShot)
            .field("missedLastShot", &Turns::missedLastShot)
            .field("missedInput", &Turns::missedInput)
            .field("bonusesPaid", &Turns::bonusesPaid)
            .field("solidsDown", &Turns::solidsDown)
            .field("stripesDown", &Turns::stripesDown);
    }
};

// One match within one transaction.
class Table {
public:
    Table(Transaction& tx, Turns& turns)
        : tx(tx),
          turns(turns),
          duel(need(tx.find<Duel>(turns.id))),
          match(need(tx.find<Match>(turns.id))),
          events(tx, turns.id) {}

    // False means that nothing was changed. The action has to name the open input by user and
    // index, so one that repeats or comes too late ends here. So does one from a player who has
    // loaded the table but hasn't been told of the input.
    bool act(const std::shared_ptr<UserMatchAction>& action) {
        const auto* const own = dynamic_cast<UserShotAction*>(action.get());
        if (!own || !isOpen() || turns.missedInput.contains(tx.userId())) return false;
        if (own->userId != input().userId || own->shotIndex != input().shotIndex || own->stageIndex != 0) return false;
        if (const auto shot = std::dynamic_pointer_cast<H2HUserShotTakenAction>(action)) {
            // A shot without shotData stands for a time-out: it has nothing to check and earns
            // nothing.
            if (shot->shotData && !(isPlausible(duel, *shot, tx.now()) && isEarned(*shot))) return false;
            shot->shotData ? takeShot(shot) : timeOut();
        } else if (dynamic_cast<const UserShotReadyAction*>(own)) {
            startTimer();
        } else if (const auto* call = dynamic_cast<const H2HCallShotAction*>(own);
                   call && isWithin(call->pocketIndex, pockets - 1)) {
            // Kept with the input too, so that a player who loads the table later hears of the
            // call.
            input().calledPocket = call->pocketIndex;
            relay(action);
        } else if (dynamic_cast<const H2HCueBallPlacedAction*>(own)) {
            relay(action);
        } else {
            return false;
        }
        finish();
        return true;
    }

    // Stops the clock if the seat that plays this input has left, which is compared by address.
    // The watcher's leaving doesn't stop it, though no new input starts meanwhile.
    void takeLeave(const Duel::Seat& seat) {
        if (isOpen() && &duel.playerFor(input().userId) == &seat) input().stop(*seat.awaySince);
    }

    void welcome(const PlayerArrived& arrival) {
        // Noted before all else: goOn asks the set who has just loaded, and finish withholds its
        // events from those in it.
        if (arrival.hasLoaded && turns.input) turns.missedInput.insert(arrival.userId);
        if (isOpen() && input().goOn(tx, match, duel, input().userId, turns.missedInput)) addTimer(events);
        if (turns.input && turns.next) turns.next->notBefore = std::max(turns.next->notBefore, arrival.caughtUp);
        finish();
        if (!duel.areAllReady()) return;
        // Comes after finish, so that latecomers get the input once, as it stands now, and not its
        // timer a second time. Emptying the set lets them act again.
        for (const std::string& late : std::exchange(turns.missedInput, {})) catchUp(late);
    }

    void onDue() {
        // At the deadline, a clock that was never started means that the client's word didn't
        // come, so the timer starts without it. If it had started, the turn is lost.
        if (mayGoOn() && isOpen() && tx.now() >= input().deadline) input().start ? timeOut() : startTimer();
        finish();
    }

private:
    // Needs an input; there is none until the first finish that may start one.
    Turns::Input& input() const { return *turns.input; }
    bool isOpen() const { return turns.input && turns.input->isOpen; }
    bool mayGoOn() const { return !duel.isSettled() && duel.areAllReady() && !duel.isInterrupted(); }
    bool isBot(const std::string& userId) const { return duel.seatOf(userId).isBot; }

    // Ends the handling of actions, arrivals and due times: starts the waiting input if its time
    // has come, sends the collected events and sets the next due time.
    void finish() {
        // Waits for latecomers, who are told of the current input first; a new one would take its
        // place before they had heard of it.
        if (mayGoOn() && turns.missedInput.empty() && turns.next && tx.now() >= turns.next->notBefore)
            startInput(*std::exchange(turns.next, std::nullopt));
        for (const Duel::Seat& seat : duel.seats) {
            if (seat.isReady && !turns.missedInput.contains(seat.userId)) events.sendTo(seat.userId);
        }
        turns.due.reset();
        // One of the two is there: begin sets a next, and an input takes over when it is used up.
        if (mayGoOn()) turns.due = turns.next ? turns.next->notBefore : input().deadline;
    }

    template<class E>
    E& add(Batch& to) {
        E& event = to.add<E>();
        event.userId = input().userId;
        event.shotIndex = input().shotIndex;
        return event;
    }
    void addStarted(Batch& to) {
        auto& started = add<H2HInputStartedEvent>(to);
        started.timerStartTime = input().timerStartTime;
        started.ballInHand = input().ballInHand;
        started.calledPocketIndex = input().calledPocket;
    }
    void addTimer(Batch& to) { input().tell(add<H2HInputTimerStartedEvent>(to), tx.now()); }
    void addShot(Batch& to) {
        to.addAction(turns.lastShot);
        add<H2HInputCompleteEvent>(to).receivedShot = true;
    }

    void startInput(const Turns::Next& next) {
        // A fresh input, so neither clock nor called pocket is carried over from the one before.
        turns.input = Turns::Input();
        input().userId = next.userId;
        // The first input of a player gets index 0 and leaves the count at 1.
        input().shotIndex = turns.inputsOf[next.userId]++;
        input().ballInHand = next.ballInHand;
        // After a shot with a play of 17 seconds the start is announced for 19 seconds from now,
        // and the client has until 29 to say that it is ready.
        input().timerStartTime = tx.now() + next.play + pauseAfterShot;
        input().deadline = input().timerStartTime + slack;
        addStarted(events);
    }

    void startTimer() {
        // Does nothing the second time. A shot or a time-out can therefore call it without knowing
        // whether the client ever said it was ready, and the timer event still precedes the
        // completion.
        if (input().start) return;
        input().run(tx, match, input().userId, timerLead);
        addTimer(events);
    }

    // Who goes on or wins has pocketed a ball without a foul. In 8-ball the winner's is the black one, and before that
    // a whole group went down, by whoever's shots.
    bool isEarned(const H2HUserShotTakenAction& shot) const {
        if (!isWithin(static_cast<int>(shot.result), lastResult)) return false;
        const auto stats = shot.shotStats.value_or(UserShotTakenAction::ShotStats());
        const bool wins = shot.result == H2HShotResult::WIN_GAME;
        // A bot's loss is a win for the person, so it needs grounds. A person's own loss, or a
        // turn passed on, needs none.
        if (shot.result == H2HShotResult::LOSE_GAME && isBot(shot.userId)) return canBeLost(shot);
        if (!wins && shot.result != H2HShotResult::CONTINUE_TURN) return true;
        if (stats.scratched || stats.fouled) return false;
        if (!wins || duel.tourType == TourType::nineball)
            return stats.solidsPocketed + stats.stripesPocketed + stats.sunk8Ball > 0;
        // The groups hold earlier shots only, as takeShot adds this one afterwards. With 6 solids
        // and 6 stripes down, a shot that sinks the seventh solid together with the black ball is
        // refused as a win.
        return stats.sunk8Ball && std::max(turns.solidsDown, turns.stripesDown) >= ballsOfAGroup;
    }

    // A computer's game, by the word of who wins by it. In 9-ball it takes three fouls, and in 8-ball no break loses
    // but one that knocks the black ball off the table.
    bool canBeLost(const H2HUserShotTakenAction& shot) const {
        // He can't foul more often than he has had inputs, so index 2, his third, is the first
        // that can lose.
        if (duel.tourType == TourType::nineball) return shot.shotIndex + 1 >= foulsThatLose;
        // With a shot before it, this isn't the break, and the loss is accepted. On the break the
        // end state has to show that the black ball left the table.
        return turns.lastShot ||
               fromJson<JsonValue>(shot.endState.text)["gameState"]["blackBallJumpedOutOfTable"] == JsonValue(true);
    }

    void relay(const std::shared_ptr<UserMatchAction>& action) {
        const Duel::Seat& watcher = duel.opponentOf(tx.userId());
        // A batch of its own, since the shared one goes to the sender as well.
        Batch relayed(tx, duel.id);
        relayed.addAction(action);
        if (watcher.isReady) relayed.sendTo(watcher.userId);
    }

    // The watcher's turn only changes with this event. An empty shot is never passed on.
    void timeOut() {
        startTimer();
        input().isOpen = false;
        add<H2HInputCompleteEvent>(events).receivedShot = false;
        // The opponent gets the ball in hand after the pause. No balls were rolling, so the play
        // is empty.
        turns.next = {duel.opponentOf(input().userId).userId, true, tx.now() + pauseAfterShot, {}};
    }

    // It goes to the sender too: a bot's shot is only computed until it comes back.
    void takeShot(const std::shared_ptr<H2HUserShotTakenAction>& shot) {
        startTimer();
        input().isOpen = false;
        // Comes before the shot is kept and sent, because it rewrites the bonuses in it.
        creditShot(tx, duel, *shot, turns.bonusesPaid);
        if (shot->shotStats) {
            turns.solidsDown += shot->shotStats->solidsPocketed;
            turns.stripesDown += shot->shotStats->stripesPocketed;
        }
        turns.lastShot = shot;
        // Who isn't ready now gets the shot from catchUp, unless a snapshot brings him its result
        // first.
        for (const Duel::Seat& seat : duel.seats) {
            if (!seat.isReady) turns.missedLastShot.insert(seat.userId);
        }
        addShot(events);

        const Duration play = playOf(*shot);
        const std::string other = duel.opponentOf(shot->userId).userId;
        using enum H2HShotResult;
        if (shot->result == WIN_GAME) {
            // endDuel is given the loser: the opponent after a win, the shooter after a loss.
            endDuel(tx, duel, other, Duel::Status::ELIMINATED, playOf(*shot, pauseAfterWin));
        } else if (shot->result == LOSE_GAME) {
            endDuel(tx, duel, shot->userId, Duel::Status::ELIMINATED, play);
        } else {
            // The shooter stays on with CONTINUE_TURN, and otherwise the opponent follows. The
            // input may start at once, as the rolling time goes into its timerStartTime.
            turns.next = {shot->result == CONTINUE_TURN ? shot->userId : other, shot->result == END_TURN_BALL_IN_HAND,
                          tx.now(), play};
        }
    }

    // After a restart the input is shown as it stands, and left out if it passed without a shot.
    void catchUp(const std::string& userId) {
        const bool hasMissedShot = turns.missedLastShot.erase(userId);
        if (!isOpen() && !hasMissedShot) return;
        Batch missed(tx, duel.id);
        // Told in the order in which it happened: input, timer, shot. The shot still belongs to
        // this input, since no other starts while a player is away or waits to be told.
        addStarted(missed);
        if (input().start) addTimer(missed);
        if (hasMissedShot) addShot(missed);
        missed.sendTo(userId);
    }

    Transaction& tx;
    Turns& turns;
    Duel& duel;
    const Match& match;
    Batch events;  // for all who follow the table
};

void begin(Transaction& tx, const DuelBegan& event) {
    // Without a Turns record the other handlers here find nothing and leave the duel alone.
    if (event.duel.tourType == TourType::fastbreak) return;
    Turns& turns = tx.open<Turns>(event.duel.id);
    // The host breaks, with the ball in hand. Nothing is due yet; the input starts when an arrival
    // leads to finish with both ready.
    turns.next = {need(tx.find<Match>(event.duel.id)).info.hostPlayerId, true, tx.now(), {}};
    turns.solidsDown = turns.stripesDown = 0;
}

void fillSnapshot(Transaction& tx, const DuelSnapshotAsked& event) {
    Turns* const turns = tx.find<Turns>(event.duel.id);
    if (!turns) return;
    // The snapshot carries the result of the last shot, so catchUp needn't send it again.
    turns->missedLastShot.erase(tx.userId());
    // Counts the inputs started and the one that waits: 3 of the host, 2 of the guest and a
    // waiting one make 6.
    event.stage.turnNumber = turns->next ? 1 : 0;
    for (const auto& [userId, count] : turns->inputsOf) event.stage.turnNumber += count;
    if (turns->input) event.stage.activeUserId = turns->next ? turns->next->userId : turns->input->userId;
    if (const H2HUserShotTakenAction* shot = turns->lastShot.get()) {
        event.stage.endState = shot->endState;
        event.stage.lastShotTakenActionIndex = shot->shotIndex;
        event.stage.lastShotTakenActionUserId = shot->userId;
    }
}

void onDeparture(Transaction& tx, const PlayerLeft& event) {
    if (Turns* turns = tx.find<Turns>(event.duel.id)) Table(tx, *turns).takeLeave(event.seat);
}

void onArrival(Transaction& tx, const PlayerArrived& event) {
    if (Turns* turns = tx.find<Turns>(event.duel.id)) Table(tx, *turns).welcome(event);
}

void onAction(Transaction& tx, const DuelActionCame& event) {
    // isProcessed is left as it came when the duel has no turns.
    if (Turns* turns = tx.find<Turns>(event.duel.id)) event.isProcessed = Table(tx, *turns).act(event.action);
}

void onDue(Transaction& tx, Turns& turns) { Table(tx, turns).onDue(); }

// The record goes when its duel is forgotten, as a Table can't be made without the duel.
void forget(Transaction& tx, const DuelForgotten& event) {
    if (const Turns* turns = tx.find<Turns>(event.duel.id)) tx.remove(*turns);
}

}  // namespace

void addTurnMatches(Routes& routes) {
    routes.on<DuelBegan>(begin);
    routes.on<DuelSnapshotAsked>(fillSnapshot);
    routes.on<PlayerLeft>(onDeparture);
    routes.on<PlayerArrived>(onArrival);
    routes.on<DuelActionCame>(onAction);
    routes.on<DuelForgotten>(forget);
    routes.due<Turns>(onDue);
}

}  // namespace server
