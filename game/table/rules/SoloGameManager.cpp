/*
 * Common steps of a match with one player: handing him the turn, naming the balls he may play,
 * opening his shots and passing ball contacts from the physics on to virtual handlers. Those
 * handlers are empty in this class, so a subclass overrides the ones it needs and calls
 * listenToBalls to be told of contacts. The subscriptions hang on ballsListener and last as long
 * as it does.
 */
#include "game/table/rules/SoloGameManager.h"

#include "game/table/driver/PoolEngineManager.h"
#include "game/table/modes/ISoloGameUI.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/GameState.h"
#include "game/table/rules/RuzuDuzuGameLogicProcessor.h"
#include "game/table/shot/ShotController.h"

ShotController* SoloGameManager::getShotController() const { return poolEngineManager->shotController.get(); }

void SoloGameManager::giveTurnToPlayer() {
    RuzuDuzuPlayer::SetTurn(0);
    CallOnSetActivePlayer(RuzuDuzuPlayer::mainPlayer(), true);
}

void SoloGameManager::setActiveBalls(const std::vector<Ref<PoolBall>>& targetBalls) {
    const Player player = RuzuDuzuPlayer::mainPlayer();
    player->SetActiveBalls(targetBalls);
    CallOnSetActiveBallsIds(player);
}

void SoloGameManager::startNextShot(ISoloGameUI& screen, bool changeCamera) {
    const Player player = RuzuDuzuPlayer::mainPlayer();
    CallOnStartTime(player, changeCamera);
    PoolEngineManager::tavrixDriver()->onBeginTurn(nullptr);
    // With no ball to aim at the cue keeps its direction; the slider and buttons come on all the
    // same.
    if (PoolBall* const next = getBallToAimAt()) player->aimAtBall(*next);
    screen.showCueSlider();
    screen.enableButtons();
}

void SoloGameManager::playNextShot(std::shared_ptr<GameTimer> timer) {
    if (currentGameState()->gameIsComplete) return;
    CallOnStartTime(RuzuDuzuPlayer::mainPlayer(), true);
    PoolEngineManager::tavrixDriver()->onBeginTurn(timer);
}

void SoloGameManager::listenToBalls() {
    class Listener : public Owner {};
    // The handlers are registered under this object and not under the manager, so
    // stopListeningToBalls only has to reset the pointer.
    ballsListener = makeOwner<Listener>();
    PhysicsManager& physics = *physicsManager;
    physics.OnBallHitBall.add(*ballsListener, [this](BallListener& ball, BallListener& hitBall, Vec3 contactPoint) {
        // The ball is told of the contact before the game's handler runs. Of the two balls only
        // the first is told here.
        ball.poolBall->OnState(BallState::HitBall);
        onBallHitBall(ball, hitBall, contactPoint);
    });
    physics.OnBallHitRail.add(*ballsListener, [this](BallListener& ball, int railId) {
        ball.poolBall->OnState(BallState::HitBoard);
        onBallHitRail(ball, railId);
    });
    physics.OnBallHitPocket.add(*ballsListener, [this](BallListener& ball, PocketListener& pocket) {
        ball.poolBall->OnState(BallState::EnterInPocket);
        onBallHitPocket(ball, pocket);
    });
    physics.onBallJumpOutOfTable.add(*ballsListener, [this](BallListener& ball) { onBallJumpOutOfTable(ball); });
}

void SoloGameManager::praisePot(const BallListener& ball, const PocketListener& pocket,
                                const BallCollisionEventRecorder& shot) {
    // The kind is judged from the events recorded so far, so the pot must be in the recorder
    // before this is called.
    const auto kind = RuzuDuzuGameLogicProcessor::kindOfPot(shot.getFilteredEvents(), {ball.poolBall->id, pocket.id});
    if (kind != PocketCongratulateType::NONE) poolEngineManager->playPocketCongratulation(pocket, kind, 0.5f);
}
