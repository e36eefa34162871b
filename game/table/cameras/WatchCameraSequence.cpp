/*
 * Chooses the view for a running shot and tells whether the shot jumps high enough for the
 * slow-motion one. The choice is static and goes through PoolCameraManager, while onWake prepares
 * the camera that the derived views share.
 */
#include "game/table/cameras/WatchCameraSequence.h"

#include "engine/base/Exception.h"
#include "engine/rig/VirtualCamera.h"
#include "engine/types/TypeDescription.h"
#include "game/table/cameras/BreakWatchCameraSequence.h"
#include "game/table/cameras/New3dWatchCameraSequence.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/rules/GameState.h"
#include "game/table/rules/RuzuDuzuGameManager.h"
#include "game/table/rules/fastbreak/SimultaneousH2HGameLogic.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameLogic.h"

void WatchCameraSequence::describe(TypeDescription<WatchCameraSequence>& type) {
    type.name("WatchCameraSequence").base<PoolCameraSequence>();
}

void WatchCameraSequence::onWake() {
    thisVCam = vCam();
    // Fails on waking, with the object's name, instead of later in the middle of a shot.
    if (!thisVCam) throw Exception(object().name + " needs a VirtualCamera to watch with");
}

PoolCameraSequence* WatchCameraSequence::getWatchCameraSequenceToUse() {
    // Dereferenced unchecked, so the camera manager must exist before this is called.
    const PoolCameraManager& cameras = *PoolCameraManager::instance();
    if (isBreakShot()) return cameras.getCameraSequence<BreakWatchCameraSequence>();
    return cameras.getCameraSequence<New3dWatchCameraSequence>();
}

bool WatchCameraSequence::isBreakShot() {
    const RuzuDuzuGameLogic* const rules = RuzuDuzuGameLogic::instance();
    // A dynamic_cast of a null pointer yields null, so having no rules at all also ends here with
    // false.
    if (!dynamic_cast<const SyncH2HRuzuDuzuGameLogic*>(rules) && !dynamic_cast<const SimultaneousH2HGameLogic*>(rules))
        return false;
    const RuzuDuzuGameManager* const match = RuzuDuzuGameManager::instance();
    return match && match->currentGameState()->inBreak();
}

bool WatchCameraSequence::canUseSpecialEffectCamera(Vec3 impulse) {
    // Squaring makes the sign of y irrelevant and saves a root. The limit lies near 0.387: 0.4
    // gives 0.16 and passes, 0.38 gives about 0.144 and does not.
    return impulse.y * impulse.y > MIN_VERTICAL_FORCE_SQR_TO_USE_SPECIAL_EFFECT_CAMERA;
}
