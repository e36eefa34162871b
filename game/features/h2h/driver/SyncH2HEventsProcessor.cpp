/*
 * Takes each turn through three marks: an announced input becomes currentInputEventInfo, then
 * timerForInfo once the turn before is wound up, then begunInput when the turn begins on the
 * table. The preparations form a chain in preTimerTasks, which the start of a timer and the end of
 * an input without a shot also wait for, so events that come close together keep their order. A
 * shot reported from here is judged, packed with the table into an end state and sent. Received
 * end states pass through readEndState() and setGameState(), which rebuild the table.
 */
#include "game/features/h2h/driver/SyncH2HEventsProcessor.h"

#include "engine/base/Log.h"
#include "engine/data/NumberText.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/h2h/api/H2HActions.h"
#include "game/features/h2h/api/H2HAnalytics.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/table/hud/CommonPoolGameUIController.h"
#include "game/table/layouts/PoolUtils.h"
#include "game/table/modes/SyncH2HPoolEngineManagerAdapter.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/online/SyncH2HGameManager.h"
#include "game/table/rules/online/SyncH2HPoolPlayer.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameLogic.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameState.h"
#include "game/table/shot/ShotController.h"

namespace {

// The casts give null for an object of another kind. Callers read gameState without a check, so
// the state has to be a SyncH2HRuzuDuzuGameState.
H2HEndState endStateOf(std::vector<BallMechanicalData> balls, const std::shared_ptr<GameState>& state,
                       const RuzuDuzuGameManager::Players& players) {
    H2HEndState endState;
    endState.ballsState = std::move(balls);
    endState.gameState = std::dynamic_pointer_cast<SyncH2HRuzuDuzuGameState>(state);
    for (const auto& player : players) endState.players.push_back(std::dynamic_pointer_cast<SyncH2HPoolPlayer>(player));
    return endState;
}

// Compares the exact runtime types, so a derived class doesn't pass for its base. Null doesn't fit
// either.
template<class T>
bool isOfSameKind(const std::shared_ptr<T>& received, const T& own) {
    const T* const other = received.get();
    return other && typeid(*other) == typeid(own);
}

}  // namespace

SyncH2HPoolEngineManagerAdapter* SyncH2HEventsProcessor::poolEngineManager() {
    // The cast isn't checked at run time, so the engine has to be of this type. gameManager() and
    // gameState() both go through here and need a loaded engine.
    return static_cast<SyncH2HPoolEngineManagerAdapter*>(engine.get());
}
SyncH2HGameManager& SyncH2HEventsProcessor::gameManager() { return *poolEngineManager()->gameManager(); }
SyncH2HRuzuDuzuGameState& SyncH2HEventsProcessor::gameState() { return *poolEngineManager()->gameState(); }
IWaiter* SyncH2HEventsProcessor::waiter() { return getComponent<H2HWaitUtil>(); }
bool SyncH2HEventsProcessor::isLocalPlayersTurn() { return engine->isLocalPlayersTurn(); }

// ---- a turn is announced ----

void SyncH2HEventsProcessor::onReceivingInputStartedEvent(std::shared_ptr<H2HInputStartedEvent> event) {
    const InputEventInfo input = inputOf(*event);
    // Kept under its input until onBeginTurn() applies it. An event without a pocket leaves an
    // earlier entry alone.
    if (event->calledPocketIndex) calledPockets[input] = *event->calledPocketIndex;
    // std::exchange stores the new input at once and hands on the one before, so a timer event
    // that arrives during the preparation already matches. The old task goes in as turnBefore and
    // the new one takes its place in the chain.
    preTimerTasks = prepareTurn(event, std::exchange(currentInputEventInfo, input), preTimerTasks);
    preTimerTasks.forget();
}

// After a cut the events of two turns come at once: each waits for the one before, whatever became of that.
Task<> SyncH2HEventsProcessor::prepareTurn(std::shared_ptr<H2HInputStartedEvent> event,
                                           std::optional<InputEventInfo> previous, Task<> turnBefore) {
    co_await allSettled(std::vector{turnBefore.toPromise()});
    if (!gameInitialized) co_return;
    const Instant now = TimeUtil::now();
    // Taken after the wait for the turn before, so time that was lost there shortens what is left.
    const auto secondsLeft = static_cast<float>((event->inputTimerStartTime(now) - now).totalSeconds());
    // An unplayed shot needs the play state, so that the state asked to exit below is the one that
    // can still finish it.
    if (previous && !isShotPlayed(*previous)) gotoPlayState();
    // The old shot gets 95% of the time until the new timer starts, but at least 3.5 seconds. With
    // 10 seconds left that is 9.5; with 2 left, 1.9 is raised to 3.5. The first turn has no
    // previous input and passes an empty one.
    co_await gameStateMgr->getCurrentState()->prepareToExit(
        std::max(MIN_TIME_BEFORE_SKIPPING_THE_SHOT, 0.95f * secondsLeft), previous.value_or(InputEventInfo()));
    // The game can have gone away during the wait, and the steps below need its table.
    if (!gameInitialized) co_return;
    resetTimers();
    followServersTurn(*event);
    gotoPreShotState();
    // Set after the table has been prepared and before "ready" goes out: from here on startTimer()
    // accepts the timer of this input.
    timerForInfo = inputOf(*event);
    sendShotReadyAction(*timerForInfo);
}

// The server's word holds, or neither client could take another shot.
void SyncH2HEventsProcessor::followServersTurn(const H2HInputStartedEvent& event) {
    const Player player = getRuzuDuzuPlayer(event.userId);
    goOnIfOver();
    // In the first turn no order exists yet, so the player whom the server names starts, with no
    // change of turn pending.
    if (!gameManager().initialized()) {
        gameState().needToChangeTurn = false;
        gameManager().initTurns(player->playerId);
    }
    gameManager().setBallInHand(event.ballInHand);
    // The usual case: both sides agree and nothing needs correcting. Otherwise the mismatch is
    // logged and the flag below is flipped, which passes the next shot to the other of the two
    // players.
    if (gameManager().isNextShotBy(*player)) return;
    PoolUtils::logToServer(formatText(
        "********** Server and Client mismatch: MatchId: {0}, ShotIndex: {1}: Client doesn't think its {2}'s "
        "(playerId: {3}'s) turn. EventLog:{4} *************",
        matchSession->matchInfo->id, event.shotIndex, event.userId, player->playerId,
        h2hService->getShotEventLog().value_or("")));
    gameState().needToChangeTurn = !gameState().needToChangeTurn;
}

// ---- its clock starts ----

void SyncH2HEventsProcessor::onReceivingTimerStartedEvent(std::shared_ptr<H2HInputTimerStartedEvent> event) {
    // Just the input announced last may start its clock. The task chain is passed along, so that
    // the timer waits for the table even if its event comes first.
    if (currentInputEventInfo == inputOf(*event)) return startTimer(event, preTimerTasks).forget();
    logError(formatText(
        "Received TimerStartedEvent before InputStartedEvent?: UserId: {0} ShotIndex: {1} and stageIndex: {2}",
        event->userId, event->shotIndex, event->stageIndex));
}

Task<> SyncH2HEventsProcessor::startTimer(std::shared_ptr<H2HInputTimerStartedEvent> event, Task<> preparation) {
    co_await preparation;
    co_await waitUntilTimerStartTime(*event);
    // Checked after both waits: a newer input may have replaced this one, or endInputWithoutShot()
    // may have cleared the mark. Either way this timer belongs to a turn that is gone.
    if (!gameInitialized || timerForInfo != inputOf(*event)) co_return;
    const std::shared_ptr<H2HTimer> timer = makeTimer(*event);
    if (!timer) co_return;
    // The play state has to be entered before the manager begins the shot.
    gotoPlayState();
    gameManager().playNextShot(timer);
}

void SyncH2HEventsProcessor::onBeginTurn(const Timer&) {
    // From now on canPlayShot() accepts this input, which lets in the opponent's live updates, his
    // called pocket and his shot.
    begunInput = timerForInfo;
    if (!begunInput || isLocalUser(begunInput->userId)) return;
    // The pocket is set before the replay, as his shot may already be waiting and is judged with
    // the call in place.
    applyCalledPocket(*begunInput);
    playOpponentsShotIfAvailable(*begunInput);
}

// ---- its shot ----

void SyncH2HEventsProcessor::onShotSimResultsEvent(const std::shared_ptr<const ShotSimResults>& results) {
    const InputEventInfo input = currentInputOf(*results->shotPlayer);
    // A shot that can't be sent from here isn't judged or reported again; it is just noted as
    // played.
    if (!canSendShotTakenAction(input)) return updateShotPlayedActions(input);
    if (!gameInitialized) return;

    // The judge leaves the shot's outcome in the results' own state and players.
    const H2HSimResults judged =
        gameManager().syncH2HGameLogic().syncH2HGameLogicProcessor().processSimResults(*results);
    // The manager gets the same judgement that is sent, so the table here and the report don't
    // differ.
    gameManager().setReportedShot(judged);
    // Has to follow the judging, as it packs the state and the players that the judge has changed.
    const H2HEndState endState = endStateOf(results->ballsStateAfterShot, results->gameState, results->players);
    const Shot action = makeShotTakenAction(input, *results, judged);
    action->shotData->turnNumber = endState.gameState->bonusState.turnNumber;
    action->endState = endState;
    action->tableBonuses = endState.gameState->bonusState.bonusesEarned;
    // The action is filled in completely before it is sent: turn number, table and bonuses all
    // come from the one end state.
    sendShotTakenAction(action, *results->simConfig->actualShotPlayer);
    if (isLocalUser(input.userId)) GameAnalyticsUtils::sendAnalyticsH2HEndOfShotData(*results, false);
}

void SyncH2HEventsProcessor::onEndShot(const Player& player, const MessageInfo* message, const Timer& timer) {
    // The base layer finishes the shot before the state machine moves on.
    H2HMatchDriver::onEndShot(player, message, timer);
    gotoPostShotState(message);
}

void SyncH2HEventsProcessor::skipToEndOfShotIfRequired(const InputEventInfo& input) {
    // Nothing to skip if the shot has been played and has come to rest. A shot still rolling is
    // cut short, and one that wasn't played at all is replaced by its result.
    if (!gameInitialized || (!isShotInPlay() && isShotPlayed(input))) return;
    engine->shotController->stopShot();
    gameManager().stopTimer();
    // Without an action, or with a table that can't be read, the balls stay where they are, but
    // onSkippingShot() is still called.
    if (const Shot action = getShotTakenAction(input))
        if (const auto endState = readEndState(action->endState)) setGameState(*endState);
    onSkippingShot(input);
}

// ---- or none ----

void SyncH2HEventsProcessor::onEndTime(const std::shared_ptr<GameTimer>& timer) {
    // Once the match is decided, a clock that runs out has no turn to end and nothing to report.
    if (matchSession->matchOver()) return;
    H2HMatchDriver::onEndTime(timer);
    gotoTimesUpState();
    reportTimeOut(dynamic_cast<const H2HTimer&>(*timer));
}

void SyncH2HEventsProcessor::onReceivingInputCompleteEvent(std::shared_ptr<H2HInputCompleteEvent> event) {
    const InputEventInfo input = inputOf(*event);
    if (event->receivedShot) {
        // Keeps the shooter's table as the one to go back to. If the action hasn't arrived here,
        // the older record stays.
        if (const Shot action = getShotTakenAction(input)) lastReceivedEndState = action->endState;
    } else if (currentInputEventInfo == input) {
        // The record is passed by value, so a shot that completes during the wait doesn't change
        // what this turn goes back to. An input that is no longer the last one announced is
        // ignored.
        endInputWithoutShot(input, lastReceivedEndState, preTimerTasks).forget();
    }
}

// A shot that was played here but came too late hasn't happened.
Task<> SyncH2HEventsProcessor::endInputWithoutShot(InputEventInfo input, Encoded<EndState> tableBefore,
                                                   Task<> preparation) {
    co_await preparation;
    if (!gameInitialized) co_return;
    // Cleared so that a timer that is still waiting in startTimer() finds no match and doesn't
    // begin this turn after all.
    timerForInfo.reset();
    engine->shotController->stopShot();
    // Without a readable record the balls stay as they are, yet the turn passes all the same.
    if (const auto endState = readEndState(tableBefore)) {
        setGameState(*endState);
        poolEngineManager()->restoreJumpedBalls(endState->ballsState);
    }
    // A turn without a shot gives the cue ball in hand and the turn to the other player. It is set
    // after setGameState(), which would overwrite it.
    gameState().cueBallInHand = gameState().needToChangeTurn = true;
    gameUIController()->onResettingShot(nullptr);
    // The end of the timer is announced just for a turn that had begun on this table.
    if (begunInput == input) gameManager().callOnEndTimer(getRuzuDuzuPlayer(input.userId)->timer != nullptr);
}

// ---- the table as a record ----

void SyncH2HEventsProcessor::resumeMatchInProgress(const H2HStageStartedEvent& event) {
    if (const auto endState = readEndState(event.endState)) {
        // The stage event's turn number replaces the one in the record, which may be older if
        // turns have passed without a shot.
        endState->gameState->bonusState.turnNumber = event.turnNumber;
        setGameState(*endState);
        for (const auto& player : endState->players)
            if (const auto here = SyncH2HPoolPlayer::getPlayer(player->userId))
                here->shotNumber = std::clamp(player->shotNumber, 0, event.turnNumber);
    }
    countTurnsWithoutShot(event);
    // Taken last, so that a turn that runs out right after resuming goes back to this table.
    lastReceivedEndState = getCurrentState();
}

// Counts the turns since the last shot: they went from one player to the other, up to him whose turn it is and who
// counts it himself.
void SyncH2HEventsProcessor::countTurnsWithoutShot(const H2HStageStartedEvent& event) {
    // An example: turn number 7 with 3 and 2 shots counted leaves 2 turns without a shot, and the
    // player who isn't active gets 2 / 2 = 1 of them. If the counts exceed the turn number, the
    // remainder is taken as 0.
    int turns = event.turnNumber;
    for (const Player& player : RuzuDuzuPlayer::players()) turns -= player->shotNumber;
    const Player active = getRuzuDuzuPlayer(event.activeUserId);
    for (const Player& player : RuzuDuzuPlayer::players())
        if (player != active) player->shotNumber += std::max(turns, 0) / 2;
}

H2HEndState SyncH2HEventsProcessor::getCurrentState() {
    // The balls are synchronised as they are read. State and players are clones, so later play
    // doesn't change a record that was kept or sent.
    return endStateOf(engine->physicsManager->syncAndGetBallsMechanicalState(engine->poolBalls),
                      gameManager().getClonedCurrentGameState(), gameManager().getAllClonedPlayers());
}

// Null when there is none, or it isn't of this game.
std::shared_ptr<H2HEndState> SyncH2HEventsProcessor::readEndState(const Encoded<EndState>& encoded) {
    if (!encoded) return nullptr;
    try {
        const auto endState = encoded.decode<H2HEndState>();
        const SyncH2HPoolPlayer& ownPlayer = *SyncH2HPoolPlayer::otherPlayer();
        const auto fits = [&](const auto& player) { return isOfSameKind(player, ownPlayer); };
        // The kinds are checked before use, as later code works on the state and the players as
        // those of this game. A null state or player fails here too.
        if (!endState || !isOfSameKind(endState->gameState, gameState()) ||
            !std::ranges::all_of(endState->players, fits))
            throw Exception("it is of another game");
        return endState;
    } catch (const Exception& failure) {
        logWarning("Ignored a table that the match has sent: " + failure.message());
        return nullptr;
    }
}

// The state may come from the opponent's machine: `adapt` makes it one of this match.
void SyncH2HEventsProcessor::setGameState(const H2HEndState& endState) {
    // The balls come first, because the set of pocketed balls below is read from the table as it
    // then stands. The cue ball is left out of that set.
    engine->syncBallMechStatesFromNetwork(endState.ballsState, nullptr);
    std::set<int> ballsInPockets;
    for (const Ref<PoolBall>& ball : engine->poolBalls)
        if (ball->inPocket() && !ball->isCueBall()) ballsInPockets.insert(ball->id);
    endState.gameState->adapt(gameState(), ballsInPockets);
    // Follows adapt(), so the players are recounted from the state as it was fitted to this match.
    for (const auto& player : endState.players) player->recount(endState.gameState->pocketedBallIds);
    // The manager takes over state and players after both have been fitted, and onReplacingTable()
    // is told when everything is in place.
    gameManager().updateGameState(*endState.gameState);
    gameManager().updatePlayersState(endState.players);
    onReplacingTable();
}

// ---- counts ----

int SyncH2HEventsProcessor::getLongestStreak(const std::string& userId) const {
    int longest = 0;
    for (const auto& [input, action] : getShotTakenActions())
        if (input.userId == userId) longest = std::max(longest, input.shotIndex + 1);
    return longest;
}

int SyncH2HEventsProcessor::getPlayerFouls(const std::string& userId) const {
    int fouls = 0;
    for (const auto& [input, action] : getShotTakenActions())
        fouls += input.userId == userId && action->shotStats && action->shotStats->fouled;
    return fouls;
}
