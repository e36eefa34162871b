#include "game/app/GameTypes.h"

#include "game/core/CoreTypes.h"
#include "game/table/render/RenderTypes.h"
#include "game/table/shot/TableShotTypes.h"

void registerGameTypes() {
    registerCoreTypes();
    registerTableRenderTypes();
    registerTableShotTypes();
}
