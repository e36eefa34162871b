/*
 * Runs a match in which both players shoot at the same time on clocks of their own. Events from
 * the physics are assigned to a player by the ball that caused them, go to the game logic for
 * scoring, and then set off texts and crowd sounds. Turns begin in playNextShot and end either
 * with a shot in OnEndShot or with the clock in endPlayersTimer. Both ways lead to
 * checkIfGameEnded, which ends the match, opens the tie-break or lets the local player watch. The
 * match needs two players of the fast break kind, since they are dereferenced without a check in
 * many places.
 */
#include "game/table/rules/fastbreak/SimultaneousH2HGameManager.h"

#include "engine/data/Duration.h"
#include "game/core/time/TimeUtil.h"
#include "game/table/ai/CalcQuery.h"
#include "game/table/ai/RuzuDuzuAIManager.h"
#include "game/table/driver/ITavrixAsyncH2HDriver.h"
#include "game/table/effects/EffectsController.h"
#include "game/table/modes/GameTimer.h"
#include "game/table/modes/SimultaneousH2HPoolEngineManagerAdapter.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/fastbreak/SimultaneousH2HGameLogic.h"
#include "game/table/rules/fastbreak/SimultaneousH2HGameState.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"
#include "game/table/shot/ShotController.h"

using Manager = SimultaneousH2HGameManager;

namespace {

// Gives null for a player of another kind; the callers here don't test for that.
Manager::FastBreakPlayer cast(const RuzuDuzuGameManager::Player& player) {
    return std::dynamic_pointer_cast<SimultaneousH2HPoolPlayer>(player);
}

}  // namespace

SimultaneousH2HGameLogic& SimultaneousH2HGameManager::simultaneousH2HGameLogic() const {
    return dynamic_cast<SimultaneousH2HGameLogic&>(*gameLogic);
}
SimultaneousH2HGameState& SimultaneousH2HGameManager::gameState() const {
    return *simultaneousH2HGameLogic().gameState;
}
std::shared_ptr<GameState> SimultaneousH2HGameManager::currentGameState() const {
    return simultaneousH2HGameLogic().gameState;
}
SimultaneousH2HPoolEngineManagerAdapter& SimultaneousH2HGameManager::table() const {
    return dynamic_cast<SimultaneousH2HPoolEngineManagerAdapter&>(*poolEngineManager);
}

// Whatever the main player doesn't own is taken to be the other one's, so a ball must be in the
// main player's set before its events arrive.
SimultaneousH2HGameManager::FastBreakPlayer SimultaneousH2HGameManager::getPlayer(const PoolBall& ball) {
    const auto main = SimultaneousH2HPoolPlayer::mainPlayer();
    return main->owns(ball) ? main : SimultaneousH2HPoolPlayer::otherPlayer();
}
SimultaneousH2HGameManager::FastBreakPlayer SimultaneousH2HGameManager::getOtherPlayer(const RuzuDuzuPlayer& player) {
    return player.isLocalPlayer() ? SimultaneousH2HPoolPlayer::otherPlayer() : SimultaneousH2HPoolPlayer::mainPlayer();
}

// ---- the match ----

void SimultaneousH2HGameManager::start() {
    attachEventListeners();
    RuzuDuzuPlayer::SetTurn(0);
    // Needs the second player to be registered already, or there is nothing to dereference.
    SimultaneousH2HPoolPlayer::otherPlayer()->setTurn();
    CallOnSetActivePlayer(RuzuDuzuPlayer::currentPlayer(), true);
    poolEngineManager->initializePocketCongratulateTexts();
    poolEngineManager->initializePocketTextEffects();
}

// The handlers look the owner up for each event, as the balls of both shots may report in turn.
void SimultaneousH2HGameManager::attachEventListeners() {
    PhysicsManager& physics = *physicsManager;
    listen(physics.OnBallHitBall, [this](BallListener& ball, BallListener& hitBall, Vec3 contactPoint) {
        onBallHitBall(ball, hitBall, contactPoint);
    });
    listen(physics.OnBallHitRail, [this](BallListener& ball, int railId) {
        ball.poolBall->OnState(BallState::HitBoard);
        simultaneousH2HGameLogic().onBallHitRail(*getPlayer(*ball.poolBall), ball, railId);
    });
    listen(physics.OnBallHitPocket,
           [this](BallListener& ball, PocketListener& pocket) { onBallHitPocket(ball, pocket); });
    listen(physics.onBallJumpOutOfTable, [this](BallListener& ball) {
        simultaneousH2HGameLogic().onBallJumpOutOfTable(*getPlayer(*ball.poolBall), ball);
    });
    listenToTraps();
}

// A null layout keeps the present one.
void SimultaneousH2HGameManager::updateGameState(std::shared_ptr<GameLayout> gameLayout, int tieBreakNum) {
    gameState().updateState(std::move(gameLayout), tieBreakNum);
}
void SimultaneousH2HGameManager::updatePlayerState(const SimultaneousH2HPoolPlayer& player) {
    for (const Player& one : RuzuDuzuPlayer::players()) {
        const auto here = cast(one);
        // Players are matched by userId; copy then rewrites the shot records to the playerId used
        // here.
        if (here->userId != player.userId) continue;
        // Must come before copy, whose update of the balls is skipped altogether if the two lists
        // don't agree id for id.
        poolEngineManager->addNewTargetBallIfRequired(*here, player.allBallsMechanicalData);
        here->copy(player, true);
        table().onForcingPlayerUpdate(*here);
    }
}
void SimultaneousH2HGameManager::setupTieBreakLayout() { table().setupTieBreakLayout(); }

// ---- turns ----

void SimultaneousH2HGameManager::playNextShot(std::shared_ptr<GameTimer> timer) {
    if (gameState().gameIsComplete) return;
    // The timer is passed as a copy because the next lines still need it. It has to be with the
    // player before his turn is announced, since the state's onStartTurn takes the shot number
    // from it.
    setTimer(timer);
    CallOnStartTime(dynamic_cast<H2HTimer&>(*timer).player, true);
    PoolEngineManager::tavrixDriver()->onBeginTurn(timer);
}
void SimultaneousH2HGameManager::playNextShot(const FastBreakPlayer& player) {
    const Instant now = TimeUtil::now();
    playNextShot(std::make_shared<H2HTimer>(now, now + Duration::fromSeconds(SimultaneousH2HPoolPlayer::TURN_DURATION),
                                            player, player->shotNumber, player->inTieBreak ? 1 : 0));
}

// A default shot of the player himself goes first; the search by the AI is asked for only when he
// has none.
Vec3 SimultaneousH2HGameManager::getDefaultAimDirection() const {
    const Player player = RuzuDuzuPlayer::currentPlayer();
    const auto shot = player->defaultAimShot();
    return (shot ? shot : aiManager->getDefaultAimShot(player))->shotDirection();
}
// Each player has his own traps, so a shot must be simulated with those of its shooter.
std::vector<NoStopForce> SimultaneousH2HGameManager::getMiscForces(const RuzuDuzuPlayer& player) const {
    return dynamic_cast<const SimultaneousH2HPoolPlayer&>(player).traps;
}
// Both have a turn, but a change for anybody but the current player is dropped here, so that the
// other one's turn can't switch the controls.
void SimultaneousH2HGameManager::CallOnEnableControl(const Player& player, bool value) {
    if (player == RuzuDuzuPlayer::currentPlayer()) H2HGameManager::CallOnEnableControl(player, value);
}

// ---- their time ----

bool SimultaneousH2HGameManager::isTimerRunning() const {
    const auto player = SimultaneousH2HPoolPlayer::mainPlayer();
    return player && player->isTimerRunning();
}
// The timer must be an H2HTimer with a player in it; the cast throws otherwise.
void SimultaneousH2HGameManager::setTimer(std::shared_ptr<GameTimer> timer) {
    const Player& player = dynamic_cast<H2HTimer&>(*timer).player;
    player->timer = std::move(timer);
}
void SimultaneousH2HGameManager::updateTimer() {
    // This is the manager's own flag, not the one in the state, which is already set while the
    // other player's balls may still be rolling.
    if (gameIsComplete) return;
    // Walks over a copy of the list, so a change to the players while a turn ends can't break the
    // loop.
    for (const Player& player : Players(RuzuDuzuPlayer::players())) {
        const auto here = cast(player);
        if (here->isTimerRunning() && here->timer->elapsedTime() >= 1) endTimer(player);
    }
}
// May be called on every update while the clock stands at its end. The timer noted in
// expiredTimers lets only the first call through. Holding it there also keeps it alive, so a later
// timer can't turn up at the same address and be mistaken for it.
void SimultaneousH2HGameManager::endTimer(const Player& player) {
    std::shared_ptr<GameTimer>& expired = expiredTimers[player->playerId];
    if (!player->timer->autoEndTimer || player->timer == expired) return;
    expired = player->timer;
    onTimeout(cast(player)).forget();
}
// Takes the player by value, because a reference might not last through the wait.
Task<> SimultaneousH2HGameManager::onTimeout(FastBreakPlayer player) {
    const auto timer = player->timer;
    if (const auto search = player->isBot() ? timer->calcQuery : nullptr) {
        const bool lapses = co_await CalcQuery::letsTimeRunOut(search);
        // While this waited the match may have gone or a new turn begun; ending the player's time
        // then would hit the wrong turn.
        if (!isAlive() || !lapses || player->timer != timer) co_return;  // its shot ends the turn
    }
    endPlayersTimer(player);
}
void SimultaneousH2HGameManager::endPlayersTimer(const FastBreakPlayer& player) {
    // A turn that has already ended has no timer, so a second call does nothing.
    if (!player->timer) return;
    // Works on its own copy of the pointer: ending the turn resets player->timer, and the events
    // still need the timer.
    invokeEndTimeEvents(std::shared_ptr(player->timer), player);
    checkIfGameEnded(player);
}

// ---- shots ----

void SimultaneousH2HGameManager::OnStartShot(const Player& player) {
    H2HGameManager::OnStartShot(player);
    simultaneousH2HGameLogic().onStartShot(*cast(player));
}
void SimultaneousH2HGameManager::OnPhysicsManagerOnOnBallMove(BallListener& ball) {
    H2HGameManager::OnPhysicsManagerOnOnBallMove(ball);
    simultaneousH2HGameLogic().onBallMove(*getPlayer(*ball.poolBall), ball);
}
void SimultaneousH2HGameManager::OnEndShot(const Player& player, const MessageInfo* messageInfo) {
    if (gameIsComplete) return;
    // The shot is judged before the base and the listeners learn of its end, and whether the match
    // is over is asked last, when the verdict is in.
    simultaneousH2HGameLogic().onEndShot(*cast(player));
    H2HGameManager::OnEndShot(player, messageInfo);
    CallOnEndShot(player);
    checkIfGameEnded(cast(player));
}

// A shot of the other player that still rolls may change everything; its end asks again.
void SimultaneousH2HGameManager::checkIfGameEnded(const FastBreakPlayer& player) {
    const FastBreakPlayer other = getOtherPlayer(*player);
    // While the other one's balls roll, neither the end nor a tie is acted on; his own OnEndShot
    // leads back here.
    const bool isOtherAtRest = !physicsManager->shotInProgress(other.get());
    // Another machine can't end a turn here: if its player has won, the server says so.
    if (RuzuDuzuGameLogic::isOnLine() && !player->isLocalPlayer() && !player->isBot() && other->isTimerRunning())
        gameState().gameIsComplete = gameState().gameTied = false;
    if (gameState().gameIsComplete && isOtherAtRest) {
        onGameOver();
    } else if (gameState().gameTied && gameState().canPlayAnotherTieBreak() && isOtherAtRest) {
        // With tieBreakNum -1 none has been played, and 0 < 1 allows one. With 0 the count is 1
        // and no further one follows.
        onTie();
    } else if (player->isLocalPlayer() && player->hasTakenAllAllowedShots() && !other->hasTakenAllAllowedShots()) {
        // He has no shots left while the other one has, so all he can do is watch.
        table().watchOpponentsPlay();
    }
}
void SimultaneousH2HGameManager::onGameOver() {
    stopGame();
    playMatchEndAudio();
    PoolEngineManager::tavrixDriver()->gameIsOver();
}
void SimultaneousH2HGameManager::onTie() {
    // Clears gameTied, which keeps the next check from opening the same tie-break again.
    gameState().onEnteringTieBreak();
    if (auto* const driver = PoolEngineManager::tavGameModeDriver<ITavrixAsyncH2HDriver>())
        driver->onEnteringTieBreakState();
}

// ---- balls ----

void SimultaneousH2HGameManager::onBallHitBall(BallListener& ball, BallListener& hitBall, Vec3 contactPoint) {
    ball.poolBall->OnState(BallState::HitBall);
    const FastBreakPlayer owner = getPlayer(*ball.poolBall);
    // The logic gets the hit under the owner of the first ball; the effect below is for hits that
    // the viewer is meant to notice.
    simultaneousH2HGameLogic().onBallHitBall(*owner, ball, hitBall);
    if (owner->canPlayCrowdReactions()) playDeadBallEffectIfNecessary(*ball.poolBall, *hitBall.poolBall, contactPoint);
}

void SimultaneousH2HGameManager::onBallHitPocket(BallListener& ball, PocketListener& pocket) {
    ball.poolBall->OnState(BallState::EnterInPocket);
    const FastBreakPlayer owner = getPlayer(*ball.poolBall);
    // Comes first, since the event must be in the owner's recorder before the crowd and the
    // pocket's text read it.
    const auto penalty = simultaneousH2HGameLogic().onBallInPocket(*owner, ball, pocket);
    poolEngineManager->onBallSunk(*ball.poolBall, owner);
    playCrowdReactionOnPocketing(owner, ball, pocket, penalty);

    // Texts are for the local player's counted pots; a scratch or a target ball in a forbidden
    // pocket gets none.
    if (!owner->isLocalPlayer() || !penalty || penalty->type != SimultaneousH2HPenalty::Type::SunkTargetBall) return;
    // The kind of pot is worked out from the whole course of the shot, so the same ball and pocket
    // may give a different text after another path.
    const auto kind = RuzuDuzuGameLogicProcessor::kindOfPot(owner->ballCollisionEventRecorder->getFilteredEvents(),
                                                            {ball.poolBall->id, pocket.id});
    playPocketText(pocket, kind, true);
}

void SimultaneousH2HGameManager::playCrowdReactionOnPocketing(const FastBreakPlayer& owner, BallListener& ball,
                                                              const PocketListener& pocket,
                                                              const std::optional<SimultaneousH2HPenalty>& penalty) {
    EffectsController* const crowd = effects();
    if (!crowd || !owner->canPlayCrowdReactions()) return;
    // Only a target ball in a forbidden pocket is booed. A scratch or an unpunished ball goes to
    // playCrowdReaction, which gets the recorded events to judge by.
    if (penalty && penalty->type == SimultaneousH2HPenalty::Type::IllegalPocket)
        crowd->playBadCrowdReaction();
    else
        crowd->playCrowdReaction(ball, pocket.id, *owner->ballCollisionEventRecorder);
}
