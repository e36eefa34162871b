/*
 * Pairs text names with the template members of PoolEngineData, so that data can fill them by
 * name. The names are strings apart from the members, so renaming a member leaves existing data
 * readable, while renaming a string doesn't.
 */
#include "game/table/physics/PoolEngineData.h"

#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"

void PoolEngineData::describe(TypeDescription<PoolEngineData>& type) {
    type.name("PoolEngineData")
        .field("ballTemplates", &PoolEngineData::ballTemplates)
        .field("railHighlighter", &PoolEngineData::railHighlighter)
        .field("targetRingController", &PoolEngineData::targetRingController)
        .field("feltMineController", &PoolEngineData::feltMineController)
        .field("cueStickController", &PoolEngineData::cueStickController)
        .field("deadBallMark", &PoolEngineData::deadBallMark)
        .field("explodingBallMark", &PoolEngineData::explodingBallMark);
}
