/*
 * Makes the tournament's game mode controller and its UI controller known to the type registry in
 * one call.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/tournaments/driver/TournamentGameModeController.h"
#include "game/features/tournaments/driver/TournamentPoolGameUIController.h"

void registerTournamentDriverTypes() {
    registerType<TournamentGameModeController>();
    registerType<TournamentPoolGameUIController>();
}
