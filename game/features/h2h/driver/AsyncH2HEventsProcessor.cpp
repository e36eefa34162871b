/*
 * Keeps each player's clock, shots and balls in step with the server's events while both play at
 * the same time. An input event names the turn in timerForInfo, a timer event starts it only while
 * that still matches, and the simulated result is judged and sent with its end state. Records also
 * come the other way: applyPlayerState checks one and lays it onto the table when a shot is
 * skipped, a turn is lost or a match is resumed. In the tie-break, balls, strikes and cue
 * directions are converted between the players' lanes.
 */
#include "game/features/h2h/driver/AsyncH2HEventsProcessor.h"

#include "engine/base/Log.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/h2h/api/H2HActions.h"
#include "game/features/h2h/api/H2HAnalytics.h"
#include "game/features/h2h/api/PlayerControls.h"
#include "game/table/ai/players/SimultaneousH2HAIManager.h"
#include "game/table/hud/CommonPoolGameUIController.h"
#include "game/table/hud/PlayerHudElementController.h"
#include "game/table/modes/Relayed.h"
#include "game/table/modes/SimultaneousH2HPoolEngineManagerAdapter.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/rules/fastbreak/SimultaneousH2HGameLogic.h"
#include "game/table/rules/fastbreak/SimultaneousH2HGameManager.h"
#include "game/table/rules/fastbreak/SimultaneousH2HGameState.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/ShotController.h"

namespace {

// Works on a clone of the player, so later play doesn't alter the record. The clone's own balls
// are cleared because the record carries them in ballsState. The game state becomes null if it is
// of another kind than fast break's.
std::shared_ptr<SimultaneousH2HEndState> endStateOf(std::vector<BallMechanicalData> balls,
                                                    const std::shared_ptr<GameState>& state,
                                                    const RuzuDuzuPlayer& player) {
    const auto endState = std::make_shared<SimultaneousH2HEndState>();
    endState->ballsState = std::move(balls);
    endState->gameState = std::dynamic_pointer_cast<SimultaneousH2HGameState>(state);
    endState->player = std::static_pointer_cast<SimultaneousH2HPoolPlayer>(player.clone());
    endState->player->clearBallSet();
    return endState;
}

// A player that his own machine has saved is put into his lane here.
void moveIntoTieBreakOf(const SimultaneousH2HPoolPlayer& here, SimultaneousH2HPoolPlayer& saved) {
    // A record from before the tie-break has no lane yet, so it gets the balls and the target of
    // the player here.
    if (!saved.inTieBreak) return saved.initTieBreak(here.allBalls(), here.tieBreakTargetPosition);
    const Vec3 target = here.tieBreakTargetPosition;
    // Each ball keeps its place relative to the target: its offset from the saved target goes
    // through acrossTable and is added to the target here. With equal targets the balls lie in
    // this lane already and must not be turned again.
    const Vec3 savedTarget = std::exchange(saved.tieBreakTargetPosition, target);
    if (savedTarget == target) return;
    for (BallMechanicalData& ball : saved.allBallsMechanicalData)
        ball.position = FVector3::from(target) + SimultaneousH2HPoolEngineManagerAdapter::acrossTable(
                                                     ball.position - FVector3::from(savedTarget));
}

// Wraps a bare end state for applyPlayerState, with the other parts of the PlayerState left empty.
PlayerState stateAfter(Encoded<EndState> endState) { return {std::move(endState), {}, {}}; }

}  // namespace

// The cast is unchecked: the engine must exist and be the simultaneous adapter before this is
// called.
SimultaneousH2HPoolEngineManagerAdapter& AsyncH2HEventsProcessor::table() const {
    return static_cast<SimultaneousH2HPoolEngineManagerAdapter&>(*engine);
}
SimultaneousH2HGameManager& AsyncH2HEventsProcessor::gameManager() const { return table().gameManager(); }

// An id that isn't the local user's gives the opponent, and the cast relies on both being fast
// break players.
AsyncH2HEventsProcessor::FastBreakPlayer AsyncH2HEventsProcessor::playerOf(const std::string& userId) const {
    return std::static_pointer_cast<SimultaneousH2HPoolPlayer>(getRuzuDuzuPlayer(userId));
}

// The cue's stroke counts as well as the rolling balls, so the moment between the two isn't taken
// for a pause.
bool AsyncH2HEventsProcessor::isShooting(const RuzuDuzuPlayer& player) const {
    return engine->physicsManager->shotInProgress(&player) || player.cueStickController->inShot();
}

// ---- a turn is announced ----

bool AsyncH2HEventsProcessor::ignoreInputEvent(const InputEventInfo& input) const {
    // True for a turn whose shot is already contained in the state the stage started with. If that
    // state names shot 3 as the last one, input 3 of the same stage is ignored and input 4 is not.
    const auto& states = currentStageStartedEvent->playerStates;
    const PlayerState* const state = states ? states->find(input.userId) : nullptr;
    return state && input.stageIndex == currentStageIndex() && state->lastShotTakenActionIndex == input.shotIndex;
}

void AsyncH2HEventsProcessor::onReceivingInputStartedEvent(std::shared_ptr<H2HInputStartedEvent> event) {
    goOnIfOver();
    if (gameManager().gameState().inTieBreak() != event->isTieBreaker())
        gameManager().updateGameState(nullptr, event->stageIndex - 1);
    const FastBreakPlayer player = playerOf(event->userId);
    const auto input = std::make_shared<InputEventInfo>(inputOf(*event));
    // The new input is stored before the old shot is completed. From here on, hasNextInputCome is
    // true for the local player's earlier input.
    const auto previous = std::exchange(player->currentInputEventInfo, input);
    // A shot from another stage is left alone, since its end state belongs to a different layout.
    if (previous && previous->stageIndex == input->stageIndex) completePreviousShot(*previous);
    gameManager().stopTimer(player);
    // Set only after the old clock has stopped. A timer event for any other input now fails
    // isCurrentTimerEvent.
    player->timerForInfo = input;
    panelOf(*player).resetTimer();
    beforeStartingTimer(*player);
    sendShotReadyAction(*input);
}

void AsyncH2HEventsProcessor::completePreviousShot(const InputEventInfo& previous) {
    const FastBreakPlayer player = playerOf(previous.userId);
    const Shot action = getShotTakenAction(previous);
    // A shot at rest needs completing only if it wasn't played here and its end state has been
    // reported. One still in motion is stopped in any case, and its reported end state is applied
    // if there is one.
    if (!isShooting(*player) && (isShotPlayed(previous) || !action || !action->endState)) return;
    engine->shotController->stopShot(player);
    if (action) applyPlayerState(previous.userId, stateAfter(action->endState));
    onSkippingShot(previous);
}

// Only the local player waits for his next turn, and only while he has one.
bool AsyncH2HEventsProcessor::hasNextInputCome(const InputEventInfo& input) const {
    const FastBreakPlayer player = playerOf(input.userId);
    return matchSession->matchOver() || !player->isLocalPlayer() || player->hasTakenAllAllowedShots() ||
           *player->currentInputEventInfo != input;
}

// ---- its clock starts ----

void AsyncH2HEventsProcessor::onReceivingTimerStartedEvent(std::shared_ptr<H2HInputTimerStartedEvent> event) {
    const auto secondsLeft = static_cast<float>((event->inputStartTime - TimeUtil::now()).totalSeconds());
    // The event comes for both players, so only the local one's first regular turn brings up the
    // messages. If the start time has passed, secondsLeft is negative and they are left out.
    if (isLocalUser(event->userId) && event->isFirstShot() && !event->isTieBreaker() && secondsLeft > 0)
        displayPreMatchMessages(secondsLeft);
    startTimer(event).forget();
}

// timerForInfo is emptied when a turn is closed without a shot and replaced when a new one is
// announced, so a late timer event finds no match.
bool AsyncH2HEventsProcessor::isCurrentTimerEvent(const InputEventInfo& input) const {
    const auto& current = playerOf(input.userId)->timerForInfo;
    return gameInitialized && current && *current == input;
}

Task<> AsyncH2HEventsProcessor::startTimer(std::shared_ptr<H2HInputTimerStartedEvent> event) {
    const InputEventInfo input = inputOf(*event);
    co_await waitUntilTimerStartTime(*event);
    // Asked again after the wait, because meanwhile the turn may have been closed or replaced, the
    // game cleaned up or the shot played.
    if (!isCurrentTimerEvent(input) || isShotPlayed(input)) co_return;
    const std::shared_ptr<H2HTimer> timer = makeTimer(*event);
    if (!timer) co_return;
    gameManager().playNextShot(timer);
    // The opponent's shot may have arrived before his clock started. It can be replayed only now,
    // as canPlayShot requires a running timer.
    if (canPlayShot(input)) playOpponentsShotIfAvailable(input);
}

// ---- its shot ----

void AsyncH2HEventsProcessor::onShotSimResultsEvent(const std::shared_ptr<const ShotSimResults>& results) {
    const auto& shooter = dynamic_cast<const SimultaneousH2HPoolPlayer&>(*results->shotPlayer);
    // The results carry no input event, so the turn is worked out from the shooter: stage 1 in the
    // tie-break, otherwise 0.
    const InputEventInfo input{shooter.userId, shooter.shotIndex(), shooter.inTieBreak ? 1 : 0};
    // A shot that isn't to be sent, such as a replayed one, is still recorded as played.
    if (!canSendShotTakenAction(input)) return updateShotPlayedActions(input);
    if (!gameInitialized) return;

    // The judge leaves the shot's outcome in the results' own state and players.
    const SimultaneousH2HSimResults judged = SimultaneousH2HGameLogicProcessor().processSimResults(*results);
    const Shot action = makeShotTakenAction(input, *results, judged);
    // The balls come from the simulation's result, while bonuses and score come from the judged
    // shooter.
    action->endState = *endStateOf(results->ballsStateAfterShot, results->gameState, shooter);
    action->tableBonuses = shooter.bonusState.bonusesEarned;
    // Each sprung mine adds a ball to the shooter's set. With 10 balls before the shot and 12
    // after judging, 2 mines were sprung and the settle time grows by two collapse durations. The
    // sizes are signed so that the subtraction can't wrap around.
    const auto minesSprung = std::ssize(shooter.allBallsMechanicalData) - std::ssize(results->ballsStateBeforeShot);
    action->shotSettleTime += static_cast<double>(minesSprung) * PoolEngineManager::MINE_COLLAPSE_DURATION;
    sendShotTakenAction(action, *results->simConfig->actualShotPlayer, &judged.fastbreakShotInfo);
    if (isLocalUser(input.userId)) GameAnalyticsUtils::sendAnalyticsH2HEndOfShotData(*results, true);
}

bool AsyncH2HEventsProcessor::canPlayShot(const InputEventInfo& input) const {
    return isCurrentTimerEvent(input) && playerOf(input.userId)->isTimerRunning();
}

FImpulse AsyncH2HEventsProcessor::opponentsStrikeOf(const H2HUserShotTakenAction& action) const {
    const H2HUserShotTakenAction::ShotData& shot = *action.shotData;
    // A regular strike, or a bot's, is used as it was sent. A human opponent's strike in the
    // tie-break was made in the lane of his own machine, so it is adjusted by the position of the
    // first ball before the shot. That list must therefore hold at least one ball.
    if (action.stageIndex == H2HStageEvent::REGULAR_STAGE_INDEX || matchSession->isOpponentABot) return shot.fImpulse;
    return table().getAdjustedTieBreakImpulse(shot.fImpulse, shot.ballsMechStateBeforeShot.front().position,
                                              *opponentPlayer());
}

// Returns the list itself, not a copy, because callers append to it and empty it.
std::vector<AsyncH2HEventsProcessor::Pot>& AsyncH2HEventsProcessor::getUnHandledBonuses(const Player& player) {
    return static_cast<SimultaneousH2HPoolPlayer&>(*player).bonusState.unHandledPocketedBallInfo;
}

// ---- or none ----

void AsyncH2HEventsProcessor::onEndTime(const std::shared_ptr<GameTimer>& timer) {
    // Once the match is over, a clock that runs out has no turn to lose, so nothing is reported.
    if (matchSession->matchOver()) return;
    H2HMatchDriver::onEndTime(timer);
    reportTimeOut(dynamic_cast<const H2HTimer&>(*timer));
}

void AsyncH2HEventsProcessor::onReceivingInputCompleteEvent(std::shared_ptr<H2HInputCompleteEvent> event) {
    const InputEventInfo input = inputOf(*event);
    if (event->receivedShot) {
        // The reported end state becomes the one to fall back to if a later turn passes without a
        // shot. If no action is there, the earlier one stays.
        if (const Shot action = getShotTakenAction(input)) lastReceivedEndStates[input.userId] = action->endState;
        return;
    }
    const FastBreakPlayer player = playerOf(input.userId);
    // Emptied first, so that a startTimer still waiting for this turn gives up instead of starting
    // it.
    player->timerForInfo.reset();
    trackShotTakenActions(getEmptyShotTakenAction(input, H2HShotResult::END_TURN_BALL_IN_HAND));
    setGameToLastPlayedShotAndAddPenalty(input);
    onSkippingShot(input);
    gameManager().endPlayersTimer(player);
}

// A shot that was played here but came too late hasn't happened.
void AsyncH2HEventsProcessor::setGameToLastPlayedShotAndAddPenalty(const InputEventInfo& input) {
    const FastBreakPlayer player = playerOf(input.userId);
    // Stopped before the record is applied, or the running shot would go on moving the balls just
    // put back.
    engine->shotController->stopShot(player);
    if (player->inTieBreak) return resetPlayerGameStateToInitialTieBreakerState(*player);
    applyPlayerState(input.userId, stateAfter(lastReceivedEndStates[input.userId]));
    // Set after the record has been applied, since that one dates from an earlier shot. The index
    // counts from 0 and the number from 1: a lost turn with index 2 makes it 3, and penalties are
    // filled in up to the third shot.
    player->shotNumber = input.shotIndex + 1;
    player->addNoShotPenaltiesForMissingShots(player->shotNumber);
}

void AsyncH2HEventsProcessor::resetPlayerGameStateToInitialTieBreakerState(SimultaneousH2HPoolPlayer& player) {
    const auto [own, opponents] = table().getPlayersTieBreakLayout();
    // The layout is reset before initTieBreak, which takes the player's balls as they lie then.
    // The final call counts the turn as a miss.
    table().resetPlayersLayout(player, std::make_shared<GameLayout>(player.isLocalPlayer() ? own : opponents));
    player.initTieBreak(player.allBalls(), player.tieBreakTargetPosition);
    player.updateTieBreakShotResult(false);
}

// ---- the opponent's aiming ----

bool AsyncH2HEventsProcessor::canProcessStateUpdatedEvents(const H2HPlayerStateUpdate& update) const {
    // An update for a shot that the opponent hasn't reached on this table is refused. If he is at
    // index 2 here, updates for 2 or lower pass and one for 3 doesn't.
    return gameInitialized && !isShooting(*opponentPlayer()) && opponentPlayer()->shotIndex() >= update.shotIndex;
}

void AsyncH2HEventsProcessor::showOpponentsCue(CueControlUpdates& cue) {
    if (const FastBreakPlayer opponent = SimultaneousH2HPoolPlayer::otherPlayer(); opponent->inTieBreak) {
        // Only the aiming direction is carried over to his lane here: the forward vector is turned
        // by the rotation, sent across the table and made into a rotation again. Any roll of the
        // cue is lost.
        cue.cuePivotRotation = lookRotation(table().acrossTable(cue.cuePivotRotation * Vec3::forward()));
        cue.cueStickShotPoint = SimultaneousH2HAIManager::getDefaultShotPointInTieBreaker(*opponent);
    }
    H2HMatchDriver::showOpponentsCue(cue);
}

// ---- the tie-break ----

void AsyncH2HEventsProcessor::onStageStartedEvent(const H2HStageStartedEvent& event) {
    if (gameInitialized && event.isTieBreaker()) prepareForTieBreakerStage().forget();
}

Task<> AsyncH2HEventsProcessor::prepareForTieBreakerStage() {
    // The shot in play has to end first, because its result may be what makes the rules here see
    // the tie.
    co_await waitUntil([this] { return !isShotInPlay(); });
    const Instant end = TimeUtil::now() + Duration::fromSeconds(MAX_WAIT_TIME);
    co_await waitUntil([&] { return gameManager().gameState().inTieBreak() || TimeUtil::now() >= end; });
    if (matchSession->matchOver()) co_return;
    forceTieIfNecessary();
    co_await setupTieBreakGame();
    // Sent only once the lanes are set up, as it tells the server that this side is ready. The
    // match may have ended during the setup, so that is asked again.
    if (gameInitialized && !matchSession->matchOver()) co_await sendStageReadyIfRequired();
}

void AsyncH2HEventsProcessor::forceTieIfNecessary() {
    SimultaneousH2HGameState& state = gameManager().gameState();
    if (state.inTieBreak()) return;
    logError("Client doesn't think it is in tie-break state");
    // The scores here missed the tie, so the server's states are laid over them before the game
    // goes on and the tie-break is entered.
    updatePlayersStateUponResuming(*currentStageStartedEvent);
    gameManager().goOn();
    state.onEnteringTieBreak();
}

// ---- a player's game as a record ----

void AsyncH2HEventsProcessor::resumeMatchInProgress(const H2HStageStartedEvent& event) {
    // The game state and the tie-break's layout come before the players' records. applyPlayerState
    // refuses a tie-break record while the player here isn't in one, and needs his target to move
    // the balls.
    gameManager().updateGameState(nullptr, event.stageIndex - 1);
    if (event.isTieBreaker()) gameManager().setupTieBreakLayout();
    updatePlayersStateUponResuming(event);
    if (event.isTieBreaker() || event.isStageBeingResumed()) onReInitializingGame();
}

void AsyncH2HEventsProcessor::updatePlayersStateUponResuming(const H2HStageStartedEvent& event) {
    for (const std::string& userId : {matchSession->localUserId, matchSession->opponentUserId}) {
        if (const PlayerState* const state = event.playerStates ? event.playerStates->find(userId) : nullptr)
            applyPlayerState(userId, *state);
        // Taken from the table after the record was applied or refused, so there is a state to
        // fall back to even if the server sent none.
        lastReceivedEndStates[userId] = *getCurrentState(userId);
    }
}

std::shared_ptr<SimultaneousH2HEndState> AsyncH2HEventsProcessor::getCurrentState(const std::string& userId) const {
    const FastBreakPlayer player = playerOf(userId);
    const auto state = endStateOf(player->getBallsMechanicalData(), gameManager().getClonedCurrentGameState(), *player);
    // endStateOf has cleared the clone's balls, so they are put back to make the player complete.
    state->player->allBallsMechanicalData = state->ballsState;
    return state;
}

// What can't be read, or can't be his, changes nothing.
void AsyncH2HEventsProcessor::applyPlayerState(const std::string& userId, const PlayerState& state) {
    const FastBreakPlayer here = playerOf(userId);
    FastBreakPlayer saved;
    try {
        const auto endState = state.getEndState<SimultaneousH2HEndState>(getCurrentState(userId));
        if (!endState) return;
        saved = endState->player;
        // As booleans, true is greater than false: a record in the tie-break is refused while the
        // player here isn't in it, and the reverse is allowed. The exception ends up in the same
        // handler as a failure to decode, before anything on the table has changed.
        if (!saved || saved->userId != userId || !Relayed::isPlausible(*saved) || saved->inTieBreak > here->inTieBreak)
            throw Exception("it isn't his");
    } catch (const Exception& failure) {
        return logWarning("Ignored a table that the match has sent: " + failure.message());
    }
    if (here->inTieBreak) moveIntoTieBreakOf(*here, *saved);
    // The balls of mines that he hasn't sprung after all must go.
    if (saved->allBallsMechanicalData.size() < here->allBalls().size())
        table().resetPlayersLayout(*here, gameManager().gameState().gameLayout);
    // Comes last, when the record fits this table. If it holds 10 balls and the table 12, the
    // layout has been reset by now.
    gameManager().updatePlayerState(*saved);
}
