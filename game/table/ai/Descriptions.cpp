/*
 * Makes RuzuDuzuAIManager known to the type registry as a Component whose poolEngineManager is a
 * described field.
 */
#include "engine/base/TypeDescription.h"
#include "game/table/ai/AITypes.h"
#include "game/table/ai/RuzuDuzuAIManager.h"
#include "game/table/driver/PoolEngineManager.h"

void RuzuDuzuAIManager::describe(TypeDescription<RuzuDuzuAIManager>& type) {
    type.name("RuzuDuzuAIManager").base<Component>().field("poolEngineManager", &RuzuDuzuAIManager::poolEngineManager);
}

void registerTableAITypes() { registerTypes<RuzuDuzuAIManager>(); }
