#include "game/features/tournaments/api/TournamentUserShotTakenAction.h"

#include "engine/types/TypeDescription.h"
#include "game/table/rules/tournament/TournamentPoolPlayer.h"

void TournamentUserShotTakenAction::EndState::describe(TypeDescription<EndState>& type) {
    type.field("ballMechStates", &EndState::ballMechStates).field("player", &EndState::player);
}
