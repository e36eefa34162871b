// The part of SyncH2HEventsProcessor for what a player does before he shoots: aiming, placing the cue ball and calling
// a pocket. The local player's goes to the opponent, and the opponent's is shown here.
#include "engine/base/Log.h"
#include "game/features/h2h/api/H2HActions.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/features/h2h/api/PlayerControls.h"
#include "game/features/h2h/driver/SyncH2HEventsProcessor.h"
#include "game/table/hud/CommonPoolGameUIController.h"
#include "game/table/modes/Relayed.h"
#include "game/table/modes/SyncH2HPoolEngineManagerAdapter.h"
#include "game/table/rules/online/SyncH2HGameManager.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameState.h"
#include "game/table/shot/ShotController.h"

namespace {

// Builds either cue ball message from a position. The type alone tells the receiver whether the
// ball was selected or moved, as both carry the same field.
template<class Controls>
std::shared_ptr<Controls> ballAt(const FVector3& position) {
    const auto ball = std::make_shared<Controls>();
    ball->position = position;
    return ball;
}

}  // namespace

// ---- to the opponent ----

void SyncH2HEventsProcessor::selectCueBallPosition(const FVector3& position) {
    sendControls(ballAt<SelectCueBallPosition>(position));
}
void SyncH2HEventsProcessor::moveCueBall(const FVector3& position) {
    sendControls(ballAt<MoveCueBallPosition>(position));
}
void SyncH2HEventsProcessor::sendSpinModalInfo(const SpinModalData& data) {
    sendControls(std::make_shared<SpinModalData>(data));
}

// The position isn't needed as an argument: the whole current table is sent, and the receiver
// reads the cue ball from it.
void SyncH2HEventsProcessor::setCueBallPosition(const FVector3&) {
    h2hService->sendCueBallPlacedAction(*RuzuDuzuPlayer::currentPlayer(), currentStageIndex(), getCurrentState())
        .done();
}

void SyncH2HEventsProcessor::onStoppingBallDrag() {
    const RuzuDuzuPlayer& player = *RuzuDuzuPlayer::currentPlayer();
    // Sent just when the current player is played on this device; otherwise the table would be
    // reported back to the one it came from.
    if (isPlayedHere(userIdOf(player)))
        h2hService->sendDebugSetStateAction(player, currentStageIndex(), getCurrentState()).done();
}

void SyncH2HEventsProcessor::sendPocketSelectedAction(int pocketId) {
    const RuzuDuzuPlayer& player = *RuzuDuzuPlayer::currentPlayer();
    // The same guard as for the ball drag: a pocket that was called by the remote opponent isn't
    // sent out again.
    if (isPlayedHere(userIdOf(player))) h2hService->sendCallShotAction(player, currentStageIndex(), pocketId).done();
}

// ---- from the opponent ----

bool SyncH2HEventsProcessor::canProcessStateUpdatedEvents(const H2HPlayerStateUpdate& update) const {
    // The update brings a shot index but is checked as the opponent's, in the stage that is on
    // here. An update from an earlier shot therefore doesn't match the turn that has begun.
    const InputEventInfo input{matchSession->opponentUserId, update.shotIndex, currentStageIndex()};
    // Live updates count while his turn is on, before his shot rolls and as long as the timer
    // runs. Later ones would disturb a table that is already moving.
    return canPlayShot(input) && !isShotInPlay() && engine->ruzuDuzuGameManager->isTimerRunning();
}

void SyncH2HEventsProcessor::processUpdatedState(const H2HPlayerStateUpdate& update) {
    const PlayerControls* const controls = update.playerControls.get();
    // A dynamic_cast of a null pointer gives null, so an update without controls falls through to
    // the base class at the end.
    if (const auto* const ball = dynamic_cast<const CueBallUpdates*>(controls)) {
        // The position comes from the other machine, so it is dropped unless the cue ball is in
        // hand here and the point lies over the table.
        if (!gameState().cueBallInHand || !Relayed::isOverTable(ball->position)) return;
        // SelectCueBallPosition is a kind of CueBallUpdates, so the two are told apart here; any
        // other kind is taken as a move.
        if (dynamic_cast<const SelectCueBallPosition*>(ball))
            engine->shotController->SelectBallPositionFromNetwork(ball->position);
        else
            engine->shotController->MoveBallFromNetwork(ball->position);
    } else if (const auto* const panels = dynamic_cast<const SpinModalData*>(controls)) {
        openOpponentsSpinModal(*panels);
    } else {
        H2HMatchDriver::processUpdatedState(update);
    }
}

void SyncH2HEventsProcessor::showOpponentsCue(CueControlUpdates& cue) {
    H2HMatchDriver::showOpponentsCue(cue);
    // The panel flags are part of CueControl; other cue updates give null here and leave the
    // panels alone.
    const auto* const paced = dynamic_cast<const CueControl*>(&cue);
    const CommonPoolGameUIController& hud = *gameUIController();
    // Opens the panels if he has one open that isn't open here. As these updates repeat, the
    // comparison keeps an open panel from being opened again. A panel that he has closed isn't
    // handled here.
    if (paced && ((paced->isSpinUIOpen && !hud.isSpinUIOpened()) || (paced->isAngleUIOpen && !hud.isAngleUIOpened())))
        openOpponentsSpinModal({paced->isSpinUIOpen, paced->isAngleUIOpen});
}

void SyncH2HEventsProcessor::onReceivingCallShotAction(const H2HCallShotAction& action) {
    const InputEventInfo input = inputOf(action);
    // Stored first, because the call may arrive before his turn has begun on this table. In that
    // case onBeginTurn() applies it later. A second call for the same input replaces the first.
    calledPockets[input] = action.pocketIndex;
    if (canPlayShot(input)) applyCalledPocket(input);
}

void SyncH2HEventsProcessor::applyCalledPocket(const InputEventInfo& input) {
    // Having no entry is normal: he may not have called a pocket yet, or the rules may not ask for
    // one.
    const auto called = calledPockets.find(input);
    if (called == calledPockets.end()) return;
    if (Relayed::isPocket(called->second))
        onSelectingPocket(called->second, false);
    else
        logWarning("The opponent has called a pocket that doesn't exist");
}

void SyncH2HEventsProcessor::onReceivingCueBallPlacedAction(const H2HCueBallPlacedAction& action) {
    // If the player is already at shot 5, a placement for shot 4 is late and must not move the
    // ball of the new turn.
    if (action.shotIndex < getRuzuDuzuPlayer(action.userId)->shotIndex())
        return logError("Received cue ball placed action after the turn is over. Ignoring it");
    const auto table = readEndState(action.endState);
    // The checks run in this order because front() needs at least one ball. The first ball of the
    // list is taken as the cue ball.
    if (!table || table->ballsState.empty() || !Relayed::isOverTable(table->ballsState.front().position))
        return logWarning("The opponent has put the cue ball nowhere on the table");
    placeOpponentsCueBall(inputOf(action), table->ballsState.front().position).forget();
}

// His shot says where the ball lay, too.
Task<> SyncH2HEventsProcessor::placeOpponentsCueBall(InputEventInfo input, FVector3 position) {
    // Waits for his turn to begin here or for his shot to arrive, whichever is first. The input
    // and the position are passed by value, so they outlive the action they came from.
    co_await waitUntil([&] { return canPlayShot(input) || getShotTakenAction(input); });
    // Asked again after the wait: the ball may no longer be in hand, and once his shot is there
    // this placement is out of date.
    if (gameState().cueBallInHand && !getShotTakenAction(input))
        engine->shotController->SetBallPositionFromNetwork(position);
}

void SyncH2HEventsProcessor::onReceivingDebugSetStateAction(const H2HDebugSetStateAction& action) {
    const auto table = readEndState(action.endState);
    // An unreadable table is dropped and the one here stays as it is.
    if (!table) return;
    setGameState(*table);
    // Comes after setGameState(), which has put the balls in place, and uses the same record.
    poolEngineManager()->restoreJumpedBalls(table->ballsState);
}
