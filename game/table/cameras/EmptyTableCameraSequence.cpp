/*
 * Shows the break area of a table that has no balls yet, and leaves once they are there. The pose
 * is set before entering, and onEnter starts a routine that checks every frame and then asks the
 * manager for another view. Leaving for whatever reason stops that routine.
 */
#include "game/table/cameras/EmptyTableCameraSequence.h"

#include "engine/queries/BoxCollider.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/cameras/AimCameraSequence.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/shot/NewCueStickController.h"

void EmptyTableCameraSequence::describe(TypeDescription<EmptyTableCameraSequence>& type) {
    type.name("EmptyTableCameraSequence")
        .base<PoolCameraSequence>()
        .field("camAngle", &EmptyTableCameraSequence::camAngle)
        .field("camDistance", &EmptyTableCameraSequence::camDistance)
        .field("debug", &EmptyTableCameraSequence::debug);
}

bool EmptyTableCameraSequence::ballsInitialized() const {
    const NewCueStickController* const cue = cueStickController();
    return physicsManager && !physicsManager->ballsListener.empty() && cue && cue->cueball();
}

void EmptyTableCameraSequence::init() {
    if (!physicsManager) return;
    const Vec3 target = physicsManager->breakSpace().position();
    const Vec3 direction = normalize(physicsManager->tableCollider().transform().position() - target);
    // The camera looks from the break spot's side towards the middle of the table; lookAt follows
    // because it depends on the new position.
    transform().setPosition(AimCameraSequence::getCamPosition(target, direction, camAngle, camDistance));
    transform().lookAt(target);
}

void EmptyTableCameraSequence::beforeEnter() { init(); }

void EmptyTableCameraSequence::onEnter() {
    PoolCameraSequence::onEnter();
    startRoutine(leaveWhenBallsAreReady());
}

Routine EmptyTableCameraSequence::leaveWhenBallsAreReady() {
    // Waits at least one frame even if the balls are ready, so the switch never happens inside
    // onEnter.
    do co_yield nextFrame();
    while (!ballsInitialized());
    PoolCameraManager& cameras = *PoolCameraManager::instance();
    // Another view may have become current meanwhile; it must not be replaced.
    if (cameras.CurrentCameraSequence() == this) cameras.setActiveCameraSequence(false).done();
}

void EmptyTableCameraSequence::onExit() {
    PoolCameraSequence::onExit();
    stopAllRoutines();
}

void EmptyTableCameraSequence::onFrame() {
    if (debug) init();
}
