#include "game/app/GameTypes.h"

#include "game/core/CoreTypes.h"
#include "game/table/cameras/CameraTypes.h"
#include "game/table/driver/TableDriverTypes.h"
#include "game/table/layouts/LayoutTypes.h"
#include "game/table/modes/ModeTypes.h"
#include "game/table/physics/TablePhysicsTypes.h"
#include "game/table/render/RenderTypes.h"
#include "game/table/rules/RulesTypes.h"
#include "game/table/shot/TableShotTypes.h"

void registerGameTypes() {
    registerCoreTypes();
    registerTablePhysicsTypes();
    registerTableRenderTypes();
    registerTableRulesTypes();
    registerTableShotTypes();
    registerTableCameraTypes();
    registerLayoutTypes();
    registerTableDriverTypes();
    registerTableModeTypes();
}
