#include "game/table/cameras/BreakWatchCameraSequence.h"

#include "engine/graphics/Camera.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/physics/PhysicsManager.h"

void BreakWatchCameraSequence::describe(TypeDescription<BreakWatchCameraSequence>& type) {
    type.name("BreakWatchCameraSequence")
        .base<WatchCameraSequence>()
        .field("breakCamPosition", &BreakWatchCameraSequence::breakCamPosition)
        .field("dummyCamera", &BreakWatchCameraSequence::dummyCamera);
}

void BreakWatchCameraSequence::beforeEnter() {
    const Vec3 beside = breakCamPosition->position(), atTheEnd{beside.z, beside.y, -beside.x};
    frameTable(transform(), PhysicsManager::TableCenter - (isScreenWide() ? beside : atTheEnd), *dummyCamera);
}
