/*
 * Names the one field sent by the command that clears an inbox message.
 */
#include "game/features/news/api/UserMessageCommands.h"

#include "engine/types/TypeDescription.h"

void ClearUserMessageItemParams::describe(TypeDescription<ClearUserMessageItemParams>& type) {
    type.field("messageId", &ClearUserMessageItemParams::messageId);
}
