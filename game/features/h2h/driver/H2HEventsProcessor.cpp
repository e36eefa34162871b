/*
 * Turns what the server and the opponent report into the course of the match on this device.
 * Session updates, heard from beginLoad on, bring stages and the end; single turns and the
 * opponent's actions are heard only once sendStageReadyAction has prepared the stage. The
 * opponent's shots are kept by input until his turn can play them. Two further books, of shots
 * taken and shots played, tell the other methods what has already been reported and shown.
 */
#include "game/features/h2h/driver/H2HEventsProcessor.h"

#include "engine/base/Log.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/h2h/api/H2HActions.h"
#include "game/features/h2h/api/H2HEvents.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/features/h2h/api/PlayerControls.h"
#include "game/table/hud/CommonPoolGameUIController.h"
#include "game/table/modes/H2HPoolEngineManagerAdapter.h"
#include "game/table/modes/Relayed.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/table/rules/online/H2HGameManager.h"
#include "game/table/shot/NewCueStickController.h"

// ---- the match and its stages ----

void H2HEventsProcessor::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    // Subscribes before the base class starts loading, so that a stage or an end announced during
    // the load isn't missed.
    EventHub::instance()->subscribe<H2HMatchSessionUpdatedEvent>(
        whileRunning(), [this](const H2HMatchSessionUpdatedEvent& update) {
            if (update.matchSession->matchInfo->id != matchSession->matchInfo->id) return;
            // The new copy is stored before its events are handled, so that the handlers already
            // see the session that contains them.
            matchSession = update.matchSession;
            for (const auto& event : update.matchEvents) processMatchEvent(event);
        });
    GenericH2HController::beginLoad(std::move(loadPromise), std::move(data), std::move(restoreState));
}

void H2HEventsProcessor::processMatchEvent(const std::shared_ptr<MatchEvent>& event) {
    if (const auto started = std::dynamic_pointer_cast<H2HStageStartedEvent>(event)) {
        currentStageStartedEvent = started;
        onStageStartedEvent(*started);
    } else if (const auto complete = std::dynamic_pointer_cast<H2HStageCompleteEvent>(event)) {
        lastReceivedStageCompleteEvent = complete;
    } else if (const auto end = std::dynamic_pointer_cast<H2HMatchCompleteEvent>(event)) {
        // Runs on by itself: the results have to wait for the table, but the remaining events of
        // the update must not.
        showResultsWhenStill(end).forget();
    }
}

// The event is taken by value because the coroutine outlives the call; a reference could dangle
// after the first wait.
Task<> H2HEventsProcessor::showResultsWhenStill(std::shared_ptr<H2HMatchCompleteEvent> event) {
    co_await waitFor(0);  // the last shot may have come in the same message
    co_await waitUntil([this] { return doneShowing() && !isShotInPlay(); });
    gotoMatchResultsState(event->results);
}

bool H2HEventsProcessor::receivedAnyInputStartedEvent() const {
    return matchSession->isStageEventQueued<H2HInputStartedEvent>(currentStageIndex());
}

// Earlier stages count as complete even if their completion never came. With stage 1 running and
// stage 0 the last one completed, 0 gives true and 1 gives false.
bool H2HEventsProcessor::isStageComplete(int stageIndex) const {
    return stageIndex < currentStageIndex() ||
           (lastReceivedStageCompleteEvent && lastReceivedStageCompleteEvent->stageIndex >= stageIndex);
}

// Also true before any stage has started. A user who has timed out is no longer waited for, just
// like one who has reported ready.
bool H2HEventsProcessor::isServerWaitingForStageReadyAction(const std::string& userId) const {
    return !currentStageStartedEvent || !currentStageStartedEvent->readyOrTimedOutUserIds.contains(userId);
}

// The order matters. The match in progress is restored before new events can act on it,
// gameInitialized is set before subscribing because shot events are dropped without it, and the
// server is answered last, as its answer may set off the first turn. If the match was decided
// during the wait, none of this happens.
Task<> H2HEventsProcessor::sendStageReadyAction() {
    co_await waitUntil([this] { return hasStageStarted(); });
    if (matchSession->matchOver()) co_return;
    resumeMatchInProgress(*currentStageStartedEvent);
    gameInitialized = true;  // the first turn comes ahead of the answer
    subscribeToEvents();
    co_await sendStageReadyIfRequired();
}

// Resolves to false without asking the server when it already has this player's answer.
Promise<bool> H2HEventsProcessor::sendStageReadyIfRequired() {
    if (!isServerWaitingForStageReadyAction(matchSession->localUserId)) return Promise<bool>::resolved(false);
    return h2hService->sendStageReadyAction(*RuzuDuzuPlayer::mainPlayer(), currentStageIndex());
}

// ---- turns ----

void H2HEventsProcessor::subscribeToEvents() {
    EventBusRef::instance()->eventBus().subscribe<MatchPlayerStateUpdate>(
        whileRunning(), [this](const MatchPlayerStateUpdate& update) {
            const auto* const controls = update.getUpdatedState<H2HPlayerStateUpdate>();
            // The local player's own controls are ignored if they come back, since his cue is
            // already where he put it.
            if (controls && !isLocalUser(update.userId)) applyControlsInTheirTurn(*controls).forget();
        });
    EventHub::instance()->subscribe<H2HEvent>(whileRunning(), [this](const H2HEvent& event) { handleH2HEvent(event); });
}

// The parts don't exclude one another: one event can carry a shot event, an action and a
// connection status, and each present part is handled, in this order.
void H2HEventsProcessor::handleH2HEvent(const H2HEvent& event) {
    if (event.matchId != matchSession->matchInfo->id) return;
    if (event.shotEvent) handleH2HShotEvent(event.shotEvent);
    if (event.userMatchActionEvent) handleUserMatchAction(event.userMatchActionEvent->action);
    if (const auto& status = event.userConnectionStatusEvent)
        getRuzuDuzuPlayer(status->userId)->userConnectionStatusEvent = status;
}

void H2HEventsProcessor::handleH2HShotEvent(const std::shared_ptr<H2HPlayerShotEvent>& event) {
    // gameInitialized is tested first because ignoreInputEvent dereferences the stage event.
    if (!gameInitialized || ignoreInputEvent(inputOf(*event))) return;
    if (auto input = std::dynamic_pointer_cast<H2HInputStartedEvent>(event)) onReceivingInputStartedEvent(input);
    if (auto timer = std::dynamic_pointer_cast<H2HInputTimerStartedEvent>(event)) onReceivingTimerStartedEvent(timer);
    if (auto end = std::dynamic_pointer_cast<H2HInputCompleteEvent>(event)) onReceivingInputCompleteEvent(end);
}

// The stage event names the last shot taken before it was sent, and late events of that turn must
// not open it again. If it names shot 3 of one player, his shot 4 and the other player's shot 3
// still pass.
bool H2HEventsProcessor::ignoreInputEvent(const InputEventInfo& input) const {
    return currentStageStartedEvent->lastShotTakenActionIndex == input.shotIndex &&
           currentStageStartedEvent->lastShotTakenActionUserId == input.userId;
}

// The server has the last word: if it opens a turn after the local rules ended the game, the game
// is reopened. The cast to a reference throws if the manager is of another type.
void H2HEventsProcessor::goOnIfOver() {
    if (!engine->isGameOver()) return;
    logWarning("The server goes on with a game that was over here");
    dynamic_cast<H2HGameManager&>(*engine->ruzuDuzuGameManager).goOn();
    gameUIController()->gameGoesOn();
}

InputEventInfo H2HEventsProcessor::currentInputOf(const RuzuDuzuPlayer& player) const {
    return {userIdOf(player), player.shotIndex(), currentStageIndex()};
}

void H2HEventsProcessor::sendShotReadyAction(const InputEventInfo& input) {
    if (!isPlayedHere(input.userId)) return;
    h2hService
        ->sendShotReadyAction(std::make_shared<UserShotReadyAction>(input.userId, matchSession->matchInfo->id,
                                                                    input.stageIndex, input.shotIndex))
        .done();
}

// The start time is copied into the condition, as the event may be gone before the wait ends. A
// start that has already passed ends the wait at once.
Task<> H2HEventsProcessor::waitUntilTimerStartTime(const H2HInputTimerStartedEvent& event) {
    return waitUntil([start = event.inputStartTime] { return TimeUtil::now() >= start; });
}

// Looks at the cues as well as the balls, so that a stroke under way counts before any ball moves.
// The engine is touched only once the game is initialized.
bool H2HEventsProcessor::isShotInPlay() const {
    const auto strikes = [](const Player& player) { return player->cueStickController->inShot(); };
    return gameInitialized &&
           (engine->physicsManager->anyShotInProgress() || std::ranges::any_of(RuzuDuzuPlayer::players(), strikes));
}

void H2HEventsProcessor::onEndShot(const Player& player, const MessageInfo* message, const Timer& timer) {
    GenericH2HController::onEndShot(player, message, timer);
    rewardFeltBonus(player, getShotTakenAction(currentInputOf(*player)).get());
}

// The action is null while the shot's report hasn't come. Such balls are settled later, when the
// report reaches processAnyUnHandledPocketBonuses.
void H2HEventsProcessor::onBallSunk(PoolBall& ball, const Player& player) {
    rewardPot(player, {ball.id, ball.pocketId()}, getShotTakenAction(currentInputOf(*player)).get());
}

// ---- what the other player reports ----

void H2HEventsProcessor::handleUserMatchAction(const std::shared_ptr<UserMatchAction>& action) {
    if (const auto shot = std::dynamic_pointer_cast<H2HUserShotTakenAction>(action)) onReceivingShotTakenAction(shot);
    if (const auto* const placed = dynamic_cast<H2HCueBallPlacedAction*>(action.get()))
        onReceivingCueBallPlacedAction(*placed);
    if (const auto* const call = dynamic_cast<H2HCallShotAction*>(action.get())) onReceivingCallShotAction(*call);
    if (const auto* const forced = dynamic_cast<H2HDebugSetStateAction*>(action.get()))
        onReceivingDebugSetStateAction(*forced);
}

void H2HEventsProcessor::onReceivingShotTakenAction(const Shot& action) {
    const InputEventInfo input = inputOf(*action);
    const bool isOpponents = !isLocalUser(action->userId);
    // emplace fails if this input already has a shot. The first report stands, and a second one
    // neither replaces it in the books nor is played.
    if (isOpponents && !relayedOpponentShots.emplace(input, action).second)
        return logWarning("Ignored a second report of the opponent's shot " + std::to_string(input.shotIndex));
    trackShotTakenActions(action);
    // The local player's shot has already been played here, so its report only settles bonuses.
    // The opponent's is played at once if his turn is ready; otherwise it stays in
    // relayedOpponentShots for playOpponentsShotIfAvailable.
    if (!isOpponents)
        processAnyUnHandledPocketBonuses(*action);
    else if (canPlayShot(input))
        playOpponentsShot(*action);
}

void H2HEventsProcessor::playOpponentsShotIfAvailable(const InputEventInfo& input) {
    if (const auto found = relayedOpponentShots.find(input); found != relayedOpponentShots.end())
        playOpponentsShot(*found->second);
}

// A shot that isn't played here is skipped to its end when the next turn comes.
void H2HEventsProcessor::playOpponentsShot(const H2HUserShotTakenAction& action) {
    if (!action.shotData) return logAssertion("Cannot play the shot when shotData is null");
    const auto& balls = action.shotData->ballsMechStateBeforeShot;
    // The position of a pocketed ball doesn't matter, so only balls still in play must lie over
    // the table.
    const auto liesOnTable = [](const BallMechanicalData& ball) {
        return ball.isInPocket() || Relayed::isOverTable(ball.position);
    };
    // An empty list needs its own test because all_of is true for it. One ball out of place is
    // enough to leave the shot unplayed.
    if (balls.empty() || !Relayed::isPlausible(action.shotData->fImpulse) || !std::ranges::all_of(balls, liesOnTable))
        return logWarning("The opponent's shot can't be played on this table");
    // The balls are set to where they lay before the opponent's stroke, so that it starts from his
    // table. The cue's pivot is updated only afterwards, since the cue ball may have moved.
    engine->syncBallMechStatesFromNetwork(balls, opponentPlayer());
    NewCueStickController& cue = *opponentPlayer()->cueStickController;
    const FImpulse strike = opponentsStrikeOf(action);
    cue.updateCuePivotPosition();
    cue.rotateCueStickTowards(strike.impulse.to<Vec3>());  // however much of his aiming has come through
    cue.playShot(strike);
}

FImpulse H2HEventsProcessor::opponentsStrikeOf(const H2HUserShotTakenAction& action) const {
    return action.shotData->fImpulse;
}

// The update is taken by value because it may wait here long after the caller's event is gone.
Task<> H2HEventsProcessor::applyControlsInTheirTurn(H2HPlayerStateUpdate update) {
    const auto isStale = [&] { return engine->isGameOver() || update.shotIndex < opponentPlayer()->shotIndex(); };
    // During shot 3, controls for shot 5 still wait while those for shot 6 are dropped, which
    // limits how many updates can pile up.
    if (update.shotIndex > opponentPlayer()->shotIndex() + 2) co_return;  // no turn that is near
    co_await waitUntil([&] { return isStale() || canProcessStateUpdatedEvents(update); });
    // Asked again because the wait also ends when the update has become stale.
    if (!isStale()) processUpdatedState(update);
}

// ---- the book ----

void H2HEventsProcessor::trackShotTakenActions(const Shot& action) { shotTakenActions[inputOf(*action)] = action; }

H2HEventsProcessor::Shot H2HEventsProcessor::getShotTakenAction(const InputEventInfo& input) const {
    const auto found = shotTakenActions.find(input);
    return found == shotTakenActions.end() ? nullptr : found->second;
}

// One report for each input: once a shot is in the book, it can't be sent again.
bool H2HEventsProcessor::canSendShotTakenAction(const InputEventInfo& input) const {
    return isPlayedHere(input.userId) && !shotTakenActions.contains(input);
}

// Does nothing while no report of the shot is known, so the book of played shots never holds a
// null action.
void H2HEventsProcessor::updateShotPlayedActions(const InputEventInfo& input) {
    if (const Shot action = getShotTakenAction(input)) shotPlayedActions[input] = action;
}

// Being in the book isn't enough; the shot counts as played only when its action has an end state.
bool H2HEventsProcessor::isShotPlayed(const InputEventInfo& input) const {
    const auto found = shotPlayedActions.find(input);
    return found != shotPlayedActions.end() && found->second->endState;
}

void H2HEventsProcessor::onSkippingShot(const InputEventInfo& input) {
    updateShotPlayedActions(input);
    gameUIController()->onSkippingShot(getRuzuDuzuPlayer(input.userId));
}

// Builds the report of a turn that has no stroke to describe. It counts as a foul, and
// tableBonuses is given a default value instead of being left unset.
H2HEventsProcessor::Shot H2HEventsProcessor::getEmptyShotTakenAction(const InputEventInfo& input,
                                                                     H2HShotResult result) const {
    const auto action = std::make_shared<H2HUserShotTakenAction>(input.userId, matchSession->matchInfo->id,
                                                                 input.stageIndex, input.shotIndex);
    action->result = result;
    action->shotStats = UserShotTakenAction::ShotStats{.fouled = true};
    action->tableBonuses.emplace();
    return action;
}
