/*
 * Describes the skip command's one parameter, the id of the tier.
 */
#include "game/features/cueschool/api/SkipCueSchoolItemCommand.h"

#include "engine/types/TypeDescription.h"

void SkipCueSchoolItemParams::describe(TypeDescription<SkipCueSchoolItemParams>& type) {
    type.field("itemToSkip", &SkipCueSchoolItemParams::itemToSkip);
}
