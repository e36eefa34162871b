/*
 * Describes a view that adds no fields to its base, PoolCameraSequence.
 */
#include "game/table/cameras/FadeCameraSequence.h"

#include "engine/types/TypeDescription.h"

void FadeCameraSequence::describe(TypeDescription<FadeCameraSequence>& type) {
    type.name("FadeCameraSequence").base<PoolCameraSequence>();
}
