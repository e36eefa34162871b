/*
 * Gives a shot's end state its type description, pairing each of two field names with its member.
 */
#include "engine/base/TypeDescription.h"
#include "game/features/tournaments/TournamentUserShotTakenAction.h"
#include "game/table/rules/tournament/TournamentPoolPlayer.h"

void TournamentUserShotTakenAction::EndState::describe(TypeDescription<EndState>& type) {
    type.field("ballMechStates", &EndState::ballMechStates).field("player", &EndState::player);
}
