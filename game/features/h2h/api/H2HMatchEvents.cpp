// The events of a head-to-head match, and the session that keeps them.
#include "game/features/h2h/api/H2HMatchEvents.h"

#include <algorithm>

#include "engine/types/TypeDescription.h"
#include "game/features/h2h/api/H2HMatchResults.h"
#include "game/features/h2h/api/H2HMatchSession.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/User.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"

namespace {

// Used in both directions: to write down a missed turn, and by its points to recognise one in
// ranOut.
const SimultaneousH2HPenalty noShot{SimultaneousH2HPenalty::Type::NoShot};

// Builds the record of a turn that the player let run out, with one penalty and no time spent.
// Shots are numbered from 1 by both callers.
SimultaneousH2HShotProgress missedShot(int playerId, int shotNumber) {
    SimultaneousH2HShotProgress progress(playerId, shotNumber);
    progress.addPenalty(noShot);
    progress.timeTakenToPlayShot = 0;
    return progress;
}

// The server knows no penalties: it records a turn that ran out by its points alone.
bool ranOut(const FastBreakShotInfo& shot) {
    // Both tests are needed: a shot with the same total but with penalties listed has its details
    // already and must keep them.
    return shot.shotResult.totalPenaltyThisShot == noShot.penaltyPoints && shot.shotResult.penalties.empty();
}

// Compares within one stage only, because the indices of different stages don't follow on from
// each other: shot 3 of stage 0 is not earlier than shot 5 of stage 1 here. The shot itself
// doesn't count as earlier.
bool isEarlierShot(const H2HInputCompleteEvent& event, const H2HPlayerShotEvent& later) {
    return event.receivedShot && event.stageIndex == later.stageIndex && event.shotIndex < later.shotIndex;
}

}  // namespace

void MatchResultRow::describe(TypeDescription<MatchResultRow>& type) {
    type.field("userId", &MatchResultRow::userId).field("matchStatus", &MatchResultRow::matchStatus);
}

void H2HMatchResultEntry::describe(TypeDescription<H2HMatchResultEntry>& type) {
    type.base<MatchResultRow>()
        .field("score", &H2HMatchResultEntry::score)
        .field("objectivesComplete", &H2HMatchResultEntry::objectivesComplete)
        .field("fastbreakShots", &H2HMatchResultEntry::fastbreakShots);
}

// The hook at the end needs tiebreaker and fastbreakShots to be filled in, so it runs after the
// fields have been read.
void FastbreakStageResults::describe(TypeDescription<FastbreakStageResults>& type) {
    using Record = FastbreakStageResults;
    type.field("stageIndex", &Record::stageIndex)
        .field("tiebreaker", &Record::tiebreaker)
        .field("score", &Record::score)
        .field("objectivesComplete", &Record::objectivesComplete)
        .field("fastbreakShots", &Record::fastbreakShots)
        .field("tieBreakerDistance", &Record::tieBreakerDistance)
        .afterRead(&Record::afterRead);
}

void MatchLeaderboardEntry::describe(TypeDescription<MatchLeaderboardEntry>& type) {
    type.base<MatchResultRow>().field("fastbreakStageResults", &MatchLeaderboardEntry::fastbreakStageResults);
}

// Replaces the results that came without penalties by full records of a missed turn, so that later
// code finds the penalty listed.
void FastbreakStageResults::afterRead() {
    int shotNumber = 0;
    for (FastBreakShotInfo& shot : fastbreakShots) {
        // Counted before the test, so shots that stay as they are also move the number on: if only
        // the third is missed, it becomes shot 3.
        ++shotNumber;
        // In the tie-break a shot may cost nothing, so a total of 0 is kept there. In the main
        // stage the same total with no penalties counts as missed.
        const bool isFree = tiebreaker && shot.shotResult.totalPenaltyThisShot == 0;
        // The player's number is given as 0, since no field of these results tells it.
        if (shot.shotResult.penalties.empty() && !isFree) shot.shotResult = missedShot(0, shotNumber);
    }
}

void H2HMatchEvent::describe(TypeDescription<H2HMatchEvent>& type) { type.base<MatchEvent>(); }

void H2HMatchStartedEvent::describe(TypeDescription<H2HMatchStartedEvent>& type) {
    type.base<H2HMatchEvent>().variantOf<MatchEvent>("H2HMatchStartedEvent");
}

void H2HMatchCompleteEvent::describe(TypeDescription<H2HMatchCompleteEvent>& type) {
    type.base<H2HMatchEvent>()
        .variantOf<MatchEvent>("H2HMatchCompleteEvent")
        .field("results", &H2HMatchCompleteEvent::results)
        .field("playerStats", &H2HMatchCompleteEvent::playerStats);
}

void H2HMatchCompleteEvent::PlayerStats::describe(TypeDescription<PlayerStats>& type) {
    type.field("totalBallsSunk", &PlayerStats::totalBallsSunk);
}

// The stage's index stands this high among the events because those of stages and of turns alike
// are told apart by it.
void H2HStageEvent::describe(TypeDescription<H2HStageEvent>& type) {
    type.base<H2HMatchEvent>().field("stageIndex", &H2HStageEvent::stageIndex);
}

void PlayerState::describe(TypeDescription<PlayerState>& type) {
    type.field("endState", &PlayerState::endState)
        .field("lastShotTakenActionIndex", &PlayerState::lastShotTakenActionIndex)
        .field("fastbreakShotInfo", &PlayerState::fastbreakShotInfo);
}

// The state to go on from can come in two forms: one endState for the table, or playerStates with
// an entry for each player. isStageBeingResumed looks at the second first.
void H2HStageStartedEvent::describe(TypeDescription<H2HStageStartedEvent>& type) {
    using Record = H2HStageStartedEvent;
    type.base<H2HStageEvent>()
        .variantOf<MatchEvent>("H2HStageStartedEvent")
        .field("endState", &Record::endState)
        .field("lastShotTakenActionIndex", &Record::lastShotTakenActionIndex)
        .field("lastShotTakenActionUserId", &Record::lastShotTakenActionUserId)
        .field("playerStates", &Record::playerStates)
        .field("activeUserId", &Record::activeUserId)
        .field("clientReadyTimeout", &Record::clientReadyTimeout)
        .field("readyOrTimedOutUserIds", &Record::readyOrTimedOutUserIds)
        .field("turnNumber", &Record::turnNumber);
}

void H2HStageCompleteEvent::describe(TypeDescription<H2HStageCompleteEvent>& type) {
    type.base<H2HStageEvent>()
        .variantOf<MatchEvent>("H2HStageCompleteEvent")
        .field("results", &H2HStageCompleteEvent::results);
}

void H2HPlayerEvent::describe(TypeDescription<H2HPlayerEvent>& type) {
    type.base<H2HStageEvent>().field("userId", &H2HPlayerEvent::userId);
}

// Together with the user and the stage, the index of the shot identifies a turn;
// hasReceivedInputStartedEventAfter compares all three.
void H2HPlayerShotEvent::describe(TypeDescription<H2HPlayerShotEvent>& type) {
    type.base<H2HPlayerEvent>().field("shotIndex", &H2HPlayerShotEvent::shotIndex);
}

void H2HInputStartedEvent::describe(TypeDescription<H2HInputStartedEvent>& type) {
    type.base<H2HPlayerShotEvent>()
        .variantOf<MatchEvent>("H2HInputStartedEvent")
        .field("timerStartTime", &H2HInputStartedEvent::timerStartTime)
        .field("ballInHand", &H2HInputStartedEvent::ballInHand)
        .field("calledPocketIndex", &H2HInputStartedEvent::calledPocketIndex);
}

void H2HInputTimerStartedEvent::describe(TypeDescription<H2HInputTimerStartedEvent>& type) {
    type.base<H2HPlayerShotEvent>()
        .variantOf<MatchEvent>("H2HInputTimerStartedEvent")
        .field("inputStartTime", &H2HInputTimerStartedEvent::inputStartTime)
        .field("inputEndTime", &H2HInputTimerStartedEvent::inputEndTime);
}

// A turn can be complete without a shot. Except for lastInputCompleteEventFor, the lookups below
// pass over such turns.
void H2HInputCompleteEvent::describe(TypeDescription<H2HInputCompleteEvent>& type) {
    type.base<H2HPlayerShotEvent>()
        .variantOf<MatchEvent>("H2HInputCompleteEvent")
        .field("receivedShot", &H2HInputCompleteEvent::receivedShot);
}

H2HMatchEvent::~H2HMatchEvent() = default;
H2HStageEvent::~H2HStageEvent() = default;
H2HPlayerEvent::~H2HPlayerEvent() = default;

// Gives the state from which a player's stage goes on, with the turns that he let run out filled
// in. The result is null when nothing is saved and nothing has changed, so the caller's default is
// used only if something has happened without a saved state.
std::shared_ptr<EndState> PlayerState::endStateWithMissedShots(std::shared_ptr<EndState> defaultEndState) const {
    if (!endState && !hasStateChanged()) return nullptr;
    // The default is changed in place below, so the caller should pass one that nobody else relies
    // on.
    const std::shared_ptr<EndState> state = endState ? endState.decode() : std::move(defaultEndState);
    const auto* const fastBreak = dynamic_cast<SimultaneousH2HEndState*>(state.get());
    // States of 8-ball and 9-ball leave here unchanged, and so does a null default.
    if (!fastBreak || !fastBreak->player) return state;
    SimultaneousH2HPoolPlayer& player = *fastBreak->player;
    // The list counts from 0 but resultPerShot from 1. If the second of three shots ran out, a
    // result is added under 2. A result that is already there stays, because try_emplace doesn't
    // overwrite it.
    for (int number = 1; number <= std::ssize(fastbreakShotInfo); ++number)
        if (ranOut(fastbreakShotInfo[number - 1]))
            player.resultPerShot.try_emplace(number, missedShot(player.playerId, number));
    // Has to follow the loop, when the missed turns are already among the results.
    player.shotNumber = player.shotsTaken();
    return state;
}

bool H2HStageStartedEvent::isStageBeingResumed() const {
    // Without states for each player, a saved table is the only sign that play had begun.
    if (!playerStates) return static_cast<bool>(endState);
    // One player who has got further is enough, even if the other hasn't played yet.
    return std::ranges::any_of(*playerStates, [](const auto& entry) { return entry.second.hasStateChanged(); });
}

// A match without a multiplier counts as 1: a purse of 500 stays 500, and a multiplier of 2 makes
// it 1000. The multiplier is widened first so that the product is worked out in 64 bits.
std::int64_t H2HMatchSession::getPurse() const {
    return std::int64_t{matchInfo->coinRewardMultiplier.value_or(1)} * h2hConfig->getPurse(isFriendMatch());
}

// Looks only at the stage that started last: a shot from stage 0 no longer counts once stage 1 has
// started. Before the first stage the answer is false.
bool H2HMatchSession::hasLocalPlayerTakenShot() const {
    const auto& shot = getPlayerEvents(localPlayerIndex).shotTakenAction;
    const auto stage = lastStageStartedEvent();
    return shot && stage && shot->stageIndex == stage->stageIndex;
}

// Tries the host's table and then the player's own, and returns the table together with the
// inventory it was chosen from. If the host's is in the catalogue but not on the device, the
// player's own is tried next.
H2HMatchSession::TableChoice H2HMatchSession::getTableBeingPlayedOn(
    const std::function<bool(const std::string&)>& isInCatalogue,
    const std::function<bool(const TableChoice&)>& isOnDevice) const {
    const std::string defaultTable = "table_1";
    for (const std::shared_ptr<Inventory>& inventory : {hostPlayersInventory, localUser->inventory}) {
        if (!inventory) continue;
        TableChoice choice{inventory, inventory->selectedBag().selectedTableId};
        // An unknown table becomes the default one but keeps its inventory, so an unknown table of
        // the host ends the search at once.
        if (!isInCatalogue(choice.tableId)) choice.tableId = defaultTable;
        // The default table is taken without asking whether it is on the device, which guarantees
        // that a choice can be made.
        if (choice.tableId == defaultTable || isOnDevice(choice)) return choice;
    }
    // Reached when each inventory was either absent or had a known table that isn't on the device.
    return {localUser->inventory, defaultTable};
}

using InputComplete = H2HInputCompleteEvent;

// Also finds a turn that ended without a shot, unlike the lookups that follow.
std::shared_ptr<InputComplete> H2HMatchSession::lastInputCompleteEventFor(const std::string& userId) const {
    return last<InputComplete>([&](const InputComplete& event) { return event.userId == userId; });
}

std::shared_ptr<InputComplete> H2HMatchSession::lastShotReceivedInputCompleteEvent() const {
    return last<InputComplete>([](const InputComplete& event) { return event.receivedShot; });
}

// Bound to one stage, so a shot from the main stage isn't taken for one of the tie-break.
std::shared_ptr<InputComplete> H2HMatchSession::lastShotReceivedInputCompleteEventFor(const std::string& userId,
                                                                                      int stageIndex) const {
    return last<InputComplete>([&](const InputComplete& event) {
        return event.receivedShot && event.userId == userId && event.stageIndex == stageIndex;
    });
}

// Finds the last shot of either player before the given turn. For shot 4, a shot 3 of the same
// stage will do, but not shot 4 itself.
std::shared_ptr<InputComplete> H2HMatchSession::getLastShotReceivedInputCompleteEvent(
    const H2HPlayerShotEvent& before) const {
    return last<InputComplete>([&](const InputComplete& event) { return isEarlierShot(event, before); });
}

// The same search, limited to the player whose turn is given; the opponent's shots in between are
// skipped.
std::shared_ptr<InputComplete> H2HMatchSession::getLastShotReceivedInputCompleteEventForUser(
    const H2HPlayerShotEvent& before) const {
    return last<InputComplete>(
        [&](const InputComplete& event) { return event.userId == before.userId && isEarlierShot(event, before); });
}

// Tells whether the newest turn to start is another than the given one. It doesn't compare which
// is later, but relies on the order of the events, so the given turn should have started already.
// If shot 2 is asked about and shot 3 started last, the answer is true; with no turn started it is
// false.
bool H2HMatchSession::hasReceivedInputStartedEventAfter(const std::string& userId, int stageIndex,
                                                        int shotIndex) const {
    const auto latest = last<H2HInputStartedEvent>();
    return latest && !(latest->userId == userId && latest->stageIndex == stageIndex && latest->shotIndex == shotIndex);
}
