/*
 * Drives a simultaneous fast break match from the loading of its engine to the results, passing
 * what happens on the table both to the layers below and to the HUD. Once the screen is shown,
 * startMatch() plays the opening camera flight, sets up the game and tells the server that this
 * client is ready. During play most hooks hand their event to AsyncH2HEventsProcessor and to
 * gameUI, and some add sounds or analytics. The end comes in two steps: gameIsOver() stops the
 * timers and locks the buttons, and gotoMatchResultsState() later shows the scores in the results
 * and moves on after a delay.
 */
#include "game/features/h2h/driver/SimultaneousH2HGameModeController.h"

#include "engine/audio/AudioClip.h"
#include "engine/motion/Tween.h"
#include "engine/types/TypeDescription.h"
#include "game/core/sound/SoundManager.h"
#include "game/features/h2h/api/H2HAnalytics.h"
#include "game/features/h2h/api/H2HLoadData.h"
#include "game/table/hud/ScoreCard.h"
#include "game/table/modes/SimultaneousH2HPoolEngineManagerAdapter.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/fastbreak/SimultaneousH2HGameManager.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"

using Driver = SimultaneousH2HGameModeController;

// Of the three fields gameUI alone is marked as required, and the methods here use it without a
// null check.
void SimultaneousH2HGameModeController::describe(TypeDescription<SimultaneousH2HGameModeController>& type) {
    type.name("SimultaneousH2HGameModeController")
        .base<GenericH2HController>()
        .field("gameUI", &Driver::gameUI, required)
        .field("fastBreakPositivePocketSunkSFX", &Driver::fastBreakPositivePocketSunkSFX)
        .field("fastBreakNegativePocketSunkSFX", &Driver::fastBreakNegativePocketSunkSFX);
}

// ---- loading and starting ----

void SimultaneousH2HGameModeController::validateGameLayout(const MatchInfo::LayoutInfo* layoutInfo) {
    // A null layout and one without balls are both refused. The message then names the layout, or
    // shows '' when there is none.
    if (layoutInfo && !layoutInfo->layout.mPoolBalls.empty()) return;
    throw Exception("Trying to play fast break with missing layout '" + (layoutInfo ? layoutInfo->name : "") + "'");
}

// Chooses the engine adapter for this mode; the loading itself is left to loadGameEngine().
Task<> SimultaneousH2HGameModeController::loadEngine() {
    return loadGameEngine<SimultaneousH2HPoolEngineManagerAdapter>();
}

void SimultaneousH2HGameModeController::afterLoad() {
    gameUI->setMaxShots(matchSession->matchInfo->maxAllowedShots);
    AsyncH2HEventsProcessor::afterLoad();
}

void SimultaneousH2HGameModeController::didShow() {
    AsyncH2HEventsProcessor::didShow();
    // didShow() can't wait, so the start runs on by itself as a detached task.
    startMatch().forget();
}

Task<> SimultaneousH2HGameModeController::startMatch() {
    // A match that is already over skips the camera flight. The second check is needed too,
    // because the match can end while the flight is playing, and then nothing may be set up or
    // reported as ready.
    if (!matchSession->matchOver()) co_await playFlyByCamSequence();
    if (matchSession->matchOver()) co_return;
    engine->setRelaventCamera().done();
    initGame();
    // Not awaited, so that a message that stays on screen doesn't hold back the ready action
    // below.
    showInitialWaitMsgIfNecessary().forget();
    co_await sendStageReadyAction();
}

bool SimultaneousH2HGameModeController::isHostPlayer(const RuzuDuzuPlayer& player) {
    // Compares two answers: is the host the local user, and is this player local? If the opponent
    // is the host, the local player gives false == true, so false, and the opponent gives false ==
    // false, so true. Without a session nobody is the host.
    return matchSession && isLocalUser(matchSession->matchInfo->hostPlayerId) == player.isLocalPlayer();
}

// ---- a turn ----

void SimultaneousH2HGameModeController::beforeStartingTimer(const RuzuDuzuPlayer& player) {
    // Runs before each timer but acts just while the HUD is still hidden. It waits for a turn of
    // the local player, and a forfeited match doesn't bring the HUD up any more.
    if (!gameUI->isHUDDisplayed() && player.isLocalPlayer() && !matchSession->wasMatchForfeited()) gameUI->displayHUD();
}

void SimultaneousH2HGameModeController::onBeginTurn(const Timer& timer) {
    // The timer has to be an H2HTimer, since its player is read below without a check for null.
    const auto turn = std::dynamic_pointer_cast<H2HTimer>(timer);
    gameUI->onBeginTurn(turn);
    // The local player is tested first, so an opponent's turn doesn't use up the flag.
    // std::exchange clears it in the same step, and the first cue ball is equipped once.
    if (turn->player->isLocalPlayer() && std::exchange(isFirstShot, false)) equipFirstCueBall(1.5f);
}

void SimultaneousH2HGameModeController::onBallSunk(PoolBall& ball, const Player& player) {
    AsyncH2HEventsProcessor::onBallSunk(ball, player);
    // The cast to a reference throws if the player is of another kind, so this mode needs
    // SimultaneousH2HPoolPlayer throughout.
    playValidInvalidPocketSFX(dynamic_cast<SimultaneousH2HPoolPlayer&>(*player), ball);
    gameUI->onBallSunk(ball);
}

// Where only some pockets count, on the table that is seen.
void SimultaneousH2HGameModeController::playValidInvalidPocketSFX(const SimultaneousH2HPoolPlayer& player,
                                                                  const PoolBall& ball) const {
    // Silent without a pocket rule, for a ball that isn't a target, and for a player whose crowd
    // reactions are off.
    if (!player.hasPocketRule() || !PoolBall::isTargetBall(&ball) || !player.canPlayCrowdReactions()) return;
    SoundManager::instance()->playSfx(player.gameRules->isValidPocket(ball.pocketId())
                                          ? fastBreakPositivePocketSunkSFX
                                          : fastBreakNegativePocketSunkSFX);
}

void SimultaneousH2HGameModeController::onEndShot(const Player& player, const MessageInfo* message,
                                                  const Timer& timer) {
    AsyncH2HEventsProcessor::onEndShot(player, message, timer);
    gameUI->onEndShot(player);
}

void SimultaneousH2HGameModeController::onEndTime(const std::shared_ptr<GameTimer>& timer) {
    const RuzuDuzuPlayer& player = *dynamic_cast<H2HTimer&>(*timer).player;
    // The expired timer is reported to analytics for the local player alone, while the HUD hears
    // of it for both.
    if (player.isLocalPlayer()) GameAnalyticsUtils::sendAnalyticsH2HShotTimerExpired(true);
    gameUI->onTimeRunningOut(player);
    AsyncH2HEventsProcessor::onEndTime(timer);
}

void SimultaneousH2HGameModeController::onAddingPenalty(const SimultaneousH2HPenalty& penalty,
                                                        const SimultaneousH2HShotProgress& progress) {
    gameUI->onAddingPenalty(penalty, progress);
}

void SimultaneousH2HGameModeController::onAddingNewTargetBall(const Player& player, PoolBall& ball) {
    gameUI->addNewTargetBall(*player, ball);
}

// ---- the end ----

void SimultaneousH2HGameModeController::onEnteringTieBreakState() {
    const auto own = SimultaneousH2HPoolPlayer::mainPlayer();
    // Scores and ball counts are taken from the local player's side, with the opponent's total
    // beside them.
    GameAnalyticsUtils::sendAnalyticsH2HEvent(
        false, "tied", true,
        {{"USER_SCORE", own->totalScore()},
         {"OPPONENT_SCORE", SimultaneousH2HPoolPlayer::otherPlayer()->totalScore()},
         {"OWN_SUNK", own->sunkTargetBalls()},
         {"TARGET_SCORE", static_cast<int>(own->targetBalls().size())}});
}

Task<> SimultaneousH2HGameModeController::setupTieBreakGame() {
    // The new layout is set up before the instructions appear. The waiting message comes after
    // they have finished and isn't awaited, so the caller can go on.
    gameManager().setupTieBreakLayout();
    co_await gameUI->displayTieBreakInstructions();
    showInitialWaitMsgIfNecessary().forget();
}

// The HUD stays in reach until the server agrees: it may have counted a tie.
void SimultaneousH2HGameModeController::gameIsOver() {
    resetTimers();
    gameUI->disableButtons();
}

void SimultaneousH2HGameModeController::gotoMatchResultsState(const std::vector<MatchLeaderboardEntry>& results) {
    // The end audio is left out if the engine already counts the game as over or if the match was
    // forfeited.
    if (!engine->isGameOver() && !matchSession->wasMatchForfeited())
        engine->playMatchEndAudio(matchSession->didLocalUserWinMatch());
    gameManager().stopGame();
    gameUI->gameIsOver();
    // Shows the scores from the results, which replace what the cards counted during play.
    showCountedScores(results);
    // The lambda keeps its own copy of the results, because the reference is no longer good when
    // the delay has passed. The call is bound to whileRunning().
    delayedCall(whileRunning(), SimultaneousH2HPoolGameUIController::WAIT_TIME_BEFORE_GAME_OVER_OVERLAY_DISPLAY,
                [this, results] { AsyncH2HEventsProcessor::gotoMatchResultsState(results); });
}

// A shot that was played after the server had decided doesn't count.
void SimultaneousH2HGameModeController::showCountedScores(std::vector<MatchLeaderboardEntry> results) {
    SimultaneousScoreCardWidget &own = *gameUI->playersScoreCard, &opponents = *gameUI->opponentsScoreCard;
    // Each row goes to the card of its user: the local user's to his own, any other to the
    // opponent's. Just the regular stage is shown.
    for (MatchLeaderboardEntry& row : results)
        (isLocalUser(row.userId) ? own : opponents)
            .showStage(row.fastbreakStageResults[H2HStageEvent::REGULAR_STAGE_INDEX]);
    own.toggleWinning(own.totalScore() < opponents.totalScore());
    opponents.toggleWinning(opponents.totalScore() < own.totalScore());
}

std::shared_ptr<MatchResultsLoadData> SimultaneousH2HGameModeController::makeResultsData(
    const std::vector<MatchLeaderboardEntry>& results) {
    // Built as the fast break kind of load data and returned through the base pointer that the
    // layer below expects.
    const auto data = std::make_shared<FastBreakMatchResultLoadData>();
    data->matchInfo = matchSession->matchInfo;
    data->matchLeaderboardEntries = results;
    return data;
}
