/*
 * Leads the turn of a player at the table: it switches control on and off, and sends the pointer
 * either to the cue ball in hand or to the cue. Pointer states arrive through onMouseState() only
 * while the component is enabled, whereas match events come through matchListener, enabled or not.
 * Taps on balls and the mouse wheel meet in toggleAimViewIfNecessary(), which changes the view.
 * After a shot, reActivateBalls() puts lost balls back on the cloth.
 */
#include "game/table/shot/ShotController.h"

#include <utility>

#include "engine/canvas/EventSystem.h"
#include "engine/input/Input.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/sound/SoundManager.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/cameras/TargetBallCameraSequence.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/RuzuDuzuGameManager.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameState.h"
#include "game/table/shot/InputOutput.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/ShotPreview.h"

void ShotController::describe(TypeDescription<ShotController>& type) {
    type.name("ShotController").base<AightBallShotController>().field("tapCircle", &ShotController::tapCircle);
}

namespace {
class MatchListener : public Owner {};
}  // namespace

// ---- turns ----

void ShotController::onWake() {
    AightBallShotController::onWake();
    // Starts switched off, so no pointer is heard until OnEnableControl() turns it on.
    setEnabled(false);
}

void ShotController::setupGame(PhysicsManager& manager) {
    AightBallShotController::setupGame(manager);
    // A new owner for each match: replacing it lets go of the one under which the handlers of the
    // last match were added.
    matchListener = makeOwner<MatchListener>();
    manager.OnStartShot.add(*matchListener, [this](const Player& player) { onStartShot(player); });
    manager.OnBallClick.add(*matchListener, [this](BallListener& ball) { onBallClick(ball); });
    RuzuDuzuGameManager* const game = RuzuDuzuGameManager::instance();
    // Without a game manager the controller still hears shots and taps from the physics, but no
    // changes of turn.
    if (!game) return;
    game->OnShotEnded.add(*matchListener, [this](const Player& player) { updateCueBallData(player); });
    game->OnSetActivePlayer.add(*matchListener,
                                [this](const Player& player, bool isActive) { onSetActivePlayer(player, isActive); });
}

void ShotController::onDestroy() { matchListener.reset(); }

void ShotController::OnEnableControl(bool value) {
    setEnabled(value);
    // Where both players shoot at once, only the slider of the current player is set up; otherwise
    // each player's cue gets it.
    const bool isOfBoth = RuzuDuzuGameLogic::playMode() != PlayMode::SimultaneousH2H;
    for (const Player& player : RuzuDuzuPlayer::players())
        if (player->cueStickController && (isOfBoth || player == RuzuDuzuPlayer::currentPlayer()))
            player->cueStickController->initUISlider(true);
    if (auto* const cameras = PoolCameraManager::instance()) cameras->resetCamUsageInfo();
    AightBallShotController::OnEnableControl(value);
}

void ShotController::onEnabled() {
    // Every enabling resets this flag, so a block on aiming outlasts it only through
    // keepDisabledOnEnable.
    aimingDisabled = keepDisabledOnEnable;
    // The returned handle is kept because onDisabled() needs it to remove exactly this handler.
    pointer = InputOutput::OnMouseState().add(*this, [this](MouseState state) { onMouseState(state); });
}
void ShotController::onDisabled() {
    AightBallShotController::onDisabled();
    InputOutput::OnMouseState().remove(pointer);
    // Forgetting the touch makes a finger that is still down count as a new touch once control is
    // back.
    isTouched = false;
    for (const Player& player : RuzuDuzuPlayer::players()) {  // no cue here will hear that the finger is lifted
        NewCueStickController* const cue = player->cueStickController.get();
        if (cue && cue->getMouseState() != MouseState::Up) cue->updateAim(MouseState::Up);
    }
}

void ShotController::disableShotControl(const Player& player) {
    AightBallShotController::disableShotControl(player);
    setEnabled(false);
    // With a null player this hides the cues of all players.
    hidePlayersCueStick(player);
    setShotState(ShotState::None);
}

void ShotController::onStartShot(const Player& player) {
    // Where both shoot at once, the shot of one changes nothing for the other.
    const bool isOfBoth = RuzuDuzuGameLogic::playMode() != PlayMode::SimultaneousH2H;
    // When both shoot at once, the player's own shot ends his control and leaves the opponent's
    // cue alone, while a shot of the opponent only makes that cue forgotten. In the other modes
    // any shot does both.
    const bool isOwn = player == RuzuDuzuPlayer::mainPlayer();
    if (isOfBoth || isOwn) {
        setEnabled(false);
        setShotState(ShotState::None);
    }
    if (isOfBoth || !isOwn) forgetCueOfOpponent();
}

void ShotController::stopShot(const Player& player) {
    if (poolEngineManager) poolEngineManager->cancelCalculatePlayerShot(player);
    if (physicsManager) physicsManager->forceStopMove(player);
    // The two calls above get the player as given, even null; only for the cue does a null player
    // stand for the current one.
    const Player shooter = player ? player : RuzuDuzuPlayer::currentPlayer();
    if (shooter && shooter->cueStickController) shooter->cueStickController->stopInitiatedShot();
}

void ShotController::enableCueStick(bool enable, const Player& player) {
    NewCueStickController* const cue = player ? player->cueStickController.get() : nullptr;
    // Does nothing when the cue is already as wanted, so repeated calls do not start the hiding or
    // showing again. The result is not awaited.
    if (cue && cue->isCueStickVisible() != enable) cue->hideCueStick(!enable, true).forget();
}

void ShotController::hidePlayersCueStick(const Player& player) {
    for (const Player& each : RuzuDuzuPlayer::players())
        if ((!player || each == player) && each->cueStickController)
            each->cueStickController->hideCueStick(true, true).forget();
}

void ShotController::enableCueBall(bool enable) {
    cuePoolBall()->object().setActive(enable);
    // An active ball gets the indicator that fits the moment; for an inactive one the shot state
    // is cleared.
    if (enable)
        UpdateActiveCueBallIndicator();
    else
        setShotState(ShotState::None);
}

void ShotController::UpdateActiveCueBallIndicator() {
    const Player player = RuzuDuzuPlayer::currentPlayer();
    const bool isPulled = player && player->cueStickController && player->cueStickController->isBeingPulled();
    const auto fastBreakPlayer = SimultaneousH2HPoolPlayer::mainPlayer();
    const bool isWatching = fastBreakPlayer && fastBreakPlayer->isInWatchMode;
    // Any one of these suppresses the indicator: aiming disabled, the close view, a cue being
    // pulled, or watching. Only when none holds does the base class decide.
    if (aimingDisabled || inZoomInCam() || isPulled || isWatching)
        setShotState(ShotState::None);
    else
        AightBallShotController::UpdateActiveCueBallIndicator();
}

// ---- the pointer ----

void ShotController::onMouseState(MouseState state) {
    // A finger may lie on the table before the turn begins.
    const bool wasTouched = std::exchange(isTouched, state != MouseState::Up), isNewTouch = isTouched && !wasTouched;
    // The touch was recorded before the returns below, so it stays right even while another
    // player's turn makes this one ignore the pointer.
    const Player player = RuzuDuzuPlayer::currentPlayer();
    NewCueStickController* const cue = player ? player->cueStickController.get() : nullptr;
    if (!cue || !isAtThisDevice(*player)) return;
    // A drag that leaves the view still ends cleanly.
    if (state != MouseState::Up && !InputOutput::inUsedCameraScreen()) return;
    // What he had begun ends too.
    if (!cue->canUserControl()) {
        // Control can be lost in the middle of a gesture. The ball is put down and the cue gets
        // its Up here, as a later one might find nothing left to end.
        if (ballActiveInHand()) UnselectBall();
        if (cue->getMouseState() != MouseState::Up) cue->updateAim(MouseState::Up);
        return;
    }

    // A ball in hand takes the whole gesture, so the cue does not turn while the ball is dragged.
    // The Up puts it down.
    if (ballActiveInHand()) {
        if (state == MouseState::Down) holdBallAgain();
        if (state == MouseState::Press) TryingToMoveBall();
        if (state == MouseState::Up) UnselectBall();
        return;
    }
    if (aimingDisabled) return;
    // A touch that began earlier may first be seen as Press, without a Down, so a new touch is
    // accepted as well.
    if ((state == MouseState::Down || isNewTouch) && isCueBallInHand()) {
        TryingToSelectBall();
        // If the touch picked up the ball it must not also aim; if it missed, it falls through to
        // the cue.
        if (ballActiveInHand()) return;
    }
    if (canRotateCuestick(*cue)) cue->updateAim(state);
}

void ShotController::onFrame() {
    AightBallShotController::onFrame();
    followWheel();
}

// Forwards it looks closely at the ball in the line, backwards it leaves that view; the cue stays as it is.
void ShotController::followWheel() {
    const float turn = gameInput().scrollWheel();
    // Turning forwards in the close view, or backwards outside it, asks for what is already there
    // and is dropped. So is a turn over the interface.
    if (turn == 0 || (turn > 0) == inZoomInCam() || eventSystem().isPointerOverUi(-1)) return;
    const NewCueStickController* const cue = cueThatTakesTaps();
    // The wheel acts like a tap on the target ball, so without a ball in the line it has no
    // effect.
    BallListener* const ball = cue ? cue->shotPreviewer->targetBallListener() : nullptr;
    if (ball) toggleAimViewIfNecessary(*ball);
}

// In the close view a pulled cue still turns, but only on its ball.
bool ShotController::canRotateCuestick(const NewCueStickController& cue) const {
    if (!cue.canUserControl()) return false;
    // A cue that is not pulled may turn in any view, and a pulled one outside the close view. Only
    // a pulled cue in the close view needs a target ball.
    return !cue.isBeingPulled() || !inZoomInCam() || cue.shotPreviewer->targetPoolBall();
}

NewCueStickController* ShotController::cueThatTakesTaps() const {
    const Player player = RuzuDuzuPlayer::currentPlayer();
    NewCueStickController* const cue = player ? player->cueStickController.get() : nullptr;
    // The cue is tested before the player is used, which also covers a null player. A result that
    // is not null therefore promises a current player with a cue, and toggleAimViewIfNecessary()
    // relies on that.
    const bool takesTaps = tapToShootEnabled && enabled() && cue && isAtThisDevice(*player) && cue->canUserControl() &&
                           cue->canProcessBallClicks();
    return takesTaps ? cue : nullptr;
}

void ShotController::onBallClick(BallListener& listener) {
    NewCueStickController* const cue = cueThatTakesTaps();
    if (!cue) return;
    // Comes before the test for the cue ball, because in the target view a tap on any ball may
    // lead back.
    const bool hasViewChanged = toggleAimViewIfNecessary(listener);
    PoolBall& ball = *listener.poolBall;
    if (ball.isCueBall()) return;
    // One radius below the centre, where the ball rests on the cloth.
    setTapCircle(ball.position() - Vec3::up() * ball.radius);
    // One tap does one thing: if it changed the view, or the close view is on, the cue is not
    // aimed anew.
    if (!hasViewChanged && !inZoomInCam()) cue->aimTowardsBall(ball).forget();
}

void ShotController::setTapCircle(Vec3 position) {
    if (tapCircle) {
        // Switched off and on again, so that whatever starts on activation starts afresh at the
        // new place, even if the last circle is still active.
        tapCircle->setActive(false);
        tapCircle->transform().setPosition(position);
        tapCircle->setActive(true);
    }
    if (auto* const sounds = SoundManager::instance()) sounds->playSfx(quickAimClip);
}

void ShotController::playHitBallClip(float force) {
    if (auto* const sounds = SoundManager::instance()) sounds->playSfx(hitBallClip, 0, force);
}

// A tap on the ball in the line looks at it closely; in the close view it goes on to the next ball in the line, or
// back.
bool ShotController::toggleAimViewIfNecessary(BallListener& tapped) {
    auto* const cameras = PoolCameraManager::instance();
    if (!cameras) return false;
    // Used without a null test: both callers get here only after cueThatTakesTaps() has returned a
    // cue.
    const Player player = RuzuDuzuPlayer::currentPlayer();
    const PreviewLineInfo& line = player->cueStickController->shotPreviewer->previewLineInfo();
    const BallListener* const target = line.targetBallListener.get();
    // The listener of the second ball counts only if the preview has a combo line; otherwise it is
    // taken as absent.
    const BallListener* const combo = line.hasComboLine ? line.comboBallListener.get() : nullptr;
    // The second ball becomes the pivot only if the player may play this pair; in all other cases
    // the view turns on the target.
    const bool isCombo = target && combo == &tapped && player->isHittingCorrectBall(*target, *combo);
    const Pivot pivot = isCombo ? Pivot::ComboBall : Pivot::TargetBall;
    // In the target view a tap on the second ball first tries to move the pivot there. If that is
    // refused, or another ball was tapped, the view is toggled.
    if (cameras->isInTargetCam())
        return (isCombo && cameras->changeTargetCamPivot(pivot)) || cameras->toggleAimView(Pivot::TargetBall);
    // The target itself always qualifies, the second ball only if the target is a correct ball to
    // hit.
    const bool isInLine = target && (target == &tapped || (combo == &tapped && player->isHittingCorrectBall(*target)));
    return isInLine && cameras->isInZoomInCam() && cameras->toggleAimView(pivot);
}

// ---- lost balls ----

void ShotController::reActivateBalls() {
    RuzuDuzuGameManager& game = *RuzuDuzuGameManager::instance();
    const Bounds validPlaces = physicsManager->ballInsideTableValidationBounds();
    // Pocketed balls are skipped here; the two steps below bring back those that the rules want on
    // the table.
    for (const Ref<PoolBall>& ball : poolEngineManager->poolBalls)
        if (!ball->inPocket() && (ball->jumpedOutOfTable() || !validPlaces.contains(ball->position()))) relocate(*ball);
    const auto state = game.currentGameState();
    if (state && state->cueBallInPocket() && state->relocatePocketedCueBallBeforeShot()) relocate(*cuePoolBall());
    std::vector<RuzuDuzuGameManager::SpottedBall> spotted;
    // The call fills the list as well as answering, so the list is read only after a yes.
    if (game.shouldPlaceBackAnyPocketedBall(spotted))
        for (const auto& [ball, position] : spotted) {
            relocate(*ball, position);
            // The game is told after the ball has been moved, and once for each ball.
            game.onRepositioningPocketedBall(ball->id);
        }
    // Last, so that the cue ball data is brought up to date after every ball has its new place.
    updateCueBallData(RuzuDuzuPlayer::currentPlayer());
}

void ShotController::relocate(PoolBall& ball, std::optional<Vec3> desiredPosition) {
    const auto state = syncH2HGameState();
    // Only the cue ball is bound to the break space, and only while a synchronised match is in its
    // break. Without such a state the whole cloth is allowed.
    const bool isBreak = ball.isCueBall() && state && state->inBreak();
    poolEngineManager->reactivateBall(ball, isBreak ? physicsManager->breakSpace() : physicsManager->clothSpace(),
                                      desiredPosition);
}
