/*
 * Registers the command that clears an inbox message.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/news/api/UserMessageCommands.h"

void registerUserMessageTypes() { registerType<ClearUserMessageItemCommand>(); }
