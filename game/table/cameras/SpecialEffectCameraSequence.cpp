/*
 * Films a jumping cue ball from the side of the table, in slow motion. onEnter pauses the
 * simulation, places the camera and cuts to it; onFrame then lets the shot run, waits for the ball
 * to land or drop into a pocket, lingers briefly and hands over to another sequence. currentState
 * carries this from frame to frame, and the simulation's status has to change in step with it.
 * Entering needs a player with a cue stick controller and a current shot.
 */
#include "game/table/cameras/SpecialEffectCameraSequence.h"

#include "engine/async/Clock.h"
#include "engine/rig/CameraRig.h"
#include "engine/rig/VirtualCamera.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/cameras/CameraSequence2D.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/cameras/PoolCameraUtils.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/table/shot/NewCueStickController.h"

namespace {

constexpr float VERTICAL_OFFSET = 0.175f, TARGET_FOV = 70;
constexpr float LANDING_HEIGHT = 0.0351f;
constexpr float DELAY_TIME_WHEN_LEAVING_VANTAGE_POSITION = 0.5f;

}  // namespace

void SpecialEffectCameraSequence::describe(TypeDescription<SpecialEffectCameraSequence>& type) {
    type.name("SpecialEffectCameraSequence").base<WatchCameraSequence>();
}

SimConfig* SpecialEffectCameraSequence::shot() const {
    const auto& player = specialEffectCameraPlayer;
    return player && player->cueStickController ? player->cueStickController->currentSimConfig.get() : nullptr;
}

void SpecialEffectCameraSequence::setGameControllers(PoolEngineManager& engine) {
    WatchCameraSequence::setGameControllers(engine);
    currentState = State::END;  // of a match that ended in the middle of a jump
    // onEnter looks up the current player only when none is set, so a player kept from the last
    // match would be filmed again.
    specialEffectCameraPlayer.reset();
}

void SpecialEffectCameraSequence::onEnter() {
    WatchCameraSequence::onEnter();
    if (!specialEffectCameraPlayer) specialEffectCameraPlayer = RuzuDuzuPlayer::currentPlayer();
    // Holds the ball still until the camera is in place; the first onFrame afterwards releases it.
    shot()->setSimStatus(SimConfig::SimStatus::PAUSE);
    currentState = State::MOVING_TO_VANTAGE_POSITION;

    transform().setPosition(getBoundaryPosition(*specialEffectCameraPlayer->cueStickController->aimStateBeforeShot));
    thisVCam->lookAt = &cueBall().transform();
    thisVCam->fieldOfView = TARGET_FOV;
    // A cut: the ball would have landed before a blend had ended.
    const auto usual = std::exchange(CameraRig::blendOverride(), [](auto*, auto*) { return Blend{}; });
    // The rig must update while the override is in force, or the cut would not be applied. The
    // usual override comes back right after, so other switches blend as before.
    PoolCameraManager::instance()->manualUpdate();
    CameraRig::blendOverride() = usual;
}

void SpecialEffectCameraSequence::beforeExit() {
    currentState = State::END;
    thisVCam->lookAt = nullptr;
    // Leaving before the first onFrame would otherwise keep the simulation paused with nobody to
    // resume it.
    if (SimConfig* const config = shot(); config && config->pausePlayingSim())
        config->setSimStatus(SimConfig::SimStatus::NORMAL);
}

void SpecialEffectCameraSequence::onFrame() {
    if (!poolEngineManager) return;
    switch (currentState) {
        case State::MOVING_TO_VANTAGE_POSITION:
            shot()->setSimStatus(SimConfig::SimStatus::EASE_FROM_SLOW_TO_NORMAL_MOTION);
            currentState = State::WATCHING;
            break;
        case State::WATCHING:
            if (!hasLanded()) break;
            // A potted ball is no longer worth following, so the view turns to its pocket; a ball
            // that landed on the table stays the target.
            if (const PocketListener* const pocket = cueBall().getPocket()) thisVCam->lookAt = &pocket->transform();
            timeElapsed = 0;
            currentState = State::DELAY_LEAVING_VANTAGE_POSITION;
            break;
        case State::DELAY_LEAVING_VANTAGE_POSITION:
            timeElapsed += gameClock().deltaTime();
            if (timeElapsed >= DELAY_TIME_WHEN_LEAVING_VANTAGE_POSITION) leaveVantagePosition();
            break;
        case State::END:
            break;
    }
}

PoolBall& SpecialEffectCameraSequence::cueBall() const { return *specialEffectCameraPlayer->cueball(); }

// Low height alone is not enough, because the ball is just as low when it takes off: at height
// 0.03 and still rising it has not landed. Outside a pocket it must also be in motion, so a ball
// waiting for the stroke doesn't count.
bool SpecialEffectCameraSequence::hasLanded() const {
    const BallListener& ball = *cueBall().listener;
    return ball.ballInPocket() ||
           (ball.inMove() && ball.ballPhysics->position().y <= LANDING_HEIGHT && ball.ballPhysics->velocity().y <= 0);
}

void SpecialEffectCameraSequence::leaveVantagePosition() {
    currentState = State::END;
    shot()->setSimStatus(SimConfig::SimStatus::PAUSE);
    shot()->setSimStatus(SimConfig::SimStatus::EASE_FROM_SLOW_TO_NORMAL_MOTION);
    // Once the shot is over no switch is made from here; with the state at END, onFrame stays
    // idle.
    if (!physicsManager->shotInProgress(specialEffectCameraPlayer.get())) return;
    PoolCameraManager& cameras = *PoolCameraManager::instance();
    // While this sequence is current, the previous one is the view it interrupted, so a player who
    // watched from above gets the 2D view back.
    const bool cameFromAbove = dynamic_cast<const CameraSequence2D*>(cameras.PreviousCameraSequence());
    cameras.setActiveCameraSequence(cameFromAbove).done();
}

// Looks across the shot from halfway between the cue ball and its target, or from beside the cue
// ball when there is no target. Dropping the height of the impulse keeps `aside` level. Of the two
// points where that line leaves the table's outer bounds the nearer is taken, the left one on a
// tie, and raised by VERTICAL_OFFSET.
Vec3 SpecialEffectCameraSequence::getBoundaryPosition(const AimState& aim) const {
    const Vec3 shotWay{aim.shotImpulse.x, 0, aim.shotImpulse.z};
    const Vec3 aside = normalize(cross(Vec3::up(), shotWay));
    const Vec3 middle = (aim.cueBallPosition + aim.targetBallPosition.value_or(aim.cueBallPosition)) * 0.5f;
    const Bounds table = physicsManager->tableOuterBounds();
    const Vec3 right = PoolCameraUtils::getIntersectPointWithBounds(middle, aside, table);
    const Vec3 left = PoolCameraUtils::getIntersectPointWithBounds(middle, -aside, table);
    const bool isLeftNearer = squaredLength(left - middle) <= squaredLength(right - middle);
    return (isLeftNearer ? left : right) + Vec3::up() * VERTICAL_OFFSET;
}
