/*
 * Shared behaviour of the table's camera sequences: finding the rig camera, tracking whether the
 * sequence is live, and working out where a camera must stand to see the whole cloth. The engine,
 * shot and physics controllers arrive through setGameControllers, which has to run before anything
 * measures the cloth, because getDistToPullBack dereferences physicsManager. hideHints does
 * nothing until then.
 */
#include "game/table/cameras/PoolCameraSequence.h"

#include "engine/graphics/Camera.h"
#include "engine/rig/CameraRig.h"
#include "engine/rig/VirtualCamera.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/cameras/PoolCameraUtils.h"
#include "game/table/cameras/UprightLens.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/ShotController.h"

void PoolCameraSequence::describe(TypeDescription<PoolCameraSequence>& type) {
    type.name("PoolCameraSequence").base<Component>();
}

RigCamera* PoolCameraSequence::rigCamera() const { return getComponent<RigCamera>(); }

// Null when there is no rig camera or it is of another kind, so callers have to check, as
// setFarClipPlane does.
VirtualCamera* PoolCameraSequence::vCam() const { return dynamic_cast<VirtualCamera*>(rigCamera()); }

NewCueStickController* PoolCameraSequence::cueStickController() const {
    const auto player = RuzuDuzuPlayer::currentPlayer();
    return player ? player->cueStickController.get() : nullptr;
}

void PoolCameraSequence::onEnter() {
    isLive = true;
    hideHints();
}

void PoolCameraSequence::setGameControllers(PoolEngineManager& engine) {
    poolEngineManager = &engine;
    shotController = engine.shotController;
    physicsManager = engine.physicsManager;
}

void PoolCameraSequence::setFarClipPlane(float value) {
    if (VirtualCamera* const camera = vCam()) camera->farClip = value;
}

// Asks the rig instead of reading isLive, because the two differ during a blend: the rig already
// shows this camera before onEnter has run.
bool PoolCameraSequence::isInUse() const {
    const CameraRig* const rig = PoolCameraManager::instance()->getMainCameraController();
    const RigCamera* const camera = rigCamera();
    return rig && camera && rig->isLive(*camera);
}

void PoolCameraSequence::hideHints() const {
    if (!poolEngineManager) return;
    if (ITavrixDriver* const driver = PoolEngineManager::tavrixDriver()) driver->setHint(false, "");
}

float PoolCameraSequence::getDistToPullBack(const Camera& dummyCam) const {
    const auto corners = PoolCameraUtils::getBoundaryPoints(physicsManager->clothBounds());
    return PoolCameraUtils::getDistanceToPullBack({corners.begin(), corners.end()}, dummyCam);
}

// The dummy starts at the table's middle, so the measured distance counts from there: a result of
// 3 puts the camera 3 units behind the middle. Aspect, position and direction must be set before
// measuring, since the frustum depends on them.
void PoolCameraSequence::frameTable(Transform& camera, Vec3 direction, Camera& dummyCam) const {
    dummyCam.setAspect(UprightLens::aspect);
    dummyCam.transform().setPosition(PhysicsManager::TableCenter);
    dummyCam.transform().setForward(direction);
    camera.setRotation(dummyCam.transform().rotation());
    camera.setPosition(PhysicsManager::TableCenter - camera.forward() * getDistToPullBack(dummyCam));
}
