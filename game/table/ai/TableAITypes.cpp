/*
 * Enters five computer opponents into the type registry in one call; the bases that their
 * descriptions name, such as SyncH2HAIManager, aren't registered here.
 */
#include "engine/types/TypeDescription.h"
#include "game/table/ai/players/AightRuzuDuzuAIManager.h"
#include "game/table/ai/players/NineRuzuDuzuAIManager.h"
#include "game/table/ai/players/SimultaneousH2HAIManager.h"
#include "game/table/ai/players/SoloAIManagers.h"

void registerTableAITypes() {
    registerType<AightRuzuDuzuAIManager>();
    registerType<NineRuzuDuzuAIManager>();
    registerType<SimultaneousH2HAIManager>();
    registerType<TournamentAIManager>();
    registerType<LuckyShotAIManager>();
}
