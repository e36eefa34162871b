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
#include "game/table/shot/ShotController.h"

using Driver = SyncH2HEventsProcessor;

namespace {

template<class Controls>
std::shared_ptr<Controls> ballAt(const FVector3& position) {
    const auto ball = std::make_shared<Controls>();
    ball->position = position;
    return ball;
}

}  // namespace

// ---- to the opponent ----

void Driver::selectCueBallPosition(const FVector3& position) { sendControls(ballAt<SelectCueBallPosition>(position)); }
void Driver::moveCueBall(const FVector3& position) { sendControls(ballAt<MoveCueBallPosition>(position)); }
void Driver::sendSpinModalInfo(const SpinModalData& data) { sendControls(std::make_shared<SpinModalData>(data)); }

void Driver::setCueBallPosition(const FVector3&) {
    h2hService->sendCueBallPlacedAction(*RuzuDuzuPlayer::currentPlayer(), currentStageIndex(), getCurrentState())
        .done();
}

void Driver::onStoppingBallDrag() {
    const RuzuDuzuPlayer& player = *RuzuDuzuPlayer::currentPlayer();
    if (isPlayedHere(userIdOf(player)))
        h2hService->sendDebugSetStateAction(player, currentStageIndex(), getCurrentState()).done();
}

void Driver::sendPocketSelectedAction(int pocketId) {
    const RuzuDuzuPlayer& player = *RuzuDuzuPlayer::currentPlayer();
    if (isPlayedHere(userIdOf(player))) h2hService->sendCallShotAction(player, currentStageIndex(), pocketId).done();
}

// ---- from the opponent ----

bool Driver::canProcessStateUpdatedEvents(const H2HPlayerStateUpdate& update) const {
    const InputEventInfo input{matchSession->opponentUserId, update.shotIndex, currentStageIndex()};
    return canPlayShot(input) && !isShotInPlay() && engine->ruzuDuzuGameManager->isTimerRunning();
}

void Driver::processUpdatedState(const H2HPlayerStateUpdate& update) {
    const PlayerControls* const controls = update.playerControls.get();
    if (const auto* const ball = dynamic_cast<const CueBallUpdates*>(controls)) {
        if (!Relayed::isOverTable(ball->position)) return;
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

void Driver::showOpponentsCue(const CueControlUpdates& cue, Vec3 shotPoint) {
    H2HMatchDriver::showOpponentsCue(cue, shotPoint);
    const auto* const paced = dynamic_cast<const CueControl*>(&cue);
    const CommonPoolGameUIController& hud = *gameUIController();
    if (paced && ((paced->isSpinUIOpen && !hud.isSpinUIOpened()) || (paced->isAngleUIOpen && !hud.isAngleUIOpened())))
        openOpponentsSpinModal({paced->isSpinUIOpen, paced->isAngleUIOpen});
}

void Driver::onReceivingCallShotAction(const H2HCallShotAction& action) {
    const InputEventInfo input = inputOf(action);
    calledPockets[input] = action.pocketIndex;
    if (canPlayShot(input)) applyCalledPocket(input);
}

void Driver::applyCalledPocket(const InputEventInfo& input) {
    const auto called = calledPockets.find(input);
    if (called == calledPockets.end()) return;
    if (Relayed::isPocket(called->second))
        onSelectingPocket(called->second, false);
    else
        logWarning("The opponent has called a pocket that doesn't exist");
}

void Driver::onReceivingCueBallPlacedAction(const H2HCueBallPlacedAction& action) {
    if (action.shotIndex < getRuzuDuzuPlayer(action.userId)->shotIndex())
        return logError("Received cue ball placed action after the turn is over. Ignoring it");
    const auto table = readEndState(action.endState);
    if (!table || table->ballsState.empty() || !Relayed::isOverTable(table->ballsState.front().position))
        return logWarning("The opponent has put the cue ball nowhere on the table");
    placeOpponentsCueBall(inputOf(action), table->ballsState.front().position).forget();
}

// His shot says where the ball lay, too.
Task<> Driver::placeOpponentsCueBall(InputEventInfo input, FVector3 position) {
    co_await waitUntil([&] { return canPlayShot(input) || getShotTakenAction(input); });
    if (!getShotTakenAction(input)) engine->shotController->SetBallPositionFromNetwork(position);
}

void Driver::onReceivingDebugSetStateAction(const H2HDebugSetStateAction& action) {
    const auto table = readEndState(action.endState);
    if (!table) return;
    setGameState(*table);
    poolEngineManager()->restoreJumpedBalls(table->ballsState);
}
