/*
 * Registers the table modes that can be created with the type system, each by its own class;
 * SyncH2HPoolEngineManagerAdapter is absent, as its pure virtual methods leave it abstract.
 */
#include "engine/types/TypeDescription.h"
#include "game/table/modes/AightRuzuDuzuEngineManagerAdapter.h"
#include "game/table/modes/BattlePoolEngineManagerAdapter.h"
#include "game/table/modes/ChallengePoolEngineManagerAdapter.h"
#include "game/table/modes/LuckyShotPoolEngineManagerAdapter.h"
#include "game/table/modes/NineRuzuDuzuEngineManagerAdapter.h"
#include "game/table/modes/SimultaneousH2HPoolEngineManagerAdapter.h"
#include "game/table/modes/TournamentPoolEngineManagerAdapter.h"

// A new concrete mode needs its own line here, besides its describe method.
void registerTableModeTypes() {
    registerType<AightRuzuDuzuEngineManagerAdapter>();
    registerType<NineRuzuDuzuEngineManagerAdapter>();
    registerType<SimultaneousH2HPoolEngineManagerAdapter>();
    registerType<LuckyShotPoolEngineManagerAdapter>();
    registerType<ChallengePoolEngineManagerAdapter>();
    registerType<TournamentPoolEngineManagerAdapter>();
    registerType<BattlePoolEngineManagerAdapter>();
}
