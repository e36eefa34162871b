/*
 * Lists the concrete states and players in one place, so this is the one file here that includes
 * the headers of the separate modes.
 */
#include "game/table/rules/RulesTypes.h"

#include "engine/base/TypeDescription.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameState.h"
#include "game/table/rules/eightball/AightRuzuDuzuPlayer.h"
#include "game/table/rules/fastbreak/SimultaneousH2HGameState.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"
#include "game/table/rules/nineball/NineRuzuDuzuGameState.h"
#include "game/table/rules/nineball/NineRuzuDuzuPlayer.h"
#include "game/table/rules/tournament/TournamentPoolPlayer.h"

// Call it before reading or writing any of these as JSON; a new mode's state and player belong in
// these lists.
void registerTableRulesTypes() {
    registerTypes<AightRuzuDuzuGameState, NineRuzuDuzuGameState, AightRuzuDuzuPlayer, NineRuzuDuzuPlayer>();
    registerTypes<SimultaneousH2HGameState, SimultaneousH2HPoolPlayer, TournamentPoolPlayer>();
}
