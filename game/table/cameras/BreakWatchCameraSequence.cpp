/*
 * On entry, turns the direction from the break marker to the middle of the table into a view,
 * leaving the framing to frameTable, with dummyCamera as its measure. Both references must be set
 * by then.
 */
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
    frameTable(transform(), PhysicsManager::TableCenter - breakCamPosition->position(), *dummyCamera);
}
