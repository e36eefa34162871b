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

Manager::FastBreakPlayer cast(const RuzuDuzuGameManager::Player& player) {
    return std::dynamic_pointer_cast<SimultaneousH2HPoolPlayer>(player);
}

}  // namespace

SimultaneousH2HGameLogic& Manager::simultaneousH2HGameLogic() const {
    return dynamic_cast<SimultaneousH2HGameLogic&>(*gameLogic);
}
SimultaneousH2HGameState& Manager::gameState() const { return *simultaneousH2HGameLogic().gameState; }
std::shared_ptr<GameState> Manager::currentGameState() const { return simultaneousH2HGameLogic().gameState; }
SimultaneousH2HPoolEngineManagerAdapter& Manager::table() const {
    return dynamic_cast<SimultaneousH2HPoolEngineManagerAdapter&>(*poolEngineManager);
}

Manager::FastBreakPlayer Manager::getPlayer(const PoolBall& ball) {
    const auto main = SimultaneousH2HPoolPlayer::mainPlayer();
    return main->owns(ball) ? main : SimultaneousH2HPoolPlayer::otherPlayer();
}
Manager::FastBreakPlayer Manager::getOtherPlayer(const RuzuDuzuPlayer& player) {
    return player.isLocalPlayer() ? SimultaneousH2HPoolPlayer::otherPlayer() : SimultaneousH2HPoolPlayer::mainPlayer();
}

// ---- the match ----

void Manager::start() {
    attachEventListeners();
    RuzuDuzuPlayer::SetTurn(0);
    SimultaneousH2HPoolPlayer::otherPlayer()->setTurn();
    CallOnSetActivePlayer(RuzuDuzuPlayer::currentPlayer(), true);
    poolEngineManager->initializePocketCongratulateTexts();
    poolEngineManager->initializePocketTextEffects();
}

void Manager::attachEventListeners() {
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

void Manager::updateGameState(std::shared_ptr<GameLayout> gameLayout, int tieBreakNum) {
    gameState().updateState(std::move(gameLayout), tieBreakNum);
}
void Manager::updatePlayerState(const SimultaneousH2HPoolPlayer& player) {
    for (const Player& one : RuzuDuzuPlayer::players()) {
        const auto here = cast(one);
        if (here->userId != player.userId) continue;
        poolEngineManager->addNewTargetBallIfRequired(*here, player.allBallsMechanicalData);
        here->copy(player, true);
        table().onForcingPlayerUpdate(*here);
    }
}
void Manager::setupTieBreakLayout() { table().setupTieBreakLayout(); }

// ---- turns ----

void Manager::playNextShot(std::shared_ptr<GameTimer> timer) {
    if (gameState().gameIsComplete) return;
    setTimer(timer);
    CallOnStartTime(dynamic_cast<H2HTimer&>(*timer).player, true);
    PoolEngineManager::tavrixDriver()->onBeginTurn(timer);
}
void Manager::playNextShot(const FastBreakPlayer& player) {
    const Instant now = TimeUtil::now();
    playNextShot(std::make_shared<H2HTimer>(now, now + Duration::fromSeconds(SimultaneousH2HPoolPlayer::TURN_DURATION),
                                            player, player->shotNumber, player->inTieBreak ? 1 : 0));
}

Vec3 Manager::getDefaultAimDirection() const {
    const Player player = RuzuDuzuPlayer::currentPlayer();
    const auto shot = player->defaultAimShot();
    return (shot ? shot : aiManager->getDefaultAimShot(player))->shotDirection();
}
std::vector<NoStopForce> Manager::getMiscForces(const RuzuDuzuPlayer& player) const {
    return dynamic_cast<const SimultaneousH2HPoolPlayer&>(player).traps;
}
void Manager::CallOnEnableControl(const Player& player, bool value) {
    if (player == RuzuDuzuPlayer::currentPlayer()) H2HGameManager::CallOnEnableControl(player, value);
}

// ---- their time ----

bool Manager::isTimerRunning() const {
    const auto player = SimultaneousH2HPoolPlayer::mainPlayer();
    return player && player->isTimerRunning();
}
void Manager::setTimer(std::shared_ptr<GameTimer> timer) {
    const Player& player = dynamic_cast<H2HTimer&>(*timer).player;
    player->timer = std::move(timer);
}
void Manager::updateTimer() {
    if (gameIsComplete) return;
    for (const Player& player : Players(RuzuDuzuPlayer::players())) {
        const auto here = cast(player);
        if (here->isTimerRunning() && here->timer->elapsedTime() >= 1) endTimer(player);
    }
}
void Manager::endTimer(const Player& player) {
    std::shared_ptr<GameTimer>& expired = expiredTimers[player->playerId];
    if (!player->timer->autoEndTimer || player->timer == expired) return;
    expired = player->timer;
    onTimeout(cast(player)).forget();
}
Task<> Manager::onTimeout(FastBreakPlayer player) {
    const auto timer = player->timer;
    if (const auto search = player->isBot() ? timer->calcQuery : nullptr) {
        const bool lapses = co_await CalcQuery::letsTimeRunOut(search);
        if (!isAlive() || !lapses || player->timer != timer) co_return;  // its shot ends the turn
    }
    endPlayersTimer(player);
}
void Manager::endPlayersTimer(const FastBreakPlayer& player) {
    if (!player->timer) return;
    invokeEndTimeEvents(std::shared_ptr(player->timer), player);
    checkIfGameEnded(player);
}

// ---- shots ----

void Manager::OnStartShot(const Player& player) {
    H2HGameManager::OnStartShot(player);
    simultaneousH2HGameLogic().onStartShot(*cast(player));
}
void Manager::OnPhysicsManagerOnOnBallMove(BallListener& ball) {
    H2HGameManager::OnPhysicsManagerOnOnBallMove(ball);
    simultaneousH2HGameLogic().onBallMove(*getPlayer(*ball.poolBall), ball);
}
void Manager::OnEndShot(const Player& player, const MessageInfo* messageInfo) {
    if (gameIsComplete) return;
    simultaneousH2HGameLogic().onEndShot(*cast(player));
    H2HGameManager::OnEndShot(player, messageInfo);
    CallOnEndShot(player);
    checkIfGameEnded(cast(player));
}

// A shot of the other player that still rolls may change everything; its end asks again.
void Manager::checkIfGameEnded(const FastBreakPlayer& player) {
    const FastBreakPlayer other = getOtherPlayer(*player);
    const bool isOtherAtRest = !physicsManager->shotInProgress(other.get());
    if (gameState().gameIsComplete && isOtherAtRest) {
        onGameOver();
    } else if (gameState().gameTied && gameState().canPlayAnotherTieBreak() && isOtherAtRest) {
        onTie();
    } else if (player->isLocalPlayer() && player->hasTakenAllAllowedShots() && !other->hasTakenAllAllowedShots()) {
        table().watchOpponentsPlay();
    }
}
void Manager::onGameOver() {
    stopGame();
    table().playMatchEndAudio(SimultaneousH2HPoolPlayer::mainPlayer()->isWinner);
    PoolEngineManager::tavrixDriver()->gameIsOver();
}
void Manager::onTie() {
    gameState().onEnteringTieBreak();
    if (auto* const driver = PoolEngineManager::tavGameModeDriver<ITavrixAsyncH2HDriver>())
        driver->onEnteringTieBreakState();
}

// ---- balls ----

void Manager::onBallHitBall(BallListener& ball, BallListener& hitBall, Vec3 contactPoint) {
    ball.poolBall->OnState(BallState::HitBall);
    const FastBreakPlayer owner = getPlayer(*ball.poolBall);
    simultaneousH2HGameLogic().onBallHitBall(*owner, ball, hitBall);
    if (owner->canPlayCrowdReactions()) playDeadBallEffectIfNecessary(*ball.poolBall, *hitBall.poolBall, contactPoint);
}

void Manager::onBallHitPocket(BallListener& ball, PocketListener& pocket) {
    ball.poolBall->OnState(BallState::EnterInPocket);
    const FastBreakPlayer owner = getPlayer(*ball.poolBall);
    const auto penalty = simultaneousH2HGameLogic().onBallInPocket(*owner, ball, pocket);
    poolEngineManager->onBallSunk(*ball.poolBall, owner);
    playCrowdReactionOnPocketing(owner, ball, pocket, penalty);

    if (!owner->isLocalPlayer() || !penalty || penalty->type != SimultaneousH2HPenalty::Type::SunkTargetBall) return;
    const auto kind = RuzuDuzuGameLogicProcessor::kindOfPot(owner->ballCollisionEventRecorder->getFilteredEvents(),
                                                            {ball.poolBall->id, pocket.id});
    playPocketText(pocket, kind, true);
}

void Manager::playCrowdReactionOnPocketing(const FastBreakPlayer& owner, BallListener& ball,
                                           const PocketListener& pocket,
                                           const std::optional<SimultaneousH2HPenalty>& penalty) {
    EffectsController* const crowd = effects();
    if (!crowd || !owner->canPlayCrowdReactions()) return;
    if (penalty && penalty->type == SimultaneousH2HPenalty::Type::IllegalPocket)
        crowd->playBadCrowdReaction();
    else
        crowd->playCrowdReaction(ball, pocket.id, *owner->ballCollisionEventRecorder);
}
