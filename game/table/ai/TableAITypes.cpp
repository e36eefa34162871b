#include "engine/types/TypeDescription.h"
#include "game/table/ai/RuzuDuzuAIManager.h"

void registerTableAITypes() { registerType<RuzuDuzuAIManager>(); }
