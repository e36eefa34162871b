/*
 * Checks each frame which views the camera manager had and has, and destroys its own object once a
 * flight is over or another view has taken its place.
 */
#include "game/table/cameras/DestroyAfterFlyby.h"

#include "engine/types/TypeDescription.h"
#include "game/table/cameras/FlybyCameraSequence.h"
#include "game/table/cameras/PoolCameraManager.h"

void DestroyAfterFlyby::describe(TypeDescription<DestroyAfterFlyby>& type) {
    type.name("DestroyAfterFlyby").base<Component>();
}

void DestroyAfterFlyby::onFrame() {
    const auto isFlyby = [](const PoolCameraSequence* view) { return dynamic_cast<const FlybyCameraSequence*>(view); };
    const PoolCameraManager* const cameras = PoolCameraManager::instance();
    // Without a previous view nothing has been switched yet, so the object stays.
    if (!cameras || !cameras->PreviousCameraSequence()) return;
    if (isFlyby(cameras->PreviousCameraSequence()) ||
        (cameras->CurrentCameraSequence() && !isFlyby(cameras->CurrentCameraSequence())))
        destroy(&object());
}
