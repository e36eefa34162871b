#include "game/app/GameTypes.h"

#include "game/core/CoreTypes.h"
#include "game/table/effects/EffectTypes.h"
#include "game/table/render/RenderTypes.h"
#include "game/ui/toolkit/ToolkitTypes.h"

void registerGameTypes() {
    registerCoreTypes();
    registerTableRenderTypes();
    registerTableEffectTypes();
    registerToolkitTypes();
}
