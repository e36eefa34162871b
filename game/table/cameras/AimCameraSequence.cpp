/*
 * Works out where an aiming camera stands and what it looks at, from a target, a direction, an
 * angle and a distance. The static pair flattens the direction first, while the virtual pair keeps
 * its tilt. Entering moves the rig to its late stage and leaving restores the usual one, so an
 * override of either hook has to call the base.
 */
#include "game/table/cameras/AimCameraSequence.h"

#include "engine/math/Quat.h"
#include "engine/rig/CameraRig.h"
#include "engine/types/TypeDescription.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/rules/RuzuDuzuPlayer.h"

namespace {

Vec3 horizontal(Vec3 v) { return {v.x, 0, v.z}; }

// Turning about the sideways axis tips the view down, which lifts the eye. With forward (0,0,1),
// 30 degrees and distance 2, the eye is 1 above the target and 1.73 behind. A vertical forward has
// no such axis.
Vec3 behind(Vec3 target, Vec3 forward, float angle, float distance) {
    return target - normalize(angleAxis(angle, cross(Vec3::up(), forward)) * forward) * distance;
}

}  // namespace

void AimCameraSequence::describe(TypeDescription<AimCameraSequence>& type) {
    type.name("AimCameraSequence").base<PoolCameraSequence>();
}

Vec3 AimCameraSequence::getCamLookAt(Vec3 targetPosition, Vec3 forward, float lookAtOffsetFromTargetPosition) {
    // The flattened direction is not normalized, so the offset shrinks with the tilt: a unit
    // forward 60 degrees down leaves half of it.
    return targetPosition + horizontal(forward) * lookAtOffsetFromTargetPosition;
}

Vec3 AimCameraSequence::getCamPosition(Vec3 targetPosition, Vec3 forward, float camAngle, float camDistance) {
    return behind(targetPosition, horizontal(forward), camAngle, camDistance);
}

Vec3 AimCameraSequence::getRotatedCamLookAt(Vec3 targetPosition, Vec3 forward,
                                            float lookAtOffsetFromTargetPosition) const {
    return targetPosition + forward * lookAtOffsetFromTargetPosition;
}

Vec3 AimCameraSequence::getRotatedCamPosition(Vec3 targetPosition, Vec3 forward, float camAngle,
                                              float camDistance) const {
    return behind(targetPosition, forward, camAngle, camDistance);
}

void AimCameraSequence::onHidingAimLine(const RuzuDuzuPlayer* player) const {
    if (player && isAtThisDevice(*player)) hideHints();
}

void AimCameraSequence::beforeEnter() { PoolCameraManager::instance()->setRigUpdateMethod(RigStage::Late); }

void AimCameraSequence::beforeExit() { PoolCameraManager::instance()->resetRigUpdateMethod(); }
