/*
 * Looks after a match of two around the play itself: who is ready, who is away and for how long,
 * and how it ends. Actions, presence changes and restarts reach the handlers that addDuels
 * registers; arrive and leave turn them into the state of a seat, and plan derives from it the
 * time, due, at which onDue acts. An end goes through conclude, which settles, and announceEnd,
 * which sends the results at once or after a delay. Play is handed on as DuelActionCame. After a
 * change to absence, readiness or the end, plan must run, or due is out of date.
 */
#include "server/matches/Duel.h"

#include "engine/types/Json.h"
#include "engine/types/TypeDescription.h"
#include "game/features/h2h/api/H2HActions.h"
#include "game/features/h2h/api/H2HMatchResults.h"
#include "game/features/match/api/MatchEvent.h"
#include "game/features/match/api/MatchPlayerStateUpdate.h"
#include "game/features/match/api/MatchTopicMessages.h"
#include "game/features/match/api/UserShotTakenAction.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/User.h"
#include "server/core/Events.h"
#include "server/core/Routes.h"
#include "server/features/Features.h"
#include "server/features/Rewards.h"
#include "server/matches/Match.h"
#include "server/matches/Settlement.h"

namespace server {

namespace {

const Duration mostAway = Duration::fromMinutes(2), mostAwayFromBot = Duration::fromMinutes(10);
const Duration timeToCatchUp = Duration::fromSeconds(3);
const Duration keptAfterEnd = Duration::fromDays(1);

// The allowance is for the whole match, not for each absence: after 30 seconds away against a
// person, 90 are left.
Duration awayAllowed(Duel& duel, const Duel::Seat& seat) {
    return (duel.opponentOf(seat.userId).isBot ? mostAwayFromBot : mostAway) - seat.awayBefore;
}
// He is safe until then, whatever the other does.
Instant returnDeadline(Duel& duel, const Duel::Seat& seat) { return *seat.awaySince + awayAllowed(duel, seat); }

// When his absence ends the match. While both are away neither's time runs.
Instant endByAbsence(Duel& duel, const Duel::Seat& seat) {
    // Both then have the same deadline, two full minutes from the later departure, whatever either
    // has used up before. If one leaves at 12:00 and the other at 12:01, it is 12:03.
    const std::optional<Instant>& othersAbsence = duel.opponentOf(seat.userId).awaySince;
    return othersAbsence ? std::max(*seat.awaySince, *othersAbsence) + mostAway : returnDeadline(duel, seat);
}

// Sets due to the next moment at which something must happen, or to none when both are present and
// ready. A settled duel waits for its end to be announced, and once over for a day until it is
// removed. Before that the earlier seat counts: one who is away by his absence, one who is merely
// not ready by the ready deadline.
void plan(Duel& duel) {
    if (duel.isSettled()) {
        duel.due = *duel.endsAt + (duel.isOver ? keptAfterEnd : Duration());
        return;
    }
    Instant next = Instant::latest();
    for (const Duel::Seat& seat : duel.seats) {
        if (seat.awaySince || !seat.isReady)
            next = std::min(next, seat.awaySince ? endByAbsence(duel, seat) : duel.readyDeadline);
    }
    duel.due = next == Instant::latest() ? std::nullopt : std::optional(next);
}

void addConnection(Batch& events, Duel& duel, const Duel::Seat& seat) {
    auto& status = events.add<UserConnectionStatusEvent>();
    status.userId = seat.userId;
    status.connected = !seat.awaySince;
    // For one who is present this is the deadline he would have if he left now.
    status.reconnectExpireTime = seat.awaySince.value_or(status.timestamp) + awayAllowed(duel, seat);
}

void tell(Transaction& tx, Duel& duel, const Duel::Seat& listener, const Duel::Seat& seat) {
    Batch events(tx, duel.id);
    addConnection(events, duel, seat);
    // Somebody who isn't ready gets nothing. He learns of the other's absence from arrive, once he
    // is ready.
    if (listener.isReady) events.sendTo(listener.userId);
}

void leave(Transaction& tx, Duel& duel, Duel::Seat& seat, Instant since) {
    // The first departure stands: a later report of the same absence neither moves its start nor
    // tells the opponent again.
    if (seat.awaySince) return;
    seat.awaySince = since;
    tell(tx, duel, duel.opponentOf(seat.userId), seat);
    plan(duel);
    tx.raise(PlayerLeft{duel, seat});
}

// Ends an absence, or takes the first report that he is ready. With hasLoaded he has built up the
// table anew; without it only his line was cut.
void arrive(Transaction& tx, Duel& duel, Duel::Seat& seat, bool hasLoaded) {
    seat.isReady = true;
    // The earlier time is kept, so a later return doesn't move the beginning.
    if (duel.areAllReady()) duel.began = std::min(duel.began, tx.now());
    Duel::Seat& other = duel.opponentOf(seat.userId);
    const Instant left = seat.awaySince.value_or(tx.now());
    const Duration away = tx.now() - left;
    // The time that both were away counts against neither.
    const Duration shared = other.awaySince ? tx.now() - std::max(left, *other.awaySince) : Duration();
    // Only time away alone is charged. One leaves at second 0, the other at 10, and the first is
    // back at 40: he was away 40, shared 30, and pays 10. The other is credited 30 in advance;
    // back at 60 he adds his 50 and pays 20, the seconds from 40 to 60.
    seat.awayBefore += away - shared;
    other.awayBefore -= shared;
    // The absence is cleared and charged before anybody is told, as addConnection reads both. The
    // opponent hears of it only if there was an absence.
    if (std::exchange(seat.awaySince, std::nullopt)) tell(tx, duel, other, seat);
    tell(tx, duel, seat, seat);
    if (other.awaySince) tell(tx, duel, seat, other);
    plan(duel);
    // None after a short cut: else a line that stutters would hold up the match for as long as it does.
    const bool hasMissedMuch = hasLoaded || away > timeToCatchUp;
    // After loading, 1 second away gives 1 second to catch up and a minute gives 3. A cut of 2
    // seconds without loading gives none.
    const Duration toCatchUp = hasMissedMuch ? std::min(away, timeToCatchUp) : Duration();
    tx.raise(PlayerArrived{duel, seat.userId, hasLoaded, tx.now() + toCatchUp});
}

// The winner's row is first.
void addResults(Transaction& tx, Batch& events, const Duel& duel) {
    // A copy, so that the swap doesn't reorder the seats of the duel. When both are still ACTIVE,
    // as after a draw, their order stays.
    std::vector<Duel::Seat> rows = duel.seats;
    if (rows[0].status != Duel::Status::ACTIVE) std::swap(rows[0], rows[1]);
    auto& stage = events.add<H2HStageCompleteEvent>();
    auto& match = events.add<H2HMatchCompleteEvent>();
    for (const Duel::Seat& seat : rows) {
        const MatchResultRow row{seat.userId, seat.status};
        static_cast<MatchResultRow&>(stage.results.emplace_back()) = row;
        static_cast<MatchResultRow&>(match.results.emplace_back()) = row;
        match.playerStats[seat.userId].totalBallsSunk = seat.ballsSunk;
    }
    // Asked when the rows are filled in and before the caller sends the batch.
    tx.raise(DuelResultsAsked{duel, stage, match});
}

void announceEnd(Transaction& tx, Duel& duel) {
    duel.isOver = true;
    Batch events(tx, duel.id);
    addResults(tx, events, duel);
    // Goes to both, ready or not, unlike what tell sends.
    for (const Duel::Seat& seat : duel.seats) events.sendTo(seat.userId);
}

// Whoever lost must have his status before this, since the rematch depends on it. The announcement
// comes at once when there is no delay, else from onDue at endsAt. The plan is last because
// announceEnd changes what due has to be.
void conclude(Transaction& tx, Duel& duel, Duration after) {
    duel.endsAt = tx.now() + after;
    const bool isOfChallenge = !need(tx.find<Match>(duel.id)).info.checkpointChallengeMatchId.empty();
    // Two persons may play again after a forfeit, but not when one was disconnected, and not in a
    // match of a challenge.
    duel.allowsRematch = !isOfChallenge && std::ranges::none_of(duel.seats, [](const Duel::Seat& seat) {
        return seat.isBot || seat.status == Duel::Status::DISCONNECTED;
    });
    settle(tx, duel);
    if (after == Duration()) announceEnd(tx, duel);
    plan(duel);
}

// Acts by the stage the duel is in: over, it is removed; settled, its end is announced; in play,
// late and absent players are dealt with.
void onDue(Transaction& tx, Duel& duel) {
    if (duel.isOver) {
        if (std::ranges::any_of(duel.seats, &Duel::Seat::isOwed)) return;  // until he is back
        // Raised while the match and the duel can still be found. The duel goes last, as its id is
        // needed to find the match.
        tx.raise(DuelForgotten{duel});
        tx.remove(need(tx.find<Match>(duel.id)));
        return tx.remove(duel);
    }
    if (duel.isSettled()) announceEnd(tx, duel);
    for (Duel::Seat& seat : duel.seats) {
        // Also stops after the first seat has ended the match, so that the second doesn't end it
        // again.
        if (duel.isSettled()) break;
        // Missing the ready deadline doesn't lose the match: it starts his absence, and he still
        // has his allowance from now on.
        if (!seat.isReady && tx.now() >= duel.readyDeadline) leave(tx, duel, seat, tx.now());
        if (!seat.awaySince || tx.now() < endByAbsence(duel, seat)) continue;
        // Set before endDuel, so that both are DISCONNECTED by the time conclude looks at them.
        if (Duel::Seat& other = duel.opponentOf(seat.userId); other.awaySince)
            other.status = Duel::Status::DISCONNECTED;  // nobody wins by that: it is called off
        endDuel(tx, duel, seat.userId, Duel::Status::DISCONNECTED);
    }
    plan(duel);
}

void sendSnapshot(Transaction& tx, const MatchSubscribed& event) {
    Duel* const duel = tx.find<Duel>(event.match.id);
    if (!duel) return;
    Duel::Seat& seat = duel->seatOf(tx.userId());
    // Whoever subscribes is about to load the table, so he isn't ready until he says so again, and
    // his absence runs meanwhile. One who wasn't ready yet isn't marked as away; for him the ready
    // deadline holds.
    if (std::exchange(seat.isReady, false) && !duel->isSettled()) leave(tx, *duel, seat, tx.now());

    Batch events(tx, duel->id);
    events.add<H2HMatchStartedEvent>();
    auto& stage = events.add<H2HStageStartedEvent>();
    stage.activeUserId = event.match.info.hostPlayerId;
    stage.clientReadyTimeout = seat.awaySince ? returnDeadline(*duel, seat) : duel->readyDeadline;
    for (const Duel::Seat& other : duel->seats) {
        if (other.isReady) stage.readyOrTimedOutUserIds.insert(other.userId);
    }
    tx.raise(DuelSnapshotAsked{*duel, stage});
    addConnection(events, *duel, seat);
    // Somebody who comes back after the end gets the results again. If it is settled but not yet
    // announced, announceEnd will send them.
    if (duel->isOver) addResults(tx, events, *duel);
    // Sent directly, since tell would drop it for one who isn't ready.
    events.sendTo(seat.userId);
}

// A ball counts for the match, and so does each other that he changes to.
void useCueBall(Transaction& tx, const Match& match) {
    User& user = tx.user();
    std::string& consumed = user.h2hUserData->activeMatch->consumedCueBallId;
    const std::string selected = user.inventory->selectedBag().selectedCueBallId;
    Inventory& shown = *match.player(user.id)->inventory;  // to an opponent who has to load the table again
    // A copy, so that the ball shown in the match is an object apart from the one in his
    // inventory. He must own the selected ball, or at throws.
    shown.cueBalls.set(selected, std::make_shared<InventoryCueBall>(*user.inventory->cueBalls.at(selected)));
    shown.selectedBag().selectedCueBallId = selected;
    // Aiming again with the same ball costs nothing. If it couldn't be used up, consumed stays as
    // it was and the next aim tries again.
    if (selected != consumed && useUpCueBall(tx, user, selected)) consumed = selected;
}

// Far more than a player sends, also after a cut or with a restless hand on the cue ball: a flood would slow down the
// opponent's game, or end his session. One share is kept for what the match needs.
bool isFlood(Transaction& tx, Duel& duel, std::size_t bytes, int shares) {
    // Counts per listener in windows of ten seconds. Two shares are 500 messages or 512 KiB, three
    // are 750 or 768 KiB. Aim and actions for show stop at two, which leaves the third to the
    // rest. A refused message isn't counted, and without a session to protect nothing is refused.
    constexpr int share = 250;
    constexpr std::size_t bytesOfShare = 256 << 10;
    Session* const listener = tx.sessionOf(duel.opponentOf(tx.userId()).userId);
    if (!listener) return false;
    if (tx.now() - listener->relayedSince > Duration::fromSeconds(10)) {
        listener->relayedSince = tx.now();
        listener->relayed = 0;
        listener->relayedBytes = 0;
    }
    if (listener->relayed >= shares * share || listener->relayedBytes + bytes > shares * bytesOfShare) return true;
    ++listener->relayed;
    listener->relayedBytes += bytes;
    return false;
}

// What an earlier opponent has sent counts no more.
void onBegan(Transaction& tx, const DuelBegan& event) {
    // Gives the new duel its first due, so that players who never report ready are noticed.
    plan(event.duel);
    for (const Duel::Seat& seat : event.duel.seats)
        if (Session* const listener = tx.sessionOf(seat.userId)) listener->relayedSince = {};
}

void onAction(Transaction& tx, const MatchActionCame& event) {
    Duel* const duel = tx.find<Duel>(event.match.id);
    if (!duel || duel->isSettled()) return;
    Duel::Seat& seat = duel->seatOf(tx.userId());
    const bool isForShow = dynamic_cast<H2HCueBallPlacedAction*>(event.action.get()) ||
                           dynamic_cast<H2HCallShotAction*>(event.action.get());
    if (isFlood(tx, *duel, toJson(event.action).size(), isForShow ? 2 : 3)) return;
    // An action that bears another user's id can't forfeit, report ready or use up a cue ball.
    const bool isOwn = event.action->userId == seat.userId;
    if (isOwn && dynamic_cast<UserForfeitMatchAction*>(event.action.get())) {
        endDuel(tx, *duel, seat.userId, Duel::Status::FORFEITED);
    } else if (isOwn && !seat.isReady && dynamic_cast<H2HUserStageReadyAction*>(event.action.get())) {
        arrive(tx, *duel, seat, true);
    } else if (isOwn && dynamic_cast<H2HUserStartAimAction*>(event.action.get())) {
        useCueBall(tx, event.match);
    } else {
        // A shot that he struck before a restart comes ahead of him.
        if (seat.isReady || dynamic_cast<UserShotTakenAction*>(event.action.get()))
            tx.raise(DuelActionCame{*duel, event.action, event.isProcessed});
        // Skips the line below: whether such an action was processed is for those who take
        // DuelActionCame to say.
        return;
    }
    event.isProcessed = true;
}

// How he aims: neither stored nor kept for somebody who is away.
void passOnAim(Transaction& tx, const MatchPlayerStateUpdateMessage& message) {
    Duel* const duel = tx.find<Duel>(message.matchId);
    // The match id comes with the message, so the sender must be shown to have a seat before his
    // opponent is looked up.
    if (!duel || duel->isSettled() || duel->isInterrupted() ||
        !firstWhere(duel->seats, &Duel::Seat::userId, tx.userId()))
        return;
    constexpr std::size_t longestState = 4 << 10;
    const std::size_t size = message.update.updatedStateNode.text.size();
    if (size > longestState || isFlood(tx, *duel, size, 2)) return;
    Batch events(tx, duel->id);
    MatchPlayerStateUpdate& update = events.add<MatchPlayerStateUpdatedEvent>().update = message.update;
    // Overwrites whatever id the message carried with that of the sender.
    update.userId = tx.userId();
    events.sendTo(duel->opponentOf(tx.userId()).userId);
}

void onPresence(Transaction& tx, const PresenceChanged& event) {
    User* const user = event.presence == Presence::began ? tx.findUser(event.userId) : nullptr;
    // A user who comes back to a match that can't be read is released from it, or he would stay
    // tied to it.
    if (user && user->h2hUserData->activeMatch && !findReadable(tx, user->h2hUserData->activeMatch->matchToken))
        leaveLostMatch(*user);
    Duel* const duel = activeDuel(tx, event.userId);
    if (!duel) return;
    // A settled duel that is still his active one is settled once more, now that he is here.
    if (duel->isSettled()) {  // while his record couldn't be read
        settle(tx, *duel);
        return plan(*duel);
    }
    Duel::Seat& seat = duel->seatOf(event.userId);
    if (event.presence != Presence::resumed) leave(tx, *duel, seat, event.since);
    // After a new start or an end he must load the table and report ready again. Another loss of
    // presence leaves isReady, which lets a resumed line go straight to arrive.
    if (event.presence == Presence::began || event.presence == Presence::ended) seat.isReady = false;
    if (event.presence == Presence::resumed && seat.isReady) arrive(tx, *duel, seat, false);
}

// The time that the server was down is nobody's fault: clocks have stood, and absence counts from now.
void onStart(Transaction& tx, const ServerStarted& event) {
    for (const std::string& id : tx.idsOf(Duel::kind)) {
        Duel* const duel = findReadable(tx, id);
        if (!duel || duel->isSettled()) continue;
        for (Duel::Seat& seat : duel->seats) {
            if (seat.isBot) continue;
            seat.isReady = false;
            // Tells of the absence as of the shutdown; the next line then restarts its clock, also
            // for one who was away already. The plan below is needed because leave has planned
            // with the older time.
            leave(tx, *duel, seat, event.downSince);
            seat.awaySince = tx.now();
        }
        plan(*duel);
    }
}

void onUserDeleted(Transaction& tx, const UserDeleted& event) {
    // Counts as a forfeit, so the opponent isn't left waiting for somebody who no longer exists.
    if (Duel* const duel = activeDuel(tx, event.user.id)) endDuel(tx, *duel, event.user.id, Duel::Status::FORFEITED);
}

}  // namespace

void Duel::describe(TypeDescription<Duel>& type) {
    type.field("id", &Duel::id)
        .field("due", &Duel::due)
        .field("matchConfigId", &Duel::matchConfigId)
        .field("tourType", &Duel::tourType)
        .field("tour", &Duel::tour)
        .field("fee", &Duel::fee)
        .field("seats", &Duel::seats)
        .field("began", &Duel::began)
        .field("readyDeadline", &Duel::readyDeadline)
        .field("endsAt", &Duel::endsAt)
        .field("isOver", &Duel::isOver)
        .field("allowsRematch", &Duel::allowsRematch);
}

void Duel::Seat::describe(TypeDescription<Seat>& type) {
    type.field("userId", &Seat::userId)
        .field("isBot", &Seat::isBot)
        .field("isReady", &Seat::isReady)
        .field("awaySince", &Seat::awaySince)
        .field("awayBefore", &Seat::awayBefore)
        .field("status", &Seat::status)
        .field("ballsSunk", &Seat::ballsSunk)
        .field("currency", &Seat::currency)
        .field("isOwed", &Seat::isOwed);
}

// For a user who is found, his own record decides, and the duel may be settled already, so callers
// check that. Otherwise the channels of his session are searched, and there settled duels are
// passed over.
Duel* activeDuel(Transaction& tx, const std::string& userId) {
    if (const User* const user = tx.findUser(userId)) {
        const auto& active = user->h2hUserData->activeMatch;
        return active ? tx.find<Duel>(active->matchToken) : nullptr;
    }
    // His opponent must miss him also when his record can't be read.
    const Session* const session = tx.sessionOf(userId);
    if (!session) return nullptr;
    for (const std::string& channel : session->channels)
        if (Duel* const duel = tx.find<Duel>(matchOfChannel(channel)); duel && !duel->isSettled()) return duel;
    return nullptr;
}

Duel* findReadable(Transaction& tx, const std::string& matchId) {
    // The duel is asked for only once canRead has agreed. A settled one needs no more; one in play
    // must pass the second check too. Null covers both a missing and an unreadable duel.
    Duel* const duel = tx.canRead(matchId, Duel::kind) ? tx.find<Duel>(matchId) : nullptr;
    return duel && (duel->isSettled() || tx.canRead(matchId)) ? duel : nullptr;
}

void endDuel(Transaction& tx, Duel& duel, const std::string& loserId, Duel::Status how, Duration after) {
    // Before conclude, which reads the status.
    duel.seatOf(loserId).status = how;
    conclude(tx, duel, after);
}

// Changes no status, so two players who are both ACTIVE stay so and neither stands as the loser.
void drawDuel(Transaction& tx, Duel& duel, Duration after) { conclude(tx, duel, after); }

void addDuels(Routes& routes) {
    routes.on<DuelBegan>(onBegan);
    routes.on<MatchSubscribed>(sendSnapshot);
    routes.on<MatchActionCame>(onAction);
    routes.on<PresenceChanged>(onPresence);
    routes.on<ServerStarted>(onStart);
    routes.on<UserDeleted>(onUserDeleted);
    routes.due<Duel>(onDue);
    routes.message<MatchPlayerStateUpdateMessage>(passOnAim);
}

}  // namespace server
