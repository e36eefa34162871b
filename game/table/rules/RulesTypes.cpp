#include "game/table/rules/RulesTypes.h"

#include "engine/base/TypeDescription.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameState.h"
#include "game/table/rules/eightball/AightRuzuDuzuPlayer.h"
#include "game/table/rules/nineball/NineRuzuDuzuGameState.h"
#include "game/table/rules/nineball/NineRuzuDuzuPlayer.h"

void registerTableRulesTypes() {
    registerTypes<AightRuzuDuzuGameState, NineRuzuDuzuGameState, AightRuzuDuzuPlayer, NineRuzuDuzuPlayer>();
}
