/*
 * Carries a pool match from loading to its results by moving between turn states, and lays the
 * HUD, the pocket call and the chat remarks over the base layers. beginLoad makes the states and
 * the pocket caller; didShow then starts startMatch, which goes idle, sets up the game and tells
 * the server that the stage is ready. After that the goto methods and the turn callbacks drive the
 * match, and enter is the one gate for changes of state. Most callbacks also call the base class,
 * before or after their own work, and that order matters where both touch the turn or the timers.
 */
#include "game/features/h2h/driver/H2HPoolGameModeController.h"

#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/features/h2h/api/H2HAnalytics.h"
#include "game/features/h2h/api/H2HLoadData.h"
#include "game/features/h2h/driver/H2HGameStates.h"
#include "game/features/h2h/driver/PocketCaller.h"
#include "game/flow/modes/MessageStates.h"
#include "game/online/UserServiceApi.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/online/models/Inventory.h"
#include "game/table/hud/CommonPoolGameUIController.h"
#include "game/table/hud/CueBallButtonController.h"
#include "game/table/hud/PlayerHudElementController.h"
#include "game/table/modes/MessageInfo.h"
#include "game/table/modes/SyncH2HPoolEngineManagerAdapter.h"
#include "game/table/rules/online/SyncH2HGameManager.h"
#include "game/table/rules/online/SyncH2HPoolPlayer.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameLogic.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameState.h"
#include "game/ui/toolkit/AnimationAudioPlayer.h"

using Driver = H2HPoolGameModeController;

namespace {

// Looked up again at each use and not stored, because the turn passes between the players.
std::shared_ptr<SyncH2HPoolPlayer> shooter() { return SyncH2HRuzuDuzuGameLogic::getShotPlayer(); }

}  // namespace

// gameUI is marked as required because the methods here dereference it without a test. The audio
// is not, and goes to timesUpState as it is.
void H2HPoolGameModeController::describe(TypeDescription<H2HPoolGameModeController>& type) {
    type.name("H2HPoolGameModeController")
        .base<GenericH2HController>()
        .field("gameUI", &Driver::gameUI, required)
        .field("timerExpiredAudio", &Driver::timerExpiredAudio);
}

// ---- loading and starting ----

void H2HPoolGameModeController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    // The states and the pocket caller exist before the base class starts to load, so a callback
    // raised by the loading does not meet a null state.
    timesUpState = gameStateMgr->createGameState<TimesUpState>(*this);
    timesUpState->timerExpiredAudio = timerExpiredAudio;
    idleState = gameStateMgr->createGameState<H2HIdleState>(*this);
    playState = gameStateMgr->createGameState<H2HPlayState>(*this);
    preShotState = gameStateMgr->createGameState<H2HPreShotState>(*this);
    postShotState = gameStateMgr->createGameState<H2HPostShotState>(*this);
    pocketCaller = makeOwner<PocketCaller>(*this);
    SyncH2HEventsProcessor::beginLoad(std::move(loadPromise), std::move(data), std::move(restoreState));
    // Comes after the base call, which takes in the match data, because it dereferences
    // matchSession without a test.
    updateOpponentUserSummary();
}

Task<> H2HPoolGameModeController::loadEngine() {
    // Set ahead of the engine, so the mode is already in place while the table and its rules are
    // being loaded.
    RuzuDuzuGameLogic::setPlayMode(matchSession->isOpponentABot ? PlayMode::PlayerAI : PlayMode::OnLine);
    return loadGameEngine<SyncH2HPoolEngineManagerAdapter>();
}

void H2HPoolGameModeController::didShow() {
    SyncH2HEventsProcessor::didShow();
    // Not awaited: didShow returns at once, and the fly-by and the start of the match run on
    // behind it.
    startMatch().forget();
}

// For the reports alone, which do without it.
void H2HPoolGameModeController::updateOpponentUserSummary() {
    // A failed request is swallowed on purpose. The summary then stays null, as it is until the
    // answer arrives, so readers must allow for null.
    service<UserServiceApi>()
        .getUserSummary(matchSession->opponentUserId)
        .done(
            whileRunning(), [this](const std::shared_ptr<UserSummary>& summary) { opponentUserSummary = summary; },
            [](std::exception_ptr) {});
}

// std::exchange sets the flag while reading it, so a second cleanup sends no second report. With
// no matchSession the && stops early, the flag stays false and nothing is reported. The report is
// made before the base cleanup because it reads the session's config.
void H2HPoolGameModeController::cleanup() {
    if (matchSession && !std::exchange(hasReportedLeaving, true))
        GameAnalyticsUtils::report(
            AnalyticsName::H2H_TOUR_SELECT_LEAVE, [&tour = *matchSession->h2hConfig](auto& data) {
                data.addDictionary({{AnalyticsKey::MODE, GameAnalyticsUtils::getH2HGameMode(tour.tourType)},
                                    {AnalyticsKey::LEVEL, tour.tour}});
            });
    SyncH2HEventsProcessor::cleanup();
}

// The end of the match is tested twice: first to spare the player the fly-by of a match that is
// already over, then again because it may have ended while the fly-by was awaited.
Task<> H2HPoolGameModeController::startMatch() {
    if (!matchSession->matchOver()) co_await playFlyByCamSequence();
    if (matchSession->matchOver()) co_return;
    enter(*idleState);
    initGame();
    // The waiting message runs beside the start and does not hold it up. The ready action comes
    // after initGame, so the server is not told of a stage whose game is still to be set up.
    showInitialWaitMsgIfNecessary().forget();
    co_await sendStageReadyAction();
}

// ---- states ----

void H2HPoolGameModeController::enter(GameModeState& state, const Box& data) {
    // Once the results are showing, a late turn event must not replace them with a state of play,
    // so the request is dropped without a word to the caller.
    if (!showsResults()) gameStateMgr->setGameState(state, data);
}

void H2HPoolGameModeController::gotoPreShotState() { enter(*preShotState); }

void H2HPoolGameModeController::gotoTimesUpState() {
    // Only the local player's own expiry is reported from here; the state itself is entered for
    // either player.
    if (isLocalPlayersTurn()) GameAnalyticsUtils::sendAnalyticsH2HShotTimerExpired(false);
    enter(*timesUpState);
}

void H2HPoolGameModeController::gotoPostShotState(const MessageInfo* message) {
    // A null message becomes an empty Box, so the state has to test for content. Otherwise the
    // MessageInfo itself is boxed, not the pointer to it.
    enter(*postShotState, message ? Box(*message) : Box());
}

void H2HPoolGameModeController::gotoPlayState() {
    // A repeated call during play asks for no switch, so the running state is not entered afresh
    // in the middle of a shot.
    if (gameStateMgr->getCurrentState() != playState.get()) enter(*playState);
}

void H2HPoolGameModeController::exitPostShotState() {
    // Acts only while the post-shot state is still current. If another state, such as the one for
    // time running out, has taken over, a late call must not push it back to idle.
    if (gameStateMgr->getCurrentState() == postShotState.get()) enter(*idleState);
}

// ---- a turn ----

void H2HPoolGameModeController::onBeginTurn(const Timer& timer) {
    // With the cue ball in hand the perspective button is locked; each new turn sets it again from
    // the game state.
    gameUI->setPerspectiveButtonInteractability(!gameState().cueBallInHand);
    panelOf(*shooter()).setTimer(timer);
    // The cast gives null for a timer that is not an H2HTimer, and that null is passed on to the
    // HUD.
    gameUI->onBeginTurn(std::dynamic_pointer_cast<H2HTimer>(timer));
    // The order of the two tests matters: the flag is cleared only in a turn of the local player,
    // so turns that the opponent has first do not use it up.
    if (isLocalPlayersTurn() && std::exchange(isFirstShot, false)) beginFirstOwnTurn();
    // The previous call is wiped before callShot asks, so that a pocket named in an earlier turn
    // does not count for this one.
    shooter()->resetCallingShot();
    callShot().done();
    SyncH2HEventsProcessor::onBeginTurn(timer);
}

// The cue ball's animation waits 3.5 seconds if this turn is the break and 1.5 otherwise. When the
// opponent broke and the break is over, the local player gets the short wait and no good luck
// message is attempted.
void H2HPoolGameModeController::beginFirstOwnTurn() {
    const bool isBreak = gameState().inBreak();
    equipFirstCueBall(isBreak ? 3.5f : 1.5f);
    if (isBreak) aiChatController.attemptAnyMessage(AIChatController::goodLuckIdentifier, 25);
}

void H2HPoolGameModeController::onBallSunk(PoolBall& ball, const Player& player) {
    SyncH2HEventsProcessor::onBallSunk(ball, player);
    gameUI->onBallSunk(ball);
}

void H2HPoolGameModeController::onEndShot(const Player& player, const MessageInfo* message, const Timer& timer) {
    SyncH2HEventsProcessor::onEndShot(player, message, timer);
    gameUI->onEndShot(player);
    // Drops the called pocket and any open question once the shot has ended, so neither reaches
    // into the next turn.
    pocketCaller->clear();
}

// The pocket question is closed before anything else reacts to the expired clock. clear makes the
// running question out of date, so a pocket picked afterwards is not sent to the server by
// PocketCaller::ask.
void H2HPoolGameModeController::onEndTime(const std::shared_ptr<GameTimer>& timer) {
    gameUI->onEndTime();
    pocketCaller->clear();
    SyncH2HEventsProcessor::onEndTime(timer);
    resetTimers();
    const bool isOwn = isLocalPlayersTurn();
    // isOwn both picks the text and travels with it, so the message and its flag cannot disagree
    // about whose time ran out.
    setGameMessage({localized(isOwn ? "gameplay.youRanOutOfTime" : "gameplay.opponentRanOutOfTime"), isOwn});
}

void H2HPoolGameModeController::onSkippingShot(const InputEventInfo& input) {
    SyncH2HEventsProcessor::onSkippingShot(input);
    pocketCaller->clear();
}

// Rebuilds the whole ball return from the list of pocketed balls instead of adjusting it, so it
// comes out right whichever balls were put back.
void H2HPoolGameModeController::onReplacingTable() { gameUI->initBallReturn(gameState().pocketedBallIds); }
void H2HPoolGameModeController::openOpponentsSpinModal(const SpinModalData& data) {
    gameUI->openOpponentsSpinModal(data);
}

// Hands out the list inside the game state, so what the caller removes is gone from the state too.
// The player is ignored: both share one list.
std::vector<H2HPoolGameModeController::Pot>& H2HPoolGameModeController::getUnHandledBonuses(const Player&) {
    return gameState().bonusState.unHandledPocketedBallInfo;
}

// ---- calling a pocket ----

bool H2HPoolGameModeController::isRequiredToCallShot(const SyncH2HPoolPlayer& player) {
    return pocketCaller->isRequiredOf(player);
}
// isRequiredOf also demands that it is that player's turn, so this is false throughout the local
// player's own turn.
bool H2HPoolGameModeController::isOpponentCallingShot() {
    return isRequiredToCallShot(*SyncH2HPoolPlayer::otherPlayer());
}

// The scratch warning is tried only when a call is due and the player object allows it. ask runs
// in either case and finishes straight away when there is nothing to call.
Promise<> H2HPoolGameModeController::callShot() {
    if (isRequiredToCallShot(*shooter()) && shooter()->canShowDontScratchChatMessage())
        aiChatController.attemptAnyMessage(AIChatController::dontScratchIdentifier, 10);
    return pocketCaller->ask();
}

void H2HPoolGameModeController::onSelectingPocket(std::optional<int> pocketId, bool sendInfoToServer) {
    // The test is for a missing pocket, not for the value, so pocket 0 is accepted. A choice that
    // comes before the game is set up is dropped.
    if (!pocketId || !gameInitialized) return;
    // True when the choice was made at this device, as in PocketCaller::ask. A pocket that is
    // merely to be shown is passed with false, so it is not reported again.
    if (sendInfoToServer) sendPocketSelectedAction(*pocketId);
    pocketCaller->accept(*pocketId);
}

// ---- the rest ----

void H2HPoolGameModeController::setOpponentsCueBall(const std::shared_ptr<InventoryCueBall>& cueBall) {
    SyncH2HEventsProcessor::setOpponentsCueBall(cueBall);
    // The button's picture changes only for a cue ball that has its config; without one the old
    // picture stays.
    if (cueBall->config) gameUI->cueBallButton->forceSetCueBallImage(cueBall->cueBallId);
}

std::shared_ptr<MatchResultsLoadData> H2HPoolGameModeController::makeResultsData(
    const std::vector<MatchLeaderboardEntry>&) {
    // Settles only the type of the data. The object is returned as constructed, and the
    // leaderboard is not used here.
    return std::make_shared<EightBallMatchResultLoadData>();
}
