#include "game/app/GameTypes.h"

#include "game/core/CoreTypes.h"
#include "game/table/render/RenderTypes.h"

void registerGameTypes() {
    registerCoreTypes();
    registerTableRenderTypes();
}
