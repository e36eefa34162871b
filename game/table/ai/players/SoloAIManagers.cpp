/*
 * Registers the managers with the type system, each under its own name and base, and refuses a
 * shot played by the computer.
 */
#include "game/table/ai/players/SoloAIManagers.h"

#include "engine/types/TypeDescription.h"

void SoloAIManager::describe(TypeDescription<SoloAIManager>& type) {
    type.name("SoloAIManager").base<RuzuDuzuAIManager>();
}
void TournamentAIManager::describe(TypeDescription<TournamentAIManager>& type) {
    type.name("TournamentAIManager").base<SoloAIManager>();
}
void LuckyShotAIManager::describe(TypeDescription<LuckyShotAIManager>& type) {
    type.name("LuckyShotAIManager").base<SoloAIManager>();
}

// Without a co_return this is no coroutine, so the exception leaves at the call itself and not at
// the await.
Task<ShotPtr> SoloAIManager::calculateComputersShot(Context) { throw Exception("No computer plays this mode"); }
