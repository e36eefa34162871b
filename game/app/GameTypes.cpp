#include "game/app/GameTypes.h"

#include "game/core/CoreTypes.h"
#include "game/table/effects/EffectTypes.h"
#include "game/table/render/RenderTypes.h"
#include "game/table/shot/TableShotTypes.h"
#include "game/ui/toolkit/ToolkitTypes.h"

void registerGameTypes() {
    registerCoreTypes();
    registerTableRenderTypes();
    registerTableShotTypes();
    registerTableEffectTypes();
    registerToolkitTypes();
}
