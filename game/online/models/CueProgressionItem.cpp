/*
 * Describes a cue's id, level and playing values to the type system, pairing each name with the
 * member that holds it.
 */
#include "game/online/models/CueProgressionItem.h"

#include "engine/types/TypeDescription.h"

void CueProgressionItem::describe(TypeDescription<CueProgressionItem>& type) {
    type.field("cueId", &CueProgressionItem::cueId)
        .field("level", &CueProgressionItem::level)
        .field("power", &CueProgressionItem::power)
        .field("spin", &CueProgressionItem::spin)
        .field("stickAngle", &CueProgressionItem::stickAngle)
        .field("time", &CueProgressionItem::time);
}
