#include "game/table/cameras/BreakWatchCameraSequence.h"

#include "engine/scene/Transform.h"
#include "game/table/physics/PhysicsManager.h"

void BreakWatchCameraSequence::beforeEnter() {
    const Vec3 beside = breakCamPosition->position(), atTheEnd{beside.z, beside.y, -beside.x};
    frameTable(transform(), PhysicsManager::TableCenter - (isScreenWide() ? beside : atTheEnd), *dummyCamera);
}
