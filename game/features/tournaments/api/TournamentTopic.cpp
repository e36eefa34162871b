/*
 * Registers the pushed schedule as a variant of ApplicationMessage, under the type name that tells
 * it from other messages.
 */
#include "game/features/tournaments/api/TournamentTopic.h"

#include "engine/types/TypeDescription.h"

void TournamentScheduleUpdatedMessage::describe(TypeDescription<TournamentScheduleUpdatedMessage>& type) {
    type.variantOf<ApplicationMessage>("TournamentScheduleUpdatedMessage")
        .field("scheduledTournaments", &TournamentScheduleUpdatedMessage::scheduledTournaments);
}
