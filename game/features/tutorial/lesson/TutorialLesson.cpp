/*
 * Holds what a lesson needs whatever its steps are. startStage() lays out a table and restarts the
 * rules and the turn; ball events then go to TutorialGameLogic and also settle why a shot missed.
 * The derived lesson learns of a sunk object ball through onObjectBallSunk() and asks the aim
 * functions how the shot lies. Those functions need a target ball, so a stage must have been
 * started first.
 */
#include "game/features/tutorial/lesson/TutorialLesson.h"

#include "game/core/text/LocManager.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/features/tutorial/lesson/TutorialGameLogic.h"
#include "game/features/tutorial/lesson/TutorialPoolEngineManagerAdapter.h"
#include "game/features/tutorial/lesson/TutorialPoolGameUIController.h"
#include "game/table/cameras/CameraSequence2D.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/cameras/TutorialFlybyCameraSequence.h"
#include "game/table/modes/MessageInfo.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/PlaneListener.h"
#include "game/table/shot/ShotController.h"
#include "game/table/shot/ShotPreview.h"

// This cast and the one in table() are unchecked. They hold because
// TutorialPoolEngineManagerAdapter::setupGame() pairs its lessons with a TutorialGameLogic.
TutorialGameLogic& TutorialLesson::logic() const { return static_cast<TutorialGameLogic&>(*gameLogic); }
TutorialPoolEngineManagerAdapter& TutorialLesson::table() const {
    return static_cast<TutorialPoolEngineManagerAdapter&>(*poolEngineManager);
}
PoolBall& TutorialLesson::targetBall() const { return *logic().targetBall; }
NewCueStickController& TutorialLesson::cue() { return *RuzuDuzuPlayer::mainPlayer()->cueStickController; }
std::shared_ptr<GameState> TutorialLesson::currentGameState() const { return logic().gameState; }
PoolBall* TutorialLesson::getBallToAimAt() const { return logic().getNextTargetBall(); }
void TutorialLesson::allowAiming(bool isAllowed) { getShotController()->disableAiming(!isAllowed); }

void TutorialLesson::OnDisable() {
    stopListeningToBalls();
    SoloGameManager::OnDisable();
}

// ---- its course ----

Task<> TutorialLesson::welcome() {
    const Promise<> wentOn(*this);
    // The listener is in place before the hint appears, so even a very quick answer resolves the
    // promise.
    PoolFTUEManager::instance()->onTutorialStepComplete.add(*this, [wentOn](const PoolFTUEManager::Step& step) {
        if (step->id == PoolFTUEManager::WELCOME_TO_KRELL) wentOn.resolve();
    });
    allowAiming(false);
    // A tap on the cloth would look closer before its time, and one beside it lead back.
    for (PlaneListener* const listener : findAll<PlaneListener>(true)) listener->setEnabled(false);
    gameUI->showWelcomeHint();
    PoolCameraManager::instance()->cutToCamera<TutorialFlybyCameraSequence>().done();
    co_await wentOn;
    co_await gameUI->fadeIntoBlack();
    co_await PoolCameraManager::instance()->cutToCamera<CameraSequence2D>().then(*this, [] {});
    gameUI->fadeOutOfBlack().forget();
    gameUI->show();
}

// The order matters: the new balls must be on the table before they are listened to and passed to
// the rules, and the rules must have started before orderedTargetBalls and targetBall() are read.
void TutorialLesson::startStage(const std::string& layoutPath) {
    PoolCameraManager::instance()->setCamMode(CamMode::TwoD);
    table().layOut(layoutPath);
    listenToBalls();
    getShotController()->reset();
    replayManager.reset();
    logic().start(PoolBalls());
    // Otherwise the first aim of this stage would be compared with a side of the old target and
    // could pass for a sweep.
    prevAimingYperp.reset();
    setActiveBalls(logic().orderedTargetBalls);
    gameUI->beginStage(targetBall());
    giveTurnToPlayer();
    CallOnStartTime(RuzuDuzuPlayer::mainPlayer(), false);
    PoolEngineManager::tavrixDriver()->onBeginTurn(nullptr);
}

// The function is taken by value so that it lives on in the coroutine while the screen fades, even
// if the caller passed a temporary.
Task<> TutorialLesson::behindBlack(std::function<void()> change) {
    co_await gameUI->fadeIntoBlack();
    change();
    co_await gameUI->fadeOutOfBlack();
}

Task<> TutorialLesson::say(std::string key) {
    // With -1 in place of a pocket's id the glow goes out, so it doesn't compete with the message.
    table().enableFeltHighlightVisual(-1);
    gameUI->setGameMessage({localized("ftue." + key)});
    // Unscaled time keeps the message up for its two seconds even if the game's clock is slowed or
    // stopped.
    co_await seconds(messageSeconds, TimeKind::unscaled, gameUI->lifeToken());
}

// ---- the shot ----

std::string TutorialLesson::whyItMissed() const {
    // A potted cue ball is named first, whatever the target did. The key returned is completed
    // with "ftue." in say().
    if (logic().gameState->cueBallInPocket()) return "scratched-imperative";
    return wasTooSoft ? "tryAgain-imperative" : "missed-imperative";
}

void TutorialLesson::OnStartShot(const Player& player) {
    SoloGameManager::OnStartShot(player);
    // Each shot counts as too soft until the target ball reaches a cushion or a pocket.
    wasTooSoft = true;
    logic().onStartShot();
    gameUI->goToIdle();
}

void TutorialLesson::onBallHitBall(BallListener& ball, BallListener& hitBall, Vec3) {
    logic().onBallHitBall(*ball.poolBall, *hitBall.poolBall);
}

// Only the target can clear the flag, and the &= keeps it cleared for the rest of the shot
// whatever other balls touch.
void TutorialLesson::onBallHitRail(BallListener& ball, int) { wasTooSoft &= ball.poolBall.get() != &targetBall(); }

void TutorialLesson::onBallHitPocket(BallListener& listener, PocketListener& pocket) {
    PoolBall& ball = *listener.poolBall;
    wasTooSoft &= &ball != &targetBall();
    logic().onBallInPocket(ball);
    // The cue ball has been noted by the rules by now, but it is no object ball and must not reach
    // onObjectBallSunk().
    if (ball.isCueBall()) return;
    setActiveBalls(logic().orderedTargetBalls);
    table().onBallSunk(ball, RuzuDuzuPlayer::currentPlayer());
    // Success takes both the right ball and the right pocket; the target in another pocket is
    // reported as false.
    onObjectBallSunk(&ball == &targetBall() && pocket.id == targetPocketId);
}

// ---- the aim ----

Vec3 TutorialLesson::wayToTarget() const { return normalize(targetBall().position() - table().cueBall()->position()); }

Vec3 TutorialLesson::targetsWayToPocket() const {
    return normalize(table().getPocket(targetPocketId)->target() - targetBall().position());
}

Vec3 TutorialLesson::targetsDirection() const {
    const ShotPreview& line = *cue().shotPreviewer;
    // The preview may be touching some other ball, whose direction would mislead. The zero vector
    // makes a product with any direction 0, so callers need no separate check.
    return line.targetPoolBall() == &targetBall() ? line.targetBallSavedDirection() : Vec3();
}

float TutorialLesson::sideOfTarget(Vec3 aimDirection) const {
    const Vec3 way = wayToTarget(), aim = normalize(aimDirection);
    // A cross product on the table's plane, whose sign tells the side. With the way (1, 0, 0), an
    // aim of (0.8, 0, 0.6) gives -0.6, its mirror image (0.8, 0, -0.6) gives 0.6, and an aim
    // straight at the target gives 0.
    return way.z * aim.x - way.x * aim.z;
}

bool TutorialLesson::hasCrossedTarget(Vec3 aimDirection) {
    const float side = sideOfTarget(aimDirection);
    // The side is stored whatever the result, and the first call after a reset has no earlier one
    // and returns false.
    const std::optional<float> before = std::exchange(prevAimingYperp, side);
    // The side also flips when the aim swings past the point directly behind the cue ball; the
    // positive product rules that out. Going from -0.1 to 0.2 in front counts, and so does
    // reaching exactly 0.
    return dot(wayToTarget(), aimDirection) > 0 && before && differsInSign(*before, side);
}
