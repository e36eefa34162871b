#include "game/table/cameras/BreakWatchCameraSequence.h"

#include "engine/scene/Transform.h"
#include "game/table/physics/PhysicsManager.h"

void BreakWatchCameraSequence::beforeEnter() {
    frameTable(transform(), PhysicsManager::TableCenter - breakCamPosition->position(), *dummyCamera);
}
