/*
 * Calls the type registration of each part of the game, one after another, so that one call covers
 * them all.
 */
#include "game/app/GameTypes.h"

#include "game/core/CoreTypes.h"
#include "game/online/models/ModelTypes.h"
#include "game/table/ai/AITypes.h"
#include "game/table/cameras/CameraTypes.h"
#include "game/table/driver/TableDriverTypes.h"
#include "game/table/effects/EffectTypes.h"
#include "game/table/layouts/LayoutTypes.h"
#include "game/table/modes/ModeTypes.h"
#include "game/table/physics/TablePhysicsTypes.h"
#include "game/table/render/RenderTypes.h"
#include "game/table/rules/RulesTypes.h"
#include "game/table/shot/TableShotTypes.h"
#include "game/ui/toolkit/ToolkitTypes.h"

// One call stands here for each header included above, thirteen of both. The build writes this
// list, so a line added by hand lasts only until it is written again.
void registerGameTypes() {
    registerCoreTypes();
    registerModelTypes();
    registerToolkitTypes();
    registerTableRenderTypes();
    registerTablePhysicsTypes();
    registerTableRulesTypes();
    registerLayoutTypes();
    registerTableAITypes();
    registerTableEffectTypes();
    registerTableCameraTypes();
    registerTableShotTypes();
    registerTableDriverTypes();
    registerTableModeTypes();
}
