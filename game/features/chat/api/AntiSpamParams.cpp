/*
 * Binds the two numbers of a limit to the field names they are read by.
 */
#include "game/features/chat/api/AntiSpamParams.h"

#include "engine/types/TypeDescription.h"

void AntiSpamParams::describe(TypeDescription<AntiSpamParams>& type) {
    type.field("maxAllowed", &AntiSpamParams::maxAllowed).field("durationInSecs", &AntiSpamParams::durationInSecs);
}
