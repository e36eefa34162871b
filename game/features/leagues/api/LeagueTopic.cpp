/*
 * Describes the message as a named variant of ApplicationMessage, with no fields of its own.
 */
#include "game/features/leagues/api/LeagueTopic.h"

#include "engine/types/TypeDescription.h"

void LeagueProcessingCompletedMessage::describe(TypeDescription<LeagueProcessingCompletedMessage>& type) {
    type.variantOf<ApplicationMessage>("LeagueProcessingCompletedMessage");
}
