/*
 * Keeps the marks around the cue ball in step with the current player's cue, and answers the
 * questions about view, turn and running shots that the derived controls share.
 * UpdateActiveCueBallIndicator turns the cue's mouse state into a shot state, which goes on to the
 * indicator's state manager only when it changes, and moves the marks to the ball in any case. The
 * physics manager arrives through setupGame; without one no shot counts as in progress.
 */
#include "game/table/shot/ShotControls.h"

#include "engine/audio/AudioClip.h"
#include "engine/canvas/Image.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/RenderTarget.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/effects/EffectsController.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/RuzuDuzuGameManager.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameState.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/ui/toolkit/StateManagers.h"

void ShotControls::describe(TypeDescription<ShotControls>& type) {
    type.base<Component>()
        .field("rawImage", &ShotControls::rawImage)
        .field("_camera", &ShotControls::camera)
        .field("sceneObjectStateManager", &ShotControls::sceneObjectStateManager)
        .field("ballIndicators", &ShotControls::ballIndicators)
        .field("hitBallClip", &ShotControls::hitBallClip)
        .field("quickAimClip", &ShotControls::quickAimClip)
        .field("poolEngineManager", &ShotControls::poolEngineManager)
        .field("effectsCtrl", &ShotControls::effectsCtrl);
}

// Camera and image share one new target, so what the camera draws is what the image shows. With
// either missing, neither is touched.
void ShotControls::onWake() {
    if (!camera || !rawImage) return;
    camera->target = std::make_shared<RenderTarget>(TargetDescription{});
    rawImage->setTexture(camera->target);
}

void ShotControls::setupGame(PhysicsManager& manager) { physicsManager = &manager; }

// Without a current player, without a cue, or while the user can't control the cue, the state is
// None. Otherwise a pressed pointer means Aiming, and the other mouse states mean Idle.
void ShotControls::UpdateActiveCueBallIndicator() {
    const Player player = RuzuDuzuPlayer::currentPlayer();
    const auto* const cue = player ? player->cueStickController.get() : nullptr;
    if (!cue || !cue->canUserControl())
        setShotState(ShotState::None);
    else
        setShotState(cue->getMouseState() == MouseState::Press ? ShotState::Aiming : ShotState::Idle);
    moveIndicatorsToCueBall();
}

void ShotControls::moveIndicatorsToCueBall() {
    if (ballIndicators && cuePoolBall()) ballIndicators->setPosition(cuePoolBall()->position());
}

// Asking for the same state again does nothing, so it may be asked for in every frame. None is
// passed on as -1.
void ShotControls::setShotState(ShotState state) {
    if (state == currentShotState) return;
    currentShotState = state;
    if (sceneObjectStateManager) sceneObjectStateManager->GoToState(static_cast<int>(state));
}

void ShotControls::enableUserForceSlider(bool enable) {
    const Player current = RuzuDuzuPlayer::currentPlayer();
    // While somebody elsewhere has the turn, or nobody has it, the slider of the main player is
    // switched instead.
    const Player player = current && isAtThisDevice(*current) ? current : RuzuDuzuPlayer::mainPlayer();
    if (player && player->cueStickController) player->cueStickController->enableUISlider(enable);
}

bool ShotControls::in2DView() const {
    const auto* const cameras = PoolCameraManager::instance();
    return cameras && cameras->isIn2DView();
}
bool ShotControls::inZoomInCam() const {
    const auto* const cameras = PoolCameraManager::instance();
    return cameras && cameras->isInTargetCam();
}

// The cast gives null for any other kind of game state, as does a missing manager.
std::shared_ptr<SyncH2HRuzuDuzuGameState> ShotControls::syncH2HGameState() const {
    const auto* const manager = RuzuDuzuGameManager::instance();
    return manager ? std::dynamic_pointer_cast<SyncH2HRuzuDuzuGameState>(manager->currentGameState()) : nullptr;
}

std::shared_ptr<const AimState> ShotControls::aimStateBeforeShot() const {
    const Player player = RuzuDuzuPlayer::currentPlayer();
    return player && player->cueStickController ? player->cueStickController->aimStateBeforeShot : nullptr;
}

bool ShotControls::anyShotInProgress() const { return physicsManager && physicsManager->anyShotInProgress(); }
bool ShotControls::shotInProgress(const Player& player) const {
    return physicsManager && physicsManager->shotInProgress(player.get());
}
PoolBall* ShotControls::cuePoolBall() const { return poolEngineManager ? poolEngineManager->cueBall() : nullptr; }
