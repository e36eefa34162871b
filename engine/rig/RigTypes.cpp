/*
 * Registers the rig's components by type, `RigCamera` ahead of the `VirtualCamera` derived from
 * it.
 */
#include "engine/rig/CameraRig.h"
#include "engine/rig/PathCart.h"
#include "engine/rig/VirtualCamera.h"
#include "engine/types/TypeDescription.h"

void registerRigTypes() {
    registerType<RigCamera>();
    registerType<VirtualCamera>();
    registerType<CameraRig>();
    registerType<PathCart>();
}
