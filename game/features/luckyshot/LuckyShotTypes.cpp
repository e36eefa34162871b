/*
 * Registers the lucky shot's message, topic and two commands, so that the type system knows them
 * by type.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/luckyshot/api/LuckyShotCommands.h"
#include "game/features/luckyshot/api/LuckyShotTopic.h"

void registerLuckyShotTypes() {
    registerType<LuckyShotDataUpdatedMessage>();
    registerTopic<LuckyShotTopic>();
    registerType<TakeLuckyShotCommand>();
    registerType<SetLuckyShotSessionStateCommand>();
}
