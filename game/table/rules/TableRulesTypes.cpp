/*
 * Registers the game states and players of the table modes with the type system in one call, which
 * has to come before any code that relies on these registrations; a further state or player type
 * needs its own line here.
 */
#include "engine/types/TypeDescription.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameState.h"
#include "game/table/rules/eightball/AightRuzuDuzuPlayer.h"
#include "game/table/rules/fastbreak/SimultaneousH2HGameState.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"
#include "game/table/rules/nineball/NineRuzuDuzuGameState.h"
#include "game/table/rules/nineball/NineRuzuDuzuPlayer.h"
#include "game/table/rules/tournament/TournamentPoolPlayer.h"

void registerTableRulesTypes() {
    registerType<AightRuzuDuzuGameState>();
    registerType<NineRuzuDuzuGameState>();
    registerType<AightRuzuDuzuPlayer>();
    registerType<NineRuzuDuzuPlayer>();
    registerType<SimultaneousH2HGameState>();
    registerType<SimultaneousH2HPoolPlayer>();
    registerType<TournamentPoolPlayer>();
}
