/*
 * Describes a fast break shot by its result and its tie-break distance.
 */
#include "engine/types/TypeDescription.h"
#include "game/table/rules/fastbreak/FastBreakShotInfo.h"

void FastBreakShotInfo::describe(TypeDescription<FastBreakShotInfo>& type) {
    type.field("shotResult", &FastBreakShotInfo::shotResult)
        .field("tieBreakerDistance", &FastBreakShotInfo::tieBreakerDistance);
}
