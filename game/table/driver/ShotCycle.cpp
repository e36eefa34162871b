// The part of PoolEngineManager that follows a shot: from the start of the turn to its end, with the camera that suits.
#include "engine/math/Numbers.h"
#include "engine/motion/Tween.h"
#include "engine/queries/Queries.h"
#include "game/table/ai/CalcQuery.h"
#include "game/table/cameras/CueBallCameraSequence.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/cameras/SpecialEffectCameraSequence.h"
#include "game/table/driver/ITimerSubscriber.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/modes/GameTimer.h"
#include "game/table/physics/AimState.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/physics/SimConfig.h"
#include "game/table/rules/GameState.h"
#include "game/table/rules/RuzuDuzuGameManager.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/ShotController.h"

namespace {

// Dereferences the instance without a check, so callers need a live camera manager. onCameraChange
// asks instanceValid before it comes here.
PoolCameraManager& cameras() { return *PoolCameraManager::instance(); }

}  // namespace

// Without a main player the answer is false, the same as when it is another player's turn.
bool PoolEngineManager::isLocalPlayersTurn() const {
    const Player player = RuzuDuzuPlayer::mainPlayer();
    return player && player->myTurn;
}

// A game that has no manager or no state yet counts as still running.
bool PoolEngineManager::isGameOver() const {
    const auto state = ruzuDuzuGameManager ? ruzuDuzuGameManager->currentGameState() : nullptr;
    return state && state->gameIsComplete;
}

void PoolEngineManager::onStartingNextShotTimer(const Player& player, bool changeCameraIfRequired) {
    shotController->reActivateBalls();
    calculatePlayerShot(player);
    if (changeCameraIfRequired) setRelaventCamera().done();
}

// The cast gives null when another kind of sequence is running, so only the cue ball camera hears
// of a new aim, and only for a player at this device.
void PoolEngineManager::onSettingCueAngle(const Player& player, float) {
    auto* const sequence = dynamic_cast<CueBallCameraSequence*>(cameras().CurrentCameraSequence());
    if (sequence && isAtThisDevice(*player)) sequence->onChangingAimDirection();
}

void PoolEngineManager::onInitiatingShot(const Player& player) {
    changeCameraOnReleasingCueStick(player);
    tavrixDriver()->onInitiatingShot(player);
}

void PoolEngineManager::onStartShot(const Player& player) { changeCameraOnStartShot(player); }

void PoolEngineManager::onBallSunk(PoolBall& poolBall, const Player& player) {
    tavrixDriver()->onBallSunk(poolBall, player);
}

// The calculation tied to the timer is cancelled before the driver hears that time is up. The
// player's timer is dropped last because the parameter is a reference: if a caller passes the
// player's own pointer, an earlier reset would leave the driver with null.
void PoolEngineManager::onEndTime(const std::shared_ptr<GameTimer>& timer, const Player& player) {
    if (timer && timer->calcQuery) timer->calcQuery->cancel();
    if (auto* const driver = tavGameModeDriver<ITimerSubscriber>()) driver->onEndTime(timer);
    player->timer.reset();
}

// ---- cameras ----

void PoolEngineManager::setCamMode(CamMode camMode) { cameras().setCamMode(camMode); }

// The three helpers test for different camera modes, so at most one of them starts a change and
// the others return promises that are already resolved. The combined promise therefore waits for
// the one that applies.
Promise<> PoolEngineManager::setRelaventCamera() {
    return all(setRelaventCamViewIfInHybridMode(), setRelaventCamSequenceIfIn3DMode(),
               setRelavengCamSequenceIfIn2DMode());
}

Promise<> PoolEngineManager::setRelaventCamViewIfInHybridMode() {
    return cameras().currentCamMode() == CamMode::Hybrid ? cameras().setRelaventCamViewInHybridMode()
                                                         : Promise<>::resolved();
}

Promise<> PoolEngineManager::setRelaventCamSequenceIfIn3DMode() {
    return cameras().currentCamMode() == CamMode::ThreeD ? cameras().setActiveCameraSequence(false)
                                                         : Promise<>::resolved();
}

// Unlike the 3D case, this does nothing when the 2D view is already showing, so the sequence isn't
// started again.
Promise<> PoolEngineManager::setRelavengCamSequenceIfIn2DMode() {
    return cameras().currentCamMode() == CamMode::TwoD && !cameras().isIn2DView()
               ? cameras().setActiveCameraSequence(true)
               : Promise<>::resolved();
}

// Runs when the stick is let go, before onStartShot. It changes the camera only if the shot has a
// simulation config, its impulse qualifies for the effect and such a sequence exists; otherwise
// the current camera stays. The sequence gets its player before it becomes active.
void PoolEngineManager::changeCameraOnReleasingCueStick(const Player& player) {
    const auto& shot = player->cueStickController->currentSimConfig;
    if (!shot || !WatchCameraSequence::canUseSpecialEffectCamera(shot->fImpulse.impulse.to<Vec3>())) return;
    auto* const sequence = cameras().getCameraSequence<SpecialEffectCameraSequence>();
    if (!sequence) return;
    sequence->setPlayer(player);
    cameras().setActiveCameraSequence(*sequence).done();
}

// A special effect sequence that began when the stick was released is left to play on; without
// this check the start of the shot would replace it. Outside Hybrid the flag passed on is true
// just for TwoD. In Hybrid the view changes after VIEW_DELAY_3D, and only if the aim calls for it.
void PoolEngineManager::changeCameraOnStartShot(const Player&) {
    if (dynamic_cast<SpecialEffectCameraSequence*>(cameras().CurrentCameraSequence())) return;
    const CamMode mode = cameras().currentCamMode();
    if (mode != CamMode::Hybrid) {
        cameras().setActiveCameraSequence(mode == CamMode::TwoD).done();
    } else if (shouldToggleViewOnStartOfShotInHybridMode()) {
        waitFor(VIEW_DELAY_3D).done(*this, [] { return cameras().setRelaventCamViewInHybridMode(); });
    }
}

// Decides from the aim saved before the shot, and the order of the tests matters. With nothing in
// the cue ball's way the view changes. At full force it stays, even with no target ball, because
// that test comes before the one for a missing target. After that a weak shot, a missing target or
// a distant one changes the view, and a target ball on its way to a pocket keeps it.
bool PoolEngineManager::shouldToggleViewOnStartOfShotInHybridMode() {
    const std::shared_ptr<const AimState> aim = shotController->aimStateBeforeShot();
    if (!aim || !isCollidingWithOtherObjects(aim->cueBallPosition, aim->cueBallHitDirection)) return true;
    if (approximately(aim->forceApplied, 1)) return false;
    if (aim->forceApplied < MIN_FORCE_THRESHOLD || !aim->targetBallPosition ||
        distance(aim->cueBallPosition, *aim->targetBallPosition) > MAX_DIST)
        return true;
    return !isTargetBallCloseToPocket(*aim->targetBallPosition, aim->targetBallDirection);
}

// Sweeps a sphere of the ball's radius instead of a thin ray, so an object that the ball would
// only graze also counts as a hit.
bool PoolEngineManager::isCollidingWithOtherObjects(Vec3 from, Vec3 direction) const {
    return static_cast<bool>(sphereCast(from, Default_Ball_Radius, direction, MAX_DIST_BEFORE_HITTING_BALL_OR_RAIL,
                                        GameLayers::Ball_And_Board_Layer_Mask));
}

// Close means that a ball-sized sweep along the target ball's direction meets a pocket within
// MAX_DIST. A pocket right beside the ball but off that line doesn't count.
bool PoolEngineManager::isTargetBallCloseToPocket(Vec3 from, Vec3 direction) const {
    return static_cast<bool>(
        sphereCast(from, Default_Ball_Radius, direction, MAX_DIST, GameLayers::Pockets_Layer_Mask));
}

// The camera may change while no camera manager is valid, and then the input radius stays as it
// was. Otherwise the 2D view gives the balls the maximum radius.
void PoolEngineManager::onCameraChange() {
    if (PoolCameraManager::instanceValid()) changePoolBallInputRadius(cameras().isIn2DView());
}

void PoolEngineManager::changePoolBallInputRadius(bool maximum) {
    for (const Ref<PoolBall>& ball : poolBalls) ball->listener->changePoolBallInputRadius(maximum);
}
