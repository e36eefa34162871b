/*
 * Gives the log line's two fields their JSON keys.
 */
#include "game/online/config/LogCommand.h"

#include "engine/types/TypeDescription.h"

void LogParams::describe(TypeDescription<LogParams>& type) {
    type.field("message", &LogParams::message).field("clientTime", &LogParams::clientTime);
}
