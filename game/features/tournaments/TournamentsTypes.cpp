#include "engine/types/TypeDescription.h"
#include "game/features/tournaments/api/TournamentTopic.h"

void registerTournamentsTypes() {
    registerType<TournamentScheduleUpdatedMessage>();
    registerTopic<TournamentTopic>();
}
